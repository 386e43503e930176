import type { Page } from '@playwright/test';
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form, signIn, submitCredentials, tapBackdrop } from './form';
import { mockCapacitor } from './capacitor-mock';

const FATWA = '/services/forms/1/1/request-personal-fatwa';
const CREATE = 'PersonalFatwaClient.createOrModifyOrRenewRequest';
const LOAD_ACCOUNT = 'AuthClient.getAccountOrContactInfo';

const setHash = (page: Page, path: string) => page.evaluate((hash) => (location.hash = hash), path);
const getVisiblePage = (page: Page) => page.locator('.ion-page:not(.ion-page-hidden, [inert], [inert] *)').last();

async function fillForm(form: Form, question: string) {
  await form.selectInPicker('Language', 'English');
  await form.selectInDropdown('Country', 'Jordan');
  await form.fill({ City: 'Karsa', Question: question });
}

/** Opens the menu and waits for the end of its animation, because the menu cannot be closed before. */
async function openMenu(page: Page) {
  await page.getByRole('button', { name: 'menu' }).last().click();
  const menu = page.locator('ion-menu.show-menu');
  await expect
    .poll(() => menu.evaluate((element: HTMLElement & { isOpen(): Promise<boolean> }) => element.isOpen()))
    .toBe(true);
}

async function clickLogout(page: Page) {
  await openMenu(page);
  await page.getByRole('button', { name: 'Logout' }).click();
}

async function signOut(page: Page) {
  await clickLogout(page);
  await closeDialog(page);
}

test('several clicks on the submit button submit a request only once', async ({ backOffice, page }) => {
  await mockCapacitor(page, 'success');
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'May I?');
  const releaseResponse = await backOffice.delayResponse(CREATE);
  const submit = form.root.locator('ion-button[type=submit]');
  const submitForm = () => form.root.evaluate((element: HTMLFormElement) => element.requestSubmit());
  await submit.evaluate((button: HTMLElement) => (button.click(), button.click()));
  await submitForm();
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await page.goBack();
  await submitForm();
  await releaseResponse();
  await expect(dialog(page)).toContainText('Request Number');
  await expect(dialog(page)).toHaveCount(1);
  expect(page.url()).toContain(FATWA.slice(-20));
  expect(await backOffice.getCalls(CREATE)).toHaveLength(1);
});

test('the loading overlay disappears when its API call has finished, even if other calls are still pending', async ({
  backOffice,
  page,
}) => {
  await mockCapacitor(page, 'success');
  await backOffice.delayResponse('DynamicClient.getRamadanPublish');
  await backOffice.openApp(page, '/sign-in', { language: 'en' });
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);

  // The user can navigate back while a dropdown loads its options again.
  await backOffice.mockResponse('LookupsClient.getLookups', 'serverError');
  await setHash(page, FATWA);
  const form = new Form(page);
  await expect(form.field('Question')).toBeVisible();
  const overlay = page.locator('#loader-overlay');
  await backOffice.delayResponse('LookupsClient.getLookups');
  await form.root.getByRole('button', { name: /^Country/ }).click();
  await expect(overlay).toBeVisible();
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await expect(page).toHaveURL(/#\/dashboard$/);
  await expect(overlay).toHaveCount(0);
});

test('a user whose session has expired can sign in again even if the browser can no longer load scripts', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/profile', { as: 'individual', language: 'en' });
  await page.getByRole('link', { name: 'Edit' }).click();
  await expect(new Form(page).field('First Name')).toBeVisible();
  await page.route(/\.js$/, (route) => route.abort());
  await backOffice.mockResponse(LOAD_ACCOUNT, { status: 401 });
  await page.goBack();
  await expect(dialog(page)).toContainText('You must log in');
  await closeDialog(page);
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page).toHaveURL(/#\/profile$/);
});

