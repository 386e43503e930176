/*
 * Holds a bilingual service catalogue in two levels, audiences and groups of services, and turns
 * it into the records that callers ask for. A group lists its audiences by number and its services
 * as short tuples. `createServiceCard` expands a tuple into a full card, and `createServiceCards`
 * does so for a whole group, so `cardsOf`, `serviceCards` and `searchServices` all give cards of
 * the same shape. `groupsOf` and `getTerms` read the groups directly. The numbers join the levels,
 * so changing one means changing each place that refers to it. `serviceCards` is built while the
 * module loads, so the data and helpers it uses must stand above it.
 */
import type { RequestTargetsItem } from '../../src/app/api/request-targets';
import type { RecordData } from '../result-data';
import { createStableId, t, toPastedText, type LocalizedText } from '../text';
import { getPictureUrl, type PictureName } from './pictures';

/**
 * The groups below refer to these entries by `itemId`, and the numbers have gaps (1, 2, 4, 6, 7),
 * so they are keys and not positions in the list. Renumbering an entry without changing the groups
 * would detach its services. The `id` is different: it is derived from `itemUrl`, for example from
 * 'audience' and 'charities', so editing the URL changes what the ID is made from. The type adds
 * `name` as a `LocalizedText` because `createServiceCard` reads its `ar` and `en` texts
 * separately.
 */
export const audiences: (RecordData<RequestTargetsItem> & { name: LocalizedText })[] = [
  {
    itemId: 1,
    itemUrl: 'individuals',
    name: t('الأفراد', 'Individuals'),
    description: t(
      'فتاوى وشهادات ودورات وتبرعات للأفراد',
      'Fatwas, certificates, courses and donations for individuals',
    ),
  },
  {
    itemId: 2,
    itemUrl: 'official-parties',
    name: t('الجهات الرسمية', 'Official Parties'),
    description: t(
      'فعاليات دينية ومحاضرون ومطبوعات للجهات الرسمية',
      'Religious events, lecturers and publications for official parties',
    ),
  },
  {
    itemId: 4,
    itemUrl: 'islamic-institutes',
    name: t('المؤسسات الإسلامية', 'Islamic Institutes'),
    description: t(
      'تراخيص المؤسسات الإسلامية ومراكز التحفيظ وموظفوها',
      'Licences and staff of Islamic institutes and memorization centres',
    ),
  },
  {
    itemId: 6,
    itemUrl: 'charities',
    name: t('الجمعيات الخيرية', 'Charities'),
    description: t('تراخيص وفعاليات وتصاريح للجمعيات الخيرية', 'Licences, events and permits for charities'),
  },
  {
    itemId: 7,
    itemUrl: 'donors',
    name: t('المتبرعون', 'Donors'),
    description: t('خدمات المتبرعين للمساجد والعاملين فيها', 'Services for the donors of mosques and their workers'),
  },
].map((audience) => ({ id: createStableId('audience', audience.itemUrl), ...audience }));

/**
 * One entry of the catalogue in compact form. It is never returned as it stands: `groupsOf` turns
 * it into a request record and `createServiceCards` turns its services into cards.
 */
interface Group {
  /**
   * Must be unique among the groups. With a repeated number, `cardsOf` would return the services
   * of both groups, while `getTerms` would name only the first one.
   */
  itemId: number;
  /**
   * Passed on to the record unchanged. Lookups in this module go by `itemId`, so a URL can change
   * without breaking them.
   */
  itemUrl: string;
  /**
   * Serves three purposes: the name of the group, the title of its image, and the service named in
   * the first of its terms.
   */
  name: LocalizedText;
  /**
   * Holds `itemId` values of `audiences`. The order matters: `createServiceCard` takes the first
   * number as the audience that benefits, while `groupsOf` and `searchServices` accept a match at
   * any position. A group with services therefore needs at least one number, and the first must
   * exist in `audiences`.
   */
  audiences: number[];
  /**
   * Required for every group, even for the general request (27), whose picture `groupsOf` does not
   * look up.
   */
  picture: PictureName;
  /**
   * In `groups` the first number of a tuple is the final item ID. In the result of
   * `createLicenceServices` it is only an offset from 0 to 3, until `withFirstItemId` adds the
   * base. With base 51 the four licence services get 51, 52, 53 and 54, which is why the next
   * group starts at 55.
   */
  services: [itemId: number, itemUrl: string, name: LocalizedText][];
  /**
   * Left out means published, because `groupsOf` fills in `true`. It is a mark on the record and
   * not a filter: a group with `false` is still returned by `groupsOf`, and the functions that
   * create cards do not look at it.
   */
  isPublished?: boolean;
}

