/*
 * Operates the app with the keyboard and checks where the focus lands after navigation, dialogs,
 * errors and removed elements. `tabTo` presses a key until an element has the focus, and
 * `activate` adds the Enter key, so a control that the keyboard cannot reach fails the test. The
 * steps within a test build on each other, because each one starts from the focus that the
 * previous one left behind. The fixed pauses before some Enter presses are needed because a dialog
 * ignores that key right after it has opened.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, navigate, test } from './fixtures';
import { dialog, Form, typeOption } from './form';

// Applies to all tests in this file, which emulate a device without a touch screen.
test.use({ hasTouch: false });

/**
 * Reads the state once and does not retry as `toBeFocused` does, because `tabTo` has to decide
 * after each key press whether to go on.
 */
const hasFocus = (target: Locator) => target.evaluate((element) => element.matches(':focus'));

/** Presses `key` until `target` has the focus. */
async function tabTo(page: Page, target: Locator, key = 'Tab') {
  // Without this wait, the key presses could be used up on a page that is still loading.
  await target.waitFor();
  // No key is pressed if the target already has the focus.
  for (let keyPresses = 0; !(await hasFocus(target)); keyPresses++) {
    // Allows 40 key presses: the counter is 39 before the last one, and at 40 the expectation
    // fails. This ends the loop when the focus is trapped or skips the target.
    expect(keyPresses, `the keyboard reaches ${target}`).toBeLessThan(40);
    await page.keyboard.press(key);
  }
}

async function activate(page: Page, target: Locator) {
  await tabTo(page, target);
  await page.keyboard.press('Enter');
}

