/*
 * Checks in a real browser how texts from the back office are laid out: their visual order, their
 * line breaks and their width. The tests mock an API answer or create a request, open the page
 * that shows it and measure the rendered characters with DOM ranges, because the text in the DOM
 * does not reveal the order on screen. The measuring functions run inside the page and do not
 * wait, so the tests first wait until the texts are there.
 */
import type { Locator } from '@playwright/test';
import { expect, getAccessibilityViolations, navigate, test } from './fixtures';

/**
 * Returns the characters of each text in visual order: line by line, from left to right. Each Arabic word becomes an
 * "A".
 */
const getVisualOrder = (texts: Locator) =>
  texts.evaluateAll((elements) =>
    elements.map((element) => {
      const characters: { left: number; line: number; letter: string }[] = [];
      // Walks through all text nodes below the element, so a text that is split by nested tags is
      // still measured as a whole.
      const textNodes = document.createNodeIterator(element, NodeFilter.SHOW_TEXT);
      for (let text = textNodes.nextNode() as Text | null; text; text = textNodes.nextNode() as Text | null)
        for (const { index, 0: letter } of text.data.matchAll(/[^\r\n\u061C]/g)) {
          // Measures a single character. The pattern above leaves out line breaks and the
          // invisible Arabic letter mark, which have no place in the visual order.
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
      // A line break is inserted wherever the line number changes. Arabic letters sorted from left
      // to right would be reversed, so each run becomes one A. Arabic commas and Arabic-Indic
      // digits are outside that range and would remain visible in the result.
      return characters
        .map(({ letter, line }, index) => (index && line !== characters[index - 1].line ? `\n${letter}` : letter))
        .join('')
        .replace(/[\u0621-\u0652]+/g, 'A');
    }),
  );

/**
 * The DOM types of TypeScript do not include window.find, so the test casts the window to this
 * interface.
 */
interface Finder {
  find(text: string): boolean;
}

/** Texts from the back office, each with its expected visual order, which may be different in the English app. */
const plainTexts: [text: string, visualOrder: string, orderInEnglishApp?: string][] = [
  ['هاتف 04-608-7777', '04-608-7777 A'],
  ['الآن +971 4 608 7777 اتصل', 'A +971 4 608 7777 A'],
  ['هاتف:(04) 608 7777', '(04) 608 7777:A'],
  ['اتصل +971 (0)4 608 7777', '+971 (0)4 608 7777 A'],
  ['04-608-7777 / 050-1234567 اتصل', 'A 050-1234567 / 04-608-7777'],
  ['هوية 784-1985-1234567-1.', '.784-1985-1234567-1 A'],
  ['طلب FATWA-2025-0012', 'FATWA-2025-0012 A'],
  ['رقم ٠٤-٦٠٨-٧٧٧٧', '04-608-7777 A'],
  ['في 12-05-2026 أو 12/05/2026', '12/05/2026 A 12-05-2026 A'],
  ['من 9:00-14:00', '14:00-9:00 A'],
  ['من 8 - 2', '2 - 8 A'],
  ['12-14 يناير، من 9 صباحًا', 'A 9 A ،A 12-14'],
  ['CV غير مرفق، و Passport غير واضح', 'A A Passport A ،A A CV', 'CV A ،A A Passport A A'],
  ['4:00 - 7:00', '7:00 - 4:00', '4:00 - 7:00'],
  ['Daily <b>4:00 - 7:00</b>', 'Daily 4:00 - 7:00'],
  ['مكاني 30032 95320', '30032 95320 A'],
  ['رقم الأرض 118-204', '118-204 A A'],
  ['بين 5,000-10,000 في 12/05/2026 10:30', '10:30 12/05/2026 A 10,000-5,000 A'],
  ['مركز Noor الإسلامي (دبي).', '.)A( A Noor A'],
  ['<div>يفتح الساعة 9.</div><div>Opens at 9 (daily).</div>', '.9 A A\nOpens at 9 (daily).'],
  ['Opens at 9 (daily).', 'Opens at 9 (daily).'],
  ['Call 04-608-7777 now.', 'Call 04-608-7777 now.'],
];

test('Arabic and English texts with phone numbers, dates and punctuation appear in the correct visual order', async ({
  backOffice,
  page,
}) => {
  const body = [{ title: 'x', descriptions: plainTexts.map(([typed]) => typed) }];
  // The page is opened once per language, so the mocked answer must last for more than one call.
  await backOffice.mockResponse('PortalContentClient.getPolicyContent', { body }, { every: true });
  for (const language of ['ar', 'en'] as const) {
    await backOffice.openApp(page, '/terms-conditions', { language });
    const texts = page.getByRole('listitem');
    await expect(texts).toHaveCount(plainTexts.length);
    // The third value falls back to the second. For example, 4:00 - 7:00 is expected as 7:00 -
    // 4:00 in Arabic but unchanged in English, while most texts look the same in both.
    const expectedOrder = plainTexts.map(([, visualOrder, orderInEnglishApp = visualOrder]) =>
      language === 'ar' ? visualOrder : orderInEnglishApp,
    );
    expect(await getVisualOrder(texts)).toEqual(expectedOrder);
    // The "Find in page" function of the browser must find the whole text, although it contains a phone number.
    expect(await page.evaluate((text) => (window as unknown as Finder).find(text), plainTexts[1][0])).toBe(true);
  }
});

test('the times of a course read from right to left in Arabic', async ({ backOffice, page }) => {
  const request =
    '/auth/dashboard/registration-in-courses-and-competitions-centers-register-in-seminars-orvandel-center/ORVANDEL-SEMINAR-PROGRESS/preview';
  await backOffice.openApp(page, request, { as: 'individual' });
  // The locator finds the text in its DOM order, with the start time first. On screen the start
  // time must be on the right, where Arabic readers begin.
  const schedule = page.locator('dd', { hasText: '09:00 - 11:00' });
  await expect(schedule).toBeVisible();
  expect(await getVisualOrder(schedule)).toEqual(['11:00 - 09:00']);
});

test('each line of a long text in a submitted request has its own direction, and phone numbers read from left to right', async ({
  backOffice,
  page,
}) => {
  const number = await backOffice.createRequest('PersonalFatwaClient', {
    account: 'individual',
    state: 'rejected',
    values: { question: 'اتصل على 050-123-4567 مساء.\n12-34 شارع\nCV غير مرفق' },
    comment: 'يرجى إرفاق الهوية.\nPlease attach it (both sides).',
  });
  const path = `/auth/dashboard/individuals/fatwa-request-request-personal-fatwa/${number}/preview`;
  await backOffice.openApp(page, path, { as: 'individual' });
  const comment = page.getByRole('alert').first();
  await expect(comment).toBeVisible();
  // The lines differ in direction: the full stop of the Arabic line is at its left end, that of
  // the English line at its right end.
  expect(await getVisualOrder(comment)).toEqual(['.A A A\nPlease attach it (both sides).']);
  const question = page.locator('app-textarea-field bdi', { hasText: '4567' });
  // The last line starts with the Latin letters CV but must still read from right to left, which
  // puts CV at the right end.
  expect(await getVisualOrder(question)).toEqual(['.A 050-123-4567 A A\nA 12-34\nA A CV']);
});

const longText = 'Every evening after the Tarawih prayer until shortly before the Fajr prayer, in all large mosques';

test('long texts from the back office break only between words', async ({ backOffice, page }) => {
  const event = { eventDate: '2026-03-01T08:00:00Z', hijriDate: '12 Ramadan 1447', eventTime: longText };
  // Non-breaking spaces turn the whole text into one unbreakable piece. If the app kept them as
  // they are, a narrow page would have to break inside words or overflow.
  const policy = { title: 'x', descriptions: [longText.replaceAll(' ', '&nbsp;')] };
  await backOffice.mockResponse('RamadanEventsClient.getEventById', { body: event });
  await backOffice.mockResponse('PortalContentClient.getPolicyContent', { body: [policy] });
  await backOffice.mockResponse('PrayerTimeClient.earlyHijriMonthsFromLink', {
    body: [{ hijriAndGregorianDateEn: longText }],
  });
  // The window is narrow enough that the long text needs several lines. On a wide one the test
  // could pass without any line break.
  await page.setViewportSize({ width: 320, height: 640 });
  await backOffice.openApp(page, '/home', { language: 'en' });
  for (const path of ['/ramadan/event-details/1', '/terms-conditions', '/prayer-time']) {
    await navigate(page, path);
    // The Hijri dates are in another segment of the page, which has to be selected before the text
    // is visible.
    if (path === '/prayer-time') await page.locator('ion-segment-button', { hasText: 'Hijri Dates' }).click();
    const text = page.getByText(longText).locator('visible=true');
    await expect(text, path).toBeVisible();
    expect(await text.evaluate(getBrokenWords), path).toEqual([]);
  }
});

/** Returns the words of a text that are in more than one line. */
function getBrokenWords(element: Element): string[] {
  // Expects the text to be the first child of the element. Text in later child nodes would not be
  // checked.
  const text = element.firstChild as Text;
  const words = [...text.data.matchAll(/\S+/g)].filter(({ index, 0: word }) => {
    const range = document.createRange();
    range.setStart(text, index);
    range.setEnd(text, index + word.length);
    // A range within one text node has a rectangle for each line it touches, so more than one
    // means that the word is broken.
    return range.getClientRects().length > 1;
  });
  return words.map(([word]) => word);
}

test('numbers with hyphens stay in one line, but several numbers wrap', async ({ backOffice, page }) => {
  const descriptions = [
    `الهوية ${'784-1985-1234567-1، '.repeat(9)}`,
    `ID ${'784-1985-1234567-1, '.repeat(9)}`,
    `الطلبات ${'100673 '.repeat(30)}`,
  ];
  await backOffice.mockResponse('PortalContentClient.getPolicyContent', { body: [{ title: 'x', descriptions }] });
  await page.setViewportSize({ width: 360, height: 640 });
  await backOffice.openApp(page, '/terms-conditions');
  const texts = page.getByRole('listitem');
  await expect(texts).toHaveCount(descriptions.length);
  // The pattern must match the complete text of an element, so this finds numbers that the app has
  // put into elements of their own. One rectangle means one line.
  const lineCounts = await texts
    .getByText(/^784-[\d-]+$/)
    .evaluateAll((numbers) => numbers.map((number) => number.getClientRects().length));
  // Two of the texts contain nine numbers with hyphens each, which makes 18. Missing elements
  // would make the list shorter and fail the test too.
  expect(lineCounts).toEqual(Array(18).fill(1));
  // The text with 30 plain numbers has to wrap as well, since no item may be wider than its box.
  expect(await texts.evaluateAll((all) => all.every((text) => text.scrollWidth <= text.clientWidth))).toBe(true);
});

/** HTML as it may come from a rich-text editor, from Word or from an attacker. */
const htmlTexts = [
  '<img src="data:image/svg+xml,%3Csvg xmlns=%22http://www.w3.org/2000/svg%22/%3E" width="1200" height="300" alt="">',
  `<table bgcolor="white"><tr>${'<td><font color="black">Charity</font></td>'.repeat(12)}</tr></table>`,
  '<font color="yellow">yellow</font>',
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
    // All headings must be present, in order. Markup that is left open in one text, such as the
    // comment, must not swallow the texts after it.
    await expect(texts.locator('h2')).toHaveText(htmlTexts.map((_, index) => `Text ${index}`));
    const { width, height } = (await texts.locator('img').first().boundingBox())!;
    // The image is declared as 1200 by 300, so it must keep the ratio of 4 when it is scaled down
    // to fit.
    expect(width / height).toBeCloseTo(4);
    const widths = await texts.evaluateAll((all) => all.map((text) => text.scrollWidth - text.clientWidth));
    expect(widths).toEqual(htmlTexts.map(() => 0));
    // The wide table scrolls within itself, which is how its section can keep a difference of 0
    // above.
    expect(await texts.locator('table').evaluate((table) => table.scrollWidth > table.clientWidth)).toBe(true);
    // The script in the fourth text would create this global variable if it ran.
    expect(await page.evaluate(() => 'stained' in window)).toBe(false);
    // The last image has an address that does not load, and it must not leave a visible
    // placeholder.
    await expect(texts.locator('img').last()).toBeHidden();
    expect(await getAccessibilityViolations(page, 'app-privacy-security-policy')).toEqual([]);
  }
});
