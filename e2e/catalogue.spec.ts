/*
 * Follows users and visitors through the service catalogue: from a group to a service page with
 * one tab per service, and from there or from the search to a request form. Access depends on the
 * account with which the app is opened, and a test without one acts as a visitor. Several tests
 * return to a page they have left, because the selected tab or the search results must survive
 * that. The search test controls when responses arrive in order to produce overlapping requests.
 */
import { expect, navigate, test } from './fixtures';

test('a signed-in user reads the description of a service in the catalogue and opens its request form', async ({
  backOffice,
  page,
}) => {
  // No language is passed here, and the labels below are Arabic.
  await backOffice.openApp(page, '/e-services', { as: 'individual' });
  await page.getByRole('link', { name: 'الأفراد' }).click();
  await page.getByRole('link', { name: 'طلب فتوى' }).click();
  await expect(page.getByRole('heading', { level: 1, name: 'طلب فتوى' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'الهدف من الخدمة' }).first()).toBeInViewport();

  // Swiping to a service selects its tab.
  const slides = page.locator('ion-segment-view');
  await expect(slides, 'the user can swipe between the services').not.toHaveClass(/scroll-disabled/);
  // The Arabic page runs from right to left, where scroll offsets start at 0 and become negative.
  // With a view 400 pixels wide, the second service is therefore at -400.
  await slides.evaluate((view) => view.scrollTo({ left: -view.clientWidth, behavior: 'smooth' }));
  await expect(page.getByRole('tab', { name: 'طلب إصدار فتوى رسمية' })).toHaveAttribute('aria-selected', 'true');
  // The button also names the selected service.
  await page.getByRole('button', { name: 'التقديم على الخدمة طلب إصدار فتوى رسمية' }).click();
  await expect(page).toHaveURL(/#\/services\/forms\/1\/1\/individuals\/request-fatwa-for-official-use$/);
});

test('each tab of a service page shows its description again when the user returns to the page', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/1/1/fatwa-request', { language: 'en' });
  await navigate(page, '/services/1');
  await navigate(page, '/services/1/1/fatwa-request');
  // The page visited first may still be in the DOM as an inert copy, in which the same tabs would
  // match twice.
  const details = page.locator('app-service-details-page:not([inert])');
  await details.locator('ion-segment-button', { hasText: 'Official' }).click();
  // A ratio of 0.3 is enough because a long description need not fit on the screen.
  await expect(details.getByRole('tabpanel', { name: 'Official' })).toBeInViewport({ ratio: 0.3 });
});

test('the first tab of a service page is selected and visible when the user returns from a form', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/1/10/individuals', { as: 'individual', language: 'en' });
  const firstTab = page.locator('ion-segment-button').first();
  await page.locator('ion-segment-button').last().click();
  // The first tab has to be scrolled out of view here; otherwise the last check would pass without
  // any scrolling back.
  await expect(firstTab).not.toBeInViewport();
  await page.getByRole('button', { name: 'Apply for a service' }).click();
  await expect(page).toHaveURL(/\/forms\//);
  await page.goBack();
  await expect(firstTab).toHaveClass(/segment-button-checked/);
  await expect(firstTab).toBeInViewport({ ratio: 1 });
});

test('the apply button of a service page is disabled until the services have loaded', async ({ backOffice, page }) => {
  const apply = page.getByRole('button', { name: 'Apply for a service' });
  // The error is not set for every response, so "Try again" receives the list.
  await backOffice.mockResponse('SubRequestsClient.getRequests', 'serverError');
  await backOffice.openApp(page, '/services/1/1/fatwa-request', { as: 'individual', language: 'en' });
  await expect(apply).toBeDisabled();
  await page.getByRole('button', { name: 'Try again' }).click();
  // Playwright waits until the button is enabled before it clicks, so the loading needs no check
  // of its own.
  await apply.click();
  await expect(page).toHaveURL(/\/request-personal-fatwa$/);

  // Without a list of services, the button opens the form that the URL of the page names.
  await backOffice.mockResponse('SubRequestsClient.getRequests', 'noContent');
  // The form address is derived from this one: "1/26/registration…" becomes
  // "forms/1/26/individuals/registration…".
  await navigate(page, '/services/1/26/registration-for-the-department-s-initiatives');
  await apply.click();
  await expect(page).toHaveURL(/\/forms\/1\/26\/individuals\/registration-for-the-department-s-initiatives$/);
});

