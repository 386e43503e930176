/*
 * Drives request forms and list filters in a browser, mostly by keys at a desktop viewport, and
 * checks what the page shows and what the API was sent. The entries of papers are crossed with two
 * ways of entry and two languages to generate form tests, while the other tests treat single
 * fields, refused input and late or failed answers. Keys go to whatever has the focus, so a step
 * that types depends on the step before it leaving the focus in the right place. The office
 * fixture opens the app, holds or fails answers and records the calls that are compared at the
 * end.
 */
import type { Page } from '@playwright/test';
import ar from '../public/assets/i18n/ar.json' with { type: 'json' };
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, test, turnTo } from './fixtures';
import { closeDialog, dialog, Form, openFilter } from './form';

// a mouse and keys, and no finger
test.use({ hasTouch: false, viewport: { width: 1280, height: 800 } });
// Triples the time limit of the tests in this file. The pause before each typed sign alone adds up
// to many seconds in a long form.
test.slow();

/**
 * Next year keeps the days in March ahead of today, whenever the tests run.
 */
const year = new Date().getFullYear() + 1;
/**
 * The zero is fixed, so only days from 1 to 9 give a valid date. If year is 2031, both "1/3/2031"
 * and "5.3.31" are read day first and have to arrive as 2031-03-01 and 2031-03-05.
 */
const inSpring = (day: number) => `${year}-03-0${day}T08:00:00.000Z`;
/**
 * Checks the form of an id, 36 hex digits and hyphens, so that the expectation does not depend on
 * which id an option has.
 */
const id = expect.stringMatching(/^[\da-f-]{36}$/);

/** The name of a caption, what stands on paper, and that in Arabic. Of several choices each is one. */
type Line = [caption: keyof typeof en.forms.labels, text: string | string[], arabic?: string | string[]];

/** What is typed, and what the department has to get. */
const papers: Record<
  string,
  { as: 'institute' | 'charity'; path: string; lines: Line[]; client: string; sent: Record<string, unknown> }
> = {
  'an event in a mosque': {
    as: 'institute',
    path: '/services/forms/4/15/new-event',
    client: 'IslamicInstitutionEventEstablishmentClient',
    lines: [
      ['activityType', 'Lecture', 'محاضرة'],
      ['lecturerName', 'Ahmed Saleh', 'أحمد صالح'],
      ['lecturerIdNumber', '784198512345671'],
      ['activitySubject', 'Mercy', 'الرحمة'],
      ['activityLanguage', 'English', 'الإنجليزية'],
      ['activityPlace', 'Mosque', 'مسجد'],
      ['region', 'Al Marsa', 'المرسى'],
      ['mosqueName', 'Al Noor Mosque - Al Marsa', 'مسجد النور - المرسى'],
      ['activityStartDate', `1/3/${year}`],
      ['activityEndDate', `5.3.${year - 2000}`, `٥ مارس ${year}`],
      ['activityDays', ['Tuesday'], ['الثلاثاء']],
      ['activityTimeFrom', '9:30 AM', '9:30 ص'],
      ['activityTimeTo', '14:05', '2.05 م'],
      ['activitySite', 'The large hall', 'القاعة الكبرى'],
      ['targetAudience', 'Youth', 'الشباب'],
      ['activityAnnouncement', ['Leaflets'], ['مطبوعات']],
      ['supervisorName', 'Khaled', 'خالد'],
      ['email', 'khaled@example.com'],
      ['mobileNumber', '0501234567'],
    ],
    sent: {
      activityType: 266990000,
      lectureLanguage: 266990001,
      activityPlace: 266990000,
      region: id,
      mosqueNameNumber: id,
      activityStartDate: inSpring(1),
      activityEndDate: inSpring(5),
      activityDays: ['4'],
      activityStartTime: ' 09:30 AM',
      activityEndTime: ' 02:05 PM',
      target: 266990002,
      advertisementType: [266990001],
      mobileNumber: '0501234567',
    },
  },
  'a teacher who is employed': {
    as: 'institute',
    path: '/services/forms/4/16/new-recruitment',
    client: 'IslamicInstitutionsEmployeeRecruitmentsClient',
    lines: [
      ['fullNameOnPassport', 'Maryam Saleh', 'مريم صالح'],
      ['nationality', 'Jordan', 'الأردن'],
      ['mobileNumberInCountry', '0501234567'],
      ['gender', 'Female', 'أنثى'],
      ['dateOfBirth', '12 May 1990', '١٢/٥/١٩٩٠'],
      ['maritalStatus', 'Married', 'متزوج'],
      ['placeOfBirth', 'Muscat', 'مسقط'],
      ['addressInsideUAE', 'Street 12', 'شارع 12'],
      ['jobTitle', 'Teacher', 'معلمة'],
      ['job', 'Tutor', 'مدرسة'],
    ],
    sent: { nationality: id, gender: 266990001, dateOfBirth: '1990-05-12T08:00:00.000Z', maritalStatus: 266990001 },
  },
};

