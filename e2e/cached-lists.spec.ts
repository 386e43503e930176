import type { Page } from '@playwright/test';
import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { createStableId } from '../backoffice/text';
import { expect, navigate, test, type BackOffice } from './fixtures';
import { findRequests, Form, openFilter } from './form';

type PageAction = (page: Page, backOffice: BackOffice) => Promise<void>;

const showNextPage: PageAction = async (page) => {
  await page.getByRole('button', { name: 'Next' }).last().click();
  await expect(page.getByText(/^2 \/ \d+$/).filter({ visible: true })).toBeVisible();
};

const clearFilter: PageAction = async (page, backOffice) => {
  await showNextPage(page, backOffice);
  await openFilter(page.locator('app-fatwa-archive'));
  await page.getByText('Clear Filter').click();
  await expect(page.getByText(/^1 \/ \d+$/).filter({ visible: true })).toBeVisible();
};

const searchPage: PageAction = async (page) => {
  await page.getByRole('searchbox').fill('Qibla');
  await expect(page.locator('.velmo-found').filter({ hasText: 'Qibla', visible: true }).first()).toBeVisible();
};

/** Returns an action that selects a city in a tab of the prayer times. */
const selectCity =
  (tab: string, city: string): PageAction =>
  async (page) => {
    const times = page.locator('app-prayer-time:not(.ion-page-hidden)');
    await times.locator('ion-segment-button', { hasText: tab }).first().click();
    await openFilter(times);
    await new Form(page).selectInDropdown('City', city);
    await page.getByRole('button', { name: 'Search', exact: true }).click();
    await expect(times.locator('app-filter > p')).toContainText(city);
  };

/** Opens the tab of the memorization centers, because the first tab has only one page of results. */
const openMemorizationTab: PageAction = async (page) => {
  await page.locator('ion-segment-button', { hasText: 'Holy Quran Memorization Centers' }).click();
  await expect(page.getByRole('button', { name: 'Next' })).toBeVisible();
};

const mobile = '0507654321';
const lectures = createStableId('ramadanevents', 'Ramadan lectures');
const mosque = createStableId('qz_mosque', 'Al Marsa', 'Al Noor Mosque');

/**
 * Every cached page with a list, filter or search. `action` must still work after navigating back. Some pages need
 * `prepare` to show results.
 */
const cachedPages: [template: string, url: string, action: PageAction, prepare?: PageAction][] = [
  ['list-of-mosques-and-search-mosque.page.ts', '/list-of-mosques-and-search-mosque', showNextPage],
  ['friday-sermon.page.ts', '/friday-sermon', showNextPage],
  ['fatwa-archive.page.ts', '/fatwa-archive', clearFilter],
  ['department-electronic-publication.page.ts', '/department-electronic-publication', showNextPage],
  ['charity-associations.page.ts', '/charity-associations', showNextPage],
  ['centers.component.ts', '/memorization-centers-charitable-institutions', showNextPage, openMemorizationTab],
  ['circles.component.ts', '/list-quraan-memorization-circles-males-females-at-tolvane-project', showNextPage],
  ['day-prayer-times.html', '/prayer-time', selectCity('Day', 'Western Oasis')],
  ['cards.page.html', '/services/1', searchPage],
  ['timetable.component.html', '/prayer-time', selectCity('Month', 'Karsa')],
  ['search.page.ts', '/search', searchPage],
  ['submissions.page.html', '/auth/dashboard/services', showNextPage],
  ['submissions.page.html', '/auth/dashboard/tickets', showNextPage],
  ['my-requests.page.html', '/my-requests', showNextPage, (page, backOffice) => findRequests(page, backOffice, mobile)],
  ['plot-list.component.ts', '/services/forms/1/11/request-for-locating-a-plot-to-build-masjid', showNextPage],
  ['events-calendar.page.html', '/ramadan/events-calendar', showNextPage],
  ['catagory-listing.page.html', `/ramadan/catagory-listing/${lectures}`, showNextPage],
  ['media-listing.page.ts', '/ramadan/media-listing/266990003', showNextPage],
  ['karsa-reciter.page.ts', '/ramadan/karsa-reciter/266990000', showNextPage],
  ['reciter-list.page.ts', `/ramadan/reciter-list/${mosque}`, showNextPage],
];

test('after navigating back to a cached page, a user can still search, filter and page through its list', async ({
  backOffice,
  page,
}) => {
  test.slow();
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
  for (const [, url, , prepare] of cachedPages) {
    await navigate(page, url);
    await prepare?.(page, backOffice);
    await expect(page.locator('app-skeleton-loader:visible')).toHaveCount(0);
  }
  await navigate(page, '/settings');
  for (const [, url, action, prepare] of [...cachedPages].reverse()) {
    await test.step(url, async () => {
      await navigate(page);
      await prepare?.(page, backOffice);
      await action(page, backOffice);
    });
  }
  expect(errors).toEqual([]);
});
