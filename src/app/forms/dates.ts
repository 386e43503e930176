import type { FormlyFieldConfig } from '@ngx-formly/core';
import {
  createUaeDate,
  formatUaeDate,
  getUaeDateParts,
  padTwoDigits as two,
  parseDateTime,
  toUaeNoon,
} from '../api/core/uae-time';
import { getSearchWords } from '../common/input-normalization';

/** The days, months or years from one to another. */
export const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index);

/** This time of this day so many years from now, or ago. */
export function addYearsToNow(years: number): Date {
  const { year, month, day, hour, minute } = getUaeDateParts(Date.now());
  return createUaeDate(year + years, month, day, hour, minute);
}

/** The bounds of a day within the last hundred years, and at least so many years ago. */
export const pastDateBounds = (years = 0) => ({ minDate: addYearsToNow(-100), maxDate: () => addYearsToNow(-years) });

/** What a date field names as its first or last day now. A form may stay open for days. */
export function getDateBound(
  { props, options, model }: FormlyFieldConfig,
  name: 'minDate' | 'maxDate',
): Date | undefined {
  const bound: unknown = props?.[name];
  return parseDateTime(typeof bound === 'function' ? bound(options?.formState, model) : bound);
}

/** The first day that a date field offers: the one that it names, else today. */
export const getMinDate = (field: FormlyFieldConfig) => getDateBound(field, 'minDate') ?? new Date();

/** This day, or another one, as the forms show it: "07/03/2026". */
export const formatShortDate = (moment = new Date()) => formatUaeDate(moment);

const createTimeFormat = (locale: string) =>
  new Intl.DateTimeFormat(locale, { hour: 'numeric', minute: '2-digit', hour12: true, timeZone: 'UTC' });
const timeFormats = { ar: createTimeFormat('ar-u-nu-latn'), en: createTimeFormat('en-US') };

/** "AM" or "PM" in the language, for an hour of 24. */
export const getDayPeriod = (hours: number, language: string | null) =>
  timeFormats[language === 'ar' ? 'ar' : 'en']
    .formatToParts(Date.UTC(2000, 0, 1, hours))
    .find(({ type }) => type === 'dayPeriod')!.value;

/** "9:30 AM", with the day mark of the language. The typeface draws the blank of some platforms almost without width. */
export function formatTime(date: Date, language: string | null): string {
  const { hour, minute } = getUaeDateParts(date);
  return timeFormats[language === 'ar' ? 'ar' : 'en']
    .format(Date.UTC(2000, 0, 1, hour, minute))
    .replace(/\s/, '\u00a0');
}

const dateFormats: Record<string, Intl.DateTimeFormat> = {};

/** A date, or some of its parts, in the words of a language. */
export function formatDateParts(date: Date, language: string | null, parts: Intl.DateTimeFormatOptions): string {
  const locale = language === 'en' ? 'en-GB' : 'ar-u-ca-gregory-nu-latn';
  // one takes a phone longer to make than a month of days to write
  const dateFormat = (dateFormats[locale + Object.entries(parts)] ??= new Intl.DateTimeFormat(locale, {
    timeZone: 'Asia/Dubai',
    ...parts,
  }));
  return dateFormat.format(date);
}

const getEnglishDayPeriod = (hour: number) => (hour < 12 ? 'AM' : 'PM');

/** A time of day as the back office reads it, whatever the device's language: " 9:30:00 AM". */
export function formatApiTime(time: Date | string): string {
  const { hour, minute, second } = getUaeDateParts(time);
  return ` ${hour % 12 || 12}:${two(minute)}:${two(second)} ${getEnglishDayPeriod(hour)}`;
}

/** The same for those who read no seconds: " 09:30 AM". */
export function formatShortApiTime(time: Date | string): string {
  const { hour, minute } = getUaeDateParts(time);
  return ` ${two(hour % 12 || 12)}:${two(minute)} ${getEnglishDayPeriod(hour)}`;
}

/** This time of day as the forms tell it beside the day: "09:30AM". */
export const formatCompactTime = (moment = new Date()) => formatShortApiTime(moment).replaceAll(' ', '');

/** What somebody means who has typed something, or why it cannot be taken. */
export interface ParseResult<T> {
  value?: T;
  errorKey?: string;
}

/** The sign that stands behind a year, by the calendar. */
const ERA_SUFFIXES = { date: 'م', hijri: 'ه' };

