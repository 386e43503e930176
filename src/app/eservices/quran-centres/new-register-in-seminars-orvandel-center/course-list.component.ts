import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RegisterInSeminarCourses } from '../../../api/register-in-seminar';
import { OptionItem } from '../../../api/shared';
import { Facts } from '../../../common/page/facts.component';
import { Awaited, LoadedDirective } from '../../../common/page/loaded.directive';
import { ChoiceCardComponent } from '../../request-form/choice-card.component';

const labels = (items: OptionItem[] = []) => items.map(({ label }) => label).join(' , ');

/** The courses of a lesson, of which a person takes one; those of a sent request come first. */
@Component({
  selector: 'app-course-list',
  imports: [ChoiceCardComponent, LoadedDirective, NgTemplateOutlet, TranslatePipe],
  template: `
    <ng-template #card let-course>
      <app-choice-card
        [of]="course"
        [facts]="facts"
        [chosen]="chosen().includes(course.courseId)"
        [locked]="locked()"
        (choose)="choose.emit(course.courseId)"
      />
    </ng-template>
    @let isEmpty = schedule().answer()?.length === 0 && !registered().length;
    @if (!locked() && !isEmpty) {
      <p class="hint">{{ 'forms.labels.selectOneOfCourses' | translate }}</p>
    }
    @for (course of known(); track $index) {
      <ng-container *ngTemplateOutlet="card; context: { $implicit: course }" />
    }
    @if (!locked()) {
      <ng-container *appLoaded="schedule()">
        @for (course of others(); track $index) {
          <ng-container *ngTemplateOutlet="card; context: { $implicit: course }" />
        }
        @if (isEmpty) {
          <p class="velmo-card velmo-empty" role="status">{{ 'not-found.no-items' | translate }}</p>
        }
      </ng-container>
    }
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
  readonly chosen = input.required<string[]>();
  /** As the request tells them. The schedule may know more, or no longer hold them. */
  readonly registered = input.required<RegisterInSeminarCourses[]>();
  readonly locked = input(false);
  readonly choose = output<string>();

  private readonly offered = computed(() => this.schedule().answer() ?? []);
  protected readonly known = computed(() =>
    this.registered().map((course) => this.offered().find(({ courseId }) => courseId === course.courseId) ?? course),
  );
  protected readonly others = computed(() => this.offered().filter((course) => !this.known().includes(course)));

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
