/*
 * Builds two route trees, one for filling in new requests and one for opening submitted ones. A
 * short URL first meets a redirect, whose target has no leading slash and so is matched again
 * within the same tree, until a page route takes it. Page routes carry their roles in the route
 * data, while the guard sits on the two parents and runs again on every navigation. The order of
 * the entries decides the result: if "4/14/:type" came before "4/14/cancel-license-registration",
 * that URL would lead to the form for license registration instead of the one that cancels it.
 */
import { Route, Routes } from '@angular/router';
import { RoleGuard } from '../common/auth/role.guard';
import { UserRole } from '../common/auth/user-role';
import { PageName, pageRoute } from '../pages';

/**
 * `Anonymous` gets into route data only through `allExceptSpecialCategory`. Three routes for new
 * requests use that list (general request, Quran, personal fatwa) and one for submitted requests
 * (personal fatwa). A route that must stay open to visitors therefore needs this list, since
 * leaving out `roles` admits signed-in users only.
 */
const { Anonymous, Charity, Governmental_Entity, Individual, Individual_Donor } = UserRole;
/**
 * `SpecialCategory` is named by just two routes, the zakat form and the page of its submitted
 * request, and no other role is listed there. `Other` occurs only in the list below, so no route
 * names it alone. A role added to the enum reaches no route with a list of roles until it is added
 * to that list here.
 */
const { Islamic_Institutes, Memorization_Center, Other, SpecialCategory } = UserRole;
/**
 * The two roles go together on every route that names them, except the certificate declaring
 * Islam, which lists `Islamic_Institutes` alone. Many routes hold this very array in their data
 * rather than a copy, so changing it in place at run time would change the roles of all of them.
 * Lists that add further roles spread it into a new array.
 */
const institutes = [Islamic_Institutes, Memorization_Center];
/** All user roles except `SpecialCategory`, including visitors who are not signed in. */
const allExceptSpecialCategory = [
  Anonymous,
  Individual,
  Individual_Donor,
  Charity,
  Governmental_Entity,
  ...institutes,
  Other,
];

/**
 * Creates a redirect from a short URL to the full URL of a page. The service catalogue and the dashboard link to short
 * URLs.
 */
const alias = (path: string, redirectTo: string): Route => ({ path, redirectTo, pathMatch: 'full' });

/**
 * Creates the route to a form for new requests. If `roles` is missing, all signed-in users except `SpecialCategory` can
 * open the form.
 */
const newRequestRoute = (path: string, name: PageName, roles?: UserRole[]) =>
  pageRoute(`:idRequestTarget/:idRequest/${path}`, name, { data: { roles } });

/**
 * Creates the route to the page of a submitted request by adding the request number and the type
 * to the path. For example, "donors/renew-visa" becomes
 * "donors/renew-visa/:idRequestNumberForm/:type", so "dashboard/donors/renew-visa/123/new" opens
 * the page with the number "123" and the type "new". The short URLs of `submittedPages` rely on
 * these two added segments: they keep the last three segments of the path, here
 * "renew-visa/:idRequestNumberForm/:type". With one more or one fewer, they would be cut at the
 * wrong place. `submittedRequestAlias` must use the same two parameter names, because the router
 * fills the target of a redirect by name.
 */
const submittedRequestRoute = (path: string, name: PageName, roles?: UserRole[]) =>
  pageRoute(`${path}/:idRequestNumberForm/:type`, name, { data: { roles } });

/** Creates a redirect to the page of a submitted request from the URL that the back office returns for it. */
const submittedRequestAlias = (url: string, path: string) =>
  alias(`${url}/:idRequestNumberForm/:type`, `${path}/:idRequestNumberForm/:type`);

/**
 * URL segment of the request pages for each target group, by the ID of the group. Donors (7) have no segment, because
 * their route "donors/:type" would match the URL of every form.
 */
const foldersByAudience: Record<string, string> = {
  1: 'individuals',
  2: 'official-parties',
  4: 'islamic-institutes',
  6: 'charities',
};

