import type { Page } from '@playwright/test';
import ar from '../public/assets/i18n/ar.json' with { type: 'json' };
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form, openFilter } from './form';

// A device with mouse and keyboard, and without a touch screen.
test.use({ hasTouch: false, viewport: { width: 1280, height: 800 } });
test.slow();

const year = new Date().getFullYear() + 1;
const toMarchDate = (day: number) => `${year}-03-0${day}T08:00:00.000Z`;
const id = expect.stringMatching(/^[\da-f-]{36}$/);

/**
 * A field that the user fills in: the key of its label, the text to enter, and the text in the Arabic app if it
 * differs. An array stands for a field with several options.
 */
type FieldInput = [labelKey: keyof typeof en.forms.labels, text: string | string[], arabicText?: string | string[]];

/** Request forms, with the fields that the user fills in and the values that the API must receive. */
const requestForms: Record<
  string,
  {
    as: 'institute' | 'charity';
    path: string;
    fieldInputs: FieldInput[];
    client: string;
    expectedBody: Record<string, unknown>;
  }
> = {
  'event in a mosque': {
    as: 'institute',
    path: '/services/forms/4/15/new-event',
    client: 'IslamicInstitutionEventEstablishmentClient',
    fieldInputs: [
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
    expectedBody: {
      activityType: 266990000,
      lectureLanguage: 266990001,
      activityPlace: 266990000,
      region: id,
      mosqueNameNumber: id,
      activityStartDate: toMarchDate(1),
      activityEndDate: toMarchDate(5),
      activityDays: ['4'],
      activityStartTime: ' 09:30 AM',
      activityEndTime: ' 02:05 PM',
      target: 266990002,
      advertisementType: [266990001],
      mobileNumber: '0501234567',
    },
  },
  'new teacher': {
    as: 'institute',
    path: '/services/forms/4/16/new-recruitment',
    client: 'IslamicInstitutionsEmployeeRecruitmentsClient',
    fieldInputs: [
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
    expectedBody: {
      nationality: id,
      gender: 266990001,
      dateOfBirth: '1990-05-12T08:00:00.000Z',
      maritalStatus: 266990001,
    },
  },
};

/** Types a character every 90 ms without waiting for the page, like a fast typist. */
async function typeText(page: Page, text: string) {
  for (const character of text) {
    await page.waitForTimeout(90);
    if (/[ -~]/.test(character)) await page.keyboard.press(character === ' ' ? 'Space' : character);
    // Inserts the character with a script, because Playwright cannot press Arabic keys.
    else
      await page.evaluate((key) => {
        const focusedElement = document.activeElement!;
        const keyEvent = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
        if (!focusedElement.matches('input:not([type=search]), textarea')) focusedElement.dispatchEvent(keyEvent);
        else document.execCommand('insertText', false, key);
      }, character);
  }
}

for (const language of ['en', 'ar'] as const) {
  const { labels, buttons } = { ar, en }[language].forms;
  const getLabel = (name: FieldInput[0]) => String(labels[name]).trim();

  for (const [name, { as, path, fieldInputs, client, expectedBody }] of Object.entries(requestForms))
    for (const inputMethod of ['with the keyboard alone', 'with the mouse'])
      test(`an institute fills in a request form ${inputMethod} and submits it (${name}, ${language})`, async ({
        backOffice,
        page,
      }) => {
        await backOffice.openApp(page, path, { as, language });
        const buttonLabels = {
          select: buttons.select.label,
          confirm: buttons.confirm.label,
          submit: buttons.submit.label,
        };
        const form = new Form(page, buttonLabels);
        await form.root.getByRole('textbox').first().waitFor();
        const hasFocus = (caption: string) =>
          page.evaluate((name) => {
            const { ariaLabel, localName } = document.activeElement!;
            return ariaLabel?.trim() === name || (localName === 'button' && ariaLabel?.startsWith(`${name} `));
          }, caption);
        for (const [key, english, arabic = english] of fieldInputs) {
          const caption = getLabel(key);
          const text = language === 'ar' ? arabic : english;
          if (inputMethod === 'with the mouse') {
            const isTyped = await form.field(caption).count();
            if (isTyped) await form.fill({ [caption]: String(text) });
            else await form.selectInDropdown(caption, ...[text].flat());
            continue;
          }
          for (let tabStops = 0; !(await hasFocus(caption)); tabStops++) {
            expect(tabStops, `the Tab key reaches the field ${caption}`).toBeLessThan(12);
            await page.keyboard.press('Tab');
          }
          if (typeof text === 'string') await typeText(page, text);
          else {
            await page.keyboard.press('Enter');
            await typeText(page, text[0]);
            for (const key of ['Enter', 'Space', 'Enter']) await page.keyboard.press(key);
            // A fast typist presses the next key after 90 ms. By then, the field must have the focus again.
            await page.waitForTimeout(90);
            expect(await hasFocus(caption)).toBe(true);
          }
        }
        const radioButtons = form.root.locator('[role=radiogroup] input');
        if (await radioButtons.count()) await radioButtons.first().check();
        for (const field of await form.root.locator('app-form-field:has(.velmo-star):has([type=file])').all()) {
          const [type] = ((await field.locator('input').first().getAttribute('accept')) ?? '').match(/pdf|png/) ?? [];
          const file = { name: `paper.${type}`, mimeType: 'application/pdf', buffer: Buffer.from('paper') };
          await field.locator('input[type=file]').setInputFiles(file);
          const date = field.getByRole('textbox', { name: labels.expiryDate });
          if (!(await date.count())) continue;
          await expect(date).toBeFocused();
          await page.keyboard.type(`1/2/${year}`, { delay: 90 });
          await field.locator('app-file-date-field > ion-button').click();
        }
        await form.root.getByRole('checkbox').check();
        await expect(form.root.locator('ion-spinner')).toHaveCount(0);
        await form.submit();
        await expect(dialog(page)).toBeVisible();
        const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
        expect(body).toMatchObject(expectedBody);
      });
}

test('text that the user types into a select selects the matching option as soon as the options have loaded', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/4/15/new-event', { as: 'institute', language: 'en' });
  const form = new Form(page);
  const { keyboard } = page;
  const list = (caption: string) => form.root.getByRole('combobox', { name: caption });
  const selectedOption = (caption: string) => list(caption).locator(':checked');
  await form.selectInDropdown('Activity Place of Residence', 'Mosque');
  await list('Region').focus();
  await typeText(page, 'Al Marsa');
  const releaseMosques = await backOffice.delayResponse('LookupsClient.getMosquesByRegionId');
  await keyboard.press('Tab');
  await expect(list('Mosque Name / No.')).toBeFocused();
  await typeText(page, 'al noor');
  await keyboard.press('Tab');
  await typeText(page, `31/2/${year}`);
  await releaseMosques();
  await expect(selectedOption('Mosque Name / No.')).toHaveText('Al Noor Mosque - Al Marsa');
  await expect(list('Mosque Name / No.')).toHaveAttribute('aria-invalid', 'false');

  await list('Region').focus();
  await keyboard.press('ArrowDown');
  await keyboard.press('ArrowUp');
  await keyboard.press('Tab');
  await expect(selectedOption('Mosque Name / No.')).toHaveText('Al Noor Mosque - Al Marsa');
  // Text without a matching option neither selects another option nor clears the field.
  await typeText(page, 'al nook');
  await keyboard.press('Tab');
  await expect(selectedOption('Mosque Name / No.')).toHaveText('Al Noor Mosque - Al Marsa');
  await expect(list('Mosque Name / No.')).toHaveAccessibleDescription(/al nook – Please choose from the list/);

  // The field keeps a date that does not exist, so that the user can correct it.
  const day = form.field('Activity Start Date');
  await expect(day).toHaveValue(`31/2/${year}`);
  await expect(day).toHaveAccessibleDescription(/valid date/);
  const end = form.field('Activity End Date');
  await end.fill('1/1/20');
  await end.press('Tab');
  await expect(end).toHaveValue('1/1/20');
  await expect(end).toHaveAccessibleDescription(/later day/);
  await day.fill(`1/2/${year - 2000}`);
  await day.press('Tab');
  await expect(day).toHaveValue(`01/02/${year}`);
  await expect(day).toHaveAttribute('aria-invalid', 'false');
  // The icon of the field opens the date picker.
  await form.setDate('Activity Start Date', 'March');
  await expect(day).toHaveValue(`01/03/${year}`);
});

test('a select with many options opens a searchable dropdown by click and by keyboard', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/4/16/new-recruitment', { as: 'institute', language: 'en' });
  const { keyboard } = page;
  const nationality = page.getByRole('combobox', { name: 'Nationality' });
  const list = page.locator('ion-modal');
  const inputCases: [open: () => Promise<unknown>, typed: string, selectedOption: string][] = [
    [() => nationality.click(), 'arabia', 'Saudi Arabia'],
    [() => keyboard.press('Alt+ArrowDown'), 'jordan', 'Jordan'],
    [() => keyboard.press('Space'), 'oman', 'Oman'],
  ];
  for (const [open, typed, selectedOption] of inputCases) {
    await open();
    await typeText(page, typed);
    await keyboard.press('Enter');
    await keyboard.press('Enter');
    await expect(nationality).toBeFocused();
    await expect(nationality.locator(':checked')).toHaveText(selectedOption);
    await expect(list).toHaveCount(0);
  }
  // The arrow keys move on from the option that the user has selected by typing.
  await typeText(page, 'united');
  await keyboard.press('ArrowDown');
  const next = await nationality.locator(':checked').textContent();
  expect(next).toMatch(/^United /);
  await keyboard.press('Tab');
  await expect(nationality.locator(':checked')).toHaveText(next!);
  await expect(nationality).toHaveAttribute('aria-invalid', 'false');
});

