import { createHash } from 'node:crypto';

export type Language = 'ar' | 'en';

/** A text in both languages; an answer carries the one of the call. */
export interface Text {
  readonly ar: string;
  readonly en: string;
}

export const t = (ar: string, en: string): Text => ({ ar, en });

export const isText = (value: unknown): value is Text =>
  typeof value === 'object' && value !== null && 'ar' in value && 'en' in value;

/** A date in words, day first. */
export function written(
  date: Date,
  calendar: 'gregory' | 'islamic-umalqura',
  options: Intl.DateTimeFormatOptions = { dateStyle: 'long' },
): Text {
  const as = (locale: string) =>
    new Intl.DateTimeFormat(`${locale}-u-ca-${calendar}-nu-latn`, { timeZone: 'Asia/Dubai', ...options }).format(date);
  return t(as('ar'), as('en-GB'));
}

/** One choice of a choice list. */
export interface Choice {
  readonly value: string | number;
  readonly label: Text;
}

/** The identifier of a record: always the same for the same words. */
export const identifier = (...words: string[]) =>
  createHash('md5')
    .update(words.join('/'))
    .digest('hex')
    .replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');

/** The choices of an option set, numbered from 266990000 on. */
export const choices = (...labels: Text[]): Choice[] =>
  labels.map((label, index) => ({ value: 266990000 + index, label }));

/** Choices with codes of their own. */
export const coded = (labels: Record<string, Text>): Choice[] =>
  Object.entries(labels).map(([value, label]) => ({ value, label }));
