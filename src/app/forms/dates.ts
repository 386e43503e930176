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

/** Returns the whole numbers from `first` to `last`. */
export const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index);

/** Returns the current date and time plus the given number of years, which can be negative. */
export function addYearsToNow(years: number): Date {
  const { year, month, day, hour, minute } = getUaeDateParts(Date.now());
  return createUaeDate(year + years, month, day, hour, minute);
}

/**
 * Minimum and maximum of a date field for dates in the last 100 years. With `years`, the date must be at least that
 * many years ago.
 */
export const pastDateBounds = (years = 0) => ({ minDate: addYearsToNow(-100), maxDate: () => addYearsToNow(-years) });

/** Returns the earliest date (`minDate`) or the latest date (`maxDate`) that a date field accepts now. */
export function getDateBound(
  { props, options, model }: FormlyFieldConfig,
  name: 'minDate' | 'maxDate',
): Date | undefined {
  const bound: unknown = props?.[name];
  return parseDateTime(typeof bound === 'function' ? bound(options?.formState, model) : bound);
}

/** Returns the earliest date that a date field accepts. The default is today. */
export const getMinDate = (field: FormlyFieldConfig) => getDateBound(field, 'minDate') ?? new Date();

/** Formats a date for a text field, such as "07/03/2026". The default is today. */
export const formatShortDate = (moment = new Date()) => formatUaeDate(moment);

const createTimeFormat = (locale: string) =>
  new Intl.DateTimeFormat(locale, { hour: 'numeric', minute: '2-digit', hour12: true, timeZone: 'UTC' });
const timeFormats = { ar: createTimeFormat('ar-u-nu-latn'), en: createTimeFormat('en-US') };

/** Returns "AM" or "PM" in the given language, for an hour from 0 to 23. */
export const getDayPeriod = (hours: number, language: string | null) =>
  timeFormats[language === 'ar' ? 'ar' : 'en']
    .formatToParts(Date.UTC(2000, 0, 1, hours))
    .find(({ type }) => type === 'dayPeriod')!.value;

/**
 * Formats a time, such as "9:30 AM". Always uses the same non-breaking space, because the special spaces of some
 * platforms are too narrow in our font.
 */
export function formatTime(date: Date, language: string | null): string {
  const { hour, minute } = getUaeDateParts(date);
  return timeFormats[language === 'ar' ? 'ar' : 'en']
    .format(Date.UTC(2000, 0, 1, hour, minute))
    .replace(/\s/, '\u00a0');
}

const dateFormats: Record<string, Intl.DateTimeFormat> = {};

/** Returns a cached date format, because phones take long to create one. */
function getDateFormat(locale: string, parts: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const cacheKey = locale + Object.entries(parts);
  dateFormats[cacheKey] ??= new Intl.DateTimeFormat(locale, { timeZone: 'Asia/Dubai', ...parts });
  return dateFormats[cacheKey];
}

/** Formats the given parts of a date, such as weekday and month, in Arabic or English. */
export function formatDateParts(date: Date, language: string | null, parts: Intl.DateTimeFormatOptions): string {
  const locale = language === 'en' ? 'en-GB' : 'ar-u-ca-gregory-nu-latn';
  return getDateFormat(locale, parts).format(date);
}

const getEnglishDayPeriod = (hour: number) => (hour < 12 ? 'AM' : 'PM');

/** Formats a time for the API, with a space at the start: " 9:30:00 AM". The format does not depend on the language. */
export function formatApiTime(time: Date | string): string {
  const { hour, minute, second } = getUaeDateParts(time);
  return ` ${hour % 12 || 12}:${two(minute)}:${two(second)} ${getEnglishDayPeriod(hour)}`;
}

/** Formats a time without seconds for the API: " 09:30 AM". */
export function formatShortApiTime(time: Date | string): string {
  const { hour, minute } = getUaeDateParts(time);
  return ` ${two(hour % 12 || 12)}:${two(minute)} ${getEnglishDayPeriod(hour)}`;
}

/** Formats a time for a text field, such as "09:30AM". The default is the current time. */
export const formatCompactTime = (moment = new Date()) => formatShortApiTime(moment).replaceAll(' ', '');

/**
 * The value of a typed text, or the translation key of its validation error. A date that is too early or too late has
 * both.
 */
export interface ParseResult<T> {
  value?: T;
  errorKey?: string;
}

/** The letter that follows a year in Arabic: one for the Gregorian calendar (`date`), one for the Hijri calendar. */
const ERA_SUFFIXES = { date: 'م', hijri: 'ه' };
type Calendar = keyof typeof ERA_SUFFIXES;

const toFormatError = (kind: Calendar | 'month-year' | 'time') => ({
  errorKey: `forms.validations.enter.${kind}`,
});

/** Returns the translation key of the validation error if a date is before `min` or after `max`. */
export function getBoundsError<T>(
  day: T,
  min: T | undefined,
  max: T | undefined,
  compare: (one: T, other: T) => number,
): string | undefined {
  if (min && compare(day, min) < 0) return 'forms.validations.chooseLaterDay';
  if (max && compare(day, max) > 0) return 'forms.validations.chooseEarlierDay';
  return undefined;
}

/** Compares the days of two dates and ignores their times. The result is negative if the first date is earlier. */
export const compareDays = (one: Date, other: Date) => +toUaeNoon(one) - +toUaeNoon(other);

/** Returns the month (1 to 12) with this English or Arabic name. The first three letters are enough: "Sep". */
function findMonth(name: string): number | undefined {
  if (name.length < 3) return undefined;
  return range(1, 12).find((month) => getMonthNames(month).some((monthName) => monthName.startsWith(name)));
}

