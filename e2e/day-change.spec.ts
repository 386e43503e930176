/*
 * Checks what the app refreshes and what it keeps when it resumes at a later time or on another
 * day. Two clocks have to agree, that of the back office and that of the browser. `openAppAt` sets
 * both before the app starts, and `resumeAt` then moves both and signals the return to the
 * foreground. Times are written as local time in the Emirates without an offset. Several tests
 * compare the number of back office calls before and after a resume to detect missing or repeated
 * reloads.
 */
import type { Page } from '@playwright/test';
import { expect, leaveAndReturn, navigate, test, type BackOffice } from './fixtures';
import { Form, openFilter } from './form';

/** Sets the clocks of the back office and the phone to `time`, and resumes the app from the background. */
const resumeAt = async (backOffice: BackOffice, page: Page, time: string) => {
  await backOffice.runCommand('clock', { time });
  // The offset fixes the instant whatever the time zone of the test machine: 13:00 here is 09:00
  // UTC.
  await page.clock.setSystemTime(new Date(`${time}+04:00`));
  // Comes last, because the app may read the clock and call the back office as soon as it handles
  // this event.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
};

const openAppAt = async (backOffice: BackOffice, page: Page, time: string, path: string, as?: 'individual') => {
  await backOffice.runCommand('clock', { time });
  // The fake clock must be installed before the app loads, so that the app never sees the real
  // date. `resumeAt` relies on it later.
  await page.clock.install({ time: new Date(`${time}+04:00`) });
  await backOffice.openApp(page, path, { language: 'en', as });
};

const countCalls = async (backOffice: BackOffice, operation: string) => (await backOffice.getCalls(operation)).length;

test('the app shows the prayer times of the current date when it resumes on another day', async ({
  backOffice,
  page,
}) => {
  await page.addInitScript(() => {
    // Replaces the print dialog, which a test cannot read, and keeps the printed text. It is
    // stored on the top window because the app may print from a frame, where `window` is a
    // different object.
    window.print = () => Object.assign(window.top!, { printed: document.body.textContent });
  });
  await openAppAt(backOffice, page, '2026-12-02T13:00', '/prayer-time');
  const filterSummary = page.locator('app-prayer-time:not([inert]) app-filter > p');
  const tab = (name: string) =>
    page.locator('app-prayer-time:not([inert]) ion-segment-button', { hasText: name }).first().click();
  await expect(filterSummary).toContainText('02/12/2026');
  await openFilter(page);
  await page.getByRole('button', { name: 'Date' }).click();
  // Picks day 5 on the first wheel, which turns 02/12/2026 into 05/12/2026.
  await page.locator('app-wheel').first().getByText('5', { exact: true }).click();
  await page.getByRole('button', { name: 'Select' }).click();
  await page.getByText('Search', { exact: true }).click();
  await expect(filterSummary).toContainText('05/12/2026');
  await leaveAndReturn(page);
  await expect(filterSummary, 'the selected date stays the same until the day changes').toContainText('05/12/2026');
  await resumeAt(backOffice, page, '2026-12-28T13:00');
  await expect(filterSummary).toContainText('28/12/2026');

  await tab('Month');
  await expect(filterSummary).toContainText('12/2026');
  await navigate(page, '/home');
  // The day changes while the home page is in front, so the prayer times must catch up when they
  // are opened again, here across the turn of the year.
  await resumeAt(backOffice, page, '2027-01-03T09:00');
  await navigate(page, '/prayer-time');
  await tab('Month');
  await expect(filterSummary).toContainText('01/2027');
  await openFilter(page.locator('app-prayer-time:not([inert])'));
  await page.getByText('Print').locator('visible=true').click();
  // Polls because `printed` stays undefined until the app has called `print`.
  await expect.poll(() => page.evaluate(() => (window as { printed?: string }).printed)).toContain('01/2027');
});

