/*
 * Browser tests for visitors who fill in a form or request a service before they sign in. They
 * follow the input through the sign-in and its detours, and check when the form comes back, when
 * the user is asked about it and when it is deleted. The tables detours, waysToSignIn and refusals
 * hold steps that loops turn into separate tests with a shared script. Most steps depend on order:
 * a page has to be hidden or a dialog closed before the next field is filled in, because several
 * pages can be in the DOM together.
 */
import type { Page } from '@playwright/test';
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, navigate, test, waitForPageTransition, type BackOffice } from './fixtures';
import { closeDialog, dialog, Form, signIn } from './form';

const DONATION = '/new-donate-to-masjid';
const FATWA = '/services/forms/1/1/request-personal-fatwa';
const LOAD_ACCOUNT = 'AuthClient.getAccountOrContactInfo';
const { labels } = en.forms;
/**
 * The keys are the translated field labels, so this object can be spread into the input of any
 * form that has both password fields. The two values must stay equal to pass as a confirmed
 * password.
 */
const passwords = { [labels.password]: 'Velmo@2025', [labels.confirmPassword]: 'Velmo@2025' };

// Only phones offer the national digital identity.
test.use({ userAgent: 'Mozilla/5.0 (Linux; Android 14; Pixel 7) AppleWebKit/537.36 Chrome/130 Mobile Safari/537.36' });

const openMenu = (page: Page) => page.getByRole('button', { name: 'menu' }).last().click();

/** Fills in a form that needs an account, and submits it. Then the app shows the sign-in page. */
async function submitDonation(page: Page) {
  const form = new Form(page);
  await form.fill({ 'Other Notes': 'With carpets' });
  await form.submit();
  await closeDialog(page);
  await expect(page.getByText('You must log in')).toBeVisible();
}

/** Clicks a link on the page of the identity provider, which opens in a popup. */
async function clickAtIdentityProvider(page: Page, link: string) {
  // The wait starts before the click and is awaited only afterwards. If it started after the
  // click, the popup could open unnoticed and the test would hang until its timeout.
  const popup = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'UAE' }).click();
  await (await popup).getByRole('link', { name: link }).click();
}

/** Call this before filling in the next page, because the sign-in page has a field with the same label. */
const waitUntilSignInPageIsHidden = (page: Page) => expect(page.locator('app-sign-in')).toBeHidden();

/** Closes the success message. Then the sign-in page opens again, and the form is ready for input. */
const returnToSignInPage = (page: Page) => waitForPageTransition(page, () => closeDialog(page));

async function submitRegistration(page: Page) {
  await page.getByRole('button', { name: 'Continue' }).click();
  await returnToSignInPage(page);
}

/** The ways in which visitors get what they need to sign in. Each ends with the sign-in. */
const detours = {
  'creates an account': async (page: Page, backOffice: BackOffice) => {
    const email = 'noura@example.com';
    await page.getByRole('link', { name: 'Create a new account' }).click();
    await waitUntilSignInPageIsHidden(page);
    const form = new Form(page);
    await form.fill({ [labels.email]: email, ...passwords });
    await form.selectInPicker(labels.registrationType, 'Individual');
    await form.fill({
      [labels.registrationFirstName]: 'Noura',
      [labels.registrationLastName]: 'Saeed',
      [labels.mobileNumber]: '0501112223',
      [labels.idNumber]: '784199512345678',
    });
    await form.selectInDropdown(labels.nationality, 'Jordan');
    await submitRegistration(page);
    // The code exists only after the registration has been submitted. The activation request is
    // sent by the test process and not by the page, so it leaves the app's page and history alone.
    const code = await backOffice.getOneTimeCode(email);
    await fetch(`${backOffice.url}/portal/activate?email=${email}&code=${code}`);
    await signIn(page, backOffice, email);
  },
  'creates an account with the national digital identity': async (page: Page) => {
    // This detour never calls signIn, unlike the other two. The tests that use it still expect the
    // visitor to be signed in after the registration.
    await clickAtIdentityProvider(page, 'Hassan');
    await closeDialog(page, 'Cancel');
    await new Form(page).fill(passwords);
    await submitRegistration(page);
  },
  'requests a new password': async (page: Page, backOffice: BackOffice) => {
    await page.getByRole('link', { name: 'Forgot Password' }).click();
    await waitUntilSignInPageIsHidden(page);
    await new Form(page).fill({ [labels.email]: 'individual@example.com' });
    await page.getByRole('button', { name: 'Reset' }).click();
    await returnToSignInPage(page);
    await signIn(page, backOffice, 'individual@example.com');
  },
};

