import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RegisterInSeminarCourses } from '../../../api/register-in-seminar';
import { OptionItem } from '../../../api/shared';
import { Facts } from '../../../common/page/facts.component';
import { Awaited, LoadedDirective } from '../../../common/page/loaded.directive';
import { ChoiceCardComponent } from '../../request-form/choice-card.component';

const labels = (items: OptionItem[] = []) => items.map(({ label }) => label).join(' , ');

/** The courses of a lesson, of which a person takes one. */
@Component({
  selector: 'app-course-list',
  imports: [ChoiceCardComponent, LoadedDirective, TranslatePipe],
  template: `
    @if (!locked()) {
      <p class="hint">{{ 'forms.labels.selectOneOfCourses' | translate }}</p>
    }
    <ng-container *appLoaded="schedule(); let courses">
      @for (course of courses; track $index) {
        @if (!locked() || course.courseId === chosen()) {
          <app-choice-card
            [of]="course"
            [facts]="facts"
            [chosen]="course.courseId === chosen()"
            [locked]="locked()"
            (choose)="choose.emit(course.courseId!)"
          />
        }
      }
    </ng-container>
  `,
  styles: `
    :host {
      display: block;
      margin-block-end: var(--velmo-space-5);
    }
  `,
})
export class CourseListComponent {
  readonly schedule = input.required<Awaited<RegisterInSeminarCourses[] | null>>();
  readonly chosen = input<string>();
  readonly locked = input(false);
  readonly choose = output<string>();

  protected readonly facts: Facts<RegisterInSeminarCourses> = (course) => [
    ['forms.labels.coursePeriod', labels(course.coursePeriod)],
    ['forms.labels.daysOfWeek', labels(course.daysOfWeek)],
    ['forms.labels.gender', course.gender?.label],
    ['forms.labels.instructor', course.instructor?.label],
    ['forms.labels.language', labels(course.language)],
    ['forms.labels.location', course.location?.label],
    ['forms.labels.target', course.target?.label],
    ['forms.labels.schedule', course.schedule],
    ['forms.labels.transportation', course.transportation],
    ['forms.labels.notes', course.notes || '–'],
  ];
}
