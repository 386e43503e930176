/*
 * Checks in a browser where the keyboard focus and the text selection end up after a user action,
 * and which names the controls, pages and browser tab then have. The tests open a page through the
 * `backOffice` fixture, signed in or as a visitor, act with the mouse or keyboard, and compare the
 * state of the page. The focus moves asynchronously after dialogs, menus and page transitions, so
 * the tests wait for the expected element to be focused before they go on.
 */
import type { Locator } from '@playwright/test';
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form } from './form';

const charity = { as: 'charity', language: 'en' } as const;

test.describe('Mouse and keyboard', () => {
  test.use({ hasTouch: false, viewport: { width: 1280, height: 800 } });

  test('the Tab key skips the read-only fields of a request form', async ({ backOffice, page }) => {
    const { keyboard } = page;
    await backOffice.openApp(page, '/services/forms/6/17/new-event', charity);
    const form = page.locator('app-request-form');
    await form.getByRole('textbox', { name: /^Account number/ }).focus();
    // `closest` starts at the focused element itself, so this is true both for a focused
    // `.velmo-fact` and for a focused control inside one. Without an active element, `?.` and `!!`
    // turn the result into false.
    const isReadOnlyFocused = () => page.evaluate(() => !!document.activeElement?.closest('.velmo-fact'));
    await keyboard.press('Shift+Tab');
    expect(await isReadOnlyFocused()).toBe(false);
    for (let stop = 0; stop < 12; stop++) {
      await keyboard.press('Tab');
      expect(await isReadOnlyFocused(), `Tab stop ${stop} is not read-only`).toBe(false);
    }

    const advertising = form.getByRole('button', { name: /^Ad type/ });
    const list = page.locator('app-pick-list');
    await advertising.press('Enter');
    // The dialog moves the focus to its title when it has opened.
    await expect(list.getByRole('heading')).toBeFocused();
    const search = list.getByRole('searchbox');
    await search.fill('leaf');
    // Moves the focus to the first result.
    await search.press('Enter');
    await expect(list.getByRole('checkbox', { name: 'Leaflets' })).toBeFocused();
    await keyboard.press('Space');
    await search.fill('newsp');
    // Waiting for a single row makes sure that the list has been filtered before Confirm is
    // pressed. The name checked below then shows that Leaflets stays selected although the second
    // search no longer lists it.
    await expect(list.getByRole('checkbox')).toHaveCount(1);
    await list.getByRole('button', { name: 'Confirm' }).press('Enter');
    await expect(list).toHaveCount(0);
    await expect(advertising).toHaveAccessibleName(/Leaflets.*Newspapers/);
    await advertising.click();
    // Takes back the choice of Leaflets, but Escape closes the list without Confirm. The name of
    // the button must therefore still contain Leaflets.
    await list.getByText('Leaflets').click();
    await keyboard.press('Escape');
    await expect(list).toHaveCount(0);
    await expect(advertising).toHaveAccessibleName(/Leaflets/);
  });

  test('a line break in a multi-line text field becomes a space when the field loses the focus', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/services/forms/6/19/new-recruitment', charity);
    const input = page.getByRole('textbox', { name: /^Job Description/ });
    await input.focus();
    await page.keyboard.type('Keeps the books,');
    await page.keyboard.press('Enter');
    await page.keyboard.type('prepares the budget');
    await expect(input).toHaveValue('Keeps the books,\nprepares the budget');
    await page.keyboard.press('Tab');
    await expect(input).toHaveValue('Keeps the books, prepares the budget');
    await expect(page.getByText('Please fill in the necessary fields')).toHaveCount(0);

    // The first Tab stop in a confirmation dialog is the Yes button.
    await page.getByRole('button', { name: 'Cancel' }).click();
    // If Tab were pressed before the modal has the focus, it could move on from the Cancel button
    // instead.
    await expect(page.locator('ion-modal')).toBeFocused();
    await page.keyboard.press('Tab');
    await expect(dialog(page).getByRole('button', { name: 'Yes' })).toBeFocused();
  });

  test('a double click on a link selects no text on the next page', async ({ backOffice, page }) => {
    await backOffice.openApp(page, '/services/1', { language: 'en' });
    // The second click selects text on the next page while the page transition is still running.
    await page.evaluate(() => {
      const selectText = ({ target }: Event) => getSelection()!.selectAllChildren(target as Element);
      // With `capture`, the document receives the event on its way to the page element, whether or
      // not the event bubbles. The listener makes the selection that a second click would make, so
      // one click on the link is enough.
      document.addEventListener('ionViewWillEnter', selectText, { capture: true });
    });
    await page.getByRole('link', { name: 'Fatwa Request' }).click();
    await expect(page.getByRole('heading', { name: 'Fatwa Request' })).toBeFocused();
    // `evaluate` reads the selection once, without retrying, so the line above first waits until
    // the new page has the focus. A collapsed selection contains no text.
    expect(await page.evaluate(() => getSelection()!.isCollapsed)).toBe(true);
  });
});