/** Types for a living: a key every 90 ms, whatever the page does meanwhile. */
async function type(page: Page, text: string) {
  // The caller has to set the focus first. The pause stands before the key, so the first sign also
  // keeps its distance from a Tab pressed just before.
  for (const sign of text) {
    await page.waitForTimeout(90);
    // The range from space to tilde is printable ASCII, which goes out as real key presses. Arabic
    // letters and digits take the other branch.
    if (/[ -~]/.test(sign)) await page.keyboard.press(sign === ' ' ? 'Space' : sign);
    // the test tool has no Arabic keyboard
    else
      await page.evaluate((key) => {
        // Looked up again for each sign, so that the text follows the focus if the page moves it
        // in the middle of a word.
        const place = document.activeElement!;
        const press = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
        // A browser inserts no text for a keydown made by script. Text fields therefore get the
        // sign through insertText, which also fires their input event, while other elements,
        // search fields included, get the keydown for their own listeners.
        if (!place.matches('input:not([type=search]), textarea')) place.dispatchEvent(press);
        else document.execCommand('insertText', false, key);
      }, sign);
  }
}

// Two languages, two papers and two ways make eight tests.
for (const language of ['en', 'ar'] as const) {
  const { labels, buttons } = { ar, en }[language].forms;
  // Trimmed because isHere compares it with a trimmed aria-label; a stray space in the translation
  // would otherwise hide the field.
  const captionOf = (name: Line[0]) => String(labels[name]).trim();

  for (const [name, { as, path, lines, client, sent }] of Object.entries(papers))
    for (const way of ['by keys alone', 'with the mouse'])
      test(`${name} is filled in from paper ${way} (${language})`, async ({ office, page }) => {
        await office.open(page, path, { as, language });
        // The captions of the buttons depend on the language. The tests further down run in
        // English and leave this argument out.
        const words = { select: buttons.select.label, confirm: buttons.confirm.label, submit: buttons.submit.label };
        const form = new Form(page, words);
        // Without this wait the first Tab could be pressed before the form is there.
        await form.form.getByRole('textbox').first().waitFor();
        const isHere = (caption: string) =>
          page.evaluate((name) => {
            // A button may carry more than its caption in its label: "Gender Female" counts as
            // "Gender". The space after the name keeps a longer word with the same beginning from
            // matching, and for other elements the label has to be equal.
            const { ariaLabel, localName } = document.activeElement!;
            return ariaLabel?.trim() === name || (localName === 'button' && ariaLabel?.startsWith(`${name} `));
          }, caption);
        // A line without Arabic text, such as a phone number, is typed the same in both languages.
        for (const [key, english, arabic = english] of lines) {
          const caption = captionOf(key);
          const text = language === 'ar' ? arabic : english;
          if (way === 'with the mouse') {
            // A caption that form.field finds is typed into; otherwise the text is a choice to be
            // picked. [text].flat() turns both 'Lecture' and ['Tuesday'] into a list of choices.
            const isTyped = await form.field(caption).count();
            if (isTyped) await form.type({ [caption]: String(text) });
            else await form.pick(caption, ...[text].flat());
            continue;
          }
          // Looks before it presses, so a field that already has the focus costs no Tab. Tab only
          // goes forward, so the lines of a paper have to stand in the order of the form.
          for (let stops = 0; !(await isHere(caption)); stops++) {
            // Twelve presses of Tab are allowed between two lines. If the caption has not come by
            // then, the test stops and names it instead of going round the page for ever.
            expect(stops, `${caption} is passed`).toBeLessThan(12);
            await page.keyboard.press('Tab');
          }
          // A single text goes straight into the field or the closed list. An array stands for a
          // field whose choices have to be opened first.
          if (typeof text === 'string') await type(page, text);
          else {
            // Only text[0] is typed here, so by keys a line can make one choice, as ['Tuesday']
            // does.
            await page.keyboard.press('Enter');
            await type(page, text[0]);
            for (const key of ['Enter', 'Space', 'Enter']) await page.keyboard.press(key);
            // he types on while the list closes
            await page.waitForTimeout(90);
            // The field must have the focus back, since the search for the next caption goes on
            // from here.
            expect(await isHere(caption)).toBe(true);
          }
        }
        // The papers have no line for radio buttons, so the first one is taken where a form has
        // them.
        const mark = form.form.locator('[role=radiogroup] input');
        if (await mark.count()) await mark.first().check();
        for (const field of await form.form.locator('app-form-field:has(.velmo-star):has([type=file])').all()) {
          // Takes the ending from what the field accepts: ".pdf,.png" gives paper.pdf. The
          // fallbacks to an empty text and an empty array keep a missing attribute from throwing.
          const [type] = ((await field.locator('input').first().getAttribute('accept')) ?? '').match(/pdf|png/) ?? [];
          const paper = { name: `paper.${type}`, mimeType: 'application/pdf', buffer: Buffer.from('paper') };
          await field.locator('input[type=file]').setInputFiles(paper);
          const date = field.getByRole('textbox', { name: labels.expiryDate });
          // Not every paper asks for a date of expiry; without one there is nothing to confirm.
          if (!(await date.count())) continue;
          // The keys that follow go to the focused element, so the page itself has to move the
          // focus to the date after the file was chosen.
          await expect(date).toBeFocused();
          await page.keyboard.type(`1/2/${year}`, { delay: 90 });
          await field.locator('app-file-date-field > ion-button').click();
        }
        await form.form.getByRole('checkbox').check();
        // Waits until nothing in the form is loading before it is submitted.
        await expect(form.form.locator('ion-spinner')).toHaveCount(0);
        await form.submit();
        // The dialog is awaited first, because the calls are read once and without a retry.
        await expect(dialog(page)).toBeVisible();
        const [{ body }] = await office.calls(`${client}.createOrModifyOrRenewRequest`);
        // Only the properties named in sent are compared, others in the body may differ. Arrays
        // have to match as a whole. The time typed as 14:05 has to arrive as " 02:05 PM".
        expect(body).toMatchObject(sent);
      });
}

