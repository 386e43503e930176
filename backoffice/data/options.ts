/*
 * Holds the choices of the select fields per back office table and finds the right list or option
 * for an API property. Labels and lists that several tables need are built first and shared by
 * reference. A search ranks the lists of the table by name and takes an equal name, then a list
 * kept for the property in all forms, then a similar name. Resolving a value goes further: it also
 * tries the lookup records and the other lists of the table, and ends with an option made from the
 * value itself.
 */
import { createOptions, createOptionsByValue, t, type LocalizedText, type Option } from '../text';
import { statusOptions } from '../requests';
import { findLookupOption } from './lookups';

/**
 * Only the label is shared; the value of "Other" comes from the list around it. Where
 * `createOtherOption` appends it, the argument must equal the number of options before it: six
 * donation types are followed by `createOtherOption(6)`, which gives 266990006. Adding a donation
 * type means raising that argument too, or two options could share a value.
 */
const other = t('أخرى', 'Other');
/** Creates the option "Other". Its value depends on its position in the list. */
const createOtherOption = (place: number): Option => ({ value: 266990000 + place, label: other });

/**
 * Not interchangeable with `noYes`, which has the explicit values 0 and 1 and the opposite order.
 * With the wrong one of the two, a stored answer would get a wrong label or none.
 */
const yesNo = createOptions(t('نعم', 'Yes'), t('لا', 'No'));
/**
 * The values are written out: 0 means no and 1 means yes. The list serves the questions about
 * disability, illness and nursing. Other yes-or-no fields have values of their own, such as 1 for
 * no and 2 for yes in `qz_competitions_pelvar`.
 */
const noYes = createOptionsByValue({ '0': t('لا', 'No'), '1': t('نعم', 'Yes') });
/**
 * The courses in `offers.ts` write the same two labels with the values 266990000 for male and
 * 266990001 for female, so keep male first when the list changes.
 */
const gender = createOptions(t('ذكر', 'Male'), t('أنثى', 'Female'));
/**
 * Describes an audience, not one person, hence the third choice. The activity and session tables
 * use it for their attendees or target gender, while `gender` has no entry for everybody.
 */
const audienceGender = createOptions(t('ذكور', 'Men'), t('إناث', 'Women'), t('الجميع', 'Everybody'));
/**
 * The general property table further down hands out this list too, so a table without a marital
 * status field of its own still resolves `maritalStatus` to these four choices.
 */
const maritalStatus = createOptions(
  t('أعزب', 'Single'),
  t('متزوج', 'Married'),
  t('مطلق', 'Divorced'),
  t('أرمل', 'Widowed'),
);
/**
 * The tuple type promises exactly two entries, because some lists pick them by index to give them
 * the values 0 and 1, with "Other" as 2, while others spread them into `createOptions`. A further
 * language belongs in the list that needs it, as Urdu does for lecturers.
 */
const languages: [LocalizedText, LocalizedText] = [t('العربية', 'Arabic'), t('الإنجليزية', 'English')];
/**
 * Tables name this field differently, for example "Educational Level" or "Education Level", but
 * share the list. In the advisory opinion tables "educationallevel" neither equals nor contains
 * "educationlevel", so `educationLevel` reaches this list there through the general property
 * table.
 */
const education = createOptions(
  t('ابتدائي', 'Primary'),
  t('ثانوي', 'Secondary'),
  t('دبلوم', 'Diploma'),
  t('بكالوريوس', 'Bachelor’s degree'),
  t('دراسات عليا', 'Postgraduate'),
);
/**
 * The week starts on Saturday, and `activityDays` counts from there: Saturday is 1, Sunday 2 and
 * Friday 7. The courses in `offers.ts` use the same numbers, for example 2 for Sunday and 4 for
 * Tuesday, so the order must not change. The working days fields take the plain labels without
 * "Daily".
 */
