/*
 * Builds the list of controllers through which the demo back office answers the API calls for its
 * services. Each entry passes an API client class and a service to `createRequestController`, and
 * where needed an object of handlers for single calls and an object of sample field values.
 * Handlers that work on stored requests take the stores and the account from the call, find or
 * create a request, and shape the response with `getRequestDetail` or `getCreateResult`. The list
 * is built once on import, so the data modules must already hold the mosques, initiatives,
 * courses, plots and lookups that are read by index here.
 */
import { CancelCharitiesLicenseRegistrationClient } from '../../src/app/api/cancel-charities-license-registration';
import { CancelCooperationWithExternalCharitiesClient } from '../../src/app/api/cancel-cooperation-with-external-charities';
import { CancelIslamicInstitutionEventClient } from '../../src/app/api/cancel-islamic-institution-event';
import { CancelIslamicInstitutionsEmployeeRecruitmentClient } from '../../src/app/api/cancel-islamic-institutions-employee-recruitment';
import { CancelReligiousActivityClient } from '../../src/app/api/cancel-religious-activity';
import { CertificateForAnAuthorityClient } from '../../src/app/api/certificate-for-an-authority';
import { CertificateToWhomItConcernClient } from '../../src/app/api/certificate-to-whom-it-concern';
import { CertificateToWhomItMayConcernRequestClient } from '../../src/app/api/certificate-to-whom-it-may-concern-request';
import { DisbursementOfZakatAndCharityFundsClient } from '../../src/app/api/disbursement-of-zakat-and-charity-funds';
import { DonateToMasjidClient } from '../../src/app/api/donate-to-masjid';
import { EstablishReligiousActivityClient } from '../../src/app/api/establish-religious-activity';
import { FamilyReligiousCounselingClient } from '../../src/app/api/family-religious-counseling';
import { FatwaForOfficialUseClient } from '../../src/app/api/fatwa-for-official-use';
import { GeneralRequestClient } from '../../src/app/api/general-request';
import { IntroduceIslamicCultureClient } from '../../src/app/api/introduce-islamic-culture';
import { IslamicInstitutionEventEstablishmentClient } from '../../src/app/api/islamic-institution-event-establishment';
import { IslamicInstitutionsEmployeeRecruitmentsClient } from '../../src/app/api/islamic-institutions-employee-recruitments';
import { IssuanceOfCertificateDeclaringIslamClient } from '../../src/app/api/issuance-of-certificate-declaring-islam';
import { LicensingIslamicInstitutionClient } from '../../src/app/api/licensing-islamic-institution';
import { LocatingAPlotOfLandToBuildMasjidClient } from '../../src/app/api/locating-a-plot-of-land-to-build-masjid';
import { MuftiMuslimScholarClient } from '../../src/app/api/mufti-muslim-scholar';
import { MuslimLecturerPreacherClient } from '../../src/app/api/muslim-lecturer-preacher';
import { NewCharitiesLicenseRegistrationClient } from '../../src/app/api/new-charities-license-registration';
import { NewMasjidWorkerContractClient } from '../../src/app/api/new-masjid-worker-contract';
import { NewModifyCooperationWithExternalCharitiesClient } from '../../src/app/api/new-modify-cooperation-with-external-charities';
import { PersonalFatwaClient } from '../../src/app/api/personal-fatwa';
import { ProvideAnAlternativeMasjidWorkerClient } from '../../src/app/api/provide-an-alternative-masjid-worker';
import { QiblaDirectionClient } from '../../src/app/api/qibla-direction';
import { RegisterInCompetitionTolvaneCentersClient } from '../../src/app/api/register-in-competition-tolvane-centers';
import { RegisterInCompetitionsPelvarQuenbyClient } from '../../src/app/api/register-in-competitions-pelvar-quenby';
import { RegisterInQuranMemorizationTolvaneCentersClient } from '../../src/app/api/register-in-quran-memorization-tolvane-centers';
import { RegisterInSeminarClient } from '../../src/app/api/register-in-seminar';
import { RegisterInSeminarPelvarQuenbyClient } from '../../src/app/api/register-in-seminar-pelvar-quenby';
import { RegisterModifyExternalCharitysClient } from '../../src/app/api/register-modify-external-charitys';
import { RegistrationForTheDepartmentsInitiativesClient } from '../../src/app/api/registration-for-the-departments-initiatives';
import { RenewModifyCharitiesLicenseRegistrationClient } from '../../src/app/api/renew-modify-charities-license-registration';
import { RenewVisaResidenceMasjidWorkerClient } from '../../src/app/api/renew-visa-residence-masjid-worker';
import { RequestForDepartmentPublicationsClient } from '../../src/app/api/request-for-department-publications';
import { RequestForIssuingTentPermitClient } from '../../src/app/api/request-for-issuing-tent-permit';
import { RequestForQuranClient } from '../../src/app/api/request-for-quran';
import { RequestIssuanceOfPermitPublicationPrintingClient } from '../../src/app/api/request-issuance-of-permit-publication-printing';
import { RequestToCancelAPermitToHoldACharitableClient } from '../../src/app/api/request-to-cancel-a-permit-to-hold-a-charitable';
import { RequestToIssueATravelPermitClient } from '../../src/app/api/request-to-issue-a-travel-permit';
import { RequestToIssueApprovalToCancelEmployeeClient } from '../../src/app/api/request-to-issue-approval-to-cancel-employee';
import { RequestToIssueNewPermitHoldCharityEventClient } from '../../src/app/api/request-to-issue-new-permit-hold-charity-event';
import { RequestingANewAppointmentOrUpdatingDataClient } from '../../src/app/api/requesting-a-new-appointment-or-updating-data';
import { TerminateMasjidWorkerContractClient } from '../../src/app/api/terminate-masjid-worker-contract';
import { UserRole } from '../../src/app/common/auth/user-role';
import { HttpError, type ApiCall } from '../controller';
import { boardMemberDocuments } from '../data/demo-requests';
import { courseGroups, initiatives, plots } from '../data/offers';
import { mosques } from '../data/mosques';
import { lookupLists } from '../data/lookups';
import { services } from '../data/services';
import { getRequestDetail, paginate, type StoredRequest } from '../requests';
import { createStableId, DAY } from '../text';
import { createRequestController, getCreateResult } from './requests';

