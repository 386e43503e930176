/** Those of "8 AM" belong to the number. */
const LETTER = /\p{L}(?<!\p{Nd}\s?(?:[ap]|[ap]\.?m))/iu;
/** A list of file types in a caption is set apart already. */
const APART = /\u2066[^\u2069]*\u2069/g;
const ARABIC = /(?:(?!\p{Nd})\p{Script=Arabic}\p{M}*)+/gu;
/** An address is one, "@velmo" and a code are none, and what follows a number belongs to it: "15 March", "4 MB". */
const OTHERS =
  /(?<!\p{Script=Latin}|[@#]\S*|\p{Nd}[^\p{L}\p{Nd}]?)\p{Script=Latin}(?!\S*\p{Nd})[^\s\p{Script=Arabic}]*/gu;

const count = (text: string, words: RegExp) => text.match(words)?.length ?? 0;

/**
 * One that begins in Arabic may hold as many names as it likes. Any other reads as most of its words do, and as the page
 * where they are as many.
 */
function lineDirection(line: string) {
  const words = line.replace(APART, '');
  const [letter] = LETTER.exec(words) ?? [];
  if (!letter) return '';
  if (count(letter, ARABIC)) return 'rtl';
  const arabic = count(words, ARABIC);
  const others = arabic && count(words, OTHERS);
  if (arabic === others) return arabic ? document.dir : 'ltr';
  return arabic > others ? 'rtl' : 'ltr';
}

/**
 * How a text is read. One of numbers alone follows what is around it: "9:00 - 14:00" begins where the other lines begin.
 * So does one in which one line reads another way than the next.
 */
export function directionOf(text: string, around = document.dir) {
  const [direction, other] = new Set(text.split('\n').map(lineDirection).filter(Boolean));
  return direction && !other ? direction : around;
}

/** Lines that read another way than those around them get an element of their own, one for all that follow each other. */
export function turnLines(nodes: ChildNode[], way: string, isBreak: (node: ChildNode) => boolean) {
  let turned: HTMLElement | undefined;
  const lines: ChildNode[][] = [[]];
  for (const node of nodes) {
    if (isBreak(node)) lines.push([]);
    else lines.at(-1)!.push(node);
  }
  for (const line of lines) {
    const direction = lineDirection(line.map(({ textContent }) => textContent).join(''));
    if (!direction) continue;
    if (direction !== turned?.dir) turned = undefined;
    if (direction === way) continue;
    if (!turned) {
      turned = Object.assign(document.createElement('span'), { dir: direction, className: 'is-turned' });
      line[0].before(turned);
    }
    do turned.append(turned.nextSibling!);
    while (turned.lastChild !== line.at(-1));
  }
}