test('a visitor signs in and submits a request with the keyboard alone', async ({ backOffice, page }) => {
  const { keyboard } = page;
  // `getByRole` needs `page` as its `this`, so it is bound before it is used as a plain function.
  const role = page.getByRole.bind(page);
  const heading = (name: string) => role('heading', { name, exact: true });
  await backOffice.openApp(page, '/home', { language: 'en' });

  await activate(page, role('tab', { name: 'E-Services' }));
  await expect(heading('Choose the category you belong to')).toBeFocused();
  await activate(page, role('link', { name: 'Individuals' }));
  await expect(heading('Individuals')).toBeFocused();
  await activate(page, role('link', { name: 'Fatwa Request' }));
  await expect(heading('Fatwa Request')).toBeFocused();
  await tabTo(page, role('tab', { name: /Personal/ }));
  // The Tab key enters the list of tabs, and the arrow key moves within it. The arrow only moves
  // the focus, so the Space key then selects the tab.
  await tabTo(page, role('tab', { name: /Official/ }), 'ArrowRight');
  await keyboard.press('Space');
  // The button comes before the tabs in the focus order, so the way to it is backwards.
  await tabTo(page, role('button', { name: 'Apply for a service' }), 'Shift+Tab');
  await keyboard.press('Enter');

  await expect(heading('Login')).toBeFocused();
  await expect(page).toHaveTitle('Login – VELMO');
  await tabTo(page, role('textbox', { name: 'Email' }));
  await keyboard.type('individual@example.com');
  await tabTo(page, role('textbox', { name: 'Password' }));
  await keyboard.type('Velmo@2025');
  await keyboard.press('Enter');
  await expect(page.locator('app-opt-validation input')).toBeFocused();
  // The code is read only after its input has the focus, when the app has moved on from the
  // password step.
  await keyboard.type((await backOffice.getOneTimeCode('individual@example.com'))!);
  await keyboard.press('Enter');
  // After the sign-in, the visitor arrives at the form chosen before it, not at the home page.
  await expect(heading('Request Fatwa For Official Use')).toBeFocused();
  const form = page.locator('app-request-form');
  const list = (name: string) => form.getByRole('combobox', { name });
  const submit = form.getByRole('button', { name: 'Submit' });
  await activate(page, submit);
  // The focus moves to the first invalid field.
  await expect(list('Language')).toBeFocused();
  await expect(list('Language')).toHaveAccessibleDescription('Required field');
  // The arrow key changes the choice and the Tab key leaves the list. The error must then be gone
  // from the description that a screen reader announces.
  await keyboard.press('ArrowDown');
  await keyboard.press('Tab');
  await expect(list('Language')).toHaveAccessibleDescription('');
  await tabTo(page, list('Country'));
  await typeOption(page, 'Oman');
  await expect(list('Country').locator(':checked')).toHaveText('Oman');

  await tabTo(page, form.getByRole('textbox', { name: 'City' }));
  await keyboard.type('Amman');
  await tabTo(page, form.getByRole('textbox', { name: 'Question', exact: true }));
  await keyboard.type('Is zakat due on a salary?');

  const upload = form.getByRole('button', { name: /^Upload File/ });
  // Not awaited here: the wait has to begin before the button is pressed, or the event could fire
  // unnoticed.
  const chooser = page.waitForEvent('filechooser');
  await activate(page, upload);
  await (await chooser).setFiles({ name: 'letter.pdf', mimeType: 'application/pdf', buffer: Buffer.from('letter') });
  await expect(form.getByRole('status')).toHaveText('The file has been uploaded');

  // Holds the response back so that the loading state lasts long enough to be tested. It must be
  // set up before the form is submitted.
  const releaseResponse = await backOffice.delayResponse('FatwaForOfficialUseClient.createOrModifyOrRenewRequest');
  await activate(page, submit);
  await expect(role('status', { name: 'Loading' })).toBeVisible();
  // While the request is pending, none of these keys may move the focus away from the submit
  // button.
  for (const key of ['Tab', 'Tab', 'Enter', 'Escape']) await keyboard.press(key);
  await expect(submit).toBeFocused();
  // The app ignores the Enter key right after the dialog has opened, so that the user can read the request number.
  await page.evaluate(() => {
    // Sends the key press from inside the page as soon as the dialog reports that it is open,
    // which is earlier than a key press from the test could arrive. It bubbles, so listeners on
    // parent elements receive it too.
    const pressEnter = ({ target }: Event) =>
      target!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    // `once` limits this to the first dialog. Otherwise the survey, which is a modal too, would
    // also receive a key press.
    document.addEventListener('ionModalDidPresent', pressEnter, { once: true });
  });
  // Released only now, because the listener has to be in place before the dialog can open.
  await releaseResponse();
  await role('dialog', { name: 'working days. Request Number: ' }).waitFor();
  // Lets the period pass in which the Enter key is ignored. The dialog must still be open and
  // focused afterwards, which shows that the early key press did not close it.
  await page.waitForTimeout(1000);
  await expect(page.locator('ion-modal.velmo-dialog')).toBeFocused();
  await keyboard.press('Enter');
  const survey = page.locator('ion-modal.velmo-survey');
  // The survey itself or its button has the focus, because the previous dialog may still be closing.
  await expect(survey.locator(':focus').first()).toBeVisible();
  // Moves the focus into the embedded page, so that the Escape key is pressed inside the frame and
  // not in the app itself.
  await survey.frameLocator('iframe').getByRole('link').first().focus();
  await keyboard.press('Escape');
  await activate(page, dialog(page).getByRole('button', { name: 'Confirm' }));
  // The form is ready for the next request.
  await expect(heading('Request Fatwa For Official Use')).toBeFocused();
});

test('after a search for a permit, the focus moves to the form or, after an error, to the search field', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/4/14/cancel-license-registration', {
    as: 'institute',
    language: 'en',
  });
  const number = page.getByRole('textbox', { name: 'Permit Number' });
  await number.fill('LICENCE-CANCELLED');
  await number.press('Enter');
  await expect(page.locator('ion-modal')).toBeFocused();
  // Waits until the error dialog accepts the Enter key, which then closes it.
  await page.waitForTimeout(600);
  await page.keyboard.press('Enter');
  await expect(number).toBeFocused();

  await number.fill('LICENCE-APPROVED');
  await number.press('Enter');
  const reason = page.getByRole('textbox', { name: 'Reason for cancellation' });
  await expect(reason).toBeFocused();
  // An element can have the focus while it is scrolled out of view, so this also requires the
  // whole field to be visible.
  await expect(reason).toBeInViewport({ ratio: 1 });

  await backOffice.openApp(page, '/services/forms/6/17/modify-event-information', { as: 'charity', language: 'en' });
  await number.fill('CHARITY-EVENT-APPROVED');
  await number.press('Enter');
  const place = page.getByRole('textbox', { name: 'Event Location' });
  await expect(place).toBeFocused();
  await expect(place).toBeInViewport({ ratio: 1 });
});

