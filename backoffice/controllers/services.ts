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
import { Failure, type Call } from '../call';
import { memberFiles } from '../data/history';
import { initiatives, lessons, plots } from '../data/offers';
import { mosques } from '../data/mosques';
import { recordLists } from '../data/records';
import { services } from '../data/services';
import { detail, page, type StoredRequest } from '../requests';
import { identifier } from '../text';
import { accepted, requestController } from './requests';

/** The one mosque in which no event can be held: Al Salam in Al Marsa. */
const bookedMosque = mosques[1].value;

/** The requests of the signed-in organisation for one service. */
const own = ({ office, account }: Pick<Call, 'office' | 'account'>, entity: string) =>
  office.requests.all.filter(
    ({ owner, service }) =>
      service.entity === entity && owner !== undefined && owner.organization === account?.organization,
  );

/** The passports and CVs of a board member come back as two lists of files, in one order or the other. */
const withBoardFiles = (request: StoredRequest | undefined, { office, host }: Pick<Call, 'office' | 'host'>) => {
  if (!request) return { isFound: false };
  const files = (row: { documents?: string[] }, kind: string) =>
    (row.documents ?? [])
      .filter((document) => office.documents.find(document)?.kind === kind)
      .map((document) => office.documents.record(document, `${host}/API`));
  const board = (request.values['boardOfDirectorsCooperating'] ?? []) as { documents?: string[] }[];
  return {
    ...detail(request),
    boardOfDirectorsCooperating: board.map((row, index) => {
      const lists = [files(row, 'passportcopy'), files(row, 'cv')];
      return { ...row, documents: index % 2 ? lists.reverse() : lists };
    }),
  };
};

const first = (entity: string) => recordLists[entity][0].value;

const fatwa = {
  question: 'هل يجوز إخراج زكاة المال على دفعات خلال السنة؟',
  answer: undefined,
};

const board = ['سالم الشامسي', 'مريم الكعبي', 'خالد النعيمي', 'هند المزروعي'].map((name, index) => ({
  id: identifier('board', name),
  boardOfDirectorsEmployeeName: name,
  jobTitleOfDirectors: index ? 'عضو' : 'رئيس المجلس',
  phoneNumberOfDirectors: `050123456${index}`,
  emailAddressOfDirectors: `board${index}@example.com`,
  isNew: false,
}));
const externalCharity = {
  nameOfAssociationCenterOrFoundation: 'مؤسسة الأمل (كينيا)',
  accountNumber: '1012345678901',
  boardOfDirectorsCooperating: board.map((member) => ({ ...member, documents: memberFiles })),
};
const employee = { telephone: '042345678', age: 36, education: 'بكالوريوس محاسبة' };
const post = {
  jobTitle: 'محاسب',
  functionalDegree: 'الدرجة الرابعة',
  totalSalary: 9000,
  descriptionOfJobTasks: 'إعداد التقارير المالية',
};
const charityLicence = { landLine: '0097142345678', boardOfDirectorsList: board };
const inDays = (days: number) => new Date(Date.now() + days * 86400000).toISOString();
const tentLoads = {
  doYouNeedElectricityService: true,
  numberOfAcs: 4,
  acCapacity: 5,
  numberOfLights: 24,
  loadOfEachLight: 40,
  numberOfWorkingHours: 6,
};
const workerContract = { monthlyIncome: 4200 };