test('a pending submit has five minutes to finish after a sign-out in another browser tab', async ({
  backOffice,
  page,
}) => {
  await page.clock.install();
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  const submitAndSignOut = async (calls: number) => {
    await fillForm(form, 'Does it hang?');
    const releaseResponse = await backOffice.delayResponse(CREATE);
    await form.submit();
    await expect.poll(() => backOffice.getCalls(CREATE)).toHaveLength(calls);
    await page.evaluate(() => {
      localStorage.removeItem('velmo_key');
      window.dispatchEvent(new StorageEvent('storage', { key: 'velmo_key' }));
    });
    return releaseResponse;
  };
  await (
    await submitAndSignOut(1)
  )();
  await expect(dialog(page)).toContainText('Request Number');
  await dialog(page).getByRole('button').last().click();
  await expect(dialog(page)).toContainText('logged out');
  await closeDialog(page);

  await setHash(page, `/sign-in?Source=${FATWA}`);
  await signIn(page, backOffice, 'individual@example.com');
  const releaseResponse = await submitAndSignOut(2);
  await page.clock.runFor('05:01');
  await closeDialog(page);
  await signIn(page, backOffice, 'donor@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  await releaseResponse();
  await expect(dialog(page)).toHaveCount(0);
});

test('a user whose session expires during a submit can sign in again and repeat the submit', async ({
  backOffice,
  page,
}) => {
  const releaseError = await backOffice.delayResponse('RequestsClient.getTermsAndConditions', { status: 401 });
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Does it hang?');
  const releaseResponse = await backOffice.delayResponse(CREATE);
  await form.submit();
  await expect.poll(() => backOffice.getCalls(CREATE)).toHaveLength(1);
  await releaseError();
  await closeDialog(page);
  await signIn(page, backOffice, 'individual@example.com');
  await expect(form.field('Question')).toHaveValue('Does it hang?');
  await releaseResponse();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
});

test('a form keeps its input until the user signs out', async ({ backOffice, page }) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Is this mine?');
  await form.attachFiles('Other Document', 'letter.pdf');
  await openMenu(page);
  await page.getByRole('button', { name: 'Settings' }).click();
  await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
  await page.goBack();
  await expect(form.field('Question')).toHaveValue('Is this mine?');
  await expect(form.root.getByText('letter.pdf')).toBeVisible();
  await expect(form.root.getByRole('button', { name: /^Country.*Jordan/ })).toBeVisible();

  await clickLogout(page);
  await closeDialog(page, 'No');
  await expect(form.field('Question')).toHaveValue('Is this mine?');
  await clickLogout(page);
  await dialog(page).getByRole('button', { name: 'Yes' }).click();
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/home$/);
  await setHash(page, FATWA);
  await expect(form.field('Question')).toHaveValue('');
  await page.goBack();
  await setHash(page, `/sign-in?Source=${FATWA}`);
  await signIn(page, backOffice, 'donor@example.com');
  await expect(form.field('Question')).toHaveValue('');
  await expect(form.root.getByText('letter.pdf')).toHaveCount(0);
});

test('a form keeps its input while the user opens other forms of the same type', async ({ backOffice, page }) => {
  const form = new Form(page);
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  await form.fill({ Question: 'Still here?' });
  await page.locator('ion-button[routerLink="/search"]:visible').click();
  await getVisiblePage(page).getByRole('searchbox').fill('qibla');
  await getVisiblePage(page).getByRole('button', { name: 'Qibla Direction', exact: true }).click();
  await expect(page).toHaveURL(/qibla/);
  await page.goBack();
  await page.waitForURL(/search/);
  await page.goBack();
  await expect(form.field('Question')).toHaveValue('Still here?');

  await setHash(page, '/case-management');
  await form.fill({ 'Request Subject': 'Carpets' });
  await setHash(page, '/profile');
  await page.getByRole('link', { name: 'Request to delete my account' }).click();
  await expect(form.field('Request Subject')).toHaveValue('Delete account');
  await page.goBack();
  await page.waitForURL(/profile/);
  await page.goBack();
  await expect(form.field('Request Subject')).toHaveValue('Carpets');
});

test('the back button of the browser first closes an open dropdown or menu', async ({ backOffice, page }) => {
  const form = new Form(page);
  await backOffice.openApp(page, '/faq', { as: 'individual', language: 'en' });
  await setHash(page, FATWA);
  await form.fill({ City: 'Karsa' });
  await form.root.getByRole('button', { name: /^Country/ }).click();
  const list = page.locator('ion-modal');
  await expect(list).toBeVisible();
  await page.goBack();
  await expect(list).toHaveCount(0);
  await openMenu(page);
  await page.goBack();
  await expect(page.locator('ion-menu:visible')).toHaveCount(0);
  await expect(form.field('City')).toHaveValue('Karsa');

  await page.reload();
  await expect(form.field('City')).toHaveValue('');
  await getVisiblePage(page).getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/#\/faq$/);
});

