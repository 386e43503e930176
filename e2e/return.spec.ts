/*
 * Makes one long round trip through the app: opens the addresses of a table one after another,
 * goes on to the settings, then comes back through the same rows in reverse order and asks
 * something at each, such as the next page or a search. The rows carry the functions for this, so
 * a new list needs a row and not a new test. First the table is compared with the templates in the
 * source folder. Errors thrown by the pages are collected throughout and checked once at the end.
 */
import type { Page } from '@playwright/test';
import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { identifier } from '../backoffice/text';
import { expect, test, turnTo, type Office } from './fixtures';
import { findRequests, Form, openFilter } from './form';

type Ask = (page: Page, office: Office) => Promise<void>;

/**
 * An indicator counts only if it is visible, so one in a hidden page cannot satisfy the check. The
 * anchored pattern accepts "2 / 7" but neither "1 / 7" nor "12 / 70".
 */
const turn: Ask = async (page) => {
  await page.getByRole('button', { name: 'Next' }).last().click();
  await expect(page.getByText(/^2 \/ \d+$/).filter({ visible: true })).toBeVisible();
};

const clearFilter: Ask = async (page, office) => {
  // Leaves page 1 first; otherwise "1 / …" would already be there and the last check would pass
  // without any clearing.
  await turn(page, office);
  await openFilter(page.locator('app-fatwa-archive'));
  await page.getByText('Clear Filter').click();
  await expect(page.getByText(/^1 \/ \d+$/).filter({ visible: true })).toBeVisible();
};

const find: Ask = async (page) => {
  await page.getByRole('searchbox').fill('Qibla');
  await expect(page.locator('.velmo-found').filter({ hasText: 'Qibla', visible: true }).first()).toBeVisible();
};

/** Shows the times of another city. */
const chooseCity =
  (tab: string, city: string): Ask =>
  async (page) => {
    // Ionic keeps pages that were left in the DOM, and this address has two rows in the table, so
    // the hidden page must be ruled out.
    const times = page.locator('app-prayer-time:not(.ion-page-hidden)');
    await times.locator('ion-segment-button', { hasText: tab }).first().click();
    await openFilter(times);
    await new Form(page).pick('City', city);
    await page.getByRole('button', { name: 'Search', exact: true }).click();
    await expect(times.locator('app-filter > p')).toContainText(city);
  };

/** The other tab has no second page. */
const chooseMemorization: Ask = async (page) => {
  await page.locator('ion-segment-button', { hasText: 'Holy Quran Memorization Centers' }).click();
  await expect(page.getByRole('button', { name: 'Next' })).toBeVisible();
};

const mobile = '0507654321';
const lectures = identifier('ramadanevents', 'Ramadan lectures');
const mosque = identifier('qz_mosque', 'Al Marsa', 'Al Noor Mosque');

/** What whoever returns asks for, by the template that lets him; some places show nothing before something is done. */
const places: [template: string, address: string, ask: Ask, begin?: Ask][] = [
  ['list-of-mosques-and-search-mosque.page.ts', '/list-of-mosques-and-search-mosque', turn],
  ['friday-sermon.page.ts', '/friday-sermon', turn],
  ['fatwa-archive.page.ts', '/fatwa-archive', clearFilter],
  ['department-electronic-publication.page.ts', '/department-electronic-publication', turn],
  ['charity-associations.page.ts', '/charity-associations', turn],
  ['centers.component.ts', '/memorization-centers-charitable-institutions', turn, chooseMemorization],
  ['circles.component.ts', '/list-quraan-memorization-circles-males-females-at-tolvane-project', turn],
  ['day-times.html', '/prayer-time', chooseCity('Day', 'Western Oasis')],
  ['cards.page.html', '/services/1', find],
  ['timetable.component.html', '/prayer-time', chooseCity('Month', 'Karsa')],
  ['search.page.ts', '/search', find],
  ['submissions.page.html', '/auth/dashboard/services', turn],
  ['submissions.page.html', '/auth/dashboard/tickets', turn],
  ['my-requests.page.html', '/my-requests', turn, (page, office) => findRequests(page, office, mobile)],
  ['plot-list.component.ts', '/services/forms/1/11/request-for-locating-a-plot-to-build-masjid', turn],
  ['events-calendar.page.html', '/ramadan/events-calendar', turn],
  ['catagory-listing.page.html', `/ramadan/catagory-listing/${lectures}`, turn],
  ['media-listing.page.ts', '/ramadan/media-listing/266990003', turn],
  ['karsa-reciter.page.ts', '/ramadan/karsa-reciter/266990000', turn],
  ['reciter-list.page.ts', `/ramadan/reciter-list/${mosque}`, turn],
];

test('whoever returns to a list can go on asking, wherever there is one', async ({ office, page }) => {
  test.slow();
  const shared = ['list.component.ts', 'pick-list.component.ts'];
  // A template counts if one of its lines starts with such a tag, after spaces at most. The path
  // is relative, so the test must run from the project root.
  const templates = globSync('src/app/**/*.{ts,html}').filter((file) =>
    /^ *<app-(list|filter|pager|ramadan-pager|search-box)\b/m.test(readFileSync(file, 'utf8')),
  );
  // The set is needed because one template may have several rows, as `submissions.page.html` has.
  const known = new Set([...shared, ...places.map(([template]) => template)]);
  expect(templates.map((file) => basename(file)).sort(), 'every such template has its place above').toEqual(
    [...known].sort(),
  );

  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  const ticket = { account: 'individual', values: { mobileNumber: mobile } } as const;
  // The lists of tickets must fill more than one page, or `turn` would wait for "2 / …" in vain.
  for (let count = 0; count < 11; count++) await office.request('CasesClient', ticket);
  await office.open(page, '/home', { as: 'individual', language: 'en' });
  for (const [, address, , begin] of places) {
    await turnTo(page, address);
    await begin?.(page, office);
    await expect(page.locator('app-skeleton-loader:visible')).toHaveCount(0);
  }
  // Leaves the last page of the table as well, so that the way back starts by returning to it.
  await turnTo(page, '/settings');
  // Copies the array, because `reverse` changes the array it is called on.
  for (const [, address, ask] of [...places].reverse()) {
    await test.step(address, async () => {
      await turnTo(page);
      await ask(page, office);
    });
  }
  expect(errors).toEqual([]);
});
