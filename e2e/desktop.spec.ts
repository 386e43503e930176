/*
 * Fills in request forms with keyboard and mouse and compares the result with the request body
 * that the API receives. The entries of requestForms are combined with two input methods and two
 * languages into generated tests, and the other tests check timing and focus in single fields.
 * With the keyboard, pressUntil moves the focus to a field and fillFocusedField then chooses the
 * keys by the type of the focused element. These helpers share no variables, only the focus of the
 * page, so their order matters.
 */
import type { Locator, Page } from '@playwright/test';
import ar from '../public/assets/i18n/ar.json' with { type: 'json' };
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, test } from './fixtures';
import { dialog, Form, typeOption } from './form';

// A device with mouse and keyboard, and without a touch screen.
test.use({ hasTouch: false, viewport: { width: 1280, height: 800 } });
// Triples the timeout, because a form with many fields needs hundreds of key presses.
test.slow();

/**
 * Dates in the next year are in the future on any day on which the tests run.
 */
const year = new Date().getFullYear() + 1;
/**
 * Accepts days from 1 to 9 only, because the leading zero is part of the template: 5 becomes
 * "-03-05", but 12 would become "-03-012".
 */
const toMarchDate = (day: number) => `${year}-03-0${day}T08:00:00.000Z`;
/**
 * The test knows the name of a region or a mosque but not its id, so it checks only the format.
 */
const id = expect.stringMatching(/^[\da-f-]{36}$/);

/**
 * A field that the user fills in: the key of its label, the text or option to enter, and the text in the Arabic app if
 * it differs. An array contains the values of a date or time picker, one for each column.
 */
type FieldInput = [labelKey: keyof typeof en.forms.labels, text: string | string[], arabicText?: string | string[]];

