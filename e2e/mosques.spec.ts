/*
 * Checks the list of mosques: distances, the search for the nearest mosque, the filter, paging and
 * recovery from errors. The list, its pages and the nearest search share the call
 * `MosqueClient.filterMosque`, so a mocked response goes to whichever of them calls next and has
 * to be set just before the action it is meant for. Each such mock serves one call, after which
 * the usual data returns. Two tests replace the browser's geolocation and keep the app's callback
 * on `window`, to decide when a position or a refusal arrives.
 */
import { expect, leaveAndReturn, navigate, test } from './fixtures';
import { Form, openFilter } from './form';

const list = '/list-of-mosques-and-search-mosque';

test('a visitor finds the nearest mosque and sees it on a map', async ({ backOffice, page, context }) => {
  // The permission and the position are set before the app opens, because the list shows distances
  // from this position.
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 25.1301, longitude: 55.3801 });
  await backOffice.openApp(page, list, { language: 'en' });
  const distance = page
    .getByRole('listitem')
    .nth(1)
    .getByText(/^\d+\.\d\skm$/);
  await expect(distance).toBeVisible();
  await page.setViewportSize({ width: 320, height: 844 });
  await page.evaluate(() => (document.documentElement.style.fontSize = '99%'));
  // A row below the visible area would also fail the check for a ratio of 1, so scrolling first
  // leaves clipping as the likely cause of a failure.
  await distance.scrollIntoViewIfNeeded();
  await expect(distance, 'the distance is not cut off with large text').toBeInViewport({ ratio: 1 });

  await openFilter(page);
  const nearest = page.getByText('Nearest Mosque');
  for (const [response, errorMessage] of [
    [{ status: 500 }, 'Something went wrong'],
    [{ body: { items: [{ id: '1' }] } }, 'No results were found'],
  ] as const) {
    await backOffice.mockResponse('MosqueClient.filterMosque', response);
    await nearest.click();
    await expect(page.locator('ion-toast', { hasText: errorMessage })).toBeVisible();
  }
  // Both mocks are used up, so this third click gets the usual data and shows that the earlier
  // errors do not block another attempt.
  await nearest.click();
  await expect(page.getByRole('heading', { name: 'Al Noor Mosque' })).toBeVisible();
  await expect(page.getByText('Al Waha 1')).toBeVisible();
  await expect(page.locator('app-map').getByRole('button', { name: 'Al Noor Mosque' })).toBeVisible();
});

test('the search for the nearest mosque uses the current location of the user and the selected filter', async ({
  backOffice,
  page,
}) => {
  // Init scripts run before the scripts of the page, so the replacement is ready when the app
  // first asks for a position. A newer request overwrites the stored callback.
  await page.addInitScript(() => {
    const storeCallback = (onPosition: unknown) => Object.assign(window, { onPosition });
    Object.defineProperty(navigator.geolocation, 'getCurrentPosition', { value: storeCallback });
  });
  // Delivers a position to the latest stored callback. It fails if the app has not asked for a
  // position yet, so callers first wait for a sign that the app is ready.
  const setPosition = (latitude: number, longitude: number) =>
    page.evaluate((coords) => (window as unknown as { onPosition(position: object): void }).onPosition({ coords }), {
      latitude,
      longitude,
    });
  const distance = page.getByRole('listitem').nth(1).getByText(/\skm$/);
  const nearest = page.getByText('Nearest Mosque');
  const loadingStatus = page.getByRole('status', { name: 'Loading' });
  await backOffice.openApp(page, list, { language: 'en' });
  await expect(page.getByRole('listitem').first()).toBeVisible();
  await setPosition(25.1301, 55.3801);
  const before = await distance.innerText();

  await navigate(page, '/settings');
  await navigate(page);
  // No new position was delivered after the return, so the same distance shows that the app has
  // kept the earlier one.
  await expect(distance).toHaveText(before);
  await openFilter(page);
  await new Form(page).selectInDropdown("Women's Prayer Place", 'Yes');
  await nearest.click();
  // The loading status shows that the search is waiting for a new position. Delivering it earlier
  // could call the callback of the previous request.
  await expect(loadingStatus).toBeVisible();
  // More than half a degree of latitude further south, which is nearly 60 km, so the distances in
  // the list are bound to change.
  await setPosition(24.6, 55.1);
  await page.waitForURL(/details/);
  await expect(page.getByText("Women's Capacity")).toBeVisible();
  // Loading the list also calls `filterMosque`, so the last call is the one for the nearest
  // mosque.
  const lastSearch = (await backOffice.getCalls('MosqueClient.filterMosque')).at(-1);
  expect(lastSearch?.body).toMatchObject({ femalPrayer: '0' });
  await navigate(page);
  await expect(distance).not.toHaveText(before);
});

