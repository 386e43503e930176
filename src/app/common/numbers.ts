const { raw } = String;

/** A digit in any script, as people here type them. */
const D = raw`\p{Nd}`;
const BLANK = raw`[^\S\n]`;
/** How numbers of telephones and identities begin, which are written in groups. */
const FIRST = raw`(?:\+${D}{1,5}|[0٠]${D}{0,4}|[68]00|784)`;
/** A blank before "050" parts two numbers. */
const NEXT = raw`(?:-|${BLANK}(?!0${D}{1,2}(?!${D})))${D}{1,9}`;
const FIVE_DIGITS = raw`(?<!${D})(?=(?:[^\p{L}${D}]{0,3}${D}){5})`;
const IN_GROUPS =
  FIVE_DIGITS +
  raw`(?:\(${FIRST}\)${BLANK}?|${FIRST}(?:${BLANK}?-${BLANK}?|${BLANK}))` +
  raw`\(?${D}{1,9}\)?(?:${NEXT})*(?![${D}:])`;

/** What stands without a blank or an Arabic letter, but for the signs around it; a minus belongs to it. */
const WORD = raw`(?:[A-Za-z${D}]|\+(?=${D})|(?<![^\s(])-(?=${D})(?!0${D}))[!-~${D}–]*(?<=[A-Za-z${D}%])`;
const WORDS = new RegExp(`${IN_GROUPS}|${WORD}`, 'gu');
const TELEPHONES = new RegExp(raw`(${IN_GROUPS}|\+?${D}[${D}-]{3,14}${D}|^${D}{3,4}$)`, 'u');

/** From one hour, day, page or year to another: that goes the way of the text. */
const RANGE = new RegExp(
  raw`^(${D}{1,2}(?:[:.]${D}+)?|[12]${D}{3})([-–])(${D}{1,2}(?:[:.]${D}+)?%?|[12]${D}{3})$`,
  'u',
);
/** What browsers order as it was meant: "12/05/2026", "1,500.00", "V-100672". */
const IN_ORDER = new RegExp(raw`^(?:[${D}.,:/]+$|[A-Za-z])`, 'u');
/** What is longer is no number, and would leave the screen. */
const LONGEST = 30;

/**
 * The parts of a text. Every second one is a number that reads from left to right, which a browser does not know: behind
 * an Arabic letter it writes "04-608" as "608-04".
 */
export const splitAtNumbers = (text: string) =>
  text
    .replace(WORDS, (word) => {
      if (IN_ORDER.test(word) || word.length > LONGEST) return word;
      return RANGE.test(word) ? word.replace(RANGE, '\0$1\0$2\0$3\0') : `\0${word}\0`;
    })
    .split('\0');

/** The parts of a text. Every second one is a telephone number. */
export const splitAtTelephones = (text: string) => text.split(TELEPHONES);
