import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RegisterInSeminarCourses } from '../../../api/register-in-seminar';
import { OptionItem } from '../../../api/shared';
import { Facts } from '../../../common/page/facts.component';
import { LoadedDirective, LoadState } from '../../../common/page/loaded.directive';
import { SelectableCardComponent } from '../../request-form/selectable-card.component';

const joinLabels = (items: OptionItem[] = []) => items.map(({ label }) => label).join(' , ');

/** List of the courses for a lesson. The user selects one of them. */
@Component({
  selector: 'app-course-list',
  imports: [SelectableCardComponent, LoadedDirective, NgTemplateOutlet, TranslatePipe],
  template: `
    <ng-template #card let-course>
      <app-choice-card
        [record]="course"
        [facts]="facts"
        [selected]="selectedIds().includes(course.courseId)"
        [disabled]="disabled()"
        (toggled)="courseSelected.emit(course.courseId)"
      />
    </ng-template>
    @let isEmpty = scheduleLoader().value()?.length === 0 && !registeredCourses().length;
    @if (!disabled() && !isEmpty) {
      <p class="hint">{{ 'forms.labels.selectOneOfCourses' | translate }}</p>
    }
    @for (course of updatedRegisteredCourses(); track $index) {
      <ng-container *ngTemplateOutlet="card; context: { $implicit: course }" />
    }
    @if (!disabled()) {
      <ng-container *appLoaded="scheduleLoader()">
        @for (course of otherCourses(); track $index) {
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
  readonly scheduleLoader = input.required<LoadState<RegisterInSeminarCourses[] | null>>();
  readonly selectedIds = input.required<string[]>();
  /** Courses of the submitted request. The current schedule may not contain them any more. */
  readonly registeredCourses = input.required<RegisterInSeminarCourses[]>();
  readonly disabled = input(false);
  readonly courseSelected = output<string>();

  private readonly offeredCourses = computed(() => this.scheduleLoader().value() ?? []);
  protected readonly updatedRegisteredCourses = computed(() =>
    this.registeredCourses().map(
      (course) => this.offeredCourses().find(({ courseId }) => courseId === course.courseId) ?? course,
    ),
  );
  protected readonly otherCourses = computed(() =>
    this.offeredCourses().filter((course) => !this.updatedRegisteredCourses().includes(course)),
  );

  protected readonly facts: Facts<RegisterInSeminarCourses> = (course) => [
    ['forms.labels.coursePeriod', joinLabels(course.coursePeriod)],
    ['forms.labels.daysOfWeek', joinLabels(course.daysOfWeek)],
    ['forms.labels.gender', course.gender?.label],
    ['forms.labels.instructor', course.instructor?.label],
    ['forms.labels.language', joinLabels(course.language)],
    ['forms.labels.location', course.location?.label],
    ['forms.labels.target', course.target?.label],
    ['forms.labels.schedule', course.schedule],
    ['forms.labels.transportation', course.transportation],
    ['forms.labels.notes', course.notes || '–'],
  ];
}