/** Creates the four services for a type of licence: new licence, renewal, modification and cancellation. */
const createLicenceServices = (what: LocalizedText): Group['services'] => [
  [0, 'new-license-registration', t(`ترخيص جديد ل${what.ar}`, `New license for ${what.en}`)],
  [1, 'renew-license-registration', t(`تجديد ترخيص ${what.ar}`, `Renew the license of ${what.en}`)],
  [
    2,
    'modify-license-registration-information',
    t(`تحديث بيانات ترخيص ${what.ar}`, `Modify the license of ${what.en}`),
  ],
  [3, 'cancel-license-registration', t(`إلغاء ترخيص ${what.ar}`, `Cancel the license of ${what.en}`)],
];
/** Gives the services of a group consecutive item IDs, starting at `firstItemId`. */
const withFirstItemId = (firstItemId: number, services: Group['services']) =>
  services.map(([offset, url, name]): Group['services'][number] => [firstItemId + offset, url, name]);

/**
 * The order here is the order of the results, since each function filters or maps the list without
 * sorting it. Service numbers must be unique across all groups, not just within one, because the
 * ID of a card is derived from that number alone. They do not follow the order of the groups: 61
 * belongs to group 26, and 62 to group 20. Service URLs do repeat, for example 'new-event' in
 * groups 13, 15 and 17, so a URL identifies a service only together with its group. A group may
 * have no services, as 25 and 29 do, and then it adds no cards.
 */
