import { addressOf } from '../addresses';

/** A "<" that begins no tag, as in "<info@example.org>". */
const LESS_THAN = /<(?!\/?[a-z][a-z\d]*(?::[a-z]\w*)?[\s/>]|[!?])/gi;
const HAS_LINES = /<(?:blockquote|br|div|dl|h\d|li|ol|p|pre|table|td|ul)\b/i;

/** An editor writes "black" where nobody has chosen a colour. */
const IS_GREY = /^#?(?:([\da-f])\1*|([\da-f]{2})\2\2|black|white|silver|\w*gr[ae]y|)$/i;

/** What an element may bring along; anything else would change its look, its place or its voice. */
const KEPT = /^(?:align|alt|colspan|controls|dir|height|href|lang|open|rowspan|scope|src|start|title|value|width)$/;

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

/** A browser's translator knows its own words by their fonts, and a dialog would lie above the page. */
const RENAMED: Record<string, string> = { font: 'span', dialog: 'div' };

function fit(typed: HTMLElement) {
  const { color, size, localName } = typed as HTMLFontElement;
  const element = typed.ownerDocument.createElement(RENAMED[localName] ?? localName);
  for (const { name, value } of typed.attributes) if (KEPT.test(name)) element.setAttribute(name, value);
  element.append(...typed.childNodes);
  typed.replaceWith(element);

  for (const name of ['href', 'src']) lead(element, name);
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
