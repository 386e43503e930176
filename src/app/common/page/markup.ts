import { toEnglishDigits } from '../input-normalization';
import { getPhoneUrl } from '../phone-numbers';
import { toWebUrl } from '../web-urls';
import { getDirectionMark, toTextNodes } from './text-nodes';

const HAS_TAGS = /<\/?[a-z][^<>]*>/i;
/** Matches a start tag without attribute values, such as "<b>", or a text in angle brackets, such as "<trade licence>". */
const TAG_OR_TEXT = /<([a-z][^\s/>]*)(?![^<>]*\s[\w:-]+=)[^<>]*>/gi;
/** Matches an empty tag, such as "<o:p />" in texts from Microsoft Word, but not a URL, such as "<https://x.org/>". */
const EMPTY_TAG = /^<[\w:-]+\s*\/>$/;
const HAS_LINE_BREAKS = /<(?:br|div|h\d|li|ol|p|pre|table|ul)\b/i;
/** Elements that start a new line. */
const LINE_START = 'br, div, h1, h2, h3, h4, h5, h6, li, p, pre, td, th';
const WEB_URL = /((?:https?:\/\/|www\.)[^\s<>()،؛]*[^\s<>()،؛.,;:!?"'»])/i;
/** Attributes that stay in texts of the back office. Others, such as `class`, could change the layout of the page. */
const ALLOWED_ATTRIBUTES = /^(?:align|alt|colspan|controls|height|href|rowspan|src|start|title|width)$/;

/** Matches an ampersand, except in a character reference, such as "&nbsp;" or "&#39;". */
const AMPERSAND = /&(?!(?:[a-z][a-z\d]*|#\d+|#x[\da-f]+);)/gi;
/** Matches a single non-breaking space between words, but not beside a number, so that "7:30 AM" stays in one line. */
const SPACE_BETWEEN_WORDS = /(?<![\s\p{Nd}])\u00A0(?![\s\p{Nd}])/gu;

/** Converts plain text to HTML. Keeps character references, because editors of the back office use them. */
const escapeHtml = (text: string) => text.replace(AMPERSAND, '&amp;').replace(/</g, '&lt;');

/** Converts plain text or HTML from the back office to HTML. Plain text keeps its line breaks. */
export function toMarkup(typed?: string | null): string {
  const text = (typed ?? '').trim();
  const textWithTags = text.replace(TAG_OR_TEXT, escapeUnknownTag);
  const html = HAS_TAGS.test(textWithTags) ? textWithTags : escapeHtml(text);
  return HAS_LINE_BREAKS.test(html) ? html : html.replace(/\r\n?|\n/g, '<br>');
}

/**
 * Escapes words in angle brackets. Keeps the tags of HTML elements, and of others that are empty or have a closing tag,
 * such as `svg`.
 */
function escapeUnknownTag(tag: string, name: string, _position: number, text: string): string {
  const isTag = isHtmlElement(name) || EMPTY_TAG.test(tag) || text.includes(`</${name}`);
  return isTag ? tag : tag.replace('<', '&lt;');
}

/** Whether a tag name is that of an HTML element. The browser rejects names with special characters. */
const isHtmlElement = (name: string): boolean =>
  /^[a-z\d]+$/i.test(name) && !(document.createElement(name) instanceof HTMLUnknownElement);

/** Whether HTML has neither text nor images. */
export function isEmptyMarkup(markup: string): boolean {
  const { body } = new DOMParser().parseFromString(markup, 'text/html');
  return !body.textContent.trim() && !body.querySelector('img');
}

/** Adapts sanitized HTML of the back office to the app: removes its styles, and adds links to URLs and phone numbers. */
export function adaptContent(content: HTMLElement) {
  for (const element of content.querySelectorAll('*')) removeLayoutAttributes(element);
  for (const link of content.querySelectorAll('a[href]')) completeUrl(link, 'href');
  for (const image of content.querySelectorAll('img')) {
    completeUrl(image, 'src');
    // Without an alternative text, a screen reader would read the URL.
    image.alt ||= '';
  }
  // Makes tables focusable, so that the user can scroll them with the keyboard.
  for (const table of content.querySelectorAll('table')) table.tabIndex = 0;
  for (const text of getLines(content).flat()) {
    // An empty paragraph contains only a non-breaking space, and would lose its height without it.
    const isEmptyParagraph = !text.parentElement?.textContent.trim();
    // Pasted texts often have a non-breaking space after each word, and would break inside words.
    if (!isEmptyParagraph) text.data = text.data.replace(SPACE_BETWEEN_WORDS, ' ');
    // Texts that are links already stay links.
    text.replaceWith(...addLinks(text));
  }
}

function removeLayoutAttributes(element: Element) {
  for (const name of element.getAttributeNames()) {
    if (!ALLOWED_ATTRIBUTES.test(name)) element.removeAttribute(name);
  }
}

/**
 * Completes the URL of a link or image: "www.example.org" gets a protocol, and "form.pdf" becomes the URL of this file
 * on the department's website. Removes an invalid URL.
 */
function completeUrl(element: Element, attribute: 'href' | 'src') {
  const typedUrl = element.getAttribute(attribute) ?? '';
  const isEmbeddedImage = typedUrl.startsWith('data:image/');
  const isAppLink = typedUrl.startsWith('#/');
  if (isEmbeddedImage || isAppLink) return;
  const url = toWebUrl(typedUrl) ?? getWebsiteFileUrl(typedUrl);
  if (url) element.setAttribute(attribute, url);
  else element.removeAttribute(attribute);
}

function getWebsiteFileUrl(fileName: string): string | undefined {
  const hasProtocol = fileName.includes(':');
  return hasProtocol ? undefined : toWebUrl(`/${fileName}`);
}

/** Returns the text nodes of each line. */
function getLines(content: Node): Text[][] {
  const lines: Text[][] = [[]];
  const iterator = document.createNodeIterator(content, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT);
  for (let node = iterator.nextNode(); node; node = iterator.nextNode()) {
    if (node instanceof Text) lines.at(-1)!.push(node);
    else if ((node as Element).matches(LINE_START)) lines.push([]);
  }
  return lines;
}

/** Corrects the direction of lines for which browsers would choose the wrong one in the Arabic app. */
export function markLineDirections(content: HTMLElement) {
  for (const line of getLines(content)) {
    const text = line.map(({ data }) => data).join('');
    const firstWord = line.find(({ data }) => data.trim());
    if (firstWord) firstWord.data = firstWord.data.replace(/\S/, `${getDirectionMark(text)}$&`);
  }
}

/** Splits a text at its URLs and phone numbers, and converts these to links. */
function addLinks(text: Text): (string | HTMLElement)[] {
  const isAlreadyLink = !!text.parentElement?.closest('a');
  if (isAlreadyLink) return toTextNodes(text.data);
  // `WEB_URL` has a capturing group, so split() also returns the URLs: as every second part.
  return text.data.split(WEB_URL).flatMap((part, index) => {
    const isWebUrl = index % 2 === 1;
    return isWebUrl ? createLink(part, toWebUrl(part)) : toTextNodes(part, createPhoneLink);
  });
}

/** Creates a link with English digits, because browsers reverse the groups of Arabic ones. */
const createPhoneLink = (phoneNumber: string) => createLink(toEnglishDigits(phoneNumber), getPhoneUrl(phoneNumber));

function createLink(text: string, url = text): HTMLAnchorElement {
  const link = document.createElement('a');
  link.href = url;
  link.dir = 'ltr';
  link.textContent = text;
  return link;
}
