import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { daysIn, momentOf, partsOf } from '../../api/core/clock';
import { compareDays, halfOfDay, outside, range } from '../dates';
import { SheetComponent } from './sheet.component';
import { WheelComponent } from './wheel.component';

/** What the wheels turn. */
function wheelsAt(date: Date) {
  const { year, month, day, hour, minute } = partsOf(date);
  return { year, month, day, hour: hour % 12, minute, halfOfDay: hour < 12 ? 0 : 12 };
}
type Parts = ReturnType<typeof wheelsAt>;
type Part = keyof Parts;

const dateOf = ({ year, month, day, hour, minute, halfOfDay }: Parts) =>
  momentOf(year, month, Math.min(day, daysIn(year, month)), halfOfDay + hour, minute);

const wheel = (part: Part, values: number[], label: (value: number) => string | number = (value) => value) => ({
  part,
  options: values.map((value) => ({ value, label: label(value) })),
});

/** Wheels for a date, a month or a time of day, in the order in which the field shows them. */
@Component({
  selector: 'app-date-sheet',
  imports: [SheetComponent, TranslatePipe, WheelComponent],
  template: `
    <app-sheet [title]="title()" [value]="date" [refusal]="refusal" [clear]="clear()">
      <div [class.clock]="wheels() === 'time'">
        @for (wheel of shown(); track wheel.part) {
          <app-wheel
            [class.month]="wheel.part === 'month'"
            [label]="'forms.labels.' + wheel.part | translate"
            [options]="wheel.options"
            [value]="parts()[wheel.part]"
            (turned)="turn(wheel.part, +$event)"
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
  readonly wheels = input<'date' | 'month-year' | 'time'>('date');
  readonly value = input.required<Date>();
  readonly min = input(momentOf(1900, 0));
  readonly max = input(momentOf(2100, 0));
  /** A day that is taken as well, though it lies outside of the bounds. */
  readonly inTime = input<Date>();
  readonly clear = input(false);

  private readonly translate = inject(TranslateService);

  /** Also those of a day that has passed since it was chosen. */
  private readonly years = computed(() => {
    const days = [this.min(), this.max(), this.value(), this.inTime() ?? this.value()];
    const years = days.map((day) => partsOf(day).year);
    return range(Math.min(...years), Math.max(...years));
  });
  /** What has been chosen on each wheel. The 31st stays chosen while a shorter month shows its last day. */
  private readonly chosen = linkedSignal(() => wheelsAt(this.value()));
  protected readonly date = computed(() => dateOf(this.chosen()));
  protected readonly parts = computed(() => wheelsAt(this.date()));
  protected readonly refusal = computed(() => {
    const [day, inTime] = [this.date(), this.inTime()];
    return inTime && !compareDays(day, inTime) ? undefined : outside(day, this.min(), this.max(), compareDays);
  });
  protected readonly shown = computed(() => {
    if (this.wheels() === 'time') return this.clock();
    const [day, month, year] = this.calendar();
    return this.wheels() === 'date' ? [day, month, year] : [month, year];
  });

  protected turn(part: Part, value: number) {
    this.chosen.update((chosen) => ({ ...chosen, [part]: value }));
  }

  /** All days and months are on offer, also those that lie within the bounds in another year alone. */
  private calendar() {
    const names: string[] = this.translate.instant('forms.monthNames');
    return [
      wheel('day', range(1, 31)),
      wheel('month', range(0, 11), (value) => names[value]),
      wheel('year', this.years()),
    ];
  }

  private clock() {
    return [
      wheel('hour', [0, ...range(1, 11)], (value) => value || 12),
      wheel('minute', range(0, 59), (value) => String(value).padStart(2, '0')),
      wheel('halfOfDay', [0, 12], (value) => halfOfDay(value, this.translate.getCurrentLang())),
    ];
  }
}
