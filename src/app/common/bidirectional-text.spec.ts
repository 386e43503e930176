/*
 * Runs `BidirectionalText` on a live document and checks the `lang` attributes and `bdo` elements
 * that it adds. The tests keep text nodes and write to them later, as Angular does, while the
 * service displays the text in a separate element. Its mutation observers run after the current
 * code, so the tests wait between a change and its check. Comparing the whole text reveals
 * outdated replacements, which would show it twice.
 */
import { TestBed } from '@angular/core/testing';
import { supportBrowserTranslation } from './browser-translation';
import { BidirectionalText } from './bidirectional-text';

beforeEach(() => {
  document.body.innerHTML = '';
  TestBed.inject(BidirectionalText).observeTextChanges();
});

it('a text in another language than the page gets a lang attribute, also when the text changes later', async () => {
  document.body.innerHTML = '<h2>Mosque</h2><p>مسجد النور<bdi>Noor</bdi></p><b>M-12:30</b><i>Mosque مسجد</i>';
  const getLanguages = () => [...document.body.querySelectorAll<HTMLElement>('*')].map(({ lang }) => lang);
  // The paragraph gets "ar" first, so "Noor" differs from its surroundings and needs its own "en".
  // "M-12:30" has no three Latin letters in a row, and the last text mixes both languages.
  await vi.waitFor(() => expect(getLanguages()).toEqual(['', 'ar', 'en', '', '']));
  document.querySelector('h2')!.firstChild!.nodeValue = 'مسجد';
  await vi.waitFor(() => expect(getLanguages()[0]).toBe('ar'));
});

it('numbers in Arabic texts are displayed from left to right after every change by the app', async () => {
  document.body.innerHTML = '<p>هاتف 04-608-7777</p><div></div>';
  const [paragraph, other] = document.body.children;
  const text = paragraph.firstChild as Text;
  const getNumbers = () => [...document.querySelectorAll('bdo')].map((number) => number.textContent);
  const getVisibleTexts = () => [...document.body.children].map((element) => element.textContent);
  await vi.waitFor(() => expect(getNumbers()).toEqual(['04-608-7777']));
  expect(getVisibleTexts()).toEqual(['هاتف 04-608-7777', '']);

  // Each step starts from the page that the previous step has left. When `text` moves, its node is
  // empty, so the service must restore "04-608-7778" from the stored original. When `other` moves,
  // text and replacement stay side by side, so the replacement is kept.
  const steps: [changeText: () => void, expectedNumbers: string[], expectedTexts: string[]][] = [
    [() => (text.data = 'فاكس 04-608-7778'), ['04-608-7778'], ['فاكس 04-608-7778', '']],
    [() => other.append(text), ['04-608-7778'], ['', 'فاكس 04-608-7778']],
    [() => (text.data = 'لا يوجد'), [], ['', 'لا يوجد']],
    [() => (text.data = 'من 9:00-14:00'), ['9:00', '14:00'], ['', 'من 9:00-14:00']],
    [() => other.before(other), ['9:00', '14:00'], ['', 'من 9:00-14:00']],
    [() => (text.data = 'في 2026 1500 شخص'), [], ['', 'في 2026 1500 شخص']],
    [() => (text.data = 'حساب 2012 3456 7890'), ['2012 3456 7890'], ['', 'حساب 2012 3456 7890']],
    [() => text.remove(), [], ['', '']],
    [() => (paragraph.append(text), (text.data = 'رقم 800-600')), ['800-600'], ['رقم 800-600', '']],
    [() => (text.data = '12-34'), [], ['12-34', '']],
    [() => (document.documentElement.dir = 'rtl'), ['12-34'], ['12-34', '']],
    [() => (text.data = ''), [], ['', '']],
  ];
  for (const [changeText, expectedNumbers, expectedTexts] of steps) {
    changeText();
    await vi.waitFor(() => expect([getNumbers(), getVisibleTexts()]).toEqual([expectedNumbers, expectedTexts]));
  }
});

it('a text node that changes while it is detached from the page shows its new text once after it is inserted again', async () => {
  document.body.innerHTML = '<p>هاتف 04-608-7777</p>';
  const [paragraph] = document.body.children;
  const text = paragraph.firstChild as Text;
  for (const words of ['Phone', 'هاتف 04-608-7778', '']) {
    await vi.waitFor(() =>
      expect(document.querySelectorAll('bdo')).toHaveLength(/\d/.test(paragraph.textContent) ? 1 : 0),
    );
    paragraph.remove();
    // The callback that `remove()` has queued runs first: it deletes the replacement and restores
    // the text. The next change happens unobserved in the detached node, so the insertion is
    // reported only as a change of position.
    await Promise.resolve();
    text.data = words;
    document.body.append(paragraph);
    await Promise.resolve();
    expect(paragraph.textContent).toBe(words);
  }
});

it('numbers in Ionic toasts are displayed from left to right, also when Ionic renders the toast again', async () => {
  const toast = document.createElement('ion-toast');
  const message = toast.attachShadow({ mode: 'open' });
  document.body.append(toast);
  for (const role of ['none', 'status']) {
    // In the first round, this lets the service find the toast and observe its shadow DOM before
    // the message is rendered.
    await Promise.resolve();
    message.innerHTML = `<p class="toast-message" role=${role}>هاتف 04-608-7777</p>`;
    await vi.waitFor(() => expect(message.querySelector('p')!.innerHTML).toBe('<slot name="toast-message"></slot>'));
    expect(toast.querySelector('bdo')?.textContent).toBe('04-608-7777');
    // In the second round, the host already contains the text, so the service must insert only a
    // slot. Another copy would double the text.
    expect(toast.textContent).toBe('هاتف 04-608-7777');
  }
});

it.each([() => document.createElement('font'), () => 'Mosque'])(
  'a number in a translated Arabic text is displayed from left to right after the app has changed the text',
  async (translation) => {
    supportBrowserTranslation(document.body);
    const paragraph = document.createElement('p');
    const text = document.createTextNode('مسجد');
    paragraph.append(text);
    document.body.append(paragraph);
    text.replaceWith(translation());
    // `BidirectionalText` skips text nodes without a parent, so the original node must be back
    // before its text changes.
    await vi.waitFor(() => expect(text.isConnected).toBe(true));
    text.data = 'هاتف 04-608-7777';
    await vi.waitFor(() => expect(paragraph.querySelector('bdo')?.textContent).toBe('04-608-7777'));
    expect(paragraph.textContent).toBe('هاتف 04-608-7777');
  },
);