const groups: Group[] = [
  {
    itemId: 1,
    itemUrl: 'fatwa-request',
    name: t('طلب فتوى', 'Fatwa Request'),
    audiences: [1],
    picture: 'talk',
    services: [
      [1, 'request-personal-fatwa', t('فتوى للاستخدام الشخصي', 'Request Personal Fatwa')],
      [2, 'request-fatwa-for-official-use', t('طلب إصدار فتوى رسمية', 'Request Fatwa For Official Use')],
    ],
  },
  {
    itemId: 2,
    itemUrl: 'request-for-mufti-muslim-scholar-muslim-lecturer-preacher',
    name: t('توفير: مفتي / محاضر / واعظ', 'Request for Mufti (Muslim scholar) / Muslim Lecturer / Preacher'),
    audiences: [2, 4],
    picture: 'people',
    services: [
      [14, 'muslim-lecturer-preacher', t('طلب توفير محاضر لإقامة نشاط ديني', 'Muslim Lecturer / Preacher')],
      [15, 'mufti-muslim-scholar', t('طلب مجلس إفتاء', 'Mufti (Muslim Scholar)')],
    ],
  },
  {
    itemId: 3,
    itemUrl: 'request-issuance-of-permit-for-publication-or-printing-of-islamic-materials',
    name: t(
      'الموافقة لنشر وطباعة مواد إسلامية',
      'Request Issuance of Permit for Publication or Printing of Islamic Materials',
    ),
    audiences: [1, 2, 4],
    picture: 'document',
    services: [
      [
        16,
        'new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials',
        t('طلب التصريح لتداول أو طباعة المصاحف والمطبوعات', 'Permit For Publication Or Printing Of Islamic Materials'),
      ],
    ],
  },
  {
    itemId: 4,
    itemUrl: 'request-for-quran-or-department-publications',
    name: t('طلب مصحف أو مطبوعات الدائرة', 'Request for Quran or department publications'),
    audiences: [1, 2],
    picture: 'book',
    services: [
      [5, 'request-for-quran', t('طلب مصحف تولفان', 'Request For Quran')],
      [6, 'request-for-department-publications', t('طلب مطبوعات الدائرة', 'Request for department publications')],
    ],
  },
  {
    itemId: 5,
    itemUrl: 'family-religious-counseling',
    name: t('استشارة دينية أسرية', 'Family Religious Counseling'),
    audiences: [1],
    picture: 'people',
    services: [[7, 'request-for-family-religious-counseling', t('طلب استشارة دينية', 'Family Religious Counseling')]],
  },
  {
    itemId: 6,
    itemUrl: 'donate-to-masjid',
    name: t('تبرع عيني للمساجد', 'Donate to Masjid'),
    audiences: [1],
    picture: 'donation',
    services: [[8, 'register-in-donate-to-masjid', t('طلب تبرع عيني للمسجد', 'Donate To Masjid')]],
  },
  {
    itemId: 7,
    itemUrl: 'identification-of-the-muslim-faith',
    name: t('التعريف بالدين الإسلامي', 'Identification of the Muslim Faith'),
    audiences: [1],
    picture: 'talk',
    services: [
      [
        17,
        'request-for-identification-of-the-muslim-faith',
        t('طلب التعريف بالثقافة الإسلامية', 'Identification Of The Muslim Faith'),
      ],
    ],
  },
  {
    itemId: 8,
    itemUrl: 'issuance-of-a-certificate-declaring-islam',
    name: t('إصدار شهادة إشهار الإسلام', 'Issuance of a Certificate Declaring Islam'),
    audiences: [1],
    picture: 'certificate',
    services: [
      [
        18,
        'issuance-of-a-certificate-declaring-islam',
        t('إصدار شهادة إشهار الإسلام', 'Issuance of a Certificate Declaring Islam'),
      ],
    ],
  },
  {
    itemId: 9,
    itemUrl: 'to-whom-it-may-concern-certificate-for-the-new-muslim',
    name: t('شهادة لمن يهمه الأمر للمسلم الجديد', 'To Whom It May Concern Certificate for the new Muslim'),
    audiences: [1],
    picture: 'certificate',
    services: [
      [
        19,
        'to-whom-it-may-concern-for-muslim-children',
        t('لمن يهمه الأمر لأطفال المسلمين الجدد', 'To Whom It May Concern For Muslim Children'),
      ],
      [20, 'true-copy-certificate', t('شهادة طبق الأصل', 'True Copy Certificate')],
      [21, 'lost-of-replacement-request', t('شهادة بدل فاقد', 'Replacement Of A Lost Certificate')],
      [22, 'certificate-for-an-authority', t('شهادة لجهة رسمية', 'Certificate For An Authority')],
    ],
  },
  {
    itemId: 10,
    itemUrl: 'registration-in-courses-and-competitions-centers',
    name: t('التسجيل في دورات ومسابقات المراكز', 'Registration in courses and competitions centers'),
    audiences: [1],
    picture: 'book',
    services: [
      [
        9,
        'register-in-quaran-memorization-tolvane-centers',
        t('طلب التسجيل في حلقات مراكز تولفان', 'Register In Quran Memorization (Tolvane Centers)'),
      ],
      [
        11,
        'register-in-competition-tolvane-centers',
        t('طلب التسجيل في مسابقة القرآن الكريم', 'Register In Competition (Tolvane Centers)'),
      ],
      [
        12,
        'register-in-competitions-pelvar-quenby-center',
        t('طلب التسجيل في مسابقات أخرى', 'Register In Competitions (Pelvar/Quenby)'),
      ],
      [
        13,
        'register-in-seminar-pelvar-culture-quenby-center',
        t('طلب التسجيل في تحفيظ / دورات شرعية', 'Register In Seminar (Pelvar/Quenby)'),
      ],
      [
        23,
        'register-in-seminars-orvandel-center',
        t('تسجيل في دورات (مركز أورفانديل)', 'Register in Seminars (Orvandel Center)'),
      ],
    ],
  },
  {
    itemId: 11,
    itemUrl: 'locating-a-plot-of-land-to-build-masjid',
    name: t('تحديد قطعة أرض لبناء مسجد', 'Locating a plot of land to build Masjid'),
    audiences: [1],
    picture: 'mosque',
    services: [
      [
        24,
        'request-for-locating-a-plot-to-build-masjid',
        t('طلب تخصيص قطعة أرض لبناء مسجد', 'Locating A Plot Of Land To Build Masjid'),
      ],
    ],
  },
  {
    itemId: 12,
    itemUrl: 'qibla-direction',
    name: t('تحديد اتجاه القبلة', 'Qibla direction'),
    audiences: [1],
    picture: 'compass',
    services: [[25, 'request-for-qibla-direction', t('طلب تحديد اتجاه القبلة', 'Qibla Direction')]],
  },
  {
    itemId: 13,
    itemUrl: 'holding-an-religious-event',
    name: t('إقامة فعالية دينية', 'Holding a Religious Event'),
    audiences: [2],
    picture: 'event',
    services: [
      [26, 'new-event', t('إقامة فعالية دينية', 'New Religious Event')],
      [27, 'renew-event', t('تجديد إقامة فعالية دينية', 'Renew a Religious Event')],
      [28, 'modify-event-information', t('تحديث بيانات فعالية دينية', 'Modify a Religious Event')],
      [29, 'cancel-event', t('إلغاء إقامة فعالية دينية', 'Cancel a Religious Event')],
    ],
  },
  {
    itemId: 14,
    itemUrl: 'licensing-islamic-institutions-and-memorization-centers',
    name: t('ترخيص المؤسسات الإسلامية ومراكز التحفيظ', 'Licensing Islamic institutions and memorization centers'),
    audiences: [4],
    picture: 'certificate',
    services: [
      ...withFirstItemId(30, createLicenceServices(t('مؤسسة إسلامية أو مركز تحفيظ', 'an institute or centre'))),
      [34, 'to-whom-it-may-concern-certificate', t('طلب شهادة لمن يهمه الأمر', 'To Whom It May Concern Certificate')],
    ],
  },
  {
    itemId: 15,
    itemUrl: 'holding-an-religious-event-islamic-institute-memorization-center',
    name: t(
      'إقامة فعالية دينية (مؤسسة إسلامية / مركز تحفيظ)',
      'Holding a Religious Event (Islamic Institute / Memorization Center)',
    ),
    audiences: [4],
    picture: 'event',
    services: [
      [35, 'new-event', t('طلب إقامة فعالية دينية', 'New Religious Event')],
      [36, 'renew-event', t('تجديد إقامة فعالية دينية', 'Renew a Religious Event')],
      [37, 'modify-event-infomration', t('تحديث بيانات فعالية دينية', 'Modify a Religious Event')],
      [38, 'cancel-event', t('إلغاء إقامة فعالية دينية', 'Cancel a Religious Event')],
    ],
  },
  {
    itemId: 16,
    itemUrl: 'employee-recruitment-of-islamic-institutions-and-centers-of-memorization',
    name: t(
      'تعيين موظفين بالمؤسسات الإسلامية ومراكز التحفيظ',
      'Employee Recruitment of Islamic institutions and centers of memorization',
    ),
    audiences: [4],
    picture: 'people',
    services: [
      [39, 'new-recruitment', t('تعيين موظف جديد', 'New Recruitment')],
      [40, 'modify-employee-information', t('تحديث بيانات موظف', 'Modify Employee Information')],
      [41, 'terminate-employee-services', t('إنهاء خدمات موظف', 'Terminate Employee Services')],
    ],
  },
  {
    itemId: 17,
    itemUrl: 'holding-a-charitable-event',
    name: t('إقامة فعالية خيرية', 'Holding a charitable event'),
    audiences: [6, 1],
    picture: 'event',
    services: [
      [47, 'new-event', t('إقامة فعالية خيرية جديدة', 'New Charitable Event')],
      [48, 'modify-event-information', t('تحديث بيانات فعالية خيرية', 'Modify a Charitable Event')],
      [49, 'cancel-event', t('إلغاء فعالية خيرية', 'Cancel a Charitable Event')],
      [50, 'fasting-breaking-tent', t('خيمة إفطار صائم أو توزيع وجبات', 'Fasting-breaking Tent Or Meals Distribution')],
    ],
  },
  {
    itemId: 18,
    itemUrl: 'licensing-charities',
    name: t('ترخيص الجمعيات الخيرية', 'Licensing charities'),
    audiences: [6],
    picture: 'certificate',
    services: withFirstItemId(51, createLicenceServices(t('جمعية خيرية', 'a charity'))),
  },
  {
    itemId: 19,
    itemUrl: 'employee-recruitment-charities',
    name: t('تعيين موظفين بالجمعيات الخيرية', 'Employee Recruitment Charities'),
    audiences: [6],
    picture: 'people',
    services: [
      [55, 'new-recruitment', t('تعيين موظف جديد', 'New Recruitment')],
      [56, 'modify-employee-information', t('تحديث بيانات موظف', 'Modify Employee Information')],
      [57, 'terminate-employee-services', t('إنهاء خدمات موظف', 'Terminate Employee Services')],
    ],
  },
  {
    itemId: 20,
    itemUrl: 'cooperating-with-external-charities',
    name: t('التعاون مع جمعيات خيرية خارجية', 'Cooperating with external charities'),
    audiences: [6],
    picture: 'donation',
    services: [
      [58, 'register-new-external-charity', t('طلب تسجيل جمعية خارجية جديدة', 'Register New External Charity')],
      [
        59,
        'modify-external-charity-infromation',
        t('طلب تحديث بيانات جمعية خارجية', 'Modify External Charity Information'),
      ],
      [
        60,
        'new-cooperation-with-registered-external-charity',
        t('طلب التعاون مع جمعية خارجية مسجلة', 'New Cooperation With Registered External Charity'),
      ],
      [
        62,
        'modify-cooperation-with-registered-external-charity',
        t('طلب تحديث التعاون مع جمعية خارجية', 'Modify Cooperation With Registered External Charity'),
      ],
      [
        63,
        'cancel-cooperation-with-registered-external-charity',
        t('طلب إلغاء التعاون مع جمعية خارجية', 'Cancel Cooperation With Registered External Charity'),
      ],
    ],
  },
  {
    itemId: 21,
    itemUrl: 'masjid-worker-contracts',
    name: t('عقود العاملين في المسجد', 'Masjid Worker Contracts'),
    audiences: [7],
    picture: 'document',
    services: [
      [64, 'new-contract', t('طلب عقد تراضٍ جديد', 'New Contract')],
      [65, 'terminate-contract', t('طلب إنهاء عقد تراضٍ', 'Terminate Contract')],
    ],
  },
  {
    itemId: 22,
    itemUrl: 'provide-an-alternative-masjid-worker',
    name: t('توفير بديل للعاملين في المسجد', 'Provide an Alternative Masjid Worker'),
    audiences: [7],
    picture: 'people',
    services: [
      [
        66,
        'request-to-provide-an-alternative-masjid-worker',
        t('طلب توفير بديل مؤقت لمسجد', 'Provide An Alternative Masjid Worker'),
      ],
    ],
  },
  {
    itemId: 23,
    itemUrl: 'renew-visa-residence-masjid-worker',
    name: t('تجديد إقامة العاملين في المسجد', 'Renew Visa Residence Masjid Worker'),
    audiences: [7],
    picture: 'travel',
    services: [
      [67, 'renew-visa-residence-masjid-worker', t('طلب تجديد إقامة', 'Renew Visa Residence Masjid Worker')],
      [
        68,
        'renew-visa-residence-for-masjid-worker-s-family',
        t('طلب تجديد إقامة عائلة', 'Renew Visa Residence For Masjid Worker’s Family'),
      ],
    ],
  },
  {
    itemId: 24,
    itemUrl: 'business-travel',
    name: t('السفر لمهمة', 'Business Travel'),
    audiences: [6],
    picture: 'travel',
    services: [[69, 'request-business-travel', t('طلب الموافقة للسفر في مهمة خارجية', 'Business Travel')]],
  },
  {
    itemId: 25,
    itemUrl: 'endowments',
    name: t('الأوقاف', 'Endowments'),
    audiences: [1, 6],
    picture: 'donation',
    services: [],
    isPublished: false,
  },
  {
    itemId: 26,
    itemUrl: 'registration-for-the-department-s-initiatives',
    name: t('التسجيل في مبادرات الدائرة', 'Registration For the Department’s Initiatives'),
    audiences: [1],
    picture: 'event',
    services: [
      [
        61,
        'registration-for-the-department-s-initiatives',
        t('التسجيل في مبادرات الدائرة', 'Registration For the Department’s Initiatives'),
      ],
    ],
  },
  {
    itemId: 27,
    itemUrl: 'general-request',
    name: t('طلب خدمة عامة', 'General Request'),
    audiences: [1, 2, 4, 6, 7],
    picture: 'document',
    services: [[70, 'new-general-request', t('طلب خدمة عامة', 'General Request')]],
  },
  {
    itemId: 28,
    itemUrl: 'request-for-disbursement-of-zakat-and-charity-funds',
    name: t('طلب صرف أموال الزكاة والصدقات', 'Requesting the disbursement of zakat'),
    audiences: [2],
    picture: 'donation',
    services: [
      [
        71,
        'requesting-the-disbursement-zakat',
        t('طلب صرف أموال الزكاة والصدقات', 'Requesting the disbursement of zakat'),
      ],
    ],
  },
  {
    itemId: 29,
    itemUrl: 'meals-distribution',
    name: t('توزيع وجبات', 'Meals distribution'),
    audiences: [6],
    picture: 'donation',
    services: [],
  },
];

