/*
 * Turns a nested list of questions and answers, grouped by category, into flat fatwa records with
 * ids, item numbers and dates, and derives the category lists from them. Everything is computed
 * once when the module loads, and the records come first because the category lists are read from
 * them. Item numbers and dates follow from a row's position in the list, while ids follow from
 * English texts, so moving a row and rewording it have different effects.
 */
import { createUaeDate } from '../../src/app/api/core/uae-time';
import type { FatwaArchiveRecord } from '../../src/app/api/fatwa-archive';
import type { RecordData } from '../result-data';
import { createStableId, t, toPastedText, type LocalizedText, type Option } from '../text';

/**
 * Pairs a record with the values needed to filter it, so that callers don't have to take the
 * record apart.
 */
interface Fatwa {
  category: Option;
  subCategory: Option;
  /**
   * Holds category, subcategory, title, question and answer in this order, in both languages. The
   * question and answer are the texts as written in the archive, without the toPastedText step
   * that the record's copies go through.
   */
  texts: LocalizedText[];
  record: RecordData<FatwaArchiveRecord>;
}

/**
 * The order matters: all four parts have the same type, so the compiler doesn't notice when, say,
 * title and question are swapped.
 */
type Row = [subCategory: LocalizedText, title: LocalizedText, question: LocalizedText, answer: LocalizedText];

/**
 * Adding a row at the end of a group leaves the other records as they are. Inserting one earlier
 * shifts the item numbers and dates of the rows after it, and a new group in front shifts those of
 * every later group.
 */
const archive: [category: LocalizedText, fatwas: Row[]][] = [
  [
    t('العبادات', 'Worship'),
    [
      [
        t('الطهارة', 'Purity'),
        t('المسح على الجوارب', 'Wiping over socks'),
        t('كم يوماً يمسح المقيم على جواربه؟', 'For how long may a resident wipe over his socks?'),
        t(
          'يمسح المقيم يوماً وليلة، والمسافر ثلاثة أيام بلياليها، إذا لبسهما على طهارة.',
          'A resident for a day and a night, a traveller for three days and nights, if they were put on in a state of purity.',
        ),
      ],
      [
        t('الصلاة', 'Prayer'),
        t('الصلاة جالساً للمريض', 'Praying seated when ill'),
        t('لا أستطيع القيام بعد عملية في الركبة، فكيف أصلي؟', 'After knee surgery I cannot stand. How do I pray?'),
        t(
          'تصلي جالساً وتومئ بالركوع والسجود، ولا ينقص ذلك من أجرك شيئاً.',
          'Pray seated and bow your head for the bowing and the prostration. Your reward is no less for it.',
        ),
      ],
      [
        t('الصلاة', 'Prayer'),
        t('الجمع والقصر في السفر', 'Shortening prayers on a journey'),
        t('أسافر براً مسافة 200 كم، فهل أقصر الصلاة؟', 'I travel 200 km by road. Do I shorten my prayers?'),
        t(
          'نعم، تقصر الصلاة الرباعية ركعتين من حين تفارق عمران بلدك إلى أن ترجع.',
          'Yes. You pray two units instead of four from the time you leave your town until you return.',
        ),
      ],
      [
        t('الصيام', 'Fasting'),
        t('الأكل ناسياً في رمضان', 'Eating by mistake in Ramadan'),
        t('أكلت ناسياً في نهار رمضان، فهل أقضي؟', 'I ate during the day in Ramadan, having forgotten. Do I make it up?'),
        t('صيامك صحيح، فأتم يومك ولا قضاء عليك.', 'Your fast is valid. Complete the day; there is nothing to make up.'),
      ],
    ],
  ],
  [
    t('الزكاة والصدقات', 'Zakat and charity'),
    [
      [
        t('زكاة المال', 'Zakat on wealth'),
        t('زكاة الراتب المدخر', 'Zakat on saved salaries'),
        t('أدخر من راتبي كل شهر، فمتى أزكي؟', 'I save some of my salary each month. When do I pay zakat?'),
        t(
          'اختر يوماً ثابتاً في السنة الهجرية وأخرج ربع العشر مما بلغ النصاب في ذلك اليوم.',
          'Choose a fixed day of the Hijri year, and pay a fortieth of what you hold on it, if it has reached the threshold.',
        ),
      ],
      [
        t('زكاة المال', 'Zakat on wealth'),
        t('دفع الزكاة على دفعات', 'Paying zakat in parts'),
        t('هل يجوز إخراج الزكاة على دفعات شهرية؟', 'May I pay my zakat in monthly parts?'),
        t(
          'يجوز تعجيلها على دفعات قبل تمام الحول، ولا تؤخر بعده إلا لعذر.',
          'You may pay it in parts before the year ends; after that it is not delayed without a reason.',
        ),
      ],
      [
        t('الصدقة الجارية', 'Ongoing charity'),
        t('بناء مسجد عن المتوفى', 'Building a mosque for the deceased'),
        t('هل يصل ثواب بناء المسجد إلى والدي المتوفى؟', 'Does the reward of building a mosque reach my late father?'),
        t(
          'نعم، وهي من الصدقة الجارية التي ينتفع بها الميت.',
          'Yes. It is ongoing charity, which benefits the deceased.',
        ),
      ],
    ],
  ],
  [
    t('الأسرة', 'Family'),
    [
      [
        t('الزواج', 'Marriage'),
        t('المهر حق الزوجة', 'The dowry belongs to the wife'),
        t('هل للأب أن يأخذ مهر ابنته؟', 'May a father take his daughter’s dowry?'),
        t(
          'المهر ملك للزوجة، ولا يؤخذ منه شيء إلا برضاها.',
          'It is her own, and nothing is taken of it without her consent.',
        ),
      ],
      [
        t('المواريث', 'Inheritance'),
        t('قسمة التركة قبل سداد الدين', 'Dividing an estate before the debts'),
        t('هل نقسم التركة قبل سداد ديون والدنا؟', 'May we divide the estate before our father’s debts are paid?'),
        t(
          'تسدد الديون أولاً، ثم تنفذ الوصية، ثم يقسم الباقي على الورثة.',
          'The debts come first, then the bequests; what remains is divided among the heirs.',
        ),
      ],
    ],
  ],
  [
    t('المعاملات', 'Transactions'),
    [
      [
        t('البيع', 'Buying and selling'),
        t('البيع عبر الإنترنت', 'Selling online'),
        t('أبيع سلعاً عبر الإنترنت، فما الذي علي بيانه؟', 'I sell goods online. What must I make clear?'),
        t(
          'بيّن أوصاف السلعة وعيوبها وثمنها، ولا تبع ما لا تملك تسليمه.',
          'State what the goods are, their defects and their price, and do not sell what you cannot deliver.',
        ),
      ],
      [
        t('القروض', 'Loans'),
        t('كتابة الدين', 'Writing down a debt'),
        t('أقرضت صديقي مبلغاً، فهل أكتبه؟', 'I lent a friend some money. Should I write it down?'),
        t(
          'نعم، كتابة الدين والإشهاد عليه حفظ لحق الطرفين.',
          'Yes. Writing it down before witnesses protects you both.',
        ),
      ],
      [
        t('العمل', 'Work'),
        t('استخدام أدوات العمل لغرض شخصي', 'Private use of tools at work'),
        t('هل يجوز استخدام طابعة العمل لأوراقي؟', 'May I use the printer at work for my own papers?'),
        t(
          'لا يجوز إلا بإذن جهة العمل أو فيما جرى العرف بالتسامح فيه.',
          'Only with your employer’s permission, or where it is commonly tolerated.',
        ),
      ],
    ],
  ],
];

