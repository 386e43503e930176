import { followTranslator } from './translated-texts';

describe('In a browser that translates the page', () => {
  followTranslator(document.body);
  const seen = () => new Promise((resolve) => setTimeout(resolve));

  /** Does as browsers do; of several texts the first may get the whole translation. */
  async function translate(texts: Text[], ...words: string[]) {
    words.forEach((word, index) => {
      const [font, inner] = ['font', 'font'].map((name) => document.createElement(name));
      inner.textContent = word;
      font.append(inner);
      texts[index].replaceWith(font);
    });
    texts.slice(words.length).forEach((text) => text.remove());
    await seen();
  }

  async function show(markup: string) {
    document.body.innerHTML = `<p>${markup}</p>`;
    await seen();
    const element = document.querySelector('p')!;
    const texts = [...element.childNodes].filter((node) => node instanceof Text);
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
    element.insertBefore(texts[2], texts[0]);
    texts[1].remove();
    await seen();
    expect(told()).toBe('threeone');
  });

  it('the page has its own words again when the translation ends', async () => {
    const { element, texts } = await show('Select <i></i>one');
    await translate(texts, 'Wählen ', 'eins');
    element.querySelectorAll('p > font').forEach((font, index) => font.replaceWith(texts[index]));
    await seen();
    expect(element.innerHTML).toBe('Select <i></i>one');
  });
});
