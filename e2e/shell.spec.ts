/*
 * Checks the frame around the pages rather than a single service: start screen, menu, settings,
 * back button, session timeouts, size of the scripts, system bars of a phone and failing
 * downloads. The tests create these situations from beneath the app: init scripts run before its
 * own code, routes hold, replace or abort its script files, a replaced clock skips minutes, and
 * CSS properties play the part of the phone's bars. Whatever concerns the start of the app must be
 * in place before the address is opened. Helpers at the top find dialogs by their accessible name
 * and open the menu in either language.
 */
import { devices, type Locator, type Page, type Response } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import { expect, getAccessibilityViolations, navigate, test } from './fixtures';
import { closeDialog, dialog, Form, signIn, tapBackdrop } from './form';
import { mockCapacitor } from './capacitor-mock';

/** Maximum size in bytes, after compression, of all scripts that the browser loads before the home page is usable. */
const MAXIMUM_SCRIPT_SIZE = 305_000;

// Takes over only the user agent of the phone, not its screen size or touch input.
test.use({ userAgent: devices['Pixel 7'].userAgent });

/**
 * Serves as the page with restricted access: an individual is refused, a charity is let in, and a
 * visitor is sent to the sign-in.
 */
const charityLicence = '/services/forms/6/18/charities/license-registration/new-event';
/**
 * The accessible names of the menu button. The keys are also the languages that `openMenu`
 * accepts, so a new language needs an entry here.
 */
const menu = { ar: 'القائمة', en: 'menu' };

/**
 * The function runs in the browser and cannot see variables of the test, so the keys are passed as
 * an argument. A key that is not stored yields null.
 */
const getStoredValues = (page: Page, ...keys: string[]) =>
  page.evaluate((names) => names.map((name) => localStorage.getItem(name)), keys);
/**
 * The name belongs to the element with the dialog role inside `ion-modal`, so the outer element is
 * found through the inner one.
 */
const modal = (page: Page, name: string) =>
  page.locator('ion-modal').filter({ has: page.getByRole('dialog', { name }) });
const openMenu = async (page: Page, language: keyof typeof menu = 'en') =>
  page.getByRole('button', { name: menu[language] }).click();

