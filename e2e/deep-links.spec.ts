/*
 * Enters the app from outside through links, sign-in redirects and popups, and checks which page
 * opens and who is signed in afterwards. `openDeepLink` starts the app afresh with an address,
 * whereas `navigate` moves within the running app. Addresses that need a session lead to the
 * sign-in page, which carries the requested address in `Source`. The number of
 * `AuthClient.loginByUaePass` calls shows whether an authorization code was passed on to the back
 * office. One group of tests replaces browser functions before the app starts, to imitate a
 * browser with fewer abilities.
 */
import type { Page } from '@playwright/test';
import { expect, navigate, test, type BackOffice } from './fixtures';
import { closeDialog, dialog, Form, signIn } from './form';

const PREVIEW = '/auth/dashboard/individuals/general-request/V-100063/preview';
/**
 * The encoding keeps the address in one parameter: `/profile` gives `/sign-in?Source=%2Fprofile`.
 */
const getSignInUrl = (address: string) => `/sign-in?Source=${encodeURIComponent(address)}`;

// Only phones offer the national digital identity and the share dialog.
test.use({ userAgent: 'Mozilla/5.0 (Linux; Android 14; Pixel 7) AppleWebKit/537.36 Chrome/130 Mobile Safari/537.36' });

/** Starts the app with a deep link. */
async function openDeepLink(page: Page, backOffice: BackOffice, link: string) {
  // Going to a URL that differs only after the `#` does not reload the page. The blank page in
  // between forces a real start of the app.
  await page.goto('about:blank');
  await page.goto(`${backOffice.url}/#${link}`);
}

test('a deep link opens its page, or the sign-in page if only signed-in users may open the page', async ({
  backOffice,
  page,
}) => {
  // Maps each link to the address the app must end up at. The link is passed to `expect` as the
  // message, so a failure names the entry concerned.
  const expectRedirects = async (links: Record<string, string>) => {
    for (const [link, address] of Object.entries(links)) {
      await openDeepLink(page, backOffice, link);
      await expect(page, link).toHaveURL(`${backOffice.url}/#${address}`);
      // Checks that a page is really rendered, since the address alone could be right on an empty
      // screen. The last match is used because earlier pages can remain in the DOM.
      await expect(page.locator('ion-content').last()).toBeVisible();
    }
  };
  await backOffice.openApp(page, '/home', { language: 'en' });
  // With this session the app treats the user as signed out: `/profile` leads to the sign-in page
  // below. The session stored without an offset further down lets it open.
  await backOffice.storeSession(page, 'individual', -60);
  await expectRedirects({ '/faq': '/faq' });
  await expect(page.getByRole('heading', { name: 'Services' })).toBeVisible();
  await expect(dialog(page)).toHaveCount(0);

  // The address after `Source` must have lost the punctuation too, as with the preview link.
  // `/dashboard` is the exception that leads to the sign-in page without a `Source`.
  await expectRedirects({
    // Chat apps treat the punctuation after a link as a part of its URL.
    '/faq.': '/faq',
    '/faq؟': '/faq',
    '/faq,\u200f': '/faq',
    [`${PREVIEW}.`]: getSignInUrl(PREVIEW),
    '/case-managment/7/preview': getSignInUrl('/case-managment/7/preview'),
    '/profile': getSignInUrl('/profile'),
    '/dashboard': '/sign-in',
    '/auth/dashboard/tickets': getSignInUrl('/auth/dashboard/tickets'),
    '/dashboard/services': getSignInUrl('/dashboard/services'),
    // A URL without its end opens the service catalogue.
    '/services': '/e-services',
  });
  await backOffice.storeSession(page, 'individual');
  await expectRedirects({ '/services/forms': '/e-services', '/auth/dashboard': '/dashboard', '/profile': '/profile' });
});

test('a visitor who must sign in to open a page can still navigate back to the previous page afterwards', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/faq', { language: 'en' });
  // Changes the address inside the running app, so `/faq` stays the previous history entry.
  // `openDeepLink` would put a blank page in between.
  await page.evaluate(() => (location.hash = '/auth/dashboard/tickets'));
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page).toHaveURL(/#\/auth\/dashboard\/tickets$/);
  await expect(page.locator('app-request-row').first()).toBeVisible();
  // A single step back must reach `/faq`, so the sign-in page may not remain in the history
  // between the two.
  await page.goBack();
  await expect(page).toHaveURL(/#\/faq$/);
});

