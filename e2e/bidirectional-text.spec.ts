import type { Locator } from '@playwright/test';
import { expect, getAccessibilityViolations, test } from './fixtures';

/**
 * Returns the characters of each text in visual order: line by line, from left to right. Each Arabic word becomes an
 * "A".
 */
const getVisualOrder = (texts: Locator) =>
  texts.evaluateAll((elements) =>
    elements.map((element) => {
      const characters: { left: number; line: number; letter: string }[] = [];
      const textNodes = document.createNodeIterator(element, NodeFilter.SHOW_TEXT);
      for (let text = textNodes.nextNode() as Text | null; text; text = textNodes.nextNode() as Text | null)
        for (const { index, 0: letter } of text.data.matchAll(/[^\r\n]/g)) {
          const range = document.createRange();
          range.setStart(text, index);
          range.setEnd(text, index + 1);
          // WebKit returns several rectangles for the first character of a line or number. Only the last one with a
          // width shows its position.
          const { left, bottom, width } =
            [...range.getClientRects()].filter((rectangle) => rectangle.width).at(-1) ?? new DOMRect();
          if (width) characters.push({ left, line: Math.round(bottom / 10), letter });
        }
      characters.sort((one, other) => one.line - other.line || one.left - other.left);
      return characters
        .map(({ letter, line }, index) => (index && line !== characters[index - 1].line ? `\n${letter}` : letter))
        .join('')
        .replace(/[\u0621-\u0652]+/g, 'A');
    }),
  );

interface Finder {
  find(text: string): boolean;
}

/**
 * Texts from the back office, each with its expected visual order. The third value is the order in the English app, if
 * it differs from the Arabic one.
 */
const plainTexts: [text: string, visualOrder: string, englishOrder?: string][] = [
  ['هاتف 04-608-7777', '04-608-7777 A'],
  ['الآن +971 4 608 7777 اتصل', 'A +971 4 608 7777 A'],
  ['هاتف:(04) 608 7777', '(04) 608 7777:A'],
  ['هاتف (04)6087777', '(04)6087777 A'],
  ['اتصل +971 (0)4 608 7777', '+971 (0)4 608 7777 A'],
  ['حساب AE07 0331 2345 6789', 'AE07 0331 2345 6789 A'],
  ['04-608-7777 / 050-1234567 اتصل', 'A 050-1234567 / 04-608-7777'],
  ['رقم +971 50 012 3456 600 500 006', '600 500 006 +971 50 012 3456 A'],
  ['رقم 04 6087777-8، 04 6087777 ext. 12', '04 6087777 ext. 12 ،04 6087777-8 A'],
  ['هوية 784 1985 1234567 1', '784 1985 1234567 1 A'],
  ['هوية 784-1985-1234567-1.', '.784-1985-1234567-1 A'],
  ['طلب FATWA-2025-0012', 'FATWA-2025-0012 A'],
  ['رقم ٠٤-٦٠٨-٧٧٧٧', '٠٤-٦٠٨-٧٧٧٧ A'],
  ['في 12-05-2026 أو 12/05/2026', '12/05/2026 A 12-05-2026 A'],
  ['القطعة 12-34 والمركبة 50-1234', '50-1234 A 12-34 A'],
  ['القانون 14-2023 المادة 7-3', '7-3 A 14-2023 A'],
  ['الآيات 21-29 و131-138', '131-138A 21-29 A'],
  ['12-34', '12-34'],
  ['١٢-٣٤', '١٢-٣٤'],
  ['خصم 50% أو -5', '-5 A 50% A'],
  ['05**** او 00971 ****', '00971 **** A 05****'],
  ['00971****', '00971****'],
  ['من 9:00-14:00', '14:00-9:00 A'],
  ['9:00 - 14:00 يوميا', 'A 14:00 - 9:00'],
  ['9:00-14:00', '14:00-9:00', '9:00-14:00'],
  ['8:30 AM - 1:45 PM', '1:45 PM - 8:30 AM', '8:30 AM - 1:45 PM'],
  ['8:30 AM - 1:45 PM يوميا', 'A 1:45 PM - 8:30 AM'],
  ['من 8 a.m. إلى 5 PM.', '.5 PM A 8 a.m. A'],
  ['من 9AM-2PM', '2PM-9AM A'],
  ['يوم 15 March 2026، فيلا 12/A (4 MB)', ')4 MB( 12/A A ،15 March 2026 A'],
  ['واتساب WhatsApp 050 123 4567', '050 123 4567 WhatsApp A'],
  ['شارع Al Khail، بجانب Dubai Hills Mall، بوابة 3', '3 A ،Dubai Hills Mall A ،Al Khail A'],
  ['Noor النور', 'A Noor', 'Noor A'],
  ['مركز Noor الإسلامي (دبي).', '.)A( A Noor A'],
  ['Opens at 9 (daily).', 'Opens at 9 (daily).'],
  ['The mosque مسجد النور is open.', 'The mosque A A is open.'],
  ['Call 04-608-7777 now.', 'Call 04-608-7777 now.'],
  ['1- هوية 800-600\r\n2- صورة', '800-600 A -1\nA -2'],
  ['UAE PASS هي الهوية الرقمية.', '.A A A UAE PASS'],
  ['Bring (1) the form.\nأحضر (1) النموذج.', 'Bring (1) the form.\n.A )1( A'],
  ['تابعوا @velmo (#Eid).', '.)#Eid( @velmo A'],
];