test('a visitor must sign in to apply for a service, unless the service is open to visitors', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/1/1/fatwa-request', { language: 'en' });
  const apply = page.getByRole('button', { name: 'Apply for a service' });
  await page.locator('ion-segment-button', { hasText: 'Official' }).click();
  await apply.click();
  // Encoding turns each slash into "%2F", so the text contains nothing that has a special meaning
  // in the regular expression below. The question mark there is escaped for that reason.
  const source = encodeURIComponent('/services/forms/1/1/individuals/request-fatwa-for-official-use');
  await expect(page).toHaveURL(new RegExp(`#/sign-in\\?Source=${source}$`));

  await page.goBack();
  // The same page and the same button lead a visitor straight to the form, because the choice of
  // service decides whether a sign-in is needed.
  await page.locator('ion-segment-button', { hasText: 'Personal' }).click();
  await apply.click();
  await expect(page).toHaveURL(/#\/services\/forms\/1\/1\/individuals\/request-personal-fatwa$/);
});

test('charities see four services for charitable events in the catalogue, but individuals see only one', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/1/17/holding-a-charitable-event', { language: 'en' });
  await expect(page.locator('ion-segment-content')).toHaveCount(1);
  // `boundingBox` returns null for an invisible element, so it is read after the service has been
  // found on the page.
  const { height } = (await page.locator('ion-segment').boundingBox())!;
  expect(height, 'the name of the service fits into one line').toBeLessThan(50);
  await backOffice.openApp(page, '/services/6/17/holding-a-charitable-event', { language: 'en' });
  await expect(page.locator('ion-segment-content')).toHaveCount(4);

  // Back in the first group, the search finds the one event open to individuals, but nothing for
  // the general term.
  await navigate(page, '/services/1');
  const search = page.getByRole('searchbox');
  await search.fill('tent');
  await expect(page.getByRole('button', { name: 'Fasting-breaking Tent' })).toBeVisible();
  await search.fill('charitable event');
  await expect(page.getByText('No items are available')).toBeVisible();
});

test('the search in the service catalogue ignores stale responses', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/1', { language: 'en' });
  await expect(page.getByRole('link', { name: 'Fatwa Request' })).toBeVisible();
  await expect(page.getByText('Endowments')).toBeVisible();
  await expect(page.getByRole('link', { name: 'Endowments' })).toHaveCount(0);

  const search = page.getByRole('searchbox', { name: 'Search in Individuals' });
  await search.fill('nothing like this');
  await expect(page.getByText('No items are available')).toBeVisible();
  // Delays the response for "qibla" until the user has entered another search text.
  const releaseResponse = await backOffice.delayResponse('SubRequestsClient.filterSubRequests');
  // The wait starts before the text is entered, since a request sent earlier than the wait would
  // be missed.
  const firstRequest = page.waitForRequest(/filtersubrequests/);
  await search.fill('qibla');
  const staleRequest = await firstRequest;
  await search.fill('personal fatwa');
  await expect(page.getByRole('button', { name: 'Request Personal Fatwa' })).toBeVisible();
  await releaseResponse();
  // Waits until the late response has arrived completely, so that it could have replaced the newer
  // results before the next check. A request that failed has no response, hence the optional call.
  await (await staleRequest.response())?.finished();
  await expect(page.getByRole('button', { name: 'Request Personal Fatwa' })).toBeVisible();

  // Screen readers must not announce results after the user has cleared the search.
  const liveRegion = page.locator('body > [aria-live]');
  await expect(liveRegion).toHaveText('Results found: 1');
  await search.fill('');
  await expect(liveRegion).toBeEmpty();
  const releaseSecondResponse = await backOffice.delayResponse('SubRequestsClient.filterSubRequests');
  const secondRequest = page.waitForRequest(/filtersubrequests/);
  await search.fill('fatwa');
  // The search must be under way before the text is cleared; otherwise there would be no late
  // response to ignore.
  await secondRequest;
  await search.fill('');
  await releaseSecondResponse();
  await expect(page.getByRole('link', { name: 'Fatwa Request' })).toBeVisible();
  await expect(liveRegion).toBeEmpty();

  await search.fill('personal fatwa');
  await page.getByRole('button', { name: 'Request Personal Fatwa' }).click();
  // An address reached from the search results has no "individuals" segment, unlike one reached
  // from a service page.
  await expect(page).toHaveURL(/#\/sign-in\?Source=%2Fservices%2Fforms%2F1%2F1%2Frequest-personal-fatwa$/);
});

