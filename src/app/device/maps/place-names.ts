import { wordsOf } from '../../common/entries';
import type { MapService, Suggestion } from './map.service';

/** A place on offer, and what a text becomes once it is chosen. */
export interface Offer extends Suggestion {
  text: string;
}

/** "Al Quoz, Dubai" is also "Al Quoz - Dubai - United Arab Emirates". */
const partsOf = (name: string) => name.split(/\s+-\s+|[,،]/).filter((part) => wordsOf(part).length);

const wordsIn = (text: string) =>
  [...text.matchAll(/[\p{L}\p{M}\p{N}\u0640'’]+/gu)]
    .map(({ 0: word, index }) => ({ word: wordsOf(word).join(''), start: index, end: index + word.length }))
    .filter(({ word }) => word);

/**
 * Where a text names a place, if it does. The first two parts of a name tell which place it is; people leave out the others,
 * and add their house, in front or behind.
 */
export function findName(text: string, name: string): [start: number, end: number] | undefined {
  if (text === name) return [0, text.length];
  const [words, wanted] = [text, name].map(wordsIn);
  const least = wordsIn(partsOf(name).slice(0, 2).join(' ')).length;
  for (const first of words.keys()) {
    let count = 0;
    while (count < wanted.length && words[first + count]?.word === wanted[count].word) count++;
    if (least && count >= least) return [words[first].start, words[first + count - 1].end];
  }
  return undefined;
}

/** How a text names the place at an address, of which the map may know more: also its street, in front of area and city. */
export function nameAt(text: string, address: string): string | undefined {
  const parts = partsOf(address);
  for (let from = 0; from === 0 || parts.length - from > 2; from++) {
    const found = findName(text, parts.slice(from).join(','));
    if (found) return text.slice(...found);
  }
  return undefined;
}

/** Whether a text means a place: it is how that is called, with or without its city, or holds its name. */
export const means = (text: string, name: string) =>
  `${normal(name)},`.startsWith(`${normal(text)},`) || !!findName(text, name);

const normal = (name: string) =>
  partsOf(name)
    .map((part) => wordsOf(part).join(' '))
    .join();

/**
 * The places that a text may mean. Where there are none, and none was chosen yet, somebody has written more than a place,
 * such as his house: then what stands between the commas is looked up, as much of it together as is found.
 */
export async function lookUp(maps: MapService, text: string, isChosen: boolean): Promise<Offer[]> {
  const pieces = text.split(/(\s*[,،]\s*)/);
  for (let { length } = pieces; length > 0; length = isChosen ? 0 : length - 2) {
    const starts = pieces.flatMap((_, index) => (index % 2 || index + length > pieces.length ? [] : index));
    const offers = await Promise.all(
      starts.map(async (start) => {
        const [before, part, after] = [
          pieces.slice(0, start),
          pieces.slice(start, start + length),
          pieces.slice(start + length),
        ].map((some) => some.join(''));
        const found = wordsOf(part).length ? await maps.suggest(part) : [];
        return found.map(({ address, locate }) => ({ address, locate, text: before + address + after }));
      }),
    );
    if (offers.flat().length) return offers.flat();
  }
  return [];
}
