import { addressOf } from '../addresses';

/** A "<" that begins no tag, as in "<info@example.org>". */
const LESS_THAN = /<(?!\/?[a-z][a-z\d]*(?::[a-z]\w*)?[\s/>]|[!?])/gi;
const HAS_LINES = /<(?:blockquote|br|div|dl|h\d|li|ol|p|pre|table|td|ul)\b/i;

/** An editor writes "black" where nobody has chosen a colour. */
const IS_GREY = /^#?(?:([\da-f])\1*|([\da-f]{2})\2\2|black|white|silver|\w*gr[ae]y|)$/i;

/** What an element may bring along; anything else would change its look, its place or its voice. */
const KEPT = new Set(
  ['align', 'alt', 'colspan', 'controls', 'datetime', 'dir', 'headers', 'height', 'href', 'lang', 'open'].concat([
    'reversed',
    'rowspan',
    'scope',
    'src',
    'start',
    'title',
    'value',
    'width',
  ]),
);

/** In a document of its own nothing runs, and nothing is fetched. */
const parse = (markup: string) => new DOMParser().parseFromString(markup, 'text/html').body;

/**
 * Markup from what somebody has typed. A text without any keeps its lines. What one text leaves open ends with it, or it
 * would swallow the next one.
 */
export function markupOf(typed?: string | null): string {
  const markup = (typed ?? '').trim().replace(LESS_THAN, '&lt;');
  return parse(HAS_LINES.test(markup) ? markup : markup.replace(/\r\n?|\n/g, '<br>')).innerHTML;
}

/** Whether there is nothing to see in it. */
export const isBlank = (markup: string) => !parse(markup).textContent.trim() && !markup.includes('<img');

/** The elements of markup that the platform has cleaned, made to fit into a page of the app. */
export function elementsOf(markup: string): ChildNode[] {
  const body = parse(markup);
  for (const element of body.querySelectorAll<HTMLElement>('*')) fit(element);
  return [...body.childNodes];
}

function fit(typed: HTMLElement) {
  const { color, size } = typed as HTMLFontElement;
  // a browser's translator knows its own words by their fonts, and a dialog would lie above the page
  const element = typed.matches('dialog, font') ? renamed(typed, typed.matches('font') ? 'span' : 'div') : typed;
  if (typed.matches('font')) {
    if (!IS_GREY.test(color)) element.style.setProperty('--typed-color', color);
    if (Number(size) > 3) element.style.fontSize = 'larger';
  }
  for (const { name } of [...element.attributes])
    if (name !== 'style' && !KEPT.has(name)) element.removeAttribute(name);
  for (const name of ['href', 'src']) lead(element, name);
  // the keyboard scrolls only what has the focus
  if (element.matches('table')) element.tabIndex = 0;
  // a picture keeps its shape where the screen is too narrow for it
  if (element.matches('img:not([width])')) {
    element.style.maxHeight = `${element.getAttribute('height')}px`;
    element.removeAttribute('height');
  }
}

function renamed(element: Element, name: string) {
  const other = element.ownerDocument.createElement(name);
  for (const { name, value } of element.attributes) other.setAttribute(name, value);
  other.append(...element.childNodes);
  element.replaceWith(other);
  return other;
}

/** Pages of the app and pictures in the text itself stay; what leads nowhere would lead into the app. */
function lead(element: Element, name: string) {
  const typed = element.getAttribute(name);
  if (typed === null || /^(?:#\/|data:image\/)/.test(typed)) return;
  const address = addressOf(typed) ?? (/^[^:]*$/.test(typed) ? addressOf(`/${typed}`) : undefined);
  if (address) element.setAttribute(name, address);
  else element.removeAttribute(name);
}
