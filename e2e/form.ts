import { expect, type Locator, type Page } from '@playwright/test';
import { type BackOffice, waitForAnimations } from './fixtures';

/** Returns a regular expression for an accessible name that starts with `label` and continues with `suffixPattern`. */
const matchLabel = (label: string, suffixPattern: string) => {
  const escapedLabel = label.trim().replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  return new RegExp(`^${escapedLabel}${suffixPattern}`);
};

/** Returns the open message dialog. Ignores a dialog that is still closing, because the next one may already be open. */
export const dialog = (page: Page) => page.locator('app-dialog-module:not([inert])');

export async function closeDialog(page: Page, button = 'Confirm') {
  await dialog(page).getByRole('button', { name: button }).click();
  // Until the animation ends, the back button would still close this dialog.
  await expect(page.locator('app-dialog-module')).toHaveCount(0);
}

/**
 * Replaces the text of an input like the keyboard of a phone: inserts each word together with a space, and corrects the
 * last word. A single word gets no space, because it can be a password or a number.
 */
export async function typeOnPhone(input: Locator, text: string) {
  const { keyboard } = input.page();
  await input.fill('');
  const words = text.split(' ');
  const lastWord = words.pop()!;
  for (const word of words) await keyboard.insertText(`${word} `);
  await keyboard.insertText('N');
  await keyboard.press('Backspace');
  await keyboard.insertText(words.length ? `${lastWord} ` : lastWord);
}

/**
 * Types the name of an option into the focused native select. Sends all keys at once, because the browser forgets typed
 * letters after a second.
 */
export const typeOption = ({ keyboard }: Page, name: string) =>
  Promise.all([...name].map((key) => keyboard.press(key)));

/** Fills in the sign-in form with the password of the demo accounts, and submits it. */
export async function submitCredentials(page: Page, email: string) {
  const form = page.locator('app-sign-in');
  await form.getByRole('textbox', { name: 'Email' }).fill(email);
  await form.getByRole('textbox', { name: 'Password', exact: true }).fill('Velmo@2025');
  await form.getByRole('button', { name: 'Continue' }).click();
}

/** Signs a user in on the sign-in page, with their password and a one-time code. */
export async function signIn(page: Page, backOffice: BackOffice, email: string) {
  await submitCredentials(page, email);
  const codeDialog = page.locator('app-opt-validation');
  await expect(codeDialog).toBeVisible();
  const code = await backOffice.getOneTimeCode(email);
  await codeDialog.getByRole('textbox').fill(code!);
  await codeDialog.getByRole('button', { name: 'Confirm' }).click();
}

/** Matches any date that the app submits. Its time is always noon in the Emirates. */
export const anyDate = expect.stringMatching(/^\d{4}-\d\d-\d\dT08:00:00\.000Z$/);

/** Matches a list with the IDs of `count` uploaded files. */
export const anyFileIds = (count: number) => Array(count).fill(expect.any(String));

/** Closes a modal with a tap on its backdrop. */
export async function tapBackdrop(modal: Locator) {
  await modal.locator('ion-backdrop').click({ position: { x: 5, y: 5 } });
  await expect(modal).toHaveCount(0);
}

/** Closes a sheet modal by dragging it to the bottom of the screen. */
export async function swipeToClose(modal: Locator) {
  const page = modal.page();
  await expect(modal.getByRole('heading').first()).toBeFocused();
  await waitForAnimations(page);
  await page.mouse.move(200, 300);
  await page.mouse.down();
  await page.mouse.move(200, 800, { steps: 10 });
  await page.mouse.up();
  await expect(modal).toHaveCount(0);
}

/** Expands the filter of a list and waits until its fields can be used. */
export async function openFilter(list: Page | Locator) {
  await list.locator('ion-accordion > ion-item').click();
  await expect(list.locator('.accordion-expanded')).toBeVisible();
}

/** Fills in the form on the visible page. Finds each field by its label, like a user. */
export class Form {
  readonly root: Locator;
  private readonly survey: Locator;

  constructor(
    readonly page: Page,
    /** The labels of the buttons in the current language of the app. */
    private readonly buttonLabels = { select: 'Select', confirm: 'Confirm', submit: 'Submit' },
  ) {
    this.root = page.locator('ion-router-outlet form:visible:not([inert] *)');
    this.survey = page.locator('ion-modal.velmo-survey');
  }

  /** Returns the text field with this label. */
  field(fieldLabel: string) {
    const requiredOrDisabled = '( \\*)?( disabled)?$';
    return this.root.getByRole('textbox', { name: matchLabel(fieldLabel, requiredOrDisabled) });
  }

  /** Returns the button that opens the dropdown or picker with this label. */
  private getDropdownOrPickerButton(fieldLabel: string) {
    const selectedValueOrEnd = '(\\s|$)';
    return this.root.getByRole('button', { name: matchLabel(fieldLabel, selectedValueOrEnd), disabled: false }).first();
  }

  private async openDropdownOrPicker(fieldLabel: string) {
    await this.getDropdownOrPickerButton(fieldLabel).click();
  }

