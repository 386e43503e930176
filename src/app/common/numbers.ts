import { inEnglishDigits } from './entries';

/** The number of a telephone or an identity in groups, as people write them: "+971 (0)4 608 7777", "(04) 608-7777". */
const IN_GROUPS = [
  // five digits or more; in "AE07 0331 2345" they follow the letters by themselves
  /(?<!\d|[a-z]\d\d [\d ]{0,25})(?=(?:[^\p{L}\d]{0,3}\d){5})/u,
  // how such numbers begin
  /(?:\((?=\+?\d+\)))?(?:\+\d{1,5}|0\d{0,4}|[68]00|784|971)/,
  /(?:\) ?| ?- ?| |(?=\())\(?\d{1,9}\)?/,
  // a blank before "050" parts two numbers
  /(?:(?:-| (?!0\d\d?\b)|(?<=\)))\d{1,9})*(?![\d:])/,
]
  .map(({ source }) => source)
  .join('');
/** A word ends before the signs behind it, but for "a.m." */
const END = /[!-~–]*(?<=[a-z\d%]|\.[a-z]\.)/.source;
/** A minus belongs to its number, and so do the stars that stand for its other digits: "00971****". */
const NUMBER = /(?:\d|\+(?=\d)|(?<![^\s(])-(?=\d)(?!0\d))/.source + END + /(?: ?\*{2,})?/.source;
/** Words and the numbers among them: "March 2026". The sign of "@velmo" stays in front. */
const ENGLISH = `[@#]?[a-z]${END}(?:,? (?!${IN_GROUPS})[@#]?[a-z\\d]${END})*`;

const WORDS = new RegExp(`(?:${IN_GROUPS}|${NUMBER})(?: ${ENGLISH})?|${ENGLISH}`, 'giu');
const TELEPHONES = new RegExp(`(${IN_GROUPS}|\\+?\\d(?:[\\d.]|-(?!0\\d{7})){3,14}\\d|^\\d{3,4}$)`, 'u');

/** What browsers order as it was meant: "12/05/2026", "1,500.00", "V-100672". */
const IN_ORDER = /^(?:[\d.,:/]+$|[a-z])/i;
/** From one time of day to another: that goes the way of the text. */
const RANGE = /^(?=.*[:m])(\d\d?(?::\d\d)?(?: ?[ap]m)?)([-–])(\d\d?(?::\d\d)?(?: ?[ap]m)?)$/i;
/** What is longer is no number, and would leave the screen. */
const LONG = /\S{31}/;

/** The parts of a text, as they are found when all its digits are English and all its blanks alike. */
function split(text: string, find: (plain: string) => string[]): string[] {
  let end = 0;
  return find(inEnglishDigits(text).replaceAll('\xa0', ' ')).map((part) => text.slice(end, (end += part.length)));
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

/** The parts of a text. Every second one is a telephone number. */
export const splitAtTelephones = (text: string) => split(text, (plain) => plain.split(TELEPHONES));

/** The address at which a telephone is called. */
export const callOf = (number: string) => `tel:${inEnglishDigits(number).replace(/\(0\)|[^\d+]/g, '')}`;

/** Numbers of this country, and of others with their codes. Among words stand days, amounts and identities as well. */
const CALL = /^tel:(?:(?:\+|00)\d{8,14}|971\d{8,9}|0[2-9]\d{7,8}|[68]00(?!0)\d{2,8})$/;
const DAY = /^\d\d?[-. ]\d\d?[-. ]\d{4}(?!\d)/;

/** The same for words, in which not each long number is that of a telephone. */
export function splitAtCalls(text: string): string[] {
  const parts = splitAtTelephones(text);
  const isCall = (index: number) =>
    CALL.test(callOf(parts[index])) &&
    !DAY.test(inEnglishDigits(parts[index])) &&
    !/[\p{L}\p{N}][-/.]?$/u.test(parts[index - 1]) &&
    !/^[-/.]?[\p{L}\p{N}]/u.test(parts[index + 1]);
  return parts.reduce<string[]>(
    (all, part, index) => {
      if (index % 2 && isCall(index)) all.push(part, '');
      else all[all.length - 1] += part;
      return all;
    },
    [''],
  );
}
