import { formatDate } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { chevronBack, chevronForward } from 'ionicons/icons';

const range = (length: number) => Array.from({ length }, (_, index) => index);

/** The month around a day. Another day is chosen by a tap, or with another month. Weeks begin on Sunday. */
@Component({
  selector: 'app-month-view',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <div class="bar">
      <ion-button
        fill="clear"
        [attr.aria-label]="'forms.buttons.previous.label' | translate"
        (click)="currentDateChanged.emit(inMonth(-1))"
      >
        <ion-icon slot="icon-only" name="chevron-back" aria-hidden="true" />
      </ion-button>
      <h2 aria-live="polite">{{ write(currentDate(), 'MMMM y') }}</h2>
      <ion-button
        fill="clear"
        [attr.aria-label]="'forms.buttons.next.label' | translate"
        (click)="currentDateChanged.emit(inMonth(1))"
      >
        <ion-icon slot="icon-only" name="chevron-forward" aria-hidden="true" />
      </ion-button>
    </div>
    <div class="days">
      @for (weekday of weekdays; track +weekday) {
        <span aria-hidden="true">{{ write(weekday, 'EEEEE') }}</span>
      }
      @for (day of days(); track +day) {
        <button
          type="button"
          [class.today]="day.toDateString() === today"
          [attr.aria-pressed]="day.toDateString() === currentDate().toDateString()"
          [attr.aria-label]="write(day, 'EEEE d/M/y')"
          [style.grid-column-start]="$first ? day.getDay() + 1 : null"
          (click)="currentDateChanged.emit(day)"
        >
          {{ day.getDate() }}
        </button>
      }
    </div>
  `,
  styleUrl: './month.component.css',
})
export class MonthViewComponent {
  private readonly translate = inject(TranslateService);

  readonly currentDate = input.required<Date>();
  readonly currentDateChanged = output<Date>();

  protected get today() {
    return new Date().toDateString();
  }

  protected readonly weekdays = range(7).map((day) => new Date(2023, 0, 1 + day));
  protected readonly days = computed(() => {
    const [year, month] = [this.currentDate().getFullYear(), this.currentDate().getMonth()];
    return range(lengthOf(year, month)).map((index) => new Date(year, month, index + 1));
  });

  constructor() {
    addIcons({ chevronBack, chevronForward });
  }

  protected write(date: Date, format: string) {
    return formatDate(date, format, this.translate.currentLang() ?? 'ar');
  }

  /** The same day of another month, or its last one. */
  protected inMonth(away: number): Date {
    const date = this.currentDate();
    const [year, month] = [date.getFullYear(), date.getMonth() + away];
    return new Date(year, month, Math.min(date.getDate(), lengthOf(year, month)));
  }
}

const lengthOf = (year: number, month: number) => new Date(year, month + 1, 0).getDate();