const weekdays = [
  t('السبت', 'Saturday'),
  t('الأحد', 'Sunday'),
  t('الاثنين', 'Monday'),
  t('الثلاثاء', 'Tuesday'),
  t('الأربعاء', 'Wednesday'),
  t('الخميس', 'Thursday'),
  t('الجمعة', 'Friday'),
];
/** The seven weekdays (values 1 to 7) and the option "Daily" (value 8). */
const activityDays = createOptionsByValue(
  Object.fromEntries([...weekdays, t('يومياً', 'Daily')].map((day, index) => [String(index + 1), day])),
);
/**
 * Shared by the working hours of charities and institutes and by the learning courses. The
 * memorization times in `qz_workshop` are a finer list of their own and do not follow changes
 * here.
 */
const periods = createOptions(t('صباحي', 'Morning'), t('مسائي', 'Evening'));
/**
 * The plots in `offers.ts` pick from this list with `index % 3`, so it needs at least three
 * entries: plot index 4 gets entry 1, "Mosque". A fourth entry would not be given to any plot.
 */
const mosqueTypes = createOptions(t('جامع', 'Friday mosque'), t('مسجد', 'Mosque'), t('مصلى', 'Prayer room'));
/**
 * The `role` list below continues this one with the explicit values 266990005 and 266990006, which
 * fits five entries numbered from 266990000. A sixth entry here would call for new values there.
 */
const organisations = createOptions(
  t('جمعية خيرية', 'Charity'),
  t('مؤسسة إسلامية', 'Islamic institute'),
  t('مركز تحفيظ', 'Memorization centre'),
  t('جهة حكومية', 'Governmental entity'),
  other,
);
/**
 * These nine labels are not options yet, so that a table can extend them before they get values.
 * Two tables close the list with `createOtherOption(9)`; the institute events add "Trip" as the
 * tenth label and therefore use `createOtherOption(10)`. A new activity here moves the place of
 * "Other" in all three.
 */
const activities = [
  t('محاضرة', 'Lecture'),
  t('ندوة', 'Symposium'),
  t('دورة', 'Course'),
  t('مسابقة', 'Competition'),
  t('حلقة قرآنية', 'Quran circle'),
  t('معرض', 'Exhibition'),
  t('مؤتمر', 'Conference'),
  t('أمسية', 'Evening'),
  t('درس أسبوعي', 'Weekly lesson'),
];
/**
 * Each list that uses these two labels adds its own channels behind them. In the institute events
 * five more follow, which makes seven, so "Other" is created there with place 7. A third label
 * here would move that place to 8.
 */
const announcements = [t('وسائل التواصل الاجتماعي', 'Social media'), t('مطبوعات', 'Leaflets')];
/**
 * "Other" stands in the middle, not at the end. The two tables with an "Activity Place" field
 * share this order, so a change applies to both.
 */
const places = createOptions(t('مسجد', 'Mosque'), other, t('مقر الجهة', 'The entity’s premises'));

/**
 * The options of the select fields in the forms. The first key is a back office table, and the second key is the
 * English field name.
 */
