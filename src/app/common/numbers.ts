import { toEnglishDigits } from './input-normalization';

/** Characters that people write between the digits of a phone number. */
const SEPARATOR = '[ .()–-]{0,3}';
const digitsPattern = (count: number) => `(?:${SEPARATOR}\\d){${count}}`;

/**
 * Matches phone numbers of the Emirates in any grouping: landlines ("04" and 7 digits), mobiles ("05" and 8 digits),
 * 600 and 800.
 */
const LOCAL_PHONE_NUMBER = `(?<![a-z]-?|\\d)(?:${[
  `(?:(?:(?:\\+|00)${SEPARATOR})?971${SEPARATOR}0?|0)${SEPARATOR}(?:5\\d${digitsPattern(7)}|[2-4679]${SEPARATOR}[2-9]${digitsPattern(6)})`,
  `600${digitsPattern(6)}`,
  '800[ -]?(?!0)(?:\\d\\d \\d\\d|\\d{3} (?!800|24(?:[/-]7| ?[hس]))\\d{2,4}|\\d{2,7})',
].join('|')})(?!:?\\d)`;
/** Matches international phone numbers. Their length varies, so a match ends where a local phone number starts. */
const INTERNATIONAL_PHONE_NUMBER = `(?:\\+|00)${SEPARATOR}[1-9]${digitsPattern(7)}(?:[ .–-]{0,3}(?!${LOCAL_PHONE_NUMBER})\\d){0,7}(?!\\d)`;
const PHONE_NUMBER = `(?:\\((?=\\+?\\d+\\)))?(?:${LOCAL_PHONE_NUMBER}|${INTERNATIONAL_PHONE_NUMBER})`;
/** Matches a phone number with an extension, or with the last digit of a second number, as in "04 608 7777-8". */
const PHONE_NUMBER_WITH_EXTENSION = `${PHONE_NUMBER}(?:[-/x](?!${PHONE_NUMBER})\\d{1,3}(?!\\d))?`;

/** Matches the rest of a word without the punctuation at its end. The last full stop of "a.m." belongs to the word. */
const WORD_END = /[!-~–]*(?<=[a-z\d%]|\.[a-z]\.)/.source;
/** Matches long numbers with spaces between groups of digits, such as "784 1985 1234567 1". */
const DIGIT_GROUPS = `(?!(?:14|19|20)\\d\\d (?!\\d{4} \\d{4}))(?=(?: ?\\d){7})(?:\\d+ (?!${PHONE_NUMBER})(?=\\d+(?![\\d:])))+`;
/** Matches a number, also with a minus sign, or with asterisks for hidden digits, as in "00971****". */
const NUMBER = /(?:\d|\+(?=\d)|(?<![^\s(])-(?=\d)(?!0\d))/.source + WORD_END + /(?: ?\*{2,})?/.source;
/** Matches English words and the numbers between them, such as "March 2026", "ext. 12" and "@velmo". */
const ENGLISH_WORDS = `[@#]?[a-z]${WORD_END}(?:[.,]? (?!${PHONE_NUMBER})[@#]?[a-z\\d]${WORD_END})*`;

const NUMBERS_AND_WORDS = new RegExp(
  `(?:${PHONE_NUMBER_WITH_EXTENSION}|(?:${DIGIT_GROUPS})?${NUMBER})(?: ${ENGLISH_WORDS})?|${ENGLISH_WORDS}`,
  'giu',
);
const FULL_PHONE_NUMBER = new RegExp(`(${PHONE_NUMBER_WITH_EXTENSION})`, 'iu');
/**
 * Matches phone numbers in a field that contains only phone numbers. Other long numbers in this field count as phone
 * numbers, too.
 */
const ANY_PHONE_NUMBER = new RegExp(
  `(${PHONE_NUMBER_WITH_EXTENSION}|\\+?\\d(?:[ .–-]?(?!${PHONE_NUMBER})\\d){6,14}(?!\\d)|^\\d{3,6}$)`,
  'iu',
);

/**
 * Matches numbers that browsers display correctly in an Arabic text, such as "12/05/2026", "1,500.00" and "V-100672".
 */
const IN_ORDER = /^(?:[\d.,:/]+$|[a-z])/i;
/** Matches a time range such as "9:00-14:00". In an Arabic text, the start time must be on the right. */
const TIME_RANGE = /^(?=.*[:m])(\d\d?(?::\d\d)?(?: ?[ap]m)?)([-–])(\d\d?(?::\d\d)?(?: ?[ap]m)?)$/i;
/** Matches words that are too long for one line on a phone. Such words may wrap, even if they contain numbers. */
const TOO_LONG = /\S{31}/;
/** Marks the positions at which a text will be split. */
const SPLIT_MARK = '\0';

/**
 * Converts Arabic digits, special spaces and special hyphens to the common characters. The length of the text stays the
 * same.
 */
const normalizeCharacters = (text: string) =>
  toEnglishDigits(text)
    .replace(/[^\S\n]/g, ' ')
    .replace(/[\u2010\u2011]/g, '-');

/**
 * Splits a text at the same positions as `split` splits the normalized text. The returned parts keep their original
 * characters.
 */
function splitOriginalText(text: string, split: (normalizedText: string) => string[]): string[] {
  const parts: string[] = [];
  let start = 0;
  for (const { length } of split(normalizeCharacters(text))) {
    parts.push(text.slice(start, start + length));
    start += length;
  }
  return parts;
}

/** Splits a text into words and numbers: every second part is a number that must be displayed from left to right. */
export const splitAtNumbers = (text: string) =>
  splitOriginalText(text, (normalizedText) => normalizedText.replace(NUMBERS_AND_WORDS, markNumber).split(SPLIT_MARK));

/** Puts split marks around a number. In a time range, each of the two times gets its own marks. */
function markNumber(match: string): string {
  const needsNoMarks = IN_ORDER.test(match) || TOO_LONG.test(match);
  if (needsNoMarks) return match;
  const timeRange = TIME_RANGE.exec(match);
  if (!timeRange) return SPLIT_MARK + match + SPLIT_MARK;
  const [, startTime, hyphen, endTime] = timeRange;
  return SPLIT_MARK + startTime + SPLIT_MARK + hyphen + SPLIT_MARK + endTime + SPLIT_MARK;
}

/** Splits a text that contains only phone numbers: every second part is a phone number. */
export const splitAtPhoneNumbers = (text: string, pattern = ANY_PHONE_NUMBER) =>
  splitOriginalText(text, (normalizedText) => normalizedText.split(pattern));

/** Splits a text at its phone numbers. Ignores short numbers, because they may be dates, amounts or IDs. */
export const splitAtFullPhoneNumbers = (text: string) => splitAtPhoneNumbers(text, FULL_PHONE_NUMBER);

/** Returns the "tel:" URL of a phone number. */
export function getPhoneUrl(phoneNumber: string) {
  const text = normalizeCharacters(phoneNumber);
  const [numberWithoutExtension] = new RegExp(PHONE_NUMBER, 'i').exec(text) ?? [text];
  const digits = numberWithoutExtension.replace(/\(0\)|[^\d+]/g, '');
  return `tel:${digits.replace(/^(?:\+|00)?9710?/, '+971')}`;
}
