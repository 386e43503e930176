import { expect, navigate, test } from './fixtures';

test('a person reads about a service and applies for it', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/e-services', { as: 'individual' });
  await page.getByRole('link', { name: 'الأفراد' }).click();
  await page.getByRole('link', { name: 'طلب فتوى' }).click();
  await expect(page.getByRole('heading', { level: 1, name: 'طلب فتوى' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'الهدف من الخدمة' }).first()).toBeInViewport();

  // swiping to a service selects it as a tap on its tab does
  const slides = page.locator('ion-segment-view');
  await expect(slides, 'takes no swipe while it begins').not.toHaveClass(/scroll-disabled/);
  await slides.evaluate((view) => view.scrollTo({ left: -view.clientWidth, behavior: 'smooth' }));
  await expect(page.getByRole('tab', { name: 'طلب إصدار فتوى رسمية' })).toHaveAttribute('aria-selected', 'true');
  await page.getByRole('button', { name: 'التقديم على الخدمة' }).click();
  await expect(page).toHaveURL(/#\/services\/forms\/1\/1\/individuals\/request-fatwa-for-official-use$/);
});

test('the details of a service that is opened again stand under every tab', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/1/1/fatwa-request', { language: 'en' });
  await navigate(page, '/services/1');
  await navigate(page, '/services/1/1/fatwa-request');
  const details = page.locator('app-service-details-page:not([inert])');
  await details.locator('ion-segment-button', { hasText: 'Official' }).click();
  await expect(details.getByRole('tabpanel', { name: 'Official' })).toBeInViewport({ ratio: 0.3 });
});

test('whoever applies gets the form of the service that he sees, however early he presses', async ({
  backOffice,
  page,
}) => {
  const apply = page.getByRole('button', { name: 'Apply for a service' });
  await backOffice.mockResponse('SubRequestsClient.getRequests', 'serverError');
  await backOffice.openApp(page, '/services/1/1/fatwa-request', { as: 'individual', language: 'en' });
  await expect(page.getByRole('alert')).toContainText('Something went wrong');
  const releaseResponse = await backOffice.delayResponse('SubRequestsClient.getRequests');
  await apply.click();
  await expect(page.locator('#loader-overlay')).toBeVisible();
  await releaseResponse();
  await expect(page).toHaveURL(/\/request-personal-fatwa$/);

  await navigate(page);
  await page.setViewportSize({ width: 360, height: 640 });
  // a wheel that is turned past its end would step through the history
  await page.locator('ion-segment:visible').evaluate((tabs) => tabs.scrollBy(300, 0));
  await expect(page.getByRole('tab', { name: 'Official' })).toBeInViewport({ ratio: 0.95 });
  await expect(page.getByRole('tab', { name: 'Personal' }), 'stays in sight').toBeInViewport({ ratio: 0.95 });
  await apply.click();
  await expect(page).toHaveURL(/\/request-personal-fatwa$/);
});

test('a visitor signs in first, except for the services that are open to him', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/1/1/fatwa-request', { language: 'en' });
  const apply = page.getByRole('button', { name: 'Apply for a service' });
  await page.locator('ion-segment-button', { hasText: 'Official' }).click();
  await apply.click();
  const source = encodeURIComponent('/services/forms/1/1/individuals/request-fatwa-for-official-use');
  await expect(page).toHaveURL(new RegExp(`#/sign-in\\?Source=${source}$`));

  await page.goBack();
  await page.locator('ion-segment-button', { hasText: 'Personal' }).click();
  await apply.click();
  await expect(page).toHaveURL(/#\/services\/forms\/1\/1\/individuals\/request-personal-fatwa$/);
});

test('individuals are shown one service alone of the charitable events', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/1/17/holding-a-charitable-event', { language: 'en' });
  await expect(page.locator('ion-segment-content')).toHaveCount(1);
  const { height } = (await page.locator('ion-segment').boundingBox())!;
  expect(height, 'its name has the whole row').toBeLessThan(50);
  await backOffice.openApp(page, '/services/6/17/holding-a-charitable-event', { language: 'en' });
  await expect(page.locator('ion-segment-content')).toHaveCount(4);
});