export const optionSets: Record<string, Record<string, Option[]>> = {
  contact: {
    'Registration Type': createOptions(t('فرد', 'Individual'), t('جهة', 'Organization')),
    'Account Type': organisations,
    Gender: gender,
    'Marital Status': maritalStatus,
    'Preferred Language': createOptions(...languages),
    Education: education,
  },
  incident: {
    Type: createOptionsByValue({ '1': t('شكوى', 'Complaint'), '2': t('طلب', 'Request'), '3': t('استفسار', 'Enquiry') }),
    Category: createOptionsByValue({ '1': t('خدمة', 'Service'), '2': t('مسجد', 'Mosque'), '3': other }),
  },

  qz_ri_advisoryopinion_internet: {
    Language: createOptionsByValue({ '0': languages[0], '1': languages[1], '2': other }),
    'Educational Level': education,
  },
  qz_ri_advisoryopinion_official: {
    Language: createOptionsByValue({ '0': languages[0], '1': languages[1], '2': other }),
    'Educational Level': education,
  },
  qz_requestreligiouscouncil: {
    'Marital Status': maritalStatus,
    Language: createOptions(...languages),
    'Person Concerned in Counseling': createOptions(
      t('نفسي', 'Myself'),
      t('الزوج أو الزوجة', 'My spouse'),
      t('أحد الأبناء', 'A child'),
      t('أحد الوالدين', 'A parent'),
      other,
    ),
    'Counseling Priority': createOptions(t('عادية', 'Normal'), t('مهمة', 'Important'), t('عاجلة', 'Urgent')),
    'Counseling Type': createOptions(t('هاتفية', 'By telephone'), t('حضورية', 'In person'), t('مرئية', 'By video')),
    'Problem Classification': createOptions(
      t('زوجية', 'Marriage'),
      t('تربوية', 'Upbringing'),
      t('مالية', 'Money'),
      t('ميراث', 'Inheritance'),
      t('نفسية', 'Wellbeing'),
      other,
    ),
    'Problem Causing': createOptions(
      t('ضعف التواصل', 'Poor communication'),
      t('خلاف مالي', 'A dispute about money'),
      t('تدخل الأقارب', 'Relatives’ interference'),
      t('ضغوط العمل', 'Pressure at work'),
      t('السفر', 'Travel'),
      t('المرض', 'Illness'),
      other,
    ),
  },
  qz_requestfordepartmentpublications: {
    'Publication Type': [
      ...createOptions(
        t('كتاب', 'Book'),
        t('كتيّب', 'Booklet'),
        t('مجلة', 'Magazine'),
        t('تقويم', 'Calendar'),
        t('ملصق', 'Poster'),
        t('مطوية', 'Leaflet'),
        t('قرص مدمج', 'Disc'),
      ),
      createOtherOption(7),
    ],
  },
  qz_qibladirection: {
    'Request Type': createOptions(t('مسجد', 'Mosque'), t('منشأة أخرى', 'Other facility')),
    'Mosque Type': mosqueTypes,
    'Facility Type': createOptions(t('مدرسة', 'School'), t('مستشفى', 'Hospital'), t('مبنى مكاتب', 'Office building')),
  },
  qz_requestforquran: {
    Distributor: createOptions(t('مسجد', 'Mosque'), t('مركز', 'Centre'), t('جهة رسمية', 'Official entity'), other),
  },
  qz_quransubentity: {
    Size: createOptions(t('كبير', 'Large'), t('وسط', 'Medium'), t('صغير', 'Small')),
  },
  qz_donatetomasjid: {
    'Donation Type': [
      ...createOptions(
        t('سجاد', 'Carpets'),
        t('مكيفات', 'Air conditioners'),
        t('مصاحف', 'Copies of the Quran'),
        t('برادات مياه', 'Water coolers'),
        t('إنارة', 'Lighting'),
        t('صيانة', 'Maintenance'),
      ),
      createOtherOption(6),
    ],
  },
  qz_registrationforthedepartmentsinitiative: {
    Gender: gender,
    'Education level': education,
    'The applicant wishes to register': createOptionsByValue({
      '0': t('نفسه', 'Himself'),
      '1': t('طالباً', 'A student'),
    }),
    'Does participant suffer from any of disability?': noYes,
    'Does the participant suffer from any diseases?': noYes,
  },

  qz_competition_tolvanecenters: {
    'Branch Participated In': createOptions(
      t('القرآن كاملاً', 'The whole Quran'),
      t('عشرون جزءاً', 'Twenty parts'),
      t('عشرة أجزاء', 'Ten parts'),
      t('خمسة أجزاء', 'Five parts'),
    ),
    'Previous Candidate': createOptions(t('لا', 'No'), t('نعم', 'Yes')),
  },
  qz_competitions_pelvar: {
    'Participation Type': createOptions(t('فردية', 'Individual'), t('جماعية', 'Group')),
    'Submitted From': createOptions(t('حلقة تحفيظ', 'Memorization circle'), t('دورة شرعية', 'Religious course'), other),
    'Competition Type': createOptions(t('حفظ', 'Memorization'), t('تلاوة', 'Recitation'), t('ثقافية', 'Culture')),
    'Submitted From outside Islamic Knowledge Program': createOptionsByValue({
      '1': t('لا', 'No'),
      '2': t('نعم', 'Yes'),
    }),
  },
  qz_fridaykhotba: {
    Category: createOptions(t('العبادات', 'Worship'), t('الأخلاق', 'Character'), t('المجتمع', 'Society')),
  },
  qz_media: {
    Type: createOptions(
      t('أخبار', 'News'),
      t('تقارير أسبوعية', 'Weekly reports'),
      t('صور', 'Photos'),
      t('مقاطع فيديو', 'Videos'),
    ),
  },
  qz_workshop: {
    'Memorization Time': createOptions(
      t('بعد الفجر', 'After dawn'),
      t('صباحي', 'Morning'),
      t('بعد العصر', 'Afternoon'),
      t('بعد المغرب', 'After sunset'),
    ),
  },
  qz_registertolvaneworkshops: {
    Gender: gender,
    Transportation: yesNo,
    'Workshop Type': createOptions(
      t('حلقة في مسجد', 'Circle in a mosque'),
      t('حلقة عن بعد', 'Online circle'),
      t('حلقة في المركز', 'Circle at the centre'),
      t('حلقة صيفية في مسجد', 'Summer circle in a mosque'),
      t('حلقة للنساء في مسجد', 'Women’s circle in a mosque'),
      t('حلقة للكبار في مسجد', 'Adults’ circle in a mosque'),
    ),
    'The applicant wishes to register': createOptionsByValue({
      '1': t('نفسه', 'Himself'),
      '2': t('أحد الأبناء', 'A child'),
    }),
    'Are you a person of determination?': noYes,
    'Do you suffer from a chronic disease?': noYes,
    'We are very interested to know if you want nurse': noYes,
  },
  qz_seminar_pelvar: {
    'Registration Type': createOptions(t('جديد', 'New'), t('مستمر', 'Continuing')),
    'Request Type': createOptions(t('تحفيظ', 'Memorization'), t('دورة شرعية', 'Religious course')),
    Center: createOptions(t('مركز بيلفار', 'Pelvar centre'), t('مركز كوينبي', 'Quenby centre')),
    Program: createOptions(
      t('تجويد', 'Tajweed'),
      t('فقه', 'Jurisprudence'),
      t('سيرة', 'Biography of the Prophet'),
      t('تفسير', 'Interpretation'),
      other,
    ),
  },
  qz_registerlearningcourses: {
    'Education Level': education,
    'Registration Type': createOptions(t('جديد', 'New'), t('مستمر', 'Continuing')),
    'Requester Type': createOptions(t('مقيم', 'Resident'), t('زائر', 'Visitor'), t('مسلم جديد', 'New Muslim')),
    Time: periods,
  },
  qz_ric_tc_rl_twc_update: {
    'Certificate Type': createOptionsByValue({
      '1': t('شهادة طبق الأصل', 'True copy'),
      '2': t('شهادة لأطفال المسلمين الجدد', 'Certificate for a child'),
      '3': t('شهادة بدل فاقد', 'Replacement of a lost certificate'),
    }),
  },
  qz_newmuslimsponsorshiprequest: {
    Parties: createOptions(t('بنك', 'Bank'), t('إدارة الإقامة', 'Residency department'), t('محكمة', 'Court')),
  },
  qz_requestdefinitionofislamicculture: {
    Language: createOptions(...languages, other),
    Region: createOptions(t('كارسا', 'Karsa'), other),
  },
  qz_ric_convertingtoislam: {
    Language: createOptions(...languages, other),
    'Requester Type': createOptions(t('مقيم', 'Resident'), t('زائر', 'Visitor')),
    'Previous Religion': createOptions(
      t('المسيحية', 'Christianity'),
      t('الهندوسية', 'Hinduism'),
      t('البوذية', 'Buddhism'),
      t('لا دين', 'None'),
    ),
    'Source of Knowing Islam': createOptions(
      t('صديق', 'A friend'),
      t('العمل', 'Work'),
      t('الإنترنت', 'The Internet'),
      t('كتاب', 'A book'),
      t('مسجد', 'A mosque'),
      other,
    ),
    'Enrolling in Religious Program': yesNo,
    'Sharing your Islam Conversion in Media': yesNo,
  },

  qz_charities_newlicense: {
    'Charity Type': createOptions(t('جمعية', 'Association'), t('مؤسسة', 'Foundation')),
    'Activity Type': createOptions(
      t('إغاثة', 'Relief'),
      t('تعليم', 'Education'),
      t('صحة', 'Health'),
      t('رعاية الأيتام', 'Orphans'),
    ),
    'Activity Scope': createOptions(t('محلي', 'Local'), t('دولي', 'International')),
    'Working Days': createOptions(...weekdays),
    'Working Period': periods,
  },
  qz_nm_externalcooperation: {
    'Building Projects': createOptions(t('مسجد', 'Mosque'), t('مدرسة', 'School'), t('بئر', 'Well')),
    Sponsor: createOptions(t('كفالة يتيم', 'An orphan'), t('كفالة أسرة', 'A family'), t('كفالة طالب', 'A student')),
    'Seasonal Projects': createOptions(
      t('إفطار صائم', 'Iftar meals'),
      t('زكاة الفطر', 'Zakat al-Fitr'),
      t('الأضاحي', 'Sacrifices'),
    ),
  },
  qz_requestinganewappointmentorupdatingdata: {
    Gender: gender,
    'Marital Status': maritalStatus,
    'Type of Visa': createOptions(t('تأشيرة دخول', 'Entry visa'), t('إقامة', 'Residency')),
  },
  qz_requesttoholdacharitableevent: {
    'Event Type': createOptions(
      t('سوق خيري', 'Charity market'),
      t('حملة تبرعات', 'Donation campaign'),
      t('أمسية خيرية', 'Charity evening'),
    ),
    'Advertising by': createOptions(...announcements, t('الصحف', 'Newspapers')),
  },
  qz_sponsor: {
    Type: createOptions(t('فرد', 'Individual'), t('شركة', 'Company'), t('جهة حكومية', 'Governmental entity')),
  },
  qz_requestforissuingtentpermit: {
    'Request Types': createOptions(
      t('خيمة إفطار صائم', 'Fasting-breaking tent'),
      t('توزيع وجبات', 'Meals distribution'),
    ),
  },
  qz_requesttoissueatravelpermit: {
    'Country Name': createOptions(
      t('الأردن', 'Jordan'),
      t('مصر', 'Egypt'),
      t('كينيا', 'Kenya'),
      t('إندونيسيا', 'Indonesia'),
    ),
  },

  qz_r_ircmu_islamicinstitute: {
    'Organization Category': createOptions(
      t('تحفيظ القرآن', 'Quran memorization'),
      t('تعليم شرعي', 'Religious education'),
      t('خدمات الحج', 'Pilgrimage services'),
    ),
    'Working Days': createOptions(...weekdays),
    'Working Time': periods,
    'Building Type': createOptions(t('فيلا', 'Villa'), t('مبنى', 'Building'), t('طابق', 'Floor')),
    'Building Description': createOptions(t('ملك', 'Owned'), t('إيجار', 'Rented')),
    'Website / Social Media': createOptions(
      t('موقع إلكتروني', 'Web site'),
      t('فيسبوك', 'Facebook'),
      t('لا يوجد', 'None'),
    ),
  },
  qz_ria_assignemployees: {
    Gender: gender,
    'Marital Status': maritalStatus,
    'Candidate Assigned as': createOptions(
      t('دوام كامل', 'Full time'),
      t('دوام جزئي', 'Part time'),
      t('متطوع', 'Volunteer'),
    ),
  },
  qz_rip_event_islamicinstitute: {
    'Activity Type': [...createOptions(...activities, t('رحلة', 'Trip')), createOtherOption(10)],
    'Lecture Language': createOptions(...languages, other),
    'Activity Place': places,
    'Activity Days': activityDays,
    Target: [
      ...createOptions(
        t('الرجال', 'Men'),
        t('النساء', 'Women'),
        t('الشباب', 'Youth'),
        t('الأطفال', 'Children'),
        t('المسلمون الجدد', 'New Muslims'),
      ),
      createOtherOption(5),
    ],
    'Advertisement Type': [
      ...createOptions(
        ...announcements,
        t('الصحف', 'Newspapers'),
        t('الإذاعة', 'Radio'),
        t('التلفاز', 'Television'),
        t('رسائل نصية', 'Text messages'),
        t('لوحات', 'Billboards'),
      ),
      createOtherOption(7),
    ],
  },
  qz_r_certificate_whomitconcern: {
    'Request Type': createOptions(
      t('مركبات المؤسسة', 'Vehicles'),
      t('حساب الكهرباء', 'Electricity account'),
      t('بنك', 'Bank'),
      t('موظف', 'Employee'),
    ),
    Gender: gender,
  },
  qz_vehicle: { 'vehicle type': createOptions(t('حافلة', 'Bus'), t('سيارة', 'Car')) },
  qz_rip_religiousactivity: {
    'Activity Type': [...createOptions(...activities), createOtherOption(9)],
    'Activity Language': createOptions(...languages, other),
    'Activity Place': places,
    'Activity Days': activityDays,
    'Activity Subscription Fees': createOptions(t('مجاناً', 'Free'), t('برسوم', 'With a fee')),
    'Attendees Gender': audienceGender,
    'Invitation Type': createOptions(t('عامة', 'Public'), t('خاصة', 'Private')),
    'Advertisement Type': createOptions(...announcements, other),
  },
  qz_requestadvisoryboard: {
    'Session Type': createOptions(t('مجلس إفتاء', 'Fatwa session'), t('لقاء مفتوح', 'Open meeting')),
    Target: createOptions(t('الموظفون', 'Employees'), t('الطلاب', 'Students'), t('الجمهور', 'The public')),
    'Target Gender': audienceGender,
    'Material Needed': createOptions(t('شاشة عرض', 'Screen'), t('مكبر صوت', 'Loudspeaker'), t('حاسوب', 'Computer')),
    'Activity Days': activityDays,
  },
  qz_requestprovidelecturerreligiousactivity: {
    'Activity Type': [...createOptions(...activities), createOtherOption(9)],
    Target: createOptions(
      t('الموظفون', 'Employees'),
      t('الرجال', 'Men'),
      t('النساء', 'Women'),
      t('الشباب', 'Youth'),
      other,
      t('طلاب المدارس', 'School students'),
    ),
    'Target Gender': audienceGender,
    'Activity Days': activityDays,
    'Execution Place': createOptions(t('كارسا', 'Karsa'), t('خارج كارسا', 'Outside Karsa')),
    'Activity Language': createOptions(...languages, t('الأردية', 'Urdu'), other),
    'Presenting Activity Method': createOptions(t('حضوري', 'In person'), t('عن بعد', 'Online')),
    'Program Name': createOptions(t('زووم', 'Zoom'), t('تيمز', 'Teams'), t('ويبكس', 'Webex'), other),
  },
  qz_requestingthedisbursementofzakatandalms: {
    'Type of assistance': createOptionsByValue({
      '0': t('حالة', 'Case'),
      '1': t('مبادرة أو مشروع', 'Initiative or project'),
      '2': t('حالة ضمن مشروع', 'Case within a project'),
    }),
    Gender: gender,
    Purpose: createOptions(
      t('علاج', 'Treatment'),
      t('تعليم', 'Education'),
      t('سكن', 'Housing'),
      t('سداد دين', 'Settling a debt'),
      other,
    ),
  },
  qz_rip_publicationorprinting: {
    'Request type': createOptions(t('نشر', 'Publication'), t('طباعة', 'Printing')),
    'Article Type': [
      ...createOptions(
        t('مصحف', 'Quran'),
        t('كتاب', 'Book'),
        t('كتيّب', 'Booklet'),
        t('مجلة', 'Magazine'),
        t('مطوية', 'Leaflet'),
        t('تسجيل صوتي', 'Audio recording'),
        t('تسجيل مرئي', 'Video recording'),
      ),
      createOtherOption(7),
    ],
  },
  qz_scientificarticle: { Language: createOptions(...languages) },

  qz_newmasjidworkercontract: {
    'Request type': createOptions(t('عقد جديد', 'New contract'), t('تجديد عقد', 'Contract renewal')),
  },
  qz_providealternativemasjidworker: {
    'Request Type': createOptions(t('إجازة', 'Leave'), t('مرض', 'Illness'), t('شاغر', 'Vacancy')),
    Category: createOptions(t('إمام', 'Imam'), t('مؤذن', 'Muezzin'), t('عامل', 'Worker')),
    'Requester Type': createOptions(t('متبرع', 'Donor'), t('جهة حكومية', 'Governmental entity')),
  },
  qz_renewresidencemasjidworker: {
    'Residence Renewal for': createOptions(
      t('عامل المسجد', 'The mosque worker'),
      t('عائلة عامل المسجد', 'The worker’s family'),
    ),
  },
  qz_locationofplotentity: {
    'Mosque Type': mosqueTypes,
    'Estimated Cost': createOptions(
      t('أقل من مليون درهم', 'Below one million'),
      t('من مليون إلى ثلاثة ملايين', 'One to three million'),
      t('أكثر من ثلاثة ملايين', 'Above three million'),
    ),
  },
};

