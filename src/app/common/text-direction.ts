/** Matches the first letter of a text, but not "AM" or "p.m." after a number. */
const LETTER = /\p{L}(?<!\p{Nd}\s?(?:[ap]|[ap]\.?m))/iu;
/** Matches text between the Unicode characters FSI and PDI, which already set its direction. */
const ISOLATED_TEXT = /\u2066[^\u2069]*\u2069/g;
const ARABIC_WORDS = /(?:(?!\p{Nd})\p{Script=Arabic}\p{M}*)+/gu;
/** Matches words in Latin letters, and URLs. Ignores codes, names such as "@velmo", and words after a number. */
const LATIN_WORDS =
  /(?<!\p{Script=Latin}|[@#]\S*|\p{Nd}[^\p{L}\p{Nd}]?)\p{Script=Latin}(?!\S*\p{Nd})[^\s\p{Script=Arabic}]*/gu;

const countMatches = (text: string, words: RegExp) => text.match(words)?.length ?? 0;

/**
 * Returns the text direction of a line, or an empty string if the line has no letters. A line that starts with an
 * Arabic letter is always Arabic.
 */
function getLineDirection(line: string) {
  const text = line.replace(ISOLATED_TEXT, '');
  const [firstLetter] = LETTER.exec(text) ?? [];
  if (!firstLetter) return '';
  const startsInArabic = countMatches(firstLetter, ARABIC_WORDS) > 0;
  if (startsInArabic) return 'rtl';

  const arabicWords = countMatches(text, ARABIC_WORDS);
  if (!arabicWords) return 'ltr';
  const latinWords = countMatches(text, LATIN_WORDS);
  if (arabicWords === latinWords) return document.dir;
  return arabicWords > latinWords ? 'rtl' : 'ltr';
}

/** Returns the direction of a text, or `fallback` if the text has no letters or its lines have different directions. */
export function getTextDirection(text: string, fallback = document.dir) {
  const directions = new Set(text.split('\n').map(getLineDirection).filter(Boolean));
  const [direction] = directions;
  return directions.size === 1 ? direction : fallback;
}

/** Wraps all lines that have another direction than the parent element. Consecutive lines share one wrapper. */
export function wrapLinesByDirection(
  nodes: ChildNode[],
  parentDirection: string,
  isBreak: (node: ChildNode) => boolean,
) {
  let wrapper: HTMLElement | undefined;
  for (const line of splitIntoLines(nodes, isBreak)) {
    const direction = getLineDirection(line.map(({ textContent }) => textContent).join(''));
    const hasLetters = direction !== '';
    if (!hasLetters) continue;
    if (direction === parentDirection) {
      wrapper = undefined;
      continue;
    }
    if (!wrapper || wrapper.dir !== direction) wrapper = insertWrapper(line[0], direction);
    moveFollowingNodes(wrapper, line.at(-1)!);
  }
}

function splitIntoLines(nodes: ChildNode[], isBreak: (node: ChildNode) => boolean): ChildNode[][] {
  const lines: ChildNode[][] = [[]];
  for (const node of nodes) {
    if (isBreak(node)) lines.push([]);
    else lines.at(-1)!.push(node);
  }
  return lines;
}

function insertWrapper(firstNode: ChildNode, direction: string): HTMLElement {
  const wrapper = document.createElement('span');
  wrapper.dir = direction;
  wrapper.className = 'is-turned';
  firstNode.before(wrapper);
  return wrapper;
}

/** Moves all nodes between the wrapper and `lastNode`, and `lastNode` itself, into the wrapper. */
function moveFollowingNodes(wrapper: HTMLElement, lastNode: ChildNode) {
  while (wrapper.lastChild !== lastNode) wrapper.append(wrapper.nextSibling!);
}