/**
 * The id comes from the English label alone, so equal labels give equal ids wherever they occur,
 * and correcting the Arabic changes no id. Categories and subcategories share the same first
 * argument, so a label used on both levels would get one id for both.
 */
const createCategoryOption = (label: LocalizedText): Option => ({
  value: createStableId('fatwaclassification', label.en),
  label,
});

/**
 * The last row of the fourth group has group 3 and index 2: its item number is 20140 + 300 + 14 =
 * 20454, and its date is made from 2025, 6 and 13. Steps of 7 stay within a group's hundred for up
 * to 15 rows, and the day stays at 28 or below for up to six. English titles must be unique, since
 * the record id is made from nothing else.
 */
export const fatwas: Fatwa[] = archive.flatMap(([category, rows], group) =>
  rows.map(([subCategory, title, question, answer], index) => ({
    category: createCategoryOption(category),
    subCategory: createCategoryOption(subCategory),
    texts: [category, subCategory, title, question, answer],
    record: {
      id: createStableId('fatwa', title.en),
      itemId: 20140 + group * 100 + index * 7,
      classification: createCategoryOption(category),
      minorClassification: createCategoryOption(subCategory),
      title,
      question: toPastedText(question),
      answer: toPastedText(answer),
      modifiedOn: createUaeDate(2025, group * 2, 3 + index * 5),
    },
  })),
);

/**
 * A Map keeps one entry per key, at the place where the key first appeared. Options are separate
 * objects even when equal, so a Set of them would remove nothing; the value has to be the key.
 */
const removeDuplicates = (options: Option[]): Option[] => [
  ...new Map(options.map((option) => [option.value, option])).values(),
];

export const fatwaCategories = removeDuplicates(fatwas.map(({ category }) => category));

/**
 * Expects the value of a category option, not its label. For Worship, the four rows give Purity,
 * Prayer and Fasting, as Prayer occurs twice. An unknown value gives an empty list.
 */
export const fatwaSubCategories = (category: string) =>
  removeDuplicates(fatwas.filter((fatwa) => fatwa.category.value === category).map(({ subCategory }) => subCategory));