test('what is typed before the choices are there counts, and what only passes changes nothing', async ({
  office,
  page,
}) => {
  await office.open(page, '/services/forms/4/15/new-event', { as: 'institute', language: 'en' });
  const form = new Form(page);
  const { keyboard } = page;
  // Locators are looked up anew at each use, so these helpers stay valid when the form is rendered
  // again.
  const list = (caption: string) => form.form.getByRole('combobox', { name: caption });
  const chosen = (caption: string) => list(caption).locator(':checked');
  await form.pick('Activity Place of Residence', 'Mosque');
  await list('Region').focus();
  await type(page, 'Al Marsa');
  // Has to be in place before Tab leaves the region, or the mosques might arrive before one is
  // typed.
  const answer = await office.hold('LookupsClient.getMosquesByRegionId');
  await keyboard.press('Tab');
  await expect(list('Mosque Name / No.')).toBeFocused();
  // Typed while the mosques are still held back. The text has to be kept and matched once they
  // arrive.
  await type(page, 'al noor');
  await keyboard.press('Tab');
  // Goes into the start date, still before the answer, so the late list must not disturb a field
  // further on either. No year has a 31 February.
  await type(page, `31/2/${year}`);
  await answer();
  await expect(chosen('Mosque Name / No.')).toHaveText('Al Noor Mosque - Al Marsa');
  await expect(list('Mosque Name / No.')).toHaveAttribute('aria-invalid', 'false');

  await list('Region').focus();
  // Down and up again passes a neighbour and ends on the same region. Had the passing counted as a
  // choice, the mosque would be lost.
  await keyboard.press('ArrowDown');
  await keyboard.press('ArrowUp');
  await keyboard.press('Tab');
  await expect(chosen('Mosque Name / No.')).toHaveText('Al Noor Mosque - Al Marsa');
  // what is not there is not taken for something else, nor for a wish to have nothing
  await type(page, 'al nook');
  // "al nook" differs from "Al Noor" in its last letter only, so a match on the first few letters
  // would wrongly accept it.
  await keyboard.press('Tab');
  await expect(chosen('Mosque Name / No.')).toHaveText('Al Noor Mosque - Al Marsa');
  await expect(list('Mosque Name / No.')).toHaveAccessibleDescription(/al nook – Please choose from the list/);

  // a day that does not exist stays where it was typed
  const day = form.field('Activity Start Date');
  await expect(day).toHaveValue(`31/2/${year}`);
  await expect(day).toHaveAccessibleDescription(/valid date/);
  const end = form.field('Activity End Date');
  // Read as 2020 this day is over, so it is refused with another message than a day that does not
  // exist, and it too stays as typed.
  await end.fill('1/1/20');
  await end.press('Tab');
  await expect(end).toHaveValue('1/1/20');
  await expect(end).toHaveAccessibleDescription(/later day/);
  // A year of two digits is completed on leaving the field: with 2031, "1/2/31" becomes
  // "01/02/2031".
  await day.fill(`1/2/${year - 2000}`);
  await day.press('Tab');
  await expect(day).toHaveValue(`01/02/${year}`);
  await expect(day).toHaveAttribute('aria-invalid', 'false');
  // its symbol opens the wheels
  await form.setDate('Activity Start Date', 'March');
  // Only the month was given to the wheels, so day and year have to stay as they were.
  await expect(day).toHaveValue(`01/03/${year}`);
});

