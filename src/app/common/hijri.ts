import { CalendarDate, GregorianCalendar, IslamicUmalquraCalendar, toCalendar } from '@internationalized/date';
import { createUaeDate, getUaeDateParts } from '../api/core/uae-time';

/** A day of the Hijri calendar (Umm al-Qura); months count from 1. */
export interface HijriDate {
  year: number;
  month: number;
  day: number;
}

/** The years for which the calendar is laid down. */
export const HIJRI_YEARS = { first: 1300, last: 1600 };

const hijri = new IslamicUmalquraCalendar();
const gregorian = new GregorianCalendar();

export function toHijri(date: Date): HijriDate {
  const dateParts = getUaeDateParts(date);
  const { year, month, day } = toCalendar(new CalendarDate(dateParts.year, dateParts.month + 1, dateParts.day), hijri);
  return { year, month, day };
}

/** The same day as a date. */
export function toGregorian({ year, month, day }: HijriDate): Date {
  const date = toCalendar(new CalendarDate(hijri, year, month, day), gregorian);
  return createUaeDate(date.year, date.month - 1, date.day);
}

export const getHijriToday = (): HijriDate => toHijri(new Date());

export const getDaysInHijriMonth = (year: number, month: number): number =>
  hijri.getDaysInMonth(new CalendarDate(hijri, year, month, 1));

/** Below zero when the first day is the earlier one, zero for the same day. */
export const compareHijri = (one: HijriDate, other: HijriDate): number =>
  one.year - other.year || one.month - other.month || one.day - other.day;