/**
 * Puts both texts in a paragraph element without escaping them. Callers may therefore pass markup
 * or entities, but must write a literal ampersand or angle bracket as an entity. It takes two
 * strings and not a `LocalizedText`, so an existing text is passed as its `ar` and `en` parts.
 */
const createParagraph = (ar: string, en: string) => t(`<p>${ar}</p>`, `<p>${en}</p>`);
/** Creates an HTML list with numbered steps in Arabic and English. */
function createSteps(...items: LocalizedText[]): LocalizedText {
  // Runs once for each language over the same items, so both lists have the same number of steps
  // in the same order.
  const createList = (language: 'ar' | 'en') => {
    // The numbers are not in the text: the `ol` element counts the items, so the order of the
    // arguments decides the numbering. The item texts go in as they are, so they must be valid
    // HTML.
    const listItems = items.map((item) => `<li>${item[language]}</li>`);
    // Without the explicit `join('')`, the array would be turned into text with a comma between
    // the items. With no items the result is an empty `<ol></ol>`.
    return `<ol>${listItems.join('')}</ol>`;
  };
  // The argument order is Arabic first, then English, as in the other calls of `t`. Swapping the
  // two would show each reader the other language without a type error, since both are strings.
  return t(createList('ar'), createList('en'));
}

/**
 * Expands a service tuple into a card. The number, URL, name, parent and beneficiaries come from
 * the catalogue, and the remaining texts are the same for each service. From the group it takes
 * the number, which becomes `parentId`, and only the first audience. For service 50 in group 17,
 * with audiences 6 and 1, the card names Charities as the beneficiaries, even when the service was
 * found through a search for audience 1.
 */
