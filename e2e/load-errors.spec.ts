/*
 * Makes API operations fail and checks that each affected page says so, instead of loading forever
 * or claiming that there is nothing to show. The tables map addresses to the operations that fail,
 * and one test per table visits its addresses in turn. Two further tests cover pages that load
 * several parts: the dashboard, with one message per failed part, and the prayer times, with one
 * per tab. The failures are registered before the app opens, because some data may be requested
 * right at the start.
 */
import { expect, navigate, test } from './fixtures';

/** URLs of public pages, each with the API operations that fail in the test. */
const pages = {
  '/e-services': ['RequestTargetsClient.getRequestTargets'],
  '/services/1': ['RequestsClient.getRequests'],
  '/services/1/1/fatwa-request': ['SubRequestsClient.getRequests'],
  '/services/forms/1/4/request-for-quran': ['LookupsClient.getAllTranslatedOptionSetByEntityName'],
  '/fasting-tent-landing-page': [],
  '/my-requests': ['AnonymousRequestClient.getSubRequestsOption'],
  '/terms-conditions': ['PortalContentClient.getPolicyContent'],
  '/privacy-security-policy': ['PortalContentClient.getCopyRightsContent'],
  '/list-quraan-memorization-circles-males-females-at-tolvane-project': [
    'TolvaneCentersForQuranMemorizationClient.getRequest',
  ],
  '/friday-sermon': ['FridayKhotbaClient.getRequest'],
  '/friday-sermon/details/1': ['FridayKhotbaClient.getFridayKhotbaById'],
  '/department-electronic-publication': ['ElectronicPublicationClient.getAllElectronicPublication'],
  '/department-electronic-publication/details/1': ['ElectronicPublicationClient.getElectronicPublicationById'],
  '/memorization-centers-charitable-institutions': ['MemorizationCentersAndIslamicInstitutionsClient.getRequest'],
  '/memorization-centers-charitable-institutions/details/1': [
    'MemorizationCentersAndIslamicInstitutionsClient.getCentersById',
  ],
  '/charity-associations': [],
  '/charity-associations/details/1': [],
  '/list-of-mosques-and-search-mosque': ['MosqueClient.filterMosque'],
  '/list-of-mosques-and-search-mosque/details/1': ['MosqueClient.getFridayKhotbaById'],
  '/fatwa-archive': ['FatwaArchiveClient.getAllFatwaArchive'],
  '/fatwa-archive/details/1': ['FatwaArchiveClient.getElectronicPublicationById'],
};
/**
 * An empty list does not exempt a page. All operations of the table fail during the whole test,
 * and the error message is expected at every address.
 */
const ramadanPages = {
  '/ramadan/about-ramdan-app': ['DynamicClient.getRamadanPages'],
  '/ramadan/prayer-time': [],
  '/ramadan/reciter-category': [],
  '/ramadan/events-catagories': ['RamadanEventsClient.getEventCategory'],
  '/ramadan/catagory-listing/1': ['RamadanEventsClient.getEventBySubDetailsCategoryAndDetailsCategory'],
  '/ramadan/event-details/1': ['RamadanEventsClient.getEventById'],
  '/ramadan/events-calendar': ['RamadanEventsClient.getEventByCategoryAndDate'],
  '/ramadan/media': ['LookupsClient.getAllTranslatedOptionSetByEntityName'],
  '/ramadan/media-listing/266990003': ['MediaClient.getMediaByType'],
  '/ramadan/media-details/1': ['MediaClient.getMediaById'],
  '/ramadan/karsa-reciter/1': ['RamadanKarsaReadersClient.getMosques'],
  '/ramadan/reciter-list/1': ['RamadanKarsaReadersClient.getKarsaReadersByMosqueOrReaders'],
};
/**
 * These pages need an account, which the loop below supplies. The account operation listed for
 * `/profile` also fails at the other addresses.
 */
