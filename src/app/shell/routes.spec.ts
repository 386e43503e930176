/*
 * Checks the route table by really navigating: each test opens URLs in a router built from
 * AppRoutingModule and compares the result with an expected page, parameters, roles and guards.
 * The page loaders in `pages` are swapped for stubs that record the page name in the route data,
 * and `openUrl` reads that name back from the router state. Guards and dialogs are shared mocks,
 * so guards let every navigation through and the tests look at which guards are configured, not at
 * what they decide. Each test gets its own router, which matters because the unknown-URL guard
 * treats the first navigation differently from later ones.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular';
import { AuthGuard } from '../common/auth/auth.guard';
import { RoleGuard } from '../common/auth/role.guard';
import { UserRole } from '../common/auth/user-role';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import entries from '../dashboard/search/service-search-entries.json';
import { pages } from '../pages';
import { AppRoutingModule } from './routes';
import { HomeTabsPage } from './tabs/home-tabs.page';

/**
 * Every stubbed page uses this one component, so the component can't tell which page was opened.
 * That information comes only from `data.page`, set in `beforeAll`.
 */
@Component({ template: '' })
class AnyPage {}

/**
 * One object stands in for both AuthGuard and RoleGuard, so the call count of `canActivate` is the
 * sum for both. Returning true lets navigation reach the page; a false value would leave the
 * router on the previous URL.
 */
const guard = { canActivate: vi.fn(() => true) };
/**
 * Kept outside the tests so that they can check which message key the unknown-URL guard passes to
 * the dialog.
 */
const dialogs = { showError: vi.fn() };

/** Opens a URL and returns its page with the roles, parameters and guards. */
async function openUrl(url: string) {
  // Within one test this is the same router on each call, so a second `openUrl` starts from the
  // page that the first one left open. The unknown-URL test depends on that.
  const router = TestBed.inject(Router);
  // The promise settles after any redirect has been followed. It also resolves, with false, if a
  // guard cancels the navigation; the result then describes the page that was already open.
  await router.navigateByUrl(url);
  // The snapshot is read after the navigation because the router replaces it when a navigation
  // succeeds.
  const routeChain = [router.routerState.snapshot.root];
  // Walks down to the deepest active route and puts each child in front, so a chain of root, A and
  // B ends up as [B, A, root]. Index 0 is therefore the opened page, and the loop ends at the
  // route without a child.
  while (routeChain[0].firstChild) routeChain.unshift(routeChain[0].firstChild);
  // The deepest route is the stub with the empty path. By the router's inheritance rules such a
  // child also receives the parameters and data of its parent, so roles and parameters set on the
  // page's own route can be read here.
  const { data, params, queryParams } = routeChain[0];
  // `inTabs` and `guards` look at the whole chain, because the tab page and guards may sit on any
  // ancestor. Guards are listed from the deepest route upwards, and once for each route that names
  // them, so the same guard can appear twice. The root has no `routeConfig`, hence the fallback to
  // an empty list.
  return {
    page: data['page'],
    roles: data['roles'],
    params,
    queryParams,
    url: router.url,
    inTabs: routeChain.some((route) => route.component === HomeTabsPage),
    guards: routeChain.flatMap((route) => route.routeConfig?.canActivate ?? []),
  };
}

// Runs once, since the stubs are the same for all tests. The route table is already built when
// this file is imported, so the stubs take effect only as long as a page's loader is looked up in
// `pages` when its route is opened.
beforeAll(() => {
  // The wider type gives all loaders the same signature, so that a spy can be set by a plain
  // string key and can return the stub instead of a page's real module.
  const files: Record<string, () => Promise<object>> = pages;
  // Replaces each loader with one that resolves to a single empty-path route. Its data holds the
  // key itself: opening the route of 'FaqPageModule' yields `page: 'FaqPageModule'`, without
  // loading the real page.
  for (const page of Object.keys(files))
    vi.spyOn(files, page).mockResolvedValue({ routes: [{ path: '', component: AnyPage, data: { page } }] });
});
// `pages` is an imported object that was changed in place, so the real loaders have to be put
// back.
afterAll(() => vi.restoreAllMocks());