for (const user of ['a visitor', 'a signed-in user'])
  test(`a link with the authorization code of another person does not sign ${user} in as this person`, async ({
    backOffice,
    page,
  }) => {
    const isVisitor = user === 'a visitor';
    await backOffice.openApp(page, '/faq', { as: isVisitor ? undefined : 'individual', language: 'en' });

    // Covers a code without a state, a code with a state that the app did not issue, and a code
    // sent along with an error.
    for (const query of ['code=AB12', 'code=AB12&state=guessed', 'error=1&code=AB12']) {
      await openDeepLink(page, backOffice, `/authstate?${query}`);
      if (isVisitor) await expect(dialog(page)).toContainText('sign in again');
      else await expect(page).toHaveURL(/#\/dashboard$/);
      // Checked after the dialog or the redirect, when the app has dealt with the link. An empty
      // list means that the code was not sent.
      expect(await backOffice.getCalls('AuthClient.loginByUaePass')).toEqual([]);
    }

    // Another website changes the URL as soon as the page has opened.
    await page.evaluate(() =>
      new MutationObserver((_, observer) => {
        // The observer is started before the navigation, so it notices the page as soon as its
        // element is added.
        if (!document.querySelector('app-uaepass-page')) return;
        // Stops observing before the address changes, so that the change happens once.
        observer.disconnect();
        location.hash = '/authstate?code=AB12';
      }).observe(document, { subtree: true, childList: true }),
    );
    await navigate(page, '/authstate?error=1');
    expect(await backOffice.getCalls('AuthClient.loginByUaePass')).toEqual([]);

    // Here the code is hidden in the address to open after sign-in. Following it would send the
    // code right after the user's own sign-in, so both kinds of user must end on the dashboard.
    await openDeepLink(page, backOffice, getSignInUrl('/authstate?code=AB12'));
    if (isVisitor) {
      // Starts waiting before the click, because a popup that opens earlier would be missed.
      const popup = page.waitForEvent('popup');
      await page.getByRole('button', { name: 'UAE Pass' }).click();
      await (await popup).getByRole('link', { name: 'Ahmed' }).click();
    }
    await expect(page).toHaveURL(/#\/dashboard$/);
    // The visitor's own sign-in makes one call and a signed-in user makes none. One call more
    // would mean that the code from the link was used.
    const ownSignIns = isVisitor ? 1 : 0;
    expect(await backOffice.getCalls('AuthClient.loginByUaePass')).toHaveLength(ownSignIns);
  });

test.describe('Browser of a chat app that blocks popups', () => {
  // An init script runs again on each page load before the app's own scripts, so the replacements
  // also hold after `openDeepLink`.
  test.beforeEach(({ page }) =>
    page.addInitScript(() => {
      window.open = () => null;
      // Without `share`, sharing has to fall back to the clipboard, which refuses to write here.
      delete (Navigator.prototype as Partial<Navigator>).share;
      const clipboard = { writeText: () => Promise.reject(new Error('refused')) };
      // `clipboard` is a getter on the prototype and cannot simply be assigned. `configurable`
      // allows a later test to define it again with a version that works.
      Object.defineProperty(Navigator.prototype, 'clipboard', { get: () => clipboard, configurable: true });
      // Prevents downloads of blob URLs, which this browser does not support.
      const { click } = HTMLAnchorElement.prototype;
      // Ignores clicks on blob links and passes other clicks to the original method, with `this`
      // as the link.
      HTMLAnchorElement.prototype.click = function () {
        if (!this.href.startsWith('blob:')) click.call(this);
      };
    }),
  );

  test('if the browser blocks popups, a user signs in with the national digital identity in the same browser tab', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, `/sign-in?Source=/profile`, { language: 'en' });
    // Both clicks happen on the same `page`: the identity page replaces the app instead of opening
    // in a popup.
    const signInAs = async (choice: string) => {
      await page.getByRole('button', { name: 'UAE Pass' }).click();
      await page.getByRole('link', { name: choice }).click();
    };
    await signInAs('Refuse');
    await expect(dialog(page)).toContainText('canceled');
    await openDeepLink(page, backOffice, '/sign-in?Source=/profile');
    await signInAs('Ahmed');
    await expect(page).toHaveURL(/#\/profile$/);

    // A link with a guessed OAuth state does not sign the user in to another account.
    await openDeepLink(page, backOffice, '/authstate?code=AB12&state=guessed');
    await expect(page).toHaveURL(/#\/dashboard$/);
    // The completed sign-in accounts for this one call. Neither the refused attempt nor the
    // guessed link may add another.
    expect(await backOffice.getCalls('AuthClient.loginByUaePass')).toHaveLength(1);

    await page.getByRole('button', { name: 'menu' }).last().click();
    await page.getByRole('button', { name: 'Logout' }).click();
    await expect(dialog(page)).toContainText('successfully logged out');
    await expect(page).toHaveURL(/#\/home$/);
    await openDeepLink(page, backOffice, '/sign-in');
    await signInAs('Ahmed');
    // This time the link has no `Source`, so the user must land on the dashboard and not on the
    // `/profile` of the earlier sign-in.
    await expect(page).toHaveURL(/#\/dashboard$/);
  });

  test('if the browser blocks popups, the app asks once before the sign-in with the national digital identity deletes a form', async ({
    backOffice,
    page,
  }) => {
    // Collects the browser's own dialogs, such as the warning before leaving a page. They have to
    // be answered, because an open dialog blocks the page once a listener is registered.
    const questionsOfBrowser: string[] = [];
    page.on('dialog', async (question) => {
      questionsOfBrowser.push(question.type());
      await question.accept();
    });
    await backOffice.openApp(page, '/new-donate-to-masjid', { language: 'en' });
    const notes = new Form(page).field('Other Notes');
    await notes.fill('With carpets');
    await navigate(page, '/sign-in');
    const signInButton = page.getByRole('button', { name: 'UAE Pass' });
    await signInButton.click();
    await expect(dialog(page)).toContainText('Your form will be lost');
    await closeDialog(page, 'No');
    await expect(signInButton).toBeVisible();
    await navigate(page);
    // Answering "No" must leave the form intact, so the text is still there after going back.
    await expect(notes).toHaveValue('With carpets');

    await navigate(page, '/sign-in');
    await signInButton.click();
    await dialog(page).getByRole('button', { name: 'Yes' }).click();
    await page.getByRole('link', { name: 'Ahmed' }).click();
    await expect(page).toHaveURL(/#\/dashboard$/);
    // The app has already asked in its own dialog. An entry here would mean that the browser asked
    // a second time.
    expect(questionsOfBrowser).toEqual([]);
  });

  test('if the browser cannot download blob URLs, the app opens the URL of the document instead', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/friday-sermon', { language: 'en' });
    await page.getByRole('link', { name: 'Mercy in our lives' }).click();
    const sermon = page.locator('app-friday-sermon-details');
    const message = page.locator('ion-toast');
    await sermon.getByRole('button', { name: 'Share' }).click();
    await expect(message).toContainText('Something went wrong');
    // Waits for the message to disappear, so that the next check cannot match the old one.
    await expect(message).toHaveCount(0);
    await page.evaluate(() => {
      // Stores the copied text on `window`, where the test can read it back.
      const writeText = async (text: string) => void Object.assign(window, { copied: text });
      Object.defineProperty(Navigator.prototype, 'clipboard', { get: () => ({ writeText }) });
    });
    await sermon.getByRole('button', { name: 'Share' }).click();
    await expect(message).toContainText('successfully copied');
    expect(await page.evaluate(() => (window as { copied?: string }).copied)).toContain(
      '/portal/friday-sermon/details/',
    );
    await expect(message).toHaveCount(0);

    // Registered before the click, so that the request cannot slip through before the test starts
    // waiting.
    const downloadRequest = page.waitForRequest(/media\/document$/);
    await sermon.getByRole('button', { name: 'Download File as Word' }).click();
    // A type other than `fetch` shows that the browser opened the document by its URL, instead of
    // a script loading it to build a blob.
    expect((await downloadRequest).resourceType()).not.toBe('fetch');
    await expect(message).toHaveCount(0);
  });

  test('if the browser blocks popups, an external website opens in the same browser tab', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/contact-us', { language: 'en' });
    await page.getByRole('button', { name: 'facebook' }).click();
    // The address of the original `page` changes, which proves that no second tab was needed.
    await expect(page).toHaveURL(/social-media\/facebook$/);
  });
});

test('a user can sign in with the national digital identity even if the app loses the connection to the popup', async ({
  context,
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/sign-in?Source=/profile', { language: 'en' });
  const popup = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'UAE Pass' }).click();
  const newTab = await popup;
  const identityLink = newTab.getByRole('link', { name: 'Ahmed' });
  await expect(identityLink).toBeVisible();
  // Identity providers that isolate their pages clear `window.opener`.
  await newTab.evaluate(() => (window.opener = null));
  // With `opener` cleared, the popup can no longer reach the app's window through it.
  await identityLink.click();
  await expect(newTab).toHaveURL(/#\/profile$/);
  // The original tab must follow although the sign-in was completed in the other one.
  await expect(page).toHaveURL(/#\/profile$/);
  // The app's tab and the former popup both remain, and no third tab has been opened.
  expect(context.pages()).toHaveLength(2);
});