const createServiceCard = (
  { itemId: parentId, audiences: [audience] }: Group,
  [itemId, itemUrl, name]: Group['services'][number],
) => {
  // The `!` tells the compiler that the audience exists, but nothing checks it at run time. A
  // group with services and an unknown or missing first audience would throw here, and because
  // `serviceCards` is created during loading, the whole module would then fail to load.
  const people = audiences.find((one) => one.itemId === audience)!.name;
  // The ID uses the prefix 'subrequest', while `groupsOf` uses 'request'. This keeps the inputs
  // apart where a service and a group have the same number, as with service 1 and group 1. The
  // description fields come in several forms: paragraphs, an ordered list, text with entities such
  // as `&nbsp;`, and text that went through `toPastedText`. Code that shows them must treat them
  // as HTML, whereas `name` is plain text.
  return {
    itemId,
    id: createStableId('subrequest', String(itemId)),
    name,
    itemUrl,
    parentId,
    purposeOfTheRequest: toPastedText(
      createParagraph(
        `تتيح هذه الخدمة تقديم الطلب ومتابعته إلكترونياً: ${name.ar}.`,
        `Lets you apply online and follow your request: ${name.en}.`,
      ),
    ),
    proceduresToObtainTheRequest: createSteps(
      t('قدّم الطلب وأرفق المستندات.', 'Submit the request with its documents.'),
      t('تراجع الدائرة الطلب وقد تعيده للتصحيح.', 'The department reviews it and may return it for correction.'),
      t('تصلك رسالة بالنتيجة.', 'You receive a message with the result.'),
    ),
    timeNeededToObtainTheService: toPastedText(t('من ثلاثة إلى خمسة أيام عمل', 'Three to five working days')),
    executingParty: createParagraph('دائرة فيلمو', 'Velmo Department'),
    groupsBenefitingFromTheRequest: createParagraph(people.ar, people.en),
    formsAndDocumentsNeeded: createParagraph(
      'نسخة من الهوية الإماراتية، وما يذكره نموذج الطلب',
      'A copy of the Emirates ID, and what the form names',
    ),
    languageAvailableToProvideTheRequest: t('العربية&nbsp;والإنجليزية', 'Arabic &amp; English'),
    feesOfTheRequest: createParagraph('مجاناً', 'Free of charge'),
    channelsToObtainTheRequest: createParagraph(
      'التطبيق والموقع الإلكتروني ومراكز الخدمة',
      'The app, the web site and the service centres',
    ),
    partnersInProvidingTheRequest: createParagraph('لا يوجد', 'None'),
  };
};

