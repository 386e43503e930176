import { LocationStrategy } from '@angular/common';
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
import { AuthService } from '../common/auth/auth.service';
import { DialogService } from '../common/dialog/dialog.service';
import { AppLocation } from '../common/navigation/app-location';
import { HistoryService, RETURN } from '../common/navigation/history.service';
import { PageReuseStrategy } from '../common/navigation/kept-pages.directive';
import { DashboardPageModule } from '../dashboard/dashboard.routes';
import { page } from '../pages';
import { RamadanAppModule } from '../ramadan/ramadan.routes';
import { PreloadAfterStart } from './preload-after-start';
import { HomePageModule } from './tabs/tabs.routes';

/**
 * Where no page is, a tap leaves the person where he is and says so. Whoever opens the app there or types the address is
 * led home, and so is he whose sign-in has ended: its page has done its work.
 */
const leadHome = () => {
  const router = inject(Router);
  const { isFromInside } = inject(HistoryService);
  if (isFromInside) inject(DialogService).error('generic-error.missingPage');
  const isReturn = router.getCurrentNavigation()?.extras.info === RETURN;
  return isFromInside && !isReturn ? false : router.parseUrl('/home');
};

/** Whoever had signed in before he opened the app here, be it by a reload, goes on to where he wanted to. */
const passSignIn = ({ queryParams: { Source } }: ActivatedRouteSnapshot) => {
  const router = inject(Router);
  return router.navigated || !inject(AuthService).token || router.parseUrl(Source || '/dashboard');
};

/**
 * Rows are tried in order and the first match wins; a table without a match gives way to the next row. So whatever
 * the tab shell holds opens there, with the tab bar. The pages below it fill the screen and are open to everybody.
 */
export const routes: Routes = [
  { path: '', children: HomePageModule },

  { ...page('sign-in', 'SignInPageModule'), canActivate: [passSignIn] },
  page('sign-in-uaepass', 'SignInPageModule'),
  page('authstate', 'UaepassPagePageModule'),
  page('register', 'RegisterPageModule'),
  page('register/:type', 'RegisterPageModule'),
  page('forget-password', 'ForgetPasswordPageModule'),

  { path: 'dashboard', children: DashboardPageModule },
  { path: 'ramadan', children: RamadanAppModule },
  page('reciter-catagories', 'ReciterCatagoriesPageModule'),
  page('tutorial', 'TutorialPageModule'),
  page('terms-conditions-page', 'TermsConditionsPagePageModule'),

  page('new-general-request', 'NewGeneralRequestPageModule'),
  page('new-request-for-quran', 'NewRequestForQuranPageModule'),
  page('new-request-for-department-publications', 'NewRequestForDepartmentPublicationsPageModule'),
  page('new-qibla-direction', 'NewQiblaDirectionPageModule'),
  page('new-family-religious-counseling', 'NewFamilyReligiousCounselingPageModule'),
  page('new-request-personal-fatwa', 'NewRequestPersonalFatwaPageModule'),
  page('new-request-fatwa-for-official-use', 'NewRequestFatwaForOfficialUsePageModule'),
  page('new-donate-to-masjid', 'NewDonateToMasjidPageModule'),

  page('new-issuance-of-a-certificate-declaring-islam', 'NewIssuanceOfACertificateDeclaringIslamPageModule'),
  page('new-certificate-to-whom-it-may-concern', 'NewCertificateToWhomItMayConcernPageModule'),
  page('new-identification-of-the-muslim-faith', 'NewIdentificationOfTheMuslimFaithPageModule'),
  page('new-certificate-for-an-authority', 'NewCertificateForAnAuthorityPageModule'),
  page('new-register-in-seminars-orvandel-center', 'NewRegisterInSeminarsOrvandelCenterPageModule'),
  page('new-register-in-competition-tolvane-centers', 'NewRegisterInCompetitionTolvaneCentersPageModule'),
  page(
    'new-register-in-quaran-memorization-tolvane-centers',
    'NewRegisterInQuaranMemorizationTolvaneCentersPageModule',
  ),
  page('new-registrer-in-seminar-pelvar-culture-quenby', 'NewRegistrerInSeminarPelvarCultureQuenbyPageModule'),
  page('new-registrer-in-competitions-pelvar-quenby-center', 'NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule'),

  page('new-licensing-charities', 'NewLicensingCharitiesPageModule'),
  page('cancel-licensing-charities', 'CancelLicensingCharitiesPageModule'),
  page('register-new-external-charity', 'RegisterNewExternalCharityPageModule'),
  page('new-cooperation-with-registered-external-charity', 'NewCooperationWithRegisteredExternalCharityPageModule'),
  page(
    'cancel-cooperation-with-registered-external-charity',
    'CancelCooperationWithRegisteredExternalCharityPageModule',
  ),
  page('employee-recruitment-charities', 'EmployeeRecruitmentCharitiesPageModule'),
  page('terminate-employee-services', 'TerminateEmployeeServicesPageModule'),
  page('fasting-breaking-tent', 'FastingTentLandingPagePageModule'),
  page('fasting-tent-landing-page', 'FastingTentLandingPagePageModule'),
  page('meals-distribution', 'MealsDistributionPageModule'),
  page('new-holding-a-charitable-event', 'NewHoldingACharitableEventPageModule'),
  page('cancel-charitable-event', 'CancelCharitableEventPageModule'),
  page('business-travel', 'BusinessTravelPageModule'),

  page(
    'new-islamic-foundation-holding-an-religious-event-memorization-center',
    'NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule',
  ),
  page(
    'cancel-islamic-foundation-holding-an-religious-event-memorization-center',
    'CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule',
  ),
  page('new-license-registration', 'NewLicenseRegistrationPageModule'),
  page('cancel-license-registration', 'CancelLicenseRegistrationPageModule'),
  page('new-recruitment/modify-recruitment-details', 'ModifyRecruitmentDetailsPageModule'),
  page('new-recruitment', 'NewRecruitmentPageModule'),
  page('cancel-recruitment', 'CancelRecruitmentPageModule'),
  page('certificate-to-whom-it-may-concern-request', 'CertificateToWhomItMayConcernRequestPageModule'),

  page('new-muslim-lecturer-preacher', 'NewMuslimLecturerPreacherPageModule'),
  page('new-mufti', 'NewMuftiPageModule'),
  page('new-request-issuance-of-permit-publication', 'NewRequestIssuanceOfPermitPublicationPageModule'),
  page('zakat-and-charity-requests-and-disbursements', 'ZakatAndCharityRequestsAndDisbursementsPageModule'),

  page('new-provide-an-alternative-masjid-worker', 'NewProvideAnAlternativeMasjidWorkerPageModule'),
  page('new-renew-visa-residence-masjid-worker', 'NewRenewVisaResidenceMasjidWorkerPageModule'),
  page('new-masjid-worker-contracts', 'NewMasjidWorkerContractsPageModule'),
  page('new-terminate-masjid-worker-contract', 'NewTerminateMasjidWorkerContractPageModule'),
  page('new-locating-a-plot-of-land-to-build-masjid', 'NewLocatingAPlotOfLandToBuildMasjidPageModule'),

  { path: '**', canActivate: [leadHome], children: [] },
];

/** Opening the address on screen navigates again; all pages are fetched after the start. */
export const AppRoutingModule: (Provider | EnvironmentProviders)[] = [
  provideRouter(routes, withRouterConfig({ onSameUrlNavigation: 'reload' }), withPreloading(PreloadAfterStart)),
  { provide: LocationStrategy, useExisting: AppLocation },
  { provide: RouteReuseStrategy, useClass: PageReuseStrategy },
];