// A fresh testing module for each test means a fresh router whose `navigated` flag is false. The
// first URL of each test therefore counts as the start of the app.
beforeEach(() => {
  // Forgets recorded calls but keeps the implementations, so the page stubs from `beforeAll` and
  // the guard's `true` remain in force.
  vi.clearAllMocks();
  // AppRoutingModule is an array of providers, not an Angular module, so it belongs in
  // `providers`. The mocks are registered under the guard classes because the routes refer to
  // guards by class.
  TestBed.configureTestingModule({
    providers: [
      AppRoutingModule,
      { provide: AuthGuard, useValue: guard },
      { provide: RoleGuard, useValue: guard },
      { provide: DialogService, useValue: dialogs },
      { provide: CommonService, useValue: {} },
      provideIonicAngular(),
    ],
  });
});

/** URLs of services in the catalogue, by the name of the page that they open. */
const newRequests = {
  CancelOfficialPartiesHoldingAnReligiousEventPageModule: ['2/13/cancel-event'],
  NewOfficialPartiesHoldingAnReligiousEventPageModule: ['2/13/new-event'],
  NewIssuanceOfACertificateDeclaringIslamPageModule: ['1/8/issuance-of-a-certificate-declaring-islam'],
  CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: ['4/15/cancel-event'],
  NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: ['4/15/renew-event'],
  NewCertificateForAnAuthorityPageModule: ['1/9/certificate-for-an-authority'],
  NewCertificateToWhomItMayConcernPageModule: ['1/9/true-copy-certificate'],
  NewIdentificationOfTheMuslimFaithPageModule: ['1/7/request-for-identification-of-the-muslim-faith'],
  CertificateToWhomItMayConcernRequestPageModule: ['4/14/to-whom-it-may-concern-certificate'],
  CancelLicenseRegistrationPageModule: ['4/14/cancel-license-registration'],
  NewLicenseRegistrationPageModule: ['4/14/new-license-registration'],
  NewRegisterInSeminarsOrvandelCenterPageModule: ['1/10/register-in-seminars-orvandel-center'],
  CancelRecruitmentPageModule: ['4/16/terminate-employee-services'],
  NewRecruitmentPageModule: ['4/16/new-recruitment', '4/16/modify-employee-information'],
  NewMuslimLecturerPreacherPageModule: ['2/2/muslim-lecturer-preacher', '4/2/muslim-lecturer-preacher'],
  NewMuftiPageModule: ['2/2/mufti-muslim-scholar', '4/2/mufti-muslim-scholar'],
  NewGeneralRequestPageModule: [
    '1/27/new-general-request',
    '2/27/new-general-request',
    '6/27/new-general-request',
    '4/27/new-general-request',
    '7/27/new-general-request',
  ],
  NewRequestForQuranPageModule: ['1/4/request-for-quran', '2/4/request-for-quran'],
  NewRegisterInCompetitionTolvaneCentersPageModule: ['1/10/register-in-competition-tolvane-centers'],
  NewRegisterInQuaranMemorizationTolvaneCentersPageModule: ['1/10/register-in-quaran-memorization-tolvane-centers'],
  NewRequestIssuanceOfPermitPublicationPageModule: [
    '2/3/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials',
    '1/3/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials',
    '4/3/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials',
  ],
  NewRequestForDepartmentPublicationsPageModule: [
    '1/4/request-for-department-publications',
    '2/4/request-for-department-publications',
  ],
  NewQiblaDirectionPageModule: ['1/12/request-for-qibla-direction'],
  NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule: ['1/10/register-in-competitions-pelvar-quenby-center'],
  NewFamilyReligiousCounselingPageModule: ['1/5/request-for-family-religious-counseling'],
  NewRegistrerInSeminarPelvarCultureQuenbyPageModule: ['1/10/register-in-seminar-pelvar-culture-quenby-center'],
  NewDonateToMasjidPageModule: ['1/6/register-in-donate-to-masjid'],
  NewRequestPersonalFatwaPageModule: ['1/1/request-personal-fatwa'],
  NewRequestFatwaForOfficialUsePageModule: ['1/1/request-fatwa-for-official-use'],
  NewProvideAnAlternativeMasjidWorkerPageModule: ['7/22/request-to-provide-an-alternative-masjid-worker'],
  NewMasjidWorkerContractsPageModule: ['7/21/new-contract'],
  NewTerminateMasjidWorkerContractPageModule: ['7/21/terminate-contract'],
  NewRenewVisaResidenceMasjidWorkerPageModule: [
    '7/23/renew-visa-residence-masjid-worker',
    '7/23/renew-visa-residence-for-masjid-worker-s-family',
  ],
  NewLocatingAPlotOfLandToBuildMasjidPageModule: ['1/11/request-for-locating-a-plot-to-build-masjid'],
  CancelLicensingCharitiesPageModule: ['6/18/cancel-license-registration'],
  NewLicensingCharitiesPageModule: [
    '6/18/new-license-registration',
    '6/18/renew-license-registration',
    '6/18/modify-license-registration-information',
  ],
  CancelCooperationWithRegisteredExternalCharityPageModule: [
    '6/20/cancel-cooperation-with-registered-external-charity',
  ],
  RegisterNewExternalCharityPageModule: [
    '6/20/register-new-external-charity',
    '6/20/modify-external-charity-infromation',
  ],
  NewCooperationWithRegisteredExternalCharityPageModule: [
    '6/20/new-cooperation-with-registered-external-charity',
    '6/20/modify-cooperation-with-registered-external-charity',
  ],
  FastingTentLandingPagePageModule: ['6/17/fasting-breaking-tent', '1/17/fasting-breaking-tent'],
  NewHoldingACharitableEventPageModule: ['6/17/new-event', '6/17/modify-event-information'],
  CancelCharitableEventPageModule: ['6/17/cancel-event'],
  EmployeeRecruitmentCharitiesPageModule: ['6/19/new-recruitment', '6/19/modify-employee-information'],
  TerminateEmployeeServicesPageModule: ['6/19/terminate-employee-services'],
  BusinessTravelPageModule: ['6/24/request-business-travel'],
  ZakatAndCharityRequestsAndDisbursementsPageModule: ['2/28/requesting-the-disbursement-zakat'],
  RegistrationServiceForDepartmentInitiativesPageModule: ['1/26/registration-for-the-department-s-initiatives'],
};
/** URLs of submitted requests on the dashboard, by the name of the page that they open. */
const submittedRequests = {
  NewOfficialPartiesHoldingAnReligiousEventPageModule: ['holding-an-religious-event'],
  CancelOfficialPartiesHoldingAnReligiousEventPageModule: ['holding-an-religious-event-cancel-event'],
  NewIssuanceOfACertificateDeclaringIslamPageModule: ['issuance-of-a-certificate-declaring-islam'],
  NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: [
    'holding-an-religious-event-islamic-institutes-and-memorization-centers',
  ],
  CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: [
    'holding-an-religious-event-islamic-institutes-and-memorization-centers-cancel-event',
  ],
  NewCertificateToWhomItMayConcernPageModule: [
    'to-whom-it-may-concern-certificate',
    'to-whom-it-may-concern-certificate-for-the-new-muslim-to-whom-it-may-concern-certificate',
  ],
  NewCertificateForAnAuthorityPageModule: [
    'to-whom-it-may-concern-certificate-for-the-new-muslim-certificate-for-an-authority',
  ],
  NewIdentificationOfTheMuslimFaithPageModule: ['identification-of-the-muslim-faith'],
  NewLicenseRegistrationPageModule: [
    'licensing-islamic-institutions-and-memorization-centers',
    'licensing-of-the-islamic-institutions-and-memorization-of-the-holy-quran-centers',
  ],
  NewRecruitmentPageModule: ['employee-recruitment-of-islamic-institutions-and-centers-of-memorization'],
  CancelRecruitmentPageModule: [
    'employee-recruitment-of-islamic-institutions-and-centers-of-memorization-terminate-employee-services',
  ],
  NewMuslimLecturerPreacherPageModule: [
    'request-for-mufti-muslim-scholar-muslim-lecturer-preacher-muslim-lecturer-preacher',
  ],
  NewMuftiPageModule: ['request-for-mufti-muslim-scholar-muslim-lecturer-preacher-mufti-muslim-scholar'],
  NewRegisterInSeminarsOrvandelCenterPageModule: [
    'registration-in-courses-and-competitions-centers-register-in-seminars-orvandel-center',
  ],
  NewGeneralRequestPageModule: ['general-request'],
  NewRequestForQuranPageModule: ['request-for-quran-or-department-publications'],
  NewRegisterInCompetitionTolvaneCentersPageModule: [
    'registration-in-courses-and-competitions-centers-register-in-competition-tolvane-centers',
  ],
  NewRegisterInQuaranMemorizationTolvaneCentersPageModule: [
    'registration-in-courses-and-competitions-centers-register-in-quaran-memorization-tolvane-centers',
  ],
  NewRequestIssuanceOfPermitPublicationPageModule: [
    'request-issuance-of-permit-for-publication-or-printing-of-islamic-materials',
  ],
  NewRequestForDepartmentPublicationsPageModule: [
    'request-for-quran-or-department-publications-request-for-department-publications',
  ],
  NewQiblaDirectionPageModule: ['qibla-direction'],
  NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule: [
    'registration-in-courses-and-competitions-centers-register-in-competitions-pelvar-quenby',
  ],
  CertificateToWhomItMayConcernRequestPageModule: [
    'request-to-issue-an-exemption-to-whom-it-may-concern-open-an-account',
  ],
  NewFamilyReligiousCounselingPageModule: ['family-religious-counseling'],
  NewRegistrerInSeminarPelvarCultureQuenbyPageModule: [
    'registration-in-courses-and-competitions-centers-register-in-seminar-pelvar-culture-quenby',
  ],
  NewRequestPersonalFatwaPageModule: ['fatwa-request-request-personal-fatwa'],
  NewRequestFatwaForOfficialUsePageModule: ['fatwa-request-request-fatwa-for-official-use'],
  NewProvideAnAlternativeMasjidWorkerPageModule: ['provide-an-alternative-masjid-worker'],
  NewRenewVisaResidenceMasjidWorkerPageModule: [
    'renew-visa-residence-masjid-worker',
    'renewing-a-family-residence-in-the-mosque',
  ],
  NewMasjidWorkerContractsPageModule: ['masjid-worker-contracts-new-contract'],
  NewTerminateMasjidWorkerContractPageModule: ['masjid-worker-contracts-terminate-contract'],
  NewDonateToMasjidPageModule: ['donate-to-masjid'],
  NewLocatingAPlotOfLandToBuildMasjidPageModule: ['locating-a-plot-of-land-to-build-masjid'],
  NewLicensingCharitiesPageModule: [
    'licensing-charities-new-license-registration',
    'licensing-charities-renew-or-modify-license',
  ],
  CancelLicensingCharitiesPageModule: ['licensing-charities-cancel-license-registration'],
  RegisterNewExternalCharityPageModule: ['cooperating-with-external-charities-register-or-modify-new-external-charity'],
  NewCooperationWithRegisteredExternalCharityPageModule: [
    'cooperating-with-external-charities-new-or-modify-cooperation',
  ],
  CancelCooperationWithRegisteredExternalCharityPageModule: ['cooperating-with-external-charities-cancel-cooperation'],
  FastingBreakingTentPageModule: ['request-to-issue-a-tent-permit'],
  NewHoldingACharitableEventPageModule: ['request-to-hold-a-charitable-event'],
  CancelCharitableEventPageModule: ['request-to-cancel-a-permit-to-hold-a-charitable'],
  EmployeeRecruitmentCharitiesPageModule: ['requesting-a-new-appointment-or-updating-data-employee'],
  TerminateEmployeeServicesPageModule: ['request-to-issue-approval-to-cancel-employee'],
  BusinessTravelPageModule: ['request-to-issue-a-travel-permit'],
  MealsDistributionPageModule: ['meals-distribution'],
  ZakatAndCharityRequestsAndDisbursementsPageModule: ['request-for-disbursement-of-zakat-and-charity-funds'],
  RegistrationServiceForDepartmentInitiativesPageModule: ['registration-for-the-department-s-initiatives'],
};

