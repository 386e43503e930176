/** Those of "8 AM" belong to the number. */
const LETTER = /\p{L}(?<!\p{Nd}\s?(?:[ap]|[ap]\.?m))/iu;
/** A list of file types in a caption is set apart already. */
const ISOLATED_TEXT = /\u2066[^\u2069]*\u2069/g;
const ARABIC_WORDS = /(?:(?!\p{Nd})\p{Script=Arabic}\p{M}*)+/gu;
/** An address is one, "@velmo" and a code are none, and what follows a number belongs to it: "15 March", "4 MB". */
const LATIN_WORDS =
  /(?<!\p{Script=Latin}|[@#]\S*|\p{Nd}[^\p{L}\p{Nd}]?)\p{Script=Latin}(?!\S*\p{Nd})[^\s\p{Script=Arabic}]*/gu;

const countMatches = (text: string, words: RegExp) => text.match(words)?.length ?? 0;

/**
 * One that begins in Arabic may hold as many names as it likes. Any other reads as most of its words do, and as the page
 * where they are as many.
 */
function getLineDirection(line: string) {
  const words = line.replace(ISOLATED_TEXT, '');
  const [letter] = LETTER.exec(words) ?? [];
  if (!letter) return '';
  if (countMatches(letter, ARABIC_WORDS)) return 'rtl';
  const arabic = countMatches(words, ARABIC_WORDS);
  const latin = arabic && countMatches(words, LATIN_WORDS);
  if (arabic === latin) return arabic ? document.dir : 'ltr';
  return arabic > latin ? 'rtl' : 'ltr';
}

/**
 * How a text is read. One of numbers alone follows what is around it: "9:00 - 14:00" begins where the other lines begin.
 * So does one in which one line reads another way than the next.
 */
export function getTextDirection(text: string, fallback = document.dir) {
  const [direction, other] = new Set(text.split('\n').map(getLineDirection).filter(Boolean));
  return direction && !other ? direction : fallback;
}

/** Lines that read another way than those around them get an element of their own, one for all that follow each other. */
export function wrapLinesByDirection(
  nodes: ChildNode[],
  parentDirection: string,
  isBreak: (node: ChildNode) => boolean,
) {
  let wrapper: HTMLElement | undefined;
  const lines: ChildNode[][] = [[]];
  for (const node of nodes) {
    if (isBreak(node)) lines.push([]);
    else lines.at(-1)!.push(node);
  }
  for (const line of lines) {
    const direction = getLineDirection(line.map(({ textContent }) => textContent).join(''));
    if (!direction) continue;
    if (direction !== wrapper?.dir) wrapper = undefined;
    if (direction === parentDirection) continue;
    if (!wrapper) {
      wrapper = Object.assign(document.createElement('span'), { dir: direction, className: 'is-turned' });
      line[0].before(wrapper);
    }
    do wrapper.append(wrapper.nextSibling!);
    while (wrapper.lastChild !== line.at(-1));
  }
}