test('a visitor can search the list of mosques without sharing their location', async ({ backOffice, page }) => {
  await backOffice.openApp(page, list);
  await expect(page.getByText('يرجى تشغيل خدمة تحديد الموقع')).toHaveCount(1);
  await expect(page.getByText('1 / 29')).toBeVisible();

  await openFilter(page);
  await page.getByLabel('الاسم').fill('مسجد النور');
  await page.getByLabel('الاسم').press('Enter');
  await expect(page.getByRole('listitem')).toHaveCount(8);
  await expect(page.locator('body > [aria-live]')).toHaveText('عدد النتائج: 8');
  // The list has ten mosques a page, as page 2 starts with M-1011, so 8 results fit on one page
  // and the pager is empty.
  await expect(page.locator('app-pager *')).toHaveCount(0);
  const filterSummary = page.locator('app-filter > p');
  // Fills the field without submitting it, so the form and the visible list now differ on purpose.
  await page.getByLabel('الاسم').fill('مسجد الواحة');
  await expect(filterSummary, 'the summary describes the visible list').toHaveText('مسجد النور');
  await leaveAndReturn(page);
  await expect(filterSummary, 'the filter form keeps its text').toHaveText('مسجد الواحة');

  await page.getByText('إعادة تعيين').click();
  await expect(filterSummary).toHaveText('');
  await page.getByRole('button', { name: 'التالي' }).click();
  await expect(page.getByText('2 / 29')).toBeVisible();
  await expect(page.getByRole('listitem').first()).toContainText('M-1011');
  await expect(page.getByRole('listitem').filter({ hasText: 'M-1014' })).toContainText('14/02/1977');

  await page.getByRole('listitem').filter({ hasText: 'M-1014' }).getByText('عرض التفاصيل').click();
  await page.waitForURL(/details/);
  // Returning from the details must restore page 2, not start again at page 1.
  await navigate(page);
  await expect(page.getByText('2 / 29')).toBeVisible();
  await expect(page.getByRole('listitem').first()).toContainText('M-1011');

  await page.getByLabel('رمز المسجد').fill('X-1');
  await page.getByRole('button', { name: 'البحث عن مسجد' }).click();
  await expect(page.getByText('لا توجد نتائج')).toBeVisible();
  // A mosque code is shown with its label, whereas a name stands alone in the summary, as in the
  // checks above.
  await expect(filterSummary, 'the summary names the field that is filtered').toHaveText('رمز المسجد: X-1');
});

test('the error message about denied location access does not appear on another page', async ({ backOffice, page }) => {
  await page.addInitScript(() => {
    // Keeps the second argument, the error callback, and ignores the one for success, so the
    // location request stays open until the test refuses it.
    const storeErrorCallback = (_: unknown, denyLocation: () => void) => Object.assign(window, { denyLocation });
    Object.defineProperty(navigator.geolocation, 'getCurrentPosition', { value: storeErrorCallback });
  });
  const denyLocation = () => page.evaluate(() => (window as unknown as { denyLocation(): void }).denyLocation());
  const message = page.getByText('Please turn on the location service');
  await backOffice.openApp(page, list, { language: 'en' });
  await expect(page.getByRole('listitem').first()).toBeVisible();
  await navigate(page, '/settings');
  await denyLocation();
  // A count of zero passes at once, even if the message is about to appear. The fixed wait gives a
  // late message time to show up.
  await page.waitForTimeout(500);
  await expect(message).toHaveCount(0);
});

