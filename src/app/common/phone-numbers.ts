import { toEnglishDigits } from './input-normalization';

/** Matches the characters that people write between two digits of a phone number, such as ") ". */
const GAP = '[\\s.()\\u2010-\\u2013-]{0,3}';
const digits = (count: string) => `(?:${GAP}\\d){${count}}`;

/** Patterns of the phone numbers that a text can contain. All other numbers may be dates, amounts or IDs. */
const AREA_CODE = `(?:(?:(?:\\+|00)${GAP})?971${GAP}0?|0)${GAP}`;
const MOBILE = `${AREA_CODE}5\\d${digits('7')}(?!:?\\d)`;
const LANDLINE = `${AREA_CODE}[2-4679]${GAP}[2-9]${digits('6')}(?!:?\\d)`;
const SERVICE_NUMBER = `600${digits('6')}(?!:?\\d)|800${digits('3,7')}(?![/:]?\\d)`;
const PHONE_NUMBER = `(?<![a-z]-?|\\d)\\(?(?:${MOBILE}|${LANDLINE}|${SERVICE_NUMBER})`;

/** Matches any other number in a field that contains only phone numbers. */
const OTHER_NUMBER = `\\+?\\d[\\d\\s()-]*\\d`;

/**
 * Splits a text before and after each number that matches the pattern. Every second part is a number: "Call 999 now"
 * becomes ["Call ", "999", " now"].
 */
export function splitAtNumbers(text: string, pattern: string): string[] {
  const parts: string[] = [];
  let position = 0;
  // The pattern matches only English digits. The converted text has the same length, so the positions stay valid.
  for (const match of toEnglishDigits(text).matchAll(new RegExp(pattern, 'gi'))) {
    const start = match.index;
    const end = start + match[0].length;
    const textBefore = text.slice(position, start);
    const number = text.slice(start, end);
    parts.push(textBefore, number);
    position = end;
  }
  parts.push(text.slice(position));
  return parts;
}

/** Splits a text at the phone numbers of the Emirates: every second part is a phone number. */
export const splitAtPhoneNumbers = (text: string) => splitAtNumbers(text, PHONE_NUMBER);

/** Splits the text of a phone number field: every second part is a phone number. */
export const splitPhoneField = (text: string) => splitAtNumbers(text, `${PHONE_NUMBER}|${OTHER_NUMBER}`);

/** Returns the "tel:" URL of a phone number. */
export function getPhoneUrl(phoneNumber: string): string {
  const typedDigits = toEnglishDigits(phoneNumber)
    .replace('(0)', '')
    .replace(/[^\d+]/g, '');
  return `tel:${typedDigits.replace(/^(?:\+|00)?9710?/, '+971')}`;
}
