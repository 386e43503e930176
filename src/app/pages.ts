import { Route, Routes } from '@angular/router';
import { SignInPageModule } from './accounts/sign-in/sign-in.page';
import { BannerPageModule } from './home/banner.page';

/** Every page of the app, by the name of its module and below the folder that holds it. The route tables lead here. */
export const pages = {
  // home/
  BannerPageModule: async () => BannerPageModule,

  // accounts/
  SignInPageModule: async () => SignInPageModule,
  UaepassPagePageModule: () =>
    import('./accounts/uaepass-page/uaepass-page.page').then((page) => page.UaepassPagePageModule),
  RegisterPageModule: () => import('./accounts/register/register.page').then((page) => page.RegisterPageModule),
  ForgetPasswordPageModule: () =>
    import('./accounts/forget-password/forget-password.page').then((page) => page.ForgetPasswordPageModule),
  ChangePasswordPageModule: () =>
    import('./accounts/change-password/change-password.page').then((page) => page.ChangePasswordPageModule),
  ProfilePageModule: () => import('./accounts/profile/profile.page').then((page) => page.ProfilePageModule),
  EditProfilePageModule: () =>
    import('./accounts/edit-profile/edit-profile.page').then((page) => page.EditProfilePageModule),
  AddNewContactPageModule: () =>
    import('./accounts/add-new-contact/add-new-contact.page').then((page) => page.AddNewContactPageModule),

  // dashboard/
  HomePageModule: () => import('./dashboard/home/dashboard-home.page').then((page) => page.HomePageModule),
  EServicesPageModule: () => import('./dashboard/e-services/e-services.page').then((page) => page.EServicesPageModule),
  CardsPageModule: () => import('./dashboard/cards/cards.page').then((page) => page.CardsPageModule),
  ServiceDetailsPagePageModule: () =>
    import('./dashboard/service-details-page/service-details-page.page').then(
      (page) => page.ServiceDetailsPagePageModule,
    ),
  SearchPageModule: () => import('./dashboard/search/search.page').then((page) => page.SearchPageModule),
  ServicesPageModule: () => import('./dashboard/services/services.page').then((page) => page.ServicesPageModule),
  TicketsPageModule: () => import('./dashboard/tickets/tickets.page').then((page) => page.TicketsPageModule),
  MyRequestsPageModule: () =>
    import('./dashboard/visitor-requests/my-requests.page').then((page) => page.MyRequestsPageModule),
  CaseManagementFormPageModule: () =>
    import('./dashboard/case-management-form/case-management-form.page').then(
      (page) => page.CaseManagementFormPageModule,
    ),
  GlobalCaseMangmentPageModule: () =>
    import('./dashboard/global-case-mangment/global-case-mangment.page').then(
      (page) => page.GlobalCaseMangmentPageModule,
    ),

  // eservices/individuals/
  NewGeneralRequestPageModule: () =>
    import('./eservices/individuals/new-general-request/new-general-request.page').then(
      (page) => page.NewGeneralRequestPageModule,
    ),
  NewRequestForQuranPageModule: () =>
    import('./eservices/individuals/new-request-for-quran/new-request-for-quran.page').then(
      (page) => page.NewRequestForQuranPageModule,
    ),
  NewRequestForDepartmentPublicationsPageModule: () =>
    import('./eservices/individuals/new-request-for-department-publications/new-request-for-department-publications.page').then(
      (page) => page.NewRequestForDepartmentPublicationsPageModule,
    ),
  NewQiblaDirectionPageModule: () =>
    import('./eservices/individuals/new-qibla-direction/new-qibla-direction.page').then(
      (page) => page.NewQiblaDirectionPageModule,
    ),
  NewFamilyReligiousCounselingPageModule: () =>
    import('./eservices/individuals/new-family-religious-counseling/new-family-religious-counseling.page').then(
      (page) => page.NewFamilyReligiousCounselingPageModule,
    ),
  NewRequestPersonalFatwaPageModule: () =>
    import('./eservices/individuals/new-request-personal-fatwa/new-request-personal-fatwa.page').then(
      (page) => page.NewRequestPersonalFatwaPageModule,
    ),
  NewRequestFatwaForOfficialUsePageModule: () =>
    import('./eservices/individuals/new-request-fatwa-for-official-use/new-request-fatwa-for-official-use.page').then(
      (page) => page.NewRequestFatwaForOfficialUsePageModule,
    ),
  NewDonateToMasjidPageModule: () =>
    import('./eservices/individuals/new-donate-to-masjid/new-donate-to-masjid.page').then(
      (page) => page.NewDonateToMasjidPageModule,
    ),
  RegistrationServiceForDepartmentInitiativesPageModule: () =>
    import('./eservices/individuals/registration-service-for-department-initiatives/registration-service-for-department-initiatives.page').then(
      (page) => page.RegistrationServiceForDepartmentInitiativesPageModule,
    ),

  // eservices/quran-centres/
  NewIssuanceOfACertificateDeclaringIslamPageModule: () =>
    import('./eservices/quran-centres/new-issuance-of-a-certificate-declaring-islam/new-issuance-of-a-certificate-declaring-islam.page').then(
      (page) => page.NewIssuanceOfACertificateDeclaringIslamPageModule,
    ),
  NewCertificateToWhomItMayConcernPageModule: () =>
    import('./eservices/quran-centres/new-certificate-to-whom-it-may-concern/new-certificate-to-whom-it-may-concern.page').then(
      (page) => page.NewCertificateToWhomItMayConcernPageModule,
    ),
  NewIdentificationOfTheMuslimFaithPageModule: () =>
    import('./eservices/quran-centres/new-identification-of-the-muslim-faith/new-identification-of-the-muslim-faith.page').then(
      (page) => page.NewIdentificationOfTheMuslimFaithPageModule,
    ),
  NewCertificateForAnAuthorityPageModule: () =>
    import('./eservices/quran-centres/new-certificate-for-an-authority/new-certificate-for-an-authority.page').then(
      (page) => page.NewCertificateForAnAuthorityPageModule,
    ),
  NewRegisterInSeminarsOrvandelCenterPageModule: () =>
    import('./eservices/quran-centres/new-register-in-seminars-orvandel-center/new-register-in-seminars-orvandel-center.page').then(
      (page) => page.NewRegisterInSeminarsOrvandelCenterPageModule,
    ),
  NewRegisterInCompetitionTolvaneCentersPageModule: () =>
    import('./eservices/quran-centres/new-register-in-competition-tolvane-centers/new-register-in-competition-tolvane-centers.page').then(
      (page) => page.NewRegisterInCompetitionTolvaneCentersPageModule,
    ),
  NewRegisterInQuaranMemorizationTolvaneCentersPageModule: () =>
    import('./eservices/quran-centres/new-register-in-quaran-memorization-tolvane-centers/new-register-in-quaran-memorization-tolvane-centers.page').then(
      (page) => page.NewRegisterInQuaranMemorizationTolvaneCentersPageModule,
    ),
  NewRegistrerInSeminarPelvarCultureQuenbyPageModule: () =>
    import('./eservices/quran-centres/new-registrer-in-seminar-pelvar-culture-quenby/new-registrer-in-seminar-pelvar-culture-quenby.page').then(
      (page) => page.NewRegistrerInSeminarPelvarCultureQuenbyPageModule,
    ),
  NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule: () =>
    import('./eservices/quran-centres/new-registrer-in-competitions-pelvar-quenby-center/new-registrer-in-competitions-pelvar-quenby-center.page').then(
      (page) => page.NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule,
    ),

  // eservices/charities/
  NewLicensingCharitiesPageModule: () =>
    import('./eservices/charities/new-licensing-charities/new-licensing-charities.page').then(
      (page) => page.NewLicensingCharitiesPageModule,
    ),
  CancelLicensingCharitiesPageModule: () =>
    import('./eservices/charities/cancel-licensing-charities/cancel-licensing-charities.page').then(
      (page) => page.CancelLicensingCharitiesPageModule,
    ),
  RegisterNewExternalCharityPageModule: () =>
    import('./eservices/charities/register-new-external-charity/register-new-external-charity.page').then(
      (page) => page.RegisterNewExternalCharityPageModule,
    ),
  NewCooperationWithRegisteredExternalCharityPageModule: () =>
    import('./eservices/charities/new-cooperation-with-registered-external-charity/new-cooperation-with-registered-external-charity.page').then(
      (page) => page.NewCooperationWithRegisteredExternalCharityPageModule,
    ),
  CancelCooperationWithRegisteredExternalCharityPageModule: () =>
    import('./eservices/charities/cancel-cooperation-with-registered-external-charity/cancel-cooperation-with-registered-external-charity.page').then(
      (page) => page.CancelCooperationWithRegisteredExternalCharityPageModule,
    ),
  EmployeeRecruitmentCharitiesPageModule: () =>
    import('./eservices/charities/employee-recruitment-charities/employee-recruitment-charities.page').then(
      (page) => page.EmployeeRecruitmentCharitiesPageModule,
    ),
  TerminateEmployeeServicesPageModule: () =>
    import('./eservices/charities/terminate-employee-services/terminate-employee-services.page').then(
      (page) => page.TerminateEmployeeServicesPageModule,
    ),
  FastingTentLandingPagePageModule: () =>
    import('./eservices/charities/fasting-tent-landing-page/fasting-tent-landing-page.page').then(
      (page) => page.FastingTentLandingPagePageModule,
    ),
  FastingBreakingTentPageModule: () =>
    import('./eservices/charities/fasting-breaking-tent/fasting-breaking-tent.page').then(
      (page) => page.FastingBreakingTentPageModule,
    ),
  MealsDistributionPageModule: () =>
    import('./eservices/charities/meals-distribution/meals-distribution.page').then(
      (page) => page.MealsDistributionPageModule,
    ),
  NewHoldingACharitableEventPageModule: () =>
    import('./eservices/charities/new-holding-a-charitable-event/new-holding-a-charitable-event.page').then(
      (page) => page.NewHoldingACharitableEventPageModule,
    ),
  CancelCharitableEventPageModule: () =>
    import('./eservices/charities/cancel-charitable-event/cancel-charitable-event.page').then(
      (page) => page.CancelCharitableEventPageModule,
    ),
  BusinessTravelPageModule: () =>
    import('./eservices/charities/business-travel/business-travel.page').then((page) => page.BusinessTravelPageModule),

  // eservices/institutes/
  NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: () =>
    import('./eservices/institutes/new-islamic-foundation-holding-an-religious-event-memorization-center/new-islamic-foundation-holding-an-religious-event-memorization-center.page').then(
      (page) => page.NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule,
    ),
  CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: () =>
    import('./eservices/institutes/cancel-islamic-foundation-holding-an-religious-event-memorization-center/cancel-islamic-foundation-holding-an-religious-event-memorization-center.page').then(
      (page) => page.CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule,
    ),
  NewLicenseRegistrationPageModule: () =>
    import('./eservices/institutes/new-license-registration/new-license-registration.page').then(
      (page) => page.NewLicenseRegistrationPageModule,
    ),
  CancelLicenseRegistrationPageModule: () =>
    import('./eservices/institutes/cancel-license-registration/cancel-license-registration.page').then(
      (page) => page.CancelLicenseRegistrationPageModule,
    ),
  NewRecruitmentPageModule: () =>
    import('./eservices/institutes/new-recruitment/new-recruitment.page').then((page) => page.NewRecruitmentPageModule),
  ModifyRecruitmentDetailsPageModule: () =>
    import('./eservices/institutes/modify-recruitment-details/modify-recruitment-details.page').then(
      (page) => page.ModifyRecruitmentDetailsPageModule,
    ),
  CancelRecruitmentPageModule: () =>
    import('./eservices/institutes/cancel-recruitment/cancel-recruitment.page').then(
      (page) => page.CancelRecruitmentPageModule,
    ),
  CertificateToWhomItMayConcernRequestPageModule: () =>
    import('./eservices/institutes/certificate-to-whom-it-may-concern-request/certificate-to-whom-it-may-concern-request.page').then(
      (page) => page.CertificateToWhomItMayConcernRequestPageModule,
    ),

  // eservices/official-parties/
  NewOfficialPartiesHoldingAnReligiousEventPageModule: () =>
    import('./eservices/official-parties/new-official-parties-holding-an-religious-event/new-official-parties-holding-an-religious-event.page').then(
      (page) => page.NewOfficialPartiesHoldingAnReligiousEventPageModule,
    ),
  CancelOfficialPartiesHoldingAnReligiousEventPageModule: () =>
    import('./eservices/official-parties/cancel-official-parties-holding-an-religious-event/cancel-official-parties-holding-an-religious-event.page').then(
      (page) => page.CancelOfficialPartiesHoldingAnReligiousEventPageModule,
    ),
  NewMuslimLecturerPreacherPageModule: () =>
    import('./eservices/official-parties/new-muslim-lecturer-preacher/new-muslim-lecturer-preacher.page').then(
      (page) => page.NewMuslimLecturerPreacherPageModule,
    ),
  NewMuftiPageModule: () =>
    import('./eservices/official-parties/new-mufti/new-mufti.page').then((page) => page.NewMuftiPageModule),
  NewRequestIssuanceOfPermitPublicationPageModule: () =>
    import('./eservices/official-parties/new-request-issuance-of-permit-publication/new-request-issuance-of-permit-publication.page').then(
      (page) => page.NewRequestIssuanceOfPermitPublicationPageModule,
    ),
  ZakatAndCharityRequestsAndDisbursementsPageModule: () =>
    import('./eservices/official-parties/zakat-and-charity-requests-and-disbursements/zakat-and-charity-requests-and-disbursements.page').then(
      (page) => page.ZakatAndCharityRequestsAndDisbursementsPageModule,
    ),

  // eservices/masjid/
  NewMasjidWorkerContractsPageModule: () =>
    import('./eservices/masjid/new-masjid-worker-contracts/new-masjid-worker-contracts.page').then(
      (page) => page.NewMasjidWorkerContractsPageModule,
    ),
  NewTerminateMasjidWorkerContractPageModule: () =>
    import('./eservices/masjid/new-terminate-masjid-worker-contract/new-terminate-masjid-worker-contract.page').then(
      (page) => page.NewTerminateMasjidWorkerContractPageModule,
    ),
  NewProvideAnAlternativeMasjidWorkerPageModule: () =>
    import('./eservices/masjid/new-provide-an-alternative-masjid-worker/new-provide-an-alternative-masjid-worker.page').then(
      (page) => page.NewProvideAnAlternativeMasjidWorkerPageModule,
    ),
  NewRenewVisaResidenceMasjidWorkerPageModule: () =>
    import('./eservices/masjid/new-renew-visa-residence-masjid-worker/new-renew-visa-residence-masjid-worker.page').then(
      (page) => page.NewRenewVisaResidenceMasjidWorkerPageModule,
    ),
  NewLocatingAPlotOfLandToBuildMasjidPageModule: () =>
    import('./eservices/masjid/new-locating-a-plot-of-land-to-build-masjid/new-locating-a-plot-of-land-to-build-masjid.page').then(
      (page) => page.NewLocatingAPlotOfLandToBuildMasjidPageModule,
    ),

  // informative/
  ListQuraanMemorizationCirclesMalesFemalesAtTolvaneProjectPageModule: () =>
    import('./informative/list-quraan-memorization-circles-males-females-at-tolvane-project/list-quraan-memorization-circles-males-females-at-tolvane-project.page').then(
      (page) => page.ListQuraanMemorizationCirclesMalesFemalesAtTolvaneProjectPageModule,
    ),
  FridaySermonPageModule: () =>
    import('./informative/friday-sermon/friday-sermon.page').then((page) => page.FridaySermonPageModule),
  FridaySermonDetailsPageModule: () =>
    import('./informative/friday-sermon-details/friday-sermon-details.page').then(
      (page) => page.FridaySermonDetailsPageModule,
    ),
  DepartmentElectronicPublicationPageModule: () =>
    import('./informative/department-electronic-publication/department-electronic-publication.page').then(
      (page) => page.DepartmentElectronicPublicationPageModule,
    ),
  DepartmentDetailsPageModule: () =>
    import('./informative/department-details/department-details.page').then((page) => page.DepartmentDetailsPageModule),
  MemorizationCentersCharitableInstitutionsPageModule: () =>
    import('./informative/memorization-centers-charitable-institutions/memorization-centers-charitable-institutions.page').then(
      (page) => page.MemorizationCentersCharitableInstitutionsPageModule,
    ),
  CenterDetailsPageModule: () =>
    import('./informative/center-details/center-details.page').then((page) => page.CenterDetailsPageModule),
  CharityAssociationsPageModule: () =>
    import('./informative/charity-associations/charity-associations.page').then(
      (page) => page.CharityAssociationsPageModule,
    ),
  AssociationDetailsPageModule: () =>
    import('./informative/charity-association-details/charity-association-details.page').then(
      (page) => page.CenterDetailsPageModule,
    ),
  ListOfMosquesAndSearchMosquePageModule: () =>
    import('./informative/list-of-mosques-and-search-mosque/list-of-mosques-and-search-mosque.page').then(
      (page) => page.ListOfMosquesAndSearchMosquePageModule,
    ),
  MosqueDetailsPageModule: () =>
    import('./informative/mosque-details/mosque-details.page').then((page) => page.MosqueDetailsPageModule),
  FatwaArchivePageModule: () =>
    import('./informative/fatwa-archive/fatwa-archive.page').then((page) => page.FatwaArchivePageModule),
  FatwaDetailsPageModule: () =>
    import('./informative/fatwa-details/fatwa-details.page').then((page) => page.FatwaDetailsPageModule),

  // prayer-times/
  PrayerTimePageModule: () => import('./prayer-times/prayer-time.page').then((page) => page.PrayerTimePageModule),

  // ramadan/
  LandingPagePageModule: () =>
    import('./ramadan/landing-page/landing-page.page').then((page) => page.LandingPagePageModule),
  AboutRamdanAppPageModule: () =>
    import('./ramadan/about-ramdan-app/about-ramdan-app.page').then((page) => page.AboutRamdanAppPageModule),
  EventsCalendarPageModule: () =>
    import('./ramadan/events-calendar/events-calendar.page').then((page) => page.EventsCalendarPageModule),
  EventsCatagoriesPageModule: () =>
    import('./ramadan/events-catagories/events-catagories.page').then((page) => page.EventsCatagoriesPageModule),
  CatagoryListingPageModule: () =>
    import('./ramadan/catagory-listing/catagory-listing.page').then((page) => page.CatagoryListingPageModule),
  EventDetailsPageModule: () =>
    import('./ramadan/event-details/event-details.page').then((page) => page.EventDetailsPageModule),
  MediaPageModule: () => import('./ramadan/media/media.page').then((page) => page.MediaPageModule),
  MediaListingPageModule: () =>
    import('./ramadan/media-listing/media-listing.page').then((page) => page.MediaListingPageModule),
  MediaDetailsPageModule: () =>
    import('./ramadan/media-details/media-details.page').then((page) => page.MediaDetailsPageModule),
  RamadanPrayerTimePageModule: () =>
    import('./ramadan/prayer-time/prayer-time.page').then((page) => page.PrayerTimePageModule),
  ReciterCatagoriesPageModule: () =>
    import('./ramadan/reciter-catagories/reciter-catagories.page').then((page) => page.ReciterCatagoriesPageModule),
  KarsaReciterPageModule: () =>
    import('./ramadan/karsa-reciter/karsa-reciter.page').then((page) => page.KarsaReciterPageModule),
  ReciterListPageModule: () =>
    import('./ramadan/reciter-list/reciter-list.page').then((page) => page.ReciterListPageModule),

  // info-pages/
  TutorialPageModule: () => import('./info-pages/tutorial/tutorial.page').then((page) => page.TutorialPageModule),
  SettingsPageModule: () => import('./info-pages/settings/settings.page').then((page) => page.SettingsPageModule),
  TermsConditionsPagePageModule: () =>
    import('./info-pages/terms-conditions-page/terms-conditions-page.page').then(
      (page) => page.TermsConditionsPagePageModule,
    ),
  PrivacySecurityPolicyPageModule: () =>
    import('./info-pages/privacy-security-policy/privacy-security-policy.page').then(
      (page) => page.PrivacySecurityPolicyPageModule,
    ),
  FaqPageModule: () => import('./info-pages/faq/faq.page').then((page) => page.FaqPageModule),
  MissionAndVissionPageModule: () =>
    import('./info-pages/mission-and-vission/mission-and-vission.page').then(
      (page) => page.MissionAndVissionPageModule,
    ),
  ContactUsPageModule: () => import('./info-pages/contact-us/contact-us.page').then((page) => page.ContactUsPageModule),
};

export type PageName = keyof typeof pages;

/** A route that shows a page, which is loaded on first use. */
export const page = (path: string, name: PageName, more?: Route): Route => ({
  path,
  loadChildren: (): Promise<Routes> => pages[name](),
  ...more,
});
