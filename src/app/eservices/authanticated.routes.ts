import { Route, Routes } from '@angular/router';
import { RoleGuard } from '../common/auth/role.guard';
import { UserRole } from '../common/auth/user-role';
import { page, PageName } from '../pages';

const { Anonymous, Charity, Governmental_Entity, Individual, Individual_Donor } = UserRole;
const { Islamic_Institutes, Memorization_Center, Other, SpecialCategory } = UserRole;
const institutes = [Islamic_Institutes, Memorization_Center];
/** Everybody but the special category, visitors too. */
const open = [Anonymous, Individual, Individual_Donor, Charity, Governmental_Entity, ...institutes, Other];

const alias = (path: string, redirectTo: string): Route => ({ path, redirectTo, pathMatch: 'full' });

/** A page without roles is open to every signed-in person but the special category. */
const newRequest = (path: string, name: PageName, roles?: UserRole[]) =>
  page(`:idRequestTarget/:idRequest/${path}`, name, { data: { roles } });

const submittedRequest = (path: string, name: PageName, roles?: UserRole[]) =>
  page(`${path}/:idRequestNumberForm/:type`, name, { data: { roles } });

/** The address that the back office gives a submitted request, where it is not the short one of its page. */
const itemUrl = (url: string, path: string) =>
  alias(`${url}/:idRequestNumberForm/:type`, `${path}/:idRequestNumberForm/:type`);

/*
 * In both tables the first match wins, so a page of its own stands before the ":type" that would take its address too.
 * The catalogue and the dashboard build short addresses, which lack the folders of a page; the aliases lead there from others.
 */

/** The folders in which the catalogue's audiences have their pages. That of the donors opens a form at any name. */
const folders: Record<string, string> = {
  1: 'individuals',
  2: 'official-parties',
  4: 'islamic-institutes',
  6: 'charities',
};

