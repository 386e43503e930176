import { DOCUMENT, inject, Injectable } from '@angular/core';

/** Names come as their owners write them. One that is not in the language of the app is read by a voice of its own. */
@Injectable({ providedIn: 'root' })
export class TypedTexts {
  private readonly document = inject(DOCUMENT);

  start() {
    const changes = new MutationObserver((records) => {
      for (const { type, addedNodes, target } of records)
        for (const node of type === 'childList' ? addedNodes : [target]) this.mark(node);
    });
    changes.observe(this.document.body, { characterData: true, childList: true, subtree: true });
  }

  private mark(node: Node) {
    const texts = this.document.createNodeIterator(node, NodeFilter.SHOW_TEXT);
    for (let text = texts.nextNode(); text; text = texts.nextNode()) {
      const language = languageOf(text.nodeValue!);
      const element = text.parentElement;
      if (language && element && element.closest<HTMLElement>('[lang]')?.lang !== language) element.lang = language;
    }
  }
}

/** Nothing for a number, also one like "V-100672", and for a text in two languages. */
function languageOf(text: string) {
  const [isArabic, isEnglish] = [/[\u0621-\u064a]/, /[a-z]{3}/i].map((letter) => letter.test(text));
  return isArabic === isEnglish ? undefined : isArabic ? 'ar' : 'en';
}
