import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonPicker } from '@ionic/angular/ion-picker';
import { IonPickerColumn } from '@ionic/angular/ion-picker-column';
import { IonPickerColumnOption } from '@ionic/angular/ion-picker-column-option';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { halfOfDay } from '../dates';
import { SheetComponent } from './sheet.component';

interface Wheel {
  caption: string;
  value: number;
  options: { value: number; label: string | number }[];
  turn: (value: number) => Date;
}

const count = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, index) => first + index);
const named = (values: number[], label: (value: number) => string | number = (value) => value) =>
  values.map((value) => ({ value, label: label(value) }));

/** Wheels for a date, a month or a time of day, in the order in which the field shows them. */
@Component({
  selector: 'app-date-sheet',
  imports: [IonPicker, IonPickerColumn, IonPickerColumnOption, SheetComponent, TranslatePipe],
  template: `
    <app-sheet [title]="title()" (choose)="modals.dismiss(date())">
      <ion-picker [class.clock]="wheels() === 'time'">
        @for (wheel of shown(); track wheel.caption) {
          <ion-picker-column
            [ariaLabel]="wheel.caption | translate"
            [value]="wheel.value"
            (ionChange)="date.set(within(wheel.turn(+$event.detail.value!)))"
          >
            @for (option of wheel.options; track option.value) {
              <ion-picker-column-option [value]="option.value">{{ option.label }}</ion-picker-column-option>
            }
          </ion-picker-column>
        }
      </ion-picker>
    </app-sheet>
  `,
  styles: `
    ion-picker:not(.clock) {
      direction: inherit;
    }
    /* "9:30" is written from left to right in Arabic too, but what follows it stands to its left */
    :host-context([dir='rtl']) .clock > :last-child {
      order: -1;
    }
  `,
})
export class DateSheetComponent {
  readonly title = input.required<string>();
  readonly wheels = input<'date' | 'month-year' | 'time'>('date');
  readonly value = input.required<Date>();
  readonly min = input(new Date(1900, 0));
  readonly max = input(new Date(2100, 0));

  protected readonly modals = inject(ModalController);
  private readonly translate = inject(TranslateService);

  protected readonly date = linkedSignal(() => this.within(this.value()));
  protected readonly shown = computed(() => {
    if (this.wheels() === 'time') return this.clock(this.date());
    const [day, month, year] = this.calendar(this.date());
    return this.wheels() === 'date' ? [day, month, year] : [month, year];
  });

  protected within(date: Date): Date {
    return new Date(Math.min(Math.max(+date, +this.min()), +this.max()));
  }

  /** Each wheel has only what lies within the bounds, going by the wheels that stand for more. */
  private calendar(date: Date): Wheel[] {
    const [min, max] = [this.min(), this.max()];
    const [year, month, day] = [date.getFullYear(), date.getMonth(), date.getDate()];
    const lastDay = (month: number, year: number) => new Date(year, month + 1, 0).getDate();
    const on = (year: number, month: number, day: number) => {
      const moment = new Date(date);
      moment.setFullYear(year, month, Math.min(day, lastDay(month, year)));
      return moment;
    };
    const isFirstYear = year === min.getFullYear();
    const isLastYear = year === max.getFullYear();
    const months = count(isFirstYear ? min.getMonth() : 0, isLastYear ? max.getMonth() : 11);
    const days = count(
      isFirstYear && month === min.getMonth() ? min.getDate() : 1,
      isLastYear && month === max.getMonth() ? max.getDate() : lastDay(month, year),
    );
    const names: string[] = this.translate.instant('forms.monthNames');
    return [
      { caption: 'forms.labels.day', value: day, options: named(days), turn: (value) => on(year, month, value) },
      {
        caption: 'forms.labels.month',
        value: month,
        options: named(months, (value) => names[value]),
        turn: (value) => on(year, value, day),
      },
      {
        caption: 'forms.labels.year',
        value: year,
        options: named(count(min.getFullYear(), max.getFullYear())),
        turn: (value) => on(value, month, day),
      },
    ];
  }

  private clock(date: Date): Wheel[] {
    const [hours, minutes] = [date.getHours(), date.getMinutes()];
    const half = hours < 12 ? 0 : 12;
    const at = (hours: number, minutes: number) => {
      const moment = new Date(date);
      moment.setHours(hours, minutes);
      return moment;
    };
    return [
      {
        caption: 'forms.labels.hour',
        value: hours % 12,
        options: named([0, ...count(1, 11)], (value) => value || 12),
        turn: (value) => at(half + value, minutes),
      },
      {
        caption: 'forms.labels.minute',
        value: minutes,
        options: named(count(0, 59), (value) => String(value).padStart(2, '0')),
        turn: (value) => at(hours, value),
      },
      {
        caption: 'forms.labels.halfOfDay',
        value: half,
        options: named([0, 12], (value) => halfOfDay(value, this.translate.getCurrentLang())),
        turn: (value) => at(value + (hours % 12), minutes),
      },
    ];
  }
}