test('the groups of an audience and the search through its services', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/1', { language: 'en' });
  await expect(page.getByRole('link', { name: 'Fatwa Request' })).toBeVisible();
  await expect(page.getByText('Endowments')).toBeVisible();
  await expect(page.getByRole('link', { name: 'Endowments' })).toHaveCount(0);

  const search = page.getByRole('searchbox', { name: 'Search in Individuals' });
  await search.fill('nothing like this');
  await expect(page.getByText('No items are available')).toBeVisible();
  // an answer that comes late belongs to a keyword that is no longer there
  const releaseResponse = await backOffice.delayResponse('SubRequestsClient.filterSubRequests');
  const firstRequest = page.waitForRequest(/filtersubrequests/);
  await search.fill('qibla');
  const staleRequest = await firstRequest;
  await search.fill('personal fatwa');
  await expect(page.getByRole('button', { name: 'Request Personal Fatwa' })).toBeVisible();
  await releaseResponse();
  await (await staleRequest.response())?.finished();
  await expect(page.getByRole('button', { name: 'Request Personal Fatwa' })).toBeVisible();

  // nobody hears of a search that was taken back, be it answered or not
  const liveRegion = page.locator('body > [aria-live]');
  await expect(liveRegion).toHaveText('Results found: 1');
  await search.fill('');
  await expect(liveRegion).toBeEmpty();
  const releaseSecondResponse = await backOffice.delayResponse('SubRequestsClient.filterSubRequests');
  const secondRequest = page.waitForRequest(/filtersubrequests/);
  await search.fill('fatwa');
  await secondRequest;
  await search.fill('');
  await releaseSecondResponse();
  await expect(page.getByRole('link', { name: 'Fatwa Request' })).toBeVisible();
  await expect(liveRegion).toBeEmpty();

  await search.fill('personal fatwa');
  await page.getByRole('button', { name: 'Request Personal Fatwa' }).click();
  await expect(page).toHaveURL(/#\/sign-in\?Source=%2Fservices%2Fforms%2F1%2F1%2Frequest-personal-fatwa$/);
});

test('service groups stand two in a row on a phone, one where the text is large', async ({ backOffice, page }) => {
  for (const [font, inOneRow] of [
    ['normal', true],
    ['larg', false],
  ] as const) {
    await backOffice.openApp(page, '/services/1', { language: 'en', storage: { font } });
    const top = async (name: string) => (await page.getByRole('link', { name }).boundingBox())!.y;
    expect((await top('Fatwa Request')) === (await top('Request Issuance of Permit')), font).toBe(inOneRow);
  }
});

test('only the special category is offered zakat', async ({ backOffice, page }) => {
  for (const [account, shown] of [
    ['official', 0],
    ['special', 1],
  ] as const) {
    await backOffice.openApp(page, '/services/2', { as: account, language: 'en' });
    await expect(page.getByRole('link', { name: 'Holding a Religious Event' })).toBeVisible();
    await expect(page.getByRole('link', { name: /zakat/i })).toHaveCount(shown);
  }
});

test('the service search finds in both languages, and zakat only for those who may ask for it', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/e-services', { as: 'special', language: 'en' });
  await page.locator('app-e-services').getByRole('link', { name: 'search' }).click();
  const search = page.getByRole('searchbox', { name: 'Search' });
  await expect(search).toBeFocused();
  await search.fill('ZAKAT');
  await expect(page.getByRole('button', { name: 'Requesting the disbursement zakat' })).toBeVisible();
  await search.fill('طلب خدمة عامة ');
  await expect(page.getByRole('button', { name: 'طلب خدمة عامة' })).toHaveCount(2);
  await page.getByRole('button', { name: 'طلب خدمة عامة' }).last().click();
  await expect(page).toHaveURL(/#\/services\/1\/27\/general-request$/);
  await navigate(page);
  await expect(page.getByRole('button', { name: 'طلب خدمة عامة' }), 'the results are there again').toHaveCount(2);
  await search.fill('شهادة الإسلام');
  await expect(page.getByRole('button', { name: 'إصدار شهادة إشهار الإسلام' })).toHaveCount(2);
  await search.fill('ـ');
  await expect(page.locator('.velmo-found, .velmo-empty'), 'no word yet').toHaveCount(0);

  await backOffice.openApp(page, '/search', { as: 'official', language: 'en' });
  await search.fill('zakat');
  await expect(page.getByText('No items are available')).toBeVisible();
});

test('the groups without an audience, and those of a new one, have a heading, too', async ({ backOffice, page }) => {
  for (const address of ['/e-services/cards', '/services/12']) {
    await backOffice.openApp(page, address, { language: 'en' });
    await expect(page.getByRole('heading', { level: 1, name: 'E-Services' })).toBeVisible();
  }
});
