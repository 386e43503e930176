/*
 * Maps the app's URLs to pages and provides the router that uses this map. The router tries the
 * routes from top to bottom and moves on if a route's children don't fit the rest of the URL, so
 * the tab pages win and a URL they don't cover can still match below. What matches nothing reaches
 * the '**' entry, which must stay last and whose guard never lets it open. URLs live in the hash
 * part of the address, opening the current URL again is processed instead of ignored, and a
 * cancelled navigation restores the browser history by computing the position to return to.
 */
import { HashLocationStrategy, LocationStrategy } from '@angular/common';
import { EnvironmentProviders, inject, Provider } from '@angular/core';
import {
  ActivatedRouteSnapshot,
  provideRouter,
  Router,
  RouteReuseStrategy,
  Routes,
  withPreloading,
  withRouterConfig,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { AuthService } from '../common/auth/auth.service';
import { DialogService } from '../common/dialog/dialog.service';
import { DashboardPageModule } from '../dashboard/dashboard.routes';
import { pageRoute } from '../pages';
import { RamadanAppModule } from '../ramadan/ramadan.routes';
import { PreloadAfterStart } from './preload-after-start';
import { HomePageModule } from './tabs/tabs.routes';

/** Guard for unknown URLs. Opens the home page, or shows an error message if the user has tapped a link in the app. */
const handleUnknownUrl = () => {
  // `inject` works here because the router runs guards in an injection context. It has to be
  // called synchronously, so an `await` before one of these calls would break the guard.
  const router = inject(Router);
  // Both conditions are needed. The router's initial navigation is also 'imperative', so only
  // `navigated`, which is false until a first navigation has finished, tells it apart from a link.
  // Once the app is running, the back button or an edited address has another trigger and doesn't
  // count as a link, while a navigation started by code does.
  const isLinkInApp = router.navigated && router.currentNavigation()?.trigger === 'imperative';
  // A returned URL tree makes the router redirect instead of opening the route. At the start there
  // is no earlier page to stay on, so '/nowhere?at=all' ends at '/home', without its query string.
  if (!isLinkInApp) return router.parseUrl('/home');
  // The argument is a message key, not the text itself. The service is injected only on this path,
  // so a redirect to the home page doesn't need it.
  inject(DialogService).showError('generic-error.missingPage');
  // Cancels the navigation, so the user stays on the page with the link: a bad link on '/faq'
  // leaves '/faq' open below the error.
  return false;
};

/**
 * Guard that skips the sign-in page if the user is already signed in at the start of the app. `Source` is the return
 * URL.
 */
const skipIfSignedIn = ({ queryParams: { Source } }: ActivatedRouteSnapshot) => {
  // Only the 'sign-in' route uses this guard. 'sign-in-uaepass' opens the same page without it, so
  // it appears even when there is a token.
  const router = inject(Router);
  // `navigated` is still false while the first navigation is running, which is how the guard
  // recognises the start. After that, the sign-in page opens even if a token exists.
  const isAppStart = !router.navigated;
  // The token is looked up only at the start. `||` also replaces an empty `Source`, so '/sign-in'
  // and '/sign-in?Source=' both lead to '/dashboard', while '/sign-in?Source=/profile' leads to
  // '/profile'. The value is parsed as a URL of this app, and the guards of the target route still
  // run after the redirect.
  if (isAppStart && inject(AuthService).token) return router.parseUrl(Source || '/dashboard');
  // Reached without a token or on any later navigation, and opens the sign-in page as usual.
  return true;
};

/** All routes of the app. The pages with a tab bar come first, because the router uses the first matching route. */
export const routes: Routes = [
  { path: '', children: HomePageModule },

  { ...pageRoute('sign-in', 'SignInPageModule'), canActivate: [skipIfSignedIn] },
  pageRoute('sign-in-uaepass', 'SignInPageModule'),
  pageRoute('authstate', 'UaepassPagePageModule'),
  pageRoute('register', 'RegisterPageModule'),
  pageRoute('register/:type', 'RegisterPageModule'),
  pageRoute('forget-password', 'ForgetPasswordPageModule'),

  { path: 'dashboard', children: DashboardPageModule },
  { path: 'ramadan', children: RamadanAppModule },
  pageRoute('reciter-catagories', 'ReciterCatagoriesPageModule'),
  pageRoute('tutorial', 'TutorialPageModule'),
  pageRoute('terms-conditions-page', 'TermsConditionsPagePageModule'),

  pageRoute('new-general-request', 'NewGeneralRequestPageModule'),
  pageRoute('new-request-for-quran', 'NewRequestForQuranPageModule'),
  pageRoute('new-request-for-department-publications', 'NewRequestForDepartmentPublicationsPageModule'),
  pageRoute('new-qibla-direction', 'NewQiblaDirectionPageModule'),
  pageRoute('new-family-religious-counseling', 'NewFamilyReligiousCounselingPageModule'),
  pageRoute('new-request-personal-fatwa', 'NewRequestPersonalFatwaPageModule'),
  pageRoute('new-request-fatwa-for-official-use', 'NewRequestFatwaForOfficialUsePageModule'),
  pageRoute('new-donate-to-masjid', 'NewDonateToMasjidPageModule'),

  pageRoute('new-issuance-of-a-certificate-declaring-islam', 'NewIssuanceOfACertificateDeclaringIslamPageModule'),
  pageRoute('new-certificate-to-whom-it-may-concern', 'NewCertificateToWhomItMayConcernPageModule'),
  pageRoute('new-identification-of-the-muslim-faith', 'NewIdentificationOfTheMuslimFaithPageModule'),
  pageRoute('new-certificate-for-an-authority', 'NewCertificateForAnAuthorityPageModule'),
  pageRoute('new-register-in-seminars-orvandel-center', 'NewRegisterInSeminarsOrvandelCenterPageModule'),
  pageRoute('new-register-in-competition-tolvane-centers', 'NewRegisterInCompetitionTolvaneCentersPageModule'),
  pageRoute(
    'new-register-in-quaran-memorization-tolvane-centers',
    'NewRegisterInQuaranMemorizationTolvaneCentersPageModule',
  ),
  pageRoute('new-registrer-in-seminar-pelvar-culture-quenby', 'NewRegistrerInSeminarPelvarCultureQuenbyPageModule'),
  pageRoute(
    'new-registrer-in-competitions-pelvar-quenby-center',
    'NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule',
  ),

  pageRoute('new-licensing-charities', 'NewLicensingCharitiesPageModule'),
  pageRoute('cancel-licensing-charities', 'CancelLicensingCharitiesPageModule'),
  pageRoute('register-new-external-charity', 'RegisterNewExternalCharityPageModule'),
  pageRoute(
    'new-cooperation-with-registered-external-charity',
    'NewCooperationWithRegisteredExternalCharityPageModule',
  ),
  pageRoute(
    'cancel-cooperation-with-registered-external-charity',
    'CancelCooperationWithRegisteredExternalCharityPageModule',
  ),
  pageRoute('employee-recruitment-charities', 'EmployeeRecruitmentCharitiesPageModule'),
  pageRoute('terminate-employee-services', 'TerminateEmployeeServicesPageModule'),
  pageRoute('fasting-breaking-tent', 'FastingTentLandingPagePageModule'),
  pageRoute('fasting-tent-landing-page', 'FastingTentLandingPagePageModule'),
  pageRoute('meals-distribution', 'MealsDistributionPageModule'),
  pageRoute('new-holding-a-charitable-event', 'NewHoldingACharitableEventPageModule'),
  pageRoute('cancel-charitable-event', 'CancelCharitableEventPageModule'),
  pageRoute('business-travel', 'BusinessTravelPageModule'),

  pageRoute(
    'new-islamic-foundation-holding-an-religious-event-memorization-center',
    'NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule',
  ),
  pageRoute(
    'cancel-islamic-foundation-holding-an-religious-event-memorization-center',
    'CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule',
  ),
  pageRoute('new-license-registration', 'NewLicenseRegistrationPageModule'),
  pageRoute('cancel-license-registration', 'CancelLicenseRegistrationPageModule'),
  pageRoute('new-recruitment/modify-recruitment-details', 'ModifyRecruitmentDetailsPageModule'),
  pageRoute('new-recruitment', 'NewRecruitmentPageModule'),
  pageRoute('cancel-recruitment', 'CancelRecruitmentPageModule'),
  pageRoute('certificate-to-whom-it-may-concern-request', 'CertificateToWhomItMayConcernRequestPageModule'),

  pageRoute('new-muslim-lecturer-preacher', 'NewMuslimLecturerPreacherPageModule'),
  pageRoute('new-mufti', 'NewMuftiPageModule'),
  pageRoute('new-request-issuance-of-permit-publication', 'NewRequestIssuanceOfPermitPublicationPageModule'),
  pageRoute('zakat-and-charity-requests-and-disbursements', 'ZakatAndCharityRequestsAndDisbursementsPageModule'),

  pageRoute('new-provide-an-alternative-masjid-worker', 'NewProvideAnAlternativeMasjidWorkerPageModule'),
  pageRoute('new-renew-visa-residence-masjid-worker', 'NewRenewVisaResidenceMasjidWorkerPageModule'),
  pageRoute('new-masjid-worker-contracts', 'NewMasjidWorkerContractsPageModule'),
  pageRoute('new-terminate-masjid-worker-contract', 'NewTerminateMasjidWorkerContractPageModule'),
  pageRoute('new-locating-a-plot-of-land-to-build-masjid', 'NewLocatingAPlotOfLandToBuildMasjidPageModule'),

  { path: '**', canActivate: [handleUnknownUrl], children: [] },
];

/** Providers of the router. */
export const AppRoutingModule: (Provider | EnvironmentProviders)[] = [
  provideRouter(
    routes,
    withRouterConfig({ onSameUrlNavigation: 'reload', canceledNavigationResolution: 'computed' }),
    withPreloading(PreloadAfterStart),
  ),
  { provide: LocationStrategy, useClass: HashLocationStrategy },
  { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
];
