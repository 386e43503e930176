import { createHash } from 'node:crypto';

/** The number of milliseconds in a day. */
export const DAY = 86_400_000;

export type Language = 'ar' | 'en';

/** A text in Arabic and English. The API returns only the text in the language of the user. */
export interface LocalizedText {
  readonly ar: string;
  readonly en: string;
}

export const t = (ar: string, en: string): LocalizedText => ({ ar, en });

/** Returns a text with the non-breaking spaces that it gets when an editor pastes it from another program. */
export const toPastedText = ({ ar, en }: LocalizedText) =>
  t(ar.replaceAll(' ', '&nbsp;'), en.replaceAll(' ', '&nbsp;'));

export const isLocalizedText = (value: unknown): value is LocalizedText =>
  typeof value === 'object' && value !== null && 'ar' in value && 'en' in value;

/** Formats a date in Arabic and English, for example as "7 March 2025". */
export function formatLocalizedDate(
  date: Date,
  calendar: 'gregory' | 'islamic-umalqura',
  options: Intl.DateTimeFormatOptions = { dateStyle: 'long' },
): LocalizedText {
  const formatDate = (locale: string) =>
    new Intl.DateTimeFormat(`${locale}-u-ca-${calendar}-nu-latn`, { timeZone: 'Asia/Dubai', ...options }).format(date);
  return t(formatDate('ar'), formatDate('en-GB'));
}

/** An option of a select field. `value` is the value that the form submits. */
export interface Option {
  readonly value: string | number;
  readonly label: LocalizedText;
}

/** Creates an ID from texts. The same texts always result in the same ID. */
export const createStableId = (...words: string[]) =>
  createHash('md5')
    .update(words.join('/'))
    .digest('hex')
    .replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');

/** Creates options with the values 266990000, 266990001 and so on. */
export const createOptions = (...labels: LocalizedText[]): Option[] =>
  labels.map((label, index) => ({ value: 266990000 + index, label }));

/** Creates options from an object. Its keys become the values of the options, and its values become their labels. */
export const createOptionsByValue = (labels: Record<string, LocalizedText>): Option[] =>
  Object.entries(labels).map(([value, label]) => ({ value, label }));
