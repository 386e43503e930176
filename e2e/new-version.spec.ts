import type { Page, Route } from '@playwright/test';
import ar from '../public/assets/i18n/ar.json' with { type: 'json' };
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form } from './form';

/** Scripts and JSON files with a hash in their names. The hash changes with each version of the app. */
const versionedFiles = /-[\w-]{8}\.js(on)?$/;

/** Whether the browser itself opens the start page. The app also requests this URL, to check the connection. */
const isDocumentRequest = (route: Route) => route.request().resourceType() === 'document';

/** Waits until the app has preloaded all its files and makes no more requests. */
async function waitForPreloading(page: Page) {
  let lastRequestTime = Date.now();
  page.on('request', () => (lastRequestTime = Date.now()));
  await expect.poll(() => Date.now() - lastRequestTime, { timeout: 80_000 }).toBeGreaterThan(6000);
}

test('a user can continue to use the open app after the server has replaced it with a newer version', async ({
  page,
  backOffice,
}) => {
  test.slow();
  // The countdown on this page never stops, and must not block the preloading.
  await backOffice.openApp(page, '/prayer-time', { language: 'en' });
  await waitForPreloading(page);
  const missingFiles: string[] = [];
  await page.route(versionedFiles, (route) => {
    missingFiles.push(route.request().url());
    return route.fulfill({ status: 404 });
  });

  await page.evaluate(() => void (location.hash = '/sign-in'));
  await expect(page.getByRole('textbox', { name: 'Email' })).toBeVisible();

  await navigate(page, '/new-request-personal-fatwa');
  const form = new Form(page);
  await form.selectInPicker('Gender', 'Female');
  for (const address of [
    '/register',
    '/my-requests',
    '/fatwa-archive',
    '/new-mufti',
    '/new-licensing-charities',
    '/new-locating-a-plot-of-land-to-build-masjid',
    '/ramadan/media',
    '/settings',
  ])
    await navigate(page, address);
  await page.getByRole('button', { name: 'Press to Change Language' }).click();
  await expect(page.getByRole('heading', { name: ar.header.settings.label })).toBeVisible();
  expect(missingFiles).toEqual([]);
});

test('if the chunk of a page exists only in a newer version, the app reloads to open the page', async ({
  page,
  backOffice,
}) => {
  let starts = 0;
  // Blocks the chunks before the app can preload them.
  await page.route(/\/chunk-/, (route) => (starts ? route.continue() : route.fulfill({ status: 404 })));
  await backOffice.openApp(page, '/home', { language: 'en' });
  await page.route('/', async (route) => {
    if (isDocumentRequest(route)) starts++;
    const response = await route.fetch();
    const body = await response.text();
    await route.fulfill({ response, body: isDocumentRequest(route) ? body : body.replace(/main-\w+/, 'main-NEWER') });
  });
  const openFaq = () => page.evaluate(() => void (location.hash = '/faq'));

  await navigate(page, '/sign-in');
  const email = page.getByRole('textbox', { name: 'Email' });
  await email.fill('sara@example.com');
  await openFaq();
  await expect(dialog(page)).toContainText('Something went wrong');
  await closeDialog(page);
  await expect(email).toHaveValue('sara@example.com');
  expect(starts).toBe(0);

  await page.goBack();
  await page.waitForURL(/home$/);
  await openFaq();
  await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
  expect(starts).toBe(1);
  await page.goBack();
  await page.waitForURL(/home$/);
});

for (const [fileType, result, file, isFixedByReload] of [
  ['script', 'starts the app', 'main', true],
  ['stylesheet', 'starts the app', 'styles', true],
  ['script', 'shows an error', 'main', false],
  ['stylesheet', 'shows an error', 'styles', false],
] as const) {
  test(`if the server has deleted the ${fileType} of an old app version, the page reloads once and then ${result}`, async ({
    page,
  }) => {
    let starts = 0;
    await page.route('/', async (route) => {
      if (!isDocumentRequest(route)) return route.continue();
      const response = await route.fetch();
      const body = await response.text();
      const isOld = !starts++ || !isFixedByReload;
      await route.fulfill({ response, body: isOld ? body.replace(RegExp(`${file}-\\w+`), `${file}-OLDER`) : body });
    });
    await page.goto('/');
    if (isFixedByReload) await expect(page.locator('app-tutorial')).toBeVisible();
    else
      await expect(page.locator('body')).toHaveText(
        /^\s*حدث خطأ ما[^]*please try again later\.\s*إعادة المحاولة · Try again\s*$/,
        { useInnerText: true },
      );
    expect(starts).toBe(2);
    if (isFixedByReload) return;
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect.poll(() => starts).toBe(3);
  });
}

const texts = /\/ar-[\w-]+\.json$/;
const abort = (route: Route) => route.abort();
/** Responds like the captive portal of a hotel network. */
const respondWithCaptivePortal = (route: Route) => route.fulfill({ contentType: 'text/html', body: '<p>Welcome' });
for (const [failure, file, failureCount, starts, failRequest] of [
  ['its translations fail to load twice', texts, 2, 1, abort],
  ['its translations fail to load until the user clicks "Try again"', texts, Infinity, 3, abort],
  ['its stylesheet fails to load until the user clicks "Try again"', /\/styles-[\w-]+\.css$/, Infinity, 3, abort],
  [
    'a captive portal blocks its script until the user clicks "Try again"',
    /\/main-[\w-]+\.js$/,
    Infinity,
    3,
    respondWithCaptivePortal,
  ],
] as const) {
  test(`the app still starts if ${failure}`, async ({ page }) => {
    let startCount = 0;
    let remainingFailures: number = failureCount;
    await page.route('/', (route) => {
      if (isDocumentRequest(route)) startCount++;
      // After the second start, the app must not request the start page until the user clicks "Try again".
      return startCount < 2 || isDocumentRequest(route) ? route.continue() : route.abort();
    });
    await page.route(file, (route) => (remainingFailures-- > 0 ? failRequest(route) : route.continue()));
    await page.goto('/');
    if (failureCount === Infinity) {
      const retryButton = page.getByRole('button', { name: 'Try again' });
      await expect(retryButton).toBeVisible();
      await page.evaluate(() => void Object.defineProperty(navigator, 'onLine', { value: false }));
      await retryButton.click();
      expect(startCount).toBe(2);
      remainingFailures = 0;
    }
    await expect(page.locator('app-tutorial')).toBeVisible();
    expect(startCount).toBe(starts);
  });
}
