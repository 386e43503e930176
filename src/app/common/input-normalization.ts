/** Matches invisible characters, except the joiners U+200C and U+200D, because names need them. */
const INVISIBLE_CHARACTERS = /[\u061C\u200B\u200E\u200F\u202A-\u202E\u2060-\u2069\uFEFF]/g;

/** Matches special forms of Arabic letters, which texts from PDF files contain. */
const PRESENTATION_FORMS = /[\uFDF2\uFE70-\uFEFC]/g;

/** Converts a special form of an Arabic letter to the normal letter. */
const toBaseLetter = (shape: string) => shape.normalize('NFKC').replace(/^[ \u0640](?=.)/, '');

/**
 * Removes invisible characters and other unwanted characters that keyboards, password managers and chat apps add to
 * user input.
 */
export const cleanText = (text: string) =>
  text
    .replace(INVISIBLE_CHARACTERS, '')
    .replace(PRESENTATION_FORMS, toBaseLetter)
    .replace(/[\u00A0\u202F]/g, ' ')
    .trim();

/** Replaces line breaks by spaces, for example in pasted text. */
export const toSingleLine = (text: string) => cleanText(text).replace(/\s*\n\s*/g, ' ');

/** Removes all spaces, for example from a card number that was typed in groups. */
export const removeWhitespace = (text: string) => cleanText(text).replace(/\s/g, '');

export const toEnglishDigits = (text: string) =>
  text.replace(/[\u0660-\u0669\u06F0-\u06F9]/g, (digit) => String(digit.charCodeAt(0) % 16));

/** Removes full stops and commas at the end, which dictation adds to an email address or a number. */
const removeTrailingPunctuation = (text: string) => text.replace(/(?<![\s.,،])[\s.,،]+$/, '');

const toEnglishSeparators = (text: string) => text.replace(/[٬،]/g, ',').replace(/٫/g, '.');

/** Normalizes a number or a code, such as a permit number. Converts Arabic digits and separators to English ones. */
export const normalizeNumber = (text: string) =>
  removeTrailingPunctuation(toEnglishSeparators(toEnglishDigits(cleanText(text))));

/** Normalizes an email address. Accepts "mailto:" links, because browsers copy an address in that form. */
export const normalizeEmail = (text: string) =>
  removeTrailingPunctuation(cleanText(text).replace(/^mailto:([^?]*).*/i, '$1'));

/** Maps similar Arabic, Persian and Urdu letters to one common letter, so that the search ignores their differences. */
const LETTER_VARIANTS: Record<string, string> = { ة: 'ه', ہ: 'ه', ھ: 'ه', ى: 'ي', ی: 'ي', ک: 'ك', پ: 'ب' };

/**
 * Splits a text into normalized words for the search. Ignores diacritics and the differences between similar letters,
 * so that "اشهار" finds "إشهار".
 */
export const getSearchWords = (text: string): string[] =>
  toEnglishDigits(text)
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\p{M}\u0640'’]/gu, '')
    .replace(/[ةہھىیکپ]/g, (letter) => LETTER_VARIANTS[letter])
    .match(/[\p{L}\p{N}]+/gu) ?? [];

/** Whether a text contains all words of a search in any order. */
export function containsWords(text: string, words: string[]): boolean {
  const searchableText = getSearchWords(text).join(' ');
  return words.every((word) => searchableText.includes(word.replace(/^ال(?=..)/, '')));
}

const DIGIT_SEPARATORS = /[\s()\u2010-\u2015-]/g;

/**
 * Removes spaces, hyphens and the "(0)" of international numbers from a phone number. Adds the "00" to a number such as
 * "971501234567". Arabic digits stay, because the phone field rejects them.
 */
export const normalizePhoneNumber = (text: string) =>
  removeTrailingPunctuation(cleanText(text))
    .replace(/^((\+|00).*)\(0\)/, '$1')
    .replace(DIGIT_SEPARATORS, '')
    .replace(/^\+/, '00')
    .replace(/^971\d{8,9}$/, '00$&');

/** Removes spaces and hyphens from a bank account number, because banking apps show it in groups. */
export const normalizeAccountNumber = (text: string) =>
  removeTrailingPunctuation(cleanText(text)).replace(DIGIT_SEPARATORS, '');

/** Normalizes a one-time code. The back office accepts only English digits. */
export const normalizeOneTimeCode = (text: string) => normalizeNumber(text).replace(DIGIT_SEPARATORS, '');

/**
 * Matches the integer part of an amount if it has thousands separators, such as "12,500" or the Indian format
 * "12,50,000".
 */
const GROUPED_INTEGER = /^[1-9]\d{0,2}(?:[ ,]\d{2,3})*[ ,]\d{3}(?=\.|$)/;

/** Matches the last zeros of an amount with at least four decimals, such as "2500.5000". The back office adds them. */
const EXTRA_ZEROS = /(?<=\.\d\d)00+$/;

/**
 * Matches decimals that are all zero, such as ".00". Not ".000", because "1.000" can mean one thousand. The validation
 * of the field rejects it.
 */
const EMPTY_DECIMALS = /\.00?$/;

/**
 * Converts an amount such as "12,500.50" to "12500.50", and "12,500.00" to "12500". Text that is no amount stays, so
 * that the field shows an error.
 */
export function normalizeAmount(text: string): string | null {
  const withoutThousandsSeparators = normalizeNumber(text).replace(GROUPED_INTEGER, (integer) =>
    integer.replace(/\D/g, ''),
  );
  const amount = withoutThousandsSeparators.replace(EXTRA_ZEROS, '').replace(EMPTY_DECIMALS, '');
  return amount || null;
}
