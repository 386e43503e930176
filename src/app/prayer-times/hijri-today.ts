import { signal } from '@angular/core';
import { createUaeDate, formatUaeDate, getUaeDateParts } from '../api/core/uae-time';
import { getHijriToday, HIJRI_YEARS, HijriDate } from '../common/hijri';
import { storage } from '../common/storage';

/** As the back office reads it: "2025/03/07". */
export const getGregorianToday = () => formatUaeDate(new Date(), 'YYYY/MM/DD');

/** From last year to the next. */
export function getThreeYearBounds() {
  const { year } = getUaeDateParts(Date.now());
  return { minDate: createUaeDate(year - 1, 0, 1), maxDate: createUaeDate(year + 1, 11, 31) };
}

/** What the back office has last called today. A month may begin while a tab is open. */
export const latestHijriDate = signal('');

export function storeHijriDate(date: string, gregorian: string) {
  storage.set('hjriDate', date);
  storage.set('hjriDateOf', gregorian);
  latestHijriDate.set(date);
}

/** Today as the back office counts, which the page asks for when it is entered; until then as the app's calendar does. */
export function getStoredHijriToday(): HijriDate {
  const isFromToday = storage.get('hjriDateOf') === getGregorianToday();
  if (!isFromToday) return getHijriToday();
  const [year, month, day] = (storage.get('hjriDate') ?? '').split('/').map(Number);
  const isYearValid = year >= HIJRI_YEARS.first && year <= HIJRI_YEARS.last;
  const isMonthValid = month >= 1 && month <= 12;
  const isDayValid = day >= 1 && day <= 30;
  return isYearValid && isMonthValid && isDayValid ? { year, month, day } : getHijriToday();
}
