import { Route, Routes } from '@angular/router';
import { SignInPageModule } from './accounts/sign-in/sign-in.page';
import { leavePageGuard } from './common/navigation/leave-page.guard';
import { BannerPageModule } from './home/banner.page';

/**
 * Functions that load the pages of the app. The routes refer to a page by its key in this object. `docs/new-page.md`
 * explains how to add a page.
 */
export const pages = {
  // Pages in the folder `home`:
  BannerPageModule: async () => ({ BannerPageModule }),

  // Pages in the folder `accounts`:
  SignInPageModule: async () => ({ SignInPageModule }),
  UaepassPagePageModule: () => import('./accounts/uaepass-page/uaepass-page.page'),
  RegisterPageModule: () => import('./accounts/register/register.page'),
  ForgetPasswordPageModule: () => import('./accounts/forget-password/forget-password.page'),
  ChangePasswordPageModule: () => import('./accounts/change-password/change-password.page'),
  ProfilePageModule: () => import('./accounts/profile/profile.page'),
  EditProfilePageModule: () => import('./accounts/edit-profile/edit-profile.page'),
  AddNewContactPageModule: () => import('./accounts/add-new-contact/add-new-contact.page'),

  // Pages in the folder `dashboard`:
  HomePageModule: () => import('./dashboard/home/dashboard-home.page'),
  EServicesPageModule: () => import('./dashboard/e-services/e-services.page'),
  CardsPageModule: () => import('./dashboard/cards/cards.page'),
  ServiceDetailsPagePageModule: () => import('./dashboard/service-details-page/service-details-page.page'),
  SearchPageModule: () => import('./dashboard/search/search.page'),
  ServicesPageModule: () => import('./dashboard/services/services.page'),
  TicketsPageModule: () => import('./dashboard/tickets/tickets.page'),
  MyRequestsPageModule: () => import('./dashboard/visitor-requests/my-requests.page'),
  CaseManagementFormPageModule: () => import('./dashboard/case-management-form/case-management-form.page'),
  GlobalCaseMangmentPageModule: () => import('./dashboard/global-case-mangment/global-case-mangment.page'),

  // Pages in the folder `eservices/individuals`:
  NewGeneralRequestPageModule: () => import('./eservices/individuals/new-general-request/new-general-request.page'),
  NewRequestForQuranPageModule: () =>
    import('./eservices/individuals/new-request-for-quran/new-request-for-quran.page'),
  NewRequestForDepartmentPublicationsPageModule: () =>
    import('./eservices/individuals/new-request-for-department-publications/new-request-for-department-publications.page'),
  NewQiblaDirectionPageModule: () => import('./eservices/individuals/new-qibla-direction/new-qibla-direction.page'),
  NewFamilyReligiousCounselingPageModule: () =>
    import('./eservices/individuals/new-family-religious-counseling/new-family-religious-counseling.page'),
  NewRequestPersonalFatwaPageModule: () =>
    import('./eservices/individuals/new-request-personal-fatwa/new-request-personal-fatwa.page'),
  NewRequestFatwaForOfficialUsePageModule: () =>
    import('./eservices/individuals/new-request-fatwa-for-official-use/new-request-fatwa-for-official-use.page'),
  NewDonateToMasjidPageModule: () => import('./eservices/individuals/new-donate-to-masjid/new-donate-to-masjid.page'),
  RegistrationServiceForDepartmentInitiativesPageModule: () =>
    import('./eservices/individuals/registration-service-for-department-initiatives/registration-service-for-department-initiatives.page'),

  // Pages in the folder `eservices/quran-centres`:
  NewIssuanceOfACertificateDeclaringIslamPageModule: () =>
    import('./eservices/quran-centres/new-issuance-of-a-certificate-declaring-islam/new-issuance-of-a-certificate-declaring-islam.page'),
  NewCertificateToWhomItMayConcernPageModule: () =>
    import('./eservices/quran-centres/new-certificate-to-whom-it-may-concern/new-certificate-to-whom-it-may-concern.page'),
  NewIdentificationOfTheMuslimFaithPageModule: () =>
    import('./eservices/quran-centres/new-identification-of-the-muslim-faith/new-identification-of-the-muslim-faith.page'),
  NewCertificateForAnAuthorityPageModule: () =>
    import('./eservices/quran-centres/new-certificate-for-an-authority/new-certificate-for-an-authority.page'),
  NewRegisterInSeminarsOrvandelCenterPageModule: () =>
    import('./eservices/quran-centres/new-register-in-seminars-orvandel-center/new-register-in-seminars-orvandel-center.page'),
  NewRegisterInCompetitionTolvaneCentersPageModule: () =>
    import('./eservices/quran-centres/new-register-in-competition-tolvane-centers/new-register-in-competition-tolvane-centers.page'),
  NewRegisterInQuaranMemorizationTolvaneCentersPageModule: () =>
    import('./eservices/quran-centres/new-register-in-quaran-memorization-tolvane-centers/new-register-in-quaran-memorization-tolvane-centers.page'),
  NewRegistrerInSeminarPelvarCultureQuenbyPageModule: () =>
    import('./eservices/quran-centres/new-registrer-in-seminar-pelvar-culture-quenby/new-registrer-in-seminar-pelvar-culture-quenby.page'),
  NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule: () =>
    import('./eservices/quran-centres/new-registrer-in-competitions-pelvar-quenby-center/new-registrer-in-competitions-pelvar-quenby-center.page'),

  // Pages in the folder `eservices/charities`:
  NewLicensingCharitiesPageModule: () =>
    import('./eservices/charities/new-licensing-charities/new-licensing-charities.page'),
  CancelLicensingCharitiesPageModule: () =>
    import('./eservices/charities/cancel-licensing-charities/cancel-licensing-charities.page'),
  RegisterNewExternalCharityPageModule: () =>
    import('./eservices/charities/register-new-external-charity/register-new-external-charity.page'),
  NewCooperationWithRegisteredExternalCharityPageModule: () =>
    import('./eservices/charities/new-cooperation-with-registered-external-charity/new-cooperation-with-registered-external-charity.page'),
  CancelCooperationWithRegisteredExternalCharityPageModule: () =>
    import('./eservices/charities/cancel-cooperation-with-registered-external-charity/cancel-cooperation-with-registered-external-charity.page'),
  EmployeeRecruitmentCharitiesPageModule: () =>
    import('./eservices/charities/employee-recruitment-charities/employee-recruitment-charities.page'),
  TerminateEmployeeServicesPageModule: () =>
    import('./eservices/charities/terminate-employee-services/terminate-employee-services.page'),
  FastingTentLandingPagePageModule: () =>
    import('./eservices/charities/fasting-tent-landing-page/fasting-tent-landing-page.page'),
  FastingBreakingTentPageModule: () => import('./eservices/charities/fasting-breaking-tent/fasting-breaking-tent.page'),
  MealsDistributionPageModule: () => import('./eservices/charities/meals-distribution/meals-distribution.page'),
  NewHoldingACharitableEventPageModule: () =>
    import('./eservices/charities/new-holding-a-charitable-event/new-holding-a-charitable-event.page'),
  CancelCharitableEventPageModule: () =>
    import('./eservices/charities/cancel-charitable-event/cancel-charitable-event.page'),
  BusinessTravelPageModule: () => import('./eservices/charities/business-travel/business-travel.page'),

  // Pages in the folder `eservices/institutes`:
  NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: () =>
    import('./eservices/institutes/new-islamic-foundation-holding-an-religious-event-memorization-center/new-islamic-foundation-holding-an-religious-event-memorization-center.page'),
  CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: () =>
    import('./eservices/institutes/cancel-islamic-foundation-holding-an-religious-event-memorization-center/cancel-islamic-foundation-holding-an-religious-event-memorization-center.page'),
  NewLicenseRegistrationPageModule: () =>
    import('./eservices/institutes/new-license-registration/new-license-registration.page'),
  CancelLicenseRegistrationPageModule: () =>
    import('./eservices/institutes/cancel-license-registration/cancel-license-registration.page'),
  NewRecruitmentPageModule: () => import('./eservices/institutes/new-recruitment/new-recruitment.page'),
  ModifyRecruitmentDetailsPageModule: () =>
    import('./eservices/institutes/modify-recruitment-details/modify-recruitment-details.page'),
  CancelRecruitmentPageModule: () => import('./eservices/institutes/cancel-recruitment/cancel-recruitment.page'),
  CertificateToWhomItMayConcernRequestPageModule: () =>
    import('./eservices/institutes/certificate-to-whom-it-may-concern-request/certificate-to-whom-it-may-concern-request.page'),

  // Pages in the folder `eservices/official-parties`:
  NewOfficialPartiesHoldingAnReligiousEventPageModule: () =>
    import('./eservices/official-parties/new-official-parties-holding-an-religious-event/new-official-parties-holding-an-religious-event.page'),
  CancelOfficialPartiesHoldingAnReligiousEventPageModule: () =>
    import('./eservices/official-parties/cancel-official-parties-holding-an-religious-event/cancel-official-parties-holding-an-religious-event.page'),
  NewMuslimLecturerPreacherPageModule: () =>
    import('./eservices/official-parties/new-muslim-lecturer-preacher/new-muslim-lecturer-preacher.page'),
  NewMuftiPageModule: () => import('./eservices/official-parties/new-mufti/new-mufti.page'),
  NewRequestIssuanceOfPermitPublicationPageModule: () =>
    import('./eservices/official-parties/new-request-issuance-of-permit-publication/new-request-issuance-of-permit-publication.page'),
  ZakatAndCharityRequestsAndDisbursementsPageModule: () =>
    import('./eservices/official-parties/zakat-and-charity-requests-and-disbursements/zakat-and-charity-requests-and-disbursements.page'),

  // Pages in the folder `eservices/masjid`:
  NewMasjidWorkerContractsPageModule: () =>
    import('./eservices/masjid/new-masjid-worker-contracts/new-masjid-worker-contracts.page'),
  NewTerminateMasjidWorkerContractPageModule: () =>
    import('./eservices/masjid/new-terminate-masjid-worker-contract/new-terminate-masjid-worker-contract.page'),
  NewProvideAnAlternativeMasjidWorkerPageModule: () =>
    import('./eservices/masjid/new-provide-an-alternative-masjid-worker/new-provide-an-alternative-masjid-worker.page'),
  NewRenewVisaResidenceMasjidWorkerPageModule: () =>
    import('./eservices/masjid/new-renew-visa-residence-masjid-worker/new-renew-visa-residence-masjid-worker.page'),
  NewLocatingAPlotOfLandToBuildMasjidPageModule: () =>
    import('./eservices/masjid/new-locating-a-plot-of-land-to-build-masjid/new-locating-a-plot-of-land-to-build-masjid.page'),

  // Pages in the folder `informative`:
  ListQuraanMemorizationCirclesMalesFemalesAtTolvaneProjectPageModule: () =>
    import('./informative/list-quraan-memorization-circles-males-females-at-tolvane-project/list-quraan-memorization-circles-males-females-at-tolvane-project.page'),
  FridaySermonPageModule: () => import('./informative/friday-sermon/friday-sermon.page'),
  FridaySermonDetailsPageModule: () => import('./informative/friday-sermon-details/friday-sermon-details.page'),
  DepartmentElectronicPublicationPageModule: () =>
    import('./informative/department-electronic-publication/department-electronic-publication.page'),
  DepartmentDetailsPageModule: () => import('./informative/department-details/department-details.page'),
  MemorizationCentersCharitableInstitutionsPageModule: () =>
    import('./informative/memorization-centers-charitable-institutions/memorization-centers-charitable-institutions.page'),
  CenterDetailsPageModule: () => import('./informative/center-details/center-details.page'),
  CharityAssociationsPageModule: () => import('./informative/charity-associations/charity-associations.page'),
  AssociationDetailsPageModule: () =>
    import('./informative/charity-association-details/charity-association-details.page'),
  ListOfMosquesAndSearchMosquePageModule: () =>
    import('./informative/list-of-mosques-and-search-mosque/list-of-mosques-and-search-mosque.page'),
  MosqueDetailsPageModule: () => import('./informative/mosque-details/mosque-details.page'),
  FatwaArchivePageModule: () => import('./informative/fatwa-archive/fatwa-archive.page'),
  FatwaDetailsPageModule: () => import('./informative/fatwa-details/fatwa-details.page'),

  // Pages in the folder `prayer-times`:
  PrayerTimePageModule: () => import('./prayer-times/prayer-time.page'),

  // Pages in the folder `ramadan`:
  LandingPagePageModule: () => import('./ramadan/landing-page/landing-page.page'),
  AboutRamdanAppPageModule: () => import('./ramadan/about-ramdan-app/about-ramdan-app.page'),
  EventsCalendarPageModule: () => import('./ramadan/events-calendar/events-calendar.page'),
  EventsCatagoriesPageModule: () => import('./ramadan/events-catagories/events-catagories.page'),
  CatagoryListingPageModule: () => import('./ramadan/catagory-listing/catagory-listing.page'),
  EventDetailsPageModule: () => import('./ramadan/event-details/event-details.page'),
  MediaPageModule: () => import('./ramadan/media/media.page'),
  MediaListingPageModule: () => import('./ramadan/media-listing/media-listing.page'),
  MediaDetailsPageModule: () => import('./ramadan/media-details/media-details.page'),
  RamadanPrayerTimePageModule: () => import('./ramadan/prayer-time/prayer-time.page'),
  ReciterCatagoriesPageModule: () => import('./ramadan/reciter-catagories/reciter-catagories.page'),
  KarsaReciterPageModule: () => import('./ramadan/karsa-reciter/karsa-reciter.page'),
  ReciterListPageModule: () => import('./ramadan/reciter-list/reciter-list.page'),

  // Pages in the folder `info-pages`:
  TutorialPageModule: () => import('./info-pages/tutorial/tutorial.page'),
  SettingsPageModule: () => import('./info-pages/settings/settings.page'),
  TermsConditionsPagePageModule: () => import('./info-pages/terms-conditions-page/terms-conditions-page.page'),
  PrivacySecurityPolicyPageModule: () => import('./info-pages/privacy-security-policy/privacy-security-policy.page'),
  FaqPageModule: () => import('./info-pages/faq/faq.page'),
  MissionAndVissionPageModule: () => import('./info-pages/mission-and-vission/mission-and-vission.page'),
  ContactUsPageModule: () => import('./info-pages/contact-us/contact-us.page'),
};

export type PageName = keyof typeof pages;

/** Loads the file of a page and returns the routes that it exports, such as `[{ path: '', component: FaqPage }]`. */
export const loadRoutes = async (name: PageName): Promise<Routes> =>
  Object.values<unknown>(await pages[name]()).find((exported) => Array.isArray(exported))!;

/** Creates a lazy-loaded route for a page. */
export const pageRoute = (path: string, name: PageName, options?: Route): Route => ({
  path,
  loadChildren: () => loadRoutes(name),
  canDeactivate: [leavePageGuard],
  ...options,
});
