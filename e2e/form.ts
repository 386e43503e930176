import { expect, type Locator, type Page } from '@playwright/test';
import { atRest, type Office } from './fixtures';

/** Finds a caption, and what the app says behind it. */
const captioned = (caption: string, behind: string) =>
  new RegExp(`^${caption.trim().replace(/[.*+?^${}()|[\]\\]/g, '\\$&')}${behind}`);

export const dialog = (page: Page) => page.locator('app-dialog-module');

export async function closeDialog(page: Page, button = 'Confirm') {
  await dialog(page).getByRole('button', { name: button }).click();
  await expect(dialog(page)).toHaveCount(0);
}

/** Fills the sign-in page. */
export async function sendPassword(page: Page, email: string) {
  const form = page.locator('app-sign-in');
  await form.getByRole('textbox', { name: 'Email' }).fill(email);
  await form.getByRole('textbox', { name: 'Password', exact: true }).fill('Velmo@2025');
  await form.getByRole('button', { name: 'Continue' }).click();
}

/** The same, and confirms the code. */
export async function signIn(page: Page, office: Office, email: string) {
  await sendPassword(page, email);
  const code = page.locator('app-opt-validation');
  await expect(code).toBeVisible();
  await code.getByRole('textbox').fill((await office.code(email))!);
  await code.getByRole('button', { name: 'Confirm' }).click();
}

/** Whatever the time was, a day is sent as its noon in the Emirates. */
export const noon = expect.stringMatching(/^\d{4}-\d\d-\d\dT08:00:00\.000Z$/);

/** The identifiers of so many files in what was sent. */
export const uploads = (count: number) => Array(count).fill(expect.any(String));

/** Closes an overlay by one tap on the ground around it, which takes none before the overlay has come to rest. */
export async function tapBeside(overlay: Locator) {
  await overlay.locator('ion-backdrop').click({ position: { x: 5, y: 5 } });
  await expect(overlay).toHaveCount(0);
}

