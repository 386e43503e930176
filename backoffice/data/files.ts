import { identifier, t, type Text } from '../text';

/** The permit or certificate that the department issues. */
export const permit = 'permitdocument';

/** The kinds of attachment by internal name: the key of the file field that collects them, and of the files read back. */
const kinds: Record<string, Text> = {
  [permit]: t('الشهادة', 'Certificate'),
  rejectiondocument: t('مستند الرفض', 'Rejection document'),
  accountstatementofthelastsixmonths: t('كشف حساب آخر 6 أشهر', 'Account statement of the last six months'),
  acopyofthepassport: t('نسخة من جواز السفر', 'Passport copy'),
  addattachment: t('إضافة مرفق', 'Attachment'),
  addnewcontractdocdocxxlsxlsxpdf: t('العقد الجديد الموقّع', 'New contract'),
  administrativeinterviewsform: t('نموذج المقابلات الإدارية', 'Administrative interviews form'),
  amountdisbursementreport: t('تقرير صرف المبلغ', 'Disbursement report'),
  amountoftheprimemoneyandsourcesoffinancing: t('رأس المال ومصادر التمويل', 'Capital and sources of financing'),
  anofficialletterprovidedbythecharitylicensedbythedepartment: t(
    'خطاب من الجمعية الخيرية المرخصة',
    'Letter of the licensed charity',
  ),
  attachacopyoftheapplication: t('نسخة من الطلب', 'Copy of the application'),
  attachthelistofbeneficiaries: t('قائمة المستفيدين', 'List of beneficiaries'),
  bankaccountinformationletter: t('خطاب بيانات الحساب البنكي', 'Bank account letter'),
  carownership: t('ملكية المركبة', 'Car ownership'),
  certificateofgoodconduct: t('شهادة حسن السيرة والسلوك', 'Certificate of good conduct'),
  charitableeventstobeheldinanopenorpublicplaceorahotelthroughitmustbepresented: t(
    'تصريح دائرة السياحة',
    'Permit of the tourism department',
  ),
  coloredcopyofthepassportincludingresidencyorvisafornoncitizens: t(
    'نسخة ملونة من جواز السفر مع الإقامة',
    'Coloured passport copy with residency',
  ),
  coloredpersonalphotoofthelecturer: t('صورة شخصية ملونة للمحاضر', 'Coloured photo of the lecturer'),
  commerciallicense: t('الرخصة التجارية', 'Commercial licence'),
  commerciallicenseofthebeneficiary: t('الرخصة التجارية للجهة المستفيدة', 'Commercial licence of the beneficiary'),
  copiesofthescientificcertificatesofthelecturer: t(
    'نسخ من الشهادات العلمية للمحاضر',
    'Academic certificates of the lecturer',
  ),
  copyofembracingislamcertificate: t('نسخة من شهادة إشهار الإسلام', 'Certificate declaring Islam'),
  copyofentryvisa: t('نسخة من تأشيرة الدخول', 'Entry visa'),
  copyofpassportoridcard: t('نسخة من جواز السفر أو الهوية الإماراتية', 'Passport or Emirates ID'),
  copyofresidencyforexpatriates: t('نسخة من الإقامة لغير المواطنين', 'Residency of expatriates'),
  copyofresidencyfornoncitizens: t('نسخة من الإقامة لغير المواطنين', 'Residency of non-citizens'),
  copyofresidencyfornongulfnationals: t('نسخة من الإقامة لغير الخليجيين', 'Residency of non-Gulf nationals'),
  copyoftheacademiccertificate: t('نسخة من الشهادة العلمية', 'Academic certificate'),
  copyoftheadvertisingmaterialifavailable: t('نسخة من المادة الإعلانية، إن وجدت', 'Advertising material, if available'),
  copyoftheapprovalissuedbytheresearchdepartmentonthescientificmaterial: t(
    'موافقة إدارة البحوث على المادة العلمية',
    'Approval of the research department',
  ),
  copyofthebuildingpermit: t('نسخة من تصريح البناء', 'Building permit'),
  copyofthechildspassport: t('نسخة من جواز سفر الطفل', 'Passport of the child'),
  copyofthecontractconcludedbetweenthedonorandtheconsultant: t(
    'نسخة من العقد المبرم بين المتبرع والاستشاري',
    'Contract of donor and consultant',
  ),
  copyofthecontractconcludedbetweenthedonorandthecontractor: t(
    'نسخة من العقد المبرم بين المتبرع والمقاول',
    'Contract of donor and contractor',
  ),
  copyofthecvinarabic: t('السيرة الذاتية بالعربية', 'CV in Arabic'),
  copyoftheemiratesidcard: t('نسخة من الهوية الإماراتية', 'Emirates ID'),
  copyofthemotherandfathersislamdeclarationcertificateoriginal: t(
    'شهادة إشهار إسلام الأم والأب',
    'Parents’ certificates declaring Islam',
  ),
  copyofthemotherorfatherspassportincludesresidency: t(
    'نسخة من جواز سفر الأم أو الأب مع الإقامة',
    'Passport of mother or father with residency',
  ),
  copyofthemutualagreement: t('نسخة من عقد التراضي', 'Mutual agreement'),
  copyofthenationalidentity: t('نسخة من الهوية الوطنية', 'National ID'),
  copyofthepassingcertificate: t('نسخة من شهادة الاجتياز', 'Passing certificate'),
  copyofthepassport: t('نسخة من جواز السفر', 'Passport copy'),
  copyofthepreviouspermit: t('نسخة من التصريح السابق', 'Previous permit'),
  copyofthequranorthescientificmaterial: t('نسخة من المصحف أو المادة العلمية', 'Copy of the Quran or material'),
  copyofthescientificmaterial: t('نسخة من المادة العلمية', 'Scientific material'),
  curriculumvitaeofthelecturerguide: t('السيرة الذاتية للمحاضر أو المشرف', 'CV of the lecturer or supervisor'),
  cv: t('السيرة الذاتية', 'CV'),
  cvofthelecturersandguide: t('السيرة الذاتية للمحاضر والمشرف', 'CVs of lecturers and supervisor'),
  decreeofincorporationorcommerciallicense: t(
    'قرار التأسيس أو الرخصة التجارية',
    'Decree of incorporation or commercial licence',
  ),
  electricitybill: t('فاتورة الكهرباء', 'Electricity bill'),
  emiratesid: t('الهوية الإماراتية', 'Emirates ID'),
  emiratesidcopy: t('نسخة من الهوية الإماراتية', 'Emirates ID'),
  employeeslist: t('قائمة الموظفين', 'List of employees'),
  financialreport: t('التقرير المالي', 'Financial report'),
  idcardcopy: t('نسخة من الهوية الإماراتية', 'ID card'),
  identityphoto: t('نسخة من الهوية الإماراتية', 'Identity photo'),
  landdesign: t('مخطط الأرض', 'Land design'),
  letterfortheparty: t('خطاب موجه إلى الجهة', 'Letter for the party'),
  messagefromtheheadoftheadministrationcenter: t('خطاب من رئيس إدارة المركز', 'Letter of the head of administration'),
  mosquesponsorshipdocument: t('وثيقة رعاية المسجد', 'Mosque sponsorship document'),
  noobjectioncertificatetoreceivedonations: t(
    'شهادة عدم ممانعة من تلقي التبرعات',
    'No-objection certificate for donations',
  ),
  onepersonalphoto: t('صورة شخصية واحدة', 'One personal photo'),
  organizationauthority: t('تفويض الجهة', 'Entity authorization'),
  otherattachments: t('مرفقات أخرى', 'Other attachments'),
  otherdocument: t('مستندات أخرى', 'Other document'),
  passport: t('نسخة من جواز السفر', 'Passport'),
  passportcopy: t('نسخة من جواز سفر ساري الصلاحية', 'Valid passport'),
  passportvisacopy: t('نسخة من جواز السفر والتأشيرة', 'Passport and visa'),
  passportvisaidcard: t('نسخة من جواز السفر والتأشيرة والهوية', 'Passport, visa and ID card'),
  personalphoto: t('صورة شخصية', 'Personal photo'),
  personalphotoofthechild: t('صورة شخصية للطفل', 'Photo of the child'),
  photograph: t('صورة شخصية', 'Photograph'),
  picturesofthelecturersandtheguidespassports: t(
    'نسخ من جوازات سفر المحاضرين والمشرفين',
    'Passports of lecturers and supervisors',
  ),
  qualityofthedonationspecifications: t('مواصفات جودة التبرع', 'Specifications of the donation'),
  report: t('التقارير', 'Reports'),
  reportofprogramsandactivities: t('تقرير البرامج والأنشطة', 'Report of programmes and activities'),
  sampleadvertisingmaterial: t('نموذج من المادة الإعلانية', 'Sample of the advertising material'),
  sampleoftheadvertisingmaterialifavailable: t(
    'نموذج من المادة الإعلانية، إن وجد',
    'Sample of the advertising material, if available',
  ),
  sitemap: t('مخطط الموقع', 'Site map'),
  statuteoftheassociation: t('النظام الأساسي للجمعية', 'Statute of the association'),
  taxregistrationcertificate: t('شهادة التسجيل الضريبي', 'Tax registration certificate'),
  testresult: t('نتيجة الاختبار', 'Test result'),
  thebusinesslicenseoftheorganizerthecompany: t('الرخصة التجارية للجهة المنظمة', 'Business licence of the organiser'),
  thedepartmentswrittenconsent: t('موافقة الجهة الخاصة', 'Approval of the private authority'),
  therestaurantscommerciallicense: t('الرخصة التجارية للمطعم', 'Commercial licence of the restaurant'),
  travelpermitordecision: t('تصريح أو قرار السفر', 'Travel permit or decision'),
  validemiratesidcopyoravalidcopyofvisa: t('نسخة من هوية أو إقامة سارية الصلاحية', 'Valid ID or residency'),
  validpassportcopy: t('نسخة من جواز سفر ساري الصلاحية', 'Valid passport'),
  validresidencecopy: t('نسخة من إقامة سارية الصلاحية', 'Valid residency'),
};

