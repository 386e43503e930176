import { signal } from '@angular/core';
import { dateText, momentOf, partsOf } from '../api/core/clock';
import { HIJRI_YEARS, HijriDate, hijriToday } from '../common/hijri';
import { storage } from '../common/storage';

/** As the back office reads it: "2025/03/07". */
export const gregorianToday = () => dateText(new Date(), 'YYYY/MM/DD');

/** From last year to the next. */
export function aroundThisYear() {
  const { year } = partsOf(Date.now());
  return { minDate: momentOf(year - 1, 0, 1), maxDate: momentOf(year + 1, 11, 31) };
}

/** What the back office has last called today. A month may begin while a tab is open. */
export const hijriNews = signal('');

export function storeHijriDate(date: string, gregorian: string) {
  storage.set('hjriDate', date);
  storage.set('hjriDateOf', gregorian);
  hijriNews.set(date);
}

/** Today as the back office counts, which the page asks for when it is entered; until then as the app's calendar does. */
export function storedHijriToday(): HijriDate {
  const stored = storage.get('hjriDateOf') === gregorianToday() && storage.get('hjriDate');
  const [year, month, day] = (stored || '').split('/').map(Number);
  const exists = year >= HIJRI_YEARS.first && year <= HIJRI_YEARS.last && month >= 1 && month <= 12 && day >= 1;
  return exists && day <= 30 ? { year, month, day } : hijriToday();
}
