import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { daysIn, momentOf, partsOf } from '../../api/core/clock';
import { halfOfDay } from '../dates';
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

const count = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, index) => first + index);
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
  /** The wheel that was turned last, and where all stood before: a month that is only passed shortens no date. */
  private turning?: { part: Part; from: Parts };

  protected turn(part: Part, value: number) {
    if (this.turning?.part !== part) this.turning = { part, from: this.parts() };
    this.date.set(this.within(dateOf({ ...this.turning.from, [part]: value })));
  }

  private within(date: Date): Date {
    return new Date(Math.min(Math.max(+date, +this.min()), +this.max()));
  }

  /** Each wheel has only what lies within the bounds, going by the wheels that stand for more. */
  private calendar() {
    const [min, max] = [partsOf(this.min()), partsOf(this.max())];
    const { year, month } = this.parts();
    const isFirstYear = year === min.year;
    const isLastYear = year === max.year;
    const months = count(isFirstYear ? min.month : 0, isLastYear ? max.month : 11);
    const days = count(
      isFirstYear && month === min.month ? min.day : 1,
      isLastYear && month === max.month ? max.day : daysIn(year, month),
    );
    const names: string[] = this.translate.instant('forms.monthNames');
    return [
      wheel('day', days),
      wheel('month', months, (value) => names[value]),
      wheel('year', count(min.year, max.year)),
    ];
  }

  private clock() {
    return [
      wheel('hour', [0, ...count(1, 11)], (value) => value || 12),
      wheel('minute', count(0, 59), (value) => String(value).padStart(2, '0')),
      wheel('halfOfDay', [0, 12], (value) => halfOfDay(value, this.translate.getCurrentLang())),
    ];
  }
}
