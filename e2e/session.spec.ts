/*
 * Checks what becomes of a user's session and unsaved input when they sign in, sign out, stay
 * idle, reload or use several tabs. A typical journey fills in a form, ends the session in some
 * way, and then looks at who gets the input back: the same user after an expiry, but not another
 * user, and nobody after a deliberate sign-out in the same tab. The mocked back office can hold
 * answers, let a session expire at a chosen call and list the calls it received, so the tests
 * control the timing. Tests about idle time replace the browser's clock before the app starts.
 */
import type { Page } from '@playwright/test';
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, findRequests, Form, signIn } from './form';
import { mockCapacitor } from './capacitor-mock';

const FATWA = '/services/forms/1/1/request-personal-fatwa';
const DONATION = '/new-donate-to-masjid';
const CREATE = 'PersonalFatwaClient.createOrModifyOrRenewRequest';
const LOAD_ACCOUNT = 'AuthClient.getAccountOrContactInfo';

async function fillForm(form: Form, question: string) {
  await form.selectInPicker('Language', 'English');
  await form.selectInDropdown('Country', 'Jordan');
  await form.fill({ City: 'Karsa', Question: question });
}

/**
 * Only taps the entry. With unsaved input in this tab, a question with Yes and No follows;
 * otherwise the user is signed out at once, and the dialog that says so is left for the caller to
 * close.
 */
async function clickLogout(page: Page) {
  await page.getByRole('button', { name: 'menu' }).last().click();
  await page.getByRole('button', { name: 'Logout' }).click();
}

/** Checks that the form is empty, and that no hidden page contains the input of an earlier user. */
async function expectNoEarlierInput(page: Page, input: string) {
  await navigate(page, FATWA);
  await expect(new Form(page).field('Question')).toHaveValue('');
  // `evaluateAll` reads the fields once and does not wait, so the check above must have seen the
  // form first. The search covers the whole document, including pages that Ionic has only hidden.
  const values = await page
    .locator('input, textarea')
    .evaluateAll((fields) => fields.map((field) => 'value' in field && field.value));
  expect(values).not.toContain(input);
}

test('several clicks on the submit button submit a request only once', async ({ backOffice, page }) => {
  await mockCapacitor(page, 'success');
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'May I?');
  // Keeps the first request running, so that the further attempts below meet a submit that has not
  // ended.
  const releaseResponse = await backOffice.delayResponse(CREATE);
  const submit = form.root.locator('ion-button[type=submit]');
  // Sends the form without its button, as the Enter key can, so a disabled button alone would not
  // stop it.
  const submitForm = () => form.root.evaluate((element: HTMLFormElement) => element.requestSubmit());
  // Both clicks happen in one script, before the app can draw anything in between. Two clicks by
  // Playwright would leave it time to disable the button.
  await submit.evaluate((button: HTMLElement) => (button.click(), button.click()));
  await submitForm();
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await submitForm();
  await releaseResponse();
  await expect(dialog(page)).toContainText('Request Number');
  await expect(dialog(page)).toHaveCount(1);
  // The last 20 characters are "quest-personal-fatwa", so the back button has not left the form
  // during the submit.
  expect(page.url()).toContain(FATWA.slice(-20));
  expect(await backOffice.getCalls(CREATE)).toHaveLength(1);
});

