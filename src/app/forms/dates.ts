import type { FormlyFieldConfig } from '@ngx-formly/core';
import { dateText, momentOf, noonOf, partsOf, readMoment, twoDigits as two } from '../api/core/clock';
import { wordsOf } from '../common/entries';

/** The days, months or years from one to another. */
export const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index);

/** This time of this day so many years from now, or ago. */
export function inYears(years: number): Date {
  const { year, month, day, hour, minute } = partsOf(Date.now());
  return momentOf(year + years, month, day, hour, minute);
}

/** The bounds of a day within the last hundred years, and at least so many years ago. */
export const past = (years = 0) => ({ minDate: inYears(-100), maxDate: () => inYears(-years) });

/** What a date field names as its first or last day now. A form may stay open for days. */
export function boundOf({ props, options, model }: FormlyFieldConfig, name: 'minDate' | 'maxDate'): Date | undefined {
  const bound: unknown = props?.[name];
  return readMoment(typeof bound === 'function' ? bound(options?.formState, model) : bound);
}

/** The first day that a date field offers: the one that it names, else today. */
export const firstDay = (field: FormlyFieldConfig) => boundOf(field, 'minDate') ?? new Date();

/** This day, or another one, as the forms show it: "07/03/2026". */
export const todayText = (moment = new Date()) => dateText(moment);

const clockIn = (locale: string) =>
  new Intl.DateTimeFormat(locale, { hour: 'numeric', minute: '2-digit', hour12: true, timeZone: 'UTC' });
const clocks = { ar: clockIn('ar-u-nu-latn'), en: clockIn('en-US') };

/** "AM" or "PM" in the language, for an hour of 24. */
export const halfOfDay = (hours: number, language: string | null) =>
  clocks[language === 'ar' ? 'ar' : 'en']
    .formatToParts(Date.UTC(2000, 0, 1, hours))
    .find(({ type }) => type === 'dayPeriod')!.value;

/** "9:30 AM", with the day mark of the language. The typeface draws the blank of some platforms almost without width. */
export function timeText(date: Date, language: string | null): string {
  const { hour, minute } = partsOf(date);
  return clocks[language === 'ar' ? 'ar' : 'en'].format(Date.UTC(2000, 0, 1, hour, minute)).replace(/\s/, '\u00a0');
}

const writers: Record<string, Intl.DateTimeFormat> = {};

/** A date, or some of its parts, in the words of a language. */
export function dateWords(date: Date, language: string | null, parts: Intl.DateTimeFormatOptions): string {
  const locale = language === 'en' ? 'en-GB' : 'ar-u-ca-gregory-nu-latn';
  // one takes a phone longer to make than a month of days to write
  const writer = (writers[locale + Object.entries(parts)] ??= new Intl.DateTimeFormat(locale, {
    timeZone: 'Asia/Dubai',
    ...parts,
  }));
  return writer.format(date);
}

const half = (hour: number) => (hour < 12 ? 'AM' : 'PM');

/** A time of day as the back office reads it, whatever the device's language: " 9:30:00 AM". */
export function clockText(time: Date | string): string {
  const { hour, minute, second } = partsOf(time);
  return ` ${hour % 12 || 12}:${two(minute)}:${two(second)} ${half(hour)}`;
}

/** The same for those who read no seconds: " 09:30 AM". */
export function shortClockText(time: Date | string): string {
  const { hour, minute } = partsOf(time);
  return ` ${two(hour % 12 || 12)}:${two(minute)} ${half(hour)}`;
}

/** This time of day as the forms tell it beside the day: "09:30AM". */
export const nowText = (moment = new Date()) => shortClockText(moment).replaceAll(' ', '');

/** What somebody means who has typed something, or why it cannot be taken. */
export interface Meant<T> {
  value?: T;
  reason?: string;
}

/** The sign that stands behind a year, by the calendar. */
const SIGNS = { date: 'م', hijri: 'ه' };

