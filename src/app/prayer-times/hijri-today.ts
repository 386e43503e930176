import { signal } from '@angular/core';
import { createUaeDate, formatUaeDate, getUaeDateParts } from '../api/core/uae-time';
import { getHijriToday, HIJRI_YEARS, HijriDate } from '../common/hijri';
import { storage } from '../common/storage';

/** Returns today's date in the format of the back office, such as "2025/03/07". */
export const getGregorianToday = () => formatUaeDate(new Date(), 'YYYY/MM/DD');

/**
 * Returns the earliest and the latest date that users can select: the first day of last year and the last day of next
 * year.
 */
export function getThreeYearBounds() {
  const { year } = getUaeDateParts(Date.now());
  return { minDate: createUaeDate(year - 1, 0, 1), maxDate: createUaeDate(year + 1, 11, 31) };
}

/**
 * Today's Hijri date according to the back office. It may change at any time, because the department announces new
 * months.
 */
export const latestHijriDate = signal('');

export function storeHijriDate(date: string, gregorian: string) {
  storage.set('hjriDate', date);
  storage.set('hjriDateOf', gregorian);
  latestHijriDate.set(date);
}

/**
 * Returns today's Hijri date according to the back office. If it is missing or invalid, returns the date that the app
 * calculates.
 */
export function getStoredHijriToday(): HijriDate {
  const isFromToday = storage.get('hjriDateOf') === getGregorianToday();
  if (!isFromToday) return getHijriToday();
  const [year, month, day] = (storage.get('hjriDate') ?? '').split('/').map(Number);
  const isYearValid = year >= HIJRI_YEARS.first && year <= HIJRI_YEARS.last;
  const isMonthValid = month >= 1 && month <= 12;
  const isDayValid = day >= 1 && day <= 30;
  return isYearValid && isMonthValid && isDayValid ? { year, month, day } : getHijriToday();
}
