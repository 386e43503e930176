import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map, Observable, of, tap } from 'rxjs';
import {
  RegisterInSeminarClient,
  RegisterInSeminarCourses,
  RegisterInSeminarRequestDetail,
} from '../../../api/register-in-seminar';
import { isAccepted } from '../../../api/shared';
import { Model } from '../../../forms/form-definition';
import { watchSelection } from '../../request-form/dependent-options';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { CourseListComponent } from './course-list.component';
import { definition } from './new-register-in-seminars-orvandel-center.definition';

/** Page where a user selects a lesson of the Orvandel centre and registers for one of its courses. */
@Component({
  selector: 'app-new-register-in-seminars-orvandel-center',
  imports: [CourseListComponent, RequestFormComponent],
  template: `
    <app-request-form [page]="this">
      <app-course-list
        [scheduleLoader]="scheduleLoader"
        [selectedIds]="selectedIds()"
        [registeredCourses]="registeredCourses()"
        [disabled]="mode() === 'preview'"
        (courseSelected)="toggleCourseSelection($event)"
      />
    </app-request-form>
  `,
})
export class NewRegisterInSeminarsOrvandelCenterPage extends RequestPage<RegisterInSeminarRequestDetail> {
  private readonly client = inject(RegisterInSeminarClient);

  override readonly config: RequestConfig<RegisterInSeminarRequestDetail> = {
    service: 'NewRegisterInCompetition',
    entityName: 'qz_registerlearningcourses',
    client: this.client,
    termsAndConditions: { audience: '1', group: '10', card: '0' },
    hasDisclaimer: true,
    titles: {
      new: 'forms.headers.registerInSeminarsOrvandelCenterNew',
      ...submittedTitles('forms.headers.registerInSeminarsOrvandelCenterModify'),
    },
    accountMapping: {
      email: 'contact.emailAddress',
      firstName: 'contact.firstName',
      lastName: 'contact.lastName',
      mobileNumber: 'contact.mobileNumber',
      gender: 'contact.gender.value',
      dateOfBirth: 'contact.dateOfBirth',
      nationality: 'contact.nationality',
    },
    definitions: { new: definition },
  };

  /** Loads the courses of the selected lesson. */
  protected readonly scheduleLoader = this.createLoader((lesson: string) => this.loadCourses(lesson));
  /** IDs of the selected courses. In a new request, the user can select only one. */
  protected readonly selectedIds = computed<string[]>(() => this.model()['courses'] ?? []);
  /** Courses of the submitted request. Empty after the user has selected another lesson. */
  protected readonly registeredCourses = computed(() => {
    const { coursesList: storedLesson, courses = [] } = this.storedRequest() ?? {};
    const selectedLesson = this.model()['coursesList'];
    const isStoredLesson = String(selectedLesson ?? '') === String(storedLesson?.value ?? '');
    return isStoredLesson ? courses : [];
  });

  constructor() {
    super();
    watchSelection(this, 'coursesList', ({ selectedId: lesson, isUserChange }) => {
      if (isUserChange) this.patchModel({ courses: [] });
      this.scheduleLoader.load(lesson);
    });
  }

  /**
   * Loads the courses of a lesson, and deselects a course that is no longer available. Emits null if no lesson is selected.
   */
  private loadCourses(lessonId: string): Observable<RegisterInSeminarCourses[] | null> {
    if (!lessonId) return of(null);
    return this.client.getTeacherAffairsSchedule(lessonId).pipe(
      map((courses) => courses ?? []),
      tap((courses) => this.deselectUnavailableCourse(courses)),
    );
  }

  protected override getFormlyFormState() {
    return { ...super.getFormlyFormState(), lesson: this.storedRequest()?.coursesList };
  }

  protected toggleCourseSelection(courseId: string) {
    const isSelected = this.selectedIds().includes(courseId);
    this.patchModel({ courses: isSelected ? [] : [courseId] });
  }

  /** Deselects the selected course of a new request if the lesson no longer offers this course. */
  private deselectUnavailableCourse(offeredCourses: RegisterInSeminarCourses[]) {
    // The courses of a submitted request may be missing because they are fully booked. The user keeps their place.
    if (this.storedRequest()) return;
    // In a new request, the user can select only one course.
    const [selectedId] = this.selectedIds();
    const isOffered = offeredCourses.some(({ courseId }) => courseId === selectedId);
    if (selectedId && !isOffered) this.patchModel({ courses: [] });
  }

  /**
   * Submits the registration. If the back office rejects it, reloads the courses, because the selected course may be
   * full.
   */
  protected override submitRequestBody(requestBody: Model) {
    return super.submitRequestBody(requestBody).pipe(
      tap((result) => {
        const isRejected = !isAccepted(result);
        if (isRejected) this.scheduleLoader.reload();
      }),
    );
  }

  protected override getFormValuesFromStoredRequest({ courses = [] }: RegisterInSeminarRequestDetail) {
    const courseIds = courses.map(({ courseId }) => courseId);
    return { courses: courseIds, previousRegisteredCourses: courseIds };
  }

  protected override findSubmitError() {
    const hasSelectedCourse = this.selectedIds().length > 0;
    return hasSelectedCourse ? undefined : { messageKey: 'forms.notifications.submit.courseRegistrationError' };
  }
}

export const NewRegisterInSeminarsOrvandelCenterPageModule: Routes = [
  { path: '', component: NewRegisterInSeminarsOrvandelCenterPage },
];
