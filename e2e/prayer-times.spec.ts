/*
 * Drives the prayer times page in a browser while the test decides what the backend answers, when
 * it answers and what time it is. Tests that depend on the current date set the time twice before
 * they open the app: with the backOffice command `clock` and with the clock of the page. Later
 * steps move time on, send the event of a returning user and compare the text on the page with the
 * recorded API calls. Mocked or delayed responses have to be registered before the action that
 * causes the request, because they apply to requests that follow.
 */
import type { Page } from '@playwright/test';
import { expect, getAccessibilityViolations, navigate, test } from './fixtures';
import { openFilter } from './form';

/**
 * Dispatches the event by hand, so document.visibilityState does not change. It reaches code that
 * listens for the event, without a second tab or window. The tests move the clock first, so that
 * the listener already sees the new time.
 */
const resumeApp = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));

test('the countdown moves on to the next prayer, and to the next day when the user returns to the app', async ({
  backOffice,
  page,
}) => {
  // Takes the day and the time of a moment in March 2025, so '07T15:50' becomes
  // 2025-03-07T15:50+04:00, which is 11:50 UTC. The explicit offset keeps the moment the same in
  // whatever time zone the test machine runs.
  const toDate = (time: string) => new Date(`2025-03-${time}+04:00`);
  const remainingTime = page.getByRole('timer');
  const nextPrayer = page.locator('app-day .next').first();
  await backOffice.runCommand('clock', { time: '2025-03-07T15:50' });
  // Must come before openApp: timers and dates that the app creates while it starts then already
  // use the controlled clock.
  await page.clock.install({ time: toDate('07T15:50') });
  await backOffice.openApp(page, '/prayer-time', { language: 'en' });
  await expect(remainingTime).toBeVisible();
  await openFilter(page);
  await page.getByRole('button', { name: 'City' }).click();
  await page.getByText('Western Oasis').click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await page.getByText('Search', { exact: true }).click();
  // The dot before PM accepts any single character, because formatted times can contain a narrow
  // no-break space instead of an ordinary one.
  await expect(nextPrayer).toContainText(/Al Asr Pray\s*4:03.PM/);
  // Stops the clock 15 seconds before the prayer at 4:03 PM. Running it for 5 seconds leads to
  // 16:02:50, so 10 seconds remain, or 11 if the display is one tick behind.
  await page.clock.pauseAt(toDate('07T16:02:45'));
  await page.clock.runFor(5_000);
  await expect(remainingTime).toHaveText(/^00:00:1[01]$/);
  // 16:02:50 plus 11 seconds is 16:03:01, just after the prayer time, so the next prayer has to
  // change without a reload.
  await page.clock.runFor(11_000);
  await expect(nextPrayer).toContainText('Al Maghrib Pray');

  await backOffice.runCommand('clock', { time: '2025-03-08T00:01' });
  await page.clock.resume();
  // The page stands at 16:03:01, and 7 hours 58 minutes later it is 00:01:01 on 8 March, which
  // agrees with the time given to the backend above. The clock has to be resumed after pauseAt, or
  // the countdown would stand still from here on.
  await page.clock.fastForward('07:58:00');
  await resumeApp(page);
  await expect(nextPrayer).toContainText(/Al Fajr Pray\s*5:29.AM/);
  // From 00:01:01 to 5:29 AM it is 5:27:59. The pattern leaves the last digit of the minutes and
  // the seconds open, because the clock is running again.
  await expect(remainingTime).toHaveText(/^05:2\d:\d\d$/);
  await expect(page.locator('app-filter > p')).toContainText('Western Oasis · 08/03/2025');

  // Selects the other calendar, leaves for the Home tab and goes back. The checks that follow show
  // that both the prayer time and the selected calendar survive this.
  await page.locator('ion-segment-button', { hasText: 'Use the Hijri Date' }).click();
  await page.getByRole('tab', { name: 'Home' }).click();
  await page.goBack();
  await expect(nextPrayer).toContainText(/5:29.AM/);
  await expect(page.locator('app-filter > p'), 'the date is in the selected calendar').toContainText('Ramadan 1446');
  // The date is the last part of the path, with its slashes encoded as %2F. Written like this, a
  // date such as 2025%2F03%2F07 has exactly 14 characters.
  const conversions = async () =>
    (await backOffice.getCalls('PrayerTimeClient.converterGregorianDatesToHijriFromLink')).map(({ path }) =>
      path.slice(-14),
    );
  // Compares the whole list, so the order and the number of conversions count: one for 7 March,
  // then two for 8 March. It polls because a request may arrive later than the text on the page.
  await expect.poll(conversions).toEqual(['2025%2F03%2F07', '2025%2F03%2F08', '2025%2F03%2F08']);
  // 8 March 2025 is the 8th day of Ramadan, the ninth Hijri month, and the stored value has
  // neither leading zeros nor the Gregorian date of the first day.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('hjriDate'))).toBe('1446/9/8');
});

