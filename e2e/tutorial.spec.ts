import { expect, test } from './fixtures';

test('the first start leads through the tutorial to the home page, later starts do not', async ({ page }) => {
  await page.goto('/');
  await expect(page).toHaveURL(/#\/tutorial$/);
  const seen = () => page.evaluate(() => localStorage.getItem('tutorial'));
  const next = page.getByRole('button', { name: 'التالي' });

  // a swipe that the phone takes for itself leaves the slide in its place
  await page.locator('app-tutorial .window').evaluate((window) => {
    for (const [type, clientX] of Object.entries({ touchstart: 200, touchmove: 100, touchcancel: 100 }))
      window.dispatchEvent(Object.assign(new Event(type), { touches: [{ clientX }] }));
  });
  await expect(page.locator('app-tutorial .slides')).not.toHaveClass(/dragged/);

  await next.click();
  await expect(page.locator('app-tutorial [aria-live]'), 'is told to those who listen').toHaveText(/صفحة/);
  for (let slide = 2; slide < 9; slide++) await next.click();
  await expect(page.locator('img[src$="/ar/2_2.png"]')).toBeInViewport();
  await page.getByRole('button', { name: 'السابق' }).click();
  await expect(next).toBeVisible();
  await next.press('Enter');
  expect(await seen()).toBe('0');

  // what turned to this slide has kept the focus
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/#\/home$/);
  expect(await seen()).toBe('1');
  await page.reload();
  await expect(page.locator('app-banner h2').first()).toBeVisible();
  await expect(page).toHaveURL(/#\/home$/);
});

test('the tutorial goes on in sight on a phone that lies on its side', async ({ page }) => {
  await page.setViewportSize({ width: 667, height: 375 });
  await page.goto('/');
  for (const name of ['تخطي', 'السابق', 'التالي'])
    await expect(page.getByRole('button', { name })).toBeInViewport({ ratio: 1 });
});

test('the tutorial opens again from the menu, and the home tab asks anew when it is entered again', async ({
  page,
  backOffice,
}) => {
  await backOffice.openApp(page, '/home', { language: 'en', storage: { tutorial: 'unchanged' } });
  const banners = async () => (await backOffice.getCalls('PortalContentClient.getBannerContent')).length;
  await expect(page.locator('app-banner h2').first()).toBeVisible();
  const before = await banners();

  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'App Tips' }).click();
  await page.getByRole('button', { name: 'Skip' }).click();
  await expect(page).toHaveURL(/#\/home$/);
  await expect.poll(banners).toBe(before + 1);
  expect(await page.evaluate(() => localStorage.getItem('tutorial'))).toBe('unchanged');
});
