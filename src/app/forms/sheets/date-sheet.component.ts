import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { createUaeDate, getDaysInMonth, getUaeDateParts } from '../../api/core/uae-time';
import { compareDays, getBoundsError, getDayPeriod, range } from '../dates';
import { SheetComponent } from './sheet.component';
import { PickerColumnComponent } from './picker-column.component';

/** Splits a date into the values of the picker columns. */
function toColumnValues(date: Date) {
  const { year, month, day, hour, minute } = getUaeDateParts(date);
  return { year, month, day, hour: hour % 12, minute, halfOfDay: hour < 12 ? 0 : 12 };
}
type Parts = ReturnType<typeof toColumnValues>;
type DatePart = keyof Parts;

/** Converts the values of the picker columns to a date. The 31st becomes the last day of a shorter month. */
function toDate({ year, month, day, hour, minute, halfOfDay }: Parts): Date {
  const existingDay = Math.min(day, getDaysInMonth(year, month));
  return createUaeDate(year, month, existingDay, halfOfDay + hour, minute);
}

/** Creates a picker column for one part of the date. `toLabel` formats its values. */
const createColumn = (
  part: DatePart,
  values: number[],
  toLabel: (value: number) => string | number = (value) => value,
) => ({
  part,
  options: values.map((value) => ({ value, label: toLabel(value) })),
});

/** Sheet modal in which the user selects a date, a month or a time in picker columns. */
@Component({
  selector: 'app-date-sheet',
  imports: [SheetComponent, TranslatePipe, PickerColumnComponent],
  template: `
    <app-sheet [title]="title()" [value]="date" [error]="error" [clearable]="clearable()">
      <div [class.clock]="presentation() === 'time'">
        @for (column of columns(); track column.part) {
          <app-wheel
            [class.month]="column.part === 'month'"
            [label]="'forms.labels.' + column.part | translate"
            [options]="column.options"
            [value]="parts()[column.part]"
            (selected)="setDatePart(column.part, +$event)"
          />
        }
      </div>
    </app-sheet>
  `,
  styles: `
    div {
      display: flex;
      gap: 2px;
    }
    .month {
      flex-grow: 2;
    }
    /* "9:30" is written from left to right in Arabic too, but what follows it stands to its left */
    .clock {
      direction: ltr;
    }
    :host-context([dir='rtl']) .clock > :last-child {
      order: -1;
    }
  `,
})
export class DateSheetComponent {
  readonly title = input.required<string>();
  readonly presentation = input<'date' | 'month-year' | 'time'>('date');
  readonly value = input.required<Date>();
  readonly min = input(createUaeDate(1900, 0));
  readonly max = input(createUaeDate(2100, 0));
  /** The date in the submitted request. The user can keep it, even if it is before `min` or after `max`. */
  readonly storedDate = input<Date>();
  readonly clearable = input(false);

  private readonly translate = inject(TranslateService);

  /**
   * The years that the user can select: from `min` to `max`, and the years of the selected date and of the submitted
   * request.
   */
  private readonly years = computed(() => {
    const dates = [this.min(), this.max(), this.value(), this.storedDate() ?? this.value()];
    const years = dates.map((date) => getUaeDateParts(date).year);
    return range(Math.min(...years), Math.max(...years));
  });
  /**
   * The selected values of the picker columns. The day can be 31 in a shorter month, so that the next long month
   * selects the 31st again.
   */
  private readonly selectedParts = linkedSignal(() => toColumnValues(this.value()));
  protected readonly date = computed(() => toDate(this.selectedParts()));
  protected readonly parts = computed(() => toColumnValues(this.date()));
  protected readonly error = computed(() => {
    const date = this.date();
    const storedDate = this.storedDate();
    const isStoredDate = !!storedDate && compareDays(date, storedDate) === 0;
    return isStoredDate ? undefined : getBoundsError(date, this.min(), this.max(), compareDays);
  });
  protected readonly columns = computed(() => {
    if (this.presentation() === 'time') return this.createTimeColumns();
    const [day, month, year] = this.createDateColumns();
    return this.presentation() === 'date' ? [day, month, year] : [month, year];
  });

  protected setDatePart(datePart: DatePart, value: number) {
    this.selectedParts.update((selectedParts) => ({ ...selectedParts, [datePart]: value }));
  }

  /** Creates the columns for day, month and year. An invalid date shows an error only when the user confirms it. */
  private createDateColumns() {
    const names: string[] = this.translate.instant('forms.monthNames');
    return [
      createColumn('day', range(1, 31)),
      createColumn('month', range(0, 11), (value) => names[value]),
      createColumn('year', this.years()),
    ];
  }

  /** Creates the columns of a 12-hour clock. AM has the value 0 and PM the value 12, which is added to the hour. */
  private createTimeColumns() {
    return [
      // A 12-hour clock shows the hour 0 as 12.
      createColumn('hour', [0, ...range(1, 11)], (value) => value || 12),
      createColumn('minute', range(0, 59), (value) => String(value).padStart(2, '0')),
      createColumn('halfOfDay', [0, 12], (value) => getDayPeriod(value, this.translate.getCurrentLang())),
    ];
  }
}