export const serviceControllers = [
  requestController(PersonalFatwaClient, services.personalFatwa, {}, fatwa),
  requestController(FatwaForOfficialUseClient, services.officialFatwa, {}, fatwa),
  requestController(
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
  requestController(
    GeneralRequestClient,
    services.generalRequest,
    {},
    { requestDescription: 'نرجو تنظيم زيارة لطلاب المدرسة إلى مسجد النور.' },
  ),
  requestController(
    RequestForDepartmentPublicationsClient,
    services.publications,
    {},
    { publicationName: 'دليل المسلم الجديد', quantityNeeded: 20, notes: 'لمكتبة المدرسة' },
  ),
  requestController(QiblaDirectionClient, services.qibla),
  requestController(DonateToMasjidClient, services.mosqueDonation),
  requestController(
    RequestForQuranClient,
    services.quran,
    {
      getHolyQuranStock: () => ({ stocId: '1', bigSizeQty: 1200, mediumSizeQty: 3400, smallSizeQty: 800 }),
    },
    {
      // the last of them is not printed any more
      quranSizeList: [266990000, 266990001, undefined].map((size, index) => ({
        size,
        numberOfCopies: [5, 20, 0][index],
      })),
      totalNumber: 25,
      city: 'المرسى',
    },
  ),
  requestController(
    RegistrationForTheDepartmentsInitiativesClient,
    services.initiatives,
    {
      getLookups: () => initiatives,
      createOrModifyOrRenewRequest({ office, body, account }) {
        const isRegistered = office.requests.all.some(
          ({ service, values }) =>
            service === services.initiatives &&
            values['initiatives'] === body['initiatives'] &&
            values['idNumber'] === body['idNumber'],
        );
        if (isRegistered) return { isSuccess: true, errorMessage: '1' };
        return accepted(office.requests.create(services.initiatives, body, account));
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
  requestController(RequestIssuanceOfPermitPublicationPrintingClient, services.printingPermit, {
    getRequest({ office, values }) {
      const request = office.requests.find(services.printingPermit, values.number, values.type);
      if (!request) return { isFound: false };
      // who brings the copy himself is told in a document why it was refused
      return { ...detail(request), ...(request.state === 'rejected' && { receivedByHand: true }) };
    },
  }),

  requestController(
    RegisterInCompetitionTolvaneCentersClient,
    services.tolvaneCompetition,
    {},
    {
      centerName: first('account'),
      competitionCategories: first('qz_competitioncategoriesregisterintolvane'),
      competitionSubCategories: first('qz_competitionsubcategories'),
    },
  ),
  requestController(
    RegisterInCompetitionsPelvarQuenbyClient,
    services.pelvarCompetition,
    {},
    { workshopNumber: 'الحلقة 12' },
  ),
  requestController(
    RegisterInQuranMemorizationTolvaneCentersClient,
    services.memorization,
    {},
    { address: first('qz_region') },
  ),
  requestController(RegisterInSeminarPelvarQuenbyClient, services.pelvarSeminar),
  requestController(
    RegisterInSeminarClient,
    services.orvandelSeminar,
    {
      getTeacherAffairsSchedule: ({ values }) =>
        lessons.find(({ value }) => value === values.courseConfigurationId)?.courses ?? [],
      getRequest({ office, values }) {
        const request = office.requests.find(services.orvandelSeminar, values.number, values.type);
        if (!request) return { isFound: false };
        const chosen = request.values['courses'] as string[] | undefined;
        const courses = lessons
          .flatMap((lesson) => lesson.courses)
          .filter(({ courseId }) => chosen?.includes(courseId));
        return { ...detail(request), courses };
      },
    },
    { coursesList: lessons[0].value, courses: [lessons[0].courses[0].courseId] },
  ),
  requestController(CertificateToWhomItConcernClient, services.newMuslimCertificate, {}, { requestType: '1' }),
  requestController(
    CertificateForAnAuthorityClient,
    services.authorityCertificate,
    {},
    { accountNumber: '1020304050' },
  ),
  requestController(
    IntroduceIslamicCultureClient,
    services.islamicCulture,
    {
      createOrModifyOrRenewRenewRequest({ office, body: { humanCheck, ...request }, account }) {
        if (!account && !office.humanChecks.passes(humanCheck)) throw new Failure(403);
        return accepted(office.requests.create(services.islamicCulture, request, account));
      },
    },
    { region: 266990000 },
  ),
  requestController(IssuanceOfCertificateDeclaringIslamClient, services.declaringIslam),

  requestController(NewCharitiesLicenseRegistrationClient, services.charityLicence, {}, charityLicence),
  requestController(
    RenewModifyCharitiesLicenseRegistrationClient,
    services.charityLicenceFollowUp,
    {},
    { ...charityLicence, actionNeeded: '4', modificationReason: 'انتقال المقر إلى عنوان جديد' },
  ),
  requestController(CancelCharitiesLicenseRegistrationClient, services.charityLicenceCancellation),
  requestController(
    RegisterModifyExternalCharitysClient,
    services.externalCharity,
    {
      getRequestById: (call) => withBoardFiles(call.office.requests.latest(call.values.id), call),
      getRequest: (call) =>
        withBoardFiles(call.office.requests.find(services.externalCharity, call.values.number, call.values.type), call),
    },
    externalCharity,
  ),
  requestController(
    NewModifyCooperationWithExternalCharitiesClient,
    services.cooperation,
    {
      uploadReportsResponse: ({ office, values }) => ({
        canUploadReports: office.requests.all.some(({ id, state }) => id === values.id && state !== 'approved'),
      }),
    },
    {
      nameOfAssociationCenterOrFoundation: identifier('request', 'EXTERNAL-APPROVED'),
      accountNumberTransferredForBeneficiary: '1012-345678-901',
    },
  ),
  requestController(CancelCooperationWithExternalCharitiesClient, services.cooperationCancellation),
  requestController(
    RequestingANewAppointmentOrUpdatingDataClient,
    services.appointment,
    {},
    { ...employee, staff: [{ ...post, id: identifier('post', 'accountant'), isNew: false }] },
  ),
  requestController(RequestToIssueApprovalToCancelEmployeeClient, services.appointmentTermination),
  requestController(
    RequestToIssueATravelPermitClient,
    services.travel,
    {},
    {
      cityName: 'عمّان',
      thePurposeFromTheVisit: 'زيارة دار للأيتام',
      employee: [
        { id: identifier('delegate'), fullName: first('qz_requestinganewappointmentorupdatingdata'), isNew: false },
      ],
    },
  ),
  requestController(
    RequestToIssueNewPermitHoldCharityEventClient,
    services.charityEvent,
    {
      canCreateHoldCharityEvent(call) {
        const held = own(call, services.charityEvent.entity).filter(({ state }) => state === 'execution');
        return { canCreate: held.length < 3, pendingUpload: held.length > 0 };
      },
    },
    {
      homeNumber: '0097143210011',
      companyTelNo: '0097142345678',
      bankAccountNumber: '1012345678901',
      revenues: undefined,
    },
  ),
  requestController(RequestToCancelAPermitToHoldACharitableClient, services.charityEventCancellation),
  requestController(
    RequestForIssuingTentPermitClient,
    services.tent,
    {},
    { ...tentLoads, numberOfDailyMeals: 300, landNumber: '118-204', eventEndDate: inDays(50) },
  ),

  requestController(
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
  requestController(CertificateToWhomItMayConcernRequestClient, services.instituteCertificate, {
    getCertificate({ office, signedIn }) {
      const licensed = [266990001, 266990002].includes(signedIn.role);
      const licence = office.requests.find(services.instituteLicence, 'LICENCE-APPROVED', 'permit');
      if (!licensed || !licence) return { errorMessage: '0' };
      const expiryDate = new Date(licence.submitted.getTime() + 365 * 86400000);
      return { id: licence.id, permitNumber: licence.permitNumber, expiryDate, errorMessage: '1' };
    },
  }),
  requestController(IslamicInstitutionEventEstablishmentClient, services.instituteEvent),
  requestController(CancelIslamicInstitutionEventClient, services.instituteEventCancellation),
  requestController(
    IslamicInstitutionsEmployeeRecruitmentsClient,
    services.recruitment,
    {},
    // it names the employee, and not whoever sends it
    { fullName: 'أحمد المنصوري', mobileNumber: '0501234567', landline: '043456789' },
  ),
  requestController(CancelIslamicInstitutionsEmployeeRecruitmentClient, services.recruitmentCancellation),

  requestController(
    EstablishReligiousActivityClient,
    services.religiousActivity,
    { mosqueAvailabity: ({ body }) => ({ mosqueIsAvailable: body['mosqueNameNumber'] === bookedMosque }) },
    { activityEndDate: new Date(Date.now() + 30 * 86400000) },
  ),
  requestController(CancelReligiousActivityClient, services.religiousActivityCancellation),
  requestController(MuftiMuslimScholarClient, services.mufti),
  requestController(MuslimLecturerPreacherClient, services.lecturer, {}, { lecturerName: first('qz_lecturer') }),
  requestController(DisbursementOfZakatAndCharityFundsClient, services.zakat, {
    getIfCanCreateAnewRequestOrNo: (call) => !own(call, services.zakat.entity).some(({ state }) => state === 'new'),
  }),

  requestController(NewMasjidWorkerContractClient, services.workerContract, {}, workerContract),
  requestController(TerminateMasjidWorkerContractClient, services.workerContractTermination, {}, workerContract),
  requestController(ProvideAnAlternativeMasjidWorkerClient, services.alternativeWorker),
  requestController(RenewVisaResidenceMasjidWorkerClient, services.residence, {}, workerContract),
  requestController(
    LocatingAPlotOfLandToBuildMasjidClient,
    services.land,
    {
      getRequest2: ({ values }) => page(plots, values.pageIndex, values.pageSize),
      filterLocationOfPlotEntity({ values }) {
        const fits = (wanted: string | undefined, value: unknown) =>
          !wanted || wanted === 'null' || wanted === String(value);
        const found = plots.filter(
          ({ mosqueType, estimatedCost, region }) =>
            fits(values.typeOfMasjid, mosqueType.value) &&
            fits(values.estimatedCost, estimatedCost.value) &&
            fits(values.regionId, region),
        );
        return page(found, values.pageIndex, values.pageSize);
      },
      getLocationOfPlotEntityById: ({ values }) => plots.find(({ id }) => id === values.id) ?? {},
    },
    { landnumberId: plots[0].id },
  ),
];