/** A mosque that is always booked, so that tests can check the error message for events. */
const bookedMosque = mosques[1].value;

/** Returns all requests that the organisation of the signed-in user has submitted for a service. */
const findOrganisationRequests = ({ backOffice, account }: Pick<ApiCall, 'backOffice' | 'account'>, entity: string) =>
  backOffice.requestStore.all.filter(
    ({ owner, service }) =>
      service.entity === entity && owner !== undefined && owner.organization === account?.organization,
  );

/**
 * Returns a request with the passports and CVs of each board member. The order of the two lists alternates, because the
 * app must accept both orders.
 */
function getDetailWithBoardDocuments(
  request: StoredRequest | undefined,
  { backOffice: { documentStore }, origin }: Pick<ApiCall, 'backOffice' | 'origin'>,
) {
  // Both callers pass on whatever the store found, which can be `undefined`. Returning here keeps
  // the code below from reading `values` of a missing request, and the app gets a normal answer
  // instead of an error.
  if (!request) return { isFound: false };
  const getDocumentsOfType = (documentIds: string[], type: string) => {
    const idsOfType = documentIds.filter((id) => documentStore.findDocument(id)?.type === type);
    return idsOfType.map((id) => documentStore.toDocumentRecord(id, `${origin}/API`));
  };
  // A request without this field is treated as one with an empty board. The cast is not checked at
  // run time, so the field must hold an array of objects whose `documents` are document IDs.
  const boardMembers = (request.values['boardOfDirectorsCooperating'] ?? []) as { documents?: string[] }[];
  // The spread makes a new object for each member, so the stored request keeps its plain IDs. If
  // the members were changed in place, the next call would look for IDs in lists of records and
  // find none.
  const membersWithDocuments = boardMembers.map((member, index) => {
    // Documents of any type other than the two requested here are left out of the response. A
    // member without documents still gets two lists, both empty.
    const passports = getDocumentsOfType(member.documents ?? [], 'passportcopy');
    const cvs = getDocumentsOfType(member.documents ?? [], 'cv');
    // Index 0 gives passports first, index 1 gives CVs first, and index 2 gives passports first
    // again. A board needs at least two members for both orders to occur.
    const hasPassportsFirst = index % 2 === 0;
    return { ...member, documents: hasPassportsFirst ? [passports, cvs] : [cvs, passports] };
  });
  // The new member list has to come after the spread, because the later property wins if the
  // detail already contains this field with the plain IDs.
  return { ...getRequestDetail(request), boardOfDirectorsCooperating: membersWithDocuments };
}

