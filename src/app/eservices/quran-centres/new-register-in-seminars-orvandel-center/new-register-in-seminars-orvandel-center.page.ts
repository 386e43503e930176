import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { of } from 'rxjs';
import { RegisterInSeminarClient, RegisterInSeminarRequestDetail } from '../../../api/register-in-seminar';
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
        [chosen]="chosen()[0]"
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
      lesson ? this.commonService.covered(this.client.getTeacherAffairsSchedule(lesson)) : of(null),
    ),
  );
  /** One course, but for requests that were stored with several. */
  protected readonly chosen = computed<string[]>(() => this.model()['courses'] ?? []);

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
    this.fill({ courses: course === this.chosen()[0] ? [] : [course] });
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
