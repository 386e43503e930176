import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getUaeDateParts } from '../../api/core/uae-time';
import {
  compareHijri,
  getDaysInHijriMonth,
  getHijriToday,
  HIJRI_YEARS,
  HijriDate,
  toGregorian,
} from '../../common/hijri';
import { HijriDatepickerI18n } from '../../common/hijri-names';
import { getBoundsError, range } from '../dates';
import { SheetComponent } from './sheet.component';

/** Sheet modal in which the user selects a Hijri date: a calendar month, and dropdowns for month and year. */
@Component({
  selector: 'app-hijri-sheet',
  // The class tells Ionic that a swipe scrolls a sheet that is higher than the screen.
  host: { class: 'ion-content-scroll-host' },
  imports: [IonIcon, SheetComponent, TranslatePipe],
  template: `
    <app-sheet [title]="title()" [clearable]="clearable()" [errorKey]="errorKey()" (confirmed)="confirm()">
      <div class="lists">
        <div class="velmo-box">
          <select
            #month
            [attr.aria-label]="'forms.labels.month' | translate"
            (change)="changeDate({ month: +month.value })"
          >
            @for (number of months; track number) {
              <option [value]="number" [selected]="number === date().month">
                {{ names.getMonthFullName(number) }}
              </option>
            }
          </select>
          <ion-icon name="chevron-down" aria-hidden="true" />
        </div>
        <div class="velmo-box">
          <select
            #year
            [attr.aria-label]="'forms.labels.year' | translate"
            (change)="changeDate({ year: +year.value })"
          >
            @for (number of years(); track number) {
              <option [value]="number" [selected]="number === date().year">{{ number }}</option>
            }
          </select>
          <ion-icon name="chevron-down" aria-hidden="true" />
        </div>
      </div>
      <div class="month" role="radiogroup" [attr.aria-label]="title()">
        @for (weekday of weekdays; track weekday) {
          <span class="velmo-muted" aria-hidden="true">{{ names.getWeekdayShortName(weekday) }}</span>
        }
        @for (day of days(); track day.day) {
          <label
            [class.is-chosen]="day.day === date().day"
            [style.grid-column-start]="day.day === 1 ? firstColumn() : null"
          >
            <input
              type="radio"
              name="day"
              [attr.aria-label]="names.getDayAriaLabel(day)"
              [checked]="day.day === date().day"
              [disabled]="!!getDateError(day)"
              (change)="changeDate(day)"
              (keydown.enter)="confirm()"
            />
            {{ day.day }}
          </label>
        }
      </div>
    </app-sheet>
  `,
  styles: `
    .lists {
      display: flex;
      gap: var(--velmo-space-2);
    }
    .lists > div {
      flex: 1;
    }
    .month {
      display: grid;
      grid-template-columns: repeat(7, 1fr);
      margin: var(--velmo-space-3) calc(-1 * var(--velmo-space-3));
      text-align: center;
    }
    /* Seven weekday names must fit on the narrowest screen. */
    span {
      font-size: min(var(--velmo-text-sm), 4vw);
    }
    label {
      position: relative;
      display: grid;
      place-items: center;
      min-height: 44px;
      border-radius: var(--velmo-radius-sm);
    }
    input {
      position: absolute;
      inset: 0;
      opacity: 0;
    }
    .is-chosen {
      background: var(--velmo-now);
      color: #ffffff;
    }
    label:has(:focus-visible) {
      outline: 3px solid var(--velmo-focus);
    }
    label:has(:disabled) {
      opacity: 0.4;
    }
  `,
})
export class HijriSheetComponent {
  readonly title = input.required<string>();
  readonly value = input<HijriDate>();
  readonly min = input<HijriDate>();
  readonly max = input<HijriDate>();
  readonly clearable = input(false);

  private readonly modals = inject(ModalController);
  protected readonly names = inject(HijriDatepickerI18n);
  protected readonly months = range(1, 12);
  protected readonly weekdays = [7, 1, 2, 3, 4, 5, 6];

  /** The selected date. */
  protected readonly date = linkedSignal(() => this.value() ?? getHijriToday());
  /** The error appears when the user confirms an invalid date, and disappears when they select another one. */
  protected readonly errorKey = linkedSignal<HijriDate, string | undefined>({
    source: this.date,
    computation: () => undefined,
  });
  protected readonly years = computed(() =>
    range(this.min()?.year ?? HIJRI_YEARS.first, this.max()?.year ?? HIJRI_YEARS.last),
  );
  protected readonly days = computed(() => {
    const { year, month } = this.date();
    return range(1, getDaysInHijriMonth(year, month)).map((day) => ({ year, month, day }));
  });
  /** Column of the first day of the month in the calendar grid: 1 for Sunday, 7 for Saturday. */
  protected readonly firstColumn = computed(() => getUaeDateParts(toGregorian(this.days()[0])).weekday + 1);

  /** Selects another day, month or year. The 30th becomes the last day of a shorter month. */
  protected changeDate(changes: Partial<HijriDate>) {
    const { year, month, day } = { ...this.date(), ...changes };
    this.date.set({ year, month, day: Math.min(day, getDaysInHijriMonth(year, month)) });
  }

  protected getDateError(date: HijriDate) {
    return getBoundsError(date, this.min(), this.max(), compareHijri);
  }

  /** Closes the sheet with the selected date, or shows an error if the date is not valid. */
  protected confirm() {
    const error = this.getDateError(this.date());
    this.errorKey.set(error);
    if (!error) this.modals.dismiss(this.date());
  }
}
