import { inEnglishDigits } from './entries';

/** What people put between the digits of a telephone number. */
const GAP = '[ .()–-]{0,3}';
const more = (count: number) => `(?:${GAP}\\d){${count}}`;

/** A number of this country is whole with so many digits, however they are grouped: "04" and seven, "05" and eight. */
const OWN = `(?<![a-z]-?|\\d)(?:${[
  `(?:(?:(?:\\+|00)${GAP})?971${GAP}0?|0)${GAP}(?:5\\d${more(7)}|[2-4679]${GAP}[2-9]${more(6)})`,
  `600${more(6)}`,
  '800[ -]?(?!0)(?:\\d\\d \\d\\d|\\d{3} (?!800|24(?:[/-]7| ?[hس]))\\d{2,4}|\\d{2,7})',
].join('|')})(?!:?\\d)`;
/** One of another country ends where one of this country begins. */
const FOREIGN = `(?:\\+|00)${GAP}[1-9]${more(7)}(?:[ .–-]{0,3}(?!${OWN})\\d){0,7}(?!\\d)`;
const TELEPHONE = `(?:\\((?=\\+?\\d+\\)))?(?:${OWN}|${FOREIGN})`;
/** Behind it stands the last digit of another one, or an extension: "04 608 7777-8". */
const WITH_LAST = `${TELEPHONE}(?:[-/x](?!${TELEPHONE})\\d{1,3}(?!\\d))?`;

/** A word ends before the signs behind it, but for "a.m." */
const END = /[!-~–]*(?<=[a-z\d%]|\.[a-z]\.)/.source;
/** The groups of a long number: "784 1985 1234567 1". A year begins none, "2026 1500", but an account may: "2012 3456 7890". */
const GROUPS = `(?!(?:14|19|20)\\d\\d (?!\\d{4} \\d{4}))(?=(?: ?\\d){7})(?:\\d+ (?!${TELEPHONE})(?=\\d+(?![\\d:])))+`;
/** A minus belongs to its number, and so do the stars that stand for its other digits: "00971****". */
const NUMBER = /(?:\d|\+(?=\d)|(?<![^\s(])-(?=\d)(?!0\d))/.source + END + /(?: ?\*{2,})?/.source;
/** Words and the numbers among them: "March 2026", "ext. 12". The sign of "@velmo" stays in front. */
const ENGLISH = `[@#]?[a-z]${END}(?:[.,]? (?!${TELEPHONE})[@#]?[a-z\\d]${END})*`;

const WORDS = new RegExp(`(?:${WITH_LAST}|(?:${GROUPS})?${NUMBER})(?: ${ENGLISH})?|${ENGLISH}`, 'giu');
const TELEPHONES = new RegExp(`(${WITH_LAST})`, 'iu');
/** Where nothing but telephone numbers is expected, any long number is one, and a short one that stands alone. */
const ANY = new RegExp(`(${WITH_LAST}|\\+?\\d(?:[ .–-]?(?!${TELEPHONE})\\d){6,14}(?!\\d)|^\\d{3,6}$)`, 'iu');

/** What browsers order as it was meant: "12/05/2026", "1,500.00", "V-100672". */
const IN_ORDER = /^(?:[\d.,:/]+$|[a-z])/i;
/** From one time of day to another: that goes the way of the text. */
const RANGE = /^(?=.*[:m])(\d\d?(?::\d\d)?(?: ?[ap]m)?)([-–])(\d\d?(?::\d\d)?(?: ?[ap]m)?)$/i;
/** What is longer is no number, and would leave the screen. */
const LONG = /\S{31}/;

/** A text with English digits, and with blanks and hyphens of one kind. */
const plain = (text: string) =>
  inEnglishDigits(text)
    .replace(/[^\S\n]/g, ' ')
    .replace(/[\u2010\u2011]/g, '-');

/** The parts of a text, as they are found in the plain one. */
function split(text: string, find: (plain: string) => string[]): string[] {
  let end = 0;
  return find(plain(text)).map((part) => text.slice(end, (end += part.length)));
}

/**
 * The parts of a text. Every second one is a number that reads from left to right, which a browser does not know: behind
 * an Arabic letter it writes "04-608" as "608-04".
 */
export const splitAtNumbers = (text: string) =>
  split(text, (plain) =>
    plain
      .replace(WORDS, (word) => {
        if (IN_ORDER.test(word) || LONG.test(word)) return word;
        return RANGE.test(word) ? word.replace(RANGE, '\0$1\0$2\0$3\0') : `\0${word}\0`;
      })
      .split('\0'),
  );

/** The parts of a text. Every second one is a telephone number; among words stand days, amounts and identities as well. */
export const splitAtTelephones = (text: string, among = ANY) => split(text, (plain) => plain.split(among));
export const splitAtCalls = (text: string) => splitAtTelephones(text, TELEPHONES);

/** The address at which a telephone is called. */
export function callOf(typed: string) {
  const [number] = new RegExp(TELEPHONE, 'i').exec(plain(typed)) ?? [plain(typed)];
  return `tel:${number.replace(/\(0\)|[^\d+]/g, '').replace(/^(?:\+|00)?9710?/, '+971')}`;
}
