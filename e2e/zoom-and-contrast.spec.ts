/*
 * Browser tests for users who need high contrast, a strong zoom or large text. They emulate the
 * setting in the browser, open a form and then measure colours, sizes or visibility in the
 * viewport, since missing contrast or cut-off buttons would not make an ordinary click test fail.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from './fixtures';
import { dialog, Form } from './form';

test.describe('High-contrast theme of the operating system', () => {
  // The setting applies only inside this describe block, so the other tests keep the normal
  // colours.
  test.use({ contextOptions: { forcedColors: 'active', colorScheme: 'dark' } });

  test('selected options and tabs stand out in the high-contrast theme of the operating system', async ({
    backOffice,
    page,
  }) => {
    // The pseudo-element is passed as an argument, because the callback runs in the browser and
    // cannot read variables of the test.
    const getBackgroundColor = (part: Locator, pseudo?: string) =>
      part.evaluate((element, pseudo) => getComputedStyle(element, pseudo).backgroundColor, pseudo);
    const black = 'rgb(0, 0, 0)';
    await backOffice.openApp(page, '/new-request-personal-fatwa', { language: 'en' });
    const form = new Form(page);
    await form.root.getByRole('button', { name: /^Country/ }).click();
    const country = page.getByRole('radio', { name: 'Jordan' });
    await country.check();
    expect(await getBackgroundColor(country, '::before')).not.toBe(black);
    await page.keyboard.press('Escape');

    await form.root.getByRole('button', { name: 'Gender' }).click();
    await expect(page.locator('app-wheel .is-chosen')).toHaveCSS('outline-style', 'solid');
    await page.keyboard.press('Escape');

    // Changing the hash switches the page without reloading the app.
    await page.evaluate(() => void (location.hash = '/prayer-time'));
    const tab = page.locator('ion-segment-button.segment-button-checked').first();
    expect(await getBackgroundColor(tab.locator('.segment-button-indicator-background'))).not.toBe(black);
  });
});

test('a form is still readable at a zoom of 300 %', async ({ backOffice, page }) => {
  // A window of 1280 x 640 pixels at 300 % leaves about 427 x 213 CSS pixels, as 1280 / 3 is 426.7
  // and 640 / 3 is 213.3.
  await page.setViewportSize({ width: 427, height: 213 });
  await backOffice.openApp(page, '/services/forms/1/1/request-personal-fatwa', { as: 'individual', language: 'en' });
  const content = await page.locator('app-request-form ion-content').boundingBox();
  expect(content!.height).toBeGreaterThan(150);
  await page.locator('ion-tab-button a').first().focus();
  await expect(page.getByRole('tab', { name: 'Home' })).toBeInViewport({ ratio: 0.9 });
});

test('the buttons of a confirmation dialog are visible even with large text in a small browser window', async ({
  backOffice,
  page,
}) => {
  await page.setViewportSize({ width: 640, height: 320 });
  await backOffice.openApp(page, '/services/forms/1/1/request-personal-fatwa', { as: 'individual', language: 'en' });
  const { root } = new Form(page);
  await root.getByRole('textbox', { name: 'City' }).fill('Karsa');
  // Sizes in rem grow with the root font size, for example from 16 to 20 pixels.
  await page.evaluate(() => void (document.documentElement.style.fontSize = '125%'));
  await root.getByRole('button', { name: 'Cancel' }).click();
  // Without the exact match, "No" would also find longer names that contain these letters.
  for (const name of ['Yes', 'No'])
    await expect(dialog(page).getByRole('button', { name, exact: true })).toBeInViewport({ ratio: 1 });
});
