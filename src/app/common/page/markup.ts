import { addressOf } from '../addresses';
import { directionOf, turnLines } from '../direction';
import { callOf, splitAtCalls } from '../numbers';

/** A "<" that begins no tag, as in "<info@example.org>". */
const LESS_THAN = /<(?!\/?[a-z][a-z\d]*(?::[a-z]\w*)?[\s/>]|[!?])/gi;
/** What may be no element but words in brackets, as in "The <IBAN> is missing". */
const WORDS = /<([a-z]\w*)(?:\s[^<>=/]*)?>/gi;
/** In an address: "&region=1" would read "®ion=1". */
const AND = /&(?!#?\w+;)/g;
const LINES = 'blockquote|div|dl|h\\d|li|ol|p|pre|table|td|ul';
const HAS_LINES = new RegExp(`<(?:br|${LINES})\\b`, 'i');
const HOLDS_LINES = new RegExp(`^(?:${LINES})$`, 'i');

/** An editor writes "black" where nobody has chosen a colour. */
const IS_GREY = /^#?(?:([\da-f])\1*|([\da-f]{2})\2\2|black|white|silver|\w*gr[ae]y|)$/i;

/** What has a direction of its own. */
const BLOCK = /^(?:blockquote|div|h\d|li|ol|p|t[dh]|ul)$/;
const ADDRESS = /((?:https?:\/\/|www\.)[^\s<>()،؛]*[^\s<>()،؛.,;:!?"'»])/i;

/** What an element may bring along; anything else would change its look, its place or its voice. */
const KEPT = /^(?:align|alt|colspan|controls|dir|height|href|lang|open|rowspan|scope|src|start|title|value|width)$/;

/** In a document of its own nothing runs, and nothing is fetched. */
const parse = (markup: string) => new DOMParser().parseFromString(markup, 'text/html').body;

/**
 * Markup from what somebody has typed. A text without any keeps its lines. What one text leaves open ends with it, or it
 * would swallow the next one.
 */
export function markupOf(typed?: string | null): string {
  const markup = (typed ?? '').trim().replace(AND, '&amp;').replace(LESS_THAN, '&lt;').replace(WORDS, asWords);
  return parse(HAS_LINES.test(markup) ? markup : markup.replace(/\r\n?|\n/g, '<br>')).innerHTML;
}

const asWords = (tag: string, name: string, _: number, text: string) =>
  document.createElement(name) instanceof HTMLUnknownElement && !text.includes(`</${name}`)
    ? tag.replace('<', '&lt;')
    : tag;

/** Whether there is nothing to see in it. */
export const isBlank = (markup: string) => !parse(markup).textContent.trim() && !markup.includes('<img');

/** Markup that the platform has cleaned, made to fit into a page of the app. */
export function fittedBody(markup: string): HTMLElement {
  const body = parse(markup);
  body.dir = directionOf(textOf(body), '');
  linkAddresses(body);
  for (const element of body.querySelectorAll<HTMLElement>('*')) fit(element);
  for (const element of [body, ...body.querySelectorAll('*')])
    if (BLOCK.test(element.localName) || [...element.children].some(isBreak)) turnWords(element);
  return body;
}

const isBreak = ({ nodeName }: Node) => nodeName === 'BR';

/** The lines of an element. What a block inside it holds is a part of one. */
const textOf = (element: Node): string => [...element.childNodes].map(partOf).join('');

function partOf(node: Node) {
  if (isBreak(node)) return '\n';
  if (node instanceof Text) return node.data.replaceAll('\n', ' ');
  return HOLDS_LINES.test(node.nodeName) ? ` ${textOf(node).replaceAll('\n', ' ')} ` : textOf(node);
}

/** The lines of an element, and what stands in a list: its marks stay in line. */
function turnWords(element: Element) {
  const way = element.closest<HTMLElement>('[dir]')?.dir ?? '';
  let lines: ChildNode[] = [];
  for (const node of [...element.childNodes, undefined]) {
    if (node && !HOLDS_LINES.test(node.nodeName)) lines.push(node);
    else {
      turnLines(lines, way, isBreak);
      lines = [];
    }
  }
}

/** A web address or a telephone number that was only written leads there as well. */
function linkAddresses(body: HTMLElement) {
  const walk = body.ownerDocument.createNodeIterator(body, NodeFilter.SHOW_TEXT);
  for (let text = walk.nextNode() as Text | null; text; text = walk.nextNode() as Text | null) {
    if (text.parentElement?.closest('a')) continue;
    const parts = text.data
      .split(ADDRESS)
      .flatMap((part, index) => (index % 2 ? linkTo(part) : splitAtCalls(part).map(linkCall)));
    if (parts.length > 1) text.replaceWith(...parts);
  }
}

const linkCall = (part: string, index: number) => (index % 2 ? linkTo(part, callOf(part)) : part);

function linkTo(text: string, address = text) {
  const link = document.createElement('a');
  link.setAttribute('href', address);
  link.dir = 'ltr';
  link.textContent = text;
  return link;
}

/** A browser's translator knows its own words by their fonts, and a dialog would lie above the page. */
const RENAMED: Record<string, string> = { font: 'span', dialog: 'div' };

function fit(typed: HTMLElement) {
  for (const name of ['href', 'src']) lead(typed, name);
  const { color, size, localName } = typed as HTMLFontElement;
  // a word processor marks its footnotes with links that lead nowhere
  const isText = localName === 'a' && !typed.hasAttribute('href');
  const element = typed.ownerDocument.createElement(isText ? 'span' : (RENAMED[localName] ?? localName));
  for (const { name, value } of typed.attributes) if (KEPT.test(name)) element.setAttribute(name, value);
  element.append(...typed.childNodes);
  typed.replaceWith(element);

  // a paragraph or a list in another language than those around it
  const isApart = BLOCK.test(localName) && !element.dir && !element.closest('li');
  const direction = isApart && directionOf(textOf(element), '');
  if (direction && direction !== element.parentElement?.closest<HTMLElement>('[dir]')?.dir)
    Object.assign(element, { dir: direction, className: 'is-turned' });
  if (localName === 'font' && !IS_GREY.test(color)) element.style.setProperty('--typed-color', color);
  // editors write the same size around itself, again and again
  if (localName === 'font' && Number(size) > 3 && !element.closest('[style*="size"]'))
    element.style.fontSize = 'larger';
  // the keyboard scrolls only what has the focus
  if (localName === 'table') element.tabIndex = 0;
  if (element instanceof HTMLImageElement) {
    // without a text of its own a voice would read the address
    element.alt ||= '';
    // a picture keeps its shape where the screen is too narrow for it
    if (!element.hasAttribute('width')) element.style.maxHeight = `${element.getAttribute('height')}px`;
  }
}

/** Pages of the app and pictures in the text itself stay; what leads nowhere would lead into the app. */
function lead(element: Element, name: string) {
  const typed = element.getAttribute(name);
  if (typed === null || typed.startsWith(name === 'src' ? 'data:image/' : '#/')) return;
  const address = addressOf(typed) ?? (/^[^:]*$/.test(typed) ? addressOf(`/${typed}`) : undefined);
  if (address) element.setAttribute(name, address);
  else element.removeAttribute(name);
}
