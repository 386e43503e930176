/*
 * Checks the pages that list charities, centres, circles, sermons and other entries: search, tabs,
 * page numbers, announcements for screen readers and accessibility. Many tests compare the queries
 * that backOffice has recorded, which shows what a tab loads and when. Others delay or replace a
 * response before the page asks for it, since a request already answered can no longer be
 * influenced. Search fields are inside a filter, so openFilter comes before they are filled in.
 */
import { expect, getAccessibilityViolations, navigate, test } from './fixtures';
import { openFilter } from './form';

const CENTERS = 'MemorizationCentersAndIslamicInstitutionsClient';

test('a visitor finds a charity by its name and sees its phone number and website', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/charity-associations', { language: 'en' });
  // No other element may cover the phone number.
  await page.getByRole('link', { name: '042201037' }).click({ trial: true });
  await openFilter(page);
  await page.getByLabel('Search', { exact: true }).fill('waha');
  // More than one button can have this name, and the last one is the one that submits the filter.
  await page.getByRole('button', { name: 'Search', exact: true }).last().click();
  await expect(page.getByRole('listitem')).toHaveCount(1);

  await page.getByRole('link', { name: 'Al Waha Charity Association' }).click();
  await expect(page.getByRole('heading', { name: 'Al Waha Charity Association' })).toBeVisible();
  // The list page can still be in the DOM behind the details, so the last matching link is
  // checked.
  await expect(page.getByRole('link', { name: '042201000' }).last()).toHaveAttribute('href', 'tel:042201000');
  // Starts to wait for the new window before the click. In the opposite order, the event could be
  // over before anybody listens.
  await Promise.all([page.waitForEvent('popup'), page.getByRole('link', { name: 'https://al-waha-charity' }).click()]);
});

test('a tab of the Quran memorization centres reloads the same page of its list when the user returns', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/memorization-centers-charitable-institutions', { language: 'en' });
  // Keeps only the part after the question mark, so that the comparison does not depend on the
  // address of the API.
  const getQueries = async () =>
    (await backOffice.getCalls(`${CENTERS}.getRequest`)).map(({ path }) => path.split('?')[1]);
  await expect(page.getByText('Pelvar Islamic Centre')).toBeVisible();
  // Only the visible tab has loaded its list; the other one waits until the user opens it.
  expect(await getQueries()).toEqual(['organizationType=266990001&pageIndex=1&pageSize=10']);

  await page.locator('ion-segment-button', { hasText: 'Holy Quran Memorization Centers' }).click();
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByText('2 / 3')).toBeVisible();
  await page.locator('ion-segment-button', { hasText: 'Islamic Centers' }).click();
  // The requests so far are the first tab, pages 1 and 2 of the second one, and the first tab
  // again. Waiting for the fourth keeps the order of the next one certain.
  await expect.poll(getQueries).toHaveLength(4);
  await page.locator('ion-segment-button', { hasText: 'Holy Quran Memorization Centers' }).click();
  // The first query was checked above. The last one must ask for page 2, because the tab remembers
  // its page and does not start again at page 1.
  await expect
    .poll(async () => (await getQueries()).slice(1))
    .toEqual([
      'organizationType=266990002&pageIndex=1&pageSize=10',
      'organizationType=266990002&pageIndex=2&pageSize=10',
      'organizationType=266990001&pageIndex=1&pageSize=10',
      'organizationType=266990002&pageIndex=2&pageSize=10',
    ]);
});

test('screen readers do not announce a list that loads on a hidden page until the user returns to the page', async ({
  backOffice,
  page,
}) => {
  const liveRegion = page.locator('body > [aria-live]');
  // Set before the app opens, so that the list is still loading when the user leaves the page.
  const releaseCenters = await backOffice.delayResponse(`${CENTERS}.getRequest`);
  await backOffice.openApp(page, '/memorization-centers-charitable-institutions', { language: 'en' });
  await navigate(page, '/prayer-time');
  await expect(page.locator('app-day dl')).toBeVisible();
  // Set only after the prayer times of the day are visible, so that it holds back the request for
  // the month and not the first one.
  const releasePrayerTimes = await backOffice.delayResponse('PrayerTimeClient.getPrayerFromLink');
  // Not awaited yet: the listener must exist before the click, and the wait below ensures that the
  // request is on its way before the page is left.
  const prayerTimesRequest = page.waitForRequest(/prayer/i);
  await page.locator('ion-segment-button', { hasText: 'Month' }).click();
  await prayerTimesRequest;
  await navigate(page, '/settings');
  await releaseCenters();
  await releasePrayerTimes();
  // An empty region would pass the check immediately, so the test gives a wrong announcement time
  // to appear.
  await page.waitForTimeout(500);
  await expect(liveRegion).toBeEmpty();

  // Without a path, navigate goes back one page: first to the prayer times, then to the centres.
  await navigate(page);
  await navigate(page);
  await expect(page.getByText('Pelvar Islamic Centre')).toBeVisible();
  await expect(liveRegion).toHaveText(/Results found: \d+$/);
});

