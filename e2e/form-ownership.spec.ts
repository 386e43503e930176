/*
 * Checks who gets to see unsaved form input again: the visitor who typed it, the account that has
 * signed in since, or the next person on the same phone. The tests fill in a form, let something
 * happen to its owner, such as a sign-in, a sign-out or an expired session, and compare the values
 * that appear afterwards. The way back matters, because opening a form by its path can show an
 * empty one where the browser history still leads to the earlier input. Tests about elapsed time
 * install a fake clock before they open the app, and then move it forward instead of waiting.
 */
import type { Page } from '@playwright/test';
import ar from '../public/assets/i18n/ar.json' with { type: 'json' };
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, findRequests, Form, signIn } from './form';
import { mockCapacitor } from './capacitor-mock';

const REQUEST = '/services/forms/4/27/new-general-request';
const FATWA = '/services/forms/1/1/request-personal-fatwa';
/**
 * A visitor can fill in this form, but must sign in to submit it. The form at `REQUEST` can also
 * be submitted without an account.
 */
const DONATION = '/new-donate-to-masjid';

/**
 * Enters contact details that differ from those of the test accounts, so that the email address
 * later shows whose details the form contains. The labels are those of the form at `REQUEST`.
 */
async function fillForm(form: Form, description: string) {
  await form.fill({ 'Full Name': 'Vera', 'Email Address': 'vera@example.com', 'Mobile Number': '0501112223' });
  await form.selectInDropdown('Nationality', 'Jordan');
  await form.selectInPicker('Gender', 'Female');
  await form.fill({ 'Request Description': description });
}

