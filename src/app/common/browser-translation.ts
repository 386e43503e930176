/** The app's own texts with their words, and what stands in their places. */
type Translation = Map<Node, string | undefined>;

const translations = new WeakMap<Node, Translation>();
const translationsByText = new Map<string, string>();

/** What stood in the place of a text for somebody who has the page translated. */
export const getTranslation = (words: string) => translationsByText.get(words.trim()) ?? '';

/** Whether somebody reads something else in the place of a text of the app. */
export const isTranslated = (text: Text) => translations.get(text.parentNode!)?.get(text) !== undefined;

/**
 * A browser that translates the page takes texts out of it and puts others in their places, some of them in a <font>;
 * nobody sees what the app writes into such a text later. So the texts go back, without their words. When the app writes
 * into one, moves it or takes it away, the translation goes, and what is there now is translated anew.
 */
export function supportBrowserTranslation(page: HTMLElement) {
  const { ownerDocument: document } = page;
  const appTexts = new WeakSet<Node>();
  const createTextNode = document.createTextNode.bind(document);
  document.createTextNode = (words) => {
    const text = createTextNode(words);
    appTexts.add(text);
    return text;
  };
  const isFromTranslator = (node: Node) => node.nodeName === 'FONT' || (node instanceof Text && !appTexts.has(node));
  /**
   * Whatever takes the place of the app's own texts in one step is foreign, too, as what a reading aid makes of them, and so
   * is what takes the place of that. The kit's labels do not tell what stands in them: a text cannot go back there.
   */
  const getTranslatorNodes = ({ addedNodes, removedNodes, target }: MutationRecord) => {
    const translation = translations.get(target);
    const isInPlace =
      target.nodeName !== 'ION-LABEL' &&
      !!removedNodes.length &&
      [...removedNodes].every((node) => appTexts.has(node) || translation?.has(node));
    return [...addedNodes].filter(
      (node) => isFromTranslator(node) || (isInPlace && translation?.get(node) === undefined),
    );
  };

  /** Puts back what the translator has taken out of an element. */
  function restoreAppTexts(parent: Node, records: MutationRecord[]) {
    const translation: Translation = translations.get(parent) ?? new Map();
    const originalNodes = [...parent.childNodes] as Node[];
    for (const { addedNodes, removedNodes, previousSibling } of records.reverse())
      originalNodes.splice(originalNodes.indexOf(previousSibling!) + 1, addedNodes.length, ...removedNodes);
    if (!originalNodes.some((node) => !node.parentNode && (appTexts.has(node) || translation.has(node)))) return;
    // whoever follows each change may have been quicker than we with what the app has just written
    const isChangedByApp = originalNodes.some(
      (node) => !node.parentNode && translation.get(node) !== undefined && node.nodeValue,
    );
    translations.set(parent, translation);
    for (const node of records.flatMap(getTranslatorNodes)) translation.set(node, undefined);
    let next: Node | null = null;
    for (const node of originalNodes.reverse()) {
      if (!node.parentNode && (appTexts.has(node) || node instanceof Comment)) {
        parent.insertBefore(node, next);
        if (node instanceof Text && !translation.has(node)) clearText(node, translation);
      }
      if (node.parentNode === parent) next = node;
    }
    if (isChangedByApp) return removeTranslation(parent, translation);
    const [words, others] = [...translation.values()].filter((text) => text !== undefined);
    if (words && others === undefined) translationsByText.set(words.trim(), parent.textContent!);
  }

  /** Its words come back with the first that the app writes again into one of the texts around it. */
  function clearText(text: Text, translation: Translation) {
    translation.set(text, text.data);
    text.data = '';
    const written = new MutationObserver(() => {
      written.disconnect();
      const parent = text.parentNode;
      if (parent && translations.get(parent) === translation)
        removeTranslation(parent, translation.set(text, text.data));
    });
    written.observe(text, { characterData: true });
  }

  function removeTranslation(parent: Node, translation: Translation) {
    translations.delete(parent);
    for (const [node, words] of translation) {
      if (words === undefined) (node as ChildNode).remove();
      else node.nodeValue ||= words;
      // a translator looks at what is new in its place
      if (node.parentNode === parent) parent.insertBefore(node, node.nextSibling);
    }
  }

  const observer = new MutationObserver((records) => {
    const translated = new Set(
      records.filter((record) => getTranslatorNodes(record).length).map(({ target }) => target),
    );
    for (const parent of translated) {
      const changes = records.filter(({ target }) => target === parent);
      restoreAppTexts(parent, changes);
    }
    for (const { target, removedNodes } of records) {
      const translation = !translated.has(target) && translations.get(target);
      if (translation && [...removedNodes].some((node) => translation.has(node)))
        removeTranslation(target, translation);
    }
    // none of this was somebody else
    observer.takeRecords();
  });
  observer.observe(page, { childList: true, subtree: true });
}
