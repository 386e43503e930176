import { CalendarDate, GregorianCalendar, IslamicUmalquraCalendar, toCalendar } from '@internationalized/date';
import { createUaeDate, getUaeDateParts } from '../api/core/uae-time';

/** A date in the Hijri calendar. The first month has the number 1. */
export interface HijriDate {
  year: number;
  month: number;
  day: number;
}

/** First and last Hijri year that the app can convert. */
export const HIJRI_YEARS = { first: 1300, last: 1600 };

const hijri = new IslamicUmalquraCalendar();
const gregorian = new GregorianCalendar();

export function toHijri(date: Date): HijriDate {
  const dateParts = getUaeDateParts(date);
  const { year, month, day } = toCalendar(new CalendarDate(dateParts.year, dateParts.month + 1, dateParts.day), hijri);
  return { year, month, day };
}

/** Converts a Hijri date to a Gregorian date. */
export function toGregorian({ year, month, day }: HijriDate): Date {
  const date = toCalendar(new CalendarDate(hijri, year, month, day), gregorian);
  return createUaeDate(date.year, date.month - 1, date.day);
}

export const getHijriToday = (): HijriDate => toHijri(new Date());

export const getDaysInHijriMonth = (year: number, month: number): number =>
  hijri.getDaysInMonth(new CalendarDate(hijri, year, month, 1));

/**
 * Compares two Hijri dates for sorting. Returns a negative number if the first one is earlier, and 0 for the same date.
 */
export const compareHijri = (firstDate: HijriDate, secondDate: HijriDate): number =>
  firstDate.year - secondDate.year || firstDate.month - secondDate.month || firstDate.day - secondDate.day;
