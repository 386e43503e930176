/*
 * Checks how the app starts and navigates when files cannot be loaded. Playwright routes stand in
 * for the broken network: they abort requests or answer them with wrong content. A route affects
 * just the requests made after it is registered, so each is set up before the step that it should
 * disturb.
 */
import type { Page } from '@playwright/test';
import { expect, navigate, test } from './fixtures';

/** Waits until the app has preloaded all its files and makes no more requests. */
async function waitForPreloading(page: Page) {
  let lastRequestTime = Date.now();
  page.on('request', () => (lastRequestTime = Date.now()));
  // Each new request restarts the quiet period: if the last one starts at second 10, the poll
  // passes shortly after second 16. It gives up after 80 seconds.
  await expect.poll(() => Date.now() - lastRequestTime, { timeout: 80_000 }).toBeGreaterThan(6000);
}

test('pages open without a connection when the app has preloaded them', async ({ page, backOffice }) => {
  test.slow();
  // The countdown on this page never stops, and must not block the preloading.
  await backOffice.openApp(page, '/prayer-time', { language: 'en' });
  await waitForPreloading(page);
  const missingFiles: string[] = [];
  await page.route(/\/chunk-/, (route) => {
    missingFiles.push(route.request().url());
    return route.abort();
  });
  for (const address of [
    '/sign-in',
    '/register',
    '/my-requests',
    '/fatwa-archive',
    '/new-mufti',
    '/new-licensing-charities',
    '/ramadan/media',
    '/settings',
  ])
    await navigate(page, address);
  expect(missingFiles).toEqual([]);
});

test('the app starts although its translations fail to load twice', async ({ page }) => {
  let remainingFailures = 2;
  // The counter goes from 2 to 1 to 0 while two requests are aborted, and the third goes through.
  await page.route(/\/ar-[\w-]+\.json$/, (route) => (remainingFailures-- > 0 ? route.abort() : route.continue()));
  await page.goto('/');
  await expect(page.locator('app-tutorial')).toBeVisible();
});

for (const [fileType, file] of [
  ['script', /\/main-[\w-]+\.js$/],
  ['stylesheet', /\/styles-[\w-]+\.css$/],
  ['translations', /\/ar-[\w-]+\.json$/],
] as const) {
  for (const [failure, response] of [
    ['is missing on the server', { status: 404 }],
    ['is replaced by a captive portal', { contentType: 'text/html', body: '<p>Welcome' }],
  ] as const) {
    test(`if the ${fileType} of the app ${failure}, the user sees an error and can start the app again`, async ({
      page,
    }) => {
      await page.route(file, (route) => route.fulfill(response));
      await page.goto('/');
      await expect(page.locator('body')).toHaveText(
        /^\s*حدث خطأ ما[^]*please try again later\.\s*إعادة المحاولة · Try again\s*$/,
        { useInnerText: true },
      );
      // The route answers every matching request until it is removed, so it must go before the
      // click, or the new start would fail as well.
      await page.unroute(file);
      await page.getByRole('button', { name: 'Try again' }).click();
      await expect(page.locator('app-tutorial')).toBeVisible();
    });
  }
}