test('navigating back shows each visited page again', async ({ backOffice, page }) => {
  const paths = ['/faq', '/tutorial?source=home', '/services/1', '/faq', '/sign-in', '/services/1'];
  await backOffice.openApp(page, '/home', { language: 'en' });
  const openPage = async (address?: string) => {
    await navigate(page, address);
    await expect(getVisiblePage(page)).toBeInViewport();
    await expect(getVisiblePage(page).locator('app-skeleton-loader')).toHaveCount(0);
    return (await getVisiblePage(page).innerText()).slice(0, 40);
  };
  const pages: string[] = [];
  for (const address of paths) pages.push(await openPage(address));
  for (const text of pages.reverse().slice(1)) expect(await openPage()).toBe(text);
});

test('a list restores its scroll position after navigating back, even if it loads slowly', async ({
  backOffice,
  page,
}) => {
  const sermons = getVisiblePage(page).getByRole('listitem');
  await backOffice.openApp(page, '/friday-sermon', { language: 'en' });
  const last = sermons.last();
  const title = (await last.innerText()).split('\n')[0];
  await last.scrollIntoViewIfNeeded();
  await last.getByRole('link').first().click();
  await page.waitForURL(/details/);
  const releaseResponse = await backOffice.delayResponse('FridayKhotbaClient.getRequest');
  await page.goBack();
  await expect(sermons).toHaveCount(0);
  // The user visits another page before the list has loaded.
  await navigate(page, '/faq');
  await page.goBack();
  await releaseResponse();
  await expect(last).toContainText(title);
  await expect(last).toBeInViewport({ ratio: 1 });
});

test('the profile form keeps unsaved changes while the user visits another page', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  const form = new Form(page);
  await setHash(page, '/profile/edit-profile');
  await form.fill({ 'First Name': 'Changed' });
  await openMenu(page);
  await page.getByRole('button', { name: 'Settings' }).click();
  await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
  await page.goBack();
  await expect(form.field('First Name')).toHaveValue('Changed');

  const openContactForm = async () => {
    await page.getByRole('tab', { name: 'My Account' }).click();
    await page
      .getByRole('button', { name: 'Contact Us Request' })
      .or(page.getByRole('link', { name: 'Contact Us Request' }))
      .click();
  };
  await openContactForm();
  await form.fill({ 'Request Subject': 'First' });
  await openContactForm();
  await expect(form.field('Request Subject')).toHaveValue('First');
  await form.root.getByRole('button', { name: 'Cancel' }).click();
  await closeDialog(page, 'Yes');
  await openContactForm();
  await expect(form.field('Request Subject')).toHaveValue('');
});

test('a form keeps its input when the session expires on submit and the user signs in again', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Where was I?');
  await backOffice.mockResponse(CREATE, { status: 401 });
  await form.submit();
  await expect(dialog(page)).toContainText('You must log in to continue.');
  await closeDialog(page);
  await expect(page).toHaveURL(/sign-in/);
  // Navigating back to the form and failed API calls do not clear the input.
  await page.goBack();
  await expect(dialog(page)).toContainText('You must log in to continue.');
  await closeDialog(page);
  for (let failureCount = 0; failureCount < 3; failureCount++)
    await backOffice.mockResponse(LOAD_ACCOUNT, 'serverError');
  await signIn(page, backOffice, 'individual@example.com');
  await expect(dialog(page)).toContainText('Something went wrong');
  await expect(page).toHaveURL(/sign-in/);
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect.poll(() => backOffice.getCalls(LOAD_ACCOUNT)).toHaveLength(6);
  await closeDialog(page);
  await expect(form.field('Question')).toHaveValue('Where was I?');

  // If another user signs in, the app neither shows nor submits this form.
  await backOffice.mockResponse(LOAD_ACCOUNT, { status: 401 });
  await form.submit();
  await closeDialog(page);
  await signIn(page, backOffice, 'donor@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  await setHash(page, FATWA);
  await expect(form.field('Question')).toHaveValue('');
  expect(await backOffice.getCalls(CREATE)).toHaveLength(1);
});

test('a user whose session expires during a submit still sees the request number', async ({ backOffice, page }) => {
  await page.clock.install();
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Has it gone?');
  const releaseResponse = await backOffice.delayResponse(CREATE);
  await form.submit();
  await expect.poll(() => backOffice.getCalls(CREATE)).toHaveLength(1);
  await page.clock.fastForward('16:00');
  await releaseResponse();
  await expect(dialog(page)).toContainText('Request Number');
  await expect(page).toHaveURL(/#\/home$/);
  await dialog(page).getByRole('button').last().click();
  await expect(dialog(page)).toContainText('logged out');
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/home$/);
  await setHash(page, FATWA);
  await expect(form.field('Question')).toHaveValue('');
});