// The first matching route wins, so fixed URLs come before URLs with ":type".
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

  newRequestRoute('holding-an-religious-event/cancel-event', 'CancelOfficialPartiesHoldingAnReligiousEventPageModule', [Governmental_Entity]),
  newRequestRoute('holding-an-religious-event/:type', 'NewOfficialPartiesHoldingAnReligiousEventPageModule', [Governmental_Entity]),
  newRequestRoute('request-for-issuance-of-a-certificate-declaring-islam', 'NewIssuanceOfACertificateDeclaringIslamPageModule', [Individual, Islamic_Institutes]),
  newRequestRoute('holding-an-religious-event-islamic-institute-memorization-center/cancel-event', 'CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule', institutes),
  newRequestRoute('holding-an-religious-event-islamic-institute-memorization-center/:type', 'NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule', institutes),
  newRequestRoute('certificate-for-an-authority/certificate-official-party', 'NewCertificateForAnAuthorityPageModule', [Individual]),
  newRequestRoute('to-whom-it-may-concern-certificate-for-the-new-muslim/:type', 'NewCertificateToWhomItMayConcernPageModule', [Individual]),
  newRequestRoute('identification-of-the-muslim-faith', 'NewIdentificationOfTheMuslimFaithPageModule', [Individual]),
  newRequestRoute('islamic-institutes/to-whom-it-may-concern-certificate', 'CertificateToWhomItMayConcernRequestPageModule', institutes),
  newRequestRoute('license-registration/cancel-event', 'CancelLicenseRegistrationPageModule', institutes),
  newRequestRoute('license-registration/:type', 'NewLicenseRegistrationPageModule', institutes),
  newRequestRoute('individuals/register-seminars-orvandel-center', 'NewRegisterInSeminarsOrvandelCenterPageModule', [Individual]),
  pageRoute('4/16/employee-recruitment/modify-employee-information/:type', 'ModifyRecruitmentDetailsPageModule'),
  newRequestRoute('employee-recruitment/terminate-employee-services', 'CancelRecruitmentPageModule', institutes),
  newRequestRoute('employee-recruitment/:type/modify-recruitment-details', 'ModifyRecruitmentDetailsPageModule', institutes),
  newRequestRoute('employee-recruitment/:type', 'NewRecruitmentPageModule', institutes),
  newRequestRoute('official-parties/muslim-lecturer-preacher', 'NewMuslimLecturerPreacherPageModule', [Governmental_Entity, ...institutes]),
  newRequestRoute('official-parties/mufti-muslim-scholar', 'NewMuftiPageModule'),
  newRequestRoute(':parentService/new-general-request', 'NewGeneralRequestPageModule', allExceptSpecialCategory),
  newRequestRoute(':parentService/request-quran', 'NewRequestForQuranPageModule', allExceptSpecialCategory),
  newRequestRoute('individuals/register-in-competition-tolvane-centers', 'NewRegisterInCompetitionTolvaneCentersPageModule', [Individual]),
  newRequestRoute('individuals/register-in-quaran-memorization-tolvane-centers', 'NewRegisterInQuaranMemorizationTolvaneCentersPageModule', [Individual]),
  newRequestRoute('individuals/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials', 'NewRequestIssuanceOfPermitPublicationPageModule', [Individual, Governmental_Entity, ...institutes]),
  newRequestRoute('islamic-institutes/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials', 'NewRequestIssuanceOfPermitPublicationPageModule', [Individual, Governmental_Entity, ...institutes]),
  newRequestRoute('official-parties/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials', 'NewRequestIssuanceOfPermitPublicationPageModule', [Individual, Governmental_Entity, ...institutes]),
  newRequestRoute('individuals/request-for-department-publications', 'NewRequestForDepartmentPublicationsPageModule'),
  newRequestRoute('individuals/request-for-qibla-direction', 'NewQiblaDirectionPageModule'),
  newRequestRoute('individuals/register-in-competitions-pelvar-quenby-center', 'NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule', [Individual]),
  newRequestRoute('individuals/request-for-family-religious-counseling', 'NewFamilyReligiousCounselingPageModule', [Individual]),
  newRequestRoute('individuals/register-in-seminar-pelvar-culture-quenby-center', 'NewRegistrerInSeminarPelvarCultureQuenbyPageModule', [Individual]),
  newRequestRoute('individuals/register-in-donate-to-masjid', 'NewDonateToMasjidPageModule'),
  newRequestRoute('individuals/request-personal-fatwa', 'NewRequestPersonalFatwaPageModule', allExceptSpecialCategory),
  newRequestRoute('individuals/request-fatwa-for-official-use', 'NewRequestFatwaForOfficialUsePageModule', [Individual, Governmental_Entity, Charity, ...institutes]),
  newRequestRoute('donors/request-to-provide-an-alternative-masjid-worker', 'NewProvideAnAlternativeMasjidWorkerPageModule', [Individual_Donor, Governmental_Entity]),
  newRequestRoute('donors/new-contract', 'NewMasjidWorkerContractsPageModule', [Individual_Donor]),
  newRequestRoute('donors/terminate-contract', 'NewTerminateMasjidWorkerContractPageModule', [Individual_Donor]),
  newRequestRoute('donors/:type', 'NewRenewVisaResidenceMasjidWorkerPageModule', [Individual_Donor]),
  newRequestRoute('individuals/request-for-locating-a-plot-to-build-masjid', 'NewLocatingAPlotOfLandToBuildMasjidPageModule', [Individual, Individual_Donor]),
  newRequestRoute('charities/license-registration/cancel-event', 'CancelLicensingCharitiesPageModule', [Charity]),
  newRequestRoute('charities/license-registration/:type', 'NewLicensingCharitiesPageModule', [Charity]),
  newRequestRoute('charities/cancel-cooperation-with-registered-external-charity', 'CancelCooperationWithRegisteredExternalCharityPageModule', [Charity]),
  newRequestRoute('charities/external-charity/:type', 'RegisterNewExternalCharityPageModule', [Charity]),
  newRequestRoute('charities/cooperation-with-registered-external-charity/:type', 'NewCooperationWithRegisteredExternalCharityPageModule', [Charity]),
  newRequestRoute('charities/fasting-breaking-tent', 'FastingTentLandingPagePageModule'),
  newRequestRoute('charities/holding-a-charitable-event/:type', 'NewHoldingACharitableEventPageModule', [Charity]),
  newRequestRoute('charities/cancel-holding-a-charitable-event/cancel-event', 'CancelCharitableEventPageModule', [Charity]),
  newRequestRoute('charities/employee-recruitment-charities/:type', 'EmployeeRecruitmentCharitiesPageModule', [Charity]),
  newRequestRoute('charities/employee-recruitment/terminate-employee-services', 'TerminateEmployeeServicesPageModule', [Charity]),
  newRequestRoute('charities/request-business-travel', 'BusinessTravelPageModule', [Charity]),
  newRequestRoute('official-parties/requesting-the-disbursement-zakat', 'ZakatAndCharityRequestsAndDisbursementsPageModule', [SpecialCategory]),
  newRequestRoute('individuals/registration-for-the-department-s-initiatives', 'RegistrationServiceForDepartmentInitiativesPageModule', [Individual]),

  ...Object.entries(foldersByAudience).map(([audience, folder]) => alias(`${audience}/:group/:name`, `${audience}/:group/${folder}/:name`)),
];

