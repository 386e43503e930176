import { createUaeDate, formatUaeDate, getUaeDateParts, toUaeNoon } from '../api/core/uae-time';
import { getHijriToday, HIJRI_YEARS, HijriDate, toGregorian } from '../common/hijri';
import { storage } from '../common/storage';

/** Translation key of the text "Date". */
export const DATE_LABEL = 'forms.labels.dateOfSermon';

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

/** Stores today's Hijri date of the back office. It can differ from the calculated date by a day. */
export function storeOfficialHijriToday(hijriDate: string) {
  storage.set('hjriDate', hijriDate);
  storage.set('hjriDateOf', getGregorianToday());
}

/**
 * Returns today's Hijri date according to the back office. If it is missing or invalid, returns the date that the app
 * calculates.
 */
export function getOfficialHijriToday(): HijriDate {
  const isFromToday = storage.get('hjriDateOf') === getGregorianToday();
  const storedDate = isFromToday ? parseHijriDate(storage.get('hjriDate') ?? '') : undefined;
  return storedDate ?? getHijriToday();
}

/** Parses a date such as "1446/9/7". Returns undefined if it is invalid. */
function parseHijriDate(text: string): HijriDate | undefined {
  const [year, month, day] = text.split('/').map(Number);
  const isYearValid = year >= HIJRI_YEARS.first && year <= HIJRI_YEARS.last;
  const isMonthValid = month >= 1 && month <= 12;
  const isDayValid = day >= 1 && day <= 30;
  return isYearValid && isMonthValid && isDayValid ? { year, month, day } : undefined;
}

/** Converts a Hijri date to a Gregorian date, so that today's Hijri date of the back office is today. */
export function toGregorianDate(hijriDate: HijriDate): Date {
  const millisecondsFromToday = +toGregorian(hijriDate) - +toGregorian(getOfficialHijriToday());
  return new Date(+toUaeNoon(new Date()) + millisecondsFromToday);
}
