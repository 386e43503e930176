/** The app's own texts with their words, and the fonts that stand in their places. */
type Translation = Map<ChildNode, string | undefined>;

const isFont = (node?: Node) => node?.nodeName === 'FONT';

/**
 * A browser that translates the page takes texts out of it and puts a <font> in the place of each; nobody sees what the
 * app writes into such a text later. So the texts go back, without their words. When the app writes into one, moves it or
 * takes it away, the translation goes, and what is there now is translated anew.
 */
export function followTranslator(page: Node) {
  const translations = new WeakMap<Node, Translation>();

  /** Puts back what the translator has taken out of an element, the last text first. */
  function keep(parent: Node, records: MutationRecord[]) {
    const translation: Translation = translations.get(parent) ?? new Map();
    translations.set(parent, translation);
    for (const { addedNodes, removedNodes, nextSibling } of records.reverse()) {
      for (const node of addedNodes) if (isFont(node)) translation.set(node as ChildNode, undefined);
      for (const text of removedNodes) {
        if (!(text instanceof Text) || text.isConnected) continue;
        parent.insertBefore(text, [addedNodes[0], nextSibling].find((node) => node?.parentNode === parent) ?? null);
        if (translation.has(text)) continue;
        translation.set(text, text.data);
        text.data = '';
        const written = new MutationObserver(() => {
          written.disconnect();
          if (translations.get(parent) === translation) end(parent, translation.set(text, text.data));
        });
        written.observe(text, { characterData: true });
      }
    }
  }

  function end(parent: Node, translation: Translation) {
    translations.delete(parent);
    for (const [node, words] of translation) {
      if (words === undefined) node.remove();
      else node.nodeValue = words;
      // a translator looks at what is new in its place
      if (node.parentNode === parent) parent.insertBefore(node, node.nextSibling);
    }
  }

  new MutationObserver((records) => {
    const translated = new Set(records.filter(({ addedNodes }) => isFont(addedNodes[0])).map(({ target }) => target));
    for (const parent of translated) {
      const own = records.filter(({ target }) => target === parent);
      keep(parent, own);
    }
    for (const { target, removedNodes } of records) {
      const translation = !translated.has(target) && translations.get(target);
      if (translation && [...removedNodes].some((node) => translation.has(node as ChildNode))) end(target, translation);
    }
  }).observe(page, { childList: true, subtree: true });
}
