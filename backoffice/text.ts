import { createHash } from 'node:crypto';

export type Language = 'ar' | 'en';

/** A text in both languages; an answer carries the one of the call. */
export interface LocalizedText {
  readonly ar: string;
  readonly en: string;
}

export const t = (ar: string, en: string): LocalizedText => ({ ar, en });

export const isLocalizedText = (value: unknown): value is LocalizedText =>
  typeof value === 'object' && value !== null && 'ar' in value && 'en' in value;

/** A date in words, day first. */
export function formatLocalizedDate(
  date: Date,
  calendar: 'gregory' | 'islamic-umalqura',
  options: Intl.DateTimeFormatOptions = { dateStyle: 'long' },
): LocalizedText {
  const as = (locale: string) =>
    new Intl.DateTimeFormat(`${locale}-u-ca-${calendar}-nu-latn`, { timeZone: 'Asia/Dubai', ...options }).format(date);
  return t(as('ar'), as('en-GB'));
}

/** One choice of a choice list. */
export interface Option {
  readonly value: string | number;
  readonly label: LocalizedText;
}

/** The identifier of a record: always the same for the same words. */
export const createStableId = (...words: string[]) =>
  createHash('md5')
    .update(words.join('/'))
    .digest('hex')
    .replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');

/** The choices of an option set, numbered from 266990000 on. */
export const createOptions = (...labels: LocalizedText[]): Option[] =>
  labels.map((label, index) => ({ value: 266990000 + index, label }));

/** Choices with codes of their own. */
export const createOptionsByValue = (labels: Record<string, LocalizedText>): Option[] =>
  Object.entries(labels).map(([value, label]) => ({ value, label }));