/** The options of the select fields that have the same options in all forms. The keys are property names. */
const optionsByProperty: Record<string, Option[]> = {
  registrationType: optionSets['contact']['Registration Type'],
  organizationType: organisations,
  role: [
    ...organisations,
    { value: 266990005, label: t('فرد', 'Individual') },
    { value: 266990006, label: t('فئة خاصة', 'Special category') },
  ],
  accountType: createOptionsByValue({ '5': t('مسؤول النظام', 'System administrator'), '6': t('فرد', 'Individual') }),
  contactRole: createOptionsByValue({
    '2': t('منسق', 'Coordinator'),
    '4': t('عضو', 'Member'),
    '5': t('مسؤول النظام', 'System administrator'),
  }),
  actionNeeded: createOptionsByValue({
    '1': t('جديد', 'New'),
    '2': t('تجديد', 'Renew'),
    '3': t('إلغاء', 'Cancel'),
    '4': t('تحديث', 'Modify'),
  }),
  statusReason: statusOptions,
  status: statusOptions,
  gender,
  maritalStatus,
  preferredLanguage: createOptions(...languages),
  education,
  educationLevel: education,
  // Select fields in lists, for example in the list of vehicles of a request.
  size: optionSets['qz_quransubentity']['Size'],
  language: createOptions(...languages),
  type: optionSets['qz_sponsor']['Type'],
  vehicleType: optionSets['qz_vehicle']['vehicle type'],
};

