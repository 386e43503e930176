import { supportBrowserTranslation } from './browser-translation';

const byFont = (texts: Text[], words: string[]) => {
  words.forEach((word, index) => {
    const font = document.createElement('font');
    font.innerHTML = `<font>${word}</font>`;
    texts[index].replaceWith(font);
  });
  texts.slice(words.length).forEach((text) => text.remove());
};

/** Safari takes a paragraph apart, and puts it together again without the comments that mark the places of the app. */
const byText = (texts: Text[], words: string[]) => {
  const element = texts[0].parentElement!;
  const nodes = [...element.childNodes];
  for (const node of [...nodes].reverse()) node.remove();
  element.append(
    ...nodes.flatMap((node) => (node instanceof Element ? node : (words[texts.indexOf(node as Text)] ?? []))),
  );
};

/** A reading aid marks the beginnings of words. */
const byElement = (texts: Text[], words: string[]) => {
  words.forEach((word, index) => {
    const element = document.createElement('span');
    element.innerHTML = `<b>${word[0]}</b>${word.slice(1)}`;
    texts[index].replaceWith(element);
  });
  texts.slice(words.length).forEach((text) => text.remove());
};

describe.each([byFont, byText, byElement])('In a browser that translates the page %o', (put) => {
  supportBrowserTranslation(document.body);
  const seen = () => new Promise((resolve) => setTimeout(resolve));

  /** Of several texts the first may get the whole translation. */
  async function translate(texts: Text[], ...words: string[]) {
    put(texts, words);
    await seen();
  }

  async function show(markup: string) {
    document.body.innerHTML = `<p>${markup}</p>`;
    const element = document.querySelector('p')!;
    const texts = [...element.childNodes]
      .filter((node) => node instanceof Text)
      .map((node) => {
        const text = document.createTextNode(node.data);
        node.replaceWith(text);
        return text;
      });
    await seen();
    return { element, texts, told: () => element.textContent };
  }

  it('what the app writes takes the place of the translation', async () => {
    const { element, texts, told } = await show('Select');
    await translate(texts, 'Wählen');
    expect(told()).toBe('Wählen');
    for (const [choice, translation] of [
      ['Evening', 'Abend'],
      ['', ''],
      ['Morning', 'Morgen'],
    ]) {
      texts[0].nodeValue = choice;
      await seen();
      expect(element.innerHTML).toBe(choice);
      if (translation) await translate(texts, translation);
      expect(told()).toBe(translation);
    }
  });

  it.each([[['Noch', 'Tage']], [['Noch Tage']]])(
    'several texts in one element stay apart, translated as %s',
    async (words) => {
      const { element, texts } = await show('Left: <b>3</b> days');
      await translate(texts, ...words);
      texts[1].nodeValue = ' hours';
      await seen();
      expect(element.innerHTML).toBe('Left: <b>3</b> hours');
    },
  );

  it('what the app moves or takes away leaves nothing behind', async () => {
    const { element, texts, told } = await show('one<!---->two<!---->three');
    await translate(texts, 'eins', 'zwei', 'drei');
    expect([...element.childNodes].filter((node) => node instanceof Comment)).toHaveLength(2);
    element.insertBefore(texts[2], texts[0]);
    texts[1].remove();
    await seen();
    expect(told()).toBe('threeone');
  });

  it('a translation may give way to another one', async () => {
    const { element, texts, told } = await show('Select');
    await translate(texts, 'Wahl');
    const [former] = [...element.childNodes].filter((node) => node.textContent);
    const next = former.cloneNode() as Element;
    next.textContent = 'Wählen';
    former.replaceWith(next);
    await seen();
    expect(told()).toBe('Wählen');
    texts[0].data = 'Morning';
    await seen();
    expect(element.innerHTML).toBe('Morning');
  });

  it('the page has its own words again when the translation ends', async () => {
    const { element, texts } = await show('Select <i></i>one');
    await translate(texts, 'Wählen ', 'eins');
    const translations = [...element.childNodes].filter(
      (node) => !(node instanceof HTMLElement && node.matches('i')) && node.textContent,
    );
    translations.forEach((node, index) => node.replaceWith(put !== byText ? texts[index] : ['Select ', 'one'][index]));
    await seen();
    expect(element.innerHTML).toBe('Select <i></i>one');
  });

  it("takes the place of a text also in the kit's labels, but for what a reading aid makes of it", async () => {
    document.body.innerHTML = '<ion-label></ion-label>';
    const label = document.body.firstElementChild!;
    const text = document.createTextNode('Home');
    label.append(text);
    await seen();
    await translate([text], 'Start');
    expect([label.textContent, text.isConnected]).toEqual(['Start', put !== byElement]);
  });
});
