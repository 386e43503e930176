import { Component, computed, inject, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { createUaeDate, getDaysInMonth, getUaeDateParts } from '../../api/core/uae-time';
import { formatDateParts } from '../../forms/dates';

const range = (length: number) => Array.from({ length }, (_, index) => index);

/** Formats a date without leading zeros, such as "7/3/2025". */
export function formatUnpaddedDate(date: Date): string {
  const { year, month, day } = getUaeDateParts(date);
  return `${day}/${month + 1}/${year}`;
}

/** Calendar for one month, in which the user selects a day. Weeks start on Sunday. */
@Component({
  selector: 'app-month-view',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <div class="bar">
      <ion-button
        fill="clear"
        [attr.aria-label]="
          ('forms.buttons.previous.label' | translate) + ': ' + formatMonth(addMonthsToCurrentDate(-1))
        "
        (click)="currentDateChanged.emit(addMonthsToCurrentDate(-1))"
      >
        <ion-icon slot="icon-only" name="chevron-back" aria-hidden="true" />
      </ion-button>
      <h2 aria-live="polite">{{ formatMonth(currentDate()) }}</h2>
      <ion-button
        fill="clear"
        [attr.aria-label]="('forms.buttons.next.label' | translate) + ': ' + formatMonth(addMonthsToCurrentDate(1))"
        (click)="currentDateChanged.emit(addMonthsToCurrentDate(1))"
      >
        <ion-icon slot="icon-only" name="chevron-forward" aria-hidden="true" />
      </ion-button>
    </div>
    <div class="days">
      @for (weekday of weekdays; track +weekday) {
        <span aria-hidden="true">{{ formatDateParts(weekday, { weekday: 'narrow' }) }}</span>
      }
      @for (day of days(); track +day) {
        <button
          type="button"
          [class.today]="+day === +today()"
          [attr.aria-pressed]="+day === +currentDate()"
          [attr.aria-label]="formatDateParts(day, { weekday: 'long' }) + ' ' + formatUnpaddedDate(day)"
          [style.grid-column-start]="$first ? firstColumn() : null"
          (click)="currentDateChanged.emit(day)"
        >
          {{ $index + 1 }}
        </button>
      }
    </div>
  `,
  styleUrl: './month.component.css',
})
export class MonthViewComponent {
  private readonly translate = inject(TranslateService);

  readonly today = input.required<Date>();
  readonly currentDate = input.required<Date>();
  readonly currentDateChanged = output<Date>();

  protected readonly formatUnpaddedDate = formatUnpaddedDate;
  protected readonly weekdays = range(7).map((day) => createUaeDate(2023, 0, 1 + day));
  protected readonly days = computed(() => {
    const { year, month } = getUaeDateParts(this.currentDate());
    return range(getDaysInMonth(year, month)).map((index) => createUaeDate(year, month, index + 1));
  });
  protected readonly firstColumn = computed(() => getUaeDateParts(this.days()[0]).weekday + 1);

  protected formatMonth(date: Date) {
    return this.formatDateParts(date, { month: 'long', year: 'numeric' });
  }

  protected formatDateParts(date: Date, parts: Intl.DateTimeFormatOptions) {
    return formatDateParts(date, this.translate.currentLang(), parts);
  }

  /** Returns the selected date plus a number of months. One month after 31 January is the last day of February. */
  protected addMonthsToCurrentDate(monthCount: number): Date {
    const { year, month, day } = getUaeDateParts(this.currentDate());
    const newMonth = month + monthCount;
    const lastDay = getDaysInMonth(year, newMonth);
    return createUaeDate(year, newMonth, Math.min(day, lastDay));
  }
}
