/*
 * Drives the sign-in pages in a browser against a simulated back office and identity provider,
 * from the first click to the end of the session. One path runs from the credentials through a
 * one-time code to the requested page or the dashboard. The other runs through a popup or a phone
 * app of the identity provider, and may lead on to linking an account or registering. Many tests
 * then leave, reload or wait, and check that passwords and identities do not reach the next person
 * on the device. A fake clock or a phone mock has to be installed before the app opens.
 */
import type { Page } from '@playwright/test';
import ar from '../public/assets/i18n/ar.json' with { type: 'json' };
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, navigate, test, waitForPageTransition, type BackOffice } from './fixtures';
import { Form } from './form';
import { getOpenWebsites, mockCapacitor } from './capacitor-mock';

const texts = { ar, en };
const { submit } = en.forms.notifications;
const password = 'Velmo@2025';
/**
 * The app answers this address with one that ends in individuals/request-fatwa-for-official-use,
 * so the tests match that ending instead of this value.
 */
const RETURN_URL = '/services/forms/1/1/request-fatwa-for-official-use';

// Only phones offer the national digital identity.
test.use({ userAgent: 'Mozilla/5.0 (Linux; Android 14; Pixel 7) AppleWebKit/537.36 Chrome/130 Mobile Safari/537.36' });

/**
 * Takes the last dialog in the document if several exist. It counts zero only when no dialog is
 * left at all, which closeDialog relies on.
 */
const modal = (page: Page) => page.locator('ion-modal').last();

/**
 * The labels come from `words`, so they must be in the language in which the app was opened. The
 * password label is matched exactly, because role names otherwise match on a part of the text.
 */
async function submitCredentials(page: Page, email: string, typed = password, words = en) {
  const { labels, buttons } = words.forms;
  await page.getByRole('textbox', { name: labels.email }).fill(email);
  await page.getByRole('textbox', { name: labels.password, exact: true }).fill(typed);
  await page.getByRole('button', { name: buttons.login.label }).click();
}

/** Enters the one-time code, which exists only after the dialog has opened. */
async function submitCode(page: Page, code: () => Promise<string | null>, words = en) {
  // `code` is a function, not a value, so that the code is looked up after this wait and not when
  // the caller starts.
  await expect(modal(page)).toContainText(words.otpValidation);
  await modal(page)
    .getByRole('textbox')
    .fill((await code())!);
  await modal(page).getByRole('button', { name: words.forms.buttons.confirm.label }).click();
}

/**
 * Returns only once the sign-in page has left the document, so callers can navigate at once
 * without interrupting the sign-in. The parameters also fit the table `events`, where this
 * function is used as an event.
 */
async function signInWithPassword(page: Page, backOffice: BackOffice) {
  await submitCredentials(page, 'donor@example.com');
  await submitCode(page, () => backOffice.getOneTimeCode('donor@example.com'));
  await expect(page.locator('app-sign-in')).toHaveCount(0);
}

/**
 * Waits until the dialog is gone. Otherwise the next check could read the old dialog, or the next
 * click could land on it.
 */
async function closeDialog(page: Page, words = en, button: 'confirm' | 'cancel' = 'confirm') {
  await modal(page).getByRole('button', { name: words.forms.buttons[button].label }).click();
  await expect(modal(page)).toHaveCount(0);
}

/**
 * Works for any message with a confirm button, so the sign-out tests use it for their success
 * message too.
 */
async function expectError(page: Page, message: string) {
  await expect(modal(page)).toContainText(message);
  await closeDialog(page);
}

