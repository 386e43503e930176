import { HIJRI_YEARS, HijriDate, hijriToday } from '../shell/hijri';
import { storage } from '../shell/storage';

/** Today as the back office counts, which the page asks for when it is entered; until then as the app's calendar does. */
export function storedHijriToday(): HijriDate {
  const [year, month, day] = (storage.get('hjriDate') ?? '').split('/').map(Number);
  const exists = year >= HIJRI_YEARS.first && year <= HIJRI_YEARS.last && month >= 1 && month <= 12 && day >= 1;
  return exists && day <= 30 ? { year, month, day } : hijriToday();
}
