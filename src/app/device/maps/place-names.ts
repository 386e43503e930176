import { getSearchWords } from '../../common/input-normalization';
import type { MapService, PlaceSuggestion } from './map.service';

/** A suggested place. `text` is the whole address that the input shows after the user has selected the place. */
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

/** Counts the words that two lists have in common at their start. */
function countEqualWords(words: WordRange[], otherWords: WordRange[]): number {
  const firstDifference = words.findIndex(({ word }, index) => word !== otherWords[index]?.word);
  return firstDifference < 0 ? words.length : firstDifference;
}

/** Returns the start and end of a place name in an address. The address may omit the country. */
export function findPlaceName(address: string, placeName: string): [start: number, end: number] | undefined {
  if (address === placeName) return [0, address.length];
  const addressWords = findWords(address);
  const nameWords = findWords(placeName);
  const requiredParts = getNameParts(placeName).slice(0, 2);
  const requiredWordCount = findWords(requiredParts.join(' ')).length;
  if (requiredWordCount === 0) return undefined;

  for (const firstIndex of addressWords.keys()) {
    const equalWordCount = countEqualWords(addressWords.slice(firstIndex), nameWords);
    const lastIndex = firstIndex + equalWordCount - 1;
    if (equalWordCount >= requiredWordCount) return [addressWords[firstIndex].start, addressWords[lastIndex].end];
  }
  return undefined;
}

/**
 * Returns the place name that the typed address and the address of the map have in common. For "Villa 12, Deira, Dubai"
 * and "Street 5, Deira, Dubai, UAE" this is "Deira, Dubai".
 */
export function getPlaceNameInText(typedAddress: string, mapAddress: string): string | undefined {
  let mapAddressParts = getNameParts(mapAddress);
  do {
    const range = findPlaceName(typedAddress, mapAddressParts.join(','));
    if (range) return typedAddress.slice(...range);
    // The first part of the map address may be a street that the user has not typed.
    mapAddressParts = mapAddressParts.slice(1);
  } while (mapAddressParts.length > 2);
  return undefined;
}

/**
 * Whether a typed address contains a place name or is the start of the name. "Al Quoz" matches the place "Al Quoz,
 * Dubai".
 */
export const matchesPlace = (text: string, name: string) =>
  `${normalizePlaceName(name)},`.startsWith(`${normalizePlaceName(text)},`) || !!findPlaceName(text, name);

const normalizePlaceName = (name: string) =>
  getNameParts(name)
    .map((part) => getSearchWords(part).join(' '))
    .join();

/**
 * Loads place suggestions for a typed address. If the whole address has no suggestions, the function looks up its
 * parts, from the longest to the shortest.
 */
export async function loadAddressSuggestions(
  maps: MapService,
  typedAddress: string,
  hasSelectedPlace: boolean,
): Promise<AddressSuggestion[]> {
  // Contains the parts of the address and the commas between them, so every second piece is a comma.
  const pieces = typedAddress.split(/(\s*[,،]\s*)/);
  const minPieceCount = hasSelectedPlace ? pieces.length : 1;
  for (let pieceCount = pieces.length; pieceCount >= minPieceCount; pieceCount -= 2) {
    const suggestions = await loadSuggestionsByLength(maps, pieces, pieceCount);
    if (suggestions.length) return suggestions;
  }
  return [];
}

/**
 * Loads place suggestions for each part of the address that consists of `pieceCount` pieces. A comma is a piece, too.
 */
async function loadSuggestionsByLength(maps: MapService, pieces: string[], pieceCount: number) {
  const loads: Promise<AddressSuggestion[]>[] = [];
  for (let start = 0; start + pieceCount <= pieces.length; start += 2) {
    const end = start + pieceCount;
    const textBefore = pieces.slice(0, start).join('');
    const part = pieces.slice(start, end).join('');
    const textAfter = pieces.slice(end).join('');
    loads.push(loadPartSuggestions(maps, textBefore, part, textAfter));
  }
  const suggestions = await Promise.all(loads);
  return suggestions.flat();
}

/** Loads place suggestions for one part of an address, and inserts each suggestion into the whole address. */
async function loadPartSuggestions(maps: MapService, textBefore: string, part: string, textAfter: string) {
  const hasWords = getSearchWords(part).length > 0;
  if (!hasWords) return [];
  const suggestions = await maps.loadPlaceSuggestions(part);
  return suggestions.map(({ address, loadPosition }) => ({
    address,
    loadPosition,
    text: textBefore + address + textAfter,
  }));
}
