import { getSearchWords } from '../../common/input-normalization';
import type { MapService, PlaceSuggestion } from './map.service';

/** A place on offer, and what a text becomes once it is chosen. */
export interface AddressSuggestion extends PlaceSuggestion {
  text: string;
}

/** "Al Quoz, Dubai" is also "Al Quoz - Dubai - United Arab Emirates". */
const getNameParts = (name: string) => name.split(/\s+-\s+|[,،]/).filter((part) => getSearchWords(part).length);

const findWords = (text: string) =>
  [...text.matchAll(/[\p{L}\p{M}\p{N}\u0640'’]+/gu)]
    .map(({ 0: word, index }) => ({ word: getSearchWords(word).join(''), start: index, end: index + word.length }))
    .filter(({ word }) => word);

/**
 * Where a text names a place, if it does. The first two parts of a name tell which place it is; people leave out the others,
 * and add their house, in front or behind.
 */
export function findPlaceName(text: string, name: string): [start: number, end: number] | undefined {
  if (text === name) return [0, text.length];
  const [words, nameWords] = [text, name].map(findWords);
  const requiredCount = findWords(getNameParts(name).slice(0, 2).join(' ')).length;
  for (const first of words.keys()) {
    let count = 0;
    while (count < nameWords.length && words[first + count]?.word === nameWords[count].word) count++;
    if (requiredCount && count >= requiredCount) return [words[first].start, words[first + count - 1].end];
  }
  return undefined;
}

/** How a text names the place at an address, of which the map may know more: also its street, in front of area and city. */
export function getPlaceNameInText(text: string, address: string): string | undefined {
  const parts = getNameParts(address);
  for (let from = 0; from === 0 || parts.length - from > 2; from++) {
    const found = findPlaceName(text, parts.slice(from).join(','));
    if (found) return text.slice(...found);
  }
  return undefined;
}

/** Whether a text means a place: it is how that is called, with or without its city, or holds its name. */
export const matchesPlace = (text: string, name: string) =>
  `${normalizePlaceName(name)},`.startsWith(`${normalizePlaceName(text)},`) || !!findPlaceName(text, name);

const normalizePlaceName = (name: string) =>
  getNameParts(name)
    .map((part) => getSearchWords(part).join(' '))
    .join();

/**
 * The places that a text may mean. Where there are none, and none was chosen yet, somebody has written more than a place,
 * such as his house: then what stands between the commas is looked up, as much of it together as is found.
 */
export async function loadAddressSuggestions(
  maps: MapService,
  text: string,
  hasSelectedPlace: boolean,
): Promise<AddressSuggestion[]> {
  const pieces = text.split(/(\s*[,،]\s*)/);
  for (let { length } = pieces; length > 0; length = hasSelectedPlace ? 0 : length - 2) {
    const starts = pieces.flatMap((_, index) => (index % 2 || index + length > pieces.length ? [] : index));
    const suggestions = await Promise.all(
      starts.map(async (start) => {
        const [before, part, after] = [
          pieces.slice(0, start),
          pieces.slice(start, start + length),
          pieces.slice(start + length),
        ].map((some) => some.join(''));
        const found = getSearchWords(part).length ? await maps.loadSuggestions(part) : [];
        return found.map(({ address, loadPosition }) => ({ address, loadPosition, text: before + address + after }));
      }),
    );
    if (suggestions.flat().length) return suggestions.flat();
  }
  return [];
}
