/*
 * Keeps one table of document types and answers questions about it: which types a table's requests
 * need, which of them come with the request itself, which have an expiry date, and how a type
 * looks to the API. The table is a constant in memory that no function changes, so the calls need
 * no order. A caller goes from an entity name to type names, and from a type name to an API record
 * whose id is derived from that name. The way back from an id to a name searches the same table,
 * so ids are stored nowhere.
 */
import { createStableId, t, type LocalizedText } from '../text';

/** The type of the permit and certificate documents that the department issues. */
export const permitDocumentType = 'permitdocument';

/**
 * One row of the table. The row doesn't hold its own internal name, which is only the key it
 * stands under, so code that passes a row around has to pass the key along as well. The two flags
 * are independent of each other and optional: a row that leaves one out counts as false for it,
 * because the readers below test for truthiness and not for an explicit false.
 */
interface DocumentType {
  /**
   * The label in Arabic and English. It doesn't identify a type, since several rows share one:
   * acopyofthepassport and copyofthepassport are both "Passport copy", and emiratesid,
   * emiratesidcopy and copyoftheemiratesidcard are all "Emirates ID". Compare types by key, never
   * by this text.
   */
  name: LocalizedText;
  /** The back office tables whose requests need a document of this type. */
  entities: string[];
  /** Whether applicants upload the document after the submit, for example a report or a signed contract. */
  isAddedLater?: boolean;
  /** Whether the demo documents of this type have an expiry date. */
  hasExpiryDate?: boolean;
}

/**
 * Builds a plain row with neither flag set. The Arabic label comes first and the English one
 * second; both are strings, so the compiler doesn't notice when they are swapped. Everything after
 * them is collected into the list of entities. A call without any, as for rejectiondocument or
 * landdesign, gives an empty list: the type is then found by its name or id, but no entity lookup
 * returns it.
 */
const documentType = (ar: string, en: string, ...askedBy: string[]): DocumentType => ({
  name: t(ar, en),
  entities: askedBy,
});
/**
 * Marks a row as one that getInitialDocumentTypes leaves out while getDocumentTypes still returns
 * it. The parameters are taken from documentType, so a change to its signature carries over here
 * without an edit. The flag stands after the spread so that it would win if documentType ever set
 * the same property. The result is a new object, and for the entity lookup it behaves like any
 * other row.
 */
const laterDocumentType = (...row: Parameters<typeof documentType>): DocumentType => ({
  ...documentType(...row),
  isAddedLater: true,
});
/**
 * Does the same for the expiry flag, which hasExpiryDate reads back. It builds on documentType and
 * not on laterDocumentType, so neither helper gives a row with both flags; a document that is
 * uploaded later and also expires would need its row written out or a further helper. Apart from
 * this flag the row is a plain one, so an expiring type such as commerciallicense belongs to the
 * initial documents of its entities.
 */
const expiringDocumentType = (...row: Parameters<typeof documentType>): DocumentType => ({
  ...documentType(...row),
  hasExpiryDate: true,
});

/**
 * All types of documents that applicants upload or the department issues. The keys are the names of the file fields in
 * the forms.
 */