/** Closes a page above the page by a swipe, once it has come to rest. */
export async function swipeAway(above: Locator) {
  const { mouse } = above.page();
  await expect(above.getByRole('heading').first()).toBeFocused();
  await atRest(above.page());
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
  readonly form: Locator;

  constructor(
    readonly page: Page,
    /** The words of the language in which the app is shown. */
    private readonly words = { select: 'Select', confirm: 'Confirm', submit: 'Submit' },
  ) {
    this.form = page.locator('ion-router-outlet form:visible:not([inert] *)');
  }

  /** A box for text; a star or "disabled" may follow its caption. */
  field(caption: string) {
    return this.form.getByRole('textbox', { name: captioned(caption, '( \\*)?( disabled)?$') });
  }

  /** A box that opens a wheel or a list, or the sign in it; what is chosen may follow its caption. */
  private opener(caption: string) {
    return this.form.getByRole('button', { name: captioned(caption, '(\\s|$)'), disabled: false }).first();
  }

  private open(caption: string) {
    return this.opener(caption).click();
  }

  /** Chooses in the browser's own list, if that is what stands there: at a desk. */
  private async choose(caption: string, [label]: string[]) {
    const list = this.form.locator('select').and(this.form.getByLabel(captioned(caption, '\\s*$')));
    await this.opener(caption).or(list).first().waitFor();
    if (!(await list.count())) return false;
    await list.first().selectOption({ label });
    return true;
  }

  async type(entries: Record<string, string>) {
    // what is typed goes astray while a dialog that closes still holds the focus
    await expect(dialog(this.page)).toHaveCount(0);
    const open = this.page.locator(':enabled');
    for (const [caption, text] of Object.entries(entries)) await this.field(caption).and(open).fill(text);
  }

  /** Chooses on a wheel. */
  async turn(caption: string, choice: string) {
    if (await this.choose(caption, [choice])) return;
    await this.open(caption);
    await this.select((sheet) => this.turnWheel(sheet.getByRole('slider'), choice));
  }

  private turnWheel(wheel: Locator, choice: string) {
    return wheel.getByText(choice, { exact: true }).click();
  }

  /** Turns the wheels of the open sheet and takes what they show. */
  private async select(turn: (sheet: Locator) => Promise<void>) {
    const sheet = this.page.locator('ion-modal.velmo-sheet:visible').last();
    await turn(sheet);
    await sheet.getByRole('button', { name: this.words.select, exact: true }).click();
    await expect(sheet).toBeHidden();
  }

  /** Chooses from a page of choices. */
  async pick(caption: string, ...choices: string[]) {
    if (await this.choose(caption, choices)) return;
    await this.open(caption);
    const list = this.page.locator('ion-modal:visible').last();
    for (const choice of choices) await list.getByText(choice, { exact: true }).click();
    await list.getByRole('button', { name: this.words.confirm, exact: true }).click();
    await expect(list).toBeHidden();
  }

  /** Marks one of a few choices that are all in sight. */
  mark(caption: string, choice: string) {
    const group = this.form.getByRole('radiogroup', { name: captioned(caption, '') });
    return group.getByRole('radio', { name: `${choice} radio button`, exact: true }).check();
  }

  /** Attaches files to the field with this caption; an expiry date that is asked for is the first on offer. */
  async attach(caption: string, ...names: string[]) {
    const field = this.form.locator('app-form-field').filter({ hasText: caption }).first();
    const files = names.map((name) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from(name) }));
    await field.locator('input[type=file]').setInputFiles(files);
    if (await field.locator('app-file-date-field').count()) {
      for (const name of names) {
        await field.getByRole('button', { name: `Expiry Date ${name}` }).click();
        await this.select(async () => undefined);
      }
      await field.getByRole('button', { name: /^Upload / }).click();
    }
    for (const name of names) await expect(field.getByText(name)).toBeVisible();
    await expect(field.locator('ion-spinner')).toHaveCount(0);
  }

  /** Sets a time of day: "9:30 AM". */
  async setTime(caption: string, time: string) {
    await this.open(caption);
    await this.select(async (sheet) => {
      for (const [column, part] of time.split(/[: ]/).entries())
        await this.turnWheel(sheet.getByRole('slider').nth(column), part);
    });
  }

  /** Sets a date: the one on which its wheels stand when they open, but for the parts that are turned. */
  async setDate(caption: string, ...parts: string[]) {
    await this.open(caption);
    await this.select(async (sheet) => {
      for (const part of parts) await this.turnWheel(sheet.getByRole('slider'), part);
    });
  }

  /** Searches permits until one is accepted; the others are refused, each for its reason. */
  async search(caption: string, refused: Record<string, string>, accepted?: string) {
    const find = async (number: string) => {
      await this.type({ [caption]: number });
      await this.form.getByRole('button', { name: 'Search' }).click();
    };
    for (const [number, reason] of Object.entries(refused)) {
      await find(number);
      await expect(dialog(this.page)).toContainText(reason);
      await closeDialog(this.page);
      await expect(this.field(caption)).toHaveValue(number);
    }
    if (!accepted) return;
    await find(accepted);
    await expect(this.field(caption)).toBeDisabled();
  }

  async submit() {
    await this.form.getByRole('button', { name: this.words.submit, exact: true }).click();
  }

  /** Closes the dialog with the request's number, and the survey after it. */
  async closeAnswer() {
    await dialog(this.page).getByRole('button').last().click();
    const survey = this.page.locator('ion-modal.velmo-survey');
    await expect(survey.frameLocator('iframe').getByRole('link').first()).toBeVisible();
    await tapBeside(survey);
  }

  /** The same, to send another request. */
  async startAnother() {
    await this.closeAnswer();
    await closeDialog(this.page, this.words.confirm);
  }
}

/** Says for which mosque somebody works, and who he is. */
export async function describeWorker(form: Form) {
  await form.turn('Region', 'Al Marsa');
  await form.pick('Mosque', 'Al Noor Mosque - Al Marsa');
  await form.type({
    'Plot Number': '214-7',
    'Second Party Email Address': 'worker@example.com',
    'Second Party Name': 'Bilal Khan',
    'Second Party Passport No.': 'N7654321',
    'Second Party Address': 'Al Marsa, 12th street',
    'Second Party Mobile Number': '0507654321',
    'Second Party Job Title': 'Imam',
    'Monthly Income': '٤٬٢٠٠',
  });
  await form.pick('Second Party Nationality', 'Jordan');
  await form.setDate('Mosque Joining Date', '2024');
}

/** Looks up the requests that were sent with this number, and proves with the code that it is the person's own. */
export async function findRequests(page: Page, office: Office, mobile: string, code?: string) {
  const form = new Form(page);
  await form.pick('Service Type', 'Contact Us Request');
  await form.type({ 'Tel No': mobile });
  await form.form.getByRole('button', { name: 'Search', exact: true }).click();
  const sheet = page.locator('app-opt-validation');
  await expect(sheet).toBeVisible();
  await sheet.getByRole('textbox').fill(code ?? (await office.code(mobile)) ?? '');
  await sheet.getByRole('button', { name: 'Confirm' }).click();
  await expect(sheet).toHaveCount(0);
}