test('the list of prayer times for a month starts with the current date, also on the next day', async ({
  backOffice,
  page,
}) => {
  await backOffice.runCommand('clock', { time: '2025-04-01T23:59' });
  // One minute before midnight. Running the page clock for 61 seconds below crosses into 2 April.
  await page.clock.install({ time: new Date('2025-04-01T23:59:00+04:00') });
  await backOffice.openApp(page, '/prayer-time', { language: 'en' });
  await page.locator('ion-segment-button', { hasText: 'Month' }).click();
  const first = page.getByRole('listitem').first().getByRole('heading');
  await expect(first).toHaveText('Today · Tuesday 1 April');
  await page.clock.runFor(61_000);
  await resumeApp(page);
  await expect(first).toHaveText('Today · Wednesday 2 April');
  // The previous day is behind this button, no longer at the start of the list. After the click it
  // comes first, and the full text match proves that it has lost the prefix "Today".
  await page.getByRole('button', { name: 'Tuesday 1 April', exact: true }).click();
  await expect(first).toHaveText('Tuesday 1 April');
});

// Each row holds the tab to test, a selector for its prayer times and the API operation that the
// search in this tab waits for.
for (const [tab, card, operation] of [
  ['Day', '.line', 'getPrayerFromLink'],
  ['Month', 'dl:visible', 'getPrayerFromLink'],
  ['Use the Hijri Date', 'dl:visible', 'getHijriMonth'],
]) {
  test(`after a search, the page scrolls to the prayer times of the selected city (tab "${tab}")`, async ({
    backOffice,
    page,
  }) => {
    await page.setViewportSize({ width: 360, height: 640 });
    await backOffice.openApp(page, '/prayer-time', { language: 'en' });
    // The two conditions give three paths: "Day" runs only the second click, "Month" only the
    // first, and "Use the Hijri Date" both, because it is selected within the month view.
    if (tab !== 'Day') await page.locator('ion-segment-button', { hasText: 'Month' }).click();
    // A text filter matches parts of words and ignores case, so "Day" can fit more than one
    // button. Without last(), several matches would make the click fail.
    if (tab !== 'Month') await page.locator('ion-segment-button', { hasText: tab }).last().click();
    const filterSummary = page.locator('app-filter > p');
    const first = page.locator(card).first();
    await expect(first).toBeVisible();
    await openFilter(page);
    // With the filter open, the prayer times must be outside this small viewport. Otherwise the
    // last check of the test would pass without any scrolling.
    await expect(first).not.toBeInViewport();
    await page.getByRole('button', { name: 'City' }).click();
    await page.getByText('Western Oasis').click();
    await page.getByRole('button', { name: 'Confirm' }).click();

    // Registered after the first load, so that it holds back the response to the search. The
    // skeleton is then certain to be visible until the release.
    const releaseResponse = await backOffice.delayResponse(`PrayerTimeClient.${operation}`);
    await page.getByText('Search', { exact: true }).click();
    await expect(page.locator('app-skeleton-loader')).toBeVisible();
    await releaseResponse();
    await expect(filterSummary).toContainText('Western Oasis');
    await expect(first).toBeInViewport({ ratio: 1 });
  });
}

test('a scroll that starts on a tab of the prayer times does not select this tab and keeps the filter open', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/prayer-time', { language: 'en' });
  const tab = (name: string) => page.locator('ion-segment-button', { hasText: name });
  await openFilter(page);
  const { x, y } = (await tab('Use the Hijri Date').boundingBox())!;
  await page.mouse.move(x + 10, y + 10);
  await page.mouse.down();
  // Moves straight up by 110 pixels in five steps, so that the page receives several move events,
  // as in a real drag, before the button is released above the tab.
  await page.mouse.move(x + 10, y - 100, { steps: 5 });
  await page.mouse.up();
  // This button belongs to the filter, so a successful click also proves that the filter is still
  // open.
  await page.getByRole('button', { name: 'City' }).click();
  await expect(page.locator('ion-modal').getByRole('heading', { name: 'City' })).toBeFocused();
  await expect(tab('Use the Gregorian Date')).toHaveClass(/segment-button-checked/);
});