/**
 * Reads the first entry without a check, so a missing or empty list throws a TypeError. The calls
 * below run while the controller list is being built, so such an error stops the import of this
 * module.
 */
const getFirstLookupValue = (entity: string) => lookupLists[entity][0].value;

/**
 * Shared by the personal and the official fatwa service. The explicit `undefined` keeps the key
 * `answer`, so spreading this object over another one clears an answer there, which leaving out
 * the key would not do.
 */
const fatwa = {
  question: 'هل يجوز إخراج زكاة المال على دفعات خلال السنة؟',
  answer: undefined,
};

/**
 * Index 0 is falsy, so the first person becomes the chair and the other three become members. The
 * index is also the last digit of the phone number: the third person's number ends in 2. An
 * eleventh person would get index 10 and a number that is one digit too long.
 */
const board = ['سالم الشامسي', 'مريم الكعبي', 'خالد النعيمي', 'هند المزروعي'].map((name, index) => ({
  id: createStableId('board', name),
  boardOfDirectorsEmployeeName: name,
  jobTitleOfDirectors: index ? 'عضو' : 'رئيس المجلس',
  phoneNumberOfDirectors: `050123456${index}`,
  emailAddressOfDirectors: `board${index}@example.com`,
  isNew: false,
}));
/**
 * The four members share one `boardMemberDocuments` value, so changing it in place would affect
 * them all. `getDetailWithBoardDocuments` reads the same field from a request and splits it by
 * document type.
 */
const externalCharity = {
  nameOfAssociationCenterOrFoundation: 'مؤسسة الأمل (كينيا)',
  accountNumber: '1012345678901',
  boardOfDirectorsCooperating: board.map((member) => ({ ...member, documents: boardMemberDocuments })),
};
/**
 * Spread into the sample values of the appointment service, while `post` becomes the single entry
 * of its `staff` list, with an ID and `isNew` added there.
 */
const employee = { telephone: '042345678', age: 36, education: 'بكالوريوس محاسبة' };
const post = {
  jobTitle: 'محاسب',
  functionalDegree: 'الدرجة الرابعة',
  totalSalary: 9000,
  descriptionOfJobTasks: 'إعداد التقارير المالية',
};
/**
 * Used as it is for a new licence and as the base for the renewal, which adds the action and the
 * reason. A change here shows in both.
 */
const charityLicence = { landLine: '0097142345678', boardOfDirectorsList: board };
/**
 * `Date.now()` counts milliseconds, so `DAY` has to be in milliseconds too. The result is a UTC
 * string. The tent permit calls this during import, so its end date stays fixed while the process
 * runs.
 */
const getDateInDays = (days: number) => new Date(Date.now() + days * DAY).toISOString();
const tentLoads = {
  doYouNeedElectricityService: true,
  numberOfAcs: 4,
  acCapacity: 5,
  numberOfLights: 24,
  loadOfEachLight: 40,
  numberOfWorkingHours: 6,
};
/**
 * The new contract, its termination and the renewal of the residence visa share this object, so
 * the three services start from the same income.
 */
const workerContract = { monthlyIncome: 4200 };

/**
 * An entry with sample values but no handlers of its own has to pass `{}` as the third argument,
 * since the values are the fourth. Values that depend on each other are written by hand and must
 * be kept in step, such as the Quran copies 5 + 20 + 0 and their total of 25.
 */