test('two quick taps on a field open only one dropdown', async ({ backOffice, page }) => {
  const region = page.getByRole('button', { name: 'Region' });
  // Both clicks run in one call inside the page, so nothing can be rendered between them. Two
  // separate Playwright clicks would leave time for the first dropdown to open and cover the
  // button.
  const tapTwice = () => region.evaluate((button: HTMLElement) => (button.click(), button.click()));
  const sheet = page.locator('ion-modal');
  await backOffice.openApp(page, list, { language: 'en' });
  await openFilter(page);
  await tapTwice();
  await expect(sheet).toHaveCount(1);
  await page.getByRole('radio', { name: 'Al Marsa' }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  // A second sheet hidden behind the first would still be here after confirming.
  await expect(sheet).toHaveCount(0);
  await expect(region).toContainText('Al Marsa');
});

test('if the options of a filter fail to load, its text fields stay and keep their text when the user tries again', async ({
  backOffice,
  page,
}) => {
  await backOffice.mockResponse('LookupsClient.getAllRegion', 'serverError');
  await backOffice.openApp(page, list, { language: 'en' });
  await openFilter(page);
  const form = new Form(page);
  // Entered while the options are missing, so the later summary proves that trying again does not
  // rebuild the text fields.
  await form.fill({ Name: 'Noor' });
  await page.getByRole('button', { name: 'Try again' }).click();
  await form.selectInDropdown('Region', 'Al Marsa');
  await form.selectInDropdown("Women's Prayer Place", 'Yes');
  await page.getByRole('button', { name: 'Find a Mosque' }).click();
  // The order is fixed by the app: the region was selected before the prayer place but comes last.
  await expect(page.locator('app-filter > p')).toHaveText("Noor · Women's Prayer Place: Yes · Al Marsa");
  // Clicking does not wait for the search to be sent, so the recorded calls are read repeatedly
  // until the last one has the area.
  await expect
    .poll(async () => (await backOffice.getCalls('MosqueClient.filterMosque')).at(-1)?.body)
    .toHaveProperty('area');
});

test('if the next page of the list of mosques fails to load, an error replaces the list until the user tries again', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, list, { language: 'en' });
  const next = page.getByRole('button', { name: 'Next' });
  // Set after the app has opened, so that the first page loads and the failure hits the next one.
  await backOffice.mockResponse('MosqueClient.filterMosque', 'serverError');
  await next.click();
  await expect(page.getByRole('alert')).toBeVisible();
  await expect(page.getByRole('listitem')).toHaveCount(0);
  await page.getByRole('button', { name: 'Try again' }).click();
  // Trying again loads the page that failed, so the pager moves to 2 instead of staying at 1.
  await expect(page.getByText('2 / 29')).toBeVisible();

  await backOffice.mockResponse('MosqueClient.filterMosque', { body: { items: [], totalCountRecords: 0 } });
  await next.click();
  await expect(
    page.getByRole('listitem').first(),
    'the app shows the first page if the next page is empty',
  ).toContainText('M-1001');
  // Reaching page 2 again proves that the pager went back to 1 along with the list.
  await next.click();
  await expect(page.getByText('2 / 29')).toBeVisible();
  await expect(page.getByRole('listitem').first()).toBeInViewport();

  const name = 'Sheikh Rashid bin Saeed Grand Mosque of the Northern Harbour and the Old Market';
  await backOffice.mockResponse('MosqueClient.filterMosque', {
    body: { items: [{ id: '1', name }], totalCountRecords: 99 },
  });
  await next.click();
  const heading = page.getByRole('heading', { name });
  // If the text were wider than its box, `scrollWidth` would exceed `clientWidth` and the
  // difference would be above 0.
  expect(
    await heading.evaluate(({ clientWidth, scrollWidth }) => scrollWidth - clientWidth),
    'the long name is not cut off',
  ).toBe(0);

  // Without a name, the link still needs an accessible name and falls back to 'Details'.
  await backOffice.mockResponse('MosqueClient.filterMosque', { body: { items: [{ id: '1' }], totalCountRecords: 1 } });
  await next.click();
  await expect(page.getByRole('listitem').getByRole('link')).toHaveAccessibleName('Details');
});
