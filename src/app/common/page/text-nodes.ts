import { splitAtNumbers, splitAtPhoneNumbers } from '../phone-numbers';

/** Match the parts of a date, time or amount beside a number, such as the "10:" of "10:30". */
const DATE_PART_BEFORE = '\\d[/:.,٫٬]?';
const DATE_PART_AFTER = '[/:.,٫٬]?\\d';
/** Matches a foreign phone number, such as "+1 (202) 555-0147". */
const INTERNATIONAL_NUMBER = '\\+\\d(?:[ ()\\u00A0\\u2010-\\u2013-]{0,2}\\d)*';
/** Matches a number of several groups with the same separator, such as "118-204". */
const GROUPED_NUMBER = '\\d+([ \\u00A0\\u2010-\\u2013-])\\d+(?:\\1\\d+)*';
const COMPLETE_NUMBER = `(?<!${DATE_PART_BEFORE})(?:${INTERNATIONAL_NUMBER}|${GROUPED_NUMBER})(?!${DATE_PART_AFTER})`;
/** Numbers with fewer digits are usually ranges, such as "8-14". In Arabic, these read from right to left. */
const MIN_DIGITS = 5;
/** Number of characters that fit into one line, for example those of an Emirates ID. */
const MAX_LENGTH_IN_LINE = 18;

/**
 * Returns a text as nodes in which phone numbers and other long numbers read from left to right. After an Arabic word,
 * browsers would show "04-608-7777" as "7777-608-04".
 */
export const toTextNodes = (text: string, createPhoneElement = createNumberElement): (string | HTMLElement)[] =>
  splitAtPhoneNumbers(text).flatMap((part, index, parts) => {
    const isPhoneNumber = index % 2 === 1;
    return isPhoneNumber ? keepBesideEnglishWord(createPhoneElement(part), parts[index - 1]) : wrapLongNumbers(part);
  });

const wrapLongNumbers = (text: string) =>
  splitAtNumbers(text, COMPLETE_NUMBER).map((part, index, parts) => {
    const isNumber = index % 2 === 1;
    const isLong = countMatches(part, /\p{Nd}/gu) >= MIN_DIGITS;
    return isNumber && isLong ? keepBesideEnglishWord(createNumberElement(part), parts[index - 1]) : part;
  });

/** Shows a number on the right of an English word before it, as in "Tel. 04-608-7777", also in an Arabic line. */
function keepBesideEnglishWord(number: HTMLElement, textBefore: string): HTMLElement {
  const followsEnglishWord = /[a-z][^\p{L}\n]*$/iu.test(textBefore);
  if (followsEnglishWord) number.style.unicodeBidi = 'bidi-override';
  return number;
}

function createNumberElement(number: string): HTMLElement {
  const element = document.createElement('bdo');
  element.dir = 'ltr';
  element.textContent = number;
  // Otherwise, browsers wrap the number after a hyphen. A longer text contains several numbers.
  if (number.length <= MAX_LENGTH_IN_LINE) element.className = 'velmo-one-line';
  return element;
}

/** Invisible character that makes a line and the ranges at its beginning read from right to left. */
const ARABIC_LETTER_MARK = '\u061C';
const ARABIC_WORD = /[ء-ي]\S*/g;
const ENGLISH_WORD = /[a-z]\S*/gi;
const STARTS_WITH_ENGLISH_WORD = /^[^\p{L}\p{Nd}]*[a-z]/iu;
const TIME = /\p{Nd}:\p{Nd}{2}/gu;

/**
 * Returns the direction mark for the start of a line in the Arabic app, or an empty string. Browsers take the direction of
 * a line from its first letter, but an Arabic line can begin with an English word, such as "CV".
 */
export function getDirectionMark(line: string): string {
  const arabicWordCount = countMatches(line, ARABIC_WORD);
  const englishWordCount = countMatches(line, ENGLISH_WORD);
  // An Arabic line can contain the English names of several documents.
  const isArabic = englishWordCount <= 2 * arabicWordCount;
  const hasEnglishStart = isArabic && STARTS_WITH_ENGLISH_WORD.test(line);
  // For example, the opening hours "9:00 - 14:00".
  const hasTimeRange = !englishWordCount && countMatches(line, TIME) > 1;
  return hasEnglishStart || hasTimeRange ? ARABIC_LETTER_MARK : '';
}

const countMatches = (text: string, pattern: RegExp) => text.match(pattern)?.length ?? 0;
