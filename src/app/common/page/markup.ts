import { toWebUrl } from '../web-urls';
import { getTextDirection, wrapLinesByDirection } from '../text-direction';
import { getPhoneUrl, splitAtFullPhoneNumbers } from '../numbers';

/** A "<" that begins no tag, as in "<info@example.org>". */
const LESS_THAN = /<(?!\/?[a-z][a-z\d]*(?::[a-z]\w*)?[\s/>]|[!?])/gi;
/** What may be no element but words in brackets, as in "The <IBAN> is missing". */
const WORDS_IN_BRACKETS = /<([a-z]\w*)(?:\s[^<>=/]*)?>/gi;
/** In an address: "&region=1" would read "®ion=1". */
const UNESCAPED_AMPERSAND = /&(?!#?\w+;)/g;
const BLOCK_ELEMENTS = 'blockquote|div|dl|h\\d|li|ol|p|pre|table|td|ul';
const HAS_LINE_BREAKS = new RegExp(`<(?:br|${BLOCK_ELEMENTS})\\b`, 'i');
const IS_BLOCK_ELEMENT = new RegExp(`^(?:${BLOCK_ELEMENTS})$`, 'i');

/** An editor writes "black" where nobody has chosen a colour. */
const IS_GREY = /^#?(?:([\da-f])\1*|([\da-f]{2})\2\2|black|white|silver|\w*gr[ae]y|)$/i;

/** What has a direction of its own. */
const HAS_TEXT_DIRECTION = /^(?:blockquote|div|h\d|li|ol|p|t[dh]|ul)$/;
const WEB_URL = /((?:https?:\/\/|www\.)[^\s<>()،؛]*[^\s<>()،؛.,;:!?"'»])/i;

/** What an element may bring along; anything else would change its look, its place or its voice. */
const ALLOWED_ATTRIBUTES =
  /^(?:align|alt|colspan|controls|dir|height|href|lang|open|rowspan|scope|src|start|title|value|width)$/;

/** In a document of its own nothing runs, and nothing is fetched. */
const parseHtml = (markup: string) => new DOMParser().parseFromString(markup, 'text/html').body;

/**
 * Markup from what somebody has typed. A text without any keeps its lines. What one text leaves open ends with it, or it
 * would swallow the next one.
 */
export function toMarkup(typed?: string | null): string {
  const markup = (typed ?? '')
    .trim()
    .replace(UNESCAPED_AMPERSAND, '&amp;')
    .replace(LESS_THAN, '&lt;')
    .replace(WORDS_IN_BRACKETS, escapeUnknownTag);
  return parseHtml(HAS_LINE_BREAKS.test(markup) ? markup : markup.replace(/\r\n?|\n/g, '<br>')).innerHTML;
}

const escapeUnknownTag = (tag: string, name: string, _: number, text: string) =>
  document.createElement(name) instanceof HTMLUnknownElement && !text.includes(`</${name}`)
    ? tag.replace('<', '&lt;')
    : tag;

/** Whether there is nothing to see in it. */
export const isEmptyMarkup = (markup: string) => !parseHtml(markup).textContent.trim() && !markup.includes('<img');

/** Markup that the platform has cleaned, made to fit into a page of the app. */
export function toPageContent(markup: string): HTMLElement {
  const body = parseHtml(markup);
  body.dir = getTextDirection(getMultilineText(body), '');
  addLinks(body);
  for (const element of body.querySelectorAll<HTMLElement>('*')) adaptElement(element);
  for (const element of [body, ...body.querySelectorAll('*')])
    if (HAS_TEXT_DIRECTION.test(element.localName) || [...element.children].some(isLineBreak))
      wrapElementLines(element);
  return body;
}

const isLineBreak = ({ nodeName }: Node) => nodeName === 'BR';

/** The lines of an element. What a block inside it holds is a part of one. */
const getMultilineText = (element: Node): string => [...element.childNodes].map(getNodeText).join('');

function getNodeText(node: Node) {
  if (isLineBreak(node)) return '\n';
  if (node instanceof Text) return node.data.replaceAll('\n', ' ');
  return IS_BLOCK_ELEMENT.test(node.nodeName)
    ? ` ${getMultilineText(node).replaceAll('\n', ' ')} `
    : getMultilineText(node);
}

/** The lines of an element, and what stands in a list: its marks stay in line. */
function wrapElementLines(element: Element) {
  const parentDirection = element.closest<HTMLElement>('[dir]')?.dir ?? '';
  let lines: ChildNode[] = [];
  for (const node of [...element.childNodes, undefined]) {
    if (node && !IS_BLOCK_ELEMENT.test(node.nodeName)) lines.push(node);
    else {
      wrapLinesByDirection(lines, parentDirection, isLineBreak);
      lines = [];
    }
  }
}

/** A web address or a telephone number that was only written leads there as well. */
function addLinks(body: HTMLElement) {
  const walk = body.ownerDocument.createNodeIterator(body, NodeFilter.SHOW_TEXT);
  for (let text = walk.nextNode() as Text | null; text; text = walk.nextNode() as Text | null) {
    if (text.parentElement?.closest('a')) continue;
    const parts = text.data
      .split(WEB_URL)
      .flatMap((part, index) => (index % 2 ? createLink(part) : splitAtFullPhoneNumbers(part).map(createPhoneLink)));
    if (parts.length > 1) text.replaceWith(...parts);
  }
}

const createPhoneLink = (part: string, index: number) => (index % 2 ? createLink(part, getPhoneUrl(part)) : part);

function createLink(text: string, url = text) {
  const link = document.createElement('a');
  link.setAttribute('href', url);
  link.dir = 'ltr';
  link.textContent = text;
  return link;
}

/** A browser's translator knows its own words by their fonts, and a dialog would lie above the page. */
const REPLACED_ELEMENTS: Record<string, string> = { font: 'span', dialog: 'div' };

function adaptElement(original: HTMLElement) {
  for (const name of ['href', 'src']) updateUrlAttribute(original, name);
  const { color, size, localName } = original as HTMLFontElement;
  // a word processor marks its footnotes with links that lead nowhere
  const isText = localName === 'a' && !original.hasAttribute('href');
  const element = original.ownerDocument.createElement(isText ? 'span' : (REPLACED_ELEMENTS[localName] ?? localName));
  for (const { name, value } of original.attributes)
    if (ALLOWED_ATTRIBUTES.test(name)) element.setAttribute(name, value);
  element.append(...original.childNodes);
  original.replaceWith(element);

  // a paragraph or a list in another language than those around it
  const isSeparateBlock = HAS_TEXT_DIRECTION.test(localName) && !element.dir && !element.closest('li');
  const direction = isSeparateBlock && getTextDirection(getMultilineText(element), '');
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
function updateUrlAttribute(element: Element, name: string) {
  const originalUrl = element.getAttribute(name);
  if (originalUrl === null || originalUrl.startsWith(name === 'src' ? 'data:image/' : '#/')) return;
  const url = toWebUrl(originalUrl) ?? (/^[^:]*$/.test(originalUrl) ? toWebUrl(`/${originalUrl}`) : undefined);
  if (url) element.setAttribute(name, url);
  else element.removeAttribute(name);
}