test('the dialog with the request number stays open when the session expires', async ({ backOffice, page }) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Has it gone?');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const { length } = await backOffice.getCalls(LOAD_ACCOUNT);
  await backOffice.mockResponse(LOAD_ACCOUNT, { status: 401 });
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect.poll(() => backOffice.getCalls(LOAD_ACCOUNT)).toHaveLength(length + 1);
  // Waits, because another dialog could still replace the request number.
  await page.waitForTimeout(500);
  await expect(dialog(page)).toContainText('Request Number');
  await dialog(page).getByRole('button').last().click();
  await expect(dialog(page)).toContainText('You must log in to continue.');
});

test('after 15 minutes without activity, an unsaved form is restored only for the same user', async ({
  backOffice,
  page,
}) => {
  await page.clock.install();
  const form = new Form(page);
  const waitForSignOut = async () => {
    await page.clock.fastForward('15:00');
    await expect(dialog(page)).toContainText('logged out');
    await expect(dialog(page)).toContainText('has been kept');
    await closeDialog(page);
    await expect(page).toHaveURL(/sign-in$/);
  };
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  // An empty form with the same URL does not replace the unsaved one.
  await navigate(page, '/faq');
  await navigate(page, FATWA);
  await navigate(page);
  await navigate(page);
  await fillForm(form, 'Where is my paper?');
  await form.attachFiles('Other Document', 'letter.pdf');
  await waitForSignOut();
  await navigate(page, FATWA);
  await expect(form.field('Question')).toHaveValue('');
  await page.goBack();
  await signIn(page, backOffice, 'individual@example.com');
  await expect(form.field('Question')).toHaveValue('Where is my paper?');
  await expect(form.field('Email Address')).toHaveValue('individual@example.com');
  await expect(form.root.getByRole('button', { name: /^Country.*Jordan/ })).toBeVisible();
  await expect(form.root.getByText('letter.pdf')).toBeVisible();

  await waitForSignOut();
  await signIn(page, backOffice, 'donor@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  await navigate(page, FATWA);
  await expect(form.field('Question')).toHaveValue('');
  await signOut(page);
  // The form is still there after another user has signed in and out.
  await navigate(page, '/sign-in');
  await signIn(page, backOffice, 'individual@example.com');
  await expect(form.field('Question')).toHaveValue('Where is my paper?');
});

test('a user who opens a page with an expired session sees the page after signing in again', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/faq', { as: 'individual', language: 'en' });
  await page.goto('about:blank');
  await backOffice.mockResponse(LOAD_ACCOUNT, { status: 401 });
  await page.goto(`${backOffice.url}/#${FATWA}`);
  await closeDialog(page);
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page).toHaveURL(/personal-fatwa/);
  await expect(new Form(page).field('Question')).toBeVisible();
});

test('a request form does not open until the details of the applicant have loaded', async ({ backOffice, page }) => {
  await backOffice.mockResponse(LOAD_ACCOUNT, 'serverError');
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await expect(form.field('Email Address')).toHaveValue('individual@example.com');

  await page.goto('/portal/');
  await backOffice.mockResponse(LOAD_ACCOUNT, 'serverError', { every: true });
  await backOffice.openApp(page, '/new-request-personal-fatwa', { as: 'individual', language: 'en' });
  await expect(getVisiblePage(page)).toContainText('Something went wrong');
  await expect(form.root).toHaveCount(0);
  await setHash(page, FATWA);
  await expect(dialog(page)).toBeVisible();
});