const accountPages = {
  '/auth/dashboard/services': ['AuthClient.getProvidedServices'],
  '/auth/dashboard/tickets': ['AuthClient.getProvidedCases'],
  '/profile': ['AuthClient.getAccountOrContactInfo'],
  '/profile/edit-profile': [],
  '/services/forms/6/18/new-license-registration': [],
  '/add-new-contact/1': ['AuthClient.getDashboardContactsDetailsInfoById'],
};

// The first two entries have no third element, so `account` is undefined and the app opens for a
// visitor who has not signed in.
for (const [pageType, addresses, account] of [
  ['a public page', pages],
  ['a page of the Ramadan companion', ramadanPages],
  ['an account page', accountPages, 'charity'],
] as const) {
  test(`${pageType} shows an error message when its data fails to load`, async ({ backOffice, page }) => {
    // Triples the time limit, because one test visits up to 21 pages.
    test.slow();
    // Flattens the lists of all addresses, so that every operation of the table fails before the
    // first page is visited.
    for (const operation of Object.values(addresses).flat())
      await backOffice.mockResponse(operation, 'serverError', { every: true });
    await backOffice.openApp(page, '/home', { as: account, language: 'en' });
    // Ionic keeps earlier pages in the document and marks them as hidden. The selector leaves
    // these out, and also any page that only wraps another one. Otherwise the message of the
    // previous address could satisfy the check for the current one.
    const visiblePage = page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden, :has(.ion-page))');
    for (const address of Object.keys(addresses)) {
      // A named step shows in the report which address has failed.
      await test.step(address, async () => {
        await navigate(page, address);
        // The locator has to match exactly one element, so a page that shows the same message
        // twice fails as well.
        await expect(visiblePage.getByRole('alert').filter({ hasText: 'Something went wrong' })).toBeVisible();
        // The placeholders must disappear too, or the page would seem to be still loading behind
        // the message.
        await expect(visiblePage.locator('app-skeleton-loader:visible')).toHaveCount(0);
        // A failed request does not mean an empty list, so no visible text may say that there are
        // no results. Hidden texts are ignored.
        await expect(visiblePage.getByText(/^\s*No (results|items)/).locator('visible=true')).toHaveCount(0);
      });
    }
  });
}

test('the dashboard shows a separate error message for each part that fails to load', async ({ backOffice, page }) => {
  for (const operation of [
    'getProvidedServices',
    'getProvidedCases',
    'getProvidedServicesdashboard',
    'getProvidedServicesdashboardForCase',
  ])
    await backOffice.mockResponse(`AuthClient.${operation}`, 'serverError', { every: true });
  // A member of a charity may lack the permission to list the members.
  await backOffice.mockResponse('AuthClient.getDashboardContactsDetailsInfo', { status: 401 }, { every: true });
  await backOffice.openApp(page, '/dashboard', { as: 'charity', language: 'en' });
  const errorMessages = page.getByRole('alert').filter({ hasText: 'Something went wrong' });
  // Five operations fail, but only the four server errors count. The refused list of members, with
  // status 401, must not add a fifth message.
  await expect(errorMessages).toHaveCount(4);
});

test('each tab of the prayer times shows an error message when its data fails to load', async ({
  backOffice,
  page,
}) => {
  const operations = ['getPrayerFromLink', 'ramadanTimesFromLink', 'occasionsURLFromLink', 'earlyHijriMonthsFromLink'];
  const errorMessage = page.getByRole('alert').filter({ hasText: 'Something went wrong' });
  // Each round opens the app again, so that the tabs load their data under the failures registered
  // just before.
  for (const failedOperations of [operations, ['getAllCitiesFromLink']]) {
    for (const operation of failedOperations)
      await backOffice.mockResponse(`PrayerTimeClient.${operation}`, 'serverError', { every: true });
    await backOffice.openApp(page, '/prayer-time', { language: 'en' });
    for (const tab of ['Day', 'Month', 'Ramadan Emsakiah', 'Occasions', 'Hijri Dates']) {
      await page.locator('.tabs ion-segment-button', { hasText: tab }).click();
      // The tab name is added to the failure text, because the same check runs for all five tabs.
      await expect(errorMessage, tab).toBeVisible();
    }
  }
});
