import { getTranslation } from './browser-translation';

/** What people write, as they meant it, whatever their keyboard, a password store or a chat has put around it. */

/** Marks of direction and blanks without width. The joiners (U+200C, U+200D) stay: names need them. */
const INVISIBLE_CHARACTERS = /[\u061C\u200B\u200E\u200F\u202A-\u202E\u2060-\u2069\uFEFF]/g;

/** The shapes that letters take in a word, as a PDF holds them; "الله" has one of its own. */
const PRESENTATION_FORMS = /[\uFDF2\uFE70-\uFEFC]/g;

/** A vowel sign comes with a blank, or with the line on which it stands. */
const toBaseLetter = (shape: string) => shape.normalize('NFKC').replace(/^[ \u0640](?=.)/, '');

export const cleanText = (text: string) =>
  text
    .replace(INVISIBLE_CHARACTERS, '')
    .replace(PRESENTATION_FORMS, toBaseLetter)
    .replace(/[\u00A0\u202F]/g, ' ')
    .trim();

/** Lines that were pasted follow each other. */
export const toSingleLine = (text: string) => cleanText(text).replace(/\s*\n\s*/g, ' ');

/** A number of a card, which its field shows in groups of its own. */
export const removeWhitespace = (text: string) => cleanText(text).replace(/\s/g, '');

export const toEnglishDigits = (text: string) =>
  text.replace(/[\u0660-\u0669\u06F0-\u06F9]/g, (digit) => String(digit.charCodeAt(0) % 16));

/** Whoever dictates an address or a number gets the end of a sentence behind it. */
const removeTrailingPunctuation = (text: string) => text.replace(/(?<![\s.,،])[\s.,،]+$/, '');

/** A number or a code, such as that of a permit, in the digits of the back office. */
export const normalizeNumber = (text: string) => removeTrailingPunctuation(toEnglishDigits(cleanText(text)));

/** What a browser copies with "Copy link" is one too. */
export const normalizeEmail = (text: string) =>
  removeTrailingPunctuation(cleanText(text).replace(/^mailto:([^?]*).*/i, '$1'));

/** Letters that people write for one another, some of them on Persian and Urdu keyboards. */
const LETTER_VARIANTS: Record<string, string> = { ة: 'ه', ہ: 'ه', ھ: 'ه', ى: 'ي', ی: 'ي', ک: 'ك', پ: 'ب' };

/**
 * The words of a text as a search compares them: letters and digits that people write for one another are one there, and
 * the signs above, below and between them do not count. "شهاده ٥" finds "شهادة 5", and "اشهار" finds "إشهار".
 */
export const getSearchWords = (text: string): string[] =>
  toEnglishDigits(text)
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\p{M}\u0640'’]/gu, '')
    .replace(/[ةہھىیکپ]/g, (letter) => LETTER_VARIANTS[letter])
    .match(/[\p{L}\p{N}]+/gu) ?? [];

/** Whether each word of a search occurs in a text, as it is or as it was read, in any order, with the Arabic article or without. */
export function containsWords(text: string, words: string[]): boolean {
  const searchableText = getSearchWords(`${text} ${getTranslation(text)}`).join(' ');
  return words.every((word) => searchableText.includes(word.replace(/^ال(?=..)/, '')));
}

const DIGIT_SEPARATORS = /[\s()\u2010-\u2015-]/g;

/**
 * A telephone number without its groups, and without the "(0)" that is only dialled within the country. Other than
 * English digits stay: its field says that it takes none.
 */
export const normalizePhoneNumber = (text: string) =>
  removeTrailingPunctuation(cleanText(text))
    .replace(/^((\+|00).*)\(0\)/, '$1')
    .replace(DIGIT_SEPARATORS, '')
    .replace(/^\+/, '00');

/** A one-time code; the back office compares digits as it has sent them. */
export const normalizeOneTimeCode = (text: string) => normalizeNumber(text).replace(DIGIT_SEPARATORS, '');

const CURRENCY = /^(?:aed|dhs?|درهم|د\.\s?إ)\.?\s*|\s*(?:aed|dhs?|درهم|د\.\s?إ)\.?$/i;
/** Its groups may be those of India: "12,50,000". A tab parts none: it stands between two cells of a table. */
const AMOUNT = /^-?(?:\d+|[1-9]\d{0,2}(?:[ \u00A0\u202F,]\d{2,3})*[ \u00A0\u202F,]\d{3})(?:\.\d*)?$/;

/** Without what stands around it, and with the point of English. */
const removeCurrency = (text: string) => normalizeNumber(text).replace(CURRENCY, '').replace('٫', '.');

/** "1.000" is a thousand where somebody writes it, for no dirham has three decimals. In a record it may be one. */
export const hasThreeDecimals = (text: string) => /^[1-9]\d{0,2}\.\d{3}$/.test(removeCurrency(text));

/** An amount or a count in plain digits: "12500.50". What is none stays as it is, and its field refuses it. */
export function normalizeAmount(text: string): string | null {
  const amount = removeCurrency(text)
    .replace(/[٬،]/g, ',')
    // some keypads have no point; behind so many digits the comma begins no group
    .replace(/(?<=^\d{4,}),(?=\d\d?$)/, '.');
  if (hasThreeDecimals(text)) return amount.replace('.', '');
  return AMOUNT.test(amount) ? amount.replace(/[\s,]|\.0*$/g, '') : cleanText(text) || null;
}