test('signing out in one browser tab also signs out the other tab', async ({ backOffice, page, context }) => {
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  const otherTab = await context.newPage();
  await otherTab.goto(`${backOffice.url}/#${FATWA}`);
  const form = new Form(otherTab);
  await fillForm(form, 'Who reads this?');
  await form.submit();
  await expect(dialog(otherTab)).toContainText('Request Number');
  await signOut(page);
  await expect(otherTab).toHaveURL(/#\/home$/);
  // The request number stays visible until the user closes the dialog, and no survey follows.
  await expect(dialog(otherTab)).toContainText('Request Number');
  await dialog(otherTab).getByRole('button').last().click();
  await expect(dialog(otherTab)).toContainText('logged out');
  await closeDialog(otherTab);
  await setHash(otherTab, '/faq');
  await expect(otherTab.getByRole('heading', { name: 'FAQ' })).toBeVisible();
  await expect(otherTab.locator('ion-modal')).toHaveCount(0);
  expect(await backOffice.getCalls('HappinessMeterClient.createOrModifyOrRenewRequest')).toEqual([]);
});

test('an open form keeps its input only if the same user signs in from another browser tab', async ({
  backOffice,
  page,
  context,
}) => {
  const signInOnOtherTab = async (email: string) => {
    const otherTab = await context.newPage();
    await otherTab.goto(`${backOffice.url}/#/home`);
    await expect(otherTab.locator('app-banner')).toBeVisible();
    await navigate(otherTab, '/sign-in');
    await signIn(otherTab, backOffice, email);
    await expect(otherTab).toHaveURL(/#\/dashboard$/);
    await otherTab.close();
  };
  await backOffice.openApp(page, `/sign-in?Source=${FATWA}`, { language: 'en' });
  // The user starts to sign in here, but then completes the sign-in in the other tab.
  const releaseResponse = await backOffice.delayResponse('AuthClient.login');
  await submitCredentials(page, 'individual@example.com');
  await expect.poll(() => backOffice.getCalls('AuthClient.login')).toHaveLength(1);
  await signInOnOtherTab('individual@example.com');
  await releaseResponse();
  const form = new Form(page);
  await fillForm(form, 'Is this still mine?');

  // The session expires in this tab, and the user signs in again in the other one.
  await backOffice.mockResponse(CREATE, { status: 401 });
  await form.submit();
  await expect(dialog(page)).toContainText('You must log in');
  await signInOnOtherTab('individual@example.com');
  await expect(dialog(page)).toHaveCount(0);
  await expect(form.field('Question')).toHaveValue('Is this still mine?');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  await form.startNextRequest();
  await form.fill({ Question: 'Who reads this?' });

  await signInOnOtherTab('donor@example.com');
  await expect(page).toHaveURL(/#\/home$/);
  await setHash(page, FATWA);
  await expect(form.field('Email Address')).toHaveValue('donor@example.com');
  await expect(form.field('Question')).toHaveValue('');
});

test('a dialog that is still opening closes when the user signs in from another browser tab', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/sign-in?Source=/faq', { language: 'en' });
  const { lifetime, ...token } = await backOffice.runCommand('signIn', { account: 'individual' });
  const otherSession = JSON.stringify({ ...token, expirationDate: new Date(Date.now() + lifetime * 1000) });
  await page.evaluate((token) => {
    const modalObserver = new MutationObserver(() => {
      if (!document.querySelector('ion-modal')) return;
      modalObserver.disconnect();
      localStorage.setItem('velmo_key', token);
      window.dispatchEvent(new StorageEvent('storage', { key: 'velmo_key' }));
    });
    modalObserver.observe(document.body, { childList: true, subtree: true });
  }, otherSession);
  await submitCredentials(page, 'individual@example.com');
  await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(0);
});

test('a menu that is still opening closes when the user signs out in another browser tab', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/faq', { as: 'individual', language: 'en' });
  await page.evaluate(() =>
    document.addEventListener('ionWillOpen', () => {
      localStorage.removeItem('velmo_key');
      window.dispatchEvent(new StorageEvent('storage', { key: 'velmo_key' }));
    }),
  );
  await page.getByRole('button', { name: 'menu' }).last().click();
  await expect(dialog(page)).toContainText('logged out');
  await expect(page.locator('ion-menu.show-menu')).toHaveCount(0);
});

test('a form keeps its input when the user signs in again from another browser tab', async ({
  backOffice,
  page,
  context,
}) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Is this still mine?');

  // The session was renewed in another tab, which this tab does not know yet. After the failed submit, it opens the
  // sign-in page, finds the new session and navigates back to the form.
  const { lifetime, ...token } = await backOffice.runCommand('signIn', { account: 'individual' });
  const renewedSession = JSON.stringify({ ...token, expirationDate: new Date(Date.now() + lifetime * 1000) });
  await page.evaluate((value) => localStorage.setItem('velmo_key', value), renewedSession);
  await backOffice.mockResponse(CREATE, { status: 401 });
  const returned = page.waitForURL(/sign-in/).then(() => page.waitForURL(/fatwa$/));
  await form.submit();
  await returned;
  await expect(dialog(page)).toContainText('error');
  await closeDialog(page);
  await expect(form.field('Question')).toHaveValue('Is this still mine?');

  // The user stays signed out in the other tab, and signs in again in this one.
  const otherTab = await context.newPage();
  await otherTab.goto(`${backOffice.url}/#/profile`);
  await expect(otherTab.getByRole('link', { name: 'Edit' })).toBeVisible();
  await backOffice.mockResponse(CREATE, { status: 401 });
  await form.submit();
  await closeDialog(page);
  await submitCredentials(page, 'individual@example.com');
  await expect(page.locator('app-opt-validation')).toBeVisible();
  await backOffice.mockResponse(LOAD_ACCOUNT, { status: 401 });
  await otherTab.reload();
  await closeDialog(otherTab);
  await setHash(otherTab, '/faq');
  await expect(dialog(otherTab)).toContainText('logged out');
  const code = page.locator('app-opt-validation');
  await code.getByRole('textbox').fill((await backOffice.getOneTimeCode('individual@example.com'))!);
  await code.getByRole('button', { name: 'Confirm' }).click();
  await expect(form.field('Question')).toHaveValue('Is this still mine?');
});