async function signInAgain(page: Page, backOffice: Parameters<typeof signIn>[1], email: string) {
  await navigate(page, '/sign-in');
  await signIn(page, backOffice, email);
  // Waits until the sign-in has completed. Otherwise, the next navigation of the caller could
  // interrupt it or still run as a visitor.
  await expect(page).toHaveURL(/#\/dashboard$/);
}

test('after a sign-in, the unsaved form of a visitor reappears only if the user navigates back to it', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, REQUEST, { language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Who reads this?');
  await navigate(page, '/home');
  await signInAgain(page, backOffice, 'individual@example.com');
  await navigate(page, REQUEST);
  await expect(form.field('Email Address')).toHaveValue('individual@example.com');
  await expect(form.field('Request Description')).toHaveValue('');
  // From the new form, the three steps lead over the dashboard and the home page to the form of
  // the visitor; the dashboard has taken the place of the sign-in page in the history. The
  // description comes back, but the email address is now that of the account.
  await page.evaluate(() => history.go(-3));
  await expect(form.field('Request Description')).toHaveValue('Who reads this?');
  await expect(form.field('Email Address')).toHaveValue('individual@example.com');
  // After the user has signed out, the form shows the contact details of the visitor again.
  await page.getByRole('button', { name: 'menu' }).last().click();
  await page.getByRole('button', { name: 'Logout' }).click();
  await closeDialog(page);
  await page.goBack();
  await expect(form.field('Request Description')).toHaveValue('Who reads this?');
  await expect(form.field('Email Address')).toHaveValue('vera@example.com');
});

for (const [language, texts] of Object.entries({ ar, en }))
  test(`a visitor can leave an unsaved form and return to it within 15 minutes (${language})`, async ({
    backOffice,
    page,
  }) => {
    await page.clock.install();
    await backOffice.openApp(page, FATWA, { language: language as 'ar' | 'en' });
    const { labels } = texts.forms;
    // Several pages can be in the outlet at once. Skipping forms inside an `inert` element leaves
    // the one that the visitor can use, so that the locator does not match two questions.
    const question = page
      .locator('ion-router-outlet form:not([inert] *)')
      .getByRole('textbox', { name: labels.question, exact: true });
    const tab = (name: string) => page.getByRole('tab', { name, exact: true }).click();
    const clickBackButton = () =>
      page.locator('app-sign-in').getByRole('button', { name: texts.identity.backButton.title }).click();
    await question.fill('Where was I?');

    await tab(texts.header.home.label);
    await expect(page).toHaveURL(/home$/);
    await navigate(page, FATWA);
    await expect(dialog(page)).toContainText(language === 'ar' ? 'نموذج غير مكتمل' : 'unfinished form');
    await closeDialog(page, labels.yes);
    await expect(question).toHaveValue('Where was I?');
    // The visitor opens the sign-in page, but does not sign in.
    await tab(texts.header.dashboard.label);
    await clickBackButton();
    await expect(question).toHaveValue('Where was I?');

    // After 15 minutes, another visitor may be using the phone, so only navigating back restores the form.
    await navigate(page, '/home');
    // `15:00` is a duration of 15 minutes, not a time of day.
    await page.clock.fastForward('15:00');
    await navigate(page, FATWA);
    await expect(question).toHaveValue('');
    await question.fill('And where am I?');
    await navigate(page, '/home');
    // One step back is the form with the second question, two steps back the home page, three
    // steps back the first form. The newer input has not replaced the older one.
    await page.evaluate(() => history.go(-3));
    await expect(question).toHaveValue('Where was I?');
  });

test.describe('Phone', () => {
  // Only phones offer the national digital identity.
  test.use({
    userAgent: 'Mozilla/5.0 (Linux; Android 14; Pixel 7) AppleWebKit/537.36 Chrome/130 Mobile Safari/537.36',
  });

  for (const signInMethod of ['a password', 'the national digital identity'])
    test(`a visitor who must sign in to submit a form returns to the form after signing in with ${signInMethod}`, async ({
      backOffice,
      page,
    }) => {
      // With this mock, the identity button opens no popup that the test would have to handle. The
      // next test does without the mock and goes through the popup.
      await mockCapacitor(page, 'success');
      await backOffice.openApp(page, DONATION, { language: 'en' });
      const form = new Form(page);
      await form.fill({ 'Other Notes': 'With carpets' });
      await form.submit();
      await closeDialog(page);
      // The form must keep the input even if the account fails to load after the sign-in.
      await backOffice.mockResponse('AuthClient.getAccountOrContactInfo', 'serverError');
      if (signInMethod === 'a password') await signIn(page, backOffice, 'individual@example.com');
      else await page.getByRole('button', { name: 'UAE PASS' }).click();
      await expect(form.field('Other Notes')).toHaveValue('With carpets');
      // The form now belongs to the account, so the user finds their input when they open the form again.
      await navigate(page, '/home');
      await navigate(page, DONATION);
      await expect(form.field('Other Notes')).toHaveValue('With carpets');
      await page.getByRole('button', { name: 'Back' }).last().click();
      await expect(dialog(page)).toContainText('will be lost');
    });

  test('after signing in or registering, a visitor can continue the form that was open last', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, REQUEST, { language: 'en' });
    const form = new Form(page);
    await form.fill({ 'Request Description': 'Left before' });
    await navigate(page, FATWA);
    await form.fill({ Question: 'Where was I?' });
    const signInAs = async (choice: string) => {
      await page.getByRole('tab', { name: 'My Account' }).click();
      // Starts to wait before the click, or the popup could open unnoticed. Awaiting the promise
      // here would block the test, because the click that opens the popup comes after it.
      const popup = page.waitForEvent('popup');
      await page.getByRole('button', { name: 'UAE PASS' }).click();
      await (await popup).getByRole('link', { name: choice }).click();
      await closeDialog(page);
    };
    await signInAs('Refuse');
    await expect(form.field('Question')).toHaveValue('Where was I?');
    await signInAs('Hassan');
    // This person has no account yet.
    await page.getByRole('link', { name: 'Create a new account' }).click();
    await expect(form.field('Email Address')).toHaveValue('newcomer@example.com');
    await form.fill({ Password: 'Welcome#2026', 'Confirm Password': 'Welcome#2026' });
    await form.root.getByRole('button', { name: 'Continue' }).click();
    await closeDialog(page);
    // The app asks whether to continue the form, because the visitor has opened the sign-in page themselves.
    await expect(dialog(page)).toContainText('unfinished form');
    await closeDialog(page, 'Yes');
    await expect(form.field('Question')).toHaveValue('Where was I?');
    await navigate(page, REQUEST);
    await expect(form.field('Email Address')).toHaveValue('newcomer@example.com');
    // Only the form that was open last is carried over to the account. The text `Left before` in
    // the other form does not appear.
    await expect(form.field('Request Description')).toHaveValue('');
  });

  test('the app asks for confirmation before the page of the identity provider replaces an unsaved form', async ({
    backOffice,
    page,
  }) => {
    await page.clock.install();
    // Acts like a blocked popup, so the app has to load the identity provider in the same tab,
    // which would replace the form.
    await page.addInitScript(() => (window.open = () => null));
    const browserDialogs: string[] = [];
    // Records the dialogs of the browser itself, not those of the app. Dismissing the warning
    // cancels the reload below, so the form stays open.
    page.on('dialog', (question) => (browserDialogs.push(question.type()), question.dismiss()));
    await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
    const form = new Form(page);
    await form.fill({ City: 'Karsa' });
    await page.clock.fastForward('15:00');
    await closeDialog(page);
    // `page.reload()` would wait for a page load that the dismissed warning prevents. The reload
    // inside the page returns at once, so the test polls for the dialog.
    await page.evaluate(() => location.reload());
    await expect.poll(() => browserDialogs).toHaveLength(1);
    const identity = page.getByRole('button', { name: 'UAE PASS' });
    await identity.click();
    await expect(dialog(page)).toContainText('password');
    await closeDialog(page, 'No');
    await identity.click();
    await closeDialog(page, 'Yes');
    await expect(page.getByRole('link', { name: 'Refuse' })).toBeVisible();
    // Still the one warning from the reload: after a Yes in the app, the browser must not ask a
    // second time.
    expect(browserDialogs).toHaveLength(1);
  });

  test('after a sign-in, the form of the previous user is hidden while the new account loads', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, REQUEST, { as: 'individual', language: 'en' });
    const form = new Form(page);
    await form.fill({ 'Request Description': 'Who reads this?' });
    await backOffice.mockResponse('GeneralRequestClient.createOrModifyOrRenewRequest', { status: 401 });
    await form.submit();
    await closeDialog(page);
    for (let failureCount = 0; failureCount < 2; failureCount++)
      await backOffice.mockResponse('AuthClient.getAccountOrContactInfo', 'serverError');
    const popup = page.waitForEvent('popup');
    await page.getByRole('button', { name: 'UAE PASS' }).click();
    await (await popup).getByRole('link', { name: 'Fatima' }).click();
    await expect(dialog(page)).toContainText('Something went wrong');
    // While the account cannot be loaded, the app stays on this page behind the error and does not
    // return to the form, which was filled in by another user.
    await expect(page).toHaveURL(/#\/authstate$/);
    await closeDialog(page);
    await expect(page).toHaveURL(/#\/dashboard$/);
  });
});

