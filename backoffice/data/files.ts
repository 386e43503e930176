/*
 * Describes the kinds of attachment in one constant table and looks them up in two directions.
 * Forward, an entity name leads to the internal names of the kinds it asks for, and an internal
 * name leads to the record with its identifier and label. Backward, an identifier leads to the
 * internal name, by computing the identifiers of the table's keys again and comparing. Nothing is
 * written after the module has loaded, so the lookups share the table without any order between
 * them. The internal name is what ties the steps together, and renaming a key changes its
 * identifier as well.
 */
import { identifier, t, type Text } from '../text';

/** The permit or certificate that the department issues. */
export const permit = 'permitdocument';

/**
 * A row of the table, without its internal name, which exists only as the key. The link between
 * entities and kinds is kept on this side alone: there is no list per entity, so a new entity gets
 * its attachments by being added to the rows it needs. One row can serve several entities, as
 * passportcopy does for six, and a change to its label or its flag then shows for all of them.
 */
interface Kind {
  /**
   * Made by t from the Arabic and the English wording, and returned unchanged in the record. Two
   * kinds may read the same, as passportcopy and validpassportcopy do with "Valid passport",
   * though different entities ask for them. The wording can be edited freely, because neither the
   * identifier nor any lookup here depends on it.
   */
  name: Text;
  /** The entities whose requests ask for it. */
  askedBy: string[];
  /** It comes after the request, when a report or a signature is due. */
  isLate?: boolean;
}

/**
 * Leaves isLate out, which firstKinds reads as "not late". The entities are the remaining
 * arguments, so a row can name none, one or several. With none, as for the permit itself and
 * rejectiondocument, the list is empty and kindsOf never returns the kind, whatever entity it is
 * given; kindByName and kindById still know it. Both labels are plain strings in a fixed order,
 * Arabic before English, and the compiler can't tell when they are exchanged.
 */
const kind = (ar: string, en: string, ...askedBy: string[]): Kind => ({ name: t(ar, en), askedBy });
/**
 * Takes exactly the arguments of kind, because its parameter type is derived from that function,
 * and adds the flag to a copy of the row. Choosing between the two helpers decides only whether
 * firstKinds includes the kind: financialreport is made with this one, so it is missing from the
 * first attachments of qz_requesttoholdacharitableevent but is still among everything kindsOf
 * gives for that entity. A row changed from one helper to the other keeps its labels, its entities
 * and its identifier.
 */
const late = (...row: Parameters<typeof kind>): Kind => ({ ...kind(...row), isLate: true });

/**
 * The kinds of attachment by internal name, the key of the file field that collects them and of the files read back: what
 * they are called, and which entities ask for them.
 */
