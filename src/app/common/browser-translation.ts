/** The browser's translation of the texts in one element. */
interface Translation {
  /**
   * Maps each text node of the app to its original text. The text nodes are empty while the browser displays the
   * translation.
   */
  readonly originalTexts: Map<Node, string>;
  /** The nodes that the browser's translator has added to the element. */
  readonly addedNodes: Set<Node>;
}

const translations = new WeakMap<Node, Translation>();
const translationsByText = new Map<string, string>();

/** Returns the translation that the browser displays for a text of the app, or an empty string. */
export const getTranslation = (words: string) => translationsByText.get(words.trim()) ?? '';

/** Whether the browser displays a translation instead of a text node. */
export const isTranslated = (text: Text) => !!translations.get(text.parentNode!)?.originalTexts.has(text);

/**
 * Lets the browser translate the page without breaking updates by Angular.
 * Browsers replace the text nodes of Angular with their own nodes, so the user would not see later updates. This
 * function puts the text nodes of Angular back without their text. When Angular updates such a text node, the function
 * removes the translation, and the browser translates the new text.
 */
export function supportBrowserTranslation(page: HTMLElement) {
  const { ownerDocument: document } = page;
  /** The text nodes that Angular has created. All other text nodes come from the browser's translator. */
  const appTexts = new WeakSet<Node>();
  const createTextNode = document.createTextNode.bind(document);
  document.createTextNode = (words) => {
    const text = createTextNode(words);
    appTexts.add(text);
    return text;
  };

  const isTextOrTranslation = (node: Node, translation?: Translation) =>
    appTexts.has(node) || isInTranslation(node, translation);

  const isFromTranslator = (node: Node) => node.nodeName === 'FONT' || (node instanceof Text && !appTexts.has(node));

  /**
   * Returns the nodes that the browser's translator, or a browser extension for easier reading, has added in a DOM
   * change.
   */
  function getTranslatorNodes({ addedNodes, removedNodes, target }: MutationRecord): Node[] {
    const translation = translations.get(target);
    // Browser extensions for easier reading replace a text with other elements. The original text node cannot be put
    // back into an Ionic label, because the label hides its child nodes.
    const replacesTexts =
      target.nodeName !== 'ION-LABEL' &&
      removedNodes.length > 0 &&
      [...removedNodes].every((node) => isTextOrTranslation(node, translation));
    return [...addedNodes].filter((node) => {
      const isOriginalText = !!translation?.originalTexts.has(node);
      return isFromTranslator(node) || (replacesTexts && !isOriginalText);
    });
  }

  /** Puts the text nodes back that the translator has removed from an element. */
  function restoreAppTexts(parent: Node, records: MutationRecord[]) {
    const translation = translations.get(parent) ?? { originalTexts: new Map(), addedNodes: new Set() };
    const originalNodes = getOriginalNodes(parent, records);
    const removedNodes = originalNodes.filter((node) => !node.parentNode);
    const isTextReplaced = removedNodes.some((node) => isTextOrTranslation(node, translation));
    if (!isTextReplaced) return;

    // If Angular has changed the text in the meantime, the translation is stale.
    const isChangedByApp = removedNodes.some((node) => translation.originalTexts.has(node) && node.nodeValue);
    translations.set(parent, translation);
    for (const node of records.flatMap(getTranslatorNodes)) translation.addedNodes.add(node);
    insertRemovedNodes(parent, originalNodes, translation);
    if (isChangedByApp) removeTranslation(parent, translation);
    else rememberTranslation(parent, translation);
  }

  /**
   * Inserts the removed text nodes and HTML comments at their old positions. Angular needs the HTML comments to find
   * its views.
   */
  function insertRemovedNodes(parent: Node, originalNodes: Node[], translation: Translation) {
    let nextNode: Node | null = null;
    // Starts with the last node, so that the next sibling of each node is already in its place.
    for (const node of [...originalNodes].reverse()) {
      const isRemovedByTranslator = !node.parentNode && (appTexts.has(node) || node instanceof Comment);
      if (isRemovedByTranslator) {
        parent.insertBefore(node, nextNode);
        if (node instanceof Text && !isInTranslation(node, translation)) clearText(node, translation);
      }
      if (node.parentNode === parent) nextNode = node;
    }
  }

  /** Clears a translated text node. Removes the translation when Angular writes a new text into the text node. */
  function clearText(text: Text, translation: Translation) {
    translation.originalTexts.set(text, text.data);
    text.data = '';
    const textObserver = new MutationObserver(() => {
      textObserver.disconnect();
      const parent = text.parentNode;
      if (!parent || translations.get(parent) !== translation) return;
      translation.originalTexts.set(text, text.data);
      removeTranslation(parent, translation);
    });
    textObserver.observe(text, { characterData: true });
  }

  /** Removes the nodes of the browser's translator and restores the original texts. */
  function removeTranslation(parent: Node, { originalTexts, addedNodes }: Translation) {
    translations.delete(parent);
    for (const node of addedNodes) (node as ChildNode).remove();
    for (const [text, words] of originalTexts) {
      // Keeps a new text that Angular has written into the text node.
      text.nodeValue ||= words;
      // Inserts the node again, because the browser's translator only notices new nodes.
      if (text.parentNode === parent) parent.insertBefore(text, text.nextSibling);
    }
  }

  const observer = new MutationObserver((records) => {
    // The elements to which the browser's translator has added nodes.
    const translatedElements = new Set(
      records.filter((record) => getTranslatorNodes(record).length > 0).map(({ target }) => target),
    );
    for (const element of translatedElements) {
      const changes = records.filter(({ target }) => target === element);
      restoreAppTexts(element, changes);
    }
    // Only Angular has changed the other elements. If it has removed a translated text, the translation is stale.
    for (const { target, removedNodes } of records) {
      const translation = translations.get(target);
      if (!translation || translatedElements.has(target)) continue;
      const hasAppRemovedNodes = [...removedNodes].some((node) => isInTranslation(node, translation));
      if (hasAppRemovedNodes) removeTranslation(target, translation);
    }
    // Discards the mutation records of changes that this observer has made itself.
    observer.takeRecords();
  });
  observer.observe(page, { childList: true, subtree: true });
}

const isInTranslation = (node: Node, translation?: Translation): boolean =>
  !!translation && (translation.originalTexts.has(node) || translation.addedNodes.has(node));

/** Returns the child nodes that an element had before the given DOM changes. */
function getOriginalNodes(parent: Node, records: MutationRecord[]): Node[] {
  const nodes: Node[] = [...parent.childNodes];
  for (const { addedNodes, removedNodes, previousSibling } of [...records].reverse()) {
    // Position 0 if there is no previous sibling, because indexOf() returns -1 then.
    const position = nodes.indexOf(previousSibling!) + 1;
    nodes.splice(position, addedNodes.length, ...removedNodes);
  }
  return nodes;
}

/** Stores the translation of a text, so that the search also finds translated words. */
function rememberTranslation(parent: Node, { originalTexts }: Translation) {
  const [words] = originalTexts.values();
  if (words && originalTexts.size === 1) translationsByText.set(words.trim(), parent.textContent!);
}