test('the service catalogue shows two groups per row on a phone, but one per row with large text', async ({
  backOffice,
  page,
}) => {
  for (const [font, isInOneRow] of [
    ['normal', true],
    ['larg', false],
  ] as const) {
    await backOffice.openApp(page, '/services/1', { language: 'en', storage: { font } });
    const top = async (name: string) => (await page.getByRole('link', { name }).boundingBox())!.y;
    // Two links are in one row if their upper edges have the same position: 300 and 300 give true,
    // 300 and 420 give false. The font is passed as the message to tell the two runs apart.
    expect((await top('Fatwa Request')) === (await top('Request Issuance of Permit')), font).toBe(isInOneRow);
  }
});

test('only users with the role "special category" see the zakat services in the catalogue', async ({
  backOffice,
  page,
}) => {
  for (const [account, visibleLinks] of [
    ['official', 0],
    ['special', 1],
  ] as const) {
    await backOffice.openApp(page, '/services/2', { as: account, language: 'en' });
    // Both accounts see this service. Waiting for it shows that the list has loaded, without which
    // a count of 0 would prove nothing.
    await expect(page.getByRole('link', { name: 'Holding a Religious Event' })).toBeVisible();
    await expect(page.getByRole('link', { name: /zakat/i })).toHaveCount(visibleLinks);
  }
});

test('the service search finds services by their Arabic and English names', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/e-services', { as: 'special', language: 'en' });
  await page.locator('app-e-services').getByRole('link', { name: 'search' }).click();
  const search = page.getByRole('searchbox', { name: 'Search' });
  await expect(search).toBeFocused();
  await search.fill('ZAKAT');
  await expect(page.getByRole('button', { name: 'Requesting the disbursement zakat' })).toBeVisible();
  // The space at the end must not prevent a match.
  await search.fill('طلب خدمة عامة ');
  await expect(page.getByRole('button', { name: 'طلب خدمة عامة' })).toHaveCount(2);
  await page.getByRole('button', { name: 'طلب خدمة عامة' }).last().click();
  await expect(page).toHaveURL(/#\/services\/1\/27\/general-request$/);
  // Without an address, `navigate` goes back to the search.
  await navigate(page);
  await expect(
    page.getByRole('button', { name: 'طلب خدمة عامة' }),
    'the search results are visible again after navigating back',
  ).toHaveCount(2);
  // In the name of the service another word stands between these two, so the words must be found
  // separately.
  await search.fill('شهادة الإسلام');
  await expect(page.getByRole('button', { name: 'إصدار شهادة إشهار الإسلام' })).toHaveCount(2);
  // This character merely stretches a word in Arabic script.
  await search.fill('ـ');
  await expect(
    page.locator('.velmo-found, .velmo-empty'),
    'a search text without letters shows neither results nor the message that there are none',
  ).toHaveCount(0);

  // The same word that found a service for the other account finds none for this one.
  await backOffice.openApp(page, '/search', { as: 'official', language: 'en' });
  await search.fill('zakat');
  await expect(page.getByText('No items are available')).toBeVisible();
});

test('the service catalogue still has a heading if the user group in its URL is missing or unknown', async ({
  backOffice,
  page,
}) => {
  // The first address contains no number of a group, the second one a number that belongs to none.
  for (const address of ['/e-services/cards', '/services/12']) {
    await backOffice.openApp(page, address, { language: 'en' });
    await expect(page.getByRole('heading', { level: 1, name: 'E-Services' })).toBeVisible();
  }
});
