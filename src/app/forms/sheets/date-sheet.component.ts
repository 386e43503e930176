import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { createUaeDate, getDaysInMonth, getUaeDateParts } from '../../api/core/uae-time';
import { compareDays, getBoundsError, getDayPeriod, range } from '../dates';
import { SheetComponent } from './sheet.component';
import { PickerColumnComponent } from './picker-column.component';

/** What the wheels turn. */
function toColumnValues(date: Date) {
  const { year, month, day, hour, minute } = getUaeDateParts(date);
  return { year, month, day, hour: hour % 12, minute, halfOfDay: hour < 12 ? 0 : 12 };
}
type Parts = ReturnType<typeof toColumnValues>;
type Part = keyof Parts;

const toDate = ({ year, month, day, hour, minute, halfOfDay }: Parts) =>
  createUaeDate(year, month, Math.min(day, getDaysInMonth(year, month)), halfOfDay + hour, minute);

const createColumn = (part: Part, values: number[], label: (value: number) => string | number = (value) => value) => ({
  part,
  options: values.map((value) => ({ value, label: label(value) })),
});

/** Wheels for a date, a month or a time of day, in the order in which the field shows them. */
@Component({
  selector: 'app-date-sheet',
  imports: [SheetComponent, TranslatePipe, PickerColumnComponent],
  template: `
    <app-sheet [title]="title()" [value]="date" [error]="error" [clearable]="clearable()">
      <div [class.clock]="presentation() === 'time'">
        @for (wheel of columns(); track wheel.part) {
          <app-wheel
            [class.month]="wheel.part === 'month'"
            [label]="'forms.labels.' + wheel.part | translate"
            [options]="wheel.options"
            [value]="parts()[wheel.part]"
            (selected)="selectPart(wheel.part, +$event)"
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
  /** A day that is taken as well, though it lies outside of the bounds. */
  readonly storedDate = input<Date>();
  readonly clearable = input(false);

  private readonly translate = inject(TranslateService);

  /** Also those of a day that has passed since it was chosen. */
  private readonly years = computed(() => {
    const days = [this.min(), this.max(), this.value(), this.storedDate() ?? this.value()];
    const years = days.map((day) => getUaeDateParts(day).year);
    return range(Math.min(...years), Math.max(...years));
  });
  /** What has been chosen on each wheel. The 31st stays chosen while a shorter month shows its last day. */
  private readonly selectedParts = linkedSignal(() => toColumnValues(this.value()));
  protected readonly date = computed(() => toDate(this.selectedParts()));
  protected readonly parts = computed(() => toColumnValues(this.date()));
  protected readonly error = computed(() => {
    const [day, storedDate] = [this.date(), this.storedDate()];
    return storedDate && !compareDays(day, storedDate)
      ? undefined
      : getBoundsError(day, this.min(), this.max(), compareDays);
  });
  protected readonly columns = computed(() => {
    if (this.presentation() === 'time') return this.createTimeColumns();
    const [day, month, year] = this.createDateColumns();
    return this.presentation() === 'date' ? [day, month, year] : [month, year];
  });

  protected selectPart(part: Part, value: number) {
    this.selectedParts.update((selectedParts) => ({ ...selectedParts, [part]: value }));
  }

  /** All days and months are on offer, also those that lie within the bounds in another year alone. */
  private createDateColumns() {
    const names: string[] = this.translate.instant('forms.monthNames');
    return [
      createColumn('day', range(1, 31)),
      createColumn('month', range(0, 11), (value) => names[value]),
      createColumn('year', this.years()),
    ];
  }

  private createTimeColumns() {
    return [
      createColumn('hour', [0, ...range(1, 11)], (value) => value || 12),
      createColumn('minute', range(0, 59), (value) => String(value).padStart(2, '0')),
      createColumn('halfOfDay', [0, 12], (value) => getDayPeriod(value, this.translate.getCurrentLang())),
    ];
  }
}