// prettier-ignore
const newRequests: Routes = [
  alias('2/13/cancel-event', '2/13/holding-an-religious-event/cancel-event'),
  alias('2/13/:type', '2/13/holding-an-religious-event/:type'),
  alias('1/8/issuance-of-a-certificate-declaring-islam', '1/8/request-for-issuance-of-a-certificate-declaring-islam'),
  alias('4/15/cancel-event', '4/15/holding-an-religious-event-islamic-institute-memorization-center/cancel-event'),
  alias('4/15/:type', '4/15/holding-an-religious-event-islamic-institute-memorization-center/:type'),
  alias('1/9/certificate-for-an-authority', '1/9/certificate-for-an-authority/certificate-official-party'),
  alias('1/9/:type', '1/9/to-whom-it-may-concern-certificate-for-the-new-muslim/:type'),
  alias('1/7/request-for-identification-of-the-muslim-faith', '1/7/identification-of-the-muslim-faith'),
  alias('4/14/to-whom-it-may-concern-certificate', '4/14/islamic-institutes/to-whom-it-may-concern-certificate'),
  alias('4/14/cancel-license-registration', '4/14/license-registration/cancel-event'),
  alias('4/14/:type', '4/14/license-registration/:type'),
  alias('1/10/register-in-seminars-orvandel-center', '1/10/individuals/register-seminars-orvandel-center'),
  alias('4/16/terminate-employee-services', '4/16/employee-recruitment/terminate-employee-services'),
  alias('4/16/:type', '4/16/employee-recruitment/:type'),
  alias('4/2/muslim-lecturer-preacher', '4/2/official-parties/muslim-lecturer-preacher'),
  alias('4/2/mufti-muslim-scholar', '4/2/official-parties/mufti-muslim-scholar'),
  alias('1/4/request-for-quran', '1/4/individuals/request-quran'),
  alias('2/4/request-for-quran', '2/4/official-parties/request-quran'),
  alias('2/4/request-for-department-publications', '1/4/individuals/request-for-department-publications'),
  alias('1/6/register-in-donate-to-masjid', '1/10/individuals/register-in-donate-to-masjid'),
  alias('7/27/new-general-request', '7/27/donors/new-general-request'),
  alias('7/22/request-to-provide-an-alternative-masjid-worker', '7/22/donors/request-to-provide-an-alternative-masjid-worker'),
  alias('7/21/new-contract', '7/21/donors/new-contract'),
  alias('7/21/terminate-contract', '7/21/donors/terminate-contract'),
  alias('7/23/renew-visa-residence-masjid-worker', '7/23/donors/renew-visa-residence-masjid-worker'),
  alias('7/23/renew-visa-residence-for-masjid-worker-s-family', '7/23/donors/renew-visa-residence-masjid-worker-family'),
  alias('6/18/cancel-license-registration', '6/18/charities/license-registration/cancel-event'),
  alias('6/18/new-license-registration', '6/18/charities/license-registration/new-event'),
  alias('6/18/renew-license-registration', '6/18/charities/license-registration/renew-event'),
  alias('6/18/modify-license-registration-information', '6/18/charities/license-registration/modify-event'),
  alias('6/20/register-new-external-charity', '6/20/charities/external-charity/register-new-external-charity'),
  alias('6/20/modify-external-charity-infromation', '6/20/charities/external-charity/modify-external-charity-infromation'),
  alias('6/20/new-cooperation-with-registered-external-charity', '6/20/charities/cooperation-with-registered-external-charity/new-cooperation'),
  alias('6/20/modify-cooperation-with-registered-external-charity', '6/20/charities/cooperation-with-registered-external-charity/modify-cooperation-information'),
  alias('1/17/fasting-breaking-tent', '1/17/charities/fasting-breaking-tent'),
  alias('6/17/new-event', '6/17/charities/holding-a-charitable-event/new-event'),
  alias('6/17/modify-event-information', '6/17/charities/holding-a-charitable-event/modify-event'),
  alias('6/17/cancel-event', '6/17/charities/cancel-holding-a-charitable-event/cancel-event'),
  alias('6/19/new-recruitment', '6/19/charities/employee-recruitment-charities/new-recruitment'),
  alias('6/19/modify-employee-information', '6/19/charities/employee-recruitment-charities/modify-employee-information'),
  alias('6/19/terminate-employee-services', '6/19/charities/employee-recruitment/terminate-employee-services'),

  newRequest('holding-an-religious-event/cancel-event', 'CancelOfficialPartiesHoldingAnReligiousEventPageModule', [Governmental_Entity]),
  newRequest('holding-an-religious-event/:type', 'NewOfficialPartiesHoldingAnReligiousEventPageModule', [Governmental_Entity]),
  newRequest('request-for-issuance-of-a-certificate-declaring-islam', 'NewIssuanceOfACertificateDeclaringIslamPageModule', [Individual, Islamic_Institutes]),
  newRequest('holding-an-religious-event-islamic-institute-memorization-center/cancel-event', 'CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule', institutes),
  newRequest('holding-an-religious-event-islamic-institute-memorization-center/:type', 'NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule', institutes),
  newRequest('certificate-for-an-authority/certificate-official-party', 'NewCertificateForAnAuthorityPageModule', [Individual]),
  newRequest('to-whom-it-may-concern-certificate-for-the-new-muslim/:type', 'NewCertificateToWhomItMayConcernPageModule', [Individual]),
  newRequest('identification-of-the-muslim-faith', 'NewIdentificationOfTheMuslimFaithPageModule', [Individual]),
  newRequest('islamic-institutes/to-whom-it-may-concern-certificate', 'CertificateToWhomItMayConcernRequestPageModule', institutes),
  newRequest('license-registration/cancel-event', 'CancelLicenseRegistrationPageModule', institutes),
  newRequest('license-registration/:type', 'NewLicenseRegistrationPageModule', institutes),
  newRequest('individuals/register-seminars-orvandel-center', 'NewRegisterInSeminarsOrvandelCenterPageModule', [Individual]),
  page('4/16/employee-recruitment/modify-employee-information/:type', 'ModifyRecruitmentDetailsPageModule'),
  newRequest('employee-recruitment/terminate-employee-services', 'CancelRecruitmentPageModule', institutes),
  newRequest('employee-recruitment/:type/modify-recruitment-details', 'ModifyRecruitmentDetailsPageModule', institutes),
  newRequest('employee-recruitment/:type', 'NewRecruitmentPageModule', institutes),
  newRequest('official-parties/muslim-lecturer-preacher', 'NewMuslimLecturerPreacherPageModule', [Governmental_Entity, ...institutes]),
  newRequest('official-parties/mufti-muslim-scholar', 'NewMuftiPageModule'),
  newRequest(':parentService/new-general-request', 'NewGeneralRequestPageModule', open),
  newRequest(':parentService/request-quran', 'NewRequestForQuranPageModule', open),
  newRequest('individuals/register-in-competition-tolvane-centers', 'NewRegisterInCompetitionTolvaneCentersPageModule', [Individual]),
  newRequest('individuals/register-in-quaran-memorization-tolvane-centers', 'NewRegisterInQuaranMemorizationTolvaneCentersPageModule', [Individual]),
  newRequest('individuals/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials', 'NewRequestIssuanceOfPermitPublicationPageModule', [Individual, Governmental_Entity, ...institutes]),
  newRequest('islamic-institutes/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials', 'NewRequestIssuanceOfPermitPublicationPageModule', [Individual, Governmental_Entity, ...institutes]),
  newRequest('official-parties/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials', 'NewRequestIssuanceOfPermitPublicationPageModule', [Individual, Governmental_Entity, ...institutes]),
  newRequest('individuals/request-for-department-publications', 'NewRequestForDepartmentPublicationsPageModule'),
  newRequest('individuals/request-for-qibla-direction', 'NewQiblaDirectionPageModule'),
  newRequest('individuals/register-in-competitions-pelvar-quenby-center', 'NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule', [Individual]),
  newRequest('individuals/request-for-family-religious-counseling', 'NewFamilyReligiousCounselingPageModule', [Individual]),
  newRequest('individuals/register-in-seminar-pelvar-culture-quenby-center', 'NewRegistrerInSeminarPelvarCultureQuenbyPageModule', [Individual]),
  newRequest('individuals/register-in-donate-to-masjid', 'NewDonateToMasjidPageModule'),
  newRequest('individuals/request-personal-fatwa', 'NewRequestPersonalFatwaPageModule', open),
  newRequest('individuals/request-fatwa-for-official-use', 'NewRequestFatwaForOfficialUsePageModule', [Individual, Governmental_Entity, Charity, ...institutes]),
  newRequest('donors/request-to-provide-an-alternative-masjid-worker', 'NewProvideAnAlternativeMasjidWorkerPageModule', [Individual_Donor, Governmental_Entity]),
  newRequest('donors/new-contract', 'NewMasjidWorkerContractsPageModule', [Individual_Donor]),
  newRequest('donors/terminate-contract', 'NewTerminateMasjidWorkerContractPageModule', [Individual_Donor]),
  newRequest('donors/:type', 'NewRenewVisaResidenceMasjidWorkerPageModule', [Individual_Donor]),
  newRequest('individuals/request-for-locating-a-plot-to-build-masjid', 'NewLocatingAPlotOfLandToBuildMasjidPageModule', [Individual, Individual_Donor]),
  newRequest('charities/license-registration/cancel-event', 'CancelLicensingCharitiesPageModule', [Charity]),
  newRequest('charities/license-registration/:type', 'NewLicensingCharitiesPageModule', [Charity]),
  newRequest('charities/cancel-cooperation-with-registered-external-charity', 'CancelCooperationWithRegisteredExternalCharityPageModule', [Charity]),
  newRequest('charities/external-charity/:type', 'RegisterNewExternalCharityPageModule', [Charity]),
  newRequest('charities/cooperation-with-registered-external-charity/:type', 'NewCooperationWithRegisteredExternalCharityPageModule', [Charity]),
  newRequest('charities/fasting-breaking-tent', 'FastingTentLandingPagePageModule'),
  newRequest('charities/holding-a-charitable-event/:type', 'NewHoldingACharitableEventPageModule', [Charity]),
  newRequest('charities/cancel-holding-a-charitable-event/cancel-event', 'CancelCharitableEventPageModule', [Charity]),
  newRequest('charities/employee-recruitment-charities/:type', 'EmployeeRecruitmentCharitiesPageModule', [Charity]),
  newRequest('charities/employee-recruitment/terminate-employee-services', 'TerminateEmployeeServicesPageModule', [Charity]),
  newRequest('charities/request-business-travel', 'BusinessTravelPageModule', [Charity]),
  newRequest('official-parties/requesting-the-disbursement-zakat', 'ZakatAndCharityRequestsAndDisbursementsPageModule', [SpecialCategory]),
  newRequest('individuals/registration-for-the-department-s-initiatives', 'RegistrationServiceForDepartmentInitiativesPageModule', [Individual]),

  ...Object.entries(folders).map(([audience, folder]) => alias(`${audience}/:group/:name`, `${audience}/:group/${folder}/:name`)),
];

