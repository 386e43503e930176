import { DOCUMENT, inject, Injectable } from '@angular/core';
import { directionOf, turnLines } from './direction';
import { ownLanguage } from './language.service';
import { splitAtNumbers } from './numbers';
import { isTranslated } from './translated-texts';

/** Letters and digits. */
const ARABIC = /[\u0621-\u0669]/;
/** A text with more parts is no text, and a browser would take half a minute to lay them out. */
const MOST = 2000;
/** Only with these is there anything to set apart. */
const SIGNS = /[-+%\u2010-\u2013@#]|\*\*|\p{Nd}[^\p{L}\p{Nd}]?[a-z]|\p{Nd}(?:\)?\s\(?|[()])\p{Nd}/iu;

/** A longer number may not have room on one line. */
const WHOLE = 17;

/**
 * Texts come as people have typed them, and each that is on the screen is looked at here, wherever it comes from. One
 * that is not in the language of the app is read by a voice of its own, and in its own direction. In Arabic, numbers read
 * from left to right.
 */
@Injectable({ providedIn: 'root' })
export class TypedTexts {
  private readonly document = inject(DOCUMENT);

  /** The app writes into its texts again: one with numbers stays, without its words, before the element that shows them. */
  private readonly shown = new WeakMap<Text, { words: string; element: Element }>();

  start() {
    const { body, documentElement } = this.document;
    const changes = new MutationObserver((records) => {
      const changed = new Map<Text, boolean>();
      for (const { type, addedNodes, removedNodes, target } of records) {
        const isWritten = type === 'characterData';
        // what leaves the page may be written anew elsewhere, and come back
        const nodes = isWritten ? [target] : [...addedNodes, ...removedNodes];
        for (const text of nodes.flatMap((node) => this.textsIn(node)))
          changed.set(text, isWritten || !!changed.get(text));
        for (const { nodeName, shadowRoot } of addedNodes as NodeListOf<Element>)
          if (nodeName === 'ION-TOAST' && shadowRoot) bringOut(shadowRoot);
      }
      for (const [text, isWritten] of changed) this.look(text, isWritten);
      // none of this was the app
      changes.takeRecords();
    });
    changes.observe(body, { characterData: true, childList: true, subtree: true });
    // in another language the same texts stand in a page of the other direction
    const turns = new MutationObserver(() => {
      for (const text of this.textsIn(body)) {
        const shown = this.shown.get(text);
        if (shown) text.data = shown.words;
        this.look(text, true);
      }
      changes.takeRecords();
    });
    turns.observe(documentElement, { attributeFilter: ['dir'] });
  }

  private textsIn(node: Node) {
    const walk = this.document.createNodeIterator(node, NodeFilter.SHOW_TEXT);
    const texts: Text[] = [];
    for (let text = walk.nextNode(); text; text = walk.nextNode()) texts.push(text as Text);
    return texts;
  }

  private look(text: Text, isWritten: boolean) {
    const shown = this.shown.get(text);
    if (shown) {
      if (!isWritten && text.isConnected && shown.element.previousSibling === text) return;
      shown.element.remove();
      this.shown.delete(text);
      if (!isWritten) text.data = shown.words;
    }
    const around = text.isConnected && text.parentElement;
    if (!around) return;
    const language = languageOf(text.data);
    const spoken = around.closest<HTMLElement>('body [lang]')?.lang ?? ownLanguage();
    if (language && language !== spoken) around.lang = language;
    this.order(text, around);
  }

  private order(text: Text, around: HTMLElement) {
    const typed = text.data;
    const isArabic = ARABIC.test(typed);
    const outer = around.closest<HTMLElement>('bdi, [dir=rtl], [dir=ltr]');
    const way = outer ? outer.dir : this.document.dir;
    if (!isArabic && way !== 'rtl') return;
    const own = directionOf(typed, way);
    // in markup a text is no line
    const isLine = !!way && !around.closest('.velmo-outside');
    const isTurned = isLine && own !== way;
    const hasNumbers = (isArabic || own === 'rtl') && SIGNS.test(typed);
    // a translator of the browser writes into fonts
    if (!(isTurned || hasNumbers || typed.includes('\n')) || around.closest('font, option, style, svg')) return;
    // what the app has just written comes again when its old translation has gone
    if (isTranslated(text)) return;
    const parts = (hasNumbers ? splitAtNumbers(typed) : [typed]).flatMap<Node>((part, index) =>
      index % 2 ? [this.number(part)] : part.split(/(\n)/).map((words) => this.document.createTextNode(words)),
    );
    if (parts.length > MOST) return;
    // one element for all, since a row of a flexible box would make a column of each
    const element = this.document.createElement('app-typed');
    element.append(...parts);
    if (isLine) turnLines([...element.childNodes], own, ({ textContent }) => textContent === '\n');
    if (isTurned) element.dir = own;
    else if (!element.firstElementChild) return;
    this.shown.set(text, { words: typed, element });
    text.data = '';
    text.after(element);
  }

  private number(text: string) {
    // within "bdi" Arabic digits would still take their groups the other way
    const element = this.document.createElement('bdo');
    element.dir = 'ltr';
    element.textContent = text;
    if (text.length <= WHOLE) element.className = 'is-whole';
    return element;
  }
}

/** The kit draws its messages, and draws them anew, where neither this nor a translator of the browser reaches. */
function bringOut(message: ShadowRoot) {
  const bring = () => {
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
  new MutationObserver(bring).observe(message, { childList: true, subtree: true });
}

/** Nothing for a number, also one like "V-100672", and for a text in two languages. */
function languageOf(text: string) {
  const [isArabic, isEnglish] = [ARABIC, /[a-z]{3}/i].map((letter) => letter.test(text));
  return isArabic === isEnglish ? undefined : isArabic ? 'ar' : 'en';
}