test('if the options of a select have failed to load, they load again when the user opens the select', async ({
  backOffice,
  page,
}) => {
  await backOffice.mockResponse('LookupsClient.getAllTranslatedOptionSetByEntityName', 'serverError');
  await backOffice.openApp(page, '/friday-sermon', { language: 'en' });
  const form = new Form(page);
  await openFilter(page);
  const category = form.root.getByRole('combobox', { name: 'Category' });
  await category.focus();
  const getOptionCalls = () => backOffice.getCalls('LookupsClient.getAllTranslatedOptionSetByEntityName');
  await backOffice.mockResponse('LookupsClient.getAllTranslatedOptionSetByEntityName', 'serverError');
  expect(await getOptionCalls()).toHaveLength(1);
  await category.press('ArrowDown');
  await closeDialog(page);
  await expect(category).toBeFocused();
  expect(await getOptionCalls()).toHaveLength(2);
  await category.press('ArrowDown');
  await expect(category.getByRole('option')).not.toHaveCount(1);

  const getCalls = () => backOffice.getCalls('FridayKhotbaClient.filterFridayKhotba');
  const day = form.field('Sermon Date');
  await day.fill('30/2/2026');
  await day.press('Enter');
  await expect(day).toHaveAccessibleDescription(/valid date/);
  expect(await getCalls()).toEqual([]);
  await day.fill('27/2/2026');
  await day.press('Enter');
  await expect.poll(getCalls).toHaveLength(1);
});

