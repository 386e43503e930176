import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { createUaeDate, getUaeDateParts } from '../../api/core/uae-time';
import { compareDays, getBoundsError, getDayPeriod, range } from '../dates';
import { PickerColumnComponent } from './picker-column.component';
import { SheetComponent } from './sheet.component';

/** What the user selects in a date sheet. */
export type DatePresentation = 'date' | 'month-year' | 'time';

/** The selected values of all picker columns. AM has the value 0 and PM the value 12, which is added to the hour. */
interface DateParts {
  year: number;
  month: number;
  day: number;
  hour: number;
  minute: number;
  halfOfDay: number;
}

function toDateParts(date: Date): DateParts {
  const { year, month, day, hour, minute } = getUaeDateParts(date);
  return { year, month, day, hour: hour % 12, minute, halfOfDay: hour < 12 ? 0 : 12 };
}

/** Creates a picker column for one part of the date. `toLabel` formats its values. */
const createColumn = (
  part: keyof DateParts,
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
    <app-sheet [title]="title()" [clearable]="clearable()" [errorKey]="errorKey()" (confirmed)="confirm()">
      <div [class.clock]="presentation() === 'time'">
        @for (column of columns(); track column.part) {
          <app-wheel
            [class.month]="column.part === 'month'"
            [label]="'forms.labels.' + column.part | translate"
            [options]="column.options"
            [value]="parts()[column.part]"
            (valueChange)="setDatePart(column.part, $event)"
            (keydown.enter)="confirm()"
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
  readonly presentation = input<DatePresentation>('date');
  readonly value = input.required<Date>();
  readonly min = input(createUaeDate(1900, 0));
  readonly max = input(createUaeDate(2100, 0));
  /** The date in the submitted request. The user can keep it, even if it is before `min` or after `max`. */
  readonly storedDate = input<Date>();
  readonly clearable = input(false);

  private readonly modals = inject(ModalController);
  private readonly translate = inject(TranslateService);

  protected readonly parts = linkedSignal(() => toDateParts(this.value()));
  /** The error appears when the user confirms an invalid date, and disappears when they select another one. */
  protected readonly errorKey = linkedSignal<DateParts, string | undefined>({
    source: this.parts,
    computation: () => undefined,
  });
  protected readonly columns = computed(() => {
    if (this.presentation() === 'time') return this.createTimeColumns();
    const [day, month, year] = this.createDateColumns();
    return this.presentation() === 'date' ? [day, month, year] : [month, year];
  });

  protected setDatePart(part: keyof DateParts, value: string | number | undefined) {
    this.parts.update((parts) => ({ ...parts, [part]: Number(value) }));
  }

  /**
   * Creates the columns for day, month and year. Each column has all its values, so that the user can select the day
   * before the month. The sheet rejects an invalid date only at the end.
   */
  private createDateColumns() {
    const monthNames: string[] = this.translate.instant('forms.monthNames');
    // The current value can be outside the bounds, for example the date of an old request.
    const years = [this.min(), this.max(), this.value()].map((date) => getUaeDateParts(date).year);
    const firstYear = Math.min(...years);
    const lastYear = Math.max(...years);
    return [
      createColumn('day', range(1, 31)),
      createColumn('month', range(0, 11), (value) => monthNames[value]),
      createColumn('year', range(firstYear, lastYear)),
    ];
  }

  private createTimeColumns() {
    return [
      // A 12-hour clock shows the hour 0 as 12.
      createColumn('hour', range(0, 11), (value) => value || 12),
      createColumn('minute', range(0, 59), (value) => String(value).padStart(2, '0')),
      createColumn('halfOfDay', [0, 12], (value) => getDayPeriod(value, this.translate.getCurrentLang())),
    ];
  }

  /** Closes the sheet with the selected date, or shows an error if the date is not valid. */
  protected confirm() {
    const error = this.getError();
    this.errorKey.set(error);
    if (!error) this.modals.dismiss(this.getSelectedDate());
  }

  /** Returns the translation key of the error if the user cannot select this date. */
  private getError(): string | undefined {
    // The columns offer only valid times.
    if (this.presentation() === 'time') return undefined;
    const date = this.getSelectedDate();
    // A date that does not exist, such as 31 February, becomes a date in the next month.
    const doesDateExist = getUaeDateParts(date).month === this.parts().month;
    if (!doesDateExist) return 'forms.validations.chooseEarlierDay';
    const storedDate = this.storedDate();
    // The date of a submitted request stays valid, even if it is before `min` or after `max` by now.
    const isStoredDate = !!storedDate && compareDays(date, storedDate) === 0;
    if (isStoredDate) return undefined;
    // If the user selects only a month, `date` and `min` are the first day of a month.
    return getBoundsError(date, this.min(), this.max(), compareDays);
  }

  /** Returns the selected date or time. The date of a month is its first day. */
  private getSelectedDate(): Date {
    const { year, month, day, hour, minute, halfOfDay } = this.parts();
    switch (this.presentation()) {
      case 'time':
        // `halfOfDay` is 0 or 12, and `hour` is 0 to 11. For example, 3 PM is 12 + 3.
        return createUaeDate(year, month, day, halfOfDay + hour, minute);
      case 'month-year':
        return createUaeDate(year, month);
      case 'date':
        return createUaeDate(year, month, day);
    }
  }
}
