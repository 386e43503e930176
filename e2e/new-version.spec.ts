import type { Page, Route } from '@playwright/test';
import ar from '../public/assets/i18n/ar.json' with { type: 'json' };
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form } from './form';

/** The code, the texts and the menu of a version. */
const versionedFiles = /-[\w-]{8}\.js(on)?$/;

/** The start page is also asked whether the server answers. */
const isDocumentRequest = (route: Route) => route.request().resourceType() === 'document';

/** Waits until the app has fetched all that it fetches ahead. */
async function waitForPreloading(page: Page) {
  let last = Date.now();
  page.on('request', () => (last = Date.now()));
  await expect.poll(() => Date.now() - last, { timeout: 80_000 }).toBeGreaterThan(6000);
}

test('whoever has the app open goes on when the server has lost its files', async ({ page, backOffice }) => {
  test.slow();
  // its countdown goes on all the time
  await backOffice.openApp(page, '/prayer-time', { language: 'en' });
  await waitForPreloading(page);
  const missed: string[] = [];
  await page.route(versionedFiles, (route) => {
    missed.push(route.request().url());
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
  expect(missed).toEqual([]);
});

test('a page that only the new version can show starts the app anew there, and takes no form away', async ({
  page,
  backOffice,
}) => {
  let starts = 0;
  // before the app can fetch them ahead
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

for (const [what, file, isMended] of [
  ['code is gone starts once more', 'main', true],
  ['look is gone starts once more', 'styles', true],
  ['code is gone says so when that does not help', 'main', false],
  ['look is gone says so, too, and shows nothing without it', 'styles', false],
] as const) {
  test(`an old start page whose ${what}`, async ({ page }) => {
    let starts = 0;
    await page.route('/', async (route) => {
      if (!isDocumentRequest(route)) return route.continue();
      const response = await route.fetch();
      const body = await response.text();
      const isOld = !starts++ || !isMended;
      await route.fulfill({ response, body: isOld ? body.replace(RegExp(`${file}-\\w+`), `${file}-OLDER`) : body });
    });
    await page.goto('/');
    if (isMended) await expect(page.locator('app-tutorial')).toBeVisible();
    else
      await expect(page.locator('body')).toHaveText(
        /^\s*حدث خطأ ما[^]*please try again later\.\s*إعادة المحاولة · Try again\s*$/,
        { useInnerText: true },
      );
    expect(starts).toBe(2);
    if (isMended) return;
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect.poll(() => starts).toBe(3);
  });
}

const texts = /\/ar-[\w-]+\.json$/;
const abort = (route: Route) => route.abort();
/** What the network of a hotel does. */
const respondWithCaptivePortal = (route: Route) => route.fulfill({ contentType: 'text/html', body: '<p>Welcome' });
for (const [what, file, losses, starts, failRequest] of [
  ['texts are lost twice asks for them again', texts, 2, 1, abort],
  ['texts stay away says so, and starts anew once they are back', texts, Infinity, 3, abort],
  ['look stays away does so, too', /\/styles-[\w-]+\.css$/, Infinity, 3, abort],
  ['code is kept back by the network does so, too', /\/main-[\w-]+\.js$/, Infinity, 3, respondWithCaptivePortal],
] as const) {
  test(`an app whose ${what}`, async ({ page }) => {
    let startCount = 0;
    let remainingLosses: number = losses;
    await page.route('/', (route) => {
      if (isDocumentRequest(route)) startCount++;
      // the second start asks for the lost file alone, until somebody presses
      return startCount < 2 || isDocumentRequest(route) ? route.continue() : route.abort();
    });
    await page.route(file, (route) => (remainingLosses-- > 0 ? failRequest(route) : route.continue()));
    await page.goto('/');
    if (losses === Infinity) {
      const retryButton = page.getByRole('button', { name: 'Try again' });
      await expect(retryButton).toBeVisible();
      await page.evaluate(() => void Object.defineProperty(navigator, 'onLine', { value: false }));
      await retryButton.click();
      expect(startCount).toBe(2);
      remainingLosses = 0;
    }
    await expect(page.locator('app-tutorial')).toBeVisible();
    expect(startCount).toBe(starts);
  });
}