/** Returns the English and the Arabic name of a month (1 to 12), normalized for comparison. */
function getMonthNames(month: number): string[] {
  const firstDay = createUaeDate(2000, month - 1);
  const monthNames = ['en', 'ar'].map((language) => formatDateParts(firstDay, language, { month: 'long' }));
  return monthNames.map((monthName) => getSearchWords(monthName)[0]);
}

/** Matches a number ("12", "12th of") or a word ("May") in a typed date. */
const DATE_PART = /\d+(?:(?:st|nd|rd|th)(?: of)?)?|\p{L}+/gu;

/**
 * Splits a typed date into day, month and year, in this order. Returns undefined if the text does not have exactly
 * three parts.
 */
function splitDate(text: string, calendar: Calendar): string[] | undefined {
  const parts = getSearchWords(text).join(' ').match(DATE_PART) ?? [];
  const hasEraSuffix = parts[3] === ERA_SUFFIXES[calendar];
  if (hasEraSuffix) parts.pop();
  if (parts.length !== 3) return undefined;

  const [first, second, third] = parts;
  const startsWithMonthName = /^\D/.test(first);
  const [start, month, end] = startsWithMonthName ? [second, first, third] : parts;
  const startsWithYear = /^\d{3}/.test(start);
  return startsWithYear ? [end, month, start] : [start, month, end];
}

/** Returns the years that a typed year can mean, the nearest to this year first. "90" can mean 1990, 2090 or 2190. */
function getPossibleYears(typedYear: number, thisYear: number): number[] {
  if (typedYear > 99) return [typedYear];
  const century = thisYear - (thisYear % 100);
  const possibleYears = [century - 100, century, century + 100].map((firstYear) => firstYear + typedYear);
  return possibleYears.sort((one, other) => Math.abs(one - thisYear) - Math.abs(other - thisYear));
}

/**
 * Parses a typed date, such as "12/5/90", "12th of May 1990" or "1990-05-12". A year with two digits becomes the
 * nearest valid year.
 */
export function parseDayMonthYear<T>(
  text: string,
  calendar: Calendar,
  thisYear: number,
  createDay: (day: number, month: number, year: number) => T | undefined,
  getError: (day: T) => string | undefined,
): ParseResult<T> {
  const dateParts = splitDate(text, calendar);
  if (!dateParts) return toFormatError(calendar);

  const [typedDay, typedMonth, typedYear] = dateParts;
  // parseInt() ignores the ending of "12th".
  const day = parseInt(typedDay);
  const month = findMonth(typedMonth) ?? Number(typedMonth);
  const year = Number(typedYear);
  const isNumeric = [day, month, year].every((part) => !Number.isNaN(part));
  if (!isNumeric) return toFormatError(calendar);

  const possibleDates = getPossibleYears(year, thisYear).map((possibleYear) => createDay(day, month, possibleYear));
  const [nearestDate] = possibleDates;
  // "29/2/90" is invalid, because 1990 is no leap year. It must not become a date in another century.
  if (!nearestDate) return toFormatError(calendar);
  const nearestValidDate = possibleDates.find((date) => date && !getError(date));
  const value = nearestValidDate ?? nearestDate;
  return { value, errorKey: getError(value) };
}

/** Parses a typed date. The result has an error if the date is before `min` or after `max`. */
export function parseDate(text: string, min: Date, max: Date): ParseResult<Date> {
  const thisYear = getUaeDateParts(Date.now()).year;
  const createDay = (day: number, month: number, year: number) => {
    const date = parseDateTime(`${day}/${month}/${year}`);
    return date && toUaeNoon(date);
  };
  return parseDayMonthYear(text, 'date', thisYear, createDay, (day) => getBoundsError(day, min, max, compareDays));
}

/** Parses a typed month, such as "3/2026", to the first day of that month. */
export function parseMonth(text: string, min: Date, max: Date): ParseResult<Date> {
  const result = parseDate(`1 ${text}`, min, max);
  return result.value ? result : toFormatError('month-year');
}

const TIME_PATTERN = /^(\d\d?)(?: (\d\d))? ?(a ?m|p ?m|ص|صباحا|م|مساء)?$/;

/** Parses a typed time, such as "9:30 AM", "21.30" or "9:30 م", and returns it on the given day. */
export function parseTime(text: string, day: Date): ParseResult<Date> {
  const match = TIME_PATTERN.exec(getSearchWords(text).join(' '));
  if (!match) return toFormatError('time');

  const [, typedHour, typedMinute = '0', dayPeriod] = match as (string | undefined)[];
  const hour = toTwentyFourHourClock(Number(typedHour), dayPeriod);
  const minute = Number(typedMinute);
  if (hour === undefined || hour > 23 || minute > 59) return toFormatError('time');

  const { year, month, day: dayOfMonth } = getUaeDateParts(day);
  return { value: createUaeDate(year, month, dayOfMonth, hour, minute) };
}

/**
 * Converts an hour of the 12-hour clock to the 24-hour clock: "12 AM" is 0 and "1 PM" is 13. Returns undefined for an
 * impossible time, such as "14 AM".
 */
function toTwentyFourHourClock(typedHour: number, dayPeriod?: string): number | undefined {
  if (!dayPeriod) return typedHour;
  const isPm = /^[pم]/.test(dayPeriod);
  if (typedHour > 12) return isPm ? typedHour : undefined;
  const hourOfHalfDay = typedHour % 12;
  return isPm ? hourOfHalfDay + 12 : hourOfHalfDay;
}
