/*
 * Browser tests for what happens to entered form data when the user goes back, reloads, signs in
 * or leaves the app. Each test opens the app through the backOffice fixture, fills in a form
 * through the Form helper and then checks the URL, the dialog and the field values. The first test
 * is generated once for each entry of waysBack, so that all these ways follow the same script.
 * Tests about reloads collect the browser's own dialogs in an array, because those dialogs are not
 * part of the page.
 */
import type { Page } from '@playwright/test';
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form, signIn } from './form';
import { mockCapacitor } from './capacitor-mock';

const FATWA = '/services/forms/1/1/request-personal-fatwa';

/** Opens the form with taps, because the router cannot restore the URL after a navigation to a typed URL. */
async function openFormFromCatalogue(page: Page) {
  await page.getByRole('tab', { name: 'E-Services' }).click();
  await page.getByRole('link', { name: 'Individuals' }).click();
  await page.getByRole('link', { name: 'Fatwa Request' }).click();
  // The selector skips buttons inside an inert element, because Ionic keeps earlier pages in the
  // DOM while another page is shown.
  await page.locator('ion-segment-button:not([inert] *)', { hasText: 'Personal' }).click();
  await page.getByRole('button', { name: 'Apply' }).click();
}

/** Presses the back button of the browser a second time while the first press is closing a modal. */
const pressBackTwice = () =>
  new Promise<void>((resolve) => {
    // The popstate listener is added before the press, because history.back() returns at once and
    // the event follows later. The promise resolves on that event.
    const pressAgain = () => {
      window.addEventListener('popstate', () => resolve(), { once: true });
      history.back();
    };
    // This listener must exist before the first press. Otherwise the modal could start to close
    // unnoticed, and the promise would never resolve.
    document.addEventListener('ionModalWillDismiss', pressAgain, { once: true });
    history.back();
  });

/**
 * Each entry takes the page and returns a promise, so the loop below can await any of them in the
 * same way. The phone entry only dispatches a "backbutton" event on the document.
 */
const waysBack = {
  'back arrow': (page: Page) => page.locator('app-request-form').getByRole('button', { name: 'Back' }).click(),
  'Cancel button': (page: Page) => new Form(page).root.getByRole('button', { name: 'Cancel' }).click(),
  'back button of the browser': (page: Page) => page.goBack(),
  'back button of the phone': (page: Page) => page.evaluate(() => void document.dispatchEvent(new Event('backbutton'))),
};
for (const [name, goBack] of Object.entries(waysBack))
  test(`the ${name} asks for confirmation before it discards unsaved changes`, async ({ backOffice, page }) => {
    await mockCapacitor(page, 'success');
    await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
    const form = new Form(page);
    await openFormFromCatalogue(page);
    await expect(form.field('City')).toBeVisible();
    // The form is still untouched here, so no dialog may appear. The click on Apply in the next
    // step works only if this press has really left the form.
    await goBack(page);
    await page.getByRole('button', { name: 'Apply' }).click();
    await form.selectInDropdown('Country', 'Jordan');
    await goBack(page);
    await expect(dialog(page)).toContainText('will be lost');
    // The answer "No" must keep both the URL and the chosen country, which the next two checks
    // confirm.
    await closeDialog(page, 'No');
    await expect(page).toHaveURL(/personal-fatwa$/);
    await expect(form.root.getByRole('button', { name: 'Country Jordan' })).toBeVisible();
    // The app asks nothing when the user opens another page, because the form keeps its input.
    await page.getByRole('tab', { name: 'Home' }).click();
    await expect(page).toHaveURL(/home$/);
    await page.goBack();
    await expect(form.root.getByRole('button', { name: 'Country Jordan' })).toBeVisible();
    // The form still counts as unsaved after the visit to the home page, so going back asks again.
    await goBack(page);
    await closeDialog(page, 'Yes');
    // Opening the form again shows that "Yes" has deleted the input and has not merely closed the
    // page.
    await page.getByRole('button', { name: 'Apply' }).click();
    await expect(form.root.getByRole('button', { name: /^Country/ })).not.toContainText('Jordan');
  });

test('the back button of the browser first closes an open dropdown or menu', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
  await openFormFromCatalogue(page);
  const form = new Form(page);
  await form.fill({ City: 'Karsa' });
  // The second round checks that closing the dropdown with the back button leaves the history in a
  // state in which this works again.
  for (let times = 0; times < 2; times++) {
    await form.root.getByRole('button', { name: /^Country/ }).click();
    // The focus on the heading shows that the dropdown is open. A press before that could act on
    // the form page instead.
    await expect(page.locator('ion-modal').getByRole('heading').first()).toBeFocused();
    await page.goBack();
    await expect(page.locator('ion-modal')).toHaveCount(0);
  }
  await form.root.getByRole('button', { name: /^Country/ }).click();
  await expect(page.locator('ion-modal').getByRole('heading').first()).toBeFocused();
  // The function runs in the browser, and evaluate waits for its promise, so both presses are over
  // before the URL is checked.
  await page.evaluate(pressBackTwice);
  await expect(page, 'the second press only closes the dropdown, too').toHaveURL(/request-personal-fatwa$/);
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.getByRole('button', { name: 'menu' }).last().click();
  // The menu is still opening.
  const menu = page.locator('ion-menu.show-menu');
  await menu.waitFor();
  await page.goBack();
  await expect(menu).toHaveCount(0);
  // The input has survived every press, so none of them has left the form.
  await expect(form.field('City')).toHaveValue('Karsa');
});