for (const [path, label] of [
  [FATWA, 'Question'],
  ['/global-case-mangment', 'Case Details'],
])
  test(`a visitor can continue an unsaved form or start with an empty one (${path})`, async ({ backOffice, page }) => {
    await backOffice.openApp(page, path, { language: 'en' });
    const form = new Form(page);
    await form.fill({ [label]: 'Who reads this?' });
    await navigate(page, '/home');
    // Changes the address as a link or the address bar would, which adds a history entry. The path
    // is passed as an argument because the function runs in the browser and cannot see the
    // variables of the test.
    await page.evaluate((address) => (location.hash = address), path);
    await expect(dialog(page)).toContainText('unfinished form');
    await closeDialog(page, 'No');
    await expect(form.field(label)).toHaveValue('');
    // The history holds the form, the home page and the form again. Two steps back show the first
    // entry and two steps forward the last one; after the answer No, both must be empty.
    for (const step of [-2, 2]) {
      await page.evaluate((steps) => history.go(steps), step);
      await expect(form.field(label)).toHaveValue('');
    }
    await form.fill({ [label]: 'And this?' });
    await navigate(page, '/home');
    await navigate(page);
    await expect(form.field(label)).toHaveValue('And this?');
    await expect(dialog(page)).toHaveCount(0);
  });