/**
 * Lists the groups of an audience as request records. The audience arrives as text and is
 * converted to a number: '4' gives groups 2, 3, 14, 15, 16 and 27, in that order. Text that is not
 * a number becomes `NaN`, which no group contains, so the result is an empty list and not an
 * error. A group with several audiences appears under each of them with the same `id`, since that
 * is derived from the group's number only.
 */
export const groupsOf = (audience: string) =>
  groups
    .filter((group) => group.audiences.includes(Number(audience)))
    .map(({ itemId, itemUrl, name, picture, isPublished = true }) => ({
      itemId,
      itemUrl,
      id: createStableId('request', String(itemId)),
      name,
      imageTitle: name,
      // The general request has no image URL, because the app contains its image.
      imageUrl: itemId === 27 ? undefined : getPictureUrl(picture),
      isPublished,
      createOn: '2024-01-15T08:00:00.000Z',
    }));

/**
 * Takes just the group, so it can be passed straight to `flatMap`, which also supplies an index
 * and the array. Each call builds new card objects.
 */
const createServiceCards = (group: Group) => group.services.map((service) => createServiceCard(group, service));

/**
 * Gives the cards of one group: '12' gives a single card, for service 25. An unknown group and a
 * group without services both give an empty list, so callers can't tell the two apart by the
 * result.
 */