test('a tab of the Quran memorization circles clears its search when the user opens it again', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/list-quraan-memorization-circles-males-females-at-tolvane-project', {
    language: 'en',
  });
  const client = 'TolvaneCentersForQuranMemorizationClient';
  const getListQueries = async () =>
    (await backOffice.getCalls(`${client}.getRequest`)).map(({ path }) => path.split('?')[1]);
  // Searches use another operation than the plain list, so they are counted separately.
  const getSearches = async () => (await backOffice.getCalls(`${client}.filterCenters`)).map(({ body }) => body);
  const tab = (name: string) => page.locator('ion-segment-button', { hasText: name }).click();
  await expect(page.getByText('1 / 2')).toBeVisible();

  await tab('Tolvane Centers For Females');
  // Each tab has its own app-circles element, and the one opened last comes last.
  const womenTab = page.locator('app-circles').last();
  await openFilter(womenTab);
  await womenTab.getByLabel('Search', { exact: true }).fill('marsa');
  await womenTab.getByLabel('Search', { exact: true }).press('Enter');
  await expect(womenTab.getByRole('listitem')).toHaveCount(2);
  await womenTab.getByText('Reset').click();
  await expect(womenTab.getByRole('listitem')).toHaveCount(10);
  // There is only one search, as the reset loads the plain list again.
  expect(await getSearches()).toEqual([{ wordsearch: 'marsa', gender: 2 }]);

  // Typed but not submitted, so the text exists only in the field when the user changes tabs.
  await womenTab.getByLabel('Search', { exact: true }).fill('waha');
  await tab('Tolvane Centers For Males');
  await expect.poll(getListQueries).toHaveLength(4);
  await tab('Tolvane Centers For Females');
  // Only the text that was never submitted could still be here; it must be gone.
  await expect(womenTab.getByLabel('Search', { exact: true })).toHaveValue('');
  await expect
    .poll(getListQueries)
    .toEqual([1, 2, 2, 1, 2].map((gender) => `gender=${gender}&pageIndex=1&pageSize=10`));
});

test('a visitor can correct a search without results without scrolling', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/memorization-centers-charitable-institutions', { language: 'en' });
  const list = page.locator('app-list').first();
  await openFilter(list);
  const search = list.getByLabel('Search', { exact: true });
  await search.fill('Kasra');
  await search.press('Enter');
  // A ratio of 1 requires the whole message to be visible, and the same goes for the search field,
  // without any scrolling in between.
  await expect(list.getByText('No results were found')).toBeInViewport({ ratio: 1 });
  await expect(search).toBeInViewport({ ratio: 1 });
});

for (const [list, operation, path] of [
  ['fatwas', 'FatwaArchiveClient.getAllFatwaArchive', '/fatwa-archive'],
  [
    'plots of land',
    'LocatingAPlotOfLandToBuildMasjidClient.getRequest2',
    '/services/forms/1/11/request-for-locating-a-plot-to-build-masjid',
  ],
]) {
  test(`the list of ${list} shows the requested page number, because the response can contain another one`, async ({
    backOffice,
    page,
  }) => {
    // The response claims page 2 although the app asks for its first page. With 50 records and 20
    // on a page there are 3 pages, so the list must show "1 / 3".
    const body = { items: [{ id: '1' }], totalCountRecords: 50, pageSize: 20, pageIndex: 2 };
    await backOffice.mockResponse(operation, { body }, { every: true });
    await backOffice.openApp(page, path, { as: 'individual', language: 'en' });
    await expect(page.getByText('1 / 3')).toBeVisible();
  });
}

for (const [list, language, theme] of [
  ['charity-associations', 'ar', 'defaultTheme'],
  ['friday-sermon', 'en', 'blackTheme'],
] as const) {
  test(`the page "${list}" and its details page have no accessibility violations (${language}, ${theme})`, async ({
    backOffice,
    page,
  }) => {
    // Two accessibility checks in one test need more time than usual.
    test.slow();
    // The theme is stored before the app starts, so that the page already opens with the colours
    // to be checked.
    await backOffice.openApp(page, `/${list}`, { language, storage: { theme, themeChanged: 'true' } });
    // The open filter becomes part of the first check, which would otherwise miss its fields.
    await openFilter(page);
    await expect(page.getByRole('listitem').first()).toBeVisible();
    expect(await getAccessibilityViolations(page)).toEqual([]);
    await page.locator('app-list li a').first().click();
    // Waits for the heading of the details, so that the second check does not examine the list
    // again.
    await expect(page.getByRole('heading', { level: 2 })).toHaveCount(1);
    expect(await getAccessibilityViolations(page)).toEqual([]);
  });
}
