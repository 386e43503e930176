import { DOCUMENT, inject, Injectable } from '@angular/core';
import { getTextDirection, wrapLinesByDirection } from './text-direction';
import { getAppLanguage } from './language.service';
import { splitAtNumbers } from './numbers';
import { isTranslated } from './browser-translation';

/** Matches Arabic letters and digits. */
const ARABIC = /[\u0621-\u0669]/;
/**
 * Maximum number of parts into which the app splits a text. Longer texts stay unchanged, because their layout would
 * take a browser half a minute.
 */
const MAX_PARTS = 2000;
/** Quick check whether an Arabic text may contain a number that a browser would display in the wrong order. */
const HAS_NUMBER_TO_ISOLATE = /[-+%\u2010-\u2013@#]|\*\*|\p{Nd}[^\p{L}\p{Nd}]?[a-z]|\p{Nd}(?:\)?\s\(?|[()])\p{Nd}/iu;

/** Maximum length of a number without line breaks. Longer numbers may wrap, because they may not fit into one line. */
const MAX_UNBROKEN_LENGTH = 17;

/** Language and direction of a text, which decide how the app displays it. */
interface TextLayout {
  direction: string;
  /** Whether the text consists of complete lines, not only of a part of a line. */
  isWholeLine: boolean;
  /** Whether the text has another direction than its parent element. */
  hasOtherDirection: boolean;
  /** Whether the text contains numbers that must be displayed from left to right. */
  hasNumbers: boolean;
}

/** Whether a text node has new content, or was only added, moved or removed. */
type TextChange = 'content' | 'position';

/**
 * Sets the `lang` attribute and the text direction of every visible text, because the back office sends texts in Arabic
 * and in English.
 */
@Injectable({ providedIn: 'root' })
export class BidirectionalText {
  private readonly document = inject(DOCUMENT);

  /**
   * Maps each replaced text node to its original text and to the element that displays the text now. The text node
   * stays in the page without content, because Angular may update it later.
   */
  private readonly replacements = new WeakMap<Text, { originalText: string; element: Element }>();

  observeTextChanges() {
    const { body, documentElement } = this.document;
    const textObserver = new MutationObserver((records) => {
      for (const [text, change] of this.getChangedTextNodes(records)) this.updateLanguageAndDirection(text, change);
      getAddedToasts(records).forEach(moveToastTextToSlots);
      // Discards the mutation records of changes that this observer has made itself.
      textObserver.takeRecords();
    });
    textObserver.observe(body, { characterData: true, childList: true, subtree: true });

    const pageDirectionObserver = new MutationObserver(() => {
      this.updateAllTextNodes();
      textObserver.takeRecords();
    });
    pageDirectionObserver.observe(documentElement, { attributeFilter: ['dir'] });
  }

  /** Returns all text nodes that have new content, or that were added, moved or removed. */
  private getChangedTextNodes(records: MutationRecord[]): Map<Text, TextChange> {
    const changes = new Map<Text, TextChange>();
    for (const { type, addedNodes, removedNodes, target } of records) {
      if (type === 'characterData') {
        if (target instanceof Text) changes.set(target, 'content');
        continue;
      }
      // Includes removed text nodes, because Angular may change them and insert them again.
      const movedTexts = [...addedNodes, ...removedNodes].flatMap((node) => this.getTextNodes(node));
      for (const text of movedTexts) {
        const hasNewContent = changes.get(text) === 'content';
        if (!hasNewContent) changes.set(text, 'position');
      }
    }
    return changes;
  }

  private getTextNodes(node: Node) {
    const iterator = this.document.createNodeIterator(node, NodeFilter.SHOW_TEXT);
    const texts: Text[] = [];
    while (iterator.nextNode()) texts.push(iterator.referenceNode as Text);
    return texts;
  }

  private updateAllTextNodes() {
    for (const text of this.getTextNodes(this.document.body)) {
      const replacement = this.replacements.get(text);
      if (replacement) text.data = replacement.originalText;
      this.updateLanguageAndDirection(text, 'content');
    }
  }

  /** Updates the language and the direction of a text after a change, and removes its previous replacement. */
  private updateLanguageAndDirection(textNode: Text, change: TextChange) {
    const replacement = this.replacements.get(textNode);
    if (replacement) {
      const isInPlace = textNode.isConnected && replacement.element.previousSibling === textNode;
      if (change === 'position' && isInPlace) return;
      replacement.element.remove();
      this.replacements.delete(textNode);
      // Restores the original text, because a replaced text node is empty.
      if (change === 'position') textNode.data = replacement.originalText;
    }
    const parent = textNode.parentElement;
    if (!parent || !textNode.isConnected) return;
    this.setLangAttribute(textNode, parent);
    this.updateTextDirection(textNode, parent);
  }

  private setLangAttribute(textNode: Text, parent: HTMLElement) {
    const language = getLanguage(textNode.data);
    const parentLanguage = parent.closest<HTMLElement>('body [lang]')?.lang ?? getAppLanguage();
    if (language && language !== parentLanguage) parent.lang = language;
  }

  /** Displays a text in its own direction, and the numbers in the text from left to right. */
  private updateTextDirection(textNode: Text, parent: HTMLElement) {
    const parentDirection = this.getTextDirectionOfParent(parent);
    const isLeftToRight = parentDirection !== 'rtl' && !ARABIC.test(textNode.data);
    if (isLeftToRight) return;
    const layout = getLayout(textNode.data, parent, parentDirection);
    const needsReplacement = layout.hasOtherDirection || layout.hasNumbers || textNode.data.includes('\n');
    if (!needsReplacement || !canReplaceText(textNode, parent)) return;
    const element = this.createReplacementElement(textNode.data, layout);
    if (element) this.replaceTextNode(textNode, element);
  }

  /**
   * Creates an element that displays a text in the right direction. Returns `undefined` if the text needs no such
   * element or has too many parts.
   */
  private createReplacementElement(text: string, layout: TextLayout): Element | undefined {
    const nodes = this.createTextAndNumberNodes(layout.hasNumbers ? splitAtNumbers(text) : [text]);
    if (nodes.length > MAX_PARTS) return undefined;
    // Wraps all parts in one element, because a flex container would display each part as a separate column.
    const element = this.document.createElement('app-typed');
    element.append(...nodes);
    if (layout.isWholeLine) wrapLinesByDirection([...element.childNodes], layout.direction, isLineBreak);
    if (layout.hasOtherDirection) element.dir = layout.direction;
    const needsElement = layout.hasOtherDirection || element.firstElementChild !== null;
    return needsElement ? element : undefined;
  }

  private getTextDirectionOfParent(parent: HTMLElement): string {
    const element = parent.closest<HTMLElement>('bdi, [dir=rtl], [dir=ltr]');
    return element ? element.dir : this.document.dir;
  }

  /** Creates a text node for each text part, and an element for each number. Every second part is a number. */
  private createTextAndNumberNodes(textParts: string[]): Node[] {
    return textParts.flatMap<Node>((part, index) => {
      const isNumber = index % 2 === 1;
      if (isNumber) return [this.createNumberElement(part)];
      return part.split(/(\n)/).map((words) => this.document.createTextNode(words));
    });
  }

  private createNumberElement(numberText: string) {
    // Uses no `bdi` element, because browsers would reverse the digit groups of an Arabic number in it.
    const element = this.document.createElement('bdo');
    element.dir = 'ltr';
    element.textContent = numberText;
    if (numberText.length <= MAX_UNBROKEN_LENGTH) element.className = 'is-whole';
    return element;
  }

  private replaceTextNode(textNode: Text, replacement: Element) {
    this.replacements.set(textNode, { originalText: textNode.data, element: replacement });
    textNode.data = '';
    textNode.after(replacement);
  }
}

function getLayout(words: string, parent: HTMLElement, parentDirection: string): TextLayout {
  const direction = getTextDirection(words, parentDirection);
  // In an HTML text of the back office, a text node may be only a part of a line.
  const isWholeLine = !!parentDirection && !parent.closest('.velmo-outside');
  const isRightToLeft = direction === 'rtl' || ARABIC.test(words);
  return {
    direction,
    isWholeLine,
    hasOtherDirection: isWholeLine && direction !== parentDirection,
    hasNumbers: isRightToLeft && HAS_NUMBER_TO_ISOLATE.test(words),
  };
}

const isLineBreak = ({ textContent }: Node) => textContent === '\n';

function canReplaceText(text: Text, parent: HTMLElement): boolean {
  // Browsers put translated text into `font` elements.
  if (parent.closest('font, option, style, svg')) return false;
  // Ignores a text while the browser displays its translation. The text is updated when the translation is removed.
  return !isTranslated(text);
}

const getAddedToasts = (records: MutationRecord[]): ShadowRoot[] =>
  records
    .flatMap(({ addedNodes }) => [...addedNodes] as Element[])
    .filter(({ nodeName }) => nodeName === 'ION-TOAST')
    .flatMap(({ shadowRoot }) => shadowRoot ?? []);

/** Moves the texts of a toast out of its shadow DOM, so that the browser can translate them. */
function moveToastTextToSlots(toast: ShadowRoot) {
  const moveTexts = () => {
    for (const part of toast.querySelectorAll('.toast-header, .toast-message')) {
      const isMoved = !!part.querySelector('slot');
      if (!isMoved) moveToSlot(part, toast.host);
    }
  };
  new MutationObserver(moveTexts).observe(toast, { childList: true, subtree: true });
}

/** Replaces the text of a toast by a slot, and moves the text into an element outside the shadow DOM. */
function moveToSlot(part: Element, host: Element) {
  const slot = document.createElement('slot');
  slot.name = part.className;
  // If Ionic has rendered the toast before, the text is already outside the shadow DOM.
  const hasSlotContent = !!host.querySelector(`[slot=${slot.name}]`);
  if (!hasSlotContent) {
    const slotContent = document.createElement('span');
    slotContent.slot = slot.name;
    slotContent.append(...part.childNodes);
    host.append(slotContent);
  }
  part.replaceChildren(slot);
}

/**
 * Returns the language of a text, or `undefined` for numbers, codes such as "V-100672", and texts in both languages.
 */
function getLanguage(text: string) {
  const isArabic = ARABIC.test(text);
  const isEnglish = /[a-z]{3}/i.test(text);
  if (isArabic === isEnglish) return undefined;
  return isArabic ? 'ar' : 'en';
}