test('a phone user can copy a comment of the back office, and call a phone number in it', async ({
  backOffice,
  page,
}) => {
  const number = await backOffice.createRequest('PersonalFatwaClient', { account: 'individual', state: 'returned' });
  await backOffice.setRequestState(number, 'returned', 'Please call 04-608 7777 about request V-100672.');
  const path = `/auth/dashboard/individuals/fatwa-request-request-personal-fatwa/${number}/update`;
  await backOffice.openApp(page, path, { as: 'individual', language: 'en' });
  const comment = page.getByRole('alert').first();
  // The link shows the number as it was written, but its address has digits only: 04-608 7777
  // becomes 046087777.
  await expect(comment.getByRole('link', { name: '04-608 7777' })).toHaveAttribute('href', 'tel:046087777');
  const getUserSelect = (text: Locator) => text.evaluate((element) => getComputedStyle(element).userSelect);
  expect(await getUserSelect(comment)).toBe('text');
  expect(await getUserSelect(page.getByRole('button', { name: 'Submit' }))).toBe('none');
});

test('a field that the user has focused during the page transition keeps the focus', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/home', { language: 'en' });
  const email = page.locator('app-sign-in').getByRole('textbox', { name: 'Email' });
  // Starts both at once, so that the field can get the focus while the page is still opening. One
  // after the other, the transition could be over before the focus moves.
  await Promise.all([navigate(page, '/sign-in'), email.focus()]);
  // Types into whatever has the focus. If the page took the focus away midway, part of the address
  // would be missing from the field.
  await page.keyboard.type('individual@example.com');
  await expect(email).toHaveValue('individual@example.com');
});

test('a page that the user opens from the menu gets the focus when the menu has closed', async ({
  backOffice,
  page,
}) => {
  // The second time, the page opens at once, so that its transition ends before the menu has closed.
  await backOffice.openApp(page, '/settings', { language: 'en' });
  await navigate(page, '/home');
  const menu = page.locator('ion-menu:visible');
  await page.getByRole('button', { name: 'menu' }).click();
  await expect(menu).toBeFocused();
  await menu.getByRole('button', { name: 'Settings' }).click();
  // The locator matches a visible menu only, so a count of 0 means that the menu is hidden, even
  // if its element remains.
  await expect(menu).toHaveCount(0);
  await expect(page.getByRole('heading', { name: 'Settings', level: 1 })).toBeFocused();
});

test('after the user has removed a row, the next row has the focus, or else the previous row or the first field', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/auth/dashboard/request-to-issue-a-travel-permit/TRAVEL-RETURNED/update', charity);
  const form = new Form(page);
  for (const name of ['Layla Al Zaabi', 'Omar Al Hammadi']) {
    await form.selectInDropdown('Full Name', name);
    await form.clickButton('Add New Visitor');
  }
  const rowsWithFocus = page.locator('app-rows dl:focus');
  const removeRow = async (name: string) => {
    await page.getByRole('button', { name: `Remove button: ${name}` }).click();
    await closeDialog(page);
  };
  // The request already had one row, and the loop has added two behind it. Removing the second row
  // moves the focus to the third. Removing that one leaves no next row, so the first row gets the
  // focus, and after its removal only the field remains.
  await removeRow('Layla Al Zaabi');
  await expect(rowsWithFocus).toContainText('Omar Al Hammadi');
  await removeRow('Omar Al Hammadi');
  await expect(rowsWithFocus).toContainText('Mariam Al Kaabi');
  await removeRow('Mariam Al Kaabi');
  await expect(form.root.getByRole('button', { name: /^Full Name/ })).toBeFocused();
});

test('the browser tab and screen readers get the name of a page that loads late or changes its language', async ({
  backOffice,
  page,
}) => {
  // Must come before the app opens, or the response could arrive undelayed. The page then has a
  // focused but empty heading until `releaseName` is called.
  const releaseName = await backOffice.delayResponse('RequestsClient.getRequests');
  await backOffice.openApp(page, '/services/1/1/fatwa-request', { language: 'en' });
  const heading = page.locator('app-service-details-page h1');
  await expect(heading).toBeFocused();
  await expect(heading).toHaveText('');
  await expect(heading, 'screen readers announce its text later').toHaveAttribute('aria-live', 'polite');
  await releaseName();
  await expect(heading).toHaveText('Fatwa Request');
  await expect(page).toHaveTitle('Fatwa Request – VELMO');

  await navigate(page, '/settings');
  await expect(page).toHaveTitle('Settings – VELMO');
  await page.getByRole('button', { name: 'Arabic' }).click();
  await expect(page).toHaveTitle(/^الإعدادات – /);
});
