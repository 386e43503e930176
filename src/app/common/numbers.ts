import { toEnglishDigits } from './input-normalization';

/** What people put between the digits of a telephone number. */
const SEPARATOR = '[ .()–-]{0,3}';
const digitsPattern = (count: number) => `(?:${SEPARATOR}\\d){${count}}`;

/** A number of this country is whole with so many digits, however they are grouped: "04" and seven, "05" and eight. */
const LOCAL_PHONE_NUMBER = `(?<![a-z]-?|\\d)(?:${[
  `(?:(?:(?:\\+|00)${SEPARATOR})?971${SEPARATOR}0?|0)${SEPARATOR}(?:5\\d${digitsPattern(7)}|[2-4679]${SEPARATOR}[2-9]${digitsPattern(6)})`,
  `600${digitsPattern(6)}`,
  '800[ -]?(?!0)(?:\\d\\d \\d\\d|\\d{3} (?!800|24(?:[/-]7| ?[hس]))\\d{2,4}|\\d{2,7})',
].join('|')})(?!:?\\d)`;
/** One of another country ends where one of this country begins. */
const INTERNATIONAL_PHONE_NUMBER = `(?:\\+|00)${SEPARATOR}[1-9]${digitsPattern(7)}(?:[ .–-]{0,3}(?!${LOCAL_PHONE_NUMBER})\\d){0,7}(?!\\d)`;
const PHONE_NUMBER = `(?:\\((?=\\+?\\d+\\)))?(?:${LOCAL_PHONE_NUMBER}|${INTERNATIONAL_PHONE_NUMBER})`;
/** Behind it stands the last digit of another one, or an extension: "04 608 7777-8". */
const PHONE_NUMBER_WITH_EXTENSION = `${PHONE_NUMBER}(?:[-/x](?!${PHONE_NUMBER})\\d{1,3}(?!\\d))?`;

/** A word ends before the signs behind it, but for "a.m." */
const WORD_END = /[!-~–]*(?<=[a-z\d%]|\.[a-z]\.)/.source;
/** The groups of a long number: "784 1985 1234567 1". A year begins none, "2026 1500", but an account may: "2012 3456 7890". */
const DIGIT_GROUPS = `(?!(?:14|19|20)\\d\\d (?!\\d{4} \\d{4}))(?=(?: ?\\d){7})(?:\\d+ (?!${PHONE_NUMBER})(?=\\d+(?![\\d:])))+`;
/** A minus belongs to its number, and so do the stars that stand for its other digits: "00971****". */
const NUMBER = /(?:\d|\+(?=\d)|(?<![^\s(])-(?=\d)(?!0\d))/.source + WORD_END + /(?: ?\*{2,})?/.source;
/** Words and the numbers among them: "March 2026", "ext. 12". The sign of "@velmo" stays in front. */
const ENGLISH_WORDS = `[@#]?[a-z]${WORD_END}(?:[.,]? (?!${PHONE_NUMBER})[@#]?[a-z\\d]${WORD_END})*`;

const NUMBERS_AND_WORDS = new RegExp(
  `(?:${PHONE_NUMBER_WITH_EXTENSION}|(?:${DIGIT_GROUPS})?${NUMBER})(?: ${ENGLISH_WORDS})?|${ENGLISH_WORDS}`,
  'giu',
);
const FULL_PHONE_NUMBER = new RegExp(`(${PHONE_NUMBER_WITH_EXTENSION})`, 'iu');
/** Where nothing but telephone numbers is expected, any long number is one, and a short one that stands alone. */
const ANY_PHONE_NUMBER = new RegExp(
  `(${PHONE_NUMBER_WITH_EXTENSION}|\\+?\\d(?:[ .–-]?(?!${PHONE_NUMBER})\\d){6,14}(?!\\d)|^\\d{3,6}$)`,
  'iu',
);

/** What browsers order as it was meant: "12/05/2026", "1,500.00", "V-100672". */
const IN_ORDER = /^(?:[\d.,:/]+$|[a-z])/i;
/** From one time of day to another: that goes the way of the text. */
const TIME_RANGE = /^(?=.*[:m])(\d\d?(?::\d\d)?(?: ?[ap]m)?)([-–])(\d\d?(?::\d\d)?(?: ?[ap]m)?)$/i;
/** What is longer is no number, and would leave the screen. */
const TOO_LONG = /\S{31}/;

/** A text with English digits, and with blanks and hyphens of one kind. */
const normalizeCharacters = (text: string) =>
  toEnglishDigits(text)
    .replace(/[^\S\n]/g, ' ')
    .replace(/[\u2010\u2011]/g, '-');

/** The parts of a text, as they are found in the plain one. */
function splitText(text: string, find: (plain: string) => string[]): string[] {
  let end = 0;
  return find(normalizeCharacters(text)).map((part) => text.slice(end, (end += part.length)));
}

/**
 * The parts of a text. Every second one is a number that reads from left to right, which a browser does not know: behind
 * an Arabic letter it writes "04-608" as "608-04".
 */
export const splitAtNumbers = (text: string) =>
  splitText(text, (plain) =>
    plain
      .replace(NUMBERS_AND_WORDS, (word) => {
        if (IN_ORDER.test(word) || TOO_LONG.test(word)) return word;
        return TIME_RANGE.test(word) ? word.replace(TIME_RANGE, '\0$1\0$2\0$3\0') : `\0${word}\0`;
      })
      .split('\0'),
  );

/** The parts of a text. Every second one is a telephone number; among words stand days, amounts and identities as well. */
export const splitAtPhoneNumbers = (text: string, pattern = ANY_PHONE_NUMBER) =>
  splitText(text, (plain) => plain.split(pattern));
export const splitAtFullPhoneNumbers = (text: string) => splitAtPhoneNumbers(text, FULL_PHONE_NUMBER);

/** The address at which a telephone is called. */
export function getPhoneUrl(phoneNumber: string) {
  const [number] = new RegExp(PHONE_NUMBER, 'i').exec(normalizeCharacters(phoneNumber)) ?? [
    normalizeCharacters(phoneNumber),
  ];
  return `tel:${number.replace(/\(0\)|[^\d+]/g, '').replace(/^(?:\+|00)?9710?/, '+971')}`;
}