const none = (kind: keyof typeof SIGNS | 'month-year' | 'time') => ({ reason: `forms.validations.enter.${kind}` });

/** Why a day is not taken that lies outside its bounds. */
export function outside<T>(day: T, min: T | undefined, max: T | undefined, compare: (one: T, other: T) => number) {
  if (min && compare(day, min) < 0) return 'forms.validations.chooseLaterDay';
  return max && compare(day, max) > 0 ? 'forms.validations.chooseEarlierDay' : undefined;
}

export const compareDays = (one: Date, other: Date) => +noonOf(one) - +noonOf(other);

/** The number of a month that is called so, or begins so, in either language. */
const monthNamed = (name: string) =>
  range(1, 12).find((month) =>
    ['en', 'ar'].some((language) =>
      wordsOf(dateWords(momentOf(2000, month - 1), language, { month: 'long' }))[0].startsWith(name.padEnd(3)),
    ),
  );

/**
 * The day that is meant by day, month and year, or the year first: "12/5/90", "12th of May 1990", "1990-05-12". Of a year
 * with two digits the nearest one counts that is taken.
 */
export function meantDay<T>(
  text: string,
  calendar: keyof typeof SIGNS,
  thisYear: number,
  dayOf: (day: number, month: number, year: number) => T | undefined,
  refusal: (day: T) => string | undefined,
): Meant<T> {
  const parts =
    wordsOf(text)
      .join(' ')
      .match(/\d+(?:(?:st|nd|rd|th)(?: of)?)?|\p{L}+/gu) ?? [];
  if (parts[3] === SIGNS[calendar]) parts.pop();
  if (parts.length !== 3) return none(calendar);
  if (/^\D/.test(parts[0])) parts.unshift(...parts.splice(1, 1));
  if (/^\d{3}/.test(parts[0])) parts.reverse();
  const [day, month, year] = [parseInt(parts[0]), monthNamed(parts[1]) ?? +parts[1], +parts[2]];
  // only the month may be a word
  if (Number.isNaN(day + month + year)) return none(calendar);
  const century = thisYear - (thisYear % 100);
  const years = year > 99 ? [year] : [-100, 0, 100].map((more) => century + more + year);
  const days = years
    .sort((one, other) => Math.abs(one - thisYear) - Math.abs(other - thisYear))
    .map((one) => dayOf(day, month, one));
  // a day that the nearest year lacks is no day of another century
  const value = days[0] && (days.find((one) => one && !refusal(one)) ?? days[0]);
  return value ? { value, reason: refusal(value) } : none(calendar);
}

export const readDay = (text: string, min: Date, max: Date): Meant<Date> =>
  meantDay(
    text,
    'date',
    partsOf(Date.now()).year,
    (...parts) => {
      const day = readMoment(parts.join('/'));
      return day && noonOf(day);
    },
    (day) => outside(day, min, max, compareDays),
  );

const TIME = /^(\d\d?)(?: (\d\d))? ?(a ?m|p ?m|ص|صباحا|م|مساء)?$/;

/** A month alone, which is its first day: "3/2026". */
export function readMonth(text: string, min: Date, max: Date): Meant<Date> {
  const meant = readDay(`1 ${text}`, min, max);
  return meant.value ? meant : none('month-year');
}

/** A time of a day: "9:30 AM", "21.30", "9:30 م". */
export function readTime(text: string, day: Date): Meant<Date> {
  const [isTime, hours, minute = 0, half] = TIME.exec(wordsOf(text).join(' ')) ?? [];
  const isLate = /^[pم]/.test(half);
  const hour = half && +hours <= 12 ? (+hours % 12) + (isLate ? 12 : 0) : +hours;
  if (!isTime || hour > 23 || +minute > 59 || (half && isLate !== hour > 11)) return none('time');
  const { year, month, day: date } = partsOf(day);
  return { value: momentOf(year, month, date, hour, +minute) };
}