test('a form keeps its input when the session expires on submit, but only for the same user', async ({
  backOffice,
  page,
}) => {
  const question = 'Where was I?';
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, question);
  await form.attachFiles('Other Document', 'letter.pdf');
  // Must be set up before the submit, because the session ends at the very call that carries the
  // form.
  await backOffice.expireSessionAtCall(CREATE);
  await form.submit();
  await expect(dialog(page)).toContainText('has been kept');
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/sign-in$/);
  await expectNoEarlierInput(page, question);

  // The check above has moved on to the form, so the test has to return to the sign-in page.
  await navigate(page, '/sign-in');
  // A different user signs in first. They must land on the dashboard and not in the kept form, and
  // the draft must outlast their visit.
  await signIn(page, backOffice, 'donor@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  await expectNoEarlierInput(page, question);
  await clickLogout(page);
  await closeDialog(page);

  await navigate(page, '/sign-in');
  await signIn(page, backOffice, 'individual@example.com');
  // No navigation is needed here: the sign-in itself leads the owner back to the form. Text,
  // choice and attached file must all have returned, and the restored form must be fit to submit.
  await expect(form.field('Question')).toHaveValue(question);
  await expect(form.root.getByRole('button', { name: /^Country.*Jordan/ })).toBeVisible();
  await expect(form.root.getByText('letter.pdf')).toBeVisible();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
});

test('if the session expires while the profile is being saved, the user only sees that they are signed out', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/profile/edit-profile', { as: 'individual', language: 'en' });
  const form = new Form(page);
  await form.fill({ 'First Name': 'Changed' });
  await backOffice.expireSessionAtCall('AuthClient.updateContact');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(dialog(page)).toContainText('has been kept');
  await closeDialog(page);
  // Screen readers find the page, too.
  await expect(page.getByRole('heading', { name: 'Login' })).toBeVisible();
});

test('after 15 minutes without activity, the user is signed out and can continue their form later', async ({
  backOffice,
  page,
}) => {
  // Has to come before the app starts, so that the timers of the app run on the replaced clock.
  await page.clock.install();
  await backOffice.openApp(page, '/profile/edit-profile', { as: 'individual', language: 'en' });
  const form = new Form(page);
  await form.fill({ 'First Name': 'Changed' });
  await page.clock.fastForward('14:00');
  // A user who only scrolls is active. `page.mouse.wheel()` would not wait until the app receives the event.
  await form.root.dispatchEvent('wheel');
  // By now 28 minutes have passed, but only 14 since the wheel event. Had the event not restarted
  // the count, the user would have been signed out at minute 15.
  await page.clock.fastForward('14:00');
  await expect(form.field('First Name')).toHaveValue('Changed');

  await page.clock.fastForward('15:00');
  await expect(dialog(page)).toContainText('has been kept');
  // The form must be gone from the DOM, since a merely hidden one would still contain the input.
  await expect(form.root).toHaveCount(0);
  await closeDialog(page);
  await signIn(page, backOffice, 'individual@example.com');
  await expect(form.field('First Name')).toHaveValue('Changed');
});

test('a visitor who must sign in to submit a form continues with their input and the data of their account', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, FATWA, { language: 'en' });
  const form = new Form(page);
  await form.fill({ Question: 'Of somebody else?' });
  await navigate(page, DONATION);
  await form.fill({ 'Other Notes': 'With carpets' });
  // Simulates a double tap that is faster than the dialog.
  await form.root
    .locator('ion-button[type=submit]')
    .evaluate((button: HTMLElement) => (button.click(), button.click()));
  await closeDialog(page);
  await signIn(page, backOffice, 'individual@example.com');
  await expect(form.field('Other Notes')).toHaveValue('With carpets');
  // Nobody typed this address into the form; it comes from the account that has just signed in.
  await expect(form.field('Email Address')).toHaveValue('individual@example.com');
  // The two clicks could have opened the sign-in page twice, and none may be left behind.
  await expect(page.locator('app-sign-in')).toHaveCount(0);
  // Another visitor may have filled in the other form.
  await expectNoEarlierInput(page, 'Of somebody else?');
});