test('a long list opens as the one that can be searched, by a click and by keys', async ({ office, page }) => {
  await office.open(page, '/services/forms/4/16/new-recruitment', { as: 'institute', language: 'en' });
  const { keyboard } = page;
  const nationality = page.getByRole('combobox', { name: 'Nationality' });
  const list = page.locator('ion-modal');
  // Only the first way names the field. The two by keys work on the focused element and rely on
  // the round before having returned the focus.
  const ways: [open: () => Promise<unknown>, typed: string, chosen: string][] = [
    [() => nationality.click(), 'arabia', 'Saudi Arabia'],
    [() => keyboard.press('Alt+ArrowDown'), 'jordan', 'Jordan'],
    [() => keyboard.press('Space'), 'oman', 'Oman'],
  ];
  for (const [open, typed, chosen] of ways) {
    await open();
    // "arabia" has to find "Saudi Arabia", so the search also matches inside a name.
    await type(page, typed);
    await keyboard.press('Enter');
    await keyboard.press('Enter');
    await expect(nationality).toBeFocused();
    await expect(nationality.locator(':checked')).toHaveText(chosen);
    // The next round may only begin when the old list has left the page.
    await expect(list).toHaveCount(0);
  }
  // the arrows go on from what was typed
  await type(page, 'united');
  await keyboard.press('ArrowDown');
  // Read once and kept, because which country follows depends on the list. It only has to be
  // another one that begins with "United".
  const next = await nationality.locator(':checked').textContent();
  expect(next).toMatch(/^United /);
  await keyboard.press('Tab');
  // Leaving the field must keep what the arrow chose and not go back to the match of the typed
  // text.
  await expect(nationality.locator(':checked')).toHaveText(next!);
  await expect(nationality).toHaveAttribute('aria-invalid', 'false');
});

test('a list of choices is asked for again when somebody opens it, and a filter waits for a day', async ({
  office,
  page,
}) => {
  // Set before the page opens, so that the first request for the choices fails.
  await office.fault('LookupsClient.getAllTranslatedOptionSetByEntityName', 'failed');
  await office.open(page, '/friday-sermon', { language: 'en' });
  const form = new Form(page);
  await openFilter(page);
  const category = form.form.getByRole('combobox', { name: 'Category' });
  await category.focus();
  const lists = () => office.calls('LookupsClient.getAllTranslatedOptionSetByEntityName');
  await office.fault('LookupsClient.getAllTranslatedOptionSetByEntityName', 'failed');
  // Still one request: the focus alone does not ask again.
  expect(await lists()).toHaveLength(1);
  await category.press('ArrowDown');
  await closeDialog(page);
  await expect(category).toBeFocused();
  // Opening the list has asked a second time, and that failed too, hence the dialog that was
  // closed.
  expect(await lists()).toHaveLength(2);
  await category.press('ArrowDown');
  // No new fault was set before this third attempt, so the choices arrive and the number of
  // options changes.
  await expect(category.getByRole('option')).not.toHaveCount(1);

  const asked = () => office.calls('FridayKhotbaClient.filterFridayKhotba');
  const day = form.field('Sermon Date');
  await day.fill('30/2/2026');
  await day.press('Enter');
  await expect(day).toHaveAccessibleDescription(/valid date/);
  // The message is awaited first, so Enter has been dealt with by the time the calls are counted.
  // A day that does not exist must not start a search.
  expect(await asked()).toEqual([]);
  await day.fill('27/2/2026');
  await day.press('Enter');
  await expect.poll(asked).toHaveLength(1);
});

