/*
 * Takes a browser through the Ramadan companion: entering and leaving it, its events, media and
 * reciters, its behaviour on errors and empty lists, and its accessibility. The tests can steer
 * the back office by runCommand or by a mocked response for a named operation, then act through
 * roles and visible texts, and in places compare the recorded request bodies. The app uses hash
 * routes, so setting location.hash changes the page without loading the app again, while a reload
 * starts it afresh. Several tests are generated by loops over tables of cases.
 */
import { devices, type Page } from '@playwright/test';
import { expect, getAccessibilityViolations, navigate, test, waitForAnimations } from './fixtures';
import { dialog } from './form';

test.use({ userAgent: devices['Pixel 7'].userAgent });

test('a user opens the Ramadan companion from the home page, and rates it when they leave it', async ({
  backOffice,
  page,
}) => {
  const companion = page.getByRole('button', { name: 'Ramadan Karsa' });
  await backOffice.openApp(page, '/home', { language: 'en' });
  // Waiting for another button first proves that the home page is drawn. Without it, the count of
  // zero would also hold on an empty page.
  await expect(page.getByRole('button', { name: 'Zerim' })).toBeVisible();
  await expect(companion).toHaveCount(0);

  await backOffice.runCommand('ramadan', { publish: true });
  await page.reload();
  await companion.click();
  await expect(page).toHaveURL(/#\/ramadan\/landing-page$/);
  await page.getByRole('button', { name: 'Press to Change Language' }).click();
  await expect(page.getByRole('link', { name: 'الفعاليات' })).toBeVisible();
  await expect(page.locator('body')).toHaveClass(/ramdanApp/);

  // The app starts in the companion if the user was there last and it is still published.
  await page.goto('/');
  await expect(page).toHaveURL(/#\/ramadan\/landing-page$/);
  const leave = page.getByRole('button', { name: 'الخروج إلى التطبيق الرئيسي' });
  await leave.click();
  // The rating dialog gets the focus.
  await expect(page.locator('ion-modal').getByRole('heading')).toBeFocused();
  await expect(page.getByRole('button', { name: 'تم' })).toBeDisabled();
  // The focus starts on 1 and moves backwards: the first ArrowUp wraps round to 5, the second
  // reaches 4. Space then selects the star, so the request below carries the rating 4.
  await page.getByRole('radio', { name: '1' }).press('ArrowUp');
  await page.keyboard.press('ArrowUp');
  await expect(page.getByRole('radio', { name: '4' })).toBeFocused();
  await page.keyboard.press('Space');
  await page.getByRole('button', { name: 'تم' }).click();
  await expect(page).toHaveURL(/#\/home$/);
  await expect(page.locator('body')).not.toHaveClass(/ramdanApp/);
  const ratings = await backOffice.getCalls('RamadanRatingClient.createOrModifyOrRenewRequest');
  expect(ratings.map(({ body }) => body)).toEqual([{ entityName: '', entityId: '', rating: 4 }]);

  // The language has been changed, so the button has its Arabic name now. The user has already
  // rated the companion, so leaving it again leads straight home without the dialog.
  await page.getByRole('button', { name: 'رمضان كارسا' }).click();
  await leave.click();
  await expect(page).toHaveURL(/#\/home$/);

  await page.getByRole('button', { name: 'رمضان كارسا' }).click();
  await expect(leave).toBeVisible();
  await backOffice.runCommand('ramadan', { publish: false });
  await page.goto('/');
  await expect(page).toHaveURL(/#\/home$/);
});

// Each row gives the event for the test title and the action that closes both modals. void keeps
// evaluate from returning the assigned string.
for (const [event, closeModals] of [
  ['the user confirms the error', (page) => dialog(page).getByRole('button', { name: 'Confirm' }).click()],
  ['another page opens', (page) => page.evaluate(() => void (location.hash = '/home'))],
] satisfies [string, (page: Page) => Promise<void>][]) {
  test(`screen readers can read the page when an error and the rating dialog close because ${event}`, async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/ramadan', { as: 'individual', language: 'en' });
    await page.getByRole('button', { name: 'Exit' }).click();
    const modals = page.locator('ion-modal');
    await expect(modals.getByRole('heading', { name: 'Do you like' })).toBeFocused();
    const charityLicence = '/services/forms/6/18/charities/license-registration/new-event';
    // The address changes while the rating dialog is still open, so the error opens on top of it
    // and two modals are present.
    await page.evaluate((url) => void (location.hash = url), charityLicence);
    await expect(dialog(page)).toContainText("You don't have permission");
    await expect(modals.last()).toBeFocused();
    await closeModals(page);
    await expect(modals).toHaveCount(0);
    // getByRole skips elements that are hidden from assistive technology. The heading is found
    // only if no aria-hidden is left on the page behind the closed modals.
    await expect(page.getByRole('heading', { name: 'Home' })).toBeVisible();
  });
}

test('the contact and social media buttons of the Ramadan companion open websites in a new browser tab', async ({
  backOffice,
  page,
  context,
}) => {
  await backOffice.openApp(page, '/ramadan', { language: 'en' });
  for (const [name, address] of [
    ['Contact Us', '/website/en/contact-us'],
    ['Twitter Link', '/social-media/twitter'],
    ['Instagram Link', '/social-media/instagram'],
  ]) {
    // Waiting starts before the click, in the same Promise.all, since the tab could open before a
    // later listener is in place.
    const [newTab] = await Promise.all([context.waitForEvent('page'), page.getByRole('button', { name }).click()]);
    await expect(newTab).toHaveURL(new RegExp(`${address}$`));
    await newTab.close();
    // The app ignores a double tap, which would open two tabs. No user returns from a website so fast.
    await page.waitForTimeout(1000);
    await expect(page.locator('ion-toast')).toHaveCount(0);
  }
});

test('a visitor finds Ramadan events by category and by date', async ({ backOffice, page }) => {
  await backOffice.runCommand('clock', { time: '2025-03-07T14:00' });
  // The clocks of the back office and the browser are both set before the app opens, so that the
  // app starts with 7 March 2025 as today. The offset +04:00 fixes the browser's instant at 10:00
  // UTC, whatever the time zone of the test machine is.
  await page.clock.install({ time: new Date('2025-03-07T14:00+04:00') });
  await backOffice.openApp(page, '/ramadan/events-catagories', { language: 'en' });
  await page.getByText('Religious events').click();
  await page.getByRole('link', { name: 'Ramadan lectures' }).click();

  const cards = page.locator('app-listing-card');
  await expect(page.getByRole('button', { name: 'Ramadan lectures' })).toBeVisible();
  await expect(page.getByText('1 / 3')).toBeVisible();
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByText('2 / 3')).toBeVisible();
  await expect(cards.first().getByRole('heading'), 'the new page starts at the top').toBeInViewport();
  await backOffice.mockResponse('RamadanEventsClient.getEventBySubDetailsCategoryAndDetailsCategory', 'serverError');
  const subcategoryButton = page.getByRole('button', { name: 'In majlis' });
  await subcategoryButton.click();
  await expect(page.getByRole('alert'), 'the error replaces the events of all categories').toBeVisible();
  // The failure is meant for one request. The second click on the same button must load the events
  // again, not switch the filter off.
  await subcategoryButton.click();
  await expect(cards).toHaveCount(8);
  const eventCalls = await backOffice.getCalls('RamadanEventsClient.getEventBySubDetailsCategoryAndDetailsCategory');
  // toMatchObject on an array also checks its length, so exactly four requests were made. Choosing
  // a subcategory starts again at page 1 although page 2 was open, and the last two entries are
  // the failed request and its repetition.
  expect(eventCalls.map(({ body }) => body)).toMatchObject([
    { subCategoryDetailsId: null, pageIndex: 1, pageSize: 10 },
    { subCategoryDetailsId: null, pageIndex: 2 },
    { subCategoryDetailsId: expect.any(String), pageIndex: 1 },
    { subCategoryDetailsId: expect.any(String), pageIndex: 1 },
  ]);

  const title = (await cards.first().getByRole('heading').textContent())!;
  const fourthStar = cards.first().getByRole('radiogroup', { name: title }).getByRole('radio', { name: '4' });
  await fourthStar.click();
  // A second click on the same star must not clear it. Both clicks send a request with the rating
  // 4, and poll below waits until the two have been recorded.
  await fourthStar.click();
  await expect(fourthStar).toBeChecked();
  const ratings = async () =>
    (await backOffice.getCalls('RamadanRatingClient.createOrModifyOrRenewRequest')).map(({ body }) => body);
  await expect
    .poll(ratings)
    .toEqual([1, 2].map(() => ({ entityName: 'qz_event', entityId: expect.any(String), rating: 4 })));

  const place = { eventLink: `${backOffice.url}/portal/`, latitude: 25, longitude: 55 };
  await backOffice.mockResponse('RamadanEventsClient.getEventById', {
    body: { hijriDate: '7 Ramadan 1446', ...place },
  });
  await cards.first().getByRole('link').click();
  const details = page.locator('app-event-details');
  await expect(details.getByRole('heading', { name: 'Date' })).toBeVisible();
  const [newTab] = await Promise.all([page.waitForEvent('popup'), details.locator('app-map button').click()]);
  await newTab.close();
  // The list asks for its subcategories again on return. Even if that fails, the buttons must
  // survive and 'In majlis' must still be pressed.
  await backOffice.mockResponse('RamadanEventsClient.getSubEventCategoryDetailsByCategoryDetailsId', 'serverError');
  await details.getByRole('button', { name: 'Event Details' }).click();
  await expect(page.getByRole('button', { name: 'In majlis', pressed: true })).toBeVisible();
  await page.getByRole('button', { name: 'All', exact: true }).click();
  await expect(cards).toHaveCount(10);
  await expect(subcategoryButton, 'the buttons stay if the subcategories fail to load again').toBeVisible();

  await navigate(page);
  await expect(page.getByRole('link', { name: 'Ramadan lectures' }), 'the category is still open').toBeVisible();
  await page.getByText('Charity').click();
  await page.getByRole('link', { name: 'Meals' }).click();
  await expect(cards.first(), 'an event without a date has a time').toContainText('Every day before the Maghrib');
  await cards.first().getByRole('link').click();
  await expect(details.getByText('Every day before the Maghrib')).toBeVisible();

  await page.evaluate(() => (location.hash = '/ramadan/events-calendar'));
  const calendar = page.locator('app-events-calendar');
  const eventLinks = calendar.locator('a[href*="event-details"]');
  const today = calendar.getByRole('button', { name: 'Friday 7/3/2025', pressed: true });
  await expect(today).toBeVisible();
  // Compares the left edges of the cell for today and the header of its weekday: 7 March 2025 is a
  // Friday, so both must start at the same x. exact keeps 'F' from matching longer texts that
  // contain the letter.
  const columns = [today, calendar.getByText('F', { exact: true })].map(async (cell) => (await cell.boundingBox())!.x);
  const [column, weekday] = await Promise.all(columns);
  expect(column, 'each date is below its weekday').toBe(weekday);
  await expect(eventLinks).toHaveCount(4);
  // exact is needed because the button for the next month is called 'Next: April 2025' and would
  // match 'Next' as well.
  await calendar.getByRole('button', { name: 'Next', exact: true }).click();
  await expect(calendar.getByText('2 / 4')).toBeVisible();
  await backOffice.mockResponse('RamadanEventsClient.getEventByCategoryAndDate', 'serverError');
  await calendar.getByRole('button', { name: 'Saturday 8/3/2025' }).click();
  await expect(calendar.getByRole('heading', { name: '8/3/2025' })).toBeVisible();
  // Loading must be over before the checks that follow, since the old events could also be absent
  // just while the new date loads.
  await expect(calendar.locator('app-skeleton-loader')).toHaveCount(0);
  await expect(calendar.getByRole('alert')).toHaveText(/Something went wrong/);
  await expect(
    calendar.getByText(/ \/ 4|No results/),
    'the error replaces the events and page numbers of the previous date',
  ).toHaveCount(0);
  await calendar.getByRole('button', { name: 'Next: April 2025' }).click();
  await expect(calendar.getByRole('heading', { name: 'April 2025' })).toBeVisible();
  await expect(calendar.getByText('No results were found')).toBeVisible();
  const days = (await backOffice.getCalls('RamadanEventsClient.getEventByCategoryAndDate')).map(({ body }) => body);
  // A change of date starts at page 1 again: page 2 was opened for 7 March, and 8 March begins at
  // 1. Moving to the next month keeps the day of the month, so 8 March becomes 8 April.
  expect(days).toEqual(
    [
      ['2025-03-07', 1],
      ['2025-03-07', 2],
      ['2025-03-08', 1],
      ['2025-04-08', 1],
    ].map(([day, pageIndex]) => ({ eventDate: `${day}T08:00:00.000Z`, pageIndex, pageSize: 4 })),
  );
});

test('the page of a Ramadan event shows the whole poster, and the title stays visible on a computer', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/ramadan/events-catagories', { language: 'en' });
  await page.getByText('Religious events').click();
  await page.getByRole('link', { name: 'Ramadan lectures' }).click();
  await page.locator('app-listing-card').first().getByRole('heading').click();
  const details = page.locator('app-event-details');
  // Gives width divided by height as drawn, for example 300 / 400 = 0.75. The box can change while
  // the image loads, so poll measures again until the ratio is within 0.005 of 3 / 4.
  const getPosterShape = async () => {
    const { width, height } = (await details.locator('app-cover img').boundingBox())!;
    return width / height;
  };
  await expect.poll(getPosterShape).toBeCloseTo(3 / 4);
  await page.setViewportSize({ width: 1280, height: 800 });
  await expect(details.getByRole('heading', { level: 2 })).toBeInViewport({ ratio: 1 });
});

for (const status of [500, 204]) {
  test(`the events of a category appear without subcategories after the API has responded with ${status}`, async ({
    backOffice,
    page,
  }) => {
    // The response is held back until the returned function is called, which lets the test look at
    // the page while the events are there and the subcategories are not.
    const releaseResponse = await backOffice.delayResponse(
      'RamadanEventsClient.getSubEventCategoryDetailsByCategoryDetailsId',
      { status },
    );
    await backOffice.openApp(page, '/ramadan/events-catagories', { language: 'en' });
    await page.getByText('Religious events').click();
    const eventsLoaded = page.waitForResponse(/geteventbysubdetailscategory/i);
    await page.getByRole('link', { name: 'Ramadan lectures' }).click();
    // The events have arrived at this point, so the missing cards show that the page waits for the
    // subcategories. Without this step, the cards could be missing simply because they were still
    // loading.
    await eventsLoaded;
    const cards = page.locator('app-listing-card');
    await expect(cards, 'the buttons would move the events down').toHaveCount(0);
    await releaseResponse();
    await expect(cards).toHaveCount(10);
    await expect(page.getByRole('button', { name: 'All', pressed: true })).toBeVisible();
  });
}

test('a visitor finds videos and Quran reciters in the Ramadan companion', async ({ backOffice, page }) => {
  await backOffice.mockResponse('MediaClient.getMediaByType', 'serverError');
  await backOffice.openApp(page, '/ramadan/media', { language: 'en' });
  await expect(page.getByRole('link', { name: 'View All' })).toHaveCount(2);
  await expect(
    page.locator('app-media-slider').last().locator('app-cover ion-icon'),
    'a video without a cover has a play icon, too',
  ).toHaveCount(7);
  await page.getByRole('link', { name: 'Videos' }).click();
  const list = page.locator('app-media-listing');
  await list.getByRole('button', { name: 'Next' }).click();
  const videoLink = list.getByRole('link').filter({ hasText: 'Completing' });
  await expect(videoLink, 'the videos of the previous page are gone').toHaveCount(1);
  await videoLink.click();
  const details = page.locator('app-media-details');
  await expect(details.getByText('Read more')).toBeVisible();
  await details.getByRole('button', { name: 'Details' }).click();
  // Going back from the details returns to the page of the list that was open, not to the first.
  await expect(list.getByText('2 / 2')).toBeVisible();

  await page.evaluate(() => (location.hash = '/ramadan/reciter-category'));
  await page.getByRole('link', { name: 'Mosques for Tarawih' }).click();
  const mosques = page.locator('app-karsa-reciter');
  await expect(mosques.getByRole('heading', { name: 'Mosques for Tarawih' })).toBeVisible();
  await expect(mosques.locator('app-page-layout')).toHaveCSS('background-image', /rgb\(255, 228, 196\)/);
  await expect(mosques.getByRole('link')).toHaveCount(9);
  await mosques.getByRole('link').first().click();
  const reciters = page.locator('app-reciter-list article');
  await expect(reciters).toHaveCount(10);
  const fifthStar = reciters.first().getByRole('radio').last();
  await fifthStar.click();
  // The online event makes the app load the list again. The wait for the response is set up before
  // the event is sent, because a fast response could otherwise be missed.
  const listReloaded = page.waitForResponse(/KarsaReaders/i);
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await listReloaded;
  await waitForAnimations(page);
  await expect(fifthStar, 'the rating stays visible when the list loads again').toBeChecked();
});

test('a category page of the Ramadan companion takes its heading from the back office, not from the URL', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/ramadan', { language: 'en' });
  for (const [list, category] of [
    ['events-catagories', 'Ramadan lectures'],
    ['reciter-category', 'Mosques for Tarawih'],
  ]) {
    await navigate(page, `/ramadan/${list}`);
    const address = await page.locator('a').filter({ hasText: category }).getAttribute('href');
    // The plus sign decodes to a space, so a page that took its heading from the parameter would
    // show 'Pay here'. slice(1) removes the '#' of the link.
    await navigate(page, `${address!.slice(1)}?category=Pay+here`);
    // Runs the checks twice: the first pass ends with a reload, so the second sees the page opened
    // directly from its address, without data from the list before it. The function of the second
    // pass does nothing.
    for (const reopenPage of [() => page.reload(), () => undefined]) {
      await expect(page.getByRole('heading', { name: category })).toBeVisible();
      await expect(page.getByText('Pay here')).toHaveCount(0);
      await reopenPage();
    }
  }
});

test('the category pages of the Ramadan companion show a message if there are no categories', async ({
  backOffice,
  page,
}) => {
  await backOffice.mockResponse('RamadanEventsClient.getEventCategory', { body: [] });
  await backOffice.mockResponse('RamadanKarsaReadersClient.getMosquesCategory', { body: [] });
  await backOffice.openApp(page, '/ramadan', { language: 'en' });
  for (const list of ['events-catagories', 'reciter-category']) {
    await navigate(page, `/ramadan/${list}`);
    await expect(page.getByText('No results were found')).toBeVisible();
  }
});

test('the page about the Ramadan companion shows its other content when the list of sponsors fails to load', async ({
  backOffice,
  page,
}) => {
  await backOffice.mockResponse('DynamicClient.getRamadanSponsorsByCategory', 'serverError');
  await backOffice.openApp(page, '/ramadan/about-ramdan-app', { language: 'en' });
  // Exactly one alert: the failure stays within the sponsors, and the text, the five stars and the
  // list items still appear.
  await expect(page.getByRole('alert')).toHaveCount(1);
  await expect(page.getByText('A Ramadan programme')).toBeVisible();
  await expect(page.getByRole('radio')).toHaveCount(5);
  await expect(page.getByRole('listitem')).not.toHaveCount(0);
});

/**
 * Each of these operations gets the mocked response. A page that calls a further operation needs
 * it added here, or it could get its normal response and miss the expected text.
 */
const operations = [
  'DynamicClient.getRamadanPages',
  'DynamicClient.getRamadanSponsorsByCategory',
  'LookupsClient.getAllTranslatedOptionSetByEntityName',
  'MediaClient.getMediaByType',
  'MediaClient.getMediaById',
  'RamadanEventsClient.getEventByCategoryAndDate',
  'RamadanEventsClient.getEventById',
  'RamadanEventsClient.getEventBySubDetailsCategoryAndDetailsCategory',
  'RamadanEventsClient.getEventCategory',
  'RamadanEventsClient.getSubEventCategoryDetailsByCategoryDetailsId',
  'RamadanKarsaReadersClient.getKarsaReadersByMosqueOrReaders',
  'RamadanKarsaReadersClient.getMosques',
  'RamadanKarsaReadersClient.getMosquesCategory',
];
/**
 * Path of a page and the text it shows when the API has no content; for a server error the test
 * expects one common text instead. The id 1 needs no stored record, because the responses are
 * mocked.
 */
const pages = [
  ['about-ramdan-app', 'Sponsors and Strategic Partners'],
  ['prayer-time', 'Download App'],
  ['events-catagories', 'No results were found'],
  ['catagory-listing/1', 'No results were found'],
  ['event-details/1', 'No results were found'],
  ['events-calendar', 'Calendar'],
  ['media', 'No results were found'],
  ['media-listing/266990003', 'Videos'],
  ['media-details/1', 'No results were found'],
  ['reciter-category', 'No results were found'],
  ['karsa-reciter/1', 'No results were found'],
  ['reciter-list/1', 'Reciter List'],
];
for (const response of ['serverError', 'noContent'] as const) {
  test(`no page of the Ramadan companion keeps loading when the API responds with ${response}`, async ({
    backOffice,
    page,
  }) => {
    const errors: Error[] = [];
    // Collects uncaught exceptions from the page. The listener is added before the app opens, so
    // errors at the start count, too.
    page.on('pageerror', (error) => errors.push(error));
    for (const operation of operations) await backOffice.mockResponse(operation, response, { every: true });
    await backOffice.openApp(page, '/ramadan', { language: 'en' });
    for (const [path, text] of pages) {
      await navigate(page, `/ramadan/${path}`);
      const expected = response === 'serverError' ? 'Something went wrong' : text;
      // Ionic keeps earlier pages in the DOM while they are hidden. Filtering by visibility makes
      // sure that the text belongs to the current page and not to one opened before.
      await expect(page.getByText(expected).locator('visible=true').last()).toBeVisible();
      await expect(page.locator('app-skeleton-loader:visible'), path).toHaveCount(0);
    }
    expect(errors).toEqual([]);
  });
}

/**
 * Pages of the Ramadan companion. The second path, if any, belongs to a page that the test opens through a link on the
 * first page.
 */
const sections = {
  'the first pages': [['landing-page'], ['about-ramdan-app'], ['prayer-time'], ['reciter-category']],
  'the events': [
    ['events-catagories', 'catagory-listing'],
    ['events-calendar', 'event-details'],
  ],
  'media and reciters': [
    ['media', 'media-listing'],
    ['media-listing/266990001', 'media-details'],
    ['karsa-reciter/266990000', 'reciter-list'],
  ],
};
// Pairs each language with one theme instead of crossing them. With three sections this gives 2 ×
// 3 = 6 tests.
for (const [language, theme] of [
  ['ar', 'defaultTheme'],
  ['en', 'blackTheme'],
] as const) {
  for (const [section, paths] of Object.entries(sections)) {
    test(`${section} of the Ramadan companion have no accessibility violations (${language}, ${theme})`, async ({
      backOffice,
      page,
    }) => {
      test.slow();
      const check = async (address: string) => {
        await navigate(page, address);
        // Placeholders must be gone before the scan, which would otherwise test the loading state
        // instead of the content.
        await expect(page.locator('app-skeleton-loader:visible')).toHaveCount(0);
        expect(await getAccessibilityViolations(page), address).toEqual([]);
      };
      await backOffice.openApp(page, '/home', { language, storage: { theme, themeChanged: 'false' } });
      for (const [path, next] of paths) {
        await check(`/ramadan/${path}`);
        // The link is read from the page that has just been checked, so the id of the second page
        // comes from its data and not from the table. For a path without a second entry, next is
        // undefined and this step is skipped.
        if (next) await check((await page.locator(`a[href*="${next}"]`).first().getAttribute('href'))!.slice(1));
      }
    });
  }
}