test('signing out deletes the pages and the unsaved input of the user', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  await navigate(page, FATWA);
  const form = new Form(page);
  await fillForm(form, 'Is this mine?');
  await clickLogout(page);
  // Answering No must leave both the session and the input as they were.
  await closeDialog(page, 'No');
  await expect(form.field('Question')).toHaveValue('Is this mine?');
  await clickLogout(page);
  await dialog(page).getByRole('button', { name: 'Yes' }).click();
  await expect(dialog(page)).toContainText('successfully logged out');
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/home$/);
  // Zero elements means that the pages were removed, not just hidden as they are in normal
  // navigation.
  await expect(page.locator('app-home, app-request-form')).toHaveCount(0);
  await navigate(page, '/sign-in');
  await signIn(page, backOffice, 'individual@example.com');
  // Leading to the dashboard shows that no draft was kept, unlike after an expired session.
  await expect(page).toHaveURL(/#\/dashboard$/);
  await expectNoEarlierInput(page, 'Is this mine?');
});

test('a running submit ends before the session expires', async ({ backOffice, page }) => {
  await page.clock.install();
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Has it gone?');
  const releaseResponse = await backOffice.delayResponse(CREATE);
  await form.submit();
  // Waits until the back office has the request; otherwise the clock could jump ahead before the
  // submit has begun.
  await expect.poll(() => backOffice.getCalls(CREATE)).toHaveLength(1);
  // One minute more than the idle limit of 15 minutes, and yet the form stays as long as the
  // answer is outstanding.
  await page.clock.fastForward('16:00');
  await expect(form.root).toBeVisible();
  await releaseResponse();
  await expect(dialog(page)).toContainText('Request Number');
  // The user has some time to read the number of their request.
  await page.clock.fastForward('00:20');
  await expect(dialog(page)).toContainText('Request Number');
  // After 20 seconds the number was still there, and after 40 the user is signed out, so the time
  // to read ends somewhere in between.
  await page.clock.fastForward('00:20');
  await expect(dialog(page)).toContainText('successfully logged out');
  await closeDialog(page);
  await navigate(page, '/sign-in');
  await signIn(page, backOffice, 'individual@example.com');
  // The back office has received the request, so no draft waits for the user.
  await expect(page).toHaveURL(/#\/dashboard$/);
  expect(await backOffice.getCalls(CREATE)).toHaveLength(1);
});

test('a sign-out in one browser tab also signs out the other tabs, but keeps their unsaved input', async ({
  backOffice,
  context,
  page,
}) => {
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  // Tabs of one browser context share the local storage, so the new tabs are signed in without a
  // sign-in of their own.
  const [tabWithForm, otherTab] = [await context.newPage(), await context.newPage()];
  await tabWithForm.goto(`${backOffice.url}/#${FATWA}`);
  const form = new Form(tabWithForm);
  await form.fill({ Question: 'Is this still mine?' });
  await otherTab.goto(`${backOffice.url}/#/profile`);
  // Makes sure that this tab has started with the user's session before the other one ends it.
  await expect(otherTab.getByRole('link', { name: 'Edit' })).toBeVisible();

  await clickLogout(page);
  await closeDialog(page);
  await expect(otherTab).toHaveURL(/#\/sign-in/);
  await expect(dialog(tabWithForm)).toContainText('has been kept');
  await expect(form.root).toHaveCount(0);
  await closeDialog(tabWithForm);
  await tabWithForm.bringToFront();
  await signIn(tabWithForm, backOffice, 'individual@example.com');
  await expect(form.field('Question')).toHaveValue('Is this still mine?');
  // The other tab follows the sign-in, too.
  await expect(otherTab).toHaveURL(/#\/profile$/);
});

test('after a sign-out in one browser tab, another tab shows no data of the user while the app loads again', async ({
  backOffice,
  context,
  page,
}) => {
  await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
  const otherTab = await context.newPage();
  await otherTab.goto(`${backOffice.url}/#/profile`);
  const email = 'individual@example.com';
  await expect(otherTab.getByText(email).first()).toBeVisible();
  // Remembers what the tab shows until the app has loaded again, which takes long on a slow connection.
  await otherTab.evaluate(() =>
    addEventListener('pagehide', () => sessionStorage.setItem('textWhileLoading', document.body.innerText)),
  );
  await clickLogout(page);
  await expect(otherTab).toHaveURL(/#\/sign-in/);
  expect(await otherTab.evaluate(() => sessionStorage.getItem('textWhileLoading'))).not.toContain(email);
});

test('a user who reloads the app during the sign-in continues to the requested page', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/sign-in?Source=/faq', { language: 'en' });
  // The test never releases this answer. The reload discards the page that waits for it, which
  // leaves a user who has signed in but whose account has not loaded.
  await backOffice.delayResponse(LOAD_ACCOUNT);
  await signIn(page, backOffice, 'individual@example.com');
  await expect.poll(() => backOffice.getCalls(LOAD_ACCOUNT)).toHaveLength(1);
  await page.reload();
  await expect(page).toHaveURL(/#\/faq$/);
  await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
});

test('a sign-in leads to the dashboard if the return URL is unknown or forbidden, or if the account fails to load', async ({
  backOffice,
  page,
}) => {
  // The stored `{` is not valid JSON. The app must start and let the user sign in all the same.
  await backOffice.openApp(page, '/faq', { language: 'en', storage: { uaepassType: 'ا', uaepassuserinfo: '{' } });
  await navigate(page, '/nowhere');
  await expect(page).toHaveURL(/#\/home$/);
  await navigate(page, '/sign-in?Source=/no/such/page');
  await signIn(page, backOffice, 'individual@example.com');
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/dashboard$/);
  await clickLogout(page);
  await closeDialog(page);

  // This user may not open the requested form. After the error, they end up on the home page, not
  // on the dashboard.
  await navigate(page, `/sign-in?Source=${FATWA}`);
  await signIn(page, backOffice, 'special@example.com');
  await expect(dialog(page)).toContainText("You don't have permission");
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/home$/);
  await clickLogout(page);
  await closeDialog(page);

  await navigate(page, '/sign-in');
  await backOffice.mockResponse(LOAD_ACCOUNT, 'serverError');
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
});

// The text is both part of the title and the condition that picks the branch below, so the two
// places must be changed together.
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
    await expect(foundRequests).toHaveCount(1);
    if (event === '15 minutes without activity') {
      // The visitor is on another page when the time runs out, so the found requests must vanish
      // without being in view.
      await navigate(page, '/home');
      await page.clock.fastForward('15:00');
    } else {
      await navigate(page, '/sign-in');
      await signIn(page, backOffice, 'individual@example.com');
      await expect(page).toHaveURL(/#\/dashboard$/);
    }
    await navigate(page, '/my-requests');
    // Waits for the page first, because the counts of zero below would also hold while nothing is
    // shown yet.
    await expect(new Form(page).root).toBeVisible();
    await expect(foundRequests).toHaveCount(0);
    await expect(page.getByRole('textbox', { name: 'Tel No' })).toHaveCount(0);
  });

test('after each change of the language, the account loads in the new language', async ({ backOffice, page }) => {
  const loadAccount = 'AuthClient.getAccountOrContactInfo';
  await backOffice.openApp(page, '/settings', { as: 'individual', language: 'en' });
  const getLanguages = async () =>
    (await backOffice.getCalls(loadAccount)).map(({ headers }) => headers['accept-language']);
  // Set up after the start, so it holds the call for Arabic and not the first one for English.
  const releaseResponse = await backOffice.delayResponse(loadAccount);
  await page.getByRole('button', { name: 'Arabic' }).click();
  await expect.poll(getLanguages).toEqual(['en', 'ar']);
  // The user changes the language again before the account has loaded.
  await page.getByRole('button', { name: 'English' }).click();
  await releaseResponse();
  // Compares the whole history: the second change must cause a call of its own, although the call
  // for Arabic was still running when it happened.
  await expect.poll(getLanguages).toEqual(['en', 'ar', 'en']);
});