/** Routes to the pages of submitted requests. Each page also has a second, short URL. */
// prettier-ignore
const submittedPages: Routes = [
  submittedRequestRoute('individuals/to-whom-it-may-concern-certificate', 'NewCertificateToWhomItMayConcernPageModule', institutes),
  submittedRequestRoute('individuals/certificate', 'NewCertificateToWhomItMayConcernPageModule', [Individual]),
  submittedRequestRoute('individuals/certification-authority', 'NewCertificateForAnAuthorityPageModule', [Individual]),
  submittedRequestRoute('individuals/identification-of-the-muslim-faith', 'NewIdentificationOfTheMuslimFaithPageModule', [Individual]),
  submittedRequestRoute('islamic-institutes/license-registration/licensing-islamic-institutions-and-memorization-centers', 'NewLicenseRegistrationPageModule', institutes),
  submittedRequestRoute('islamic-institutes/employee-recruitment/employee-recruitment-of-islamic-institutions-and-centers-of-memorization', 'NewRecruitmentPageModule', institutes),
  submittedRequestRoute('islamic-institutes/employee-recruitment/terminate-employee-services', 'CancelRecruitmentPageModule', institutes),
  submittedRequestRoute('official-parties/request-for-mufti-muslim-scholar-muslim-lecturer-preacher-muslim-lecturer-preacher', 'NewMuslimLecturerPreacherPageModule'),
  submittedRequestRoute('official-parties/request-for-mufti-muslim-scholar-muslim-lecturer-preacher-mufti-muslim-scholar', 'NewMuftiPageModule'),
  submittedRequestRoute('individuals/registration-in-courses-and-competitions-centers', 'NewRegisterInSeminarsOrvandelCenterPageModule', [Individual]),
  submittedRequestRoute('individuals/general-request', 'NewGeneralRequestPageModule'),
  submittedRequestRoute('individuals/request-for-quran-or-department-publications', 'NewRequestForQuranPageModule'),
  submittedRequestRoute('individuals/registration-in-courses-and-competitions-centers-register-in-competition-tolvane-centers', 'NewRegisterInCompetitionTolvaneCentersPageModule', [Individual]),
  submittedRequestRoute('individuals/registration-in-courses-and-competitions-centers-register-in-quaran-memorization-tolvane-centers', 'NewRegisterInQuaranMemorizationTolvaneCentersPageModule', [Individual]),
  submittedRequestRoute('official-parties/request-issuance-of-permit-for-publication-or-printing-of-islamic-materials', 'NewRequestIssuanceOfPermitPublicationPageModule', [Individual, Governmental_Entity, ...institutes]),
  submittedRequestRoute('individuals/request-for-quran-or-department-publications-request-for-department-publications', 'NewRequestForDepartmentPublicationsPageModule'),
  submittedRequestRoute('individuals/qibla-direction', 'NewQiblaDirectionPageModule'),
  submittedRequestRoute('individuals/registration-in-courses-and-competitions-centers-register-in-competitions-pelvar-quenby', 'NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule', [Individual]),
  submittedRequestRoute('islamic-institutes/request-to-issue-an-exemption-to-whom-it-may-concern-open-an-account', 'CertificateToWhomItMayConcernRequestPageModule', institutes),
  submittedRequestRoute('individuals/family-religious-counseling', 'NewFamilyReligiousCounselingPageModule', [Individual]),
  submittedRequestRoute('individuals/registration-in-courses-and-competitions-centers-register-in-seminar-pelvar-culture-quenby', 'NewRegistrerInSeminarPelvarCultureQuenbyPageModule', [Individual]),
  submittedRequestRoute('individuals/fatwa-request-request-personal-fatwa', 'NewRequestPersonalFatwaPageModule', allExceptSpecialCategory),
  submittedRequestRoute('individuals/fatwa-request-request-fatwa-for-official-use', 'NewRequestFatwaForOfficialUsePageModule', [Individual, Governmental_Entity, Charity, ...institutes]),
  submittedRequestRoute('individuals/provide-an-alternative-masjid-worker', 'NewProvideAnAlternativeMasjidWorkerPageModule', [Individual, Governmental_Entity]),
  submittedRequestRoute('donors/renew-visa', 'NewRenewVisaResidenceMasjidWorkerPageModule', [Individual_Donor]),
  submittedRequestRoute('donors/masjid-worker-contracts-new-contract', 'NewMasjidWorkerContractsPageModule', [Individual_Donor]),
  submittedRequestRoute('islamic-institutes/licensing-of-the-islamic-institutions-and-memorization-of-the-holy-quran-centers', 'NewLicenseRegistrationPageModule', institutes),
  submittedRequestRoute('donors/masjid-worker-contracts-terminate-contract', 'NewTerminateMasjidWorkerContractPageModule', [Individual_Donor]),
  submittedRequestRoute('individual/donate-to-masjid', 'NewDonateToMasjidPageModule'),
  submittedRequestRoute('individual/locating-a-plot-of-land-to-build-masjid', 'NewLocatingAPlotOfLandToBuildMasjidPageModule', [Individual, Individual_Donor]),
  submittedRequestRoute('charity/licensing-charities-new-license-registration', 'NewLicensingCharitiesPageModule', [Charity]),
  submittedRequestRoute('charity/licensing-charities-renew-or-modify-license', 'NewLicensingCharitiesPageModule', [Charity]),
  submittedRequestRoute('charity/licensing-charities-cancel-license-registration', 'CancelLicensingCharitiesPageModule', [Charity]),
  submittedRequestRoute('charity/cooperating-with-external-charities-register-or-modify-new-external-charity', 'RegisterNewExternalCharityPageModule', [Charity]),
  submittedRequestRoute('charity/cooperating-with-external-charities-new-or-modify-cooperation', 'NewCooperationWithRegisteredExternalCharityPageModule', [Charity]),
  submittedRequestRoute('charity/cooperating-with-external-charities-cancel-cooperation', 'CancelCooperationWithRegisteredExternalCharityPageModule', [Charity]),
  submittedRequestRoute('charity/request-to-issue-a-tent-permit', 'FastingBreakingTentPageModule'),
  submittedRequestRoute('charity/request-to-hold-a-charitable-event', 'NewHoldingACharitableEventPageModule', [Charity]),
  submittedRequestRoute('charity/request-to-cancel-a-permit-to-hold-a-charitable', 'CancelCharitableEventPageModule', [Charity]),
  submittedRequestRoute('charity/requesting-a-new-appointment-or-updating-data-employee', 'EmployeeRecruitmentCharitiesPageModule', [Charity]),
  submittedRequestRoute('charity/request-to-issue-approval-to-cancel-employee', 'TerminateEmployeeServicesPageModule', [Charity]),
  submittedRequestRoute('charity/request-to-issue-a-travel-permit', 'BusinessTravelPageModule', [Charity]),
  submittedRequestRoute('charity/meals-distribution', 'MealsDistributionPageModule'),
  submittedRequestRoute('official-parties/requesting-the-disbursement-zakat', 'ZakatAndCharityRequestsAndDisbursementsPageModule', [SpecialCategory]),
  submittedRequestRoute('individuals/registration-for-the-department-s-initiatives', 'RegistrationServiceForDepartmentInitiativesPageModule', [Individual]),
];