test('a list keeps its page and search text when the app resumes on another day', async ({ backOffice, page }) => {
  const list = 'FridayKhotbaClient.getRequest';
  await openAppAt(backOffice, page, '2026-12-25T13:00', '/friday-sermon');
  await page.getByRole('button', { name: 'Next', exact: true }).click();
  await expect(page.getByText('2 / 2')).toBeVisible();
  const search = page.getByRole('textbox', { name: 'Search' });
  await openFilter(page);
  // The trailing space is deliberate: a reload that trimmed or reset the field would change the
  // value checked below.
  await search.fill('mercy ');
  const before = await countCalls(backOffice, list);
  await resumeAt(backOffice, page, '2026-12-25T23:00');
  await resumeAt(backOffice, page, '2027-01-01T12:30');
  // The first resume is still on the same date and the second a week later. Together they must add
  // exactly two calls.
  await expect.poll(() => countCalls(backOffice, list)).toBe(before + 2);
  // Waits until no placeholder is left, so that the following checks see the reloaded list.
  await expect(page.locator('app-skeleton-loader:visible')).toHaveCount(0);
  await expect(page.getByText('2 / 2')).toBeVisible();
  await expect(search, 'the search field keeps the focus').toBeFocused();
  await expect(search).toHaveValue('mercy ');

  await page.getByRole('button', { name: 'menu' }).click();
  await page.getByRole('button', { name: 'Informative' }).click();
  await page.getByRole('button', { name: 'Friday Sermon' }).click();
  // Opening the list from the menu adds one more call, three in total since `before`.
  await expect.poll(() => countCalls(backOffice, list)).toBe(before + 3);
});

test('the home page offers the Ramadan companion from the first evening of Ramadan on', async ({
  backOffice,
  page,
}) => {
  await openAppAt(backOffice, page, '2026-02-17T16:00', '/home');
  const companion = page.getByRole('button', { name: 'Ramadan Karsa' });
  await expect(page.getByRole('button', { name: 'Zerim' })).toBeVisible();
  // Published while the app is already open, so the button can appear only if the app asks again
  // on resuming, although the date is still the same.
  await backOffice.runCommand('ramadan', { publish: true });
  await resumeAt(backOffice, page, '2026-02-17T20:00');
  await expect(companion).toBeVisible();

  await navigate(page, '/ramadan/events-calendar');
  const selectedDate = page.locator('app-month-view [aria-pressed=true]');
  await expect(selectedDate).toHaveText('17');
  await resumeAt(backOffice, page, '2026-02-18T08:00');
  await expect(selectedDate).toHaveText('18');
  await expect(selectedDate).toHaveClass(/today/);
  await page.getByRole('button', { name: '21/2/2026' }).click();
  await resumeAt(backOffice, page, '2026-02-19T08:00');
  await expect(selectedDate, 'a new day replaces the selected date').toHaveText('19');
  const days = (await backOffice.getCalls('RamadanEventsClient.getEventByCategoryAndDate')).map(({ body }) =>
    (body as { eventDate: string }).eventDate.slice(8, 10),
  );
  // Characters 8 and 9 of a date such as 2026-02-18 are the day, "18". The list proves one call
  // per selected date, in order: opening, first new day, tap on the 21st, second new day.
  expect(days).toEqual(['17', '18', '21', '19']);

  await navigate(page);
  // The app must also withdraw the companion on a resume, not just add it.
  await backOffice.runCommand('ramadan', { publish: false });
  await resumeAt(backOffice, page, '2026-03-20T08:00');
  await expect(companion).toHaveCount(0);
});

test('the profile form keeps unsaved changes when the app reloads the account after midnight', async ({
  backOffice,
  page,
}) => {
  const account = 'AuthClient.getAccountOrContactInfo';
  // Returns a date in the Emirates. The test goes from yesterday to today, because the session starts today and may
  // expire before tomorrow.
  const getDate = (daysAgo: number) => new Date(Date.now() + (4 - 24 * daysAgo) * 3_600_000).toISOString().slice(0, 10);
  // `getDate(1)` shifts the current time by 4 - 24 = -20 hours, so the UTC date of the result is
  // yesterday's date in the Emirates. The app starts five minutes before midnight and resumes ten
  // minutes later.
  await openAppAt(backOffice, page, `${getDate(1)}T23:55`, '/profile/edit-profile', 'individual');
  const form = new Form(page);
  await form.fill({ 'First Name': 'Muna' });
  // Counted after the form has been filled, so that the calls of the start are not mistaken for
  // the reload.
  const before = await countCalls(backOffice, account);
  await resumeAt(backOffice, page, `${getDate(0)}T00:05`);
  await navigate(page, '/profile');
  // Waits for the reload before going back. Otherwise the form could be checked before anything
  // had a chance to overwrite it.
  await expect.poll(() => countCalls(backOffice, account)).toBe(before + 1);
  await navigate(page);
  await expect(form.field('First Name')).toHaveValue('Muna');
});