// prettier-ignore
const kinds: Record<string, Kind> = {
  [permit]: kind('الشهادة', 'Certificate'),
  rejectiondocument: kind('مستند الرفض', 'Rejection document'),
  accountstatementofthelastsixmonths: kind('كشف حساب آخر 6 أشهر', 'Account statement of the last six months', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  acopyofthepassport: kind('نسخة من جواز السفر', 'Passport copy', 'qz_requesttoholdacharitableevent'),
  addattachment: kind('إضافة مرفق', 'Attachment', 'qz_generalrequest'),
  addnewcontractdocdocxxlsxlsxpdf: late('العقد الجديد الموقّع', 'New contract', 'qz_newmasjidworkercontract'),
  administrativeinterviewsform: kind('نموذج المقابلات الإدارية', 'Administrative interviews form', 'qz_newmasjidworkercontract'),
  amountdisbursementreport: late('تقرير صرف المبلغ', 'Disbursement report', 'qz_requestingthedisbursementofzakatandalms'),
  amountoftheprimemoneyandsourcesoffinancing: kind('رأس المال ومصادر التمويل', 'Capital and sources of financing', 'qz_charities_newlicense'),
  anofficialletterprovidedbythecharitylicensedbythedepartment: kind('خطاب من الجمعية الخيرية المرخصة', 'Letter of the licensed charity', 'qz_requesttoholdacharitableevent'),
  attachacopyoftheapplication: kind('نسخة من الطلب', 'Copy of the application', 'qz_requestingthedisbursementofzakatandalms'),
  attachthelistofbeneficiaries: kind('قائمة المستفيدين', 'List of beneficiaries', 'qz_requestingthedisbursementofzakatandalms'),
  bankaccountinformationletter: kind('خطاب بيانات الحساب البنكي', 'Bank account letter', 'qz_requestingthedisbursementofzakatandalms'),
  carownership: kind('ملكية المركبة', 'Car ownership', 'qz_r_certificate_whomitconcern'),
  certificateofgoodconduct: kind('شهادة حسن السيرة والسلوك', 'Certificate of good conduct', 'qz_requestinganewappointmentorupdatingdata', 'qz_ria_assignemployees'),
  charitableeventstobeheldinanopenorpublicplaceorahotelthroughitmustbepresented: kind('تصريح دائرة السياحة', 'Permit of the tourism department', 'qz_requesttoholdacharitableevent'),
  coloredcopyofthepassportincludingresidencyorvisafornoncitizens: kind('نسخة ملونة من جواز السفر مع الإقامة', 'Coloured passport copy with residency', 'qz_rip_religiousactivity'),
  coloredpersonalphotoofthelecturer: kind('صورة شخصية ملونة للمحاضر', 'Coloured photo of the lecturer', 'qz_rip_religiousactivity'),
  commerciallicense: kind('الرخصة التجارية', 'Commercial licence', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  commerciallicenseofthebeneficiary: kind('الرخصة التجارية للجهة المستفيدة', 'Commercial licence of the beneficiary', 'qz_requesttoholdacharitableevent'),
  copiesofthescientificcertificatesofthelecturer: kind('نسخ من الشهادات العلمية للمحاضر', 'Academic certificates of the lecturer', 'qz_rip_religiousactivity'),
  copyofembracingislamcertificate: kind('نسخة من شهادة إشهار الإسلام', 'Certificate declaring Islam', 'qz_newmuslimsponsorshiprequest'),
  copyofentryvisa: kind('نسخة من تأشيرة الدخول', 'Entry visa', 'qz_requestinganewappointmentorupdatingdata'),
  copyofpassportoridcard: kind('نسخة من جواز السفر أو الهوية الإماراتية', 'Passport or Emirates ID', 'qz_competition_tolvanecenters'),
  copyofresidencyforexpatriates: kind('نسخة من الإقامة لغير المواطنين', 'Residency of expatriates', 'qz_requestinganewappointmentorupdatingdata'),
  copyofresidencyfornoncitizens: kind('نسخة من الإقامة لغير المواطنين', 'Residency of non-citizens', 'qz_requesttoholdacharitableevent'),
  copyofresidencyfornongulfnationals: kind('نسخة من الإقامة لغير الخليجيين', 'Residency of non-Gulf nationals', 'qz_rip_religiousactivity'),
  copyoftheacademiccertificate: kind('نسخة من الشهادة العلمية', 'Academic certificate', 'qz_ria_assignemployees'),
  copyoftheadvertisingmaterialifavailable: kind('نسخة من المادة الإعلانية، إن وجدت', 'Advertising material, if available', 'qz_rip_religiousactivity'),
  copyoftheapprovalissuedbytheresearchdepartmentonthescientificmaterial: kind('موافقة إدارة البحوث على المادة العلمية', 'Approval of the research department', 'qz_rip_religiousactivity'),
  copyofthebuildingpermit: kind('نسخة من تصريح البناء', 'Building permit', 'qz_qibladirection'),
  copyofthechildspassport: kind('نسخة من جواز سفر الطفل', 'Passport of the child', 'qz_ric_tc_rl_twc_update'),
  copyofthecontractconcludedbetweenthedonorandtheconsultant: kind('نسخة من العقد المبرم بين المتبرع والاستشاري', 'Contract of donor and consultant', 'qz_qibladirection'),
  copyofthecontractconcludedbetweenthedonorandthecontractor: kind('نسخة من العقد المبرم بين المتبرع والمقاول', 'Contract of donor and contractor', 'qz_qibladirection'),
  copyofthecvinarabic: kind('السيرة الذاتية بالعربية', 'CV in Arabic', 'qz_requestinganewappointmentorupdatingdata'),
  copyoftheemiratesidcard: kind('نسخة من الهوية الإماراتية', 'Emirates ID', 'qz_rip_religiousactivity'),
  copyofthemotherandfathersislamdeclarationcertificateoriginal: kind('شهادة إشهار إسلام الأم والأب', 'Parents’ certificates declaring Islam', 'qz_ric_tc_rl_twc_update'),
  copyofthemotherorfatherspassportincludesresidency: kind('نسخة من جواز سفر الأم أو الأب مع الإقامة', 'Passport of mother or father with residency', 'qz_ric_tc_rl_twc_update'),
  copyofthemutualagreement: kind('نسخة من عقد التراضي', 'Mutual agreement', 'qz_renewresidencemasjidworker'),
  copyofthenationalidentity: kind('نسخة من الهوية الوطنية', 'National ID', 'qz_requestinganewappointmentorupdatingdata'),
  copyofthepassingcertificate: kind('نسخة من شهادة الاجتياز', 'Passing certificate', 'qz_newmuslimsponsorshiprequest'),
  copyofthepassport: kind('نسخة من جواز السفر', 'Passport copy', 'qz_requestinganewappointmentorupdatingdata'),
  copyofthepreviouspermit: kind('نسخة من التصريح السابق', 'Previous permit', 'qz_rip_religiousactivity'),
  copyofthequranorthescientificmaterial: kind('نسخة من المصحف أو المادة العلمية', 'Copy of the Quran or material', 'qz_rip_publicationorprinting'),
  copyofthescientificmaterial: kind('نسخة من المادة العلمية', 'Scientific material', 'qz_rip_event_islamicinstitute'),
  curriculumvitaeofthelecturerguide: kind('السيرة الذاتية للمحاضر أو المشرف', 'CV of the lecturer or supervisor', 'qz_rip_religiousactivity'),
  cv: kind('السيرة الذاتية', 'CV', 'qz_nm_externalcooperation', 'qz_r_ircmu_islamicinstitute', 'qz_ria_assignemployees'),
  cvofthelecturersandguide: kind('السيرة الذاتية للمحاضر والمشرف', 'CVs of lecturers and supervisor', 'qz_rip_event_islamicinstitute'),
  decreeofincorporationorcommerciallicense: kind('قرار التأسيس أو الرخصة التجارية', 'Decree of incorporation or commercial licence', 'qz_requestingthedisbursementofzakatandalms'),
  electricitybill: kind('فاتورة الكهرباء', 'Electricity bill', 'qz_r_certificate_whomitconcern'),
  emiratesid: kind('الهوية الإماراتية', 'Emirates ID', 'qz_requesttoholdacharitableevent', 'qz_requestforissuingtentpermit'),
  emiratesidcopy: kind('نسخة من الهوية الإماراتية', 'Emirates ID', 'qz_registertolvaneworkshops', 'qz_locatingplotofland_masjid'),
  employeeslist: kind('قائمة الموظفين', 'List of employees', 'qz_charities_newlicense', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  financialreport: late('التقرير المالي', 'Financial report', 'qz_requesttoholdacharitableevent'),
  idcardcopy: kind('نسخة من الهوية الإماراتية', 'ID card', 'qz_newmuslimsponsorshiprequest', 'qz_ric_convertingtoislam', 'qz_r_ircmu_islamicinstitute'),
  identityphoto: kind('نسخة من الهوية الإماراتية', 'Identity photo', 'qz_registrationforthedepartmentsinitiative'),
  landdesign: kind('مخطط الأرض', 'Land design'),
  letterfortheparty: kind('خطاب موجه إلى الجهة', 'Letter for the party', 'qz_r_ircmu_islamicinstitute'),
  messagefromtheheadoftheadministrationcenter: kind('خطاب من رئيس إدارة المركز', 'Letter of the head of administration', 'qz_r_certificate_whomitconcern'),
  mosquesponsorshipdocument: kind('وثيقة رعاية المسجد', 'Mosque sponsorship document', 'qz_newmasjidworkercontract'),
  noobjectioncertificatetoreceivedonations: kind('شهادة عدم ممانعة من تلقي التبرعات', 'No-objection certificate for donations', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  onepersonalphoto: kind('صورة شخصية واحدة', 'One personal photo', 'qz_ric_convertingtoislam'),
  organizationauthority: kind('تفويض الجهة', 'Entity authorization', 'account'),
  otherattachments: kind('مرفقات أخرى', 'Other attachments', 'qz_registrationforthedepartmentsinitiative'),
  otherdocument: kind('مستندات أخرى', 'Other document', 'qz_ri_advisoryopinion_internet', 'qz_ri_advisoryopinion_official', 'qz_requestforissuingtentpermit', 'qz_rip_religiousactivity'),
  passport: kind('نسخة من جواز السفر', 'Passport', 'qz_registrationforthedepartmentsinitiative'),
  passportcopy: kind('نسخة من جواز سفر ساري الصلاحية', 'Valid passport', 'qz_registertolvaneworkshops', 'qz_registerlearningcourses', 'qz_ric_tc_rl_twc_update', 'qz_nm_externalcooperation', 'qz_r_ircmu_islamicinstitute', 'qz_ria_assignemployees'),
  passportvisacopy: kind('نسخة من جواز السفر والتأشيرة', 'Passport and visa', 'qz_ric_convertingtoislam'),
  passportvisaidcard: kind('نسخة من جواز السفر والتأشيرة والهوية', 'Passport, visa and ID card', 'qz_r_certificate_whomitconcern'),
  personalphoto: kind('صورة شخصية', 'Personal photo', 'qz_registertolvaneworkshops', 'qz_requesttoholdacharitableevent', 'qz_ria_assignemployees'),
  personalphotoofthechild: kind('صورة شخصية للطفل', 'Photo of the child', 'qz_ric_tc_rl_twc_update'),
  photograph: kind('صورة شخصية', 'Photograph', 'qz_requestinganewappointmentorupdatingdata'),
  picturesofthelecturersandtheguidespassports: kind('نسخ من جوازات سفر المحاضرين والمشرفين', 'Passports of lecturers and supervisors', 'qz_rip_event_islamicinstitute'),
  qualityofthedonationspecifications: kind('مواصفات جودة التبرع', 'Specifications of the donation', 'qz_donatetomasjid'),
  report: late('التقارير', 'Reports', 'qz_nm_externalcooperation'),
  reportofprogramsandactivities: kind('تقرير البرامج والأنشطة', 'Report of programmes and activities', 'qz_charities_newlicense', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  sampleadvertisingmaterial: kind('نموذج من المادة الإعلانية', 'Sample of the advertising material', 'qz_requesttoholdacharitableevent'),
  sampleoftheadvertisingmaterialifavailable: kind('نموذج من المادة الإعلانية، إن وجد', 'Sample of the advertising material, if available', 'qz_rip_event_islamicinstitute'),
  sitemap: kind('مخطط الموقع', 'Site map', 'qz_requestforissuingtentpermit'),
  statuteoftheassociation: kind('النظام الأساسي للجمعية', 'Statute of the association', 'qz_charities_newlicense', 'qz_rm_externalcharity', 'qz_nm_externalcooperation'),
  taxregistrationcertificate: kind('شهادة التسجيل الضريبي', 'Tax registration certificate', 'qz_requestingthedisbursementofzakatandalms'),
  testresult: kind('نتيجة الاختبار', 'Test result', 'qz_newmasjidworkercontract'),
  thebusinesslicenseoftheorganizerthecompany: kind('الرخصة التجارية للجهة المنظمة', 'Business licence of the organiser', 'qz_requesttoholdacharitableevent'),
  thedepartmentswrittenconsent: kind('موافقة الجهة الخاصة', 'Approval of the private authority', 'qz_rip_religiousactivity'),
  therestaurantscommerciallicense: kind('الرخصة التجارية للمطعم', 'Commercial licence of the restaurant', 'qz_requestforissuingtentpermit'),
  travelpermitordecision: kind('تصريح أو قرار السفر', 'Travel permit or decision', 'qz_requesttoissueatravelpermit'),
  validemiratesidcopyoravalidcopyofvisa: kind('نسخة من هوية أو إقامة سارية الصلاحية', 'Valid ID or residency', 'qz_registerlearningcourses'),
  validpassportcopy: kind('نسخة من جواز سفر ساري الصلاحية', 'Valid passport', 'qz_newmuslimsponsorshiprequest'),
  validresidencecopy: kind('نسخة من إقامة سارية الصلاحية', 'Valid residency', 'qz_newmuslimsponsorshiprequest'),
};

/**
 * Goes through all keys and keeps those whose row names the entity. The includes call works on an
 * array, so it compares whole names: a shortened entity name matches nothing and the result is
 * empty. The order is that of the table, not one chosen per entity. For
 * qz_requesttoholdacharitableevent this gives ten names, from acopyofthepassport to
 * thebusinesslicenseoftheorganizerthecompany, and firstKinds keeps nine of them, without
 * financialreport. For account it gives organizationauthority alone. The names are always keys of
 * the table, which is why firstKinds can read their rows without a check.
 */
export const kindsOf = (entity: string) => Object.keys(kinds).filter((name) => kinds[name].askedBy.includes(entity));

/** The kinds that a new request brings along. */
export const firstKinds = (entity: string) => kindsOf(entity).filter((name) => !kinds[name].isLate);

/** A kind as the app's record has it; its identifier tells nothing but the kind. */
export const kindByName = (internalName: string) => ({
  documentConfigurationId: identifier('documentconfiguration', internalName),
  documentConfigurationName: (kinds[internalName] ?? kinds['otherdocument']).name,
  documentConfigurationInternalName: internalName,
});

/**
 * Finds the kind by trying: each key is turned into its record, and the search stops at the first
 * identifier equal to the one given. It relies on identifier returning the same result for the
 * same two arguments, so the word documentconfiguration in kindByName must not change between
 * handing out an identifier and reading it back. The argument may be of any type, as strict
 * equality just fails for a wrong one. Without a match the answer is otherdocument, so callers
 * always receive a key of the table and can't tell an unknown identifier from a real
 * otherdocument.
 */
export const kindById = (id: unknown) =>
  Object.keys(kinds).find((name) => kindByName(name).documentConfigurationId === id) ?? 'otherdocument';