test('what a list has refused is over once something else is on offer, or the filter is reset', async ({
  office,
  page,
}) => {
  const { keyboard } = page;
  // Ionic keeps earlier pages in the DOM, so only the visible filter belongs to the present page.
  const list = (caption: string) => page.locator('app-filter:visible').getByRole('combobox', { name: caption });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  // Types something the list does not have and leaves the field, which has to show the refused
  // text with the hint.
  const refuse = async (caption: string, text: string) => {
    await list(caption).focus();
    await type(page, text);
    await keyboard.press('Tab');
    await expect(list(caption)).toHaveAccessibleDescription(`${text} – Please choose from the list`);
  };
  await office.open(page, '/prayer-time', { language: 'en' });
  await openFilter(page);
  // The city chosen at the start is remembered, as Reset has to bring it back and not just clear
  // the message.
  const city = await list('City').locator(':checked').textContent();
  await refuse('City', 'London');
  await press('Reset');
  await expect(list('City')).toHaveAttribute('aria-invalid', 'false');
  await expect(list('City').locator(':checked')).toHaveText(city!);

  await turnTo(page, '/fatwa-archive');
  await openFilter(page.locator('app-fatwa-archive'));
  await list('Main Category').selectOption({ index: 1 });
  await refuse('Sub Category', 'xyz');
  // Another main category puts other sub categories on offer, so the refusal of "xyz" no longer
  // applies.
  await list('Main Category').selectOption({ index: 2 });
  await expect(list('Sub Category')).toHaveAttribute('aria-invalid', 'false');

  await turnTo(page, '/list-of-mosques-and-search-mosque');
  await openFilter(page.locator('app-list-of-mosques-and-search-mosque'));
  await list('Region').selectOption('Al Marsa');
  await refuse('Region', 'reg');
  const asked = () => office.calls('MosqueClient.filterMosque');
  // The page may have asked for mosques already, so only the difference counts: the button must
  // send the user back to the refused region and start no search.
  const { length } = await asked();
  await press('Nearest Mosque');
  await expect(list('Region')).toBeFocused();
  expect(await asked()).toHaveLength(length);
});

test.describe('on a tablet', () => {
  // Overrides the settings at the top of the file for this group only.
  test.use({ hasTouch: true, viewport: { width: 820, height: 1180 } });

  test('a form that was begun with a finger goes on with keys, and with a finger again', async ({ office, page }) => {
    await office.open(page, '/services/forms/4/16/new-recruitment', { as: 'institute', language: 'en' });
    const form = new Form(page);
    const chosen = (name: string) => page.getByRole('combobox', { name }).locator(':checked');
    await form.type({ 'Full Name On Passport': 'Maryam Saleh' });
    await form.pick('Nationality', 'Jordan');
    await form.turn('Gender', 'Female');

    // The focus is set by hand here, because the steps before it were made by touch. From here on
    // Tab leads from field to field.
    await page.getByRole('button', { name: /^Gender/ }).focus();
    await page.keyboard.press('Tab');
    await expect(form.field('Date of Birth')).toBeFocused();
    await type(page, '12 May 1990');
    await page.keyboard.press('Tab');
    await type(page, 'married');
    await page.keyboard.press('Tab');
    await expect(form.field('Date of Birth')).toHaveValue('12/05/1990');
    // What was chosen by touch has to outlast the change to keys, next to what was typed.
    for (const [name, choice] of [
      ['Nationality', 'Jordan'],
      ['Gender', 'Female'],
      ['Marital Status', 'Married'],
    ])
      await expect(chosen(name)).toHaveText(choice);

    // After the keys, a click has to open the list with its Confirm button again.
    await page.getByRole('combobox', { name: 'Nationality' }).click();
    const list = page.locator('ion-modal');
    await list.getByText('Oman', { exact: true }).click();
    await list.getByRole('button', { name: 'Confirm' }).click();
    await expect(list).toHaveCount(0);
    await expect(chosen('Nationality')).toHaveText('Oman');
  });
});
