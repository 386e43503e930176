/*
 * Tests when the tutorial appears, how it is operated and what it stores. The key `tutorial` in
 * the local storage is "0" while the tutorial is open and "1" once it has been completed. The last
 * test opens it from the menu instead, where the stored value must stay as it is.
 */
import { expect, test } from './fixtures';

test('the app shows the tutorial only at its first start', async ({ page }) => {
  await page.goto('/');
  await expect(page).toHaveURL(/#\/tutorial$/);
  const getTutorialState = () => page.evaluate(() => localStorage.getItem('tutorial'));
  const nextButton = page.getByRole('button', { name: 'التالي' });

  // The slide returns to its position when the phone cancels the swipe.
  await page.locator('app-tutorial .window').evaluate((window) => {
    // The entries keep their order, so the finger moves from 200 to 100 before the cancel.
    // `touches` is assigned to a plain `Event`, so no real touch device is needed.
    for (const [type, clientX] of Object.entries({ touchstart: 200, touchmove: 100, touchcancel: 100 }))
      window.dispatchEvent(Object.assign(new Event(type), { touches: [{ clientX }] }));
  });
  await expect(page.locator('app-tutorial .slides')).not.toHaveClass(/dragged/);

  await nextButton.click();
  await expect(page.locator('app-tutorial [aria-live]'), 'the new slide is announced to screen readers').toHaveText(
    /صفحة/,
  );
  // The click above led to slide 2, and these seven clicks lead to slide 9, the last one.
  for (let slide = 2; slide < 9; slide++) await nextButton.click();
  await expect(page.locator('img[src$="/ar/2_2.png"]')).toBeInViewport();
  await page.getByRole('button', { name: 'السابق' }).click();
  await expect(nextButton).toBeVisible();
  // Going back led to slide 8, so this key press shows slide 9 again and the tutorial is not yet
  // completed.
  await nextButton.press('Enter');
  expect(await getTutorialState()).toBe('0');

  // The button still has the focus on the last slide, so the Enter key closes the tutorial.
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/#\/home$/);
  expect(await getTutorialState()).toBe('1');
  await page.reload();
  await expect(page.locator('app-banner h2').first()).toBeVisible();
  await expect(page).toHaveURL(/#\/home$/);
});

test('all buttons of the tutorial are visible on a phone in landscape orientation', async ({ page }) => {
  await page.setViewportSize({ width: 667, height: 375 });
  await page.goto('/');
  for (const name of ['تخطي', 'السابق', 'التالي'])
    await expect(page.getByRole('button', { name })).toBeInViewport({ ratio: 1 });
});

test('the home page loads its banner again after the user has opened the tutorial from the menu', async ({
  page,
  backOffice,
}) => {
  // The value is neither "0" nor "1", so any write by the tutorial would be noticed at the end.
  await backOffice.openApp(page, '/home', { language: 'en', storage: { tutorial: 'unchanged' } });
  const countBannerCalls = async () => (await backOffice.getCalls('PortalContentClient.getBannerContent')).length;
  await expect(page.locator('app-banner h2').first()).toBeVisible();
  const before = await countBannerCalls();

  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'App Tips' }).click();
  await page.getByRole('button', { name: 'Skip' }).click();
  await expect(page).toHaveURL(/#\/home$/);
  // The request starts some time after the navigation, so the count is polled. Exactly one more
  // call is expected.
  await expect.poll(countBannerCalls).toBe(before + 1);
  expect(await page.evaluate(() => localStorage.getItem('tutorial'))).toBe('unchanged');
});
