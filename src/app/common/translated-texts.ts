/** The app's own texts with their words, and what stands in their places. */
type Translation = Map<Node, string | undefined>;

const translations = new WeakMap<Node, Translation>();
const read = new Map<string, string>();

/** What stood in the place of a text for somebody who has the page translated. */
export const asRead = (words: string) => read.get(words.trim()) ?? '';

/** Whether somebody reads something else in the place of a text of the app. */
export const isTranslated = (text: Text) => translations.get(text.parentNode!)?.get(text) !== undefined;

/**
 * A browser that translates the page takes texts out of it and puts others in their places, some of them in a <font>;
 * nobody sees what the app writes into such a text later. So the texts go back, without their words. When the app writes
 * into one, moves it or takes it away, the translation goes, and what is there now is translated anew.
 */
export function followTranslator(page: HTMLElement) {
  const { ownerDocument: document } = page;
  const own = new WeakSet<Node>();
  const createTextNode = document.createTextNode.bind(document);
  document.createTextNode = (words) => {
    const text = createTextNode(words);
    own.add(text);
    return text;
  };
  const isForeign = (node: Node) => node.nodeName === 'FONT' || (node instanceof Text && !own.has(node));
  /**
   * Whatever takes the place of the app's own texts in one step is foreign, too, as what a reading aid makes of them, and so
   * is what takes the place of that. The kit's labels do not tell what stands in them: a text cannot go back there.
   */
  const foreignIn = ({ addedNodes, removedNodes, target }: MutationRecord) => {
    const translation = translations.get(target);
    const isInPlace =
      target.nodeName !== 'ION-LABEL' &&
      !!removedNodes.length &&
      [...removedNodes].every((node) => own.has(node) || translation?.has(node));
    return [...addedNodes].filter((node) => isForeign(node) || (isInPlace && translation?.get(node) === undefined));
  };

  /** Puts back what the translator has taken out of an element. */
  function keep(parent: Node, records: MutationRecord[]) {
    const translation: Translation = translations.get(parent) ?? new Map();
    const former = [...parent.childNodes] as Node[];
    for (const { addedNodes, removedNodes, previousSibling } of records.reverse())
      former.splice(former.indexOf(previousSibling!) + 1, addedNodes.length, ...removedNodes);
    if (!former.some((node) => !node.parentNode && (own.has(node) || translation.has(node)))) return;
    // whoever follows each change may have been quicker than we with what the app has just written
    const isWritten = former.some((node) => !node.parentNode && translation.get(node) !== undefined && node.nodeValue);
    translations.set(parent, translation);
    for (const node of records.flatMap(foreignIn)) translation.set(node, undefined);
    let next: Node | null = null;
    for (const node of former.reverse()) {
      if (!node.parentNode && (own.has(node) || node instanceof Comment)) {
        parent.insertBefore(node, next);
        if (node instanceof Text && !translation.has(node)) empty(node, translation);
      }
      if (node.parentNode === parent) next = node;
    }
    if (isWritten) return end(parent, translation);
    const [words, others] = [...translation.values()].filter((text) => text !== undefined);
    if (words && others === undefined) read.set(words.trim(), parent.textContent!);
  }

  /** Its words come back with the first that the app writes again into one of the texts around it. */
  function empty(text: Text, translation: Translation) {
    translation.set(text, text.data);
    text.data = '';
    const written = new MutationObserver(() => {
      written.disconnect();
      const parent = text.parentNode;
      if (parent && translations.get(parent) === translation) end(parent, translation.set(text, text.data));
    });
    written.observe(text, { characterData: true });
  }

  function end(parent: Node, translation: Translation) {
    translations.delete(parent);
    for (const [node, words] of translation) {
      if (words === undefined) (node as ChildNode).remove();
      else node.nodeValue ||= words;
      // a translator looks at what is new in its place
      if (node.parentNode === parent) parent.insertBefore(node, node.nextSibling);
    }
  }

  const observer = new MutationObserver((records) => {
    const translated = new Set(records.filter((record) => foreignIn(record).length).map(({ target }) => target));
    for (const parent of translated) {
      const changes = records.filter(({ target }) => target === parent);
      keep(parent, changes);
    }
    for (const { target, removedNodes } of records) {
      const translation = !translated.has(target) && translations.get(target);
      if (translation && [...removedNodes].some((node) => translation.has(node))) end(target, translation);
    }
    // none of this was somebody else
    observer.takeRecords();
  });
  observer.observe(page, { childList: true, subtree: true });
}