test('the error message about an unknown option disappears when the user resets the filter or the options change', async ({
  backOffice,
  page,
}) => {
  const { keyboard } = page;
  const list = (caption: string) => page.locator('app-filter:visible').getByRole('combobox', { name: caption });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const typeInvalidOption = async (caption: string, text: string) => {
    await list(caption).focus();
    await typeText(page, text);
    await keyboard.press('Tab');
    await expect(list(caption)).toHaveAccessibleDescription(`${text} – Please choose from the list`);
  };
  await backOffice.openApp(page, '/prayer-time', { language: 'en' });
  await openFilter(page);
  const city = await list('City').locator(':checked').textContent();
  await typeInvalidOption('City', 'London');
  await press('Reset');
  await expect(list('City')).toHaveAttribute('aria-invalid', 'false');
  await expect(list('City').locator(':checked')).toHaveText(city!);

  await navigate(page, '/fatwa-archive');
  await openFilter(page.locator('app-fatwa-archive'));
  await list('Main Category').selectOption({ index: 1 });
  await typeInvalidOption('Sub Category', 'xyz');
  await list('Main Category').selectOption({ index: 2 });
  await expect(list('Sub Category')).toHaveAttribute('aria-invalid', 'false');

  await navigate(page, '/list-of-mosques-and-search-mosque');
  await openFilter(page.locator('app-list-of-mosques-and-search-mosque'));
  await list('Region').selectOption('Al Marsa');
  await typeInvalidOption('Region', 'reg');
  const getCalls = () => backOffice.getCalls('MosqueClient.filterMosque');
  const { length } = await getCalls();
  await press('Nearest Mosque');
  await expect(list('Region')).toBeFocused();
  expect(await getCalls()).toHaveLength(length);
});

test.describe('Tablet with a keyboard', () => {
  test.use({ hasTouch: true, viewport: { width: 820, height: 1180 } });

  test('a user can switch between touch and keyboard while filling in a form', async ({ backOffice, page }) => {
    await backOffice.openApp(page, '/services/forms/4/16/new-recruitment', { as: 'institute', language: 'en' });
    const form = new Form(page);
    const selectedOption = (name: string) => page.getByRole('combobox', { name }).locator(':checked');
    await form.fill({ 'Full Name On Passport': 'Maryam Saleh' });
    await form.selectInDropdown('Nationality', 'Jordan');
    await form.selectInPicker('Gender', 'Female');

    await page.getByRole('button', { name: /^Gender/ }).focus();
    await page.keyboard.press('Tab');
    await expect(form.field('Date of Birth')).toBeFocused();
    await typeText(page, '12 May 1990');
    await page.keyboard.press('Tab');
    await typeText(page, 'married');
    await page.keyboard.press('Tab');
    await expect(form.field('Date of Birth')).toHaveValue('12/05/1990');
    for (const [name, choice] of [
      ['Nationality', 'Jordan'],
      ['Gender', 'Female'],
      ['Marital Status', 'Married'],
    ])
      await expect(selectedOption(name)).toHaveText(choice);

    await page.getByRole('combobox', { name: 'Nationality' }).click();
    const list = page.locator('ion-modal');
    await list.getByText('Oman', { exact: true }).click();
    await list.getByRole('button', { name: 'Confirm' }).click();
    await expect(list).toHaveCount(0);
    await expect(selectedOption('Nationality')).toHaveText('Oman');
  });
});
