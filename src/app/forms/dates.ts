import type { FormlyFieldConfig } from '@ngx-formly/core';
import { dateText, momentOf, partsOf, readMoment, twoDigits as two } from '../api/core/clock';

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