test('the prayer times appear before the Hijri date has loaded', async ({ backOffice, page }) => {
  // Every conversion is held back and never released in this test, so whatever appears below does
  // so without the Hijri date.
  await backOffice.delayResponse('PrayerTimeClient.converterGregorianDatesToHijriFromLink', { every: true });
  const tab = (name: string) => page.locator('ion-segment-button', { hasText: name });
  const errorMessage = page.getByRole('alert');
  // Without `every`, the error is used up by the first load. Clicking the tab again therefore gets
  // a normal response and shows the city, and the same pattern repeats for the Hijri month below.
  await backOffice.mockResponse('PrayerTimeClient.getPrayerFromLink', 'serverError');
  await backOffice.openApp(page, '/prayer-time', { language: 'en', storage: { prayerTimesCity: '4' } });
  await expect(errorMessage).toBeVisible();
  await tab('Day').click();
  await expect(page.getByRole('heading', { name: 'Western Oasis' })).toBeVisible();

  await tab('Month').click();
  await backOffice.mockResponse('PrayerTimeClient.getHijriMonth', 'serverError');
  await tab('Use the Hijri Date').click();
  await expect(errorMessage).toBeVisible();
  await tab('Use the Hijri Date').click();
  await expect(page.getByRole('heading', { name: 'Western Oasis' })).toBeVisible();
  await expect(errorMessage).toHaveCount(0);
});

test('the Print button loads a missing timetable before it prints, or shows an error', async ({ backOffice, page }) => {
  await page.setViewportSize({ width: 360, height: 640 });
  // Runs in each frame before the scripts of the page. A call to print stores the text of the
  // document that called it on the top window, so the test can read it even if an iframe does the
  // printing.
  await page.addInitScript(() => {
    window.print = () => Object.assign(window.top!, { printed: document.body.textContent });
  });
  await backOffice.openApp(page, '/prayer-time', { language: 'en' });
  // The response to opening the tab is held back and not released, so the timetable is still
  // missing when the user clicks Print. The error registered below then meets the request from
  // that click, and the second click gets a normal response.
  await backOffice.delayResponse('PrayerTimeClient.ramadanTimesFromLink');
  await page.locator('ion-segment-button', { hasText: 'Ramadan Emsakiah' }).click();
  await openFilter(page);
  await backOffice.mockResponse('PrayerTimeClient.ramadanTimesFromLink', 'serverError');
  await page.getByText('Print').click();
  await expect(page.getByRole('alert')).toBeInViewport();
  await page.getByText('Print').click();
  await expect.poll(() => page.evaluate(() => (window as { printed?: string }).printed)).toContain('Imsak');
});

for (const response of ['serverError', 'noContent'] as const) {
  test(`no tab of the prayer times keeps loading when the API responds with ${response}`, async ({
    backOffice,
    page,
  }) => {
    // Collects exceptions that the app does not catch. The list is compared at the end, so one
    // failing tab does not hide the checks of the others.
    const errors: Error[] = [];
    page.on('pageerror', (error) => errors.push(error));
    for (const operation of [
      'getPrayerFromLink',
      'getHijriMonth',
      'ramadanTimesFromLink',
      'occasionsURLFromLink',
      'earlyHijriMonthsFromLink',
      'converterGregorianDatesToHijriFromLink',
      'converterHijriToGregorianDatesFromLink',
    ])
      await backOffice.mockResponse(`PrayerTimeClient.${operation}`, response, { every: true });
    await backOffice.openApp(page, '/prayer-time', { language: 'en' });
    for (const tab of ['Day', 'Month', 'Ramadan Emsakiah', 'Occasions', 'Date conversion', 'Hijri Dates']) {
      await page.locator('.tabs ion-segment-button', { hasText: tab }).click();
      // This tab calls the API only after a search, and it shows the error message for both kinds
      // of response.
      if (tab === 'Date conversion') {
        await page.getByText('Search', { exact: true }).click();
        await expect(page.getByRole('alert')).toContainText('Something went wrong');
      }
      await expect(page.locator('app-skeleton-loader:visible'), tab).toHaveCount(0);
      // One message is expected if the API has no content, except in the date conversion. For
      // example, "Occasions" gives 1 with noContent and 0 with serverError.
      await expect(page.getByText('No results were found')).toHaveCount(
        response === 'noContent' && tab !== 'Date conversion' ? 1 : 0,
      );
    }
    expect(errors).toEqual([]);
  });
}