export const serviceControllers = [
  createRequestController(PersonalFatwaClient, services.personalFatwa, {}, fatwa),
  createRequestController(FatwaForOfficialUseClient, services.officialFatwa, {}, fatwa),
  createRequestController(
    FamilyReligiousCounselingClient,
    services.familyCounseling,
    {},
    {
      age: 41,
      maritalStatus: 266990001,
      marriageDuration: '12 سنة',
      numberOfTimesOfMarriage: 1,
      familyArrangement: 'الأب',
      requesterInquiry: 'كيف نتفق على طريقة واحدة في تربية أبنائنا؟',
    },
  ),
  createRequestController(
    GeneralRequestClient,
    services.generalRequest,
    {},
    { requestDescription: 'نرجو تنظيم زيارة لطلاب المدرسة إلى مسجد النور.' },
  ),
  createRequestController(
    RequestForDepartmentPublicationsClient,
    services.publications,
    {},
    { publicationName: 'دليل المسلم الجديد', quantityNeeded: 20, notes: 'لمكتبة المدرسة' },
  ),
  createRequestController(QiblaDirectionClient, services.qibla),
  createRequestController(DonateToMasjidClient, services.mosqueDonation),
  createRequestController(
    RequestForQuranClient,
    services.quran,
    {
      // The stock is constant, so creating a request does not reduce it.
      getHolyQuranStock: () => ({ stocId: '1', bigSizeQty: 1200, mediumSizeQty: 3400, smallSizeQty: 800 }),
    },
    {
      // The department no longer prints the third Quran size.
      quranSizeList: [266990000, 266990001, undefined].map((size, index) => ({
        size,
        numberOfCopies: [5, 20, 0][index],
      })),
      totalNumber: 25,
      city: 'المرسى',
    },
  ),
  createRequestController(
    RegistrationForTheDepartmentsInitiativesClient,
    services.initiatives,
    {
      getLookups: () => initiatives,
      // Checks for an earlier registration before it creates one. The order matters: after
      // `createRequest`, the new registration would be in the store and would be found as its own
      // duplicate.
      createOrModifyOrRenewRequest({ backOffice, body, account }) {
        // Services are compared by identity, so a stored request must hold the very object from
        // `services` and not a copy. The state is not looked at, so a rejected registration also
        // blocks a new one.
        const registrations = backOffice.requestStore.all.filter(({ service }) => service === services.initiatives);
        // Both values must match. The same ID number can therefore register for a second
        // initiative, and another person can register for the same one. `===` does not convert
        // types, so '1' and 1 would count as different.
        const isAlreadyRegistered = registrations.some(
          ({ values }) => values['initiatives'] === body['initiatives'] && values['idNumber'] === body['idNumber'],
        );
        // The app treats the error message "1" as an error, although `isSuccess` is true.
        if (isAlreadyRegistered) return { isSuccess: true, errorMessage: '1' };
        return getCreateResult(backOffice.requestStore.createRequest(services.initiatives, body, account));
      },
    },
    {
      initiatives: initiatives[0].value,
      theApplicantWishesToRegister: '1',
      typeOfRelationship: 'الأب',
      studentRequesterFullName: 'عمر المنصوري',
      schoolName: 'مدرسة الواحة',
      doesParticipantSufferFromAnyOfDisability: '0',
      doesTheParticipantSufferFromAnyDiseases: '0',
    },
  ),
  createRequestController(RequestIssuanceOfPermitPublicationPrintingClient, services.printingPermit, {
    // Works like a plain lookup by number, but adds one field for rejected permits. In other
    // states the condition is `false`, and spreading `false` adds no property, so the detail stays
    // as it is.
    getRequest({ backOffice, params }) {
      const request = backOffice.requestStore.findLatestRequestByNumber(
        services.printingPermit,
        params.number,
        params.type,
      );
      if (!request) return { isFound: false };
      // The app shows the rejection document only if the applicant delivers the publication by hand.
      return { ...getRequestDetail(request), ...(request.state === 'rejected' && { receivedByHand: true }) };
    },
  }),

  createRequestController(
    RegisterInCompetitionTolvaneCentersClient,
    services.tolvaneCompetition,
    {},
    {
      centerName: getFirstLookupValue('account'),
      competitionCategories: getFirstLookupValue('qz_competitioncategoriesregisterintolvane'),
      competitionSubCategories: getFirstLookupValue('qz_competitionsubcategories'),
    },
  ),
  createRequestController(
    RegisterInCompetitionsPelvarQuenbyClient,
    services.pelvarCompetition,
    {},
    { workshopNumber: 'الحلقة 12' },
  ),
  createRequestController(
    RegisterInQuranMemorizationTolvaneCentersClient,
    services.memorization,
    {},
    { address: getFirstLookupValue('qz_region') },
  ),
  createRequestController(RegisterInSeminarPelvarQuenbyClient, services.pelvarSeminar),
  createRequestController(
    RegisterInSeminarClient,
    services.orvandelSeminar,
    {
      // The ID from the call must equal the `value` of a course group exactly. An unknown ID gives
      // an empty schedule and not an error.
      getTeacherAffairsSchedule: ({ params }) =>
        courseGroups.find(({ value }) => value === params.courseConfigurationId)?.courses ?? [],
      // The request stores only the IDs of the chosen courses, while this response carries whole
      // course objects. The IDs are resolved on each read, so the response follows the current
      // course data.
      getRequest({ backOffice, params }) {
        const request = backOffice.requestStore.findLatestRequestByNumber(
          services.orvandelSeminar,
          params.number,
          params.type,
        );
        if (!request) return { isFound: false };
        // A request that was saved without courses gives an empty list, so that `includes` below
        // does not fail on `undefined`.
        const selectedIds = (request.values['courses'] ?? []) as string[];
        // The stored IDs do not say which group they come from, so the courses of all groups are
        // joined before the search.
        const allCourses = courseGroups.flatMap((group) => group.courses);
        // The result follows the order of `courseGroups` and not the order in which the applicant
        // chose. An ID that no group contains is dropped silently, and an ID that is stored twice
        // does not repeat its course.
        const courses = allCourses.filter(({ courseId }) => selectedIds.includes(courseId));
        // `courses` stands after the spread so that the objects replace a list of IDs that the
        // detail may contain.
        return { ...getRequestDetail(request), courses };
      },
    },
    { coursesList: courseGroups[0].value, courses: [courseGroups[0].courses[0].courseId] },
  ),
  createRequestController(CertificateToWhomItConcernClient, services.newMuslimCertificate, {}, { requestType: '1' }),
  createRequestController(
    CertificateForAnAuthorityClient,
    services.authorityCertificate,
    {},
    { accountNumber: '1020304050' },
  ),
  createRequestController(
    IntroduceIslamicCultureClient,
    services.islamicCulture,
    {
      // The destructuring takes `humanCheck` out of the body, so the captcha answer does not end
      // up among the stored values of the request.
      createOrModifyOrRenewRenewRequest({ backOffice, body: { humanCheck, ...request }, account }) {
        // Signed-in users skip the captcha, because `&&` stops at `!account`. A visitor with a
        // wrong solution gets the status 403, and since this line runs before `createRequest`,
        // nothing is stored.
        if (!account && !backOffice.captchas.isSolutionValid(humanCheck)) throw new HttpError(403);
        return getCreateResult(backOffice.requestStore.createRequest(services.islamicCulture, request, account));
      },
    },
    { region: 266990000 },
  ),
  createRequestController(IssuanceOfCertificateDeclaringIslamClient, services.declaringIslam),

  createRequestController(NewCharitiesLicenseRegistrationClient, services.charityLicence, {}, charityLicence),
  createRequestController(
    RenewModifyCharitiesLicenseRegistrationClient,
    services.charityLicenceFollowUp,
    {},
    { ...charityLicence, actionNeeded: '4', modificationReason: 'انتقال المقر إلى عنوان جديد' },
  ),
  createRequestController(CancelCharitiesLicenseRegistrationClient, services.charityLicenceCancellation),
  createRequestController(
    RegisterModifyExternalCharitysClient,
    services.externalCharity,
    {
      // This handler and the next both go through `getDetailWithBoardDocuments`, so the app gets
      // the same shape whether it opens a request by ID or by number. They hand over the whole
      // call because the helper needs its document store and origin.
      getRequestById: (apiCall) =>
        getDetailWithBoardDocuments(
          apiCall.backOffice.requestStore.findLatestRequestForSamePermit(apiCall.params.id),
          apiCall,
        ),
      getRequest: (apiCall) =>
        getDetailWithBoardDocuments(
          apiCall.backOffice.requestStore.findLatestRequestByNumber(
            services.externalCharity,
            apiCall.params.number,
            apiCall.params.type,
          ),
          apiCall,
        ),
    },
    externalCharity,
  ),
  createRequestController(
    NewModifyCooperationWithExternalCharitiesClient,
    services.cooperation,
    {
      uploadReportsResponse: ({ backOffice, params }) => ({
        canUploadReports: backOffice.requestStore.all.some(({ id, state }) => id === params.id && state !== 'approved'),
      }),
    },
    {
      nameOfAssociationCenterOrFoundation: createStableId('request', 'EXTERNAL-APPROVED'),
      accountNumberTransferredForBeneficiary: '1012-345678-901',
    },
  ),
  createRequestController(CancelCooperationWithExternalCharitiesClient, services.cooperationCancellation),
  createRequestController(
    RequestingANewAppointmentOrUpdatingDataClient,
    services.appointment,
    {},
    { ...employee, staff: [{ ...post, id: createStableId('post', 'accountant'), isNew: false }] },
  ),
  createRequestController(RequestToIssueApprovalToCancelEmployeeClient, services.appointmentTermination),
  createRequestController(
    RequestToIssueATravelPermitClient,
    services.travel,
    {},
    {
      cityName: 'عمّان',
      thePurposeFromTheVisit: 'زيارة دار للأيتام',
      employee: [
        {
          id: createStableId('delegate'),
          fullName: getFirstLookupValue('qz_requestinganewappointmentorupdatingdata'),
          isNew: false,
        },
      ],
    },
  ),
  createRequestController(
    RequestToIssueNewPermitHoldCharityEventClient,
    services.charityEvent,
    {
      // Decides from the events in the state "execution" whether the organisation may apply for
      // another one. Without such events, `canCreate` is true and `pendingUpload` is false. With
      // one or two, both are true. From the third on, `canCreate` is false and `pendingUpload`
      // stays true.
      canCreateHoldCharityEvent(apiCall) {
        // The helper compares the entity and not the service, so requests for another service with
        // the same entity would count too. It compares organisations by identity, so colleagues
        // see each other's events only if their accounts share one organisation object.
        const eventsWithoutReport = findOrganisationRequests(apiCall, services.charityEvent.entity).filter(
          ({ state }) => state === 'execution',
        );
        return { canCreate: eventsWithoutReport.length < 3, pendingUpload: eventsWithoutReport.length > 0 };
      },
    },
    {
      homeNumber: '0097143210011',
      companyTelNo: '0097142345678',
      bankAccountNumber: '1012345678901',
      revenues: undefined,
    },
  ),
  createRequestController(RequestToCancelAPermitToHoldACharitableClient, services.charityEventCancellation),
  createRequestController(
    RequestForIssuingTentPermitClient,
    services.tent,
    {},
    { ...tentLoads, numberOfDailyMeals: 300, landNumber: '118-204', eventEndDate: getDateInDays(50) },
  ),

  createRequestController(
    LicensingIslamicInstitutionClient,
    services.instituteLicence,
    {},
    {
      organizationOwner: 'أحمد المنصوري',
      organizationManagerGuide: 'خالد العامري',
      region: 'المرسى',
      locationNumber: '118',
      accountNumber: '1012345678901',
      otherExpenses: '25000',
    },
  ),
  createRequestController(CertificateToWhomItMayConcernRequestClient, services.instituteCertificate, {
    /**
     * Returns the licence of the signed-in institute. Despite its name, `errorMessage` says whether the institute has a
     * licence.
     */
    getCertificate({ backOffice, signedInAccount }) {
      const isInstituteOrCentre = [UserRole.Islamic_Institutes, UserRole.Memorization_Center].includes(
        signedInAccount.role,
      );
      // The permit number is fixed and the account is not part of the lookup, so each institute or
      // centre gets the same demo licence.
      const licence = backOffice.requestStore.findLatestRequestByNumber(
        services.instituteLicence,
        'LICENCE-APPROVED',
        'permit',
      );
      // A different role and a missing licence give the same answer. The check has to come before
      // the next line, which reads `submittedAt` of the licence.
      if (!isInstituteOrCentre || !licence) return { errorMessage: '0' };
      // The term is 365 days and not a calendar year. A licence submitted on 1 March of the year
      // before a leap year expires on 29 February, because the leap day uses up one of the 365
      // days.
      const expiryDate = new Date(licence.submittedAt.getTime() + 365 * DAY);
      return { id: licence.id, permitNumber: licence.permitNumber, expiryDate, errorMessage: '1' };
    },
  }),
  createRequestController(IslamicInstitutionEventEstablishmentClient, services.instituteEvent),
  createRequestController(CancelIslamicInstitutionEventClient, services.instituteEventCancellation),
  createRequestController(
    IslamicInstitutionsEmployeeRecruitmentsClient,
    services.recruitment,
    {},
    // The name and phone numbers of the employee, which differ from those of the applicant. The salary was left empty.
    { fullName: 'أحمد المنصوري', mobileNumber: '0501234567', landline: '043456789', netSalary: 0 },
  ),
  createRequestController(CancelIslamicInstitutionsEmployeeRecruitmentClient, services.recruitmentCancellation),

  createRequestController(
    EstablishReligiousActivityClient,
    services.religiousActivity,
    { mosqueAvailabity: ({ body }) => ({ mosqueIsAvailable: body['mosqueNameNumber'] === bookedMosque }) },
    { activityEndDate: new Date(Date.now() + 30 * DAY) },
  ),
  createRequestController(CancelReligiousActivityClient, services.religiousActivityCancellation),
  createRequestController(MuftiMuslimScholarClient, services.mufti),
  createRequestController(
    MuslimLecturerPreacherClient,
    services.lecturer,
    {},
    { lecturerName: getFirstLookupValue('qz_lecturer') },
  ),
  createRequestController(
    DisbursementOfZakatAndCharityFundsClient,
    services.zakat,
    {
      // Returns a bare boolean, unlike the check for charity events, which returns an object. A
      // single zakat request in the state "new" blocks another one. The answer is true if the
      // organisation has no requests or if all of them have moved on to other states.
      getIfCanCreateAnewRequestOrNo: (apiCall) =>
        !findOrganisationRequests(apiCall, services.zakat.entity).some(({ state }) => state === 'new'),
    },
    // The organisation has not reported yet how much it has spent.
    { amountspent: '0.0000', totalAmountRequested: '2500.5000' },
  ),

  createRequestController(NewMasjidWorkerContractClient, services.workerContract, {}, workerContract),
  createRequestController(TerminateMasjidWorkerContractClient, services.workerContractTermination, {}, workerContract),
  createRequestController(ProvideAnAlternativeMasjidWorkerClient, services.alternativeWorker),
  createRequestController(RenewVisaResidenceMasjidWorkerClient, services.residence, {}, workerContract),
  createRequestController(
    LocatingAPlotOfLandToBuildMasjidClient,
    services.land,
    {
      // Pages through all plots and ignores any filter; `filterLocationOfPlotEntity` handles the
      // filters.
      getRequest2: ({ params }) => paginate(plots, params.pageIndex, params.pageSize),
      // The three filters are joined with `&&`, so a plot must pass each one that is set. If none
      // is set, all plots match and the result is the same page that `getRequest2` returns.
      filterLocationOfPlotEntity({ params }) {
        // A missing parameter, an empty one and the text "null" all mean that there is no filter.
        // The text needs its own check because a non-empty string is truthy and would otherwise be
        // compared with the plot. The plot's value is converted to a string first, since the
        // parameters are strings and '3' === 3 is false.
        const matchesFilter = (selectedValue: string | undefined, value: unknown) => {
          const hasFilter = selectedValue && selectedValue !== 'null';
          return !hasFilter || selectedValue === String(value);
        };
        // The mosque type and the cost are objects, so their `value` is compared, while the region
        // is compared directly.
        const matchingPlots = plots.filter(
          ({ mosqueType, estimatedCost, region }) =>
            matchesFilter(params.typeOfMasjid, mosqueType.value) &&
            matchesFilter(params.estimatedCost, estimatedCost.value) &&
            matchesFilter(params.regionId, region),
        );
        // Paging comes after filtering, so the page index counts matching plots. If the full list
        // were cut first, a page could be nearly empty although later pages still held matches.
        return paginate(matchingPlots, params.pageIndex, params.pageSize);
      },
      // The response lacks the ID of the plot.
      getLocationOfPlotEntityById: ({ params }) => ({ ...plots.find(({ id }) => id === params.id), id: undefined }),
    },
    { landnumberId: plots[0].id },
  ),
];