test.describe('Stored session', () => {
  test.beforeEach(({ page }) => page.clock.install());

  // Closes the dialog first, because it covers the page. The menu stays open at the end, so this
  // check belongs at the end of a test.
  const expectSignedOut = async (page: Page) => {
    const signOutDialog = modal(page, 'You have successfully logged out');
    await signOutDialog.getByRole('button', { name: 'Confirm' }).click();
    await expect(signOutDialog).toBeHidden();
    await page.waitForURL(/#\/home$/);
    expect(await getStoredValues(page, 'velmo_key')).toEqual([null]);
    await openMenu(page);
    await expect(page.getByRole('button', { name: 'Login' })).toBeVisible();
  };
  // Closes the menu again and waits until it is gone, so the next step finds the page uncovered.
  // The clicks count as activity of the user and restart the idle time.
  const expectSignedIn = async (page: Page) => {
    await openMenu(page);
    await expect(page.getByRole('button', { name: 'Logout' })).toBeVisible();
    await page.getByRole('button', { name: 'close' }).click();
    await expect(page.getByRole('button', { name: 'Logout' })).toBeHidden();
  };

  test('the user is signed out when the session expires', async ({ page, backOffice }) => {
    // 600 seconds are the 10 minutes skipped below. That is less than the idle limit of 15
    // minutes, so only the end of the session itself can sign the user out here.
    await backOffice.storeSession(page, 'individual', 600);
    await backOffice.openApp(page, '/home', { language: 'en' });
    await expectSignedIn(page);
    await page.clock.fastForward('10:00');
    await expectSignedOut(page);
  });

  test('the user is signed out after 15 minutes without activity', async ({ page, backOffice }) => {
    await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
    await expectSignedIn(page);
    // Four steps of 14 minutes make 56 minutes in all, with a different kind of activity between
    // them. If one kind were not noticed, 28 idle minutes would add up and the user would be
    // signed out.
    await page.clock.fastForward('14:00');
    await page.mouse.move(100, 400);
    await page.clock.fastForward('14:00');
    // Scrolling is an activity, too. `page.mouse.wheel()` would not wait until the app receives the event.
    await page.locator('body').dispatchEvent('wheel');
    await page.clock.fastForward('14:00');
    // So is dictating text.
    await page.evaluate(() => document.dispatchEvent(new Event('input')));
    await page.clock.fastForward('14:00');
    await expectSignedIn(page);
    // Counts from the clicks in `expectSignedIn`, so the full 15 minutes are needed once more.
    await page.clock.fastForward('15:00');
    await expectSignedOut(page);
  });
});

test('the menu opens on the first tap after the start of the app', async ({ page, backOffice }) => {
  await page.addInitScript(() =>
    addEventListener('DOMContentLoaded', () => {
      // Taps the menu button as soon as the start screen leaves the DOM, which is earlier than
      // Playwright could react. The observer needs `document.body`, hence the wait for
      // `DOMContentLoaded`.
      const startScreenObserver = new MutationObserver(() => {
        if (document.getElementById('start')) return;
        // Stops watching before the click, since later changes of the body would otherwise tap the
        // button again.
        startScreenObserver.disconnect();
        document.querySelector<HTMLElement>('app-header-actions ion-button:last-child')!.click();
      });
      startScreenObserver.observe(document.body, { childList: true });
    }),
  );
  await backOffice.openApp(page);
  await expect(page.getByRole('navigation', { name: menu.ar })).toBeVisible();
});

test('a request page opens only for users with the right role', async ({ page, backOffice }) => {
  await backOffice.openApp(page, '/home', { language: 'en' });
  // Changing only the hash keeps the app running, as when a user edits the address; nothing is
  // loaded again.
  const openPath = (path: string) => page.evaluate((hash) => (location.hash = hash), path);
  await openPath(charityLicence);
  await page.waitForURL(/#\/sign-in\?Source=%2Fservices%2Fforms%2F/);

  await backOffice.openApp(page, charityLicence, { as: 'individual', language: 'en' });
  const errorDialog = modal(page, 'Error');
  await expect(errorDialog).toContainText("You don't have permission to access this Service.");
  await errorDialog.getByRole('button', { name: 'Confirm' }).click();
  await page.waitForURL(/#\/home$/);

  // Leaves the app in between, so that it starts anew with the session of the other user.
  await page.goto('/portal/');
  await backOffice.openApp(page, charityLicence, { as: 'charity', language: 'en' });
  await expect(page.getByRole('heading', { name: 'Apply Request' })).toBeVisible();
  expect(page.url()).toContain(charityLicence);
});

test('the back button skips a request page that the user may not open', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
  // The refusal leads to the home page. One step back from there must reach the page before the
  // refused one; if the refused address were still in the history, the error would simply appear
  // again.
  const expectErrorAndGoBack = async () => {
    await expect(dialog(page)).toContainText("You don't have permission");
    await closeDialog(page);
    await expect(page).toHaveURL(/#\/home$/);
    await page.goBack();
  };
  await page.getByRole('tab', { name: 'E-Services' }).click();
  await expect(page).toHaveURL(/#\/e-services$/);
  await page.evaluate((path) => (location.hash = path), charityLicence);
  await expectErrorAndGoBack();
  await expect(page).toHaveURL(/#\/e-services$/);

  await page.getByRole('link', { name: 'Charities' }).click();
  await page.getByRole('link', { name: 'Licensing' }).click();
  // The same refusal again, but this time reached by a button inside the app instead of a changed
  // address.
  await page.getByRole('button', { name: 'Apply' }).click();
  await expectErrorAndGoBack();
  await expect(page).toHaveURL(/#\/services\/6\/18\/licensing-charities$/);
});

test('the app applies a new language, theme and font size immediately, and keeps them after a reload', async ({
  page,
  backOffice,
}) => {
  await backOffice.openApp(page, '/home', { storage: { themeChanged: 'false' } });
  const banner = page.locator('app-banner h2').first();
  // Remembered so that the test can later tell that the content of the home page has changed its
  // language, not just the labels around it.
  const arabic = await banner.textContent();
  await openMenu(page, 'ar');
  await page.getByRole('button', { name: 'الإعدادات' }).click();

  await page.getByRole('button', { name: 'English' }).click();
  await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
  await expect(page.getByRole('tab', { name: 'My Account' })).toBeVisible();
  await expect(
    page.locator('ion-toggle.toggle-rtl'),
    'the toggle has the text direction of the new language',
  ).toHaveCount(0);
  await page.getByRole('switch', { name: 'Night Mode' }).click();
  const size = page.getByRole('slider', { name: 'font size' });
  await size.press('ArrowRight');
  await expect(size).toHaveAttribute('aria-valuenow', '2');
  // Switches there and back, because a change of language must not reset the font size. English
  // comes last, as the names used below are English.
  for (const language of ['Arabic', 'English']) await page.getByRole('button', { name: language }).click();
  await expect(size).toHaveAttribute('aria-valuenow', '2');

  // These preferences sit on `html` and `body`, outside the pages. The same check runs before and
  // after the reload, so it proves both that they apply at once and that they were stored.
  const expectPreferences = async () => {
    await expect(page.locator('html')).toHaveAttribute('dir', 'ltr');
    await expect(page.locator('html')).toHaveAttribute('lang', 'en');
    await expect(page.locator('html')).toHaveClass(/\blarg\b/);
    await expect(page.locator('body')).toContainClass('en blackTheme');
  };
  await expectPreferences();
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(banner).not.toHaveText(arabic!);

  await page.reload();
  await expect(banner).toBeVisible();
  await expectPreferences();
});

test('a user can sign in and change the settings even if the browser blocks the local storage', async ({
  page,
  backOffice,
}) => {
  // The getter throws as soon as anybody reads `window.localStorage`, even before a method is
  // called. Catching errors of `getItem` or `setItem` alone would therefore not be enough for the
  // app.
  await page.addInitScript(() =>
    Object.defineProperty(window, 'localStorage', {
      get() {
        throw new DOMException('Access is denied.', 'SecurityError');
      },
    }),
  );
  // Nothing can be stored in advance here, so the test opens the address itself and chooses the
  // language by tapping.
  await page.goto('/#/settings');
  for (const language of ['English', 'Arabic', 'English']) await page.getByRole('button', { name: language }).click();
  for (const name of ['Device Settings', 'Night Mode']) await page.getByRole('switch', { name }).click();
  await page.getByRole('slider', { name: 'font size' }).press('ArrowRight');
  await navigate(page, '/sign-in');
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page.getByRole('heading', { name: /^Welcome/ })).toBeVisible();
  // Without storage, the settings can only live in memory, and they must outlast the sign-in and
  // the change of pages.
  await navigate(page, '/settings');
  await expect(page.getByRole('slider', { name: 'font size' })).toHaveAttribute('aria-valuenow', '2');
  await expect(page.locator('html')).toHaveClass(/\blarg\b/);
  await expect(page.locator('body')).toContainClass('en blackTheme');
});

test('a card is highlighted while the user presses it', async ({ page, backOffice }) => {
  await backOffice.openApp(page, '/home', { language: 'en' });
  await page.getByRole('link', { name: 'More Details' }).click();
  const card = page.getByRole('link', { name: 'Individuals' });
  // `mouse.down` presses wherever the pointer is, so the pointer has to be on the card first.
  await card.hover();
  await page.mouse.down();
  await expect(card).toHaveCSS('background-image', /gradient/);
  // Moves away before releasing, so that the press does not become a click that opens the link.
  await page.mouse.move(0, 0);
  await page.mouse.up();
  await expect(card).toHaveCSS('background-image', 'none');

  await navigate(page);
  const banners = page.locator('app-banner h2');
  for (const banner of [banners.first(), banners.nth(1)]) await expect(banner).toHaveClass('current');
});

test('a tap on the menu button opens the menu, but a swipe does not', async ({ page, backOffice }) => {
  await backOffice.openApp(page, '/home', { language: 'en' });
  await openMenu(page);
  await page.getByRole('button', { name: 'About VELMO' }).click();
  await page.mouse.click(5, 400);
  await expect(page.locator('ion-menu:visible')).toHaveCount(0);
  await openMenu(page);
  // The menu was closed after this entry had been opened. When it opens again, it must offer the
  // entry once more instead of continuing inside it.
  await expect(page.getByRole('button', { name: 'About VELMO' })).toBeVisible();
  await page.mouse.click(5, 400);
  await expect(page.locator('ion-menu:visible')).toHaveCount(0);

  await page.mouse.move(385, 400);
  await page.mouse.down();
  // Ten steps give the page a series of move events, as a real swipe does; a single jump might not
  // count as a gesture.
  await page.mouse.move(100, 400, { steps: 10 });
  // Looks while the button is still pressed, because a menu that follows the finger would be
  // visible now and might be gone after the release.
  await expect(page.locator('ion-menu:visible')).toHaveCount(0);
  await page.mouse.up();
});

test('the menu closes when the user taps an entry while the menu is still opening', async ({ page, backOffice }) => {
  await backOffice.openApp(page, '/home', { language: 'en' });
  const settingsEntry = page.locator('ion-menu').last().getByText('Settings');
  await settingsEntry.evaluate((entry) => {
    // Ionic sends `ionWillOpen` before the menu moves. The click is made in the page itself, as
    // Playwright would wait until the entry stands still and so miss the moment. The listener must
    // exist before the menu is opened.
    document.addEventListener('ionWillOpen', () => (entry as HTMLElement).click(), { once: true });
  });
  await openMenu(page);
  await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
  await expect(page.locator('ion-menu:visible')).toHaveCount(0);
});

test('the header of a page is visible even in a very small browser window', async ({ page, backOffice }) => {
  await page.setViewportSize({ width: 320, height: 256 });
  await backOffice.openApp(page, '/faq', { language: 'en' });
  await page.getByRole('tab', { name: 'Home' }).click();
  // A ratio of 1 demands that the actions are completely inside the window, not just partly.
  await expect(page.locator('app-header-actions:visible').first()).toBeInViewport({ ratio: 1 });
});

test('the buttons of a confirmation dialog do not cover its text even in a very small browser window', async ({
  page,
  backOffice,
}) => {
  await page.setViewportSize({ width: 455, height: 216 });
  await backOffice.openApp(page, '/services/forms/1/1/request-personal-fatwa', { language: 'en' });
  const form = new Form(page);
  await form.fill({ City: 'Amman' });
  await form.root.getByRole('button', { name: 'Cancel' }).click();
  // The dialog still moves while it opens.
  await expect(async () => {
    const text = (await dialog(page)
      .getByText(/will be lost/)
      .boundingBox())!;
    const button = (await dialog(page).getByText('Yes').boundingBox())!;
    // The lower edge of the text is its top plus its height: a text at 40 with a height of 30 ends
    // at 70, so the button may start at 70 or below.
    expect(text.y + text.height).toBeLessThanOrEqual(button.y);
  }).toPass();
});

test('a user opens the satisfaction survey from the menu', async ({ page, backOffice }) => {
  await backOffice.openApp(page, '/home', { language: 'en' });
  await openMenu(page);
  await page.getByRole('button', { name: 'About VELMO' }).click();
  await page.getByRole('button', { name: 'Happiness Meter' }).click();
  const survey = modal(page, 'Happiness Meter');
  await expect(survey.locator('iframe')).toHaveAttribute(
    'src',
    /\?type=application&lang=en&source=ANONYMOUS&themecolor=#175a63$/,
  );
  // Looks inside the frame, because a correct address alone does not show that the survey has
  // loaded.
  await expect(survey.frameLocator('iframe').getByRole('link', { name: 'Neutral' })).toBeVisible();

  await tapBackdrop(survey);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // Closing the survey without an answer must not send anything to the back office.
  expect(await backOffice.getCalls('HappinessMeterClient.createOrModifyOrRenewRequest')).toEqual([]);
});

// Two pairs instead of all four combinations: each language and each theme gets checked once.
for (const [language, theme] of [
  ['ar', 'defaultTheme'],
  ['en', 'blackTheme'],
] as const) {
  test(`the home page, the menu and the settings have no accessibility violations (${language}, ${theme})`, async ({
    page,
    backOffice,
  }) => {
    // Comparing with an empty list, rather than counting, makes a failure print the violations.
    const expectNoViolations = async () => expect(await getAccessibilityViolations(page)).toEqual([]);
    await backOffice.runCommand('ramadan', { publish: true });
    await backOffice.openApp(page, '/home', { language, storage: { theme, themeChanged: 'false' } });
    const slides = page.locator('app-banner article h2');
    await expect(slides.first()).toBeVisible();
    // Collects the upper edges of all slides; the set keeps different values only. Edges of 210,
    // 210 and 210 give a size of 1, while 210 and 226 give 2 and fail.
    const tops = await slides.evaluateAll((all) => all.map((slide) => slide.getBoundingClientRect().top));
    expect(new Set(tops).size, 'all slides of the banner have the same vertical position').toBe(1);
    await expectNoViolations();
    await openMenu(page, language);
    // Waits for the opened menu, so that the next check does not examine the page without it.
    await expect(page.locator('ion-menu.show-menu')).toBeVisible();
    await expectNoViolations();
    // Finds the entry by its icon, because its text depends on the language of the run.
    await page.locator('app-menu button:has(ion-icon[name="settings-outline"]):visible').click();
    await expect(page.getByRole('slider')).toBeVisible();
    await expectNoViolations();
  });
}

test('the scripts that a new visitor must download do not exceed the size limit', async ({ page, backOffice }) => {
  const scripts: Response[] = [];
  // Delays an API call, because the app does not preload other pages while a call is pending.
  await backOffice.delayResponse('DynamicClient.getRamadanPublish');
  // Registered before the address is opened, so that the first scripts are counted, too.
  page.on('response', (response) => response.request().resourceType() === 'script' && scripts.push(response));
  await page.addInitScript(() => localStorage.setItem('tutorial', '1'));
  await page.goto('/');
  // A trial click waits until the button could be clicked but does not click it. This marks the
  // moment at which the home page is usable and the counting ends.
  await page.getByRole('button', { name: 'زيريم' }).click({ trial: true });
  let totalSize = 0;
  // `body()` returns the content after decompression, so it is compressed here to get a size that
  // does not depend on the server.
  for (const script of scripts) totalSize += gzipSync(await script.body()).length;
  // Guards the measurement itself: if no script had been recorded, the sum would be 0 and would
  // pass the upper limit.
  expect(totalSize).toBeGreaterThan(100_000);
  expect(totalSize).toBeLessThanOrEqual(MAXIMUM_SCRIPT_SIZE);
});

test('the status bar of the phone does not cover the app and its menu', async ({ page, backOffice }) => {
  await backOffice.openApp(page, '/home', { language: 'en' });
  // A desktop browser has no status bar, so the test sets the property from which the layout takes
  // the inset.
  await page.evaluate(() => document.documentElement.style.setProperty('--safe-area-inset-top', '40px'));
  const top = async (element: string) => (await page.locator(element).first().boundingBox())?.y;
  expect(await top('ion-app')).toBe(40);
  await openMenu(page);
  // Asks repeatedly, because `openMenu` returns after the click, when the menu may not have
  // arrived yet.
  await expect.poll(() => top('ion-menu.show-menu app-menu')).toBe(40);
});

for (const [orientation, width, height, bars] of [
  ['portrait', 360, 640, { bottom: 48 }],
  ['landscape', 640, 360, { bottom: 21, left: 47, right: 47 }],
] as const) {
  test(`the system bars of a phone in ${orientation} orientation do not cover any button`, async ({
    page,
    backOffice,
  }) => {
    await page.setViewportSize({ width, height });
    await backOffice.openApp(page, '/tutorial', { language: 'en' });
    await page.evaluate((bars) => {
      const { style } = document.documentElement;
      Object.entries(bars).forEach(([edge, size]) => style.setProperty(`--safe-area-inset-${edge}`, `${size}px`));
    }, bars);
    // Fills in the edges that an orientation does not mention: portrait becomes a bottom of 48
    // with 0 on the left and right.
    const { bottom, left, right } = { left: 0, right: 0, ...bars };
    const expectUncovered = (place: Locator, name: string) =>
      expect
        .poll(async () => {
          const button = place.getByRole('button', { name, exact: true });
          // The button may lie further down the page, so it is scrolled into view before it is
          // measured. The layout must leave enough room for it to clear the bars.
          await button.evaluate((element) => element.scrollIntoView());
          const bounds = (await button.boundingBox())!;
          // In landscape, a button has to lie between 47 and 640 - 47 = 593 horizontally and end
          // at 360 - 21 = 339 or higher. Rounding the right edge tolerates fractions of a pixel:
          // 593.3 still passes.
          return (
            bounds.x >= left &&
            Math.round(bounds.x + bounds.width) <= width - right &&
            bounds.y + bounds.height <= height - bottom
          );
        }, name)
        .toBe(true);

    await expectUncovered(page.locator('app-tutorial'), 'Next');
    await navigate(page, '/new-mufti');
    const form = page.locator('app-request-form');
    await expectUncovered(form, 'Cancel');
    // Hides the function `modal` of the outer scope within this test; here it is a locator for
    // whichever modal is open.
    const modal = page.locator('ion-modal');
    await form.getByRole('button', { name: 'Session Type' }).click();
    await expectUncovered(modal, 'Cancel');
    await modal.getByRole('button', { name: 'Cancel' }).click();
    // Without this wait, the closing list and the next one could both match `modal`.
    await expect(modal).toHaveCount(0);
    await form.getByRole('button', { name: 'Auxiliaires' }).click();
    await expectUncovered(modal, 'Confirm');
  });
}

test('the start screen has the theme and language that the user has selected', async ({ page }) => {
  await page.addInitScript(() =>
    Object.assign(localStorage, { lang: 'en', theme: 'blackTheme', themeChanged: 'false' }),
  );
  // Takes the `resolve` of the promise below, so that the test decides when the main script may
  // arrive.
  let releaseScript = () => {};
  const scriptReleased = new Promise<void>((resolve) => (releaseScript = resolve));
  await page.route(/\/main-/, (route) => scriptReleased.then(() => route.continue()));
  // The page cannot finish loading while its main script is held, so waiting for the usual load
  // event would block the test.
  await page.goto('/#/faq', { waitUntil: 'commit' });

  const startScreen = page.getByRole('status').filter({ hasText: 'Velmo Department, loading' });
  await expect(startScreen).toBeVisible();
  // The main script has not arrived yet, so the theme and language must have been applied without
  // it.
  await expect(startScreen).toHaveCSS('background-color', 'rgb(17, 62, 69)');
  releaseScript();
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible();
  await expect(startScreen).toHaveCount(0);
});

test('a browser that is too old for the app shows a message in Arabic and English', async ({ page }) => {
  // The text is no valid JavaScript, so the browser stops with a syntax error, just as an old
  // browser does at syntax it does not know.
  await page.route(/\/main-/, (route) => route.fulfill({ contentType: 'text/javascript', body: 'a new word' }));
  await page.goto('/');
  // The `s` flag lets `.` match line breaks between the two languages. `useInnerText` ignores text
  // that is in the DOM but not displayed.
  await expect(page.getByRole('status')).toHaveText(/متصفح أحدث.*a newer browser/s, { useInnerText: true });
});

/** Blocks all chunks that contain `word`. Returns a function that unblocks them. */
async function blockChunks(page: Page, word: string) {
  let isBlocked = true;
  await page.route(/\/chunk-.*js/, (route) => {
    // Finds the chunk by its content instead of its name. The file is read from `dist/app`, so
    // this folder must hold the same build that the browser is loading.
    const chunk = readFileSync(`dist/app${new URL(route.request().url()).pathname}`, 'utf8');
    const isMissing = isBlocked && chunk.includes(word);
    return isMissing ? route.abort() : route.continue();
  });
  // The route stays in place and consults this variable at each request, so later requests go
  // through without any further change.
  return () => (isBlocked = false);
}

test('if the chunk of the first page fails to load, the app shows an error, and the user can try again', async ({
  page,
  backOffice,
}) => {
  await backOffice.openApp(page, '/home', { language: 'en' });
  // Going from one hash to another would not load the document again. The detour over an empty
  // page forces a real start, now with the chunk blocked.
  await page.goto('about:blank');
  const unblockChunks = await blockChunks(page, 'app-faq');
  await page.goto(`${backOffice.url}/#/faq`);
  const startScreen = page.getByRole('status').filter({ hasText: 'Something went wrong, please try again later.' });
  const tryAgain = startScreen.getByRole('button', { name: 'Try again' });
  await expect(tryAgain).toBeVisible();
  // The address must survive the error, because the second attempt is to open this very page.
  await expect(page).toHaveURL(/#\/faq$/);
  unblockChunks();
  await tryAgain.click();
  await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
  await expect(startScreen).toHaveCount(0);
});

test('if the chunk of a page fails to load, the user keeps their form, or reloads the app at this page', async ({
  page,
  backOffice,
}) => {
  // Comes before the start, because the app preloads pages and could otherwise have the chunk
  // already.
  const unblockChunks = await blockChunks(page, 'app-faq');
  await backOffice.openApp(page, '/home', { language: 'en' });
  await navigate(page, '/new-request-personal-fatwa');
  const form = new Form(page);
  await form.fill({ "Questioner's name": 'Sara' });
  const openFaqWithError = async () => {
    await page.getByRole('button', { name: 'menu' }).last().click();
    await page.getByRole('button', { name: 'About VELMO' }).click();
    await page.getByRole('button', { name: 'FAQ' }).click();
    await expect(dialog(page)).toContainText('Something went wrong');
  };
  const tapTryAgain = () => dialog(page).getByRole('button', { name: 'Try again' }).click();
  await openFaqWithError();
  const signIcon = dialog(page).locator('.velmo-sign');
  await expect(signIcon, 'the icon of the dialog needs no download').toHaveCSS('background-image', /"data:/);

  // Without a connection, the app does not reload.
  await page.route(`${backOffice.url}/`, (route) => route.abort());
  await tapTryAgain();
  await expect(dialog(page)).toContainText('Something went wrong');
  // The start page can be reached again, but the chunk is still blocked. Only now does the app
  // offer to reload, and it first warns about the form.
  await page.unroute(`${backOffice.url}/`);
  await tapTryAgain();
  await expect(dialog(page)).toContainText('Your entries will be lost.');
  await closeDialog(page, 'No');
  await expect(form.field("Questioner's name")).toHaveValue('Sara');

  await openFaqWithError();
  unblockChunks();
  await tapTryAgain();
  await dialog(page).getByRole('button', { name: 'Yes' }).click();
  await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).click();
  // Checks only that the field is there, not its value, since answering Yes has given up the
  // input.
  await expect(form.field("Questioner's name")).toBeVisible();
});

test('a progress bar is visible while a page opens slowly', async ({ page, backOffice }) => {
  const releaseAccount = await backOffice.delayResponse('AuthClient.getAccountOrContactInfo');
  await backOffice.openApp(page, '/home', { as: 'charity', language: 'en' });
  const progressBar = page.locator('.way');
  // The home page opens although the account is still being loaded. The request page below has to
  // wait for it, and this wait is what the progress bar shows.
  await expect(progressBar).toHaveCount(0);
  await page.evaluate((address) => void (location.hash = address), charityLicence);
  await expect(progressBar).toBeVisible();
  await releaseAccount();
  await expect(page.getByRole('heading', { name: 'Apply Request' })).toBeVisible();
  await expect(progressBar).toHaveCount(0);
});

test('the back button of an Android phone navigates back, closes dialogs, and asks before it closes the app', async ({
  page,
  backOffice,
}) => {
  // Has to be installed before the app starts, because the app sets itself up differently on a
  // phone.
  await mockCapacitor(page, 'success');
  await backOffice.openApp(page, '/home', { language: 'en' });
  // The app does not extend below the system bars of the phone.
  await expect(page.locator('[name=viewport]')).not.toHaveAttribute('content', /cover/);
  const pressBackButton = () => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await openMenu(page);
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.waitForURL(/#\/settings$/);
  // Waits, because a menu that is still closing would handle the back button.
  await expect(page.locator('ion-menu:visible')).toHaveCount(0);
  await pressBackButton();
  // The URL changes before the app has opened the page.
  await expect(page.getByRole('heading', { name: 'Home' })).toBeVisible();

  // The home page has nothing to go back to, so the button asks whether to close the app. Pressed
  // again, it takes back the question instead of confirming it.
  await pressBackButton();
  const closeAppDialog = modal(page, 'Close App');
  await expect(closeAppDialog).toContainText('Are You sure you want to close the app?');
  await pressBackButton();
  await expect(closeAppDialog).toBeHidden();
  await expect(page).toHaveURL(/#\/home$/);

  await backOffice.openApp(page, '/sign-in', { language: 'en' });
  await page.getByRole('textbox', { name: 'Email' }).fill('individual@example.com');
  await page.getByRole('textbox', { name: 'Password' }).fill('Velmo@2025');
  await page.keyboard.press('Enter');
  const code = page.locator('app-opt-validation input');
  // The focus shows that the dialog for the code is ready. The back button must close only this
  // dialog and leave the user on the sign-in page.
  await expect(code).toBeFocused();
  await pressBackButton();
  await expect(code).toBeHidden();
  await expect(page).toHaveURL(/#\/sign-in$/);
});
