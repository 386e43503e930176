import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { HijriDate } from './hijri';

/** A date in words stands on one line; between two dates a line may end. */
export const withNonBreakingSpaces = (date?: string | null) =>
  (date ?? '')
    .split(' - ')
    .map((singleDate) => singleDate.replaceAll(' ', '\u00a0'))
    .join(' - ');

/** The names of the Hijri calendar in the current language. */
@Injectable({ providedIn: 'root' })
export class HijriDatepickerI18n {
  private readonly translate = inject(TranslateService);

  /** Days count from Monday, 1, to Sunday, 7. */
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
