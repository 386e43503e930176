import { createHash } from 'node:crypto';

/** In milliseconds. */
export const DAY = 86_400_000;

export type Language = 'ar' | 'en';

/** A text in Arabic and English. The API sends only the language of the call. */
export interface LocalizedText {
  readonly ar: string;
  readonly en: string;
}

export const t = (ar: string, en: string): LocalizedText => ({ ar, en });

export const isLocalizedText = (value: unknown): value is LocalizedText =>
  typeof value === 'object' && value !== null && 'ar' in value && 'en' in value;

/** Formats a date in Arabic and English, for example "7 March 2025". */
export function formatLocalizedDate(
  date: Date,
  calendar: 'gregory' | 'islamic-umalqura',
  options: Intl.DateTimeFormatOptions = { dateStyle: 'long' },
): LocalizedText {
  const formatDate = (locale: string) =>
    new Intl.DateTimeFormat(`${locale}-u-ca-${calendar}-nu-latn`, { timeZone: 'Asia/Dubai', ...options }).format(date);
  return t(formatDate('ar'), formatDate('en-GB'));
}

/** An option of a select, with the value that the form submits. */
export interface Option {
  readonly value: string | number;
  readonly label: LocalizedText;
}

/** Creates an ID from one or more texts. The same texts always give the same ID, so that tests can rely on it. */
export const createStableId = (...words: string[]) =>
  createHash('md5')
    .update(words.join('/'))
    .digest('hex')
    .replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');

/** Creates options with the values 266990000, 266990001 and so on, as the back office numbers them. */
export const createOptions = (...labels: LocalizedText[]): Option[] =>
  labels.map((label, index) => ({ value: 266990000 + index, label }));

/** Creates options from an object with the values as keys and the labels as values. */
export const createOptionsByValue = (labels: Record<string, LocalizedText>): Option[] =>
  Object.entries(labels).map(([value, label]) => ({ value, label }));