const externalCharity =
  'statuteoftheassociation employeeslist reportofprogramsandactivities accountstatementofthelastsixmonths noobjectioncertificatetoreceivedonations commerciallicense';

/** The kinds that an entity asks for; those after the bar come later, when a report or a signature is due. */
const asked: Record<string, string> = {
  account: 'organizationauthority',
  qz_ri_advisoryopinion_internet: 'otherdocument',
  qz_ri_advisoryopinion_official: 'otherdocument',
  qz_generalrequest: 'addattachment',
  qz_qibladirection:
    'copyofthebuildingpermit copyofthecontractconcludedbetweenthedonorandthecontractor copyofthecontractconcludedbetweenthedonorandtheconsultant',
  qz_donatetomasjid: 'qualityofthedonationspecifications',
  qz_registrationforthedepartmentsinitiative: 'identityphoto otherattachments passport',
  qz_competition_tolvanecenters: 'copyofpassportoridcard',
  qz_registertolvaneworkshops: 'personalphoto passportcopy emiratesidcopy',
  qz_registerlearningcourses: 'validemiratesidcopyoravalidcopyofvisa passportcopy',
  qz_ric_tc_rl_twc_update:
    'copyofthemotherorfatherspassportincludesresidency copyofthemotherandfathersislamdeclarationcertificateoriginal copyofthechildspassport personalphotoofthechild passportcopy',
  qz_newmuslimsponsorshiprequest:
    'copyofembracingislamcertificate validpassportcopy idcardcopy copyofthepassingcertificate validresidencecopy',
  qz_ric_convertingtoislam: 'passportvisacopy onepersonalphoto idcardcopy',
  qz_charities_newlicense:
    'statuteoftheassociation employeeslist reportofprogramsandactivities amountoftheprimemoneyandsourcesoffinancing',
  qz_rm_externalcharity: externalCharity,
  qz_nm_externalcooperation: `${externalCharity} cv passportcopy | report`,
  qz_requestinganewappointmentorupdatingdata:
    'copyofentryvisa photograph copyofthenationalidentity certificateofgoodconduct copyofthecvinarabic copyofthepassport copyofresidencyforexpatriates',
  qz_requesttoissueatravelpermit: 'travelpermitordecision',
  qz_requesttoholdacharitableevent:
    'commerciallicenseofthebeneficiary anofficialletterprovidedbythecharitylicensedbythedepartment acopyofthepassport emiratesid personalphoto copyofresidencyfornoncitizens thebusinesslicenseoftheorganizerthecompany sampleadvertisingmaterial charitableeventstobeheldinanopenorpublicplaceorahotelthroughitmustbepresented | financialreport',
  qz_requestforissuingtentpermit: 'emiratesid sitemap therestaurantscommerciallicense otherdocument',
  qz_r_ircmu_islamicinstitute: 'passportcopy cv idcardcopy letterfortheparty',
  qz_ria_assignemployees: 'passportcopy copyoftheacademiccertificate personalphoto certificateofgoodconduct cv',
  qz_rip_event_islamicinstitute:
    'cvofthelecturersandguide picturesofthelecturersandtheguidespassports copyofthescientificmaterial sampleoftheadvertisingmaterialifavailable',
  qz_r_certificate_whomitconcern:
    'carownership electricitybill messagefromtheheadoftheadministrationcenter passportvisaidcard',
  qz_rip_religiousactivity:
    'coloredcopyofthepassportincludingresidencyorvisafornoncitizens curriculumvitaeofthelecturerguide copyoftheemiratesidcard copiesofthescientificcertificatesofthelecturer copyofresidencyfornongulfnationals thedepartmentswrittenconsent coloredpersonalphotoofthelecturer copyoftheapprovalissuedbytheresearchdepartmentonthescientificmaterial copyoftheadvertisingmaterialifavailable otherdocument copyofthepreviouspermit',
  qz_requestingthedisbursementofzakatandalms:
    'decreeofincorporationorcommerciallicense taxregistrationcertificate bankaccountinformationletter attachacopyoftheapplication attachthelistofbeneficiaries | amountdisbursementreport',
  qz_rip_publicationorprinting: 'copyofthequranorthescientificmaterial',
  qz_newmasjidworkercontract:
    'mosquesponsorshipdocument testresult administrativeinterviewsform | addnewcontractdocdocxxlsxlsxpdf',
  qz_renewresidencemasjidworker: 'copyofthemutualagreement',
  qz_locatingplotofland_masjid: 'emiratesidcopy',
};

const words = (text: string | undefined) => text?.split(/[ |]+/).filter(Boolean) ?? [];

/** The kinds that a new request brings along. */
export const firstKinds = (entity: string) => words(asked[entity]?.split('|')[0]);

/** A kind as the app's record has it; its identifier tells nothing but the kind. */
export const kindByName = (internalName: string) => ({
  documentConfigurationId: identifier('documentconfiguration', internalName),
  documentConfigurationName: kinds[internalName] ?? kinds['otherdocument'],
  documentConfigurationInternalName: internalName,
});

export const kindsOf = (entity: string) => words(asked[entity]).map(kindByName);

export const kindById = (id: unknown) =>
  Object.keys(kinds).find((name) => kindByName(name).documentConfigurationId === id) ?? 'otherdocument';