/** Each opens at its short address, too. */
// prettier-ignore
const submittedPages: Routes = [
  submittedRequest('individuals/to-whom-it-may-concern-certificate', 'NewCertificateToWhomItMayConcernPageModule', institutes),
  submittedRequest('individuals/certificate', 'NewCertificateToWhomItMayConcernPageModule', [Individual]),
  submittedRequest('individuals/certification-authority', 'NewCertificateForAnAuthorityPageModule', [Individual]),
  submittedRequest('individuals/identification-of-the-muslim-faith', 'NewIdentificationOfTheMuslimFaithPageModule', [Individual]),
  submittedRequest('islamic-institutes/license-registration/licensing-islamic-institutions-and-memorization-centers', 'NewLicenseRegistrationPageModule', institutes),
  submittedRequest('islamic-institutes/employee-recruitment/employee-recruitment-of-islamic-institutions-and-centers-of-memorization', 'NewRecruitmentPageModule', institutes),
  submittedRequest('islamic-institutes/employee-recruitment/terminate-employee-services', 'CancelRecruitmentPageModule', institutes),
  submittedRequest('official-parties/request-for-mufti-muslim-scholar-muslim-lecturer-preacher-muslim-lecturer-preacher', 'NewMuslimLecturerPreacherPageModule'),
  submittedRequest('official-parties/request-for-mufti-muslim-scholar-muslim-lecturer-preacher-mufti-muslim-scholar', 'NewMuftiPageModule'),
  submittedRequest('individuals/registration-in-courses-and-competitions-centers', 'NewRegisterInSeminarsOrvandelCenterPageModule', [Individual]),
  submittedRequest('individuals/general-request', 'NewGeneralRequestPageModule'),
  submittedRequest('individuals/request-for-quran-or-department-publications', 'NewRequestForQuranPageModule'),
  submittedRequest('individuals/registration-in-courses-and-competitions-centers-register-in-competition-tolvane-centers', 'NewRegisterInCompetitionTolvaneCentersPageModule', [Individual]),
  submittedRequest('individuals/registration-in-courses-and-competitions-centers-register-in-quaran-memorization-tolvane-centers', 'NewRegisterInQuaranMemorizationTolvaneCentersPageModule', [Individual]),
  submittedRequest('official-parties/request-issuance-of-permit-for-publication-or-printing-of-islamic-materials', 'NewRequestIssuanceOfPermitPublicationPageModule', [Individual, Governmental_Entity, ...institutes]),
  submittedRequest('individuals/request-for-quran-or-department-publications-request-for-department-publications', 'NewRequestForDepartmentPublicationsPageModule'),
  submittedRequest('individuals/qibla-direction', 'NewQiblaDirectionPageModule'),
  submittedRequest('individuals/registration-in-courses-and-competitions-centers-register-in-competitions-pelvar-quenby', 'NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule', [Individual]),
  submittedRequest('islamic-institutes/request-to-issue-an-exemption-to-whom-it-may-concern-open-an-account', 'CertificateToWhomItMayConcernRequestPageModule', institutes),
  submittedRequest('individuals/family-religious-counseling', 'NewFamilyReligiousCounselingPageModule', [Individual]),
  submittedRequest('individuals/registration-in-courses-and-competitions-centers-register-in-seminar-pelvar-culture-quenby', 'NewRegistrerInSeminarPelvarCultureQuenbyPageModule', [Individual]),
  submittedRequest('individuals/fatwa-request-request-personal-fatwa', 'NewRequestPersonalFatwaPageModule', open),
  submittedRequest('individuals/fatwa-request-request-fatwa-for-official-use', 'NewRequestFatwaForOfficialUsePageModule', [Individual, Governmental_Entity, Charity, ...institutes]),
  submittedRequest('individuals/provide-an-alternative-masjid-worker', 'NewProvideAnAlternativeMasjidWorkerPageModule', [Individual, Governmental_Entity]),
  submittedRequest('donors/renew-visa', 'NewRenewVisaResidenceMasjidWorkerPageModule', [Individual_Donor]),
  submittedRequest('donors/masjid-worker-contracts-new-contract', 'NewMasjidWorkerContractsPageModule', [Individual_Donor]),
  submittedRequest('islamic-institutes/licensing-of-the-islamic-institutions-and-memorization-of-the-holy-quran-centers', 'NewLicenseRegistrationPageModule', institutes),
  submittedRequest('donors/masjid-worker-contracts-terminate-contract', 'NewTerminateMasjidWorkerContractPageModule', [Individual_Donor]),
  submittedRequest('individual/donate-to-masjid', 'NewDonateToMasjidPageModule'),
  submittedRequest('individual/locating-a-plot-of-land-to-build-masjid', 'NewLocatingAPlotOfLandToBuildMasjidPageModule', [Individual, Individual_Donor]),
  submittedRequest('charity/licensing-charities-new-license-registration', 'NewLicensingCharitiesPageModule', [Charity]),
  submittedRequest('charity/licensing-charities-renew-or-modify-license', 'NewLicensingCharitiesPageModule', [Charity]),
  submittedRequest('charity/licensing-charities-cancel-license-registration', 'CancelLicensingCharitiesPageModule', [Charity]),
  submittedRequest('charity/cooperating-with-external-charities-register-or-modify-new-external-charity', 'RegisterNewExternalCharityPageModule', [Charity]),
  submittedRequest('charity/cooperating-with-external-charities-new-or-modify-cooperation', 'NewCooperationWithRegisteredExternalCharityPageModule', [Charity]),
  submittedRequest('charity/cooperating-with-external-charities-cancel-cooperation', 'CancelCooperationWithRegisteredExternalCharityPageModule', [Charity]),
  submittedRequest('charity/request-to-issue-a-tent-permit', 'FastingBreakingTentPageModule'),
  submittedRequest('charity/request-to-hold-a-charitable-event', 'NewHoldingACharitableEventPageModule', [Charity]),
  submittedRequest('charity/request-to-cancel-a-permit-to-hold-a-charitable', 'CancelCharitableEventPageModule', [Charity]),
  submittedRequest('charity/requesting-a-new-appointment-or-updating-data-employee', 'EmployeeRecruitmentCharitiesPageModule', [Charity]),
  submittedRequest('charity/request-to-issue-approval-to-cancel-employee', 'TerminateEmployeeServicesPageModule', [Charity]),
  submittedRequest('charity/request-to-issue-a-travel-permit', 'BusinessTravelPageModule', [Charity]),
  submittedRequest('charity/meals-distribution', 'MealsDistributionPageModule'),
  submittedRequest('official-parties/requesting-the-disbursement-zakat', 'ZakatAndCharityRequestsAndDisbursementsPageModule', [SpecialCategory]),
  submittedRequest('individuals/registration-for-the-department-s-initiatives', 'RegistrationServiceForDepartmentInitiativesPageModule', [Individual]),
];

