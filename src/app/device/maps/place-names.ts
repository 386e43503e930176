import { getSearchWords } from '../../common/input-normalization';
import type { MapService, PlaceSuggestion } from './map.service';

/** A suggested place, and the text of the input after the user has selected it. */
export interface AddressSuggestion extends PlaceSuggestion {
  text: string;
}

/** Splits a place name at commas and dashes. "Al Quoz, Dubai" has the parts "Al Quoz" and "Dubai". */
const getNameParts = (name: string) => name.split(/\s+-\s+|[,،]/).filter((part) => getSearchWords(part).length);

interface WordRange {
  word: string;
  start: number;
  end: number;
}

/** Returns the words of a text, normalized for comparison, and their positions in the text. */
function findWords(text: string): WordRange[] {
  const matches = [...text.matchAll(/[\p{L}\p{M}\p{N}\u0640'’]+/gu)];
  return matches
    .map(({ 0: word, index }) => ({ word: getSearchWords(word).join(''), start: index, end: index + word.length }))
    .filter(({ word }) => word);
}

/** Counts how many words two lists have in common from the start. */
function countEqualWords(words: WordRange[], otherWords: WordRange[]): number {
  const firstDifference = words.findIndex(({ word }, index) => word !== otherWords[index]?.word);
  return firstDifference < 0 ? words.length : firstDifference;
}

/**
 * Finds a place name in a text and returns its start and end position. The first two parts of the name are enough,
 * because people leave out the city or country and add their house number.
 */
export function findPlaceName(text: string, name: string): [start: number, end: number] | undefined {
  if (text === name) return [0, text.length];
  const textWords = findWords(text);
  const nameWords = findWords(name);
  const requiredCount = findWords(getNameParts(name).slice(0, 2).join(' ')).length;
  if (requiredCount === 0) return undefined;
  for (const first of textWords.keys()) {
    const count = countEqualWords(textWords.slice(first), nameWords);
    if (count >= requiredCount) return [textWords[first].start, textWords[first + count - 1].end];
  }
  return undefined;
}

/**
 * Returns the part of a text that names the place at an address. The address may be longer than the text, for example
 * with a street before the area and city.
 */
export function getPlaceNameInText(text: string, address: string): string | undefined {
  let addressParts = getNameParts(address);
  do {
    const range = findPlaceName(text, addressParts.join(','));
    if (range) return text.slice(...range);
    // The first part may be a street that the text leaves out.
    addressParts = addressParts.slice(1);
  } while (addressParts.length > 2);
  return undefined;
}

/**
 * Whether a text names a place: the text contains the place name, or is the start of it, for example without the city.
 */
export const matchesPlace = (text: string, name: string) =>
  `${normalizePlaceName(name)},`.startsWith(`${normalizePlaceName(text)},`) || !!findPlaceName(text, name);

const normalizePlaceName = (name: string) =>
  getNameParts(name)
    .map((part) => getSearchWords(part).join(' '))
    .join();

/**
 * Loads place suggestions for an address text. If the map finds nothing for the whole text, the text may contain more
 * than a place, for example a house number. Then shorter parts between the commas are looked up, unless the user has
 * already selected a place.
 */
export async function loadAddressSuggestions(
  maps: MapService,
  text: string,
  hasSelectedPlace: boolean,
): Promise<AddressSuggestion[]> {
  // Every second piece is a comma.
  const pieces = text.split(/(\s*[,،]\s*)/);
  const minLength = hasSelectedPlace ? pieces.length : 1;
  for (let length = pieces.length; length >= minLength; length -= 2) {
    const suggestions = await loadSuggestionsByLength(maps, pieces, length);
    if (suggestions.length) return suggestions;
  }
  return [];
}

/** Looks up every part of a text that consists of `length` pieces. */
async function loadSuggestionsByLength(maps: MapService, pieces: string[], length: number) {
  const loads: Promise<AddressSuggestion[]>[] = [];
  for (let start = 0; start + length <= pieces.length; start += 2) {
    const textBefore = pieces.slice(0, start).join('');
    const part = pieces.slice(start, start + length).join('');
    const textAfter = pieces.slice(start + length).join('');
    loads.push(loadPartSuggestions(maps, textBefore, part, textAfter));
  }
  const suggestions = await Promise.all(loads);
  return suggestions.flat();
}

/** Looks up one part of a text. Each suggestion has the whole text, in which the found address replaces the part. */
async function loadPartSuggestions(maps: MapService, textBefore: string, part: string, textAfter: string) {
  const hasWords = getSearchWords(part).length > 0;
  if (!hasWords) return [];
  const suggestions = await maps.loadSuggestions(part);
  return suggestions.map(({ address, loadPosition }) => ({
    address,
    loadPosition,
    text: textBefore + address + textAfter,
  }));
}
