import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { HijriDate } from './hijri';

/** Prevents line breaks within a date. A date range may still wrap between both dates. */
export const withNonBreakingSpaces = (date?: string | null) =>
  (date ?? '')
    .split(' - ')
    .map((singleDate) => singleDate.replaceAll(' ', '\u00a0'))
    .join(' - ');

/** Translates the months and weekdays of the Hijri calendar. */
@Injectable({ providedIn: 'root' })
export class HijriDatepickerI18n {
  private readonly translate = inject(TranslateService);

  /** Returns the short name of a weekday, from 1 (Monday) to 7 (Sunday). */
  getWeekdayShortName(weekday: number): string {
    return this.translate.instant('forms.dayNamesHijri')[weekday - 1];
  }

  getMonthFullName(month: number): string {
    return this.translate.instant('forms.monthsHijri')[month - 1];
  }

  getDayAriaLabel({ day, month, year }: HijriDate): string {
    return `${day}-${month}-${year}`;
  }
}