test('Arabic and English texts with phone numbers, dates and punctuation appear in the correct visual order', async ({
  backOffice,
  page,
}) => {
  const body = [{ title: 'x', descriptions: plainTexts.map(([typed]) => typed) }];
  await backOffice.mockResponse('PortalContentClient.getPolicyContent', { body }, { every: true });
  for (const language of ['ar', 'en'] as const) {
    await backOffice.openApp(page, '/terms-conditions', { language });
    const texts = page.getByRole('listitem');
    await expect(texts).toHaveText(plainTexts.map(([typed]) => typed.replace(/\s+/g, ' ')));
    expect(await getVisualOrder(texts)).toEqual(
      plainTexts.map(([, visualOrder, englishOrder]) => (language === 'en' && englishOrder) || visualOrder),
    );
    // The "Find in page" function of the browser must find the whole text, although it contains a phone number.
    expect(await page.evaluate((text) => (window as unknown as Finder).find(text), plainTexts[1][0])).toBe(true);
  }
});

/** HTML as it may come from a rich-text editor, from Word or from an attacker. */
const htmlTexts = [
  '<img src="data:image/svg+xml,%3Csvg xmlns=%22http://www.w3.org/2000/svg%22/%3E" width="1200" height="300" alt="">',
  `<table bgcolor="white"><tr>${'<td><font color="black">Charity</font></td>'.repeat(12)}</tr></table>`,
  ['black', 'white', 'yellow', 'navy', 'red', 'lime']
    .map((color) => `<font color="${color}">${color}</font>`)
    .join(' '),
  '<img src="/nothing.png"><script>stained = 1</script><style>* { display: none }</style><!-- <textarea>',
  '<form><input name="nextSibling"><input name="parentNode"></form><div style="position: fixed; inset: 0" class="ion-hide">',
  '<hr width="900"><video width="900" controls></video>',
  'Donaudampfschifffahrtselektrizitaetenhauptbetriebswerkbauunterbeamter',
];

test('HTML from the back office cannot run scripts, change the styles of the app or make the page wider', async ({
  backOffice,
  page,
}) => {
  const body = htmlTexts.map((description, index) => ({ title: `Text ${index}`, description }));
  await backOffice.mockResponse('PortalContentClient.getCopyRightsContent', { body }, { every: true });
  for (const theme of ['defaultTheme', 'blackTheme']) {
    await backOffice.openApp(page, '/privacy-security-policy', {
      language: 'en',
      storage: { theme, themeChanged: 'false' },
    });
    const texts = page.locator('app-privacy-security-policy section');
    await expect(texts.locator('h2')).toHaveText(htmlTexts.map((_, index) => `Text ${index}`));
    const { width, height } = (await texts.locator('img').first().boundingBox())!;
    expect(width / height).toBeCloseTo(4);
    const widths = await texts.evaluateAll((all) => all.map((text) => text.scrollWidth - text.clientWidth));
    expect(widths).toEqual(htmlTexts.map(() => 0));
    expect(await texts.locator('table').evaluate((table) => table.scrollWidth > table.clientWidth)).toBe(true);
    expect(await page.evaluate(() => 'stained' in window)).toBe(false);
    await expect(texts.locator('img').last()).toBeHidden();
    expect(await getAccessibilityViolations(page, 'app-privacy-security-policy')).toEqual([]);
  }
});
