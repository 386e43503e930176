import { expect, type Locator, type Page } from '@playwright/test';
import { type BackOffice, waitForAnimations } from './fixtures';

/** Finds a caption, and what the app says behind it. */
const matchLabel = (caption: string, behind: string) =>
  new RegExp(`^${caption.trim().replace(/[.*+?^${}()|[\]\\]/g, '\\$&')}${behind}`);

export const dialog = (page: Page) => page.locator('app-dialog-module');

export async function closeDialog(page: Page, button = 'Confirm') {
  await dialog(page).getByRole('button', { name: button }).click();
  await expect(dialog(page)).toHaveCount(0);
}

/** Fills the sign-in page. */
export async function submitCredentials(page: Page, email: string) {
  const form = page.locator('app-sign-in');
  await form.getByRole('textbox', { name: 'Email' }).fill(email);
  await form.getByRole('textbox', { name: 'Password', exact: true }).fill('Velmo@2025');
  await form.getByRole('button', { name: 'Continue' }).click();
}

/** The same, and confirms the code. */
export async function signIn(page: Page, backOffice: BackOffice, email: string) {
  await submitCredentials(page, email);
  const code = page.locator('app-opt-validation');
  await expect(code).toBeVisible();
  await code.getByRole('textbox').fill((await backOffice.getOneTimeCode(email))!);
  await code.getByRole('button', { name: 'Confirm' }).click();
}

/** Whatever the time was, a day is sent as its noon in the Emirates. */
export const anyDate = expect.stringMatching(/^\d{4}-\d\d-\d\dT08:00:00\.000Z$/);

/** The identifiers of so many files in what was sent. */
export const anyFileIds = (count: number) => Array(count).fill(expect.any(String));

/** Closes an overlay by one tap on the ground around it, which takes none before the overlay has come to rest. */
export async function tapBackdrop(overlay: Locator) {
  await overlay.locator('ion-backdrop').click({ position: { x: 5, y: 5 } });
  await expect(overlay).toHaveCount(0);
}

/** Closes a page above the page by a swipe, once it has come to rest. */
export async function swipeToClose(above: Locator) {
  const { mouse } = above.page();
  await expect(above.getByRole('heading').first()).toBeFocused();
  await waitForAnimations(above.page());
  await mouse.move(200, 300);
  await mouse.down();
  await mouse.move(200, 800, { steps: 10 });
  await mouse.up();
  await expect(above).toHaveCount(0);
}

/** Unfolds the filter of a list; what is in it can be pressed once it lies open. */
export async function openFilter(list: Page | Locator) {
  await list.locator('ion-accordion > ion-item').click();
  await expect(list.locator('.accordion-expanded')).toBeVisible();
}

/** Fills the form on the page as a person does, by its captions. */
export class Form {
  readonly root: Locator;

  constructor(
    readonly page: Page,
    /** The words of the language in which the app is shown. */
    private readonly buttonLabels = { select: 'Select', confirm: 'Confirm', submit: 'Submit' },
  ) {
    this.root = page.locator('ion-router-outlet form:visible:not([inert] *)');
  }

  /** A box for text; a star or "disabled" may follow its caption. */
  field(caption: string) {
    return this.root.getByRole('textbox', { name: matchLabel(caption, '( \\*)?( disabled)?$') });
  }

  /** A box that opens a wheel or a list, or the sign in it; what is chosen may follow its caption. */
  private getSelectButton(caption: string) {
    return this.root.getByRole('button', { name: matchLabel(caption, '(\\s|$)'), disabled: false }).first();
  }

  private openSelect(caption: string) {
    return this.getSelectButton(caption).click();
  }

  /** Chooses in the browser's own list, if that is what stands there: at a desk. */
  private async trySelectNatively(caption: string, [label]: string[]) {
    const list = this.root.locator('select').and(this.root.getByLabel(matchLabel(caption, '\\s*$')));
    await this.getSelectButton(caption).or(list).first().waitFor();
    if (!(await list.count())) return false;
    await list.first().selectOption({ label });
    return true;
  }

  async fill(entries: Record<string, string>) {
    // what is typed goes astray while a dialog that closes still holds the focus
    await expect(dialog(this.page)).toHaveCount(0);
    const open = this.page.locator(':enabled');
    for (const [caption, text] of Object.entries(entries)) await this.field(caption).and(open).fill(text);
  }

  /** Chooses on a wheel. */
  async selectInPicker(caption: string, choice: string) {
    if (await this.trySelectNatively(caption, [choice])) return;
    await this.openSelect(caption);
    await this.confirmPicker((sheet) => this.tapOption(sheet.getByRole('slider'), choice));
  }

  private tapOption(wheel: Locator, choice: string) {
    return wheel.getByText(choice, { exact: true }).click();
  }