  /**
   * Returns the native select with this label. Returns `undefined` if the field has a button instead, as on touch
   * devices.
   */
  private async findNativeSelect(fieldLabel: string) {
    const select = this.root.locator('select').and(this.root.getByLabel(matchLabel(fieldLabel, '\\s*$')));
    await this.getDropdownOrPickerButton(fieldLabel).or(select).first().waitFor();
    const hasNativeSelect = (await select.count()) > 0;
    return hasNativeSelect ? select.first() : undefined;
  }

  /** Fills in text fields. The keys of `textsByLabel` are the labels of the fields. */
  async fill(textsByLabel: Record<string, string>) {
    // A dialog that is still closing has the focus and would receive the text.
    await expect(this.page.locator('app-dialog-module')).toHaveCount(0);
    const enabledElement = this.page.locator(':enabled');
    for (const [fieldLabel, text] of Object.entries(textsByLabel))
      await typeOnPhone(this.field(fieldLabel).and(enabledElement), text);
  }

  /** Selects an option in the picker with this label. */
  async selectInPicker(fieldLabel: string, option: string) {
    const nativeSelect = await this.findNativeSelect(fieldLabel);
    if (nativeSelect) {
      await nativeSelect.selectOption({ label: option });
      return;
    }
    await this.openDropdownOrPicker(fieldLabel);
    await this.selectAndConfirmInPicker((picker) => this.tapPickerOption(picker.getByRole('slider'), option));
  }

  private async tapPickerOption(pickerColumns: Locator, option: string) {
    await pickerColumns.getByText(option, { exact: true }).click();
  }

  /** Selects values in the open picker by calling `selectValues`, then confirms them. */
  private async selectAndConfirmInPicker(selectValues: (picker: Locator) => Promise<void>) {
    const picker = this.page.locator('ion-modal.velmo-sheet:visible').last();
    await selectValues(picker);
    await picker.getByRole('button', { name: this.buttonLabels.select, exact: true }).click();
    await expect(picker).toBeHidden();
  }

  /** Selects one or more options in the dropdown with this label. */
  async selectInDropdown(fieldLabel: string, ...options: string[]) {
    const nativeSelect = await this.findNativeSelect(fieldLabel);
    if (nativeSelect) {
      await nativeSelect.selectOption({ label: options[0] });
      return;
    }
    await this.openDropdownOrPicker(fieldLabel);
    const dropdown = this.page.locator('ion-modal:visible').filter({ has: this.page.locator('app-pick-list') });
    for (const option of options) await dropdown.getByText(option, { exact: true }).click();
    await dropdown.getByRole('button', { name: this.buttonLabels.confirm, exact: true }).click();
    await expect(dropdown).toBeHidden();
  }

  /** Searches for a place in the map field and selects the first suggestion that contains the text. */
  async selectPlace(searchText: string) {
    const field = this.root.locator('app-google-map-field');
    await typeOnPhone(field.getByRole('textbox'), searchText);
    // Closes the keyboard of a phone in other fields, but this field needs it until a place is selected.
    await this.page.keyboard.press('Enter');
    // While the user types, the field already suggests places for the beginning of the text.
    await field.locator('.velmo-choices').getByRole('button', { name: searchText }).first().click();
  }

  async checkRadio(groupLabel: string, option: string) {
    const group = this.root.getByRole('radiogroup', { name: matchLabel(groupLabel, '') });
    await group.getByRole('radio', { name: `${option} radio button`, exact: true }).check();
  }