/** The names of back office fields, by API property name. Only names that differ completely are listed. */
const fieldNames: Record<string, string> = {
  authorMaterialType: 'Article Type',
  employmentType: 'Candidate Assigned as',
  requestorType: 'The applicant wishes to register',
  targetAuthority: 'Parties',
};

/**
 * Brings a form label and an API property to the same form: "Marital Status" and `maritalStatus`
 * both become "maritalstatus". Digits, spaces and punctuation vanish, so names that differ only in
 * these count as equal. A name without Latin letters becomes an empty string, which `compareNames`
 * rates as similar to every non-empty name.
 */
const normalizeName = (name: string) => name.toLowerCase().replace(/[^a-z]/g, '');

/**
 * The grades run from best to worst. `rankOptionSets` turns them into sort numbers through a
 * `Record` of this type, so the compiler asks for a number when a grade is added.
 */
type NameMatch = 'equal' | 'similar' | 'different';

/**
 * Expects names that have been through `normalizeName`, because the comparison itself is sensitive
 * to case and spaces. Containment counts in both directions: "days" is similar to "activitydays",
 * and "educationlevel" is similar to "education".
 */
function compareNames(name: string, otherName: string): NameMatch {
  if (name === otherName) return 'equal';
  return name.includes(otherName) || otherName.includes(name) ? 'similar' : 'different';
}