// Both tables are keyed by page name, so a page reached through several URLs is one test with
// several navigations.
describe('AppRoutingModule', () => {
  // `Object.entries` yields pairs such as ['NewMuftiPageModule', ['2/2/mufti-muslim-scholar',
  // '4/2/mufti-muslim-scholar']]. Vitest spreads each pair over the two arguments and puts the
  // first into the test name.
  it.each(Object.entries(newRequests))('opens the page "%s" from the service catalogue', async (page, addresses) => {
    // The table leaves out the common prefix: '2/13/cancel-event' is opened as
    // '/services/forms/2/13/cancel-event'. `toMatchObject` compares only the page here and ignores
    // the other fields.
    for (const address of addresses) expect(await openUrl(`/services/forms/${address}`)).toMatchObject({ page });
  });

  // Submitted requests have their own URL names, which don't always resemble those of the
  // catalogue, so they need a table of their own.
  it.each(Object.entries(submittedRequests))('opens the page "%s" from the dashboard', async (page, urls) => {
    // Each URL is opened in both modes with the request number 7, for example
    // '/auth/dashboard/general-request/7/preview'. The number must arrive as the string '7', as
    // route parameters are text, and further parameters are allowed.
    for (const type of ['preview', 'update'])
      for (const url of urls)
        expect(await openUrl(`/auth/dashboard/${url}/7/${type}`)).toMatchObject({
          page,
          params: { idRequestNumberForm: '7', type },
        });
  });
});

