import { DOCUMENT, inject, Injectable } from '@angular/core';
import { getTextDirection, wrapLinesByDirection } from './text-direction';
import { getAppLanguage } from './language.service';
import { splitAtNumbers } from './numbers';
import { isTranslated } from './browser-translation';

/** Letters and digits. */
const ARABIC = /[\u0621-\u0669]/;
/** A text with more parts is no text, and a browser would take half a minute to lay them out. */
const MAX_PARTS = 2000;
/** Only with these is there anything to set apart. */
const HAS_NUMBER_TO_ISOLATE = /[-+%\u2010-\u2013@#]|\*\*|\p{Nd}[^\p{L}\p{Nd}]?[a-z]|\p{Nd}(?:\)?\s\(?|[()])\p{Nd}/iu;

/** A longer number may not have room on one line. */
const MAX_UNBROKEN_LENGTH = 17;

/**
 * Texts come as people have typed them, and each that is on the screen is looked at here, wherever it comes from. One
 * that is not in the language of the app is read by a voice of its own, and in its own direction. In Arabic, numbers read
 * from left to right.
 */
@Injectable({ providedIn: 'root' })
export class BidirectionalText {
  private readonly document = inject(DOCUMENT);

  /** The app writes into its texts again: one with numbers stays, without its words, before the element that shows them. */
  private readonly replacements = new WeakMap<Text, { words: string; element: Element }>();

  start() {
    const { body, documentElement } = this.document;
    const textObserver = new MutationObserver((records) => {
      const changed = new Map<Text, boolean>();
      for (const { type, addedNodes, removedNodes, target } of records) {
        const isWritten = type === 'characterData';
        // what leaves the page may be written anew elsewhere, and come back
        const nodes = isWritten ? [target] : [...addedNodes, ...removedNodes];
        for (const text of nodes.flatMap((node) => this.getTextNodes(node)))
          changed.set(text, isWritten || !!changed.get(text));
        for (const { nodeName, shadowRoot } of addedNodes as NodeListOf<Element>)
          if (nodeName === 'ION-TOAST' && shadowRoot) moveToastTextToSlots(shadowRoot);
      }
      for (const [text, isWritten] of changed) this.updateText(text, isWritten);
      // none of this was the app
      textObserver.takeRecords();
    });
    textObserver.observe(body, { characterData: true, childList: true, subtree: true });
    // in another language the same texts stand in a page of the other direction
    const directionObserver = new MutationObserver(() => {
      for (const text of this.getTextNodes(body)) {
        const replacement = this.replacements.get(text);
        if (replacement) text.data = replacement.words;
        this.updateText(text, true);
      }
      textObserver.takeRecords();
    });
    directionObserver.observe(documentElement, { attributeFilter: ['dir'] });
  }

  private getTextNodes(node: Node) {
    const walk = this.document.createNodeIterator(node, NodeFilter.SHOW_TEXT);
    const texts: Text[] = [];
    for (let text = walk.nextNode(); text; text = walk.nextNode()) texts.push(text as Text);
    return texts;
  }

  private updateText(text: Text, isWritten: boolean) {
    const replacement = this.replacements.get(text);
    if (replacement) {
      if (!isWritten && text.isConnected && replacement.element.previousSibling === text) return;
      replacement.element.remove();
      this.replacements.delete(text);
      if (!isWritten) text.data = replacement.words;
    }
    const parent = text.isConnected && text.parentElement;
    if (!parent) return;
    const language = getLanguage(text.data);
    const parentLanguage = parent.closest<HTMLElement>('body [lang]')?.lang ?? getAppLanguage();
    if (language && language !== parentLanguage) parent.lang = language;
    this.setDirection(text, parent);
  }

  private setDirection(text: Text, parent: HTMLElement) {
    const typed = text.data;
    const isArabic = ARABIC.test(typed);
    const outer = parent.closest<HTMLElement>('bdi, [dir=rtl], [dir=ltr]');
    const parentDirection = outer ? outer.dir : this.document.dir;
    if (!isArabic && parentDirection !== 'rtl') return;
    const direction = getTextDirection(typed, parentDirection);
    // in markup a text is no line
    const isLine = !!parentDirection && !parent.closest('.velmo-outside');
    const hasOtherDirection = isLine && direction !== parentDirection;
    const hasNumbers = (isArabic || direction === 'rtl') && HAS_NUMBER_TO_ISOLATE.test(typed);
    // a translator of the browser writes into fonts
    if (!(hasOtherDirection || hasNumbers || typed.includes('\n')) || parent.closest('font, option, style, svg'))
      return;
    // what the app has just written comes again when its old translation has gone
    if (isTranslated(text)) return;
    const parts = (hasNumbers ? splitAtNumbers(typed) : [typed]).flatMap<Node>((part, index) =>
      index % 2 ? [this.createNumber(part)] : part.split(/(\n)/).map((words) => this.document.createTextNode(words)),
    );
    if (parts.length > MAX_PARTS) return;
    // one element for all, since a row of a flexible box would make a column of each
    const element = this.document.createElement('app-typed');
    element.append(...parts);
    if (isLine) wrapLinesByDirection([...element.childNodes], direction, ({ textContent }) => textContent === '\n');
    if (hasOtherDirection) element.dir = direction;
    else if (!element.firstElementChild) return;
    this.replacements.set(text, { words: typed, element });
    text.data = '';
    text.after(element);
  }

  private createNumber(text: string) {
    // within "bdi" Arabic digits would still take their groups the other way
    const element = this.document.createElement('bdo');
    element.dir = 'ltr';
    element.textContent = text;
    if (text.length <= MAX_UNBROKEN_LENGTH) element.className = 'is-whole';
    return element;
  }
}

/** The kit draws its messages, and draws them anew, where neither this nor a translator of the browser reaches. */
function moveToastTextToSlots(message: ShadowRoot) {
  const moveText = () => {
    for (const part of message.querySelectorAll('.toast-header, .toast-message')) {
      if (part.querySelector('slot')) continue;
      const slot = document.createElement('slot');
      slot.name = part.className;
      if (!message.host.querySelector(`[slot=${slot.name}]`)) {
        const words = document.createElement('span');
        words.slot = slot.name;
        words.append(...part.childNodes);
        message.host.append(words);
      }
      part.replaceChildren(slot);
    }
  };
  new MutationObserver(moveText).observe(message, { childList: true, subtree: true });
}

/** Nothing for a number, also one like "V-100672", and for a text in two languages. */
function getLanguage(text: string) {
  const [isArabic, isEnglish] = [ARABIC, /[a-z]{3}/i].map((letter) => letter.test(text));
  return isArabic === isEnglish ? undefined : isArabic ? 'ar' : 'en';
}