export const cardsOf = (groupId: string) =>
  groups.filter(({ itemId }) => itemId === Number(groupId)).flatMap(createServiceCards);

/**
 * All cards in catalogue order, created once when the module loads. A service stands here once,
 * however many audiences its group has. The objects are shared by everyone who imports the list,
 * whereas `cardsOf` and `searchServices` create new ones, so a change to a card here would not
 * appear in their results.
 */
export const serviceCards = groups.flatMap(createServiceCards);

/**
 * Searches the service catalogue of a target group, for example charities. The Arabic or English name must contain the
 * text.
 */
export function searchServices(audience: unknown, text: string) {
  // Lower case on both sides makes the match independent of case. Only the outer spaces are
  // removed. An empty text is contained in every name, so a blank search returns all services of
  // the audience.
  const searchText = text.trim().toLowerCase();
  // The audience can have any type here, so it goes through `Number`: 6 and '6' select the same
  // groups, while `undefined` becomes `NaN` and selects none.
  const groupsOfAudience = groups.filter((group) => group.audiences.includes(Number(audience)));
  // Only the name of the service is compared, not the name of its group or the description. For
  // audience 6, the text ' Tent ' becomes 'tent' and finds service 50, 'Fasting-breaking Tent Or
  // Meals Distribution'. The results keep the catalogue order and are not ranked.
  return groupsOfAudience
    .flatMap(createServiceCards)
    .filter(({ name }) => name.ar.toLowerCase().includes(searchText) || name.en.toLowerCase().includes(searchText));
}

/**
 * Returns the four terms for a group. Only the first depends on the group, so the others are the
 * same for each service.
 */
export const getTerms = (groupId: string) => {
  // An unknown number leaves `group` undefined. That is allowed: the first term then uses a
  // general wording in place of the name.
  const group = groups.find(({ itemId }) => itemId === Number(groupId));
  // The first term contains entities such as `&ldquo;`, so it must be shown as HTML. For group
  // '12' it names “Qibla direction”; for an unknown group the English text says “this service”.
  // The name is inserted without escaping, so a group name must itself be valid in HTML.
  return [
    t(
      `يقرّ مقدم الطلب بصحة البيانات والمستندات المقدمة في خدمة &laquo;${group?.name.ar ?? 'الدائرة'}&raquo;.`,
      `The applicant confirms that the data &amp; documents sent for &ldquo;${group?.name.en ?? 'this service'}&rdquo; are correct.`,
    ),
    toPastedText(
      t(
        'للدائرة أن تطلب مستندات إضافية أو أن تعيد الطلب للتصحيح.',
        'The department may ask for further documents or return the request for correction.',
      ),
    ),
    t(
      'يُلغى الطلب إذا لم يُستكمل خلال ثلاثين يوماً من إعادته.',
      'A returned request that is not completed within thirty days is closed.',
    ),
    t('لا يعدّ تقديم الطلب موافقة عليه.', 'Submitting a request does not mean that it is approved.'),
  ];
};