for (const [language, words] of Object.entries(texts)) {
  test(`a visitor signs in with a password and a one-time code, and returns to the requested page (${language})`, async ({
    page,
    backOffice,
  }) => {
    await backOffice.openApp(page, `/sign-in?Source=${RETURN_URL}`, { language: language as 'ar' | 'en' });
    await expect(page.getByText(words.forms.validations.mustLogin)).toBeVisible();
    await submitCredentials(page, 'individual@example.com', password, words);
    await submitCode(page, () => backOffice.getOneTimeCode('individual@example.com'), words);
    await expect(page).toHaveURL(/individuals\/request-fatwa-for-official-use$/);
    // The sign-in page is no longer in the history.
    await page.goBack();
    // Home is one step back. If the sign-in had added to the history instead of replacing its
    // page, this step would show the sign-in form again.
    await expect(page).toHaveURL(/#\/home$/);
  });
}

test('a visitor whose sign-in is rejected sees the reason and an empty form', async ({ page, backOffice }) => {
  await backOffice.openApp(page, '/sign-in', { language: 'en' });
  // Each row holds an email address, a password, the expected message and, in the last four rows,
  // a mocked response. Those four use valid credentials, so the mocked response alone causes the
  // rejection. A wrong password and an unknown address give the same message.
  const rejectedSignIns = [
    ['individual@example.com', 'Velmo@2024', submit.errorAccountNotExist],
    ['nobody@example.com', password, submit.errorAccountNotExist],
    ['unconfirmed@example.com', password, submit.errorAccountNotConfirmed],
    ['unapproved@example.com', password, submit.errorAccountNotApproved],
    ['individual@example.com', password, submit.errorAccountNotExist, { status: 400 }],
    ['individual@example.com', password, submit.errorAccountNotExist, { status: 401 }],
    ['individual@example.com', password, submit.errorAccountNotExist, { body: {} }],
    ['individual@example.com', password, submit.errorAccountNotExist, 'emptyBody'],
  ] as const;
  for (const [email, typed, message, mockedResponse] of rejectedSignIns) {
    if (mockedResponse) await backOffice.mockResponse('AuthClient.login', mockedResponse);
    await submitCredentials(page, email, typed);
    await expectError(page, message);
    // Checked in each round, so an address left over from one rejection cannot go unnoticed when
    // the next round fills the field.
    await expect(page.getByRole('textbox', { name: en.forms.labels.email })).toHaveValue('');
  }
  // None of the eight rejected sign-ins may request a one-time code.
  expect(await backOffice.getCalls('AuthClient.createOTP')).toEqual([]);
});

test('the sign-in form keeps its input after a wrong code or a failed API call', async ({ page, backOffice }) => {
  const email = 'individual@example.com';
  // Clicks the button without filling anything in. Each use therefore succeeds only if the form
  // has kept both the address and the password.
  const submitAgain = () => page.getByRole('button', { name: en.forms.buttons.login.label }).click();
  await backOffice.openApp(page, '/sign-in', { language: 'en' });

  await submitCredentials(page, email);
  await submitCode(page, async () => 'abcdef');
  await expectError(page, submit.wrongOTPExpired);

  await submitAgain();
  // The dialog must be open before the code is expired, because there is no code to expire until
  // then.
  await expect(modal(page)).toBeVisible();
  await backOffice.runCommand('expireCode', { address: email });
  await submitCode(page, () => backOffice.getOneTimeCode(email));
  // The right code entered too late has its own message, different from the one for a wrong code
  // above.
  await expectError(page, submit.OTPExpired);

  await submitAgain();
  await closeDialog(page, en, 'cancel');

  const failures = [
    ['login', 'serverError'],
    ['login', 'captivePortal'],
    ['login', 'noContent'],
    ['createOTP', 'rejected'],
    ['createOTP', 'serverError'],
  ] as const;
  // Each mocked response affects one call. Nothing is reset between the rounds, and the sign-in at
  // the end of the test still succeeds.
  for (const [operation, fault] of failures) {
    await backOffice.mockResponse(`AuthClient.${operation}`, fault);
    await submitAgain();
    await expectError(page, en['generic-error'].text);
  }

  // This call fails only after the code is entered, so the code dialog still opens here, unlike in
  // the loop above.
  await backOffice.mockResponse('AuthClient.getOtpByEmail', 'serverError');
  await submitAgain();
  await submitCode(page, () => backOffice.getOneTimeCode(email));
  await expectError(page, en['generic-error'].text);

  // The sign-in continues after an empty response, because the code may have been sent.
  await backOffice.mockResponse('AuthClient.createOTP', 'emptyBody');
  await submitAgain();
  await submitCode(page, () => backOffice.getOneTimeCode(email));
  await expect(page).toHaveURL(/#\/dashboard$/);
});

test('the sign-in form is empty when it opens again, and loses the password after 15 minutes without activity', async ({
  page,
  backOffice,
}) => {
  // The fake clock has to be in place before the app starts its timers, or the jumps in time below
  // would not reach them.
  await page.clock.install();
  await backOffice.openApp(page, '/sign-in', { language: 'en' });
  // The order is email, then password, and expectAll takes its values in the same order.
  const inputs = [en.forms.labels.email, en.forms.labels.password].map((name) =>
    page.getByRole('textbox', { name, exact: true }),
  );
  // Both fields get the same text, so the later check can show that the address stays while the
  // password goes.
  const fill = async () => {
    for (const input of inputs) await input.fill('vera@example.com');
  };
  const expectAll = async (...values: string[]) => {
    for (const [index, input] of inputs.entries()) await expect(input).toHaveValue(values[index]);
    // The form must not show validation errors to the next visitor.
    for (const input of inputs) await expect(input).toHaveAttribute('aria-invalid', 'false');
  };
  for (const link of ['Forgot Password', 'Create a new account', 'logo']) {
    await fill();
    await page.getByRole('link', { name: link }).click();
    // Waits until the page has been left before going back. The check also passes if the page
    // stays in the document without being shown.
    await expect(page.locator('app-sign-in')).toBeHidden();
    await page.goBack();
    await expectAll('', '');
  }
  // The second round shows that the inactivity timer starts again after it has run out once.
  for (let times = 0; times < 2; times++) {
    await fill();
    await page.clock.fastForward('15:00');
    await expectAll('vera@example.com', '');
  }
});

test('the form for a new password is empty when it opens again', async ({ page, backOffice }) => {
  await backOffice.openApp(page, '/change-password', { as: 'individual', language: 'en' });
  const form = new Form(page);
  await form.fill({ [en.forms.labels.currentPassword]: password });
  // Leaves through a tab instead of a link, and so without sending the form.
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(page).toHaveURL(/#\/home$/);
  await page.goBack();
  await expect(form.field(en.forms.labels.currentPassword)).toHaveValue('');
});

test.describe('National digital identity', () => {
  const clickSignIn = (page: Page, words = en) =>
    page.getByRole('button', { name: words.buttons['login-with-uae-pass'].title }).click();

  /** Starts the sign-in, and returns the page of the identity provider, which opens in a popup. */
  async function openIdentityProvider(page: Page, words = en): Promise<Page> {
    // The wait has to start before the click, since a popup that opens sooner would be missed.
    const popupOpens = page.waitForEvent('popup');
    await clickSignIn(page, words);
    return popupOpens;
  }

  /** Clicks a link on the page of the identity provider. */
  async function signInAs(page: Page, choice: string, words = en) {
    // Opens a popup of its own. A test that already holds one must click the link in that popup
    // instead, or a second sign-in starts.
    const popup = await openIdentityProvider(page, words);
    await popup.getByRole('link', { name: choice }).click();
  }

  /** The message on the sign-in page with the name of the identity that the user links to an account. */
  const linkMessage = en.forms.validations.loginUae.replace('{{name}}', '\u2068Hassan Al Ali\u2069');

  const openSignIn = (page: Page, backOffice: BackOffice, language: 'ar' | 'en' = 'en') =>
    backOffice.openApp(page, `/sign-in?Source=${RETURN_URL}`, { language });

  for (const [language, words] of Object.entries(texts)) {
    test(`a visitor cancels the sign-in at the identity provider, then signs in (${language})`, async ({
      page,
      backOffice,
    }) => {
      await openSignIn(page, backOffice, language as 'ar' | 'en');
      await signInAs(page, 'Refuse', words);
      await expect(modal(page)).toContainText(words['generic-error'].uaepasscanceled);
      await closeDialog(page, words);
      // A cancelled sign-in ends on the home page, so the test has to open the sign-in page again,
      // with the return address.
      await expect(page).toHaveURL(/#\/home$/);

      await page.goto(`/#/sign-in?Source=${RETURN_URL}`);
      await signInAs(page, 'Ahmed', words);
      await expect(page).toHaveURL(/individuals\/request-fatwa-for-official-use$/);
      // The page that handles the provider's answer must be gone, so that the back button leads
      // home and not into a used sign-in.
      await expect(page.locator('app-uaepass-page')).toHaveCount(0);
      await page.getByRole('button', { name: words.identity.backButton.title }).click();
      await expect(page).toHaveURL(/#\/home$/);
    });
  }

  test('after a cancelled sign-in, the next sign-in does not open the page that was requested before', async ({
    page,
    backOffice,
  }) => {
    await openSignIn(page, backOffice);
    const popup = await openIdentityProvider(page);
    await popup.close();
    await page.getByRole('button', { name: en.identity.backButton.title }).click();
    await expect(page.locator('app-sign-in')).toBeHidden();
    // Changes the address inside the running app, without a reload. A return address kept in
    // memory would survive this and show up as the wrong page below.
    await page.evaluate(() => (location.hash = '/sign-in'));
    await signInAs(page, 'Ahmed');
    await expect(page).toHaveURL(/#\/dashboard$/);
  });

  test('if a reload interrupts the sign-in with the national digital identity, the visitor can start it again', async ({
    page,
    backOffice,
  }) => {
    await openSignIn(page, backOffice);
    // Holds back the answer so that the app is still on the page /authstate when the reload comes.
    await backOffice.delayResponse('AuthClient.loginByUaePass');
    await signInAs(page, 'Ahmed');
    await expect(page).toHaveURL(/#\/authstate$/);
    await page.reload();
    await expectError(page, en['generic-error'].uaepassagain);
    await signInAs(page, 'Ahmed');
    await expect(page).toHaveURL(/#\/dashboard$/);
  });

  test('signing in with the national digital identity replaces the session of another user', async ({
    page,
    backOffice,
  }) => {
    // Starts with a session of another user, which the identity chosen next has to replace.
    await backOffice.openApp(page, '/sign-in', { as: 'individual', language: 'en' });
    await signInAs(page, 'Fatima');
    await expect(page.getByRole('heading', { name: /^Welcome فاطمة/ })).toBeVisible();
    await expect(page).toHaveURL(/#\/dashboard$/);
    expect(await backOffice.getCalls('AuthClient.loginByUaePass')).toHaveLength(1);
  });

  // Each key completes a test title, and each event must leave the first popup open, because the
  // test clicks in it afterwards. The entry for inactivity relies on the clock that the test
  // installs.
  const events: Record<string, (page: Page, backOffice: BackOffice) => Promise<unknown>> = {
    'the visitor has opened another page': async (page) => {
      await page.getByRole('link', { name: 'logo' }).click();
      await expect(page).toHaveURL(/#\/home$/);
    },
    'the visitor has cancelled a second sign-in': async (page) => {
      await signInAs(page, 'Refuse');
      await closeDialog(page);
    },
    '15 minutes without activity': (page) => page.clock.fastForward('15:00'),
    'the next user has signed in with a password': signInWithPassword,
  };
  for (const [event, causeEvent] of Object.entries(events))
    test(`a sign-in at the identity provider has no effect after ${event}`, async ({ page, backOffice }) => {
      await page.clock.install();
      await openSignIn(page, backOffice);
      const popup = await openIdentityProvider(page);
      const signInOfVisitor = popup.getByRole('link', { name: 'Ahmed' });
      // The provider's page has to be loaded before the event, so that only the click is left to
      // do afterwards.
      await expect(signInOfVisitor).toBeVisible();
      await causeEvent(page, backOffice);
      // The popup closes by itself after the click, so the wait for it has to be set up first.
      const popupCloses = popup.waitForEvent('close');
      await signInOfVisitor.click();
      await popupCloses;
      // The app would show the result in this time.
      await page.waitForTimeout(1000);
      await expect(modal(page)).toHaveCount(0);
      // No dialog and no call together show that the late result was dropped, and not tried and
      // refused.
      expect(await backOffice.getCalls('AuthClient.loginByUaePass')).toEqual([]);
    });

  test('a user who signs in with a password instead of the national digital identity can edit their profile', async ({
    page,
    backOffice,
  }) => {
    // The stored flag marks an earlier sign-in with the digital identity. If the password sign-in
    // did not override it, the edit link would be missing at the end.
    await backOffice.openApp(page, '/sign-in', {
      as: 'individual',
      language: 'en',
      storage: { loggedInByUAEPASS: 'true' },
    });
    await signInWithPassword(page, backOffice);
    await expect(page).toHaveURL(/#\/dashboard$/);
    await page.goto('/#/profile');
    await expect(page.getByRole('link', { name: en.forms.buttons.edit.label })).toBeVisible();
  });

  /** Signs a person without an account in at the identity provider, and opens the page that links an account. */
  async function openLinkPage(page: Page, backOffice: BackOffice) {
    await openSignIn(page, backOffice);
    await signInAs(page, 'Hassan');
    await expect(modal(page)).toContainText(en.uaepass.message.header);
    // Confirming leads to the page that links an account. Cancelling the same dialog leads to the
    // registration, as other tests below do.
    await closeDialog(page);
    await expect(page).toHaveURL(/#\/sign-in-uaepass$/);
    await expect(page.getByText(linkMessage)).toBeVisible();
  }

  /** Opens the page "Forgot Password", and waits for it, because the sign-in page has a field with the same label. */
  async function openPasswordReset(page: Page) {
    await page.getByRole('link', { name: 'Forgot Password' }).click();
    await expect(page.locator('app-sign-in')).toBeHidden();
  }

  // Comes after the credentials have been submitted. After Yes, the sign-in finishes without a
  // one-time code. After No, the usual code dialog follows.
  async function answerLinkQuestion(page: Page, answer: 'Yes' | 'No') {
    // The characters around the name are Unicode isolates, which keep its writing direction from
    // disturbing the sentence. They are part of the text, so the expected string needs them too.
    await expect(modal(page)).toContainText('the UAE PASS of \u2068Hassan Al Ali\u2069');
    await modal(page).getByRole('button', { name: answer }).click();
  }

  test('a visitor links their national digital identity to an existing account by entering the password of the account', async ({
    page,
    backOffice,
  }) => {
    await openLinkPage(page, backOffice);
    await submitCredentials(page, 'charity@example.com');
    // A tap outside the dialog is no answer.
    await page.locator('ion-modal ion-backdrop').click({ position: { x: 5, y: 5 } });
    // Finds the question still open, which shows that the tap on the backdrop neither closed nor
    // answered it.
    await answerLinkQuestion(page, 'Yes');
    await expect(page).toHaveURL(/individuals\/request-fatwa-for-official-use$/);
  });

  test('the next person on the device can sign in without linking their account to the identity of another person', async ({
    page,
    backOffice,
  }) => {
    await openLinkPage(page, backOffice);
    await submitCredentials(page, 'charity@example.com');
    await answerLinkQuestion(page, 'No');
    await submitCode(page, () => backOffice.getOneTimeCode('charity@example.com'));
    await expect(page).toHaveURL(/individuals\/request-fatwa-for-official-use$/);
    // The request itself is checked, because the sign-in would look the same on the screen if the
    // identity had been sent along and linked.
    const [{ body }] = await backOffice.getCalls('AuthClient.login');
    expect(body).not.toHaveProperty('uuid');
  });

  test('the sign-in page forgets the national digital identity when the visitor opens another page', async ({
    page,
    backOffice,
  }) => {
    // Leaves once straight from the linking page and once by way of the password reset, because
    // the reset page is a detour on which the identity is kept.
    for (const requestsPassword of [false, true]) {
      await openLinkPage(page, backOffice);
      if (requestsPassword) await openPasswordReset(page);
      await page.getByRole('link', { name: 'logo' }).click();
      await expect(page).toHaveURL(/#\/home$/);
      // Goes straight to the address of the linking page without a reload, so an identity still in
      // memory would bring its message back.
      await page.evaluate(() => (location.hash = '/sign-in-uaepass'));
      await expect(page.getByRole('heading', { name: 'Login' })).toBeVisible();
      await expect(page.getByText(linkMessage)).toHaveCount(0);
    }
  });

  test('a visitor who has forgotten their password can still link their national digital identity afterwards', async ({
    page,
    backOffice,
  }) => {
    await openLinkPage(page, backOffice);
    await openPasswordReset(page);
    await new Form(page).fill({ [en.forms.labels.email]: 'charity@example.com' });
    await page.getByRole('button', { name: 'Reset' }).click();
    // Closing the dialog also leads back to the sign-in page. The wait wraps the closing so that
    // the credentials below are not typed into a page that is moving away.
    await waitForPageTransition(page, () => closeDialog(page));
    // The message with the name shows that the identity has outlasted the reset.
    await expect(page.getByText(linkMessage)).toBeVisible();
    await submitCredentials(page, 'charity@example.com');
    await answerLinkQuestion(page, 'Yes');
    await expect(page).toHaveURL(/individuals\/request-fatwa-for-official-use$/);
  });

  test('the next person on the device does not register with the identity of a visitor who has forgotten their password', async ({
    page,
    backOffice,
  }) => {
    await openLinkPage(page, backOffice);
    await openPasswordReset(page);
    // Going back and then choosing to register is not the way of someone who has just reset a
    // password, so the identity must not come along.
    await page.goBack();
    await page.getByRole('link', { name: 'Create a new account' }).click();
    await expect(page).toHaveURL(/#\/register\?/);
    await navigate(page, '/register/uaepass');
    // The personal fields depend on the registration type, so it has to be chosen before the first
    // name can be checked.
    await new Form(page).selectInPicker(en.forms.labels.registrationType, 'Individual');
    await expect(new Form(page).field('First Name')).toHaveValue('');
  });

  test('a visitor can register with their national digital identity instead of linking it to an account', async ({
    page,
    backOffice,
  }) => {
    await openLinkPage(page, backOffice);
    // Straight from the linking page the identity does come along, unlike after the detour through
    // the password reset in the test above.
    await page.getByRole('link', { name: 'Create a new account' }).click();
    await expect(new Form(page).field('First Name')).toHaveValue('Hassan');
  });

  test('after 15 minutes without activity, the next visitor cannot use the identity of the previous one', async ({
    page,
    backOffice,
  }) => {
    await page.clock.install();
    await openSignIn(page, backOffice);
    await signInAs(page, 'Hassan');
    await closeDialog(page);
    await expect(page.getByText(linkMessage)).toBeVisible();
    // First case: the time runs out on the linking page. The second half of the test repeats this
    // on the registration form, where the personal data is already filled in.
    await page.clock.fastForward('15:00');
    await expect(page.getByText(linkMessage)).toHaveCount(0);

    await signInAs(page, 'Hassan');
    await closeDialog(page, en, 'cancel');
    const name = new Form(page).field('First Name');
    await expect(name).toHaveValue('Hassan');
    await page.clock.fastForward('15:00');
    // The field disappears with the personal data, and returns only when a registration type is
    // chosen again.
    await expect(name).toHaveCount(0);
    await new Form(page).selectInPicker(en.forms.labels.registrationType, 'Individual');
    await expect(name).toHaveValue('');
    // An empty field is not enough. The next visitor must also be able to type a name of their
    // own.
    await expect(name).toBeEnabled();
  });

  test('a visitor without an account registers with their national digital identity', async ({ page, backOffice }) => {
    await backOffice.runCommand('identityPolls', { count: 2 });
    await openSignIn(page, backOffice);
    await signInAs(page, 'Hassan');
    // Cancelling here declines to link an existing account, and so opens the registration.
    await closeDialog(page, en, 'cancel');
    await expect(page).toHaveURL(/#\/register\/uaepass$/);
    // Navigating forward does not show the personal data again.
    await page.getByRole('button', { name: 'Back' }).click();
    await expect(page).toHaveURL(/#\/sign-in/);
    // Going forward restores the address of the registration, but the field below must be empty.
    await page.goForward();
    await expect(page).toHaveURL(/#\/register\/uaepass$/);
    await expect(new Form(page).field('Email Address')).toHaveValue('');
    // The authorization code can be used only once, so navigating back skips its page.
    await page.goBack();
    await expect(page).toHaveURL(/#\/sign-in/);
    await signInAs(page, 'Hassan');
    await closeDialog(page, en, 'cancel');
    await expect(page).toHaveURL(/#\/register\/uaepass$/);

    const { labels, buttons } = en.forms;
    // Only the two password fields are filled in by hand, since the personal data comes from the
    // identity.
    await new Form(page).fill({ [labels.password]: 'Welcome#2026', [labels.confirmPassword]: 'Welcome#2026' });
    // The registration is sent with a button that has the same label as the one on the sign-in
    // page.
    await page.getByRole('button', { name: buttons.login.label }).click();
    await expect(modal(page)).toContainText(submit.successfulyLoggedInUsingUaePass);
    await closeDialog(page);
    await expect(page.getByRole('heading', { name: /^Welcome/ })).toBeVisible();
  });

  // Takes the last match, because more than one menu button can be in the document.
  async function clickLogout(page: Page) {
    await page.getByRole('button', { name: 'menu' }).last().click();
    await page.getByRole('button', { name: en.header.logout.label }).click();
  }

  /** Expects that an action signs the user out at the identity provider, whose sign-out page leads back to the app. */
  async function expectSignOutAtProvider(page: Page, action: () => Promise<unknown>) {
    // Starts to listen before the action, because the request may be sent before the action has
    // returned.
    const signOutPage = page.waitForRequest(/idshub\/logout/);
    await action();
    await signOutPage;
    // A test must not end earlier, because Chromium sometimes cannot close a page that is being redirected.
    await expectError(page, submit.SuccessfullyLoggedOutDetails);
    await expect(page).toHaveURL(/#\/home$/);
  }

  // Both ways of starting a session, a known identity and a newly linked one, must end with the
  // same sign-out.
  for (const hasAccount of [true, false])
    test(`signing out also ends the session at the identity provider${hasAccount ? '' : ', if the user has just linked their account'}`, async ({
      backOffice,
      page,
    }) => {
      await openSignIn(page, backOffice);
      await signInAs(page, hasAccount ? 'Ahmed' : 'Hassan');
      if (!hasAccount) {
        await closeDialog(page);
        await submitCredentials(page, 'charity@example.com');
        await answerLinkQuestion(page, 'Yes');
      }
      await expect(page).toHaveURL(/individuals\/request-fatwa-for-official-use$/);
      await expectSignOutAtProvider(page, () => clickLogout(page));
    });

  test('signing out also ends a session at the identity provider that the app has ignored', async ({
    backOffice,
    page,
  }) => {
    await openSignIn(page, backOffice);
    const popup = await openIdentityProvider(page);
    // The visitor signs in with a password while the popup is still open. The identity chosen
    // afterwards starts a session at the provider that the app does not use.
    await signInWithPassword(page, backOffice);
    const popupCloses = popup.waitForEvent('close');
    await popup.getByRole('link', { name: 'Ahmed' }).click();
    await popupCloses;
    // The current user came in with a password, yet signing out must still visit the provider.
    await expectSignOutAtProvider(page, () => clickLogout(page));
  });

  test('15 minutes without activity also end the session at the identity provider', async ({ backOffice, page }) => {
    await page.clock.install();
    await backOffice.openApp(page, '/sign-in', { language: 'en' });
    await signInAs(page, 'Ahmed');
    await expect(page).toHaveURL(/#\/dashboard$/);
    // Passing time takes the place of the click on the menu, and the same sign-out page must
    // follow.
    await expectSignOutAtProvider(page, () => page.clock.fastForward('15:00'));
  });

  for (const reason of ['unsaved input', 'no connection', 'no response'])
    test(`if the app cannot end the session at the identity provider because of ${reason}, the next sign-out ends it`, async ({
      backOffice,
      context,
      page,
    }) => {
      await page.clock.install();
      // The return address leads to a form with a notes field, which the case with unsaved input
      // needs. The other two cases leave it empty.
      await backOffice.openApp(page, '/sign-in?Source=/new-donate-to-masjid', { language: 'en' });
      await signInAs(page, 'Ahmed');
      const notes = new Form(page).field('Other Notes');
      await expect(notes).toBeVisible();
      const hasInput = reason === 'unsaved input';
      if (hasInput) await notes.fill('With carpets');
      // Only the identity provider has no connection. Otherwise, the preloading of a page could fail, too.
      if (reason === 'no connection') await context.route('**/identity-provider', (route) => route.abort());
      // A handler that does nothing leaves the request pending, so the app gets neither an answer
      // nor an error.
      if (reason === 'no response') await context.route('**/identity-provider', () => undefined);
      await page.clock.fastForward('15:00');
      // Unsaved input keeps the form and gives a message of its own. In the other two cases, the
      // user is told of the sign-out although the provider was not reached.
      await expectError(page, hasInput ? submit.formWaits : submit.SuccessfullyLoggedOutDetails);

      // Makes the provider reachable again, or the last sign-out could not get through either.
      await context.unrouteAll();
      await page.evaluate(() => (location.hash = '/sign-in'));
      // The new session uses a password, so the visit to the provider at the end can only come
      // from the session left over before.
      await signInWithPassword(page, backOffice);
      await expect(page).toHaveURL(/#\/dashboard$/);
      await expectSignOutAtProvider(page, () => clickLogout(page));
    });

  test('signing out of the phone app does not wait for the identity provider, but the next sign-in does', async ({
    backOffice,
    page,
  }) => {
    // The promise runs its callback at once, so the function is assigned before anything can call
    // it. The test uses it to decide when the provider's answer arrives.
    let sendSignOutResponse!: (value?: unknown) => void;
    const signOutResponse = new Promise((resolve) => (sendSignOutResponse = resolve));
    await mockCapacitor(page, 'success', { signOutResponse });
    await openSignIn(page, backOffice);
    await clickSignIn(page);
    await expect(page).toHaveURL(/individuals\/request-fatwa-for-official-use$/);
    await clickLogout(page);
    // The message appears while the answer is still held back, which shows that the sign-out does
    // not wait for it.
    await expectError(page, submit.SuccessfullyLoggedOutDetails);

    await page.getByRole('button', { name: 'menu' }).last().click();
    await page.getByRole('button', { name: 'Live Chat' }).click();
    // The two open websites are the chat and the pending sign-out page.
    await expect.poll(() => getOpenWebsites(page)).toHaveLength(2);
    await page.getByRole('button', { name: 'Login' }).click();
    await clickSignIn(page);
    await expect(page.getByRole('status', { name: 'Loading' })).toBeVisible();
    // Still two: the new sign-in has opened nothing while the sign-out is pending.
    expect(await getOpenWebsites(page)).toHaveLength(2);
    sendSignOutResponse();
    await expect(page).toHaveURL(/#\/dashboard$/);
    // The sign-out page has closed after its answer, and the chat, which has nothing to do with
    // the sign-in, stays open.
    expect(await getOpenWebsites(page)).toEqual([expect.stringContaining('/chat')]);
  });

  test('a phone user who leaves the sign-in page without linking their account is signed out at the identity provider', async ({
    backOffice,
    page,
  }) => {
    // Never settles, so the sign-out page stays open long enough for the last check to find it.
    const pendingResponse = new Promise(() => undefined);
    await mockCapacitor(page, 'success', { signOutResponse: pendingResponse });
    await openSignIn(page, backOffice);
    const noAccount = { body: {} };
    // An answer without any fields is treated as an identity without an account, and leads to the
    // linking page.
    await backOffice.mockResponse('AuthClient.getTokenForUAEPASS', noAccount);
    await clickSignIn(page);
    await closeDialog(page);
    await expect(page).toHaveURL(/#\/sign-in-uaepass$/);
    // Leaving the linking page is the trigger here, since the user never had a session in the app
    // to sign out of.
    await page.getByRole('link', { name: 'logo' }).click();
    await expect.poll(() => getOpenWebsites(page)).toEqual([expect.stringContaining('/idshub/logout')]);
  });

  test('a phone user signs in with the app of the identity provider', async ({ page, backOffice }) => {
    await mockCapacitor(page, 'success');
    await openSignIn(page, backOffice);
    await clickSignIn(page);
    await expect(page).toHaveURL(/individuals\/request-fatwa-for-official-use$/);
  });

  test('a phone user can sign in with the app of the identity provider even if Android closes the Velmo app meanwhile', async ({
    page,
    backOffice,
  }) => {
    await mockCapacitor(page, 'success', { isKilledInBackground: true });
    await openSignIn(page, backOffice);
    await clickSignIn(page);
    // The requested page still opens, so the return address has to outlast the restart along with
    // the sign-in itself.
    await expect(page).toHaveURL(/individuals\/request-fatwa-for-official-use$/);
  });

  test('a visitor is not signed in automatically as the previous user of the identity provider', async ({
    context,
    page,
    backOffice,
  }) => {
    await openSignIn(page, backOffice);
    await signInAs(page, 'Hassan');
    // Waits until the first sign-in has reached the app, so that the provider has a session before
    // the page is left. The dialog itself is left unanswered.
    await expect(modal(page)).toContainText(en.uaepass.message.header);
    // The previous user has not signed out, and the identity provider does not ask for a new sign-in.
    await context.route(/authorize.*prompt=login/, (route) =>
      route.fulfill({ status: 302, headers: { location: route.request().url().replace('&prompt=login', '') } }),
    );
    await page.goto('/#/home');
    // The reload drops what the app holds in memory, so only the provider's session could still
    // bring back the previous user.
    await page.reload();
    await page.goto('/#/sign-in');
    // Can click a name only if the provider shows its choice again, instead of answering at once
    // for the previous user.
    await signInAs(page, 'Fatima');
    await expect(page.getByRole('heading', { name: /^Welcome فاطمة/ })).toBeVisible();
  });

  test('a phone user cancels the sign-in in the app of the identity provider', async ({ page, backOffice }) => {
    await mockCapacitor(page, 'failure');
    await openSignIn(page, backOffice);
    await clickSignIn(page);
    // A failure reported by the phone app gives the same message and the same way home as a
    // refusal in the popup.
    await expectError(page, en['generic-error'].uaepasscanceled);
    await expect(page).toHaveURL(/#\/home$/);
  });
});