test('after signing in again, a user can continue the form that they have filled in last', async ({
  backOffice,
  page,
}) => {
  await page.clock.install();
  await backOffice.openApp(page, DONATION, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await form.fill({ 'Other Notes': 'With carpets' });
  await page.clock.fastForward('15:00');
  await closeDialog(page);
  await navigate(page, DONATION);
  await form.fill({ 'Other Notes': 'With lamps' });
  await form.submit();
  await closeDialog(page);
  // Two inputs exist by now: `With carpets` from the expired session and `With lamps` from the
  // visitor who submitted afterwards. The sign-in must bring back the later one.
  await signIn(page, backOffice, 'individual@example.com');
  await expect(form.field('Other Notes')).toHaveValue('With lamps');
});

test('a visitor can submit an open form even if a user signs in from another browser tab', async ({
  context,
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, REQUEST, { language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Whose is this?');
  const otherTab = await context.newPage();
  await otherTab.goto(`${backOffice.url}/#/home`);
  await signInAgain(otherTab, backOffice, 'individual@example.com');

  // Tells the app that the visitor has returned to this tab, since a page in Playwright does not
  // become hidden when another one opens.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(form.field('Email Address')).toHaveValue('vera@example.com');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [submittedRequest] = await backOffice.getCalls('GeneralRequestClient.createOrModifyOrRenewRequest');
  // The form was opened by a visitor, so the request carries no authorization although the browser
  // has a session by now. The next form already shows the contact details of the account.
  expect(submittedRequest).toMatchObject({ headers: { authorization: '' }, body: { email: 'vera@example.com' } });
  await form.startNextRequest();
  await expect(form.field('Email Address')).toHaveValue('individual@example.com');

  // After a sign-out in another browser tab, the same user can sign in again and continue the form.
  await form.fill({ 'Request Description': 'Is it still mine?' });
  await otherTab.getByRole('button', { name: 'menu' }).last().click();
  await otherTab.getByRole('button', { name: 'Logout' }).click();
  await closeDialog(page);
  await signIn(page, backOffice, 'individual@example.com');
  await expect(form.field('Request Description')).toHaveValue('Is it still mine?');
});

test('a user does not see the form of a visitor who left it 15 minutes ago', async ({ backOffice, page }) => {
  await page.clock.install();
  await backOffice.openApp(page, FATWA, { language: 'en' });
  const form = new Form(page);
  await form.fill({ Question: 'Who reads this?' });
  await page.getByRole('tab', { name: 'My Account' }).click();
  await expect(page).toHaveURL(/sign-in/);
  await page.clock.fastForward('15:00');
  await signIn(page, backOffice, 'individual@example.com');
  // The visitor left the form 15 minutes ago, so the app does not offer it and goes to the
  // dashboard. In the next test, only 2 minutes pass, and the app asks.
  await expect(page).toHaveURL(/#\/dashboard$/);
  await navigate(page, FATWA);
  await expect(form.field('Email Address')).toHaveValue('individual@example.com');
  await expect(form.field('Question')).toHaveValue('');
});

for (const answer of ['Yes', 'No'])
  test(`a user who signs in while a form is open is asked whether the unsaved form is theirs (answer: ${answer})`, async ({
    backOffice,
    page,
  }) => {
    await page.clock.install();
    await backOffice.openApp(page, REQUEST, { language: 'en' });
    const form = new Form(page);
    await fillForm(form, 'Who reads this?');
    await page.clock.fastForward('02:00');
    await page.getByRole('tab', { name: 'My Account' }).click();
    await expect(page.locator('app-sign-in')).not.toContainText('You must log in');
    await signIn(page, backOffice, 'individual@example.com');
    await expect(dialog(page)).toContainText('unfinished form');
    // Escape must not close the question, because `closeDialog` still has to find it to give the
    // answer.
    await page.keyboard.press('Escape');
    await closeDialog(page, answer);
    if (answer === 'Yes') {
      await expect(form.field('Request Description')).toHaveValue('Who reads this?');
      await expect(form.field('Email Address')).toHaveValue('individual@example.com');
      await expect(page.getByRole('heading', { name: 'General Request' }).last()).toBeInViewport();
      return;
    }
    await expect(page).toHaveURL(/#\/dashboard$/);
    await navigate(page);
    await expect(form.field('Request Description')).toHaveValue('');
  });

test('a visitor who signs in to submit a form keeps their input, unless the sign-in takes 40 minutes', async ({
  backOffice,
  page,
}) => {
  await page.clock.install();
  await backOffice.openApp(page, DONATION, { language: 'en' });
  const form = new Form(page);
  const notes = form.field('Other Notes');
  await notes.fill('With carpets');
  // A visitor may take longer than 15 minutes over an open form. What matters here is the time
  // between submitting and signing in, which is close to zero now and 40 minutes further below.
  await page.clock.fastForward('20:00');
  await form.submit();
  await closeDialog(page);
  await signIn(page, backOffice, 'individual@example.com');
  await expect(notes).toHaveValue('With carpets');
  await page.getByRole('button', { name: 'menu' }).last().click();
  await page.getByRole('button', { name: 'Logout' }).click();
  // The form belongs to the account after the sign-in, so signing out takes a confirmation first
  // and shows a second dialog afterwards. At the end of the test, the form belongs to the visitor,
  // and a single dialog has to be closed.
  await closeDialog(page, 'Yes');
  await closeDialog(page);

  await navigate(page, DONATION);
  await notes.fill('With lamps');
  await form.submit();
  await closeDialog(page);
  // After 40 minutes, another person may be using the phone.
  await page.clock.fastForward('40:00');
  await signIn(page, backOffice, 'donor@example.com');
  await expect(notes).toHaveValue('');
  await navigate(page);
  await expect(notes).toHaveValue('With lamps');
  // The form belongs to the visitor, not to the account that has signed in since. So signing out does not delete it.
  await page.getByRole('button', { name: 'menu' }).last().click();
  await page.getByRole('button', { name: 'Logout' }).click();
  await closeDialog(page);
  await navigate(page, DONATION);
  await expect(notes).toHaveValue('');
  await page.evaluate(() => history.go(-2));
  await expect(notes).toHaveValue('With lamps');
});

test('a file that a user attaches after their session has expired is not visible to the next user', async ({
  backOffice,
  page,
}) => {
  await page.clock.install();
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await form.fill({ Question: 'Where is my paper?' });
  const fileChooserOpened = page.waitForEvent('filechooser');
  // A click by script opens the file chooser even if the input is hidden, whereas
  // `locator.click()` waits until the element is visible.
  await form.root
    .locator('input[type=file]')
    .first()
    .evaluate((input: HTMLInputElement) => input.click());
  const fileChooser = await fileChooserOpened;
  await page.clock.fastForward('16:00');
  await expect(dialog(page)).toContainText('has been kept');
  // The chooser has stayed open while the session ran out, so the file arrives when no one is
  // signed in any more.
  await fileChooser.setFiles([{ name: 'letter.pdf', mimeType: 'application/pdf', buffer: Buffer.from('letter') }]);
  await closeDialog(page);
  // `undefined` stands for a visitor who does not sign in. Both that visitor and the next account
  // must find neither the question nor the file.
  for (const email of [undefined, 'donor@example.com']) {
    if (email) await signInAgain(page, backOffice, email);
    await navigate(page, FATWA);
    await expect(form.field('Question')).toHaveValue('');
    await expect(form.root.getByText('letter.pdf')).toHaveCount(0);
  }
});

test('an unsaved form reappears after an expired session if the same user signs in from another browser tab', async ({
  context,
  backOffice,
  page,
}) => {
  await page.clock.install();
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await form.fill({ Question: 'Where was I?' });
  const otherTab = await context.newPage();
  await otherTab.goto(`${backOffice.url}/#/home`);
  // The clock belongs to the browser context, so the session ends in both tabs. The test closes
  // the dialog in the other tab only; the one in the first tab must disappear by itself after the
  // new sign-in.
  await page.clock.fastForward('15:00');
  await expect(dialog(page)).toContainText('logged out');
  await closeDialog(otherTab);
  await signInAgain(otherTab, backOffice, 'individual@example.com');
  await expect(form.field('Question')).toHaveValue('Where was I?');
  await expect(dialog(page)).toHaveCount(0);
});

test('the browser shows no warning about unsaved changes after the user has discarded or saved the form', async ({
  backOffice,
  page,
}) => {
  const browserDialogs: string[] = [];
  // Accepting lets a reload go on, so an unwanted warning does not block the test but shows up in
  // the list that is compared with an empty one at the end.
  page.on('dialog', (question) => (browserDialogs.push(question.type()), question.accept()));
  await backOffice.openApp(page, '/register', { language: 'en' });
  const form = new Form(page);
  await form.fill({ 'Email Address': 'vera@example.com' });
  // The app asks for confirmation, because it does not keep an unsaved registration form.
  await page.getByRole('link', { name: 'logo' }).last().click();
  await closeDialog(page, 'No');
  await expect(form.field('Email Address')).toHaveValue('vera@example.com');
  await page.getByRole('link', { name: 'logo' }).last().click();
  await closeDialog(page, 'Yes');
  await expect(page).toHaveURL(/home$/);
  await navigate(page);
  await expect(form.field('Email Address')).toHaveValue('');
  await signInAgain(page, backOffice, 'individual@example.com');
  // Covers the discarded form, and the reload at the end covers the saved one.
  await page.reload();
  await navigate(page, '/profile/edit-profile');
  await form.fill({ 'First Name': 'Changed' });
  await form.root.getByRole('button', { name: 'Save' }).click();
  await expect(dialog(page)).toContainText('successfully updated');
  await page.reload();
  expect(browserDialogs).toEqual([]);
});

for (const event of ['15 minutes without activity', 'a user has signed in'])
  test(`the requests that a visitor has found with a one-time code disappear after ${event}`, async ({
    backOffice,
    page,
  }) => {
    await page.clock.install();
    const mobile = '0507654321';
    await backOffice.createRequest('CasesClient', { values: { mobileNumber: mobile } });
    await backOffice.openApp(page, '/my-requests', { language: 'en' });
    await findRequests(page, backOffice, mobile);
    const foundRequests = page.locator('app-my-requests app-request-row');
    // One row must be there first, or the check for 0 rows at the end would prove nothing.
    await expect(foundRequests).toHaveCount(1);
    if (event === '15 minutes without activity') {
      await navigate(page, '/home');
      await page.clock.fastForward('15:00');
    } else await signInAgain(page, backOffice, 'individual@example.com');
    await navigate(page);
    // Waits for the page to show its form again, because a count of 0 would also hold before the
    // page has loaded.
    await expect(new Form(page).root).toBeVisible();
    await expect(foundRequests).toHaveCount(0);
    await expect(page.getByRole('textbox', { name: 'Tel No' })).toHaveCount(0);
  });
