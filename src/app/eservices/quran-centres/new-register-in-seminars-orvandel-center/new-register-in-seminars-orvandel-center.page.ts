import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map, of, tap } from 'rxjs';
import {
  RegisterInSeminarClient,
  RegisterInSeminarCourses,
  RegisterInSeminarRequestDetail,
} from '../../../api/register-in-seminar';
import { isAccepted } from '../../../api/shared';
import { Model } from '../../../forms/definition';
import { followChoice } from '../../request-form/follow-choice';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { CourseListComponent } from './course-list.component';
import { definition } from './new-register-in-seminars-orvandel-center.definition';

/** A person chooses a lesson of the Orvandel centre, and one of the courses in which it is given. */
@Component({
  selector: 'app-new-register-in-seminars-orvandel-center',
  imports: [CourseListComponent, RequestFormComponent],
  template: `
    <app-request-form [page]="this">
      <app-course-list
        [schedule]="schedule"
        [chosen]="chosen()"
        [registered]="registered()"
        [locked]="mode() === 'preview'"
        (choose)="toggle($event)"
      />
    </app-request-form>
  `,
})
export class NewRegisterInSeminarsOrvandelCenterPage extends RequestPage<RegisterInSeminarRequestDetail> {
  private readonly client = inject(RegisterInSeminarClient);

  override readonly request: RequestDeclaration<RegisterInSeminarRequestDetail> = {
    service: 'NewRegisterInCompetition',
    entityName: 'qz_registerlearningcourses',
    client: this.client,
    termsAndConditions: { audience: '1', group: '10', card: '0' },
    disclaims: true,
    titles: {
      new: 'forms.headers.registerInSeminarsOrvandelCenterNew',
      ...sent('forms.headers.registerInSeminarsOrvandelCenterModify'),
    },
    account: {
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

  /** The courses in which the lesson is given. */
  protected readonly schedule = this.needs(
    'courses',
    this.loads((lesson: string) =>
      lesson
        ? this.client.getTeacherAffairsSchedule(lesson).pipe(
            map((courses) => courses ?? []),
            tap((courses) => this.checkChoice(courses)),
          )
        : of(null),
    ),
  );
  /** One course, but for requests that were stored with several. */
  protected readonly chosen = computed<string[]>(() => this.model()['courses'] ?? []);
  /** The courses of a sent request, until another lesson is chosen. */
  protected readonly registered = computed(() => {
    const { coursesList, courses = [] } = this.stored() ?? {};
    return String(this.model()['coursesList'] ?? '') === String(coursesList?.value ?? '') ? courses : [];
  });

  constructor() {
    super();
    followChoice(this, 'coursesList', (lesson, byUser) => {
      if (byUser) {
        this.fill({ courses: [] });
        this.schedule.answer.set(undefined);
      }
      this.schedule.ask(lesson);
    });
  }

  protected override stateOf() {
    return { ...super.stateOf(), lesson: this.stored()?.coursesList };
  }

  protected toggle(course: string) {
    this.fill({ courses: this.chosen().includes(course) ? [] : [course] });
  }

  /** What is not given any more cannot be booked. A sent request keeps its course, which may be full by now. */
  private checkChoice(offered: RegisterInSeminarCourses[]) {
    const courses = this.chosen().filter((chosen) => offered.some(({ courseId }) => courseId === chosen));
    if (!this.stored() && courses.length < this.chosen().length) this.fill({ courses });
  }

  /** A course may have been refused because it is full. */
  protected override send(body: Model) {
    return super.send(body).pipe(tap((answer) => isAccepted(answer) || this.schedule.refresh()));
  }

  protected override fromStored({ courses = [] }: RegisterInSeminarRequestDetail) {
    const registered = courses.map(({ courseId }) => courseId);
    return { courses: registered, previousRegisteredCourses: registered };
  }

  protected override objection() {
    return this.chosen().length ? undefined : 'forms.notifications.submit.courseRegistrationError';
  }
}

export const NewRegisterInSeminarsOrvandelCenterPageModule: Routes = [
  { path: '', component: NewRegisterInSeminarsOrvandelCenterPage },
];