/**
 * Sorts the option lists of a back office table by how similar their field name is to a property name. The most similar
 * one comes first.
 */
function rankOptionSets(property: string, entity: string): { options: Option[]; nameMatch: NameMatch }[] {
  // The exceptions come first: `targetAuthority` is compared as "parties", a field name that
  // nothing in the property resembles. A property without an entry there is compared under its own
  // name.
  const propertyName = normalizeName(fieldNames[property] ?? property);
  // A table without option lists gives an empty array here, not an error. `findOptions` then has
  // only the general property table left.
  const rankedOptionSets = Object.entries(optionSets[entity] ?? {}).map(([fieldName, options]) => ({
    options,
    nameMatch: compareNames(normalizeName(fieldName), propertyName),
  }));
  // Lower numbers sort first. For `target` in `qz_requestadvisoryboard`, the field "Target" is
  // equal (0) and so comes before "Target Gender", which is only similar (1).
  const ranks: Record<NameMatch, number> = { equal: 0, similar: 1, different: 2 };
  // `map` has made a new array, so sorting it in place leaves `optionSets` untouched. The sort is
  // stable: lists with the same grade keep the order in which the table declares them, and the
  // first declared one wins a tie.
  return rankedOptionSets.sort((one, other) => ranks[one.nameMatch] - ranks[other.nameMatch]);
}