// The first matching route wins, so fixed URLs come before URLs with ":idRequestTarget".
// prettier-ignore
const submittedRequests: Routes = [
  submittedRequestAlias('holding-an-religious-event', '2/13/holding-an-religious-event'),
  submittedRequestAlias('holding-an-religious-event-cancel-event', '2/13/holding-an-religious-event/cancel-event'),
  submittedRequestAlias('issuance-of-a-certificate-declaring-islam', '1/8/issuance-of-a-certificate-declaring-islam'),
  submittedRequestAlias('holding-an-religious-event-islamic-institutes-and-memorization-centers', '4/15/holding-an-religious-event-islamic-institute-memorization-center'),
  submittedRequestAlias('holding-an-religious-event-islamic-institutes-and-memorization-centers-cancel-event', '4/15/holding-an-religious-event-islamic-institute-memorization-center/cancel-event'),
  submittedRequestAlias('to-whom-it-may-concern-certificate-for-the-new-muslim-certificate-for-an-authority', 'individuals/certification-authority'),
  submittedRequestAlias('to-whom-it-may-concern-certificate-for-the-new-muslim-to-whom-it-may-concern-certificate', 'individuals/certificate'),
  submittedRequestAlias('employee-recruitment-of-islamic-institutions-and-centers-of-memorization-terminate-employee-services', 'islamic-institutes/employee-recruitment/terminate-employee-services'),
  submittedRequestAlias('registration-in-courses-and-competitions-centers-register-in-seminars-orvandel-center', 'individuals/registration-in-courses-and-competitions-centers'),
  submittedRequestAlias('renew-visa-residence-masjid-worker', 'donors/renew-visa'),
  submittedRequestAlias('renewing-a-family-residence-in-the-mosque', 'donors/renew-visa'),
  submittedRequestAlias('request-for-disbursement-of-zakat-and-charity-funds', 'official-parties/requesting-the-disbursement-zakat'),

  submittedRequestRoute(':idRequestTarget/:idRequest/holding-an-religious-event', 'NewOfficialPartiesHoldingAnReligiousEventPageModule', [Governmental_Entity]),
  submittedRequestRoute(':idRequestTarget/:idRequest/holding-an-religious-event/cancel-event', 'CancelOfficialPartiesHoldingAnReligiousEventPageModule', [Governmental_Entity]),
  submittedRequestRoute(':idRequestTarget/:idRequest/issuance-of-a-certificate-declaring-islam', 'NewIssuanceOfACertificateDeclaringIslamPageModule', [Individual, Islamic_Institutes]),
  submittedRequestRoute(':idRequestTarget/:idRequest/holding-an-religious-event-islamic-institute-memorization-center', 'NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule', institutes),
  submittedRequestRoute(':idRequestTarget/:idRequest/holding-an-religious-event-islamic-institute-memorization-center/cancel-event', 'CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule', institutes),
  ...submittedPages,
  ...submittedPages.map(({ path }) => alias(path!.split('/').slice(-3).join('/'), path!)),
];

/** Routes of all request pages: `forms` for new requests, `dashboard` for submitted requests. */
export const authanticatedRoutes: Routes = [
  { path: 'forms', children: newRequests, canActivate: [RoleGuard], runGuardsAndResolvers: 'always' },
  { path: 'dashboard', children: submittedRequests, canActivate: [RoleGuard], runGuardsAndResolvers: 'always' },
];

/**
 * A second name for the same array, not a copy. Despite the name, importers get a list of routes
 * and not an Angular module class, so it fits where the router expects `Routes`.
 */
export { authanticatedRoutes as AuthanticatedModule };