const toFormatError = (kind: keyof typeof ERA_SUFFIXES | 'month-year' | 'time') => ({
  errorKey: `forms.validations.enter.${kind}`,
});

/** Why a day is not taken that lies outside its bounds. */
export function getBoundsError<T>(
  day: T,
  min: T | undefined,
  max: T | undefined,
  compare: (one: T, other: T) => number,
) {
  if (min && compare(day, min) < 0) return 'forms.validations.chooseLaterDay';
  return max && compare(day, max) > 0 ? 'forms.validations.chooseEarlierDay' : undefined;
}

export const compareDays = (one: Date, other: Date) => +toUaeNoon(one) - +toUaeNoon(other);

/** The number of a month that is called so, or begins so, in either language. */
const findMonth = (name: string) =>
  range(1, 12).find((month) =>
    ['en', 'ar'].some((language) =>
      getSearchWords(formatDateParts(createUaeDate(2000, month - 1), language, { month: 'long' }))[0].startsWith(
        name.padEnd(3),
      ),
    ),
  );

/**
 * The day that is meant by day, month and year, or the year first: "12/5/90", "12th of May 1990", "1990-05-12". Of a year
 * with two digits the nearest one counts that is taken.
 */
export function parseDayMonthYear<T>(
  text: string,
  calendar: keyof typeof ERA_SUFFIXES,
  thisYear: number,
  createDay: (day: number, month: number, year: number) => T | undefined,
  getError: (day: T) => string | undefined,
): ParseResult<T> {
  const parts =
    getSearchWords(text)
      .join(' ')
      .match(/\d+(?:(?:st|nd|rd|th)(?: of)?)?|\p{L}+/gu) ?? [];
  if (parts[3] === ERA_SUFFIXES[calendar]) parts.pop();
  if (parts.length !== 3) return toFormatError(calendar);
  if (/^\D/.test(parts[0])) parts.unshift(...parts.splice(1, 1));
  if (/^\d{3}/.test(parts[0])) parts.reverse();
  const [day, month, year] = [parseInt(parts[0]), findMonth(parts[1]) ?? +parts[1], +parts[2]];
  // only the month may be a word
  if (Number.isNaN(day + month + year)) return toFormatError(calendar);
  const century = thisYear - (thisYear % 100);
  const possibleYears = year > 99 ? [year] : [-100, 0, 100].map((offset) => century + offset + year);
  const candidates = possibleYears
    .sort((one, other) => Math.abs(one - thisYear) - Math.abs(other - thisYear))
    .map((one) => createDay(day, month, one));
  // a day that the nearest year lacks is no day of another century
  const value = candidates[0] && (candidates.find((one) => one && !getError(one)) ?? candidates[0]);
  return value ? { value, errorKey: getError(value) } : toFormatError(calendar);
}

export const parseDate = (text: string, min: Date, max: Date): ParseResult<Date> =>
  parseDayMonthYear(
    text,
    'date',
    getUaeDateParts(Date.now()).year,
    (...parts) => {
      const day = parseDateTime(parts.join('/'));
      return day && toUaeNoon(day);
    },
    (day) => getBoundsError(day, min, max, compareDays),
  );

const TIME_PATTERN = /^(\d\d?)(?: (\d\d))? ?(a ?m|p ?m|ص|صباحا|م|مساء)?$/;

/** A month alone, which is its first day: "3/2026". */
export function parseMonth(text: string, min: Date, max: Date): ParseResult<Date> {
  const result = parseDate(`1 ${text}`, min, max);
  return result.value ? result : toFormatError('month-year');
}

/** A time of a day: "9:30 AM", "21.30", "9:30 م". */
export function parseTime(text: string, day: Date): ParseResult<Date> {
  const [matchedText, hours, minute = 0, dayPeriod] = TIME_PATTERN.exec(getSearchWords(text).join(' ')) ?? [];
  const isPm = /^[pم]/.test(dayPeriod);
  const hour = dayPeriod && +hours <= 12 ? (+hours % 12) + (isPm ? 12 : 0) : +hours;
  if (!matchedText || hour > 23 || +minute > 59 || (dayPeriod && isPm !== hour > 11)) return toFormatError('time');
  const { year, month, day: date } = getUaeDateParts(day);
  return { value: createUaeDate(year, month, date, hour, +minute) };
}
