import { DOCUMENT, inject, Injectable } from '@angular/core';

/** What a translator has made of the texts of one element. */
interface Translation {
  /** The app's own texts, with their words. */
  readonly words: Map<Text, string>;
  readonly fonts: Set<ChildNode>;
  /** Sees what the app writes into one of the texts. */
  readonly written: MutationObserver;
}

const isFont = (node?: Node) => node?.nodeName === 'FONT';
const isText = (node: Node): node is Text => node.nodeType === Node.TEXT_NODE;

/**
 * A browser that translates the page takes texts out of it and puts a <font> in the place of each; nobody sees what the
 * app writes into such a text later. So the texts go back, without their words. When the app writes into one, moves it or
 * takes it away, the translation goes, and what is there now is translated anew.
 */
@Injectable({ providedIn: 'root' })
export class TranslatedTexts {
  private readonly document = inject(DOCUMENT);
  private readonly translations = new WeakMap<Node, Translation>();

  start() {
    let isTranslated = false;
    const changes = new MutationObserver((records) => {
      const translated = new Set(records.filter(({ addedNodes }) => isFont(addedNodes[0])).map(({ target }) => target));
      isTranslated ||= translated.size > 0;
      if (!isTranslated) return;
      for (const parent of translated)
        this.keep(
          parent,
          records.filter(({ target }) => target === parent),
        );
      for (const { target, removedNodes } of records)
        if (removedNodes.length && !translated.has(target) && this.holds(target, removedNodes)) this.end(target);
    });
    changes.observe(this.document.body, { childList: true, subtree: true });
  }

  /** Puts back what the translator has taken out of an element, the last text first. */
  private keep(parent: Node, records: MutationRecord[]) {
    const { words, fonts, written } = this.translations.get(parent) ?? this.begin(parent);
    for (const { addedNodes, removedNodes, nextSibling } of records.reverse()) {
      for (const node of addedNodes) if (isFont(node)) fonts.add(node as ChildNode);
      for (const text of removedNodes) {
        if (!isText(text) || text.isConnected) continue;
        const next = [addedNodes[0], nextSibling].find((node) => node?.parentNode === parent);
        parent.insertBefore(text, next ?? null);
        if (words.has(text)) continue;
        words.set(text, text.data);
        text.data = '';
        written.observe(text, { characterData: true });
      }
    }
  }

  private begin(parent: Node): Translation {
    const written = new MutationObserver((records) => this.end(parent, new Set(records.map(({ target }) => target))));
    const translation = { words: new Map<Text, string>(), fonts: new Set<ChildNode>(), written };
    this.translations.set(parent, translation);
    return translation;
  }

  private holds(parent: Node, removed: NodeList): boolean {
    const { words, fonts } = this.translations.get(parent) ?? {};
    return [...removed].some((node) => words?.has(node as Text) || fonts?.has(node as ChildNode));
  }

  /** Brings the words back, but for the texts into which the app has written others. */
  private end(parent: Node, written = new Set<Node>()) {
    const translation = this.translations.get(parent);
    this.translations.delete(parent);
    translation?.written.disconnect();
    translation?.fonts.forEach((font) => font.remove());
    translation?.words.forEach((words, text) => {
      if (!written.has(text)) text.data = words;
      // a translator looks at what is new in its place
      if (text.parentNode === parent) parent.insertBefore(text, text.nextSibling);
    });
  }
}