test('the focus moves to the upload button after the user has removed a file', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/new-request-fatwa-for-official-use', { as: 'individual', language: 'en' });
  await new Form(page).attachFiles('Other Document', 'letter.pdf');
  await activate(page, page.getByRole('button', { name: 'Remove button letter.pdf' }));
  // The button that had the focus disappears together with the file, so the app has to give the
  // focus a new place.
  await expect(page.getByRole('button', { name: /^Upload File/ })).toBeFocused();
  await expect(page.locator('body > [aria-live]')).toHaveText('The file letter.pdf has been removed');

  await backOffice.openApp(page, '/faq', { language: 'en' });
  const faq = page.locator('app-faq');
  const lastQuestion = faq.locator('ion-accordion').last();
  // Scrolls to the end of the page, so that the check after the search can tell whether the scroll
  // position was kept.
  await lastQuestion.scrollIntoViewIfNeeded();
  const search = faq.getByRole('link', { name: 'search' });
  await activate(page, search);
  await tabTo(page, page.locator('app-search').getByRole('button', { name: 'Back' }), 'Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(search).toBeFocused();
  await expect(lastQuestion).toBeInViewport();

  const menu = faq.getByRole('button', { name: 'menu' });
  await activate(page, menu);
  await expect(page.locator('ion-menu:visible')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(menu).toBeFocused();
});

test('a link shows a focus outline to keyboard users, but not after a tap', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/e-services', { language: 'en' });
  const link = page.getByRole('link', { name: 'Individuals' });
  await link.click();
  await expect(page.locator('app-cards')).toBeVisible();
  await navigate(page);
  await expect(link).toBeFocused();
  // The focus is back on the link, but it was last used with a pointer, so no outline appears.
  await expect(link).toHaveCSS('outline-style', 'none');
  // Moves away from the link and back again, so that the focus now arrives by keyboard.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Shift+Tab');
  await expect(link).toHaveCSS('outline-style', 'solid');
});

test('the focus moves to an element nearby when the focused element disappears', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/list-of-mosques-and-search-mosque', { as: 'charity', language: 'en' });
  const nearest = page.getByRole('button', { name: 'Nearest Mosque' });
  // `press` focuses the element before it sends the key, so there is no need to tab to it here.
  await page.getByRole('button', { name: /^Filter/ }).press('Enter');
  await nearest.press('Enter');
  await expect(page.locator('ion-toast').last()).toContainText('location service');
  await expect(nearest).toBeFocused();
  await page.getByRole('button', { name: 'Next', exact: true }).press('Enter');
  // The live region announces the new page to screen readers. The total of 29 follows from the
  // number of mosques in the test data and changes with it.
  await expect(page.locator('body > [aria-live]')).toHaveText(/^Page 2 of 29/);
  await expect(page.getByRole('listitem').first()).toBeInViewport({ ratio: 1 });

  const menu = page.locator('app-list-of-mosques-and-search-mosque').getByRole('button', { name: 'menu' });
  await menu.press('Enter');
  // The focus is placed on this button first, so the two Tab presses are counted from here.
  await page.getByRole('button', { name: 'App Tips' }).press('Tab');
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Home', exact: true })).toBeFocused();
  await page.getByRole('button', { name: 'Informative Services' }).press('Enter');
  await expect(page.getByRole('heading', { name: 'Informative Services' })).toBeFocused();
  await page.locator('app-menu').getByRole('button', { name: 'Back' }).press('Enter');
  await expect(page.getByRole('button', { name: 'Informative Services' })).toBeFocused();
  // Repeats the key press, because the menu ignores the Escape key until it is open.
  await expect(async () => {
    await page.keyboard.press('Escape');
    // The short timeout ends a failed attempt after one second, so that `toPass` can press the key
    // again.
    await expect(page.locator('app-menu:visible')).toHaveCount(0, { timeout: 1000 });
  }).toPass();
});