  /** Uploads files to the field with this label. If the files need an expiry date, selects the first valid one. */
  async attachFiles(fieldLabel: string, ...fileNames: string[]) {
    const field = this.root.locator('app-form-field').filter({ hasText: fieldLabel }).first();
    const files = fileNames.map((name) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from(name) }));
    await field.locator('input[type=file]').setInputFiles(files);
    const needsExpiryDates = (await field.locator('app-file-date-field').count()) > 0;
    if (needsExpiryDates) await this.uploadFilesWithExpiryDates(field, fileNames);
    for (const name of fileNames) await expect(field.getByText(name)).toBeVisible();
    await expect(field.locator('ion-spinner')).toHaveCount(0);
  }

  private async uploadFilesWithExpiryDates(field: Locator, fileNames: string[]) {
    for (const name of fileNames) {
      await field.getByRole('button', { name: `Expiry Date ${name}` }).click();
      await this.confirmInitialPickerDate();
    }
    const uploadButton = field.getByRole('button', { name: /^Upload / });
    await uploadButton.click();
    // The uploads start when this button disappears.
    await expect(uploadButton).toHaveCount(0);
  }

  private async confirmInitialPickerDate() {
    await this.selectAndConfirmInPicker(async () => undefined);
  }

  /** Selects a time such as "9:30 AM" in the time picker with this label. */
  async setTime(fieldLabel: string, time: string) {
    const [hour, minute, period] = time.split(/[: ]/);
    await this.openDropdownOrPicker(fieldLabel);
    await this.selectAndConfirmInPicker(async (picker) => {
      const columns = picker.getByRole('slider');
      const [hourColumn, minuteColumn, periodColumn] = [columns.nth(0), columns.nth(1), columns.nth(2)];
      await this.tapPickerOption(hourColumn, hour);
      await this.tapPickerOption(minuteColumn, minute);
      await this.tapPickerOption(periodColumn, period);
    });
  }

  /** Selects a day, a month or a year, or several of them, in the date picker with this label. */
  async setDate(fieldLabel: string, ...dateParts: string[]) {
    await this.openDropdownOrPicker(fieldLabel);
    await this.selectAndConfirmInPicker(async (picker) => {
      const columns = picker.getByRole('slider');
      for (const datePart of dateParts) await this.tapPickerOption(columns, datePart);
    });
  }

  /** Searches for permits that the app must reject with an error message, and then for a permit that it must accept. */
  async searchPermit(fieldLabel: string, errorsByPermitNumber: Record<string, string>, acceptedPermitNumber?: string) {
    for (const [permitNumber, error] of Object.entries(errorsByPermitNumber)) {
      await this.submitPermitSearch(fieldLabel, permitNumber);
      await expect(dialog(this.page)).toContainText(error);
      await closeDialog(this.page);
      await expect(this.field(fieldLabel)).toHaveValue(permitNumber);
    }
    if (!acceptedPermitNumber) return;
    await this.submitPermitSearch(fieldLabel, acceptedPermitNumber);
    await expect(this.field(fieldLabel)).toBeDisabled();
  }

  private async submitPermitSearch(fieldLabel: string, permitNumber: string) {
    await this.fill({ [fieldLabel]: permitNumber });
    await this.root.getByRole('button', { name: 'Search' }).click();
  }

  async submit() {
    await this.clickButton(this.buttonLabels.submit);
  }

  /** Clicks a button of the form. Waits until new validation errors have moved it, because the click could miss it. */
  async clickButton(label: string) {
    await waitForAnimations(this.page);
    await this.root.getByRole('button', { name: label, exact: true }).click();
  }

  /** Closes the dialog that confirms a submitted request, and answers the satisfaction survey that follows. */
  async answerSurvey() {
    await dialog(this.page).getByRole('button').last().click();
    const surveyPage = this.survey.frameLocator('iframe');
    await surveyPage.getByRole('link').first().dispatchEvent('click');
    await expect(surveyPage.getByRole('status')).toBeVisible();
    await tapBackdrop(this.survey);
  }

  /**
   * Closes the dialog that confirms a submitted request, and the survey without an answer. Unlike an answer, this adds no
   * entry to the browser history, so the back button works at once.
   */
  async skipSurvey() {
    await dialog(this.page).getByRole('button').last().click();
    await tapBackdrop(this.survey);
  }

  /** Closes the confirmation of a submitted request, and opens an empty form for another request. */
  async startNextRequest() {
    await this.answerSurvey();
    await closeDialog(this.page, this.buttonLabels.confirm);
  }

  /** Closes the confirmation of a submitted request and the dialog after the survey. Then the dashboard opens. */
  async returnToDashboard() {
    await this.answerSurvey();
    // "Cancel" if the dialog asks whether the user wants to submit another request, and otherwise "Confirm".
    await dialog(this.page).getByRole('button').last().click();
    await expect(this.page).toHaveURL(/#\/dashboard$/);
    await expect(this.page.locator('app-home')).toBeVisible();
  }
}

/** Fills in the details of a mosque worker and the mosque where they work. */
export async function fillWorkerDetails(form: Form) {
  await form.selectInPicker('Region', 'Al Marsa');
  await form.selectInDropdown('Mosque', 'Al Noor Mosque - Al Marsa');
  await form.fill({
    'Plot Number': '214-7',
    'Second Party Email Address': 'worker@example.com',
    'Second Party Name': 'Bilal Khan',
    'Second Party Passport No.': 'N7654321',
    'Second Party Address': 'Al Marsa, 12th street',
    'Second Party Mobile Number': '0507654321',
    'Second Party Job Title': 'Imam',
    'Monthly Income': '٤٬٢٠٠',
  });
  await form.selectInDropdown('Second Party Nationality', 'Jordan');
  await form.setDate('Mosque Joining Date', '2024');
}

/** Searches for requests by phone number. Enters `code` as the one-time code, by default the code that was sent. */
export async function findRequests(page: Page, backOffice: BackOffice, phoneNumber: string, code?: string) {
  const form = new Form(page);
  await form.selectInDropdown('Service Type', 'Contact Us Request');
  await form.fill({ 'Tel No': phoneNumber });
  await form.root.getByRole('button', { name: 'Search', exact: true }).click();
  const codeDialog = page.locator('app-opt-validation');
  await expect(codeDialog).toBeVisible();
  const enteredCode = code ?? (await backOffice.getOneTimeCode(phoneNumber)) ?? '';
  await codeDialog.getByRole('textbox').fill(enteredCode);
  await codeDialog.getByRole('button', { name: 'Confirm' }).click();
  await expect(codeDialog).toHaveCount(0);
}
