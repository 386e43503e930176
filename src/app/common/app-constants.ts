import { menuConstants } from './menu-constants';

/**
 * Government services for which the user can fill in a satisfaction survey, with their Arabic title and their code in
 * the survey.
 */
const SERVICES = {
  NewRequestPersonalFatwa: { Name: 'طلب فتوى للاستخدام الشخصي', Code: '6388' },
  NewRequestFatwaForOfficialUse: { Name: 'طلب فتوى للاستخدام الرسمي', Code: '6513' },
  NewRequestForDepartmentPublications: { Name: 'طلب الموافقة لنشر وطباعة مواد إسلامية', Code: '5383' },
  NewRequestForQuran: { Name: 'طلب مصحف تولفان', Code: '5381' },
  NewFamilyReligiousCounseling: { Name: 'طلب استشارة دينية أسرية', Code: '5376' },
  NewDonateToMasjid: { Name: 'طلب تبرع عيني للمساجد', Code: '6594' },
  NewIdentificationOfTheMuslimFaith: { Name: 'طلب التعريف بالثقافة الإسلامية', Code: '5353' },
  NewIssuanceOfACertificateDeclaringIslam: { Name: 'طلب إصدار شهادة إشهار الإسلام', Code: '5350' },
  CertificateToWhomItMayConcernRequest: { Name: 'طلب شهادة لمن يهمه الأمر للمسلم الجديد', Code: '6557' },
  NewRegisterInCompetition: { Name: 'طلب التسجيل في دورات ومسابقات المراكز', Code: '5360' },
  NewLocatingAPlotOfLandToBuildMasjid: { Name: 'طلب تحديد قطعة أرض لبناء مسجد', Code: '5372' },
  NewQiblaDirection: { Name: 'طلب تحديد اتجاه القبلة', Code: '5375' },
  NewMuslimLecturerPreacher: { Name: 'طلب توفير: مفتي /محاضر/ واعظ', Code: '5378' },
  NewOfficialPartiesHoldingAnReligiousEvent: { Name: 'طلب فعالية إسلامية جديدة', Code: '5380' },
  RenewOfficialPartiesHoldingAnReligiousEvent: { Name: 'طلب تجديد فعالية إسلامية', Code: '6387' },
  ModifyOfficialPartiesHoldingAnReligiousEvent: { Name: 'طلب تحديث بيانات مؤسسة إسلامية أو مركز تحفيظ', Code: '5363' },
  CnacelOfficialPartiesHoldingAnReligiousEvent: { Name: 'طلب إلغاء فعالية إسلامية', Code: '6593' },
  NewLicenseRegistration: { Name: 'طلب ترخيص جديد لمؤسسة إسلامية أو مركز تحفيظ', Code: '5364' },
  RenewLicenseRegistration: { Name: 'طلب تجديد ترخيص لمؤسسة إسلامية أو مركز تحفيظ', Code: '6409' },
  ModifyLicenseRegistration: { Name: 'طلب تحديث بيانات مؤسسة إسلامية أو مركز تحفيظ', Code: '5363' },
  CancelLicenseRegistration: { Name: 'طلب إلغاء ترخيص لمؤسسة إسلامية أو مركز تحفيظ', Code: '6408' },
  CertificateToWhomItMayConcernRequestIslamic: {
    Name: 'طلب شهادة لمن يهمه الأمر لمؤسسة إسلامية أو مركز تحفيظ',
    Code: '6396',
  },
  NewIslamicInstituteHoldingAnReligiousEventMemorizationCenter: { Name: 'طلب فعالية إسلامية جديدة', Code: '5380' },
  RenewIslamicInstituteHoldingAnReligiousEventMemorizationCenter: { Name: 'طلب تجديد فعالية إسلامية', Code: '6387' },
  ModifyIslamicInstituteHoldingAnReligiousEventMemorizationCenter: {
    Name: 'طلب تحديث بيانات فعالية إسلامية',
    Code: '6592',
  },
  CancelIslamicInstituteHoldingAnReligiousEventMemorizationCenter: { Name: 'طلب إلغاء فعالية إسلامية', Code: '6593' },
  NewRecruitment: { Name: 'طلب تعيين موظف جديد بمؤسسة إسلامية أو مركز تحفيظ', Code: '5362' },
  RenewRecruitment: { Name: 'طلب تحديث بيانات موظف بمؤسسة إسلامية أو مركز تحفيظ', Code: '6407' },
  ModifyRecruitment: { Name: 'طلب شهادة لمن يهمه الأمر لموظف بمؤسسة إسلامية أو مركز تحفيظ', Code: '6397' },
  CancelRecruitment: { Name: 'طلب تعيين موظف جديد بمؤسسة إسلامية أو مركز تحفيظ', Code: '6406' },
  NewHoldingACharitableEvent: { Name: 'طلب إقامة فعالية خيرية جديدة', Code: '5332' },
  ModifyHoldingACharitableEvent: { Name: 'طلب تحديث بيانات فعالية خيرية', Code: '5333' },
  CancelCharitableEvent: { Name: 'طلب إلغاء فعالية خيرية', Code: '6511' },
  FastingBreakingTent: { Name: 'طلب الموافقة لتوزيع وجبات غذائية', Code: '6510' },
  NewLicensingCharities: { Name: 'طلب ترخيص جديد لمؤسسة خيرية', Code: '5334' },
  RenewLicensingCharities: { Name: 'طلب تجديد ترخيص مؤسسة خيرية', Code: '6393' },
  ModifyLicensingCharities: { Name: 'طلب تحديث بيانات مؤسسة خيرية', Code: '6410' },
  CancelLicensingCharities: { Name: 'طلب إلغاء ترخيص مؤسسة خيرية', Code: '6392' },
  EmployeeRecruitmentCharities: { Name: 'تعيين موظف جديد', Code: '5331' },
  ModifyEmployeeRecruitmentCharities: { Name: 'تحديث بيانات موظف', Code: '6509' },
  TerminateEmployeeServices: { Name: 'إنهاء خدمات موظف', Code: '6508' },
  NewCooperationWithRegisteredExternalCharity: { Name: 'طلب التعاون مع جمعية خارجية مسجلة', Code: '5335' },
  RenewCooperationWithRegisteredExternalCharity: { Name: 'طلب تجديد التعاون مع جمعية خارجية', Code: '6502' },
  CancelCooperationWithRegisteredExternalCharity: { Name: 'طلب إلغاء التعاون مع جمعية خارجية', Code: '6501' },
  RegisterNewExternalCharity: { Name: 'طلب تسجيل جمعية خارجية جديدة', Code: '6507' },
  RenewRegisterNewExternalCharity: { Name: 'طلب تحديث بيانات جمعية خارجية', Code: '6506' },
  BusinessTravel: { Name: 'طلب الموافقة للسفر في مهمة خارجية', Code: '6500' },
  NewMasjidWorkerContracts: { Name: 'طلب عقد عمل جديد للعاملين بالمسجد', Code: '6401' },
  NewTerminateMasjidWorkerContract: { Name: 'طلب إنهاء عقد عمل العاملين بالمسجد', Code: '6400' },
  NewProvideAnAlternativeMasjidWorker: { Name: 'طلب توفير بديل للعاملين في المسجد', Code: '6402' },
  NewRenewVisaResidenceMasjidWorker: { Name: 'طلب تجديد إقامة العامل في المسجد', Code: '6399' },
  NewRenewVisaResidenceMasjidWorkerFamily: { Name: 'طلب تجديد إقامة عائلة العامل في المسجد', Code: '6398' },
} as const;

export type ServiceKey = keyof typeof SERVICES;

export const AppConstants = { SERVICES, ...menuConstants };