// These cases cover the pages around the service forms: tabs, redirects and sign-in.
describe('AppRoutingModule', () => {
  // Each row checks only the fields it names, but arrays must match in full, so `guards: []` means
  // that no route in the chain has a guard. The rows with `url` check redirects, such as '/' to
  // '/home'. '/auth/dashboard/services' and '/dashboard/services' open the same page, the first
  // with the tab bar and the second without it.
  it.each([
    ['/', { page: 'BannerPageModule', url: '/home', inTabs: true }],
    ['/faq', { page: 'FaqPageModule', inTabs: true }],
    ['/prayer-time', { page: 'PrayerTimePageModule', inTabs: true }],
    ['/friday-sermon/details/5', { page: 'FridaySermonDetailsPageModule', inTabs: true, params: { id: '5' } }],
    ['/settings', { page: 'SettingsPageModule', guards: [] }],
    ['/services/12', { page: 'CardsPageModule', params: { idRequestTarget: '12' } }],
    ['/services/1/4/quran', { page: 'ServiceDetailsPagePageModule', guards: [] }],
    ['/auth/dashboard/services', { page: 'ServicesPageModule', inTabs: true, guards: [] }],
    ['/dashboard/services', { page: 'ServicesPageModule', inTabs: false, guards: [] }],
    ['/tutorial?source=home', { page: 'TutorialPageModule', inTabs: false, queryParams: { source: 'home' } }],
    ['/register/individual', { page: 'RegisterPageModule', inTabs: false, params: { type: 'individual' } }],
    ['/new-request-personal-fatwa', { page: 'NewRequestPersonalFatwaPageModule', inTabs: false, guards: [] }],
    ['/ramadan', { page: 'LandingPagePageModule', url: '/ramadan/landing-page', inTabs: false }],
    ['/ramadan/prayer-time', { page: 'RamadanPrayerTimePageModule' }],
  ])('opens the right page for the URL %s', async (address, expected) =>
    expect(await openUrl(address)).toMatchObject(expected),
  );

  // Here `[AuthGuard]` requires exactly one guard in the whole chain, so adding a second one on a
  // parent route fails the test as much as removing it. The mock lets the navigation through, so
  // no sign-in is needed to get to the page.
  it.each([
    '/dashboard',
    '/profile',
    '/profile/edit-profile',
    '/profile/edit-profile/contact',
    '/change-password',
    '/add-new-contact',
    '/add-new-contact/7',
    '/case-management',
    '/case-managment/7/preview',
  ])('requires a sign-in for the URL %s', async (address) =>
    expect(await openUrl(address)).toMatchObject({ inTabs: true, guards: [AuthGuard] }),
  );
});

