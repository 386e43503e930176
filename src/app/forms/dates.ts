import type { FormlyFieldConfig } from '@ngx-formly/core';
import {
  createUaeDate,
  formatUaeDate,
  getUaeDateParts,
  padTwoDigits as two,
  parseDateTime,
  toUaeNoon,
} from '../api/core/uae-time';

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

/**
 * Returns the earliest date (`minDate`) or the latest date (`maxDate`) that a date field accepts. The form definition
 * contains this date, or a function that computes it, for example from another field.
 */
function getDateBound({ props, options, model }: FormlyFieldConfig, name: 'minDate' | 'maxDate'): Date | undefined {
  const bound: unknown = props?.[name];
  const date = typeof bound === 'function' ? bound(options?.formState, model) : bound;
  return parseDateTime(date);
}

/** Returns the earliest date that a date field accepts. The default is today. */
export const getMinDate = (field: FormlyFieldConfig) => getDateBound(field, 'minDate') ?? new Date();

/** Returns the latest date that a date field accepts. The default is 50 years from now. */
export const getMaxDate = (field: FormlyFieldConfig) => getDateBound(field, 'maxDate') ?? addYearsToNow(50);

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

/** Returns the translation key of the validation error if a date is before `min` or after `max`. */
export function getBoundsError<T>(
  date: T,
  min: T | undefined,
  max: T | undefined,
  compare: (one: T, other: T) => number,
): string | undefined {
  if (min && compare(date, min) < 0) return 'forms.validations.chooseLaterDay';
  if (max && compare(date, max) > 0) return 'forms.validations.chooseEarlierDay';
  return undefined;
}

/** Compares the days of two dates and ignores their times. The result is negative if the first date is earlier. */
export const compareDays = (one: Date, other: Date) => +toUaeNoon(one) - +toUaeNoon(other);