/** Request forms, with the fields that the user fills in and the values that the API must receive. */
const requestForms: Record<
  string,
  {
    as: 'institute' | 'charity';
    path: string;
    /**
     * The order must be that of the form, because the keyboard test only moves forward with Tab.
     * It also matters for fields that depend on others, such as a mosque on its region.
     */
    fieldInputs: FieldInput[];
    client: string;
    /**
     * Lists only a part of the request. Properties that are missing here are not compared.
     */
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
      ['activityStartDate', ['1', 'March', `${year}`], ['1', 'مارس', `${year}`]],
      ['activityEndDate', ['5', 'March', `${year}`], ['5', 'مارس', `${year}`]],
      ['activityDays', 'Tuesday', 'الثلاثاء'],
      ['activityTimeFrom', ['9', '30', 'AM'], ['9', '30', 'ص']],
      ['activityTimeTo', ['2', '05', 'PM'], ['2', '05', 'م']],
      ['activitySite', 'The large hall', 'القاعة الكبرى'],
      ['targetAudience', 'Youth', 'الشباب'],
      ['activityAnnouncement', 'Leaflets', 'مطبوعات'],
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
      ['dateOfBirth', ['12', 'May', '1990'], ['12', 'مايو', '1990']],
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

/** Types a text into a text field or a picker column. */
async function typeText(page: Page, text: string) {
  // A single character outside printable ASCII is enough, so "شارع 12" counts as Arabic as a
  // whole.
  const isArabic = /[^ -~]/.test(text);
  if (!isArabic) return page.keyboard.type(text);
  // Playwright cannot press Arabic keys.
  const isPickerColumn = await page.evaluate(() => document.activeElement!.role === 'slider');
  // insertText changes a text field without any key events. A picker column has no text to insert
  // into, so it gets one keydown event for each character instead.
  if (!isPickerColumn) return page.keyboard.insertText(text);
  return page.evaluate((keys) => {
    for (const key of keys) document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  }, text);
}

/** Presses a key until the focused element matches a condition. */
async function pressUntil(page: Page, key: string, description: string, isReached: () => Promise<boolean>) {
  // Checks the condition before the first key, so nothing is pressed if it is already true.
  // Without the limit, a missing option would keep the loop running until the test times out, with
  // a less helpful message.
  for (let keyPresses = 0; !(await isReached()); keyPresses++) {
    expect(keyPresses, description).toBeLessThan(300);
    await page.keyboard.press(key);
  }
}

/**
 * Reads the state once and does not wait, which suits the loop in pressUntil.
 */
const isFocused = (element: Locator) => element.evaluate((candidate) => candidate === document.activeElement);

/** Fills in the focused field with the keyboard alone. */
async function fillFocusedField(page: Page, input: string | string[]) {
  // The locator is evaluated again at each use and therefore follows the focus. It means the field
  // only as long as the focus stays there.
  const field = page.locator(':focus');
  const type = await field.evaluate(({ localName }) => localName);
  if (type === 'select') {
    const isArabic = /[^ -~]/.test(String(input));
    const selectedOption = field.locator(':checked');
    if (!isArabic) {
      // The options of some fields load when the user has selected an option in another field.
      await field.locator('option', { hasText: String(input) }).waitFor({ state: 'attached' });
      // Runs after the option has been attached, because the text cannot match an option that has
      // not loaded.
      await typeOption(page, String(input));
      await expect(selectedOption).toHaveText(String(input));
      return;
    }
    // Arabic options are reached with the arrow key, as their letters cannot be pressed. The
    // search only goes down, so the option must be below the current one.
    const isSelected = async () => (await selectedOption.textContent())!.trim() === input;
    await pressUntil(page, 'ArrowDown', `the select has the option ${input}`, isSelected);
    return;
  }
  // What is neither a select nor a button is a text field, and the text goes directly into it.
  if (type !== 'button') {
    await typeText(page, String(input));
    return;
  }
  // Holds on to the element itself, because the locator above points into the modal as soon as the
  // focus moves there. The last check needs the original button.
  const opener = await field.elementHandle();
  await page.keyboard.press('Enter');
  const modal = page.locator('ion-modal');
  // For a button, a string is the name of an option in a list with checkboxes, and an array
  // contains the values of picker columns.
  if (typeof input === 'string') {
    const option = modal.getByRole('checkbox', { name: input, exact: true });
    // The Tab key must not be pressed before the options are displayed.
    await option.waitFor();
    await pressUntil(page, 'Tab', `the Tab key reaches the option ${input}`, () => isFocused(option));
    // Space ticks the option but leaves the list open. The focus then has to reach the confirm
    // button, which the Enter key below activates.
    await page.keyboard.press('Space');
    const confirm = modal.locator('ion-footer ion-button');
    await pressUntil(page, 'Tab', 'the Tab key reaches the button "Confirm"', () => isFocused(confirm));
  } else {
    for (const [column, text] of input.entries()) {
      // The first column has the focus when the picker opens, so Tab is needed only from the
      // second one on.
      if (column > 0) await page.keyboard.press('Tab');
      await expect(modal.getByRole('slider').nth(column)).toBeFocused();
      // An empty string presses no key and leaves the column at its value. The expiry dates below
      // use this for the month.
      await typeText(page, text);
    }
  }
  // Closes both kinds of modal: on the confirm button of a list, or directly from the last picker
  // column.
  await page.keyboard.press('Enter');
  await expect(modal).toHaveCount(0);
  // The focus must return to the button that opened the modal, or the next search with Tab would
  // start at the wrong place.
  expect(await opener!.evaluate((element) => element === document.activeElement), 'the field is focused').toBe(true);
}

test('a user types a region and a mosque without waiting for the app', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/7/21/new-contract', { as: 'donor', language: 'en' });
  const form = new Form(page);
  // Creating a locator does not search the page yet, so the one for the mosque can exist before
  // its field does.
  const [region, mosque] = ['Region', 'Mosque'].map((name) => form.root.getByRole('combobox', { name }));
  await region.focus();
  await typeOption(page, 'Al Tilal');
  // The field for the mosque appears only after the selection of a region. Its options load later.
  await mosque.waitFor();
  // If Tab came before the new field exists, the focus would go past it to another field.
  await page.keyboard.press('Tab');
  await expect(region.locator(':checked')).toHaveText('Al Tilal');
  // Waits for the options of the selected region. The array must match options in this order, but
  // others may stand between them.
  await expect(mosque.locator('option')).toContainText(['Select', 'Al Noor Mosque - Al Tilal']);
  await expect(mosque).toBeFocused();
  await typeOption(page, 'Al Salam');
  await expect(mosque.locator(':checked')).toHaveText('Al Salam Mosque - Al Tilal');
  // Nobody has typed this value; the form takes it from the selected mosque.
  await expect(form.field('Mosque Type')).toHaveValue('Mosque');
});

test('a click beside a list with several options keeps the selected ones, and the Escape key discards them', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/4/15/new-event', { as: 'institute', language: 'en' });
  const field = page.getByRole('button', { name: 'Days Holding The Activity' });
  const modal = page.locator('ion-modal');
  const selectDay = async (day: string) => {
    await field.click();
    // Ionic ignores clicks beside the list until its heading has the focus.
    await expect(modal.getByRole('heading')).toBeFocused();
    await modal.getByText(day).click();
  };
  await selectDay('Tuesday');
  // A point on the page outside the list. The click closes the list in the same way as a
  // confirmation, so Tuesday has to remain.
  await page.mouse.click(100, 400);
  await expect(modal).toHaveCount(0);
  await expect(field).toContainText('Tuesday');
  await selectDay('Friday');
  await page.keyboard.press('Escape');
  await expect(modal).toHaveCount(0);
  // Friday was ticked in the same way as Tuesday, so the difference comes from the Escape key
  // alone.
  await expect(field).not.toContainText('Friday');
});

