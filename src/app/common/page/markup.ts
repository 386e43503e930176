import { toWebUrl } from '../web-urls';
import { getTextDirection, wrapLinesByDirection } from '../text-direction';
import { getPhoneUrl, splitAtFullPhoneNumbers } from '../numbers';

/** Matches a "<" that does not start a tag, as in "<info@example.org>". */
const LESS_THAN = /<(?!\/?[a-z][a-z\d]*(?::[a-z]\w*)?[\s/>]|[!?])/gi;
/** Matches a tag without attribute values, which may be plain text in angle brackets, as in "The <IBAN> is missing". */
const WORDS_IN_BRACKETS = /<([a-z]\w*)(?:\s[^<>=/]*)?>/gi;
/**
 * Matches an ampersand that does not start an HTML entity. In a URL, the browser would display "&region=1" as "®ion=1".
 */
const UNESCAPED_AMPERSAND = /&(?!#?\w+;)/g;
const BLOCK_ELEMENTS = 'blockquote|div|dl|h\\d|li|ol|p|pre|table|td|ul';
const HAS_LINE_BREAKS = new RegExp(`<(?:br|${BLOCK_ELEMENTS})\\b`, 'i');
const IS_BLOCK_ELEMENT = new RegExp(`^(?:${BLOCK_ELEMENTS})$`, 'i');

/** Matches grey, black and white. The app ignores these text colours, because text editors add them automatically. */
const IS_GREY = /^#?(?:([\da-f])\1*|([\da-f]{2})\2\2|black|white|silver|\w*gr[ae]y|)$/i;

/** Matches the names of HTML elements that may have their own text direction. */
const HAS_TEXT_DIRECTION = /^(?:blockquote|div|h\d|li|ol|p|t[dh]|ul)$/;
const WEB_URL = /((?:https?:\/\/|www\.)[^\s<>()،؛]*[^\s<>()،؛.,;:!?"'»])/i;

/**
 * HTML attributes that stay in texts of the back office. All other attributes are removed, because they could change
 * the layout.
 */
const ALLOWED_ATTRIBUTES =
  /^(?:align|alt|colspan|controls|dir|height|href|lang|open|rowspan|scope|src|start|title|value|width)$/;

/** Parses HTML in a separate document, where no script runs and no image is loaded. */
const parseHtml = (markup: string) => new DOMParser().parseFromString(markup, 'text/html').body;

/** Converts plain text or HTML from the back office to valid HTML. Plain text keeps its line breaks. */
export function toMarkup(typed?: string | null): string {
  const markup = (typed ?? '')
    .trim()
    .replace(UNESCAPED_AMPERSAND, '&amp;')
    .replace(LESS_THAN, '&lt;')
    .replace(WORDS_IN_BRACKETS, escapeUnknownTag);
  const isPlainText = !HAS_LINE_BREAKS.test(markup);
  const html = isPlainText ? markup.replace(/\r\n?|\n/g, '<br>') : markup;
  return parseHtml(html).innerHTML;
}

/** Escapes a word in angle brackets that is no HTML tag, such as "<IBAN>". */
function escapeUnknownTag(tag: string, name: string, _offset: number, markup: string): string {
  const isUnknownElement = document.createElement(name) instanceof HTMLUnknownElement;
  const hasClosingTag = markup.includes(`</${name}`);
  return isUnknownElement && !hasClosingTag ? tag.replace('<', '&lt;') : tag;
}

/** Whether HTML has neither text nor images. */
export const isEmptyMarkup = (markup: string) => !parseHtml(markup).textContent.trim() && !markup.includes('<img');

/** Converts sanitized HTML from the back office to elements with the styles, links and text direction of the app. */
export function toPageContent(markup: string): HTMLElement {
  const body = parseHtml(markup);
  body.dir = getTextDirection(getMultilineText(body), '');
  addLinks(body);
  for (const element of body.querySelectorAll<HTMLElement>('*')) adaptElement(element);
  for (const element of [body, ...body.querySelectorAll('*')]) {
    const hasLines = HAS_TEXT_DIRECTION.test(element.localName) || [...element.children].some(isLineBreak);
    if (hasLines) wrapElementLines(element);
  }
  return body;
}

const isLineBreak = ({ nodeName }: Node) => nodeName === 'BR';

/** Returns the text of an element with a line break for each `<br>`. */
const getMultilineText = (element: Node): string => [...element.childNodes].map(getNodeText).join('');

function getNodeText(node: Node) {
  if (isLineBreak(node)) return '\n';
  if (node instanceof Text) return node.data.replaceAll('\n', ' ');
  const text = getMultilineText(node);
  return IS_BLOCK_ELEMENT.test(node.nodeName) ? ` ${text.replaceAll('\n', ' ')} ` : text;
}

/** Sets the text direction of each line in an element, except lines in nested blocks. */
function wrapElementLines(element: Element) {
  const parentDirection = element.closest<HTMLElement>('[dir]')?.dir ?? '';
  let inlineNodes: ChildNode[] = [];
  for (const node of [...element.childNodes]) {
    if (IS_BLOCK_ELEMENT.test(node.nodeName)) {
      wrapLinesByDirection(inlineNodes, parentDirection, isLineBreak);
      inlineNodes = [];
    } else {
      inlineNodes.push(node);
    }
  }
  wrapLinesByDirection(inlineNodes, parentDirection, isLineBreak);
}

/** Turns web addresses and phone numbers in plain text into links. */
function addLinks(body: HTMLElement) {
  const iterator = body.ownerDocument.createNodeIterator(body, NodeFilter.SHOW_TEXT);
  while (iterator.nextNode()) {
    const text = iterator.referenceNode as Text;
    const isInLink = !!text.parentElement?.closest('a');
    if (isInLink) continue;
    const parts = splitIntoLinks(text.data);
    if (parts.length > 1) text.replaceWith(...parts);
  }
}

/** Splits a text at its web addresses and phone numbers, and converts these to links. */
function splitIntoLinks(text: string): (string | HTMLAnchorElement)[] {
  return text.split(WEB_URL).flatMap((part, index) => {
    const isWebUrl = index % 2 === 1;
    return isWebUrl ? createLink(part) : splitAtFullPhoneNumbers(part).map(createPhoneLink);
  });
}

/** Creates a link for a phone number. In a split text, every second part is a phone number. */
const createPhoneLink = (part: string, index: number) => (index % 2 ? createLink(part, getPhoneUrl(part)) : part);

function createLink(text: string, url = text) {
  const link = document.createElement('a');
  link.setAttribute('href', url);
  link.dir = 'ltr';
  link.textContent = text;
  return link;
}

/**
 * Maps HTML elements that are not allowed in texts of the back office to their replacements. Browsers use `font` for
 * translated text, and a `dialog` would cover the page.
 */
const REPLACED_ELEMENTS: Record<string, string> = { font: 'span', dialog: 'div' };

/** Replaces an HTML element of the back office by a copy with only the allowed attributes and the styles of the app. */
function adaptElement(original: HTMLElement) {
  updateUrlAttribute(original, 'href');
  updateUrlAttribute(original, 'src');
  const element = createAllowedElement(original);
  original.replaceWith(element);

  const { localName } = original;
  if (HAS_TEXT_DIRECTION.test(localName)) setBlockDirection(element);
  if (localName === 'font') applyFont(element, original as HTMLFontElement);
  // Makes the table focusable, so that the user can scroll it with the keyboard.
  if (localName === 'table') element.tabIndex = 0;
  if (element instanceof HTMLImageElement) adaptImage(element);
}

/** Creates an element with the allowed attributes and the child nodes of the original one. */
function createAllowedElement(original: HTMLElement): HTMLElement {
  const element = original.ownerDocument.createElement(getAllowedName(original));
  for (const { name, value } of original.attributes) {
    if (ALLOWED_ATTRIBUTES.test(name)) element.setAttribute(name, value);
  }
  element.append(...original.childNodes);
  return element;
}

function getAllowedName(element: HTMLElement): string {
  const { localName } = element;
  // Word processors mark footnotes with links that have no URL.
  const isLinkWithoutUrl = localName === 'a' && !element.hasAttribute('href');
  return isLinkWithoutUrl ? 'span' : (REPLACED_ELEMENTS[localName] ?? localName);
}

/** Sets the text direction of a paragraph or list that is in another language than its parent. */
function setBlockDirection(element: HTMLElement) {
  if (element.dir || element.closest('li')) return;
  const direction = getTextDirection(getMultilineText(element), '');
  const parentDirection = element.parentElement?.closest<HTMLElement>('[dir]')?.dir;
  if (!direction || direction === parentDirection) return;
  element.dir = direction;
  element.className = 'is-turned';
}

/** Copies the colour and size of a `font` element to the styles of another element. */
function applyFont(element: HTMLElement, { color, size }: HTMLFontElement) {
  if (!IS_GREY.test(color)) element.style.setProperty('--typed-color', color);
  // Ignores the size of nested `font` elements, because each of them would enlarge the text again.
  const isInLargeText = !!element.closest('[style*="size"]');
  if (Number(size) > 3 && !isInLargeText) element.style.fontSize = 'larger';
}

function adaptImage(image: HTMLImageElement) {
  // Without an alt text, a screen reader would read the URL.
  image.alt ||= '';
  // Uses a maximum height, so that the image keeps its aspect ratio on a narrow screen.
  if (!image.hasAttribute('width')) image.style.maxHeight = `${image.getAttribute('height')}px`;
}

/**
 * Completes the URL of a link or image. Removes an invalid URL, because the browser would resolve it as a path of this
 * app.
 */
function updateUrlAttribute(element: Element, name: 'href' | 'src') {
  const originalUrl = element.getAttribute(name);
  if (originalUrl === null) return;
  const isEmbeddedImage = name === 'src' && originalUrl.startsWith('data:image/');
  const isAppLink = name === 'href' && originalUrl.startsWith('#/');
  if (isEmbeddedImage || isAppLink) return;

  // A relative path such as "forms/form.pdf" refers to the department's website.
  const isRelativePath = !originalUrl.includes(':');
  const url = toWebUrl(originalUrl) ?? (isRelativePath ? toWebUrl(`/${originalUrl}`) : undefined);
  if (url) element.setAttribute(name, url);
  else element.removeAttribute(name);
}