// prettier-ignore
const documentTypes: Record<string, DocumentType> = {
  [permitDocumentType]: documentType('الشهادة', 'Certificate'),
  rejectiondocument: documentType('مستند الرفض', 'Rejection document'),
  accountstatementofthelastsixmonths: documentType('كشف حساب آخر 6 أشهر', 'Account statement of the last six months', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  acopyofthepassport: expiringDocumentType('نسخة من جواز السفر', 'Passport copy', 'qz_requesttoholdacharitableevent'),
  addattachment: documentType('إضافة مرفق', 'Attachment', 'qz_generalrequest'),
  addnewcontractdocdocxxlsxlsxpdf: laterDocumentType('العقد الجديد الموقّع', 'New contract', 'qz_newmasjidworkercontract'),
  administrativeinterviewsform: documentType('نموذج المقابلات الإدارية', 'Administrative interviews form', 'qz_newmasjidworkercontract'),
  amountdisbursementreport: laterDocumentType('تقرير صرف المبلغ', 'Disbursement report', 'qz_requestingthedisbursementofzakatandalms'),
  amountoftheprimemoneyandsourcesoffinancing: documentType('رأس المال ومصادر التمويل', 'Capital and sources of financing', 'qz_charities_newlicense'),
  anofficialletterprovidedbythecharitylicensedbythedepartment: documentType('خطاب من الجمعية الخيرية المرخصة', 'Letter of the licensed charity', 'qz_requesttoholdacharitableevent'),
  attachacopyoftheapplication: documentType('نسخة من الطلب', 'Copy of the application', 'qz_requestingthedisbursementofzakatandalms'),
  attachthelistofbeneficiaries: documentType('قائمة المستفيدين', 'List of beneficiaries', 'qz_requestingthedisbursementofzakatandalms'),
  bankaccountinformationletter: documentType('خطاب بيانات الحساب البنكي', 'Bank account letter', 'qz_requestingthedisbursementofzakatandalms'),
  carownership: documentType('ملكية المركبة', 'Car ownership', 'qz_r_certificate_whomitconcern'),
  certificateofgoodconduct: documentType('شهادة حسن السيرة والسلوك', 'Certificate of good conduct', 'qz_requestinganewappointmentorupdatingdata', 'qz_ria_assignemployees'),
  charitableeventstobeheldinanopenorpublicplaceorahotelthroughitmustbepresented: documentType('تصريح دائرة السياحة', 'Permit of the tourism department', 'qz_requesttoholdacharitableevent'),
  coloredcopyofthepassportincludingresidencyorvisafornoncitizens: expiringDocumentType('نسخة ملونة من جواز السفر مع الإقامة', 'Coloured passport copy with residency', 'qz_rip_religiousactivity'),
  coloredpersonalphotoofthelecturer: documentType('صورة شخصية ملونة للمحاضر', 'Coloured photo of the lecturer', 'qz_rip_religiousactivity'),
  commerciallicense: expiringDocumentType('الرخصة التجارية', 'Commercial licence', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  commerciallicenseofthebeneficiary: expiringDocumentType('الرخصة التجارية للجهة المستفيدة', 'Commercial licence of the beneficiary', 'qz_requesttoholdacharitableevent'),
  copiesofthescientificcertificatesofthelecturer: documentType('نسخ من الشهادات العلمية للمحاضر', 'Academic certificates of the lecturer', 'qz_rip_religiousactivity'),
  copyofembracingislamcertificate: documentType('نسخة من شهادة إشهار الإسلام', 'Certificate declaring Islam', 'qz_newmuslimsponsorshiprequest'),
  copyofentryvisa: documentType('نسخة من تأشيرة الدخول', 'Entry visa', 'qz_requestinganewappointmentorupdatingdata'),
  copyofpassportoridcard: expiringDocumentType('نسخة من جواز السفر أو الهوية الإماراتية', 'Passport or Emirates ID', 'qz_competition_tolvanecenters'),
  copyofresidencyforexpatriates: documentType('نسخة من الإقامة لغير المواطنين', 'Residency of expatriates', 'qz_requestinganewappointmentorupdatingdata'),
  copyofresidencyfornoncitizens: documentType('نسخة من الإقامة لغير المواطنين', 'Residency of non-citizens', 'qz_requesttoholdacharitableevent'),
  copyofresidencyfornongulfnationals: documentType('نسخة من الإقامة لغير الخليجيين', 'Residency of non-Gulf nationals', 'qz_rip_religiousactivity'),
  copyoftheacademiccertificate: documentType('نسخة من الشهادة العلمية', 'Academic certificate', 'qz_ria_assignemployees'),
  copyoftheadvertisingmaterialifavailable: documentType('نسخة من المادة الإعلانية، إن وجدت', 'Advertising material, if available', 'qz_rip_religiousactivity'),
  copyoftheapprovalissuedbytheresearchdepartmentonthescientificmaterial: documentType('موافقة إدارة البحوث على المادة العلمية', 'Approval of the research department', 'qz_rip_religiousactivity'),
  copyofthebuildingpermit: documentType('نسخة من تصريح البناء', 'Building permit', 'qz_qibladirection'),
  copyofthechildspassport: expiringDocumentType('نسخة من جواز سفر الطفل', 'Passport of the child', 'qz_ric_tc_rl_twc_update'),
  copyofthecontractconcludedbetweenthedonorandtheconsultant: documentType('نسخة من العقد المبرم بين المتبرع والاستشاري', 'Contract of donor and consultant', 'qz_qibladirection'),
  copyofthecontractconcludedbetweenthedonorandthecontractor: documentType('نسخة من العقد المبرم بين المتبرع والمقاول', 'Contract of donor and contractor', 'qz_qibladirection'),
  copyofthecvinarabic: documentType('السيرة الذاتية بالعربية', 'CV in Arabic', 'qz_requestinganewappointmentorupdatingdata'),
  copyoftheemiratesidcard: documentType('نسخة من الهوية الإماراتية', 'Emirates ID', 'qz_rip_religiousactivity'),
  copyofthemotherandfathersislamdeclarationcertificateoriginal: documentType('شهادة إشهار إسلام الأم والأب', 'Parents’ certificates declaring Islam', 'qz_ric_tc_rl_twc_update'),
  copyofthemotherorfatherspassportincludesresidency: expiringDocumentType('نسخة من جواز سفر الأم أو الأب مع الإقامة', 'Passport of mother or father with residency', 'qz_ric_tc_rl_twc_update'),
  copyofthemutualagreement: documentType('نسخة من عقد التراضي', 'Mutual agreement', 'qz_renewresidencemasjidworker'),
  copyofthenationalidentity: documentType('نسخة من الهوية الوطنية', 'National ID', 'qz_requestinganewappointmentorupdatingdata'),
  copyofthepassingcertificate: documentType('نسخة من شهادة الاجتياز', 'Passing certificate', 'qz_newmuslimsponsorshiprequest'),
  copyofthepassport: expiringDocumentType('نسخة من جواز السفر', 'Passport copy', 'qz_requestinganewappointmentorupdatingdata'),
  copyofthepreviouspermit: documentType('نسخة من التصريح السابق', 'Previous permit', 'qz_rip_religiousactivity'),
  copyofthequranorthescientificmaterial: documentType('نسخة من المصحف أو المادة العلمية', 'Copy of the Quran or material', 'qz_rip_publicationorprinting'),
  copyofthescientificmaterial: documentType('نسخة من المادة العلمية', 'Scientific material', 'qz_rip_event_islamicinstitute'),
  curriculumvitaeofthelecturerguide: documentType('السيرة الذاتية للمحاضر أو المشرف', 'CV of the lecturer or supervisor', 'qz_rip_religiousactivity'),
  cv: documentType('السيرة الذاتية', 'CV', 'qz_nm_externalcooperation', 'qz_r_ircmu_islamicinstitute', 'qz_ria_assignemployees'),
  cvofthelecturersandguide: documentType('السيرة الذاتية للمحاضر والمشرف', 'CVs of lecturers and supervisor', 'qz_rip_event_islamicinstitute'),
  decreeofincorporationorcommerciallicense: expiringDocumentType('قرار التأسيس أو الرخصة التجارية', 'Decree of incorporation or commercial licence', 'qz_requestingthedisbursementofzakatandalms'),
  electricitybill: documentType('فاتورة الكهرباء', 'Electricity bill', 'qz_r_certificate_whomitconcern'),
  emiratesid: documentType('الهوية الإماراتية', 'Emirates ID', 'qz_requesttoholdacharitableevent', 'qz_requestforissuingtentpermit'),
  emiratesidcopy: documentType('نسخة من الهوية الإماراتية', 'Emirates ID', 'qz_registertolvaneworkshops', 'qz_locatingplotofland_masjid'),
  employeeslist: documentType('قائمة الموظفين', 'List of employees', 'qz_charities_newlicense', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  financialreport: laterDocumentType('التقرير المالي', 'Financial report', 'qz_requesttoholdacharitableevent'),
  idcardcopy: documentType('نسخة من الهوية الإماراتية', 'ID card', 'qz_newmuslimsponsorshiprequest', 'qz_ric_convertingtoislam', 'qz_r_ircmu_islamicinstitute'),
  identityphoto: documentType('نسخة من الهوية الإماراتية', 'Identity photo', 'qz_registrationforthedepartmentsinitiative'),
  landdesign: documentType('مخطط الأرض', 'Land design'),
  letterfortheparty: documentType('خطاب موجه إلى الجهة', 'Letter for the party', 'qz_r_ircmu_islamicinstitute'),
  messagefromtheheadoftheadministrationcenter: documentType('خطاب من رئيس إدارة المركز', 'Letter of the head of administration', 'qz_r_certificate_whomitconcern'),
  mosquesponsorshipdocument: documentType('وثيقة رعاية المسجد', 'Mosque sponsorship document', 'qz_newmasjidworkercontract'),
  noobjectioncertificatetoreceivedonations: documentType('شهادة عدم ممانعة من تلقي التبرعات', 'No-objection certificate for donations', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  onepersonalphoto: documentType('صورة شخصية واحدة', 'One personal photo', 'qz_ric_convertingtoislam'),
  organizationauthority: documentType('تفويض الجهة', 'Entity authorization', 'account'),
  otherattachments: documentType('مرفقات أخرى', 'Other attachments', 'qz_registrationforthedepartmentsinitiative'),
  otherdocument: documentType('مستندات أخرى', 'Other document', 'qz_ri_advisoryopinion_internet', 'qz_ri_advisoryopinion_official', 'qz_requestforissuingtentpermit', 'qz_rip_religiousactivity'),
  passport: expiringDocumentType('نسخة من جواز السفر', 'Passport', 'qz_registrationforthedepartmentsinitiative'),
  passportcopy: expiringDocumentType('نسخة من جواز سفر ساري الصلاحية', 'Valid passport', 'qz_registertolvaneworkshops', 'qz_registerlearningcourses', 'qz_ric_tc_rl_twc_update', 'qz_nm_externalcooperation', 'qz_r_ircmu_islamicinstitute', 'qz_ria_assignemployees'),
  passportvisacopy: expiringDocumentType('نسخة من جواز السفر والتأشيرة', 'Passport and visa', 'qz_ric_convertingtoislam'),
  passportvisaidcard: expiringDocumentType('نسخة من جواز السفر والتأشيرة والهوية', 'Passport, visa and ID card', 'qz_r_certificate_whomitconcern'),
  personalphoto: documentType('صورة شخصية', 'Personal photo', 'qz_registertolvaneworkshops', 'qz_requesttoholdacharitableevent', 'qz_ria_assignemployees'),
  personalphotoofthechild: documentType('صورة شخصية للطفل', 'Photo of the child', 'qz_ric_tc_rl_twc_update'),
  photograph: documentType('صورة شخصية', 'Photograph', 'qz_requestinganewappointmentorupdatingdata'),
  picturesofthelecturersandtheguidespassports: expiringDocumentType('نسخ من جوازات سفر المحاضرين والمشرفين', 'Passports of lecturers and supervisors', 'qz_rip_event_islamicinstitute'),
  qualityofthedonationspecifications: documentType('مواصفات جودة التبرع', 'Specifications of the donation', 'qz_donatetomasjid'),
  report: laterDocumentType('التقارير', 'Reports', 'qz_nm_externalcooperation'),
  reportofprogramsandactivities: documentType('تقرير البرامج والأنشطة', 'Report of programmes and activities', 'qz_charities_newlicense', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  sampleadvertisingmaterial: documentType('نموذج من المادة الإعلانية', 'Sample of the advertising material', 'qz_requesttoholdacharitableevent'),
  sampleoftheadvertisingmaterialifavailable: documentType('نموذج من المادة الإعلانية، إن وجد', 'Sample of the advertising material, if available', 'qz_rip_event_islamicinstitute'),
  sitemap: documentType('مخطط الموقع', 'Site map', 'qz_requestforissuingtentpermit'),
  statuteoftheassociation: documentType('النظام الأساسي للجمعية', 'Statute of the association', 'qz_charities_newlicense', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  taxregistrationcertificate: documentType('شهادة التسجيل الضريبي', 'Tax registration certificate', 'qz_requestingthedisbursementofzakatandalms'),
  testresult: documentType('نتيجة الاختبار', 'Test result', 'qz_newmasjidworkercontract'),
  thebusinesslicenseoftheorganizerthecompany: documentType('الرخصة التجارية للجهة المنظمة', 'Business licence of the organiser', 'qz_requesttoholdacharitableevent'),
  thedepartmentswrittenconsent: documentType('موافقة الجهة الخاصة', 'Approval of the private authority', 'qz_rip_religiousactivity'),
  therestaurantscommerciallicense: expiringDocumentType('الرخصة التجارية للمطعم', 'Commercial licence of the restaurant', 'qz_requestforissuingtentpermit'),
  travelpermitordecision: documentType('تصريح أو قرار السفر', 'Travel permit or decision', 'qz_requesttoissueatravelpermit'),
  validemiratesidcopyoravalidcopyofvisa: documentType('نسخة من هوية أو إقامة سارية الصلاحية', 'Valid ID or residency', 'qz_registerlearningcourses'),
  validpassportcopy: expiringDocumentType('نسخة من جواز سفر ساري الصلاحية', 'Valid passport', 'qz_newmuslimsponsorshiprequest'),
  validresidencecopy: documentType('نسخة من إقامة سارية الصلاحية', 'Valid residency', 'qz_newmuslimsponsorshiprequest'),
};

/**
 * Scans the whole table and returns the keys of the rows that list the entity, in the order in
 * which the table is written, because JavaScript keeps the insertion order of such string keys.
 * Moving a row therefore moves it in the result too. The name has to match a list entry exactly,
 * as a part of it or another case finds nothing. For qz_newmasjidworkercontract the result is
 * addnewcontractdocdocxxlsxlsxpdf, administrativeinterviewsform, mosquesponsorshipdocument and
 * testresult, and getInitialDocumentTypes then drops the first, which is added later. An entity
 * that no row lists gives an empty array, not an error.
 */
export const getDocumentTypes = (entity: string) =>
  Object.keys(documentTypes).filter((name) => documentTypes[name].entities.includes(entity));

/** Returns the names of the document types that an applicant must attach to a new request. */
export const getInitialDocumentTypes = (entity: string) =>
  getDocumentTypes(entity).filter((name) => !documentTypes[name].isAddedLater);

/**
 * The double negation turns a missing flag into false, so callers get a real boolean: true for
 * passport, false for emiratesid. The name must be a key of the table, because the row is read
 * without a fallback and an unknown name throws a TypeError. That differs from
 * getDocumentTypeRecord, which accepts any name and borrows the label of otherdocument. Names that
 * come from getDocumentTypes or findDocumentTypeName are keys of the table and meet this
 * condition.
 */
export const hasExpiryDate = (name: string) => !!documentTypes[name].hasExpiryDate;

/** Returns a document type in the format of the API. */
export const getDocumentTypeRecord = (internalName: string) => ({
  documentConfigurationId: createStableId('documentconfiguration', internalName),
  documentConfigurationName: (documentTypes[internalName] ?? documentTypes['otherdocument']).name,
  documentConfigurationInternalName: internalName,
});

/**
 * Reverses getDocumentTypeRecord by building the record of one key after another until an id
 * equals the given one. This works because the id depends on nothing but the internal name, so the
 * same name has to give the same id on every call. The comparison is strict and the parameter is
 * unknown, so a value of another type simply matches nothing. Whatever isn't found becomes
 * otherdocument, which is itself a key, so the result can go straight into hasExpiryDate. The id
 * of a record made for a name outside the table also ends there, not at that name.
 */
export const findDocumentTypeName = (id: unknown) =>
  Object.keys(documentTypes).find((name) => getDocumentTypeRecord(name).documentConfigurationId === id) ??
  'otherdocument';
