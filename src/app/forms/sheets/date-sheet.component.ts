import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { daysIn, momentOf, noonOf, partsOf } from '../../api/core/clock';
import { halfOfDay, range } from '../dates';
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
    <app-sheet [title]="title()" (choose)="modals.dismiss(date())">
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

  protected readonly modals = inject(ModalController);
  private readonly translate = inject(TranslateService);

  protected readonly date = linkedSignal(() => this.within(this.value()));
  protected readonly parts = computed(() => wheelsAt(this.date()));
  protected readonly shown = computed(() => {
    if (this.wheels() === 'time') return this.clock();
    const [day, month, year] = this.calendar();
    return this.wheels() === 'date' ? [day, month, year] : [month, year];
  });
  /** The wheel that was turned last, what all showed before, and what has been chosen on them since. */
  private turning?: { part: Part; before: Parts; chosen: Parts };

  protected turn(part: Part, value: number) {
    if (this.turning?.part !== part) {
      const before = this.parts();
      // these stay as they were chosen, whatever shorter months and the bounds have made of them
      const { day, month } = this.turning?.chosen ?? before;
      this.turning = { part, before, chosen: { ...before, day, ...(part === 'year' && { month }) } };
    }
    const { before, chosen } = this.turning;
    chosen[part] = value;
    // whoever only looks around finds everything as it was
    const wanted = value === before[part] ? before : chosen;
    // a day that has passed is that of the next month, a month that of the next year; of a birth the year is turned anyway
    const isLongAgo = this.beyond(new Date()) < 0;
    const months = { day: isLongAgo ? 12 : 1, month: 12 }[part as string] ?? 0;
    const month = wanted.month + months * this.beyond(dateOf(wanted));
    this.date.set(this.within(dateOf({ ...wanted, month })));
  }

  /** Whether a day comes too early (1), too late (-1), or lies within the bounds (0). */
  private beyond(date: Date): number {
    const day = +noonOf(date);
    return Number(day < +noonOf(this.min())) - Number(day > +noonOf(this.max()));
  }

  private within(date: Date): Date {
    return [date, this.min(), this.max()].at(this.beyond(date))!;
  }

  /** All days and months are on offer, also those that lie within the bounds in another year alone. */
  private calendar() {
    const names: string[] = this.translate.instant('forms.monthNames');
    return [
      wheel('day', range(1, 31)),
      wheel('month', range(0, 11), (value) => names[value]),
      wheel('year', range(partsOf(this.min()).year, partsOf(this.max()).year)),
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