test('a sign-out in another browser tab discards an unsaved form, but an expired session there does not', async ({
  backOffice,
  page,
  context,
}) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Is this still mine?');
  const otherTab = await context.newPage();
  await backOffice.mockResponse(LOAD_ACCOUNT, { status: 401 });
  await otherTab.goto(`${backOffice.url}/#/settings`);
  await closeDialog(otherTab);
  await setHash(otherTab, '/faq');
  await expect(dialog(otherTab)).toContainText('logged out');
  await closeDialog(otherTab);

  await form.fill({ City: 'Here' });
  await backOffice.mockResponse(CREATE, { status: 401 });
  await form.submit();
  await closeDialog(page);
  await signIn(page, backOffice, 'individual@example.com');
  await expect(form.field('Question')).toHaveValue('Is this still mine?');
  await expect(form.field('City')).toHaveValue('Here');

  await signOut(otherTab);
  await expect(page).toHaveURL(/#\/home$/);
});

test('a user can sign out even if their account fails to load after the sign-in', async ({ backOffice, page }) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'Who am I?');
  await backOffice.mockResponse(CREATE, { status: 401 });
  await form.submit();
  await closeDialog(page);
  await backOffice.mockResponse(LOAD_ACCOUNT, 'serverError', { every: true });
  await signIn(page, backOffice, 'individual@example.com');
  await expect(dialog(page)).toContainText('Something went wrong');
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect.poll(() => backOffice.getCalls(LOAD_ACCOUNT)).toHaveLength(6);
  await expect(dialog(page)).toContainText('Something went wrong');
  await dialog(page).getByRole('button', { name: 'Cancel' }).click();
  await expect(dialog(page)).toContainText('logged out');
  await expect(page).toHaveURL(/#\/home$/);
  await page.reload();
  await setHash(page, '/dashboard');
  await expect(page).toHaveURL(/sign-in$/);
});

test("a visitor's form closes when a user without permission for this service signs in from another browser tab", async ({
  backOffice,
  page,
  context,
}) => {
  await backOffice.openApp(page, FATWA, { language: 'en' });
  await expect(new Form(page).field('Question')).toBeVisible();
  const otherTab = await context.newPage();
  await otherTab.goto(`${backOffice.url}/#/settings`);
  await otherTab.getByRole('button', { name: 'Arabic' }).click();
  await expect(otherTab.locator('html')).toHaveAttribute('lang', 'ar');
  await backOffice.storeSession(otherTab, 'special');
  await expect(dialog(page)).toContainText("You don't have permission");
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/home$/);
  await setHash(page, '/settings');
  await page.getByRole('button', { name: 'Arabic' }).click();
  await expect(page.locator('html')).toHaveAttribute('lang', 'ar');
});

