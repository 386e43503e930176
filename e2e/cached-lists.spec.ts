import { devices, type Locator, type Page } from '@playwright/test';
import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { createStableId } from '../backoffice/text';
import { expect, leaveAndReturn, navigate, test, type BackOffice } from './fixtures';
import { findRequests, Form, openFilter } from './form';

// Only phones show the home link of the Ramadan pages.
test.use({ userAgent: devices['Pixel 7'].userAgent });

type PageAction = (page: Page, backOffice: BackOffice) => Promise<void>;

const showNextPage: PageAction = async (page) => {
  await page.getByRole('button', { name: 'Next', exact: true }).click();
  await expect(page.getByText(/^2 \/ \d+$/).filter({ visible: true })).toBeVisible();
};

const clearFilter: PageAction = async (page, backOffice) => {
  await showNextPage(page, backOffice);
  await openFilter(page.locator('app-fatwa-archive'));
  await page.getByText('Clear Filter').click();
  await expect(page.getByText(/^1 \/ \d+$/).filter({ visible: true })).toBeVisible();
};

/** Returns an action that searches for a text and waits for a result. */
const searchFor =
  (text: string): PageAction =>
  async (page) => {
    await page.getByRole('searchbox').fill(text);
    await expect(page.locator('.velmo-found').filter({ hasText: text, visible: true }).first()).toBeVisible();
  };

/** Returns an action that selects a city in the filter of the prayer times. */
const selectCity =
  (city: string): PageAction =>
  async (page) => {
    const times = page.locator('app-prayer-time:not(.ion-page-hidden)');
    await openFilter(times);
    await new Form(page).selectInDropdown('City', city);
    await page.getByRole('button', { name: 'Search', exact: true }).click();
    await expect(times.locator('app-filter > p')).toContainText(city);
  };

/** Returns an action that opens a tab of the page. */
const openTab =
  (name: string): PageAction =>
  (page) =>
    page.locator('ion-segment-button', { hasText: name }).filter({ visible: true }).first().click();

/** Finds the requests of a phone number, because the page clears them when the user leaves it. */
const findRequestsAgain: PageAction = async (page, backOffice) => {
  await findRequests(page, backOffice, mobile);
  await showNextPage(page, backOffice);
};

const getHomeLink = (page: Page) => page.getByRole('link', { name: 'Home' });
const getFirstItem = (page: Page) => page.locator('a.velmo-card, .velmo-found').filter({ visible: true }).first();

const mobile = '0507654321';
const lectures = createStableId('ramadanevents', 'Ramadan lectures');
const mosque = createStableId('qz_mosque', 'Al Marsa', 'Al Noor Mosque');

interface CachedPageOptions {
  /** Shows the list on pages that open without it. */
  prepare?: PageAction;
  /** Returns the link with which the user leaves the page. The default is the search link in the header. */
  getLink?: (page: Page) => Locator;
}

/**
 * Every cached page with a list, filter or search. `action` must still work after the user has left the page and
 * navigated back.
 */
const cachedPages: [template: string, url: string, action: PageAction, options?: CachedPageOptions][] = [
  ['list-of-mosques-and-search-mosque.page.ts', '/list-of-mosques-and-search-mosque', showNextPage],
  ['friday-sermon.page.ts', '/friday-sermon', showNextPage],
  ['fatwa-archive.page.ts', '/fatwa-archive', clearFilter],
  ['department-electronic-publication.page.ts', '/department-electronic-publication', showNextPage],
  ['charity-associations.page.ts', '/charity-associations', showNextPage],
  // The first tab has only one page of results.
  [
    'centers.component.ts',
    '/memorization-centers-charitable-institutions',
    showNextPage,
    { prepare: openTab('Holy Quran Memorization Centers') },
  ],
  ['circles.component.ts', '/list-quraan-memorization-circles-males-females-at-tolvane-project', showNextPage],
  ['day-prayer-times.html', '/prayer-time', selectCity('Western Oasis')],
  ['cards.page.html', '/services/1', searchFor('Qibla')],
  ['timetable.component.html', '/prayer-time', selectCity('Karsa'), { prepare: openTab('Month') }],
  ['search.page.ts', '/search', searchFor('Qibla'), { prepare: searchFor('Fatwa'), getLink: getFirstItem }],
  ['submissions.page.html', '/auth/dashboard/services', showNextPage],
  ['submissions.page.html', '/auth/dashboard/tickets', showNextPage],
  ['my-requests.page.html', '/my-requests', findRequestsAgain],
  ['plot-list.component.ts', '/services/forms/1/11/request-for-locating-a-plot-to-build-masjid', showNextPage],
  ['events-calendar.page.html', '/ramadan/events-calendar', showNextPage, { getLink: getHomeLink }],
  ['catagory-listing.page.html', `/ramadan/catagory-listing/${lectures}`, showNextPage, { getLink: getHomeLink }],
  ['media-listing.page.ts', '/ramadan/media-listing/266990003', showNextPage, { getLink: getHomeLink }],
  ['karsa-reciter.page.ts', '/ramadan/karsa-reciter/266990000', showNextPage, { getLink: getFirstItem }],
  ['reciter-list.page.ts', `/ramadan/reciter-list/${mosque}`, showNextPage, { getLink: getHomeLink }],
];

test('after navigating back to a cached page, a user can still search, filter and page through its list', async ({
  backOffice,
  page,
}) => {
  // The test visits twenty pages.
  test.setTimeout(600_000);
  const sharedTemplates = ['list.component.ts', 'select-modal.component.ts'];
  const templates = globSync('src/app/**/*.{ts,html}').filter((file) =>
    /^ *<app-(list|filter|pager|ramadan-pager|search-box)\b/m.test(readFileSync(file, 'utf8')),
  );
  const expectedTemplates = new Set([...sharedTemplates, ...cachedPages.map(([template]) => template)]);
  expect(
    templates.map((file) => basename(file)).sort(),
    'cachedPages contains every template with a list, filter, pager or search box',
  ).toEqual([...expectedTemplates].sort());

  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  const ticket = { account: 'individual', values: { mobileNumber: mobile } } as const;
  for (let count = 0; count < 11; count++) await backOffice.createRequest('CasesClient', ticket);
  await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
  for (const [, url, action, { prepare, getLink } = {}] of cachedPages) {
    await test.step(url, async () => {
      await navigate(page, url);
      await prepare?.(page, backOffice);
      await leaveAndReturn(page, getLink?.(page));
      await action(page, backOffice);
    });
  }
  expect(errors).toEqual([]);
});