for (const [detour, signInAfterDetour] of Object.entries(detours)) {
  test(`a visitor who ${detour} before the sign-in continues with their form`, async ({ backOffice, page }) => {
    await backOffice.openApp(page, DONATION, { language: 'en' });
    await submitDonation(page);
    await signInAfterDetour(page, backOffice);
    await expect(new Form(page).field('Other Notes')).toHaveValue('With carpets');
    // One step back and one confirmation must be enough to reach the home page or the dashboard. A
    // second copy of the form in the history would show up here.
    await page.goBack();
    await closeDialog(page, 'Yes');
    await expect(page, 'the form is only once in the history').toHaveURL(/#\/(home|dashboard)$/);
  });

  test(`a visitor who ${detour} before the sign-in returns to the requested service`, async ({ backOffice, page }) => {
    // Here the sign-in is requested by the Apply button of a service and not by a submitted form,
    // so the check is about the destination and not about kept input.
    await backOffice.openApp(page, '/services/1/6/donate', { language: 'en' });
    await page.getByRole('button', { name: 'Apply' }).click();
    await signInAfterDetour(page, backOffice);
    await expect(page).toHaveURL(/#\/services\/.*register-in-donate-to-masjid$/);
    await page.goBack();
    await expect(page, 'the sign-in page is no longer in the history').toHaveURL(/(donate|dashboard)$/);
  });
}

/**
 * The loop below turns each entry into a test. The test about deleted forms further down also uses
 * the menu entry.
 */
const waysToSignIn = {
  'the menu': async (page: Page) => {
    await openMenu(page);
    await page.getByRole('button', { name: 'Login' }).click();
  },
  'My Account': (page: Page) => page.getByRole('tab', { name: 'My Account' }).click(),
};
for (const [name, openSignIn] of Object.entries(waysToSignIn))
  test(`a visitor who opens the sign-in from a form with ${name} decides whether to continue the form`, async ({
    backOffice,
    page,
  }) => {
    const question = 'Is this mine?';
    await backOffice.openApp(page, FATWA, { language: 'en' });
    const form = new Form(page);
    await form.fill({ Question: question });
    await openSignIn(page);
    await signIn(page, backOffice, 'individual@example.com');
    await expect(dialog(page)).toContainText('unfinished form on this device');
    // Only the two buttons close this dialog.
    await page.locator('ion-modal ion-backdrop').click({ position: { x: 5, y: 5 } });
    // This goes back inside the page and does not wait for a navigation, since none should happen.
    // The next step can only answer "Yes" if the dialog has survived both attempts.
    await page.evaluate(() => history.back());
    await closeDialog(page, 'Yes');
    await expect(form.field('Question')).toHaveValue(question);
  });

test('a visitor who cancels the sign-in at the identity provider returns to their form', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, DONATION, { language: 'en' });
  await submitDonation(page);
  await clickAtIdentityProvider(page, 'Refuse');
  await closeDialog(page);
  const form = new Form(page);
  await expect(form.field('Other Notes')).toHaveValue('With carpets');
  // The second submit shows that the restored form still works after the refusal. It leads to the
  // sign-in once more, this time with success.
  await form.submit();
  await closeDialog(page);
  await signIn(page, backOffice, 'individual@example.com');
  await expect(form.field('Other Notes')).toHaveValue('With carpets');
  await page.goBack();
  await closeDialog(page, 'Yes');
  await expect(page, 'the form is only once in the history').toHaveURL(/#\/home$/);
});

const refusals = {
  'the user does not want to continue it': (page: Page) => closeDialog(page, 'No'),
  'the session expires before the user decides': async (page: Page) => {
    // The value means 15 minutes and 0 seconds. It takes effect only because the test installs the
    // fake clock before it opens the app.
    await page.clock.fastForward('15:00');
    await expect(dialog(page)).toContainText('successfully logged out');
    await closeDialog(page);
  },
};
for (const [refusal, refuse] of Object.entries(refusals))
  test(`after a sign-in, the form of a visitor is deleted if ${refusal}`, async ({ backOffice, page }) => {
    await page.clock.install();
    await backOffice.openApp(page, FATWA, { language: 'en' });
    const form = new Form(page);
    await form.fill({ Question: 'Is this private?' });
    await waysToSignIn['the menu'](page);
    await signIn(page, backOffice, 'individual@example.com');
    await expect(dialog(page)).toContainText('unfinished form on this device');
    await refuse(page);
    // Both refusals share this check, so it accepts the dashboard as well as the home page.
    await expect(page).toHaveURL(/#\/(dashboard|home)$/);
    // Only a new visit to the form can show that the draft is gone, because the refusal has
    // already led to another page.
    await navigate(page, FATWA);
    await expect(form.field('Question')).toHaveValue('');
  });

test('the next person on the device does not get the form of a visitor who has left it', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, DONATION, { language: 'en' });
  await submitDonation(page);
  await page.getByRole('link', { name: 'logo' }).last().click();
  await expect(page).toHaveURL(/#\/home$/);
  // The Source parameter sends the next person to the same form after the sign-in. The form must
  // open there without the notes that the first visitor left.
  await navigate(page, `/sign-in?Source=${DONATION}`);
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page).toHaveURL(/new-donate-to-masjid$/);
  await expect(new Form(page).field('Other Notes')).toHaveValue('');
});

test('the form of a visitor keeps its input if the account fails to load after the sign-in', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, DONATION, { language: 'en' });
  await submitDonation(page);
  // The failure is set up after the form has been submitted and before the sign-in, so that it
  // affects the account request that follows the sign-in.
  await backOffice.mockResponse(LOAD_ACCOUNT, 'serverError');
  await signIn(page, backOffice, 'individual@example.com');
  await expect(new Form(page).field('Other Notes')).toHaveValue('With carpets');
});

test('after 15 minutes without activity, only the visible form keeps the input of a visitor', async ({
  backOffice,
  page,
}) => {
  await page.clock.install();
  await backOffice.openApp(page, FATWA, { language: 'en' });
  const form = new Form(page);
  await form.fill({ Question: 'Is this private?' });
  // The form is on the screen during the first 15 minutes and must keep its input. During the
  // second 15 minutes the home page covers it, and then the input must be gone.
  await page.clock.fastForward('15:00');
  await expect(form.field('Question')).toHaveValue(/private/);
  await page.getByRole('link', { name: 'logo' }).last().click();
  await expect(page).toHaveURL(/#\/home$/);
  await page.clock.fastForward('15:00');
  await page.goBack();
  await expect(form.field('Question')).toHaveValue('');
});