// prettier-ignore
const submittedRequests: Routes = [
  itemUrl('holding-an-religious-event', '2/13/holding-an-religious-event'),
  itemUrl('holding-an-religious-event-cancel-event', '2/13/holding-an-religious-event/cancel-event'),
  itemUrl('issuance-of-a-certificate-declaring-islam', '1/8/issuance-of-a-certificate-declaring-islam'),
  itemUrl('holding-an-religious-event-islamic-institutes-and-memorization-centers', '4/15/holding-an-religious-event-islamic-institute-memorization-center'),
  itemUrl('holding-an-religious-event-islamic-institutes-and-memorization-centers-cancel-event', '4/15/holding-an-religious-event-islamic-institute-memorization-center/cancel-event'),
  itemUrl('to-whom-it-may-concern-certificate-for-the-new-muslim-certificate-for-an-authority', 'individuals/certification-authority'),
  itemUrl('to-whom-it-may-concern-certificate-for-the-new-muslim-to-whom-it-may-concern-certificate', 'individuals/certificate'),
  itemUrl('employee-recruitment-of-islamic-institutions-and-centers-of-memorization-terminate-employee-services', 'islamic-institutes/employee-recruitment/terminate-employee-services'),
  itemUrl('registration-in-courses-and-competitions-centers-register-in-seminars-orvandel-center', 'individuals/registration-in-courses-and-competitions-centers'),
  itemUrl('renew-visa-residence-masjid-worker', 'donors/renew-visa'),
  itemUrl('renewing-a-family-residence-in-the-mosque', 'donors/renew-visa'),
  itemUrl('request-for-disbursement-of-zakat-and-charity-funds', 'official-parties/requesting-the-disbursement-zakat'),

  submittedRequest(':idRequestTarget/:idRequest/holding-an-religious-event', 'NewOfficialPartiesHoldingAnReligiousEventPageModule', [Governmental_Entity]),
  submittedRequest(':idRequestTarget/:idRequest/holding-an-religious-event/cancel-event', 'CancelOfficialPartiesHoldingAnReligiousEventPageModule', [Governmental_Entity]),
  submittedRequest(':idRequestTarget/:idRequest/issuance-of-a-certificate-declaring-islam', 'NewIssuanceOfACertificateDeclaringIslamPageModule', [Individual, Islamic_Institutes]),
  submittedRequest(':idRequestTarget/:idRequest/holding-an-religious-event-islamic-institute-memorization-center', 'NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule', institutes),
  submittedRequest(':idRequestTarget/:idRequest/holding-an-religious-event-islamic-institute-memorization-center/cancel-event', 'CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule', institutes),
  ...submittedPages,
  ...submittedPages.map(({ path }) => alias(path!.split('/').slice(-3).join('/'), path!)),
];

/** Every request page: `forms` starts a new request, `dashboard` opens a submitted one. */
export const authanticatedRoutes: Routes = [
  { path: 'forms', children: newRequests, canActivate: [RoleGuard], runGuardsAndResolvers: 'always' },
  { path: 'dashboard', children: submittedRequests, canActivate: [RoleGuard], runGuardsAndResolvers: 'always' },
];

export { authanticatedRoutes as AuthanticatedModule };
