/*
 * Holds fixed Arabic and English content: banners, legal texts, sponsors and the Ramadan pages.
 * The arrays are built once, when the module loads, and depend on no input. Sponsor logos take an
 * extra step: `createSponsors` hands each drawn SVG to `addPublishedFile`, and the sponsor record
 * keeps just the returned document ID.
 */
import { createOptions, createStableId, t } from '../text';
import { addPublishedFile } from './published-files';
import { drawLogo, getPictureUrl } from './pictures';

/**
 * The position of a banner decides both of its IDs: the first gets the seed "0" for `contentId`
 * and 1 for `itemId`, the third gets "2" and 3. A banner inserted in the middle shifts the IDs of
 * those after it, so new ones go at the end if the IDs must not change.
 */
export const banners = [
  {
    content: t(
      'خدمات الدائرة بين يديك: قدّم طلبك وتابعه من أي مكان',
      'The department’s services at hand: apply and follow your request from anywhere',
    ),
    imageTitle: t('الخدمات الإلكترونية', 'E-services'),
    imageUrl: getPictureUrl('document'),
  },
  {
    content: t(
      'سجّل في حلقات تحفيظ القرآن الكريم في مراكز تولفان: 04-321-0040',
      'Join the Quran memorization circles at the Tolvane centres: 04-321-0040',
    ),
    imageTitle: t('مراكز تولفان', 'Tolvane centres'),
    imageUrl: getPictureUrl('book'),
  },
  {
    content: t('تبرّع لمسجد في منطقتك', 'Donate to a mosque in your region'),
    imageTitle: t('التبرع للمساجد', 'Donations to mosques'),
    imageUrl: getPictureUrl('mosque'),
  },
].map((banner, index) => ({
  contentId: createStableId('banner', String(index)),
  contentType: 1,
  itemId: index + 1,
  ...banner,
}));

/**
 * The descriptions are HTML, unlike the plain sentences in `policy`, so text added here needs
 * tags. The ID seeds are written out, so entries can change places without changing their IDs.
 */
export const copyrights = [
  {
    id: createStableId('copyrights', '1'),
    title: t('حقوق النشر', 'Copyright'),
    description: t(
      '<p>جميع محتويات هذا التطبيق ملك لدائرة فيلمو، ولا يجوز نسخها أو إعادة نشرها لأغراض تجارية دون موافقة خطية.</p>',
      '<p>All contents of this app belong to the Velmo Department. They may not be copied or republished for commercial purposes without written consent.</p>',
    ),
  },
  {
    id: createStableId('copyrights', '2'),
    title: t('البيانات الشخصية', 'Personal data'),
    description: t(
      '<ul><li>نستخدم بياناتك لمعالجة طلباتك فقط.</li><li>لا نشاركها إلا مع الجهات المعنية بالطلب.</li></ul>',
      '<ul><li>We use your data only to process your requests.</li><li>We share it only with the parties that a request concerns.</li></ul>',
    ),
  },
];

export const policy = [
  {
    title: t('استخدام التطبيق', 'Using the app'),
    descriptions: [
      t('باستخدامك التطبيق فإنك توافق على هذه الشروط.', 'By using the app you accept these terms.'),
      t('يتحمل المستخدم مسؤولية صحة البيانات التي يقدمها.', 'Users are responsible for the data that they submit.'),
    ],
  },
  {
    title: t('الحساب وكلمة المرور', 'Account and password'),
    descriptions: [
      t('حافظ على سرية كلمة المرور ورمز التحقق.', 'Keep your password and one-time codes to yourself.'),
      t(
        'أبلغ الدائرة فوراً عن أي استخدام غير مصرح به لحسابك.',
        'Tell the department at once when somebody else uses your account.',
      ),
    ],
  },
];

/**
 * The order matters: `createSponsors` takes a position in this list as its `tier`, so 0 is the
 * official sponsor and 2 the strategic one. A tier inserted at the front would move the sponsors
 * to other categories.
 */
const tiers = createOptions(
  t('راعٍ رسمي', 'Official sponsor'),
  t('راعٍ بلاتيني', 'Platinum sponsor'),
  t('راعٍ استراتيجي وإعلامي', 'Strategic and media sponsor'),
);

/**
 * The ID and the logo's file name both come from the English name, so two sponsors need different
 * English names. "Al Marsa Group" becomes "al-marsa-group.svg", because a run of characters other
 * than ASCII letters, digits and underscores turns into one hyphen. Without a colour, no file is
 * published and `documents` is empty.
 */
const createSponsors = (tier: number, ...names: [ar: string, en: string, colour: string][]) =>
  names.map(([ar, en, colour]) => ({
    id: createStableId('sponsor', en),
    sponsorName: t(ar, en),
    category: tiers[tier],
    documents: colour
      ? [addPublishedFile('sponsorlogo', `${en.toLowerCase().replace(/\W+/g, '-')}.svg`, drawLogo(colour))]
      : [],
  }));

export const sponsors = [
  ...createSponsors(0, ['مؤسسة الواحة', 'Al Waha Foundation', '#175a63']),
  ...createSponsors(
    1,
    ['مجموعة المرسى', 'Al Marsa Group', '#23395d'],
    ['شركة الروابي', 'Al Rawabi Company', '#6b4a05'],
    ['بنك السدرة', 'Al Sidra Bank', ''],
  ),
  ...createSponsors(
    2,
    ['قناة الفنار', 'Al Fanar Channel', '#18560e'],
    ['إذاعة النخيل', 'Al Nakheel Radio', '#a8231b'],
    ['صحيفة التلال', 'Al Tilal Daily', '#3d7f88'],
    ['مطابع الميناء', 'Harbour Press', '#8b008b'],
  ),
];

/** The texts of the Ramadan section. The app expects them in this order: about, prayer times, reciters. */
export const ramadanPages = [
  {
    id: createStableId('ramadanpage', 'about'),
    pageName: t('عن رمضان كارسا', 'About Ramadan Karsa'),
    pageDetails: t(
      'برنامج رمضاني يجمع المحاضرات والأمسيات ومواعيد القرّاء في مساجد كارسا.',
      'A Ramadan programme of lectures, evenings and reciters in the mosques of Karsa.',
    ),
  },
  {
    id: createStableId('ramadanpage', 'prayer'),
    pageName: t('مواقيت الصلاة', 'Prayer times'),
    pageDetails: t(
      'تطبيق الدائرة لمواقيت الصلاة والتقويم الهجري: ينبهك عند كل أذان، ويعرض إمساكية رمضان لمدينتك.',
      'The department’s app for prayer times and the Hijri calendar. It calls you to every prayer and shows the Ramadan timetable of your city.',
    ),
  },
  {
    id: createStableId('ramadanpage', 'readers'),
    pageName: t('القرّاء', 'Reciters'),
    pageDetails: t('قرّاء التراويح والقيام هذا العام.', 'This year’s reciters of the night prayers.'),
  },
];