test.describe('Prayer times on a Friday in Ramadan', () => {
  const time = '2025-03-07T14:00';
  const tab = (page: Page, name: string) => page.locator('ion-segment-button', { hasText: name }).click();

  test.beforeEach(async ({ backOffice, page }) => {
    await backOffice.runCommand('clock', { time });
    await page.clock.install({ time: new Date(`${time}+04:00`) });
  });

  test('on the next day, the Ramadan timetable starts with the new date, even if it fails to reload', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/prayer-time', { language: 'en' });
    await tab(page, 'Ramadan Emsakiah');
    const today = page.getByRole('listitem').first();
    await expect(today).toContainText(/Friday 7 March.*Imsak/s);
    await backOffice.mockResponse('PrayerTimeClient.ramadanTimesFromLink', 'serverError');
    await backOffice.runCommand('clock', { time: '2025-03-08T04:30' });
    // 14:00 plus 14 hours 30 minutes is 04:30 on 8 March, the same moment as in the backend
    // command above.
    await page.clock.fastForward('14:30:00');
    await resumeApp(page);
    // Waits for the second request, the one that fails. Without this step, the checks below could
    // pass before the app has tried to reload.
    await expect.poll(async () => (await backOffice.getCalls('PrayerTimeClient.ramadanTimesFromLink')).length).toBe(2);
    await expect(today).toContainText(/Saturday 8 March.*Imsak/s);
    await expect(page.getByRole('alert')).toHaveCount(0);
  });

  test('a user prints the Ramadan timetable of the city that they have selected', async ({ backOffice, page }) => {
    await page.addInitScript(() => {
      window.print = () => Object.assign(window.top!, { printed: document.body.textContent });
    });
    await backOffice.openApp(page, '/prayer-time', { language: 'en' });
    await tab(page, 'Ramadan Emsakiah');
    const day = page.locator('app-timetable dl');
    // The Imsak time tells the two timetables apart: 5:14 for the city at the start, 5:25 for
    // Western Oasis.
    await expect(day.first()).toContainText(/Greg\s*01 March 2025\s*Imsak\s*5:14.AM/);
    await openFilter(page);
    await page.getByRole('button', { name: 'City' }).click();
    await page.getByText('Western Oasis').click();
    await page.getByRole('button', { name: 'Confirm' }).click();
    // The app prints the selected city, even before the user clicks Search.
    const releaseResponse = await backOffice.delayResponse('PrayerTimeClient.ramadanTimesFromLink');
    await page.getByText('Print').click();
    await expect(page.locator('app-timetable app-skeleton-loader')).toBeVisible();
    await releaseResponse();
    const printed = () => page.evaluate(() => (window as { printed?: string }).printed);
    // textContent joins table cells without spaces. "Isha1Saturday01 March 20255:25" is the last
    // column heading followed by the first row: Ramadan day 1, Saturday, 01 March 2025 and Imsak
    // at 5:25.
    await expect
      .poll(printed)
      .toMatch(/^\s*United Arab Emirates · Western Oasis\s*RamadanDayGregImsak.*Isha1Saturday01 March 20255:25.AM/);
    await expect(day.first()).toContainText(/Imsak\s*5:25.AM/);
    // Clears the recorded text, so that the next poll cannot succeed with the result of the first
    // print.
    await page.evaluate(() => Object.assign(window, { printed: '' }));
    await page.getByText('Print').click();
    await expect.poll(printed).toContain('Western Oasis');
    const calls = await backOffice.getCalls('PrayerTimeClient.ramadanTimesFromLink');
    expect(calls, 'the app prints the visible timetable without loading it again').toHaveLength(2);
    await page.getByText('Reset').click();
    await expect(day.first()).toContainText(/Imsak\s*5:14.AM/);
    await expect(page.getByText('Print'), 'the timetable starts at the top of the screen').not.toBeInViewport();
    await tab(page, 'Month');
    // All 31 days of March are in the list, although it starts with 7 March: the six days before
    // it are behind the button that is clicked below.
    await expect(day).toHaveCount(31);
    const days = page.getByRole('listitem');
    await expect(days.first().getByRole('heading'), 'the month starts with the current date').toHaveText(
      'Today · Friday 7 March',
    );
    await page.getByRole('button', { name: 'Saturday 1 March – Thursday 6 March' }).click();
    await expect(days.first().getByRole('heading')).toHaveText('Saturday 1 March');
    await expect(page.locator('li[aria-current]')).toContainText('Today');
    await tab(page, 'Use the Hijri Date');
    // Ramadan 1446 has 29 days here and starts on 1 March, so its last day is 29 March.
    await expect(day).toHaveCount(29);
    await expect(day.last()).toContainText(/Gregorian\s*29\s*Month\s*March/);
    await openFilter(page);
    await page.getByRole('button', { name: 'Year' }).click();
    await expect(page.locator('app-wheel')).toBeVisible();
    await expect(page.getByRole('button', { name: 'Clear' })).toHaveCount(0);
    await page.keyboard.press('Escape');

    // A tab opens at the top of the page, even if the user has scrolled down in the previous tab.
    await page.setViewportSize({ width: 320, height: 480 });
    await day.last().scrollIntoViewIfNeeded();
    await tab(page, 'Occasions');
    await expect(page.getByRole('heading', { name: 'Official holidays' })).toBeInViewport({ ratio: 1 });
    const { height } = (await page.locator('.tabs').boundingBox())!;
    expect(height, 'the tab labels fit into one line').toBeLessThan(50);
  });

  test('a user converts dates between the Gregorian and the Hijri calendar', async ({ backOffice, page }) => {
    await backOffice.openApp(page, '/prayer-time', { language: 'en' });
    await tab(page, 'Date conversion');
    const result = page.getByRole('status');
    // No date is entered, so the search converts the current date, 7 March 2025.
    await page.getByText('Search', { exact: true }).click();
    await expect(result).toContainText(
      /Friday\s*Date in Gregorian\s*7\/March\/2025\s*Date in Hijri\s*7\/Ramadan\/1446/,
    );
    await tab(page, 'Gregorian To Hijri');
    // The old result must be gone before the next search, because its Hijri date is the same as
    // the expected one.
    await expect(result).toHaveCount(0);
    await page.getByText('Search', { exact: true }).click();
    await expect(result).toContainText('7/Ramadan/1446');

    const first = page.locator('app-occasions .velmo-card-title').first();
    await tab(page, 'Occasions');
    await expect(first).toHaveText('Hijri New Year');
    await tab(page, 'Occasions By Hijri Date');
    // Both lists start with the same occasion, so the title cannot show that the second list has
    // loaded. The second call can.
    await expect.poll(async () => (await backOffice.getCalls('PrayerTimeClient.occasionsURLFromLink')).length).toBe(2);
    await expect(first).toHaveText('Hijri New Year');
    await expect(page.locator('app-occasions app-facts').first()).toContainText(
      /1\/1\/1446\s*Gregorian Date\s*7\/7\/2024/,
    );

    await tab(page, 'Hijri Dates For Year Title');
    await expect(page.getByRole('heading', { name: '(1446 H)' })).toBeVisible();
    // The index starts at zero, so 8 is the ninth month of the Hijri year.
    await expect(page.locator('app-facts').nth(8)).toContainText(/Ramadan\s*Number Of Days\s*29/);

    // When the user returns to the page, it shows the top of the first tab.
    await page.setViewportSize({ width: 320, height: 568 });
    await page.locator('app-facts').last().scrollIntoViewIfNeeded();
    await navigate(page, '/contact-us');
    await navigate(page);
    await expect(page.getByText('Remaining time')).toBeAttached();
    await expect(page.getByText('Use the Gregorian Date')).toBeInViewport({ ratio: 1 });
  });

  // Pairs each language with a different theme, which covers both languages and both themes in two
  // runs instead of four.
  for (const [language, theme] of [
    ['ar', 'defaultTheme'],
    ['en', 'blackTheme'],
  ] as const) {
    test(`no tab of the prayer times has accessibility violations (${language}, ${theme})`, async ({
      backOffice,
      page,
    }) => {
      test.slow();
      await backOffice.openApp(page, '/prayer-time', { language, storage: { theme, themeChanged: 'false' } });
      const tabs = page.locator('.tabs ion-segment-button');
      // all() does not wait and returns the tabs present at that moment. Checking the count first
      // prevents a loop over too few tabs, or none.
      await expect(tabs).toHaveCount(7);
      for (const tab of await tabs.all()) {
        await tab.click();
        // The scan has to wait for the content. Otherwise it would examine the placeholders.
        await expect(page.locator('app-prayer-time app-skeleton-loader')).toHaveCount(0);
        expect(await getAccessibilityViolations(page), (await tab.textContent())!).toEqual([]);
      }
    });
  }
});
