import type { Locator, Page } from '@playwright/test';
import { expect, navigate, test, waitForAnimations } from './fixtures';
import { closeDialog, dialog, Form } from './form';

const FATWA = '/services/forms/1/1/request-personal-fatwa';
const CREATE = 'PersonalFatwaClient.createOrModifyOrRenewRequest';

/**
 * How much time passes between two clicks from the point of view of the app: the actual time, always the short time of
 * a double tap, or (empty) always too much for a double tap.
 */
type ClickTime = 'realTime' | 'doubleTap' | '';

const setClickTime = (page: Page, clickTime: ClickTime) =>
  page.evaluate((name) => void (window.name = name), clickTime);

/** Taps at the position of the previous tap. Then waits for half a second, in which the tap may have an effect. */
async function tapSamePosition(page: Page, clickTime: ClickTime = 'doubleTap') {
  await setClickTime(page, clickTime);
  await page.mouse.down();
  await page.mouse.up();
  await page.waitForTimeout(500);
  await setClickTime(page, '');
}

async function doubleTap(target: Locator) {
  const page = target.page();
  await waitForAnimations(page);
  await target.click();
  await page.waitForTimeout(200);
  await tapSamePosition(page);
}

test('a double tap does not activate a control that appears after the first tap', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/settings', { as: 'individual', language: 'en' });
  await page.getByRole('button', { name: 'menu' }).click();
  await doubleTap(page.getByRole('button', { name: 'Informative Services' }));
  await expect(page.getByRole('button', { name: 'Prayer Timings' })).toBeVisible();
  await page.keyboard.press('Escape');

  // The picker moves the tapped row to the centre, so that another row appears under the finger.
  await navigate(page, '/profile/edit-profile');
  await page.getByRole('button', { name: /^Date of Birth/ }).click();
  const years = page.getByRole('slider', { name: 'Year' });
  const year = String(Number(await years.getAttribute('aria-valuetext')) - 2);
  await doubleTap(years.getByText(year));
  await expect(years).toHaveAttribute('aria-valuetext', year);
  await page.keyboard.press('Escape');

  await navigate(page, FATWA);
  const form = new Form(page);
  await form.selectInPicker('Language', 'English');
  await form.selectInDropdown('Country', 'Jordan');
  await form.fill({ City: 'Karsa', Question: 'May I?' });

  // The close button of the dropdown covers the back button of the page.
  await form.root.getByRole('button', { name: /^Country/ }).click();
  await doubleTap(page.locator('ion-modal').getByRole('button', { name: 'Cancel' }).first());
  await expect(form.field('City')).toHaveValue('Karsa');

  // The dialog with the request number opens while the user taps again.
  const releaseResponse = await backOffice.delayResponse(CREATE);
  await form.submit();
  await tapSamePosition(page);
  await releaseResponse();
  await expect(page.locator('ion-modal')).toBeFocused();
  await tapSamePosition(page);
  // Only the button closes the dialog, because the app shows the request number only once.
  await page.mouse.click(5, 5);
  await page.keyboard.press('Escape');
  await page.goBack();
  await page.waitForTimeout(500);
  await expect(dialog(page)).toContainText('Request Number');
  await closeDialog(page, 'Ok');
});

test('a double tap toggles a switch, a checkbox or an accordion only once', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/list-of-mosques-and-search-mosque', { language: 'en' });
  await doubleTap(page.getByRole('button', { name: /^Filter/ }));
  await expect(page.getByRole('button', { name: 'Find a Mosque' })).toBeVisible();

  await navigate(page, '/settings');
  const theme = page.getByRole('switch', { name: 'Device Settings' });
  await expect(theme).toBeChecked();
  await doubleTap(theme);
  await expect(theme).not.toBeChecked();

  await backOffice.openApp(page, '/services/forms/1/17/fasting-breaking-tent', { as: 'individual', language: 'en' });
  await new Form(page).selectInPicker('Request Type', 'Meals distribution');
  const pledge = page.getByRole('checkbox');
  await doubleTap(page.locator('label', { has: pledge }));
  await expect(pledge).toBeChecked();
});

test('two slow taps at the same position both have an effect', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/e-services', { language: 'en' });
  // The next page has another link at the position of this tap.
  const tap = () => page.getByRole('link', { name: 'Individuals' }).click({ position: { x: 50, y: 50 } });
  await tap();
  await expect(page).toHaveURL(/services\/1$/);
  await waitForAnimations(page);
  await page.waitForTimeout(1500);
  await tapSamePosition(page, 'realTime');
  await expect(page).toHaveURL(/services\/1\/\d+\//);

  // Two quick taps on the back button navigate back twice, because it has the same position on every page.
  const back = page.getByRole('button', { name: 'Back' });
  await back.click();
  await expect(page).toHaveURL(/services\/1$/);
  await back.hover();
  await tapSamePosition(page);
  await expect(page).toHaveURL(/e-services$/);

  // Quick taps on the pager also count if the whole list fits on the screen, because the pager does not move then.
  for (let count = 0; count < 41; count++) await backOffice.createRequest('CasesClient', { account: 'individual' });
  await page.setViewportSize({ width: 390, height: 1600 });
  await backOffice.openApp(page, '/auth/dashboard/tickets', { as: 'individual', language: 'en' });
  await page.getByRole('button', { name: 'Next' }).hover();
  for (const number of [2, 3, 4]) {
    await tapSamePosition(page);
    await expect(page.getByText(`${number} / `)).toBeVisible();
  }

  // Quick taps on a picker column also count: each tap above the centre selects the previous row.
  await navigate(page, '/profile/edit-profile');
  await page.getByRole('button', { name: /^Date of Birth/ }).click();
  const years = page.getByRole('slider', { name: 'Year' });
  const year = Number(await years.getAttribute('aria-valuetext'));
  await expect(page.locator('ion-modal').getByRole('heading').first()).toBeFocused();
  await waitForAnimations(page);
  // The picker column shows five rows. The taps hit the row above the centre.
  const { x, y, width, height } = (await years.boundingBox())!;
  await page.mouse.move(x + width / 2, y + 0.3 * height);
  await setClickTime(page, 'realTime');
  for (let step = 0; step < 4; step++) {
    await page.mouse.down();
    await page.mouse.up();
    await page.waitForTimeout(350);
  }
  await expect(years).toHaveAttribute('aria-valuetext', String(year - 4));
  await setClickTime(page, '');
  await page.keyboard.press('Escape');

  // A minute after the first tap, a tap at the same position is no longer part of a double tap.
  await navigate(page, '/e-services');
  await tap();
  await page.evaluate(() => {
    const now = performance.now();
    performance.now = () => now + 61_000;
  });
  await page.waitForTimeout(200);
  await navigate(page, '/services/2');
  await tapSamePosition(page);
  await expect(page).toHaveURL(/services\/2\/\d+\//);
});