// These cases look at what a page receives along with its URL, and at what happens when no page
// fits.
describe('AppRoutingModule', () => {
  // The names are taken out of the enum to keep the rows of the table short.
  const { Charity, Governmental_Entity, Individual, Individual_Donor, SpecialCategory } = UserRole;

  // The expected parameters can differ from the segments in the URL:
  // 'forms/1/6/register-in-donate-to-masjid' must give `idRequest` '10', and
  // 'modify-license-registration-information' must give the type 'modify-event'. `roles:
  // undefined` is a real check that no roles are set, since `openUrl` always returns that field;
  // rows without `roles` leave it open.
  it.each([
    ['forms/2/13/cancel-event', { params: { idRequestTarget: '2', idRequest: '13' }, roles: [Governmental_Entity] }],
    ['forms/2/13/new-event', { params: { idRequestTarget: '2', idRequest: '13', type: 'new-event' } }],
    ['forms/7/27/new-general-request', { params: { idRequestTarget: '7', idRequest: '27', parentService: 'donors' } }],
    ['forms/2/4/request-for-department-publications', { params: { idRequestTarget: '1', idRequest: '4' } }],
    ['forms/1/6/register-in-donate-to-masjid', { params: { idRequestTarget: '1', idRequest: '10' }, roles: undefined }],
    ['forms/6/18/modify-license-registration-information', { params: { type: 'modify-event' }, roles: [Charity] }],
    ['forms/7/21/new-contract', { roles: [Individual_Donor] }],
    ['forms/2/28/requesting-the-disbursement-zakat', { roles: [SpecialCategory] }],
    [
      'forms/4/16/employee-recruitment/modify-employee-information/modify-details?permitNumber=12',
      {
        page: 'ModifyRecruitmentDetailsPageModule',
        params: { type: 'modify-details' },
        queryParams: { permitNumber: '12' },
      },
    ],
    [
      'dashboard/holding-an-religious-event-cancel-event/123/preview',
      { params: { idRequestTarget: '2', idRequest: '13', idRequestNumberForm: '123', type: 'preview' } },
    ],
    ['dashboard/provide-an-alternative-masjid-worker/5/update', { roles: [Individual, Governmental_Entity] }],
  ])('opens the URL %s only for the permitted roles', async (address, expected) => {
    // Every row is opened below '/services' first, where the page must have the tab bar and a
    // single RoleGuard.
    expect(await openUrl(`/services/${address}`)).toMatchObject({ ...expected, inTabs: true, guards: [RoleGuard] });
    // The same path must work below '/auth' with the same parameters and roles, but there
    // RoleGuard occurs twice in the chain. The array comparison is strict, so one entry would
    // fail.
    expect(await openUrl(`/auth/${address}`)).toMatchObject({ ...expected, guards: [RoleGuard, RoleGuard] });
  });

  // Most of these come close to a valid URL: a dashboard request without its last segment, an
  // incomplete form URL, or a service name that isn't in the catalogue. '/services/nobody' must
  // not be taken for a target such as '/services/12'. The last one has a query string, which must
  // be gone after the redirect to '/home'.
  it.each([
    '/auth/dashboard/identification-of-the-muslim-faith/7',
    '/services/forms/9',
    '/services/forms/7/21/another-service',
    '/services/nobody',
    '/nowhere?at=all',
  ])(
    'opens the home page for the unknown URL %s, but shows an error if the user has tapped a link',
    async (address) => {
      // This is the router's first navigation, so `handleUnknownUrl` answers with a redirect to
      // '/home'.
      expect(await openUrl(address)).toMatchObject({ page: 'BannerPageModule', url: '/home' });
      // Has to come before the next unknown URL is opened, as the mock is not cleared within the
      // test.
      expect(dialogs.showError).not.toHaveBeenCalled();
      // Moves away from '/home', so that staying on the current page can be told apart from
      // another redirect to the home page.
      await openUrl('/faq');
      // The navigation is now a later one started by code, which the guard treats as a tapped
      // link. It cancels the navigation, and page and URL remain those of '/faq'.
      expect(await openUrl(address)).toMatchObject({ page: 'FaqPageModule', url: '/faq' });
      // Comparing the full list of calls checks both the message key and that the error was shown
      // exactly once.
      expect(dialogs.showError.mock.calls).toEqual([['generic-error.missingPage']]);
    },
  );

  // The first item of a row is the page and the rest parameter collects the others. A URL cut off
  // after 'forms' or 'dashboard' still has a page, whereas '/services/forms/9' counts as unknown.
  it.each([
    ['EServicesPageModule', '/services', '/services/forms', '/auth/forms'],
    ['HomePageModule', '/auth', '/auth/dashboard', '/services/dashboard'],
  ])('opens the page "%s" if the end of the URL is missing', async (page, ...addresses) => {
    for (const address of addresses) expect(await openUrl(address)).toMatchObject({ page });
  });

  it('finds a page for every URL of the service search', async () => {
    // Entries without a `url` add nothing, because an empty list is flattened away. The set opens
    // a URL shared by several entries only once.
    const addresses = new Set(entries.flatMap(({ url }) => url ?? []));
    for (const address of addresses) expect.soft((await openUrl(address)).page, address).toBeDefined();
  });

  // Depends on `onSameUrlNavigation: 'reload'` in AppRoutingModule. By default the router ignores
  // a navigation to the URL that is already open, and no guard would run.
  it('runs the guard again when the user opens the current URL again', async () => {
    await openUrl('/services/forms/1/1/request-personal-fatwa');
    // Drops the call from the first navigation, so that only the second one is counted.
    guard.canActivate.mockClear();
    await openUrl('/services/forms/1/1/request-personal-fatwa');
    // One call is expected because a form below '/services' has a single RoleGuard. A second guard
    // of either class would raise the count, as both share this mock.
    expect(guard.canActivate).toHaveBeenCalledOnce();
  });
});