test('the back arrow leads to the previous page after a submit, a survey or a sign-in, and to the home page at the start', async ({
  backOffice,
  page,
}) => {
  const clickArrow = () => page.getByRole('button', { name: 'Back' }).click();
  await backOffice.openApp(page, '/home', { language: 'en' });
  // The two app URLs differ only after the "#", so a direct goto would not reload the app. The
  // blank page in between forces a fresh start on the FAQ page, where the app has no previous page
  // of its own.
  await page.goto('about:blank');
  await page.goto(`${backOffice.url}/#/faq`);
  await clickArrow();
  await expect(page).toHaveURL(/#\/home$/);

  await page.getByRole('tab', { name: 'E-Services' }).click();
  await page.getByRole('tab', { name: 'My Account' }).click();
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  // The sign-in started from the E-Services tab, so one step back from the dashboard must skip the
  // sign-in page.
  await page.goBack();
  await expect(page).toHaveURL(/#\/e-services$/);

  await openFormFromCatalogue(page);
  const form = new Form(page);
  await form.selectInPicker('Language', 'English');
  await form.selectInDropdown('Country', 'Jordan');
  await form.fill({ City: 'Karsa', Question: 'Where does this lead?' });
  await form.submit();
  await form.skipSurvey();
  await closeDialog(page, 'Cancel');
  await expect(page).toHaveURL(/#\/dashboard$/);
  // The arrow must lead to the service page with its Apply button, not back into the form that was
  // just submitted.
  await clickArrow();
  await expect(page.getByRole('button', { name: 'Apply' })).toBeVisible();
});

test('the app asks for confirmation before a reload or an external website discards an unsaved form', async ({
  backOffice,
  page,
}) => {
  // A null result is what window.open returns for a blocked popup. The script must be added before
  // the app opens, because it only runs when a document loads.
  await page.addInitScript(() => (window.open = () => null));
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const browserDialogs: string[] = [];
  // Once a listener exists, Playwright no longer dismisses dialogs itself, so the listener has to
  // answer them. Dismissing a beforeunload dialog keeps the page open.
  page.on('dialog', (question) => {
    browserDialogs.push(question.type());
    return question.dismiss();
  });
  const form = new Form(page);
  await expect(form.field('City')).toBeVisible();
  // Nothing has been entered yet, so this reload must go through without a question.
  await page.reload();
  expect(browserDialogs).toEqual([]);

  await form.fill({ City: 'Karsa' });
  // The reload starts inside the page, because page.reload() would wait for a load that the
  // dismissed dialog prevents.
  await page.evaluate(() => location.reload());
  await expect.poll(() => browserDialogs).toHaveLength(1);
  await page.getByRole('button', { name: 'menu' }).last().click();
  await page.getByRole('button', { name: 'Live Chat' }).click();
  // The browser blocks popups, so the external website would replace the app.
  await expect.poll(() => browserDialogs).toHaveLength(2);
  await page.keyboard.press('Escape');
  await expect(form.field('City')).toHaveValue('Karsa');
  // A phone call does not discard the form.
  await navigate(page, '/contact-us');
  await page.locator('a[href^="tel:"]').first().click();
  await navigate(page, FATWA);
  await expect(form.field('City')).toHaveValue('Karsa');
  expect(browserDialogs).toHaveLength(2);
});

test('a tap on a phone number in a text needs no confirmation, but a reload after the call does', async ({
  backOffice,
  page,
}) => {
  // The fake clock has to be installed before the app starts, so that the app's timers use it.
  await page.clock.install();
  const number = await backOffice.createRequest('PersonalFatwaClient', { account: 'individual', state: 'returned' });
  await backOffice.setRequestState(number, 'returned', 'Please call 04-608 7777.');
  const path = `/auth/dashboard/individuals/fatwa-request-request-personal-fatwa/${number}/update`;
  await backOffice.openApp(page, path, { as: 'individual', language: 'en' });
  const browserDialogs: string[] = [];
  page.on('dialog', (question) => {
    browserDialogs.push(question.type());
    return question.dismiss();
  });
  const form = new Form(page);
  await form.fill({ City: 'Karsa' });
  await page.getByRole('link', { name: '04-608 7777' }).click();
  await page.clock.fastForward(1000);
  expect(browserDialogs).toEqual([]);
  await page.evaluate(() => location.reload());
  // The exact list shows that the reload asked once and that the tap on the phone number added
  // nothing.
  await expect.poll(() => browserDialogs).toEqual(['beforeunload']);
  await expect(form.field('City')).toHaveValue('Karsa');
});

test('the app asks for confirmation before the user leaves the registration, because it keeps no draft of it', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/sign-in', { language: 'en' });
  await page.getByRole('link', { name: 'Create a new account' }).click();
  await expect(page).toHaveURL(/register$/);
  const form = new Form(page);
  await form.fill({ 'Email Address': 'vera@example.com' });
  await page.getByRole('link', { name: 'logo' }).last().click();
  await closeDialog(page, 'No');
  await expect(form.field('Email Address')).toHaveValue('vera@example.com');
  await page.getByRole('link', { name: 'logo' }).last().click();
  await closeDialog(page, 'Yes');
  await expect(page).toHaveURL(/home$/);
  // The empty field after this visit shows that the confirmed departure has dropped the input.
  await navigate(page, '/register');
  await expect(form.field('Email Address')).toHaveValue('');
});
