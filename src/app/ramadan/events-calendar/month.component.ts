import { Component, computed, inject, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { daysIn, momentOf, partsOf } from '../../api/core/clock';
import { dateWords } from '../../forms/dates';

const range = (length: number) => Array.from({ length }, (_, index) => index);

/** "7/3/2025" */
export function shortDate(date: Date): string {
  const { year, month, day } = partsOf(date);
  return `${day}/${month + 1}/${year}`;
}

/** The month around a day. Another day is chosen by a tap, or with another month. Weeks begin on Sunday. */
@Component({
  selector: 'app-month-view',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <div class="bar">
      <ion-button
        fill="clear"
        [attr.aria-label]="('forms.buttons.previous.label' | translate) + ': ' + monthOf(inMonth(-1))"
        (click)="currentDateChanged.emit(inMonth(-1))"
      >
        <ion-icon slot="icon-only" name="chevron-back" aria-hidden="true" />
      </ion-button>
      <h2 aria-live="polite">{{ monthOf(currentDate()) }}</h2>
      <ion-button
        fill="clear"
        [attr.aria-label]="('forms.buttons.next.label' | translate) + ': ' + monthOf(inMonth(1))"
        (click)="currentDateChanged.emit(inMonth(1))"
      >
        <ion-icon slot="icon-only" name="chevron-forward" aria-hidden="true" />
      </ion-button>
    </div>
    <div class="days">
      @for (weekday of weekdays; track +weekday) {
        <span aria-hidden="true">{{ write(weekday, { weekday: 'narrow' }) }}</span>
      }
      @for (day of days(); track +day) {
        <button
          type="button"
          [class.today]="+day === +today()"
          [attr.aria-pressed]="+day === +currentDate()"
          [attr.aria-label]="write(day, { weekday: 'long' }) + ' ' + shortDate(day)"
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

  protected readonly shortDate = shortDate;
  protected readonly weekdays = range(7).map((day) => momentOf(2023, 0, 1 + day));
  protected readonly days = computed(() => {
    const { year, month } = partsOf(this.currentDate());
    return range(daysIn(year, month)).map((index) => momentOf(year, month, index + 1));
  });
  protected readonly firstColumn = computed(() => partsOf(this.days()[0]).weekday + 1);

  protected monthOf(date: Date) {
    return this.write(date, { month: 'long', year: 'numeric' });
  }

  protected write(date: Date, parts: Intl.DateTimeFormatOptions) {
    return dateWords(date, this.translate.currentLang(), parts);
  }

  /** The same day of another month, or its last one. */
  protected inMonth(away: number): Date {
    const { year, month, day } = partsOf(this.currentDate());
    return momentOf(year, month + away, Math.min(day, daysIn(year, month + away)));
  }
}