/**
 * Finds the options of a select field by its property name. If no option list has this name, returns the list with the
 * most similar name.
 */
export function findOptions(property: string, entity = 'contact'): Option[] | undefined {
  // Looking at the top entry is enough: if it is not equal, no list of the table is. It is
  // undefined for a table without lists, which the optional chaining below lets pass.
  const bestOptionSet = rankOptionSets(property, entity).at(0);
  // An equal name in the table beats the general list: `type` on `incident` gives complaint,
  // request and enquiry, not the sponsor types that the general table holds for `type`.
  if (bestOptionSet?.nameMatch === 'equal') return bestOptionSet.options;
  // The general list goes before a merely similar name. For `gender` in `qz_requestadvisoryboard`
  // the closest field is "Target Gender", with men, women and everybody; this line returns male
  // and female instead.
  if (optionsByProperty[property]) return optionsByProperty[property];
  // A similar name is the last resort: `days` in `qz_requestadvisoryboard` has no general list and
  // gets the options of "Activity Days". With nothing similar either, the result is undefined,
  // which callers have to handle.
  return bestOptionSet?.nameMatch === 'similar' ? bestOptionSet.options : undefined;
}

/** Returns the option with the given value. An unknown value is also used as the label. */
export function findOption(value: unknown, property: string, entity = 'contact'): Option {
  // Values are numbers in some lists and strings in others, so both sides are compared as text:
  // 266990001 and "266990001" are the same choice.
  const hasValue = (option: Option) => String(option.value) === String(value);
  // The list of the property has to come first, since one value can stand for different choices:
  // in `incident`, 3 is "Enquiry" as a type and "Other" as a category.
  const optionOfProperty = findOptions(property, entity)?.find(hasValue);
  if (optionOfProperty) return optionOfProperty;
  // Lookup records are searched by ID alone, whatever the property or table. This resolves fields
  // such as a mosque or a nationality, whose choices are in `lookupLists` and not in `optionSets`.
  const lookupOption = findLookupOption(value);
  if (lookupOption) return lookupOption;
  // Tries all lists of the table, the most similar names first, for a property that led to no list
  // or to one without this value. For example, a property `kind` on `incident` resembles neither
  // field. If no lookup record has the ID 3, the value 3 then gives "Enquiry" from "Type", which
  // is declared before "Category" with its "Other".
  const allOptionsOfEntity = rankOptionSets(property, entity).flatMap(({ options }) => options);
  const optionOfEntity = allOptionsOfEntity.find(hasValue);
  if (optionOfEntity) return optionOfEntity;
  // Callers get an option in every case. The cast only satisfies the compiler: a number stays a
  // number in `value`, and null or undefined shows up as the label "null" or "undefined".
  return { value: value as string, label: t(String(value), String(value)) };
}
