/*
 * Runs the same tests with three imitations of tools that replace the text nodes of a page.
 * `render` returns the text nodes that an app would keep, and `translate` lets the imitation
 * replace them. The tests then write to the kept nodes, move them or end the translation, wait for
 * the mutation observers, and check that no part of an outdated translation remains.
 */
import { supportBrowserTranslation } from './browser-translation';

const withFontElements = (texts: Text[], words: string[]) => {
  words.forEach((word, index) => {
    const font = document.createElement('font');
    font.innerHTML = `<font>${word}</font>`;
    texts[index].replaceWith(font);
  });
  // Texts without their own translation disappear, as if they were merged: "Noch Tage" replaces
  // "Left: ", and " days" is removed.
  texts.slice(words.length).forEach((text) => text.remove());
};

/** Safari removes all nodes of a paragraph and inserts them again, but without the comment nodes of Angular. */
const withTextNodes = (texts: Text[], words: string[]) => {
  const element = texts[0].parentElement!;
  const nodes = [...element.childNodes];
  for (const node of [...nodes].reverse()) node.remove();
  // Elements return unchanged, and each translation becomes a new text node. For a comment node,
  // `indexOf` returns -1 and `words[-1]` is undefined, so the comment is dropped, like a text
  // without a translation.
  element.append(
    ...nodes.flatMap((node) => (node instanceof Element ? node : (words[texts.indexOf(node as Text)] ?? []))),
  );
};

/** A reading aid highlights the first letters of words. */
const withHighlighting = (texts: Text[], words: string[]) => {
  words.forEach((word, index) => {
    const element = document.createElement('span');
    // Puts the "A" of "Abend" into its own element. The word must not be empty, because `word[0]`
    // would then insert "undefined".
    element.innerHTML = `<b>${word[0]}</b>${word.slice(1)}`;
    texts[index].replaceWith(element);
  });
  texts.slice(words.length).forEach((text) => text.remove());
};

describe.each([withFontElements, withTextNodes, withHighlighting])(
  'supportBrowserTranslation with the translator %o',
  (translator) => {
    supportBrowserTranslation(document.body);
    // A timer callback runs after all pending microtasks, so also after observer callbacks that
    // were caused by other observer callbacks.
    const waitForObservers = () => new Promise((resolve) => setTimeout(resolve));

    /** Translates the texts of an element. With fewer translations than texts, the translator removes the last texts. */
    async function translate(texts: Text[], ...words: string[]) {
      translator(texts, words);
      await waitForObservers();
    }

    async function render(markup: string) {
      document.body.innerHTML = `<p>${markup}</p>`;
      const element = document.querySelector('p')!;
      // Contains only the direct children: "Left: " and " days", but not the "3" in the `b`
      // element.
      const texts = [...element.childNodes]
        .filter((node) => node instanceof Text)
        .map((node) => {
          const text = document.createTextNode(node.data);
          node.replaceWith(text);
          return text;
        });
      await waitForObservers();
      return { element, texts, getText: () => element.textContent };
    }

    it('replaces the translation when the app writes a new text', async () => {
      const { element, texts, getText } = await render('Select');
      await translate(texts, 'Wählen');
      expect(getText()).toBe('Wählen');
      for (const [newText, translation] of [
        ['Evening', 'Abend'],
        ['', ''],
        ['Morning', 'Morgen'],
      ]) {
        texts[0].nodeValue = newText;
        await waitForObservers();
        // Compares the markup, because an empty leftover element would not be noticed in the text.
        expect(element.innerHTML).toBe(newText);
        if (translation) await translate(texts, translation);
        expect(getText()).toBe(translation);
      }
    });

    it.each([[['Noch', 'Tage']], [['Noch Tage']]])(
      'keeps several texts in one element separate if they are translated as %s',
      async (words) => {
        const { element, texts } = await render('Left: <b>3</b> days');
        await translate(texts, ...words);
        texts[1].nodeValue = ' hours';
        await waitForObservers();
        // The first text is in the original language again, too, although only the second has
        // changed. A merged translation such as "Noch Tage" cannot be divided between them.
        expect(element.innerHTML).toBe('Left: <b>3</b> hours');
      },
    );

    it('removes the translation of texts that the app moves or removes', async () => {
      const { element, texts, getText } = await render('one<!---->two<!---->three');
      await translate(texts, 'eins', 'zwei', 'drei');
      expect([...element.childNodes].filter((node) => node instanceof Comment)).toHaveLength(2);
      // `insertBefore` throws an error unless `texts[0]` is a child of the paragraph, so the
      // original nodes must be back after the translation.
      element.insertBefore(texts[2], texts[0]);
      texts[1].remove();
      await waitForObservers();
      expect(getText()).toBe('threeone');
    });

    it('accepts a second translation of the same text', async () => {
      const { element, texts, getText } = await render('Select');
      await translate(texts, 'Wahl');
      const [former] = [...element.childNodes].filter((node) => node.textContent);
      const next = former.cloneNode() as Element;
      next.textContent = 'Wählen';
      former.replaceWith(next);
      await waitForObservers();
      expect(getText()).toBe('Wählen');
      texts[0].data = 'Morning';
      await waitForObservers();
      expect(element.innerHTML).toBe('Morning');
    });

    it('restores the original texts when the user ends the translation', async () => {
      const { element, texts } = await render('Select <i></i>one');
      await translate(texts, 'Wählen ', 'eins');
      const translations = [...element.childNodes].filter(
        (node) => !(node instanceof HTMLElement && node.matches('i')) && node.textContent,
      );
      // Two of the translators put the original nodes back. The Safari imitation inserts new text
      // nodes with the original words, so the result must not depend on the return of the same
      // nodes.
      translations.forEach((node, index) =>
        node.replaceWith(translator !== withTextNodes ? texts[index] : ['Select ', 'one'][index]),
      );
      await waitForObservers();
      expect(element.innerHTML).toBe('Select <i></i>one');
    });

    it('keeps the original text node of a translated ion-label in the page, but not if a browser extension has replaced the text', async () => {
      document.body.innerHTML = '<ion-label></ion-label>';
      const label = document.body.firstElementChild!;
      const text = document.createTextNode('Home');
      label.append(text);
      await waitForObservers();
      await translate([text], 'Start');
      // Where the original node stays connected, it must be empty, because the label shows only
      // "Start".
      expect([label.textContent, text.isConnected]).toEqual(['Start', translator !== withHighlighting]);
    });
  },
);