  /** Turns the wheels of the open sheet and takes what they show. */
  private async confirmPicker(turn: (sheet: Locator) => Promise<void>) {
    const sheet = this.page.locator('ion-modal.velmo-sheet:visible').last();
    await turn(sheet);
    await sheet.getByRole('button', { name: this.buttonLabels.select, exact: true }).click();
    await expect(sheet).toBeHidden();
  }

  /** Chooses from a page of choices. */
  async selectInDropdown(caption: string, ...choices: string[]) {
    if (await this.trySelectNatively(caption, choices)) return;
    await this.openSelect(caption);
    const list = this.page.locator('ion-modal:visible').last();
    for (const choice of choices) await list.getByText(choice, { exact: true }).click();
    await list.getByRole('button', { name: this.buttonLabels.confirm, exact: true }).click();
    await expect(list).toBeHidden();
  }

  /** Marks one of a few choices that are all in sight. */
  checkRadio(caption: string, choice: string) {
    const group = this.root.getByRole('radiogroup', { name: matchLabel(caption, '') });
    return group.getByRole('radio', { name: `${choice} radio button`, exact: true }).check();
  }

  /** Attaches files to the field with this caption; an expiry date that is asked for is the first on offer. */
  async attachFiles(caption: string, ...names: string[]) {
    const field = this.root.locator('app-form-field').filter({ hasText: caption }).first();
    const files = names.map((name) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from(name) }));
    await field.locator('input[type=file]').setInputFiles(files);
    if (await field.locator('app-file-date-field').count()) {
      for (const name of names) {
        await field.getByRole('button', { name: `Expiry Date ${name}` }).click();
        await this.confirmPicker(async () => undefined);
      }
      await field.getByRole('button', { name: /^Upload / }).click();
    }
    for (const name of names) await expect(field.getByText(name)).toBeVisible();
    await expect(field.locator('ion-spinner')).toHaveCount(0);
  }

  /** Sets a time of day: "9:30 AM". */
  async setTime(caption: string, time: string) {
    await this.openSelect(caption);
    await this.confirmPicker(async (sheet) => {
      for (const [column, part] of time.split(/[: ]/).entries())
        await this.tapOption(sheet.getByRole('slider').nth(column), part);
    });
  }

  /** Sets a date: the one on which its wheels stand when they open, but for the parts that are turned. */
  async setDate(caption: string, ...parts: string[]) {
    await this.openSelect(caption);
    await this.confirmPicker(async (sheet) => {
      for (const part of parts) await this.tapOption(sheet.getByRole('slider'), part);
    });
  }

  /** Searches permits until one is accepted; the others are refused, each for its reason. */
  async searchPermit(caption: string, rejectedNumbers: Record<string, string>, accepted?: string) {
    const searchNumber = async (number: string) => {
      await this.fill({ [caption]: number });
      await this.root.getByRole('button', { name: 'Search' }).click();
    };
    for (const [number, reason] of Object.entries(rejectedNumbers)) {
      await searchNumber(number);
      await expect(dialog(this.page)).toContainText(reason);
      await closeDialog(this.page);
      await expect(this.field(caption)).toHaveValue(number);
    }
    if (!accepted) return;
    await searchNumber(accepted);
    await expect(this.field(caption)).toBeDisabled();
  }

  async submit() {
    await this.root.getByRole('button', { name: this.buttonLabels.submit, exact: true }).click();
  }

  /** Closes the dialog with the request's number, and the survey after it. */
  async closeConfirmation() {
    await dialog(this.page).getByRole('button').last().click();
    const survey = this.page.locator('ion-modal.velmo-survey');
    await expect(survey.frameLocator('iframe').getByRole('link').first()).toBeVisible();
    await tapBackdrop(survey);
  }

  /** The same, to send another request. */
  async startNextRequest() {
    await this.closeConfirmation();
    await closeDialog(this.page, this.buttonLabels.confirm);
  }
}

/** Says for which mosque somebody works, and who he is. */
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

/** Looks up the requests that were sent with this number, and proves with the code that it is the person's own. */
export async function findRequests(page: Page, backOffice: BackOffice, mobile: string, code?: string) {
  const form = new Form(page);
  await form.selectInDropdown('Service Type', 'Contact Us Request');
  await form.fill({ 'Tel No': mobile });
  await form.root.getByRole('button', { name: 'Search', exact: true }).click();
  const codeDialog = page.locator('app-opt-validation');
  await expect(codeDialog).toBeVisible();
  await codeDialog.getByRole('textbox').fill(code ?? (await backOffice.getOneTimeCode(mobile)) ?? '');
  await codeDialog.getByRole('button', { name: 'Confirm' }).click();
  await expect(codeDialog).toHaveCount(0);
}