test('a form keeps input that follows directly after the selection of a region', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/7/21/new-contract', { as: 'donor', language: 'en' });
  const form = new Form(page);
  const region = form.root.getByRole('combobox', { name: 'Region' });
  const plotNumber = form.field('Plot Number');
  // On a slow device, the browser handles several keys before Angular renders the form again.
  await region.evaluate(
    (select: HTMLSelectElement, input: HTMLInputElement) => {
      // Two regions follow each other within one script, so the browser cannot render in between.
      // The last one, at index 4, has to win over the answer for the one at index 1.
      for (const index of [1, 4]) {
        select.selectedIndex = index;
        select.dispatchEvent(new Event('change', { bubbles: true }));
      }
      // Setting the value in a script fires no event, so Angular would not notice it without the
      // input event below.
      input.value = '214';
      input.dispatchEvent(new Event('input', { bubbles: true }));
    },
    (await plotNumber.elementHandle()) as never,
  );
  // The mosques must belong to Al Tilal, even though the options of another region were requested
  // just before.
  await expect(form.root.getByRole('combobox', { name: 'Mosque' })).toContainText('Al Noor Mosque - Al Tilal');
  await expect(region.locator(':checked')).toHaveText('Al Tilal');
  // The number was entered before the form was rendered for the new region and must not be
  // overwritten by an older value.
  await expect(plotNumber).toHaveValue('214');
});

test('a user types a date as soon as they have opened the date picker with the keyboard', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/4/16/new-recruitment', { as: 'institute', language: 'en' });
  const date = new Form(page).root.getByRole('button', { name: 'Date of Birth' });
  await date.press('Enter');
  // Even a fast typist needs this time for the next key.
  await page.waitForTimeout(200);
  // Tab moves from day to month to year. "May" is typed letter by letter, and the final Enter
  // confirms the date.
  for (const key of ['1', '2', 'Tab', 'M', 'a', 'y', 'Tab', '1', '9', '9', '0', 'Enter'])
    await page.keyboard.press(key);
  await expect(date).toHaveText('12/05/1990');
  await expect(date).toBeFocused();
});

for (const language of ['en', 'ar'] as const) {
  // The tests find the fields by the labels in the translation files, so a changed translation
  // needs no change here.
  const { labels, buttons } = { ar, en }[language].forms;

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
        // Accepts a button whose label continues after the caption, for example with the selected
        // value. Other elements need exactly this label.
        const hasFocus = (caption: string) =>
          page.evaluate((name) => {
            const { ariaLabel, localName } = document.activeElement!;
            return ariaLabel?.trim() === name || (localName === 'button' && !!ariaLabel?.startsWith(`${name} `));
          }, caption);
        // Values without Arabic text are the same in both languages.
        for (const [key, english, arabic = english] of fieldInputs) {
          const caption = String(labels[key]).trim();
          const input = language === 'ar' ? arabic : english;
          if (inputMethod === 'with the keyboard alone') {
            // Starts from the current focus, which the previous field has kept or got back.
            await pressUntil(page, 'Tab', `the Tab key reaches the field ${caption}`, () => hasFocus(caption));
            await fillFocusedField(page, input);
          } else if (Array.isArray(input)) await form.setDate(caption, ...input);
          else if (await form.field(caption).count()) await form.fill({ [caption]: input });
          else await form.selectInDropdown(caption, input);
        }
        const radioButtons = form.root.locator('[role=radiogroup] input');
        // Radio buttons are not part of fieldInputs. Any answer will do, so the first one is
        // selected if the form has them.
        if (await radioButtons.count()) await radioButtons.first().check();
        for (const field of await form.root.locator('app-form-field:has(.velmo-star):has([type=file])').all()) {
          // The accepted types decide the file name: ".png,.jpg" results in paper.png.
          const [type] = ((await field.locator('input').first().getAttribute('accept')) ?? '').match(/pdf|png/) ?? [];
          const file = { name: `paper.${type}`, mimeType: 'application/pdf', buffer: Buffer.from('paper') };
          await field.locator('input[type=file]').setInputFiles(file);
          const date = field.getByRole('button', { name: labels.expiryDate });
          // Some files have no expiry date, so there is nothing more to fill in for them.
          if (!(await date.count())) continue;
          // fillFocusedField works on the focused element, so the form must move the focus to the
          // date after the upload.
          await expect(date).toBeFocused();
          // Sets day and year and skips the month, whose value does not matter here.
          await fillFocusedField(page, ['1', '', `${year}`]);
          await field.locator('app-file-date-field > ion-button').click();
        }
        await form.root.getByRole('checkbox').check();
        // No file or list may still be loading when the form is submitted.
        await expect(form.root.locator('ion-spinner')).toHaveCount(0);
        await form.submit();
        await expect(dialog(page)).toBeVisible();
        // The calls are read only after the dialog has appeared, because this line does not wait
        // for a request.
        const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
        expect(body).toMatchObject(expectedBody);
      });
}
