import { expect, type Locator, type Page } from '@playwright/test';

/** Fills the form on the page as a person does, by its captions. */
export class Form {
  readonly form: Locator;

  constructor(
    private readonly page: Page,
    /** The words of the language in which the app is shown. */
    private readonly words = { select: 'Select', confirm: 'Confirm', submit: 'Submit' },
  ) {
    this.form = page.locator('ion-router-outlet form:visible');
  }

  /** A box for text; a star or "disabled" may follow its caption. */
  field(caption: string) {
    return this.form.getByRole('textbox', { name: new RegExp(`^${caption}( \\*)?( disabled)?$`) });
  }

  async type(entries: Record<string, string>) {
    for (const [caption, text] of Object.entries(entries)) await this.field(caption).fill(text);
  }

  /** Chooses on a wheel. */
  async turn(caption: string, choice: string) {
    await this.form.getByRole('button', { name: caption }).first().click();
    await this.select((sheet) => sheet.locator('ion-picker-column-option').getByText(choice, { exact: true }).click());
  }

  /** Turns the wheels of the open sheet and takes what they show. */
  private async select(turn: (sheet: Locator) => Promise<void>) {
    const sheet = this.page.locator('ion-modal:visible').last();
    await turn(sheet);
    await sheet.getByRole('button', { name: this.words.select, exact: true }).click();
    await expect(sheet).toBeHidden();
  }

  /** Chooses from a page of choices. */
  async pick(caption: string, ...choices: string[]) {
    await this.form.getByRole('button', { name: caption }).first().click();
    const list = this.page.locator('ion-modal:visible').last();
    for (const choice of choices) await list.getByText(choice, { exact: true }).click();
    await list.getByRole('button', { name: this.words.confirm, exact: true }).click();
    await expect(list).toBeHidden();
  }

  async attach(caption: string, ...names: string[]) {
    const field = this.form.locator('.velmo-field').filter({ hasText: caption });
    const files = names.map((name) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from(name) }));
    await field.locator('input[type=file]').setInputFiles(files);
    for (const name of names) await expect(field.getByText(name)).toBeVisible();
    await expect(field.locator('ion-spinner')).toHaveCount(0);
  }

  /** Attaches a file to the field with this caption; its expiry date, where one is asked for, is the first on offer. */
  async attachTo(caption: string, name: string) {
    const field = this.form.locator('app-form-field').filter({ hasText: caption }).first();
    await field.locator('input').setInputFiles({ name, mimeType: 'application/pdf', buffer: Buffer.from(name) });
    if (await field.locator('app-file-date-field').count()) {
      await field.getByRole('button', { name: `Expiry Date ${name}` }).click();
      await this.select(async () => undefined);
      await field.getByRole('button', { name: /^Upload / }).click();
    }
    await expect(field.getByRole('button', { name: new RegExp(`^Download.* ${name}$`) })).toBeVisible();
  }

  /** Sets a time of day: "9:30 AM". */
  async setTime(caption: string, time: string) {
    await this.form.getByRole('button', { name: caption }).first().click();
    await this.select(async (sheet) => {
      for (const [column, part] of time.split(/[: ]/).entries())
        await sheet.locator('ion-picker-column').nth(column).getByText(part, { exact: true }).click();
    });
  }

  /** Sets a date: the one on which its wheels stand when they open. */
  async setDate(caption: string) {
    await this.form.getByRole('button', { name: caption }).first().click();
    await this.select(async () => undefined);
  }

  submit() {
    return this.form.getByRole('button', { name: this.words.submit, exact: true }).click();
  }

  /** Closes the dialog with the request's number and the survey after it, to send another request. */
  async startAnother() {
    const dialog = this.page.locator('app-dialog-module');
    await dialog.getByRole('button', { name: 'Ok' }).click();
    const survey = this.page.locator('app-happiness-meter');
    await expect(survey.frameLocator('iframe').getByRole('link').first()).toBeVisible();
    // the ground around it closes it only when it has come to rest
    await expect(async () => {
      await this.page.mouse.click(5, 5);
      await expect(survey).toBeHidden({ timeout: 1000 });
    }).toPass();
    await dialog.getByRole('button', { name: this.words.confirm, exact: true }).click();
  }
}