for (const source of ['', `?Source=${FATWA}`])
  test(`after the sign-in, navigating back skips a page that the user may not open (URL: sign-in${source})`, async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/faq', { language: 'en' });
    await navigate(page, FATWA);
    await expect(new Form(page).field('Question')).toBeVisible();
    await navigate(page, `/sign-in${source}`);
    await signIn(page, backOffice, 'special@example.com');
    if (source) {
      await expect(dialog(page)).toContainText("You don't have permission");
      await closeDialog(page);
      await expect(page).toHaveURL(/#\/home$/);
      await page.goBack();
    }
    await expect(page).toHaveURL(/#\/dashboard$/);
    await page.goBack();
    await expect(page).toHaveURL(/#\/faq$/);
    await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
    await expect(dialog(page)).toHaveCount(0);
  });

test('a user who reloads the app during the sign-in continues to the requested page', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/sign-in?Source=/faq', { language: 'en' });
  await backOffice.delayResponse(LOAD_ACCOUNT);
  await signIn(page, backOffice, 'individual@example.com');
  await expect.poll(() => backOffice.getCalls(LOAD_ACCOUNT)).toHaveLength(1);
  await page.reload();
  await expect(page).toHaveURL(/#\/faq$/);
  await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
});

test('an unknown URL opens the home page, or the dashboard after signing in', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/nowhere', { language: 'en', storage: { uaepassType: 'ا', uaepassuserinfo: '{' } });
  await expect(page).toHaveURL(/#\/home$/);
  await setHash(page, '/sign-in?Source=/no/such/page');
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
});

test('the Cancel button of a form opens the home page if the user has started the app with the URL of the form', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
  await page.goto('about:blank');
  await page.goto(`${backOffice.url}/#${FATWA}`);
  const form = new Form(page);
  await expect(form.field('Question')).toBeVisible();
  await page
    .getByRole('button', { name: 'Search' })
    .or(page.getByRole('link', { name: 'Search' }))
    .last()
    .click();
  await page.waitForURL(/#\/search/);
  await page.goBack();
  await form.root.getByRole('button', { name: 'Cancel' }).click();
  await expect(page).toHaveURL(/#\/home$/);
});

test('navigating back skips the pages that the user has opened in the survey', async ({ backOffice, page }) => {
  const form = new Form(page);
  const answerSurvey = async () => {
    await form.submit();
    await dialog(page).getByRole('button').last().click();
    const survey = page.locator('ion-modal.velmo-survey');
    const frame = survey.frameLocator('iframe');
    await frame.getByRole('link', { name: 'Neutral' }).press('Enter');
    await frame.getByRole('status').evaluate(() => (location.hash = 'more'));
    await tapBackdrop(survey);
  };
  const number = await backOffice.createRequest('PersonalFatwaClient', {
    account: 'individual',
    values: { city: 'Karsa' },
  });
  await backOffice.setRequestState(number, 'returned');
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  await page.getByText(number).click();
  await fillForm(form, 'Where does this lead?');
  await answerSurvey();
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/dashboard$/);

  await setHash(page, FATWA);
  await fillForm(form, 'And this?');
  await answerSurvey();
  await closeDialog(page);
  // Uses the keyboard, because a tap could miss the button while the page scrolls to the top.
  await form.root.getByRole('button', { name: 'Cancel' }).press('Enter');
  await expect(page).toHaveURL(/#\/dashboard$/);
});

test.describe('Slow phone', () => {
  const field = (page: Page) => new Form(page).field('Question');

  /** Delays each animation frame, and blocks the main thread for 100 ms after each step in the history. */
  test.beforeEach(({ page }) =>
    page.addInitScript(() => {
      const requestFrame = window.requestAnimationFrame.bind(window);
      window.requestAnimationFrame = (callback) =>
        requestFrame(() => setTimeout(() => callback(performance.now()), 150));
      window.addEventListener('popstate', () => {
        const end = performance.now() + 100;
        while (performance.now() < end);
      });
    }),
  );

  /** Navigates back, and immediately clicks `link` or navigates back again, before the page has changed. */
  const navigateTwice = (page: Page, link?: string) =>
    page.evaluate((link) => {
      const next = () => (link ? document.querySelector<HTMLElement>(link)!.click() : history.back());
      window.addEventListener('popstate', next, { once: true });
      history.back();
    }, link);

  test('a form keeps its input when the user quickly navigates back several times', async ({ backOffice, page }) => {
    await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
    await field(page).fill('Still here?');
    await setHash(page, '/search');
    await expect(page.getByRole('searchbox')).toBeVisible();
    await setHash(page, '/faq');
    await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
    await navigateTwice(page);
    await expect(field(page)).toHaveValue('Still here?');

    await setHash(page, '/faq');
    await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
    await navigateTwice(page, 'app-faq:last-of-type [routerLink="/search"]');
    await expect(page).toHaveURL(/search/);
    await expect(page.getByRole('searchbox')).toBeVisible();
    await page.goBack();
    await expect(field(page)).toHaveValue('Still here?');
  });

  test('a dropdown does not open after the user has navigated back', async ({ backOffice, page }) => {
    await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
    await expect(field(page)).toBeVisible();
    await page.evaluate(() => {
      const modalObserver = new MutationObserver(() => {
        if (!document.querySelector('ion-modal')) return;
        modalObserver.disconnect();
        history.back();
      });
      modalObserver.observe(document.body, { childList: true, subtree: true });
    });
    await new Form(page).root.getByRole('button', { name: 'Country' }).click();
    await expect(page).toHaveURL(/#\/home$/);
    await expect(page.locator('ion-modal')).toHaveCount(0);
  });

  test('the home page loads its banner only once if the user closes the tutorial quickly', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/home', { language: 'en' });
    const countBannerCalls = async () => (await backOffice.getCalls('PortalContentClient.getBannerContent')).length;
    await expect(page.locator('app-banner h2').first()).toBeVisible();
    const before = await countBannerCalls();
    await page.evaluate(() => {
      const skip = () => document.querySelector<HTMLElement>('app-tutorial ion-button')!.click();
      document.addEventListener('ionViewDidEnter', skip, { capture: true, once: true });
      location.hash = '/tutorial?source=home';
    });
    await expect.poll(countBannerCalls).toBeGreaterThan(before);
    await expect(page.locator('app-tutorial')).toBeHidden();
    expect(await countBannerCalls()).toBe(before + 1);
  });

  test('if two visitors fill in the same form one after the other, navigating back shows the input of each visitor', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, FATWA, { language: 'en' });
    const search = async () => {
      await setHash(page, '/search');
      await expect(page.getByRole('searchbox')).toBeVisible();
    };
    await field(page).fill('The first');
    await search();
    // Simulates a long time without activity.
    await page.evaluate(() => localStorage.setItem('lastActive', '1'));
    await setHash(page, FATWA);
    await expect(field(page)).toHaveValue('');
    await field(page).fill('The second');
    await search();
    await page.evaluate(() => history.go(-3));
    await expect(field(page)).toHaveValue('The first');
    await page.evaluate(() => history.go(2));
    await expect(field(page)).toHaveValue('The second');
  });

  test('a user who signs in after another user does not see the form and the page of that user', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
    const form = new Form(page);
    await fillForm(form, 'Whose is this?');
    await backOffice.mockResponse(CREATE, { status: 401 });
    await form.submit();
    await closeDialog(page);
    await signIn(page, backOffice, 'donor@example.com');
    await expect(page).toHaveURL(/#\/dashboard$/);
    await expect(page.locator('app-sign-in')).toHaveCount(0);
    await navigate(page);
    await expect(field(page)).toHaveValue('');
  });

  test('a user can navigate back from a page that they have opened while the app was still starting', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/home', { language: 'en' });
    let start = () => undefined as void;
    const started = new Promise<void>((resolve) => (start = resolve));
    await page.route(/\/main-.*js$/, (route) => started.then(() => route.continue()));
    await page.reload({ waitUntil: 'commit' });
    await setHash(page, '/settings');
    start();
    await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
    await page.goBack();
    await expect(page.locator('app-banner')).toBeVisible();
    await expect(page.getByRole('heading', { name: 'Settings' })).toBeHidden();
  });
});

test('only one sign-in page is visible after opening it with two different return URLs', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/sign-in?Source=/faq', { language: 'en' });
  const [firstPage, secondPage] = [0, 1].map((nth) => page.locator('app-sign-in').nth(nth));
  await expect(firstPage.locator('form')).toBeVisible();
  await setHash(page, '/sign-in?Source=/search');
  await expect(secondPage.locator('form')).toBeVisible();
  await expect(firstPage).toBeHidden();
});

test('a user whose session has expired must sign in again, even on a page whose URL starts with "register"', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/home', { as: 'charity', language: 'en' });
  await backOffice.mockResponse('DocumentsClient.getDocumentConfiguration', { status: 401 });
  await setHash(page, '/register-new-external-charity');
  await closeDialog(page);
  await expect(page).toHaveURL(/sign-in\?Source=%2Fregister-new-external-charity$/);
});
