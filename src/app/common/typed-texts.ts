import { DOCUMENT, inject, Injectable } from '@angular/core';
import { splitAtNumbers } from './numbers';

const ARABIC = /[\u0621-\u064a]/;
/** A text with more parts is no text, and a browser would take half a minute to lay them out. */
const MOST = 2000;
/** Only with these is there anything to set apart. */
const SIGNS = /[-+%–]|\p{Nd}[a-z]|\p{Nd}(?:\)?\s\(?|[()])\p{Nd}/iu;

/**
 * Texts come as people have typed them, and each that is on the screen is looked at here, wherever it comes from. One
 * that is not in the language of the app is read by a voice of its own. In Arabic, numbers read from left to right.
 */
@Injectable({ providedIn: 'root' })
export class TypedTexts {
  private readonly document = inject(DOCUMENT);

  /** The app writes into its texts again: one with numbers stays, without its words, before the element that shows them. */
  private readonly shown = new WeakMap<Text, { words: string; element: Element }>();

  start() {
    const changes = new MutationObserver((records) => {
      const changed = new Map<Text, boolean>();
      for (const { type, addedNodes, removedNodes, target } of records) {
        const isWritten = type === 'characterData';
        const moved = [...addedNodes, ...[...removedNodes].filter((node) => node instanceof Text)];
        for (const text of (isWritten ? [target] : moved).flatMap((node) => this.textsIn(node)))
          changed.set(text, isWritten || !!changed.get(text));
      }
      for (const [text, isWritten] of changed) this.look(text, isWritten);
      // none of this was the app
      changes.takeRecords();
    });
    changes.observe(this.document.body, { characterData: true, childList: true, subtree: true });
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
      if (!isWritten && shown.element.previousSibling === text) return;
      shown.element.remove();
      this.shown.delete(text);
      if (!isWritten) text.data = shown.words;
    }
    const around = text.parentElement;
    if (!around) return;
    const language = languageOf(text.data);
    if (language && around.closest<HTMLElement>('[lang]')?.lang !== language) around.lang = language;
    this.setNumbersApart(text, around, language);
  }

  private setNumbersApart(text: Text, around: HTMLElement, language?: string) {
    // a translator of the browser writes into fonts
    if (!SIGNS.test(text.data) || around.closest('font, option, style, svg')) return;
    if (!ARABIC.test(text.data) && around.closest<HTMLElement>('bdi, [dir]')?.dir !== 'rtl') return;
    const parts = splitAtNumbers(text.data);
    if (parts.length === 1 || parts.length > MOST) return;
    // one element for all, since a row of a flexible box would make a column of each
    const element = this.document.createElement('app-typed');
    // in a page of the other language the text would go on at its wrong end
    if (language) element.dir = language === 'ar' ? 'rtl' : 'ltr';
    element.append(...parts.map((part, index) => (index % 2 ? this.number(part) : part)));
    this.shown.set(text, { words: text.data, element });
    text.data = '';
    text.after(element);
  }

  private number(text: string) {
    const element = this.document.createElement('bdi');
    element.dir = 'ltr';
    element.textContent = text;
    return element;
  }
}

/** Nothing for a number, also one like "V-100672", and for a text in two languages. */
function languageOf(text: string) {
  const [isArabic, isEnglish] = [ARABIC, /[a-z]{3}/i].map((letter) => letter.test(text));
  return isArabic === isEnglish ? undefined : isArabic ? 'ar' : 'en';
}
