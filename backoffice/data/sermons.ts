/*
 * Turns a short table of bilingual texts into complete sermon records with dates, article HTML and
 * downloadable files. The position of a row drives much of the result: it sets how many weeks back
 * the sermon lies, its rating and which files it gets. Each text is wrapped in the same opening,
 * closing and table, and the resulting HTML serves both as the article and as the content of the
 * Word file. All of this happens once, when the module loads, and building the records also
 * registers their files as published.
 */
import { createUaeDate, getUaeDateParts } from '../../src/app/api/core/uae-time';
import type { FridayKhotbaRecord } from '../../src/app/api/friday-khotba';
import type { RecordData } from '../result-data';
import { createPdf } from '../documents';
import { createStableId, formatLocalizedDate, t, type Language, type LocalizedText, type Option } from '../text';
import { optionSets } from './options';
import { addPublishedFile } from './published-files';
import { articleBanner } from './pictures';

/**
 * Keeps the category value and the texts beside the record. The texts hold both languages even for
 * the sermon whose record leaves out the English ones.
 */
interface Sermon {
  category: Option['value'];
  /**
   * The title, then the short text from the row, without the shared paragraphs of the article.
   */
  texts: LocalizedText[];
  /**
   * The intersection guarantees that the sermon date is present and is a Date.
   */
  record: RecordData<FridayKhotbaRecord> & { khotbaDate: Date };
}

/**
 * The category is a position in the option list, not the value of an option.
 */
type Row = [category: number, title: LocalizedText, text: LocalizedText];

/** The Friday sermons of the demo data. The latest sermon comes first. */
const rows: Row[] = [
  [
    1,
    t('الرحمة في حياتنا', 'Mercy in our lives'),
    t(
      'الرحمة خلق يبدأ من البيت: كلمة طيبة للوالدين، وصبر على الصغير، وعون للجار.',
      'Mercy begins at home: with a kind word to one’s parents, patience with the young and help for the neighbour.',
    ),
  ],
  [
    0,
    t('الصلاة نور', 'Prayer is light'),
    t(
      'من حافظ على الصلاة في وقتها نظم يومه كله، ووجد فيها راحة قلبه.',
      'Whoever keeps the prayers at their times gives order to the whole day and finds rest for the heart.',
    ),
  ],
  [
    2,
    t('نعمة الماء', 'The gift of water'),
    t(
      'الإسراف في الماء تضييع لنعمة يشترك فيها الناس جميعاً، ولو كنت على نهر جار.',
      'To waste water is to waste a gift that all people share, even beside a flowing river.',
    ),
  ],
  [
    1,
    t('بر الوالدين', 'Kindness to parents'),
    t(
      'زيارة وسؤال ودعاء: أبواب من البر لا تكلف مالاً ولا تعوض إذا فاتت.',
      'A visit, a question, a prayer: they cost nothing, and once missed nothing makes up for them.',
    ),
  ],
  [
    2,
    t('العمل أمانة', 'Work is a trust'),
    t(
      'إتقان العمل عبادة، والوقت الذي تتقاضى عليه أجراً حق لغيرك.',
      'To do one’s work well is worship, and the time for which you are paid belongs to others.',
    ),
  ],
  [
    0,
    t('القرآن في بيوتنا', 'The Quran in our homes'),
    t(
      'آيات قليلة كل يوم مع الأبناء خير من ختمة تنقطع بعدها الصلة بالكتاب.',
      'A few verses with the children every day are better than one complete reading after which the book stays closed.',
    ),
  ],
  [
    1,
    t('حق الجار', 'The rights of the neighbour'),
    t(
      'كف الأذى أول حقوق الجار، ثم السلام والعيادة والمشاركة في الفرح والحزن.',
      'The neighbour’s first right is to be spared harm; then come greetings, visits, and sharing joy and sorrow.',
    ),
  ],
  [
    2,
    t('الصدقة وأثرها', 'Charity and what it does'),
    t(
      'ما نقص مال من صدقة، وأفضلها ما وصل إلى محتاج لا يسأل.',
      'Charity never made anybody poorer, and the best of it reaches those who do not ask.',
    ),
  ],
  [
    0,
    t('الاستعداد لرمضان', 'Preparing for Ramadan'),
    t(
      'يستعد العاقل لضيفه قبل أن يطرق الباب: بتوبة وصلة رحم وخطة يسيرة.',
      'One prepares for a guest before he knocks: with repentance, family ties and a simple plan.',
    ),
  ],
  [
    1,
    t('الكلمة الطيبة', 'The kind word'),
    t(
      'الكلمة الطيبة صدقة، في المجلس وفي الهاتف وفيما نكتبه للناس.',
      'A kind word is charity: in company, on the telephone and in what we write to others.',
    ),
  ],
  [
    2,
    t('شكر النعم', 'Gratitude'),
    t(
      'الشكر قول وعمل: تحمد الله، وتحفظ النعمة، وتشرك فيها غيرك.',
      'Gratitude is word and deed: to praise God, to keep what He gave, and to share it.',
    ),
  ],
  [
    0,
    t('آداب المسجد', 'Manners in the mosque'),
    t(
      'المسجد بيت الجميع: نظافة وهدوء وسعة صدر للصغار.',
      'The mosque is everybody’s house: clean, quiet, and patient with children.',
    ),
  ],
];

/** This sermon has neither an English text nor English files. */
const ARABIC_ONLY_SERMON = 'The rights of the neighbour';

/** Returns the date of the Friday that is a number of weeks ago. 0 is the latest Friday. */
function getFriday(weeks: number) {
  // Takes today's date in the UAE, so the time zone of the machine does not decide which Friday is
  // the latest.
  const { year, month, day, weekday } = getUaeDateParts(Date.now());
  // The remainder is the number of days since Friday, where weekday 5 gives (5 + 2) % 7 = 0, so on
  // a Friday the latest sermon is from today. Weekday 3 gives 5 days back. The day can drop below
  // 1: day 3 with weekday 3 and one week gives 3 - 5 - 7 = -9, so the code depends on
  // createUaeDate carrying over into the previous month.
  return createUaeDate(year, month, day - ((weekday + 2) % 7) - weeks * 7);
}

/**
 * Paragraphs that all sermons share. The sermon's own text goes between the first and the middle
 * one, and the last follows the table. They are inserted as HTML without escaping, which is why
 * the strong tags work.
 */
const [first, middle, last] = [
  t(
    '<strong>الحمد لله رب العالمين، والصلاة والسلام على رسوله الأمين.</strong>',
    '<strong>Praise be to God, Lord of the worlds, and peace be upon His messenger.</strong>',
  ),
  t(
    'فليسأل كل واحد منا نفسه في هذا الأسبوع: ما العمل اليسير الذي أبدأ به اليوم وأداوم عليه؟ فأحب الأعمال إلى الله أدومها وإن قل.',
    'Let each of us ask this week: which small deed can I begin today and keep up? The deeds that God loves most are those that last, however small.',
  ),
  t('أقول قولي هذا وأستغفر الله لي ولكم.', 'I say this and ask God to forgive us all.'),
];

/** The rows of a table that is wider than a phone. Tests check that the article still fits on the screen. */
const plan = [
  [t('السبت', 'Saturday'), t('صلة الأرحام', 'Visit relatives')],
  [t('الأحد', 'Sunday'), t('قراءة القرآن', 'Read the Quran')],
  [t('الاثنين', 'Monday'), t('الصيام', 'Fast')],
  [t('الثلاثاء', 'Tuesday'), t('عيادة المريض', 'Visit the sick')],
  [t('الأربعاء', 'Wednesday'), t('مساعدة الجار', 'Help a neighbour')],
  [t('الخميس', 'Thursday'), t('الصدقة', 'Give charity')],
];
/**
 * Turns the plan on its side: row 0 takes the day names and row 1 the deeds, which gives two rows
 * of six cells. A day added to the plan makes the table one column wider.
 */
const createTable = (language: Language) =>
  `<table bgcolor="white">${[0, 1].map((row) => `<tr>${plan.map((day) => `<td>${day[row][language]}</td>`).join('')}</tr>`).join('')}</table>`;
/**
 * Label of the link that ends the article. Its address contains the language, so each version
 * links to its own list.
 */
const more = t('سلسلة الخطب على موقع الدائرة', 'The whole series on the department’s site');

/**
 * Creates the HTML of a sermon. The text has fixed colours, so that tests can check whether it is readable in dark
 * mode.
 */
const createHtml = (language: Language, localizedText: LocalizedText) => `
<img src="data:image/svg+xml;base64,${Buffer.from(articleBanner).toString('base64')}" width="1200" height="300" alt="">
${[first, localizedText, middle].map((paragraph) => `<p><font color="black">${paragraph[language]}</font></p>`).join('\n')}
${createTable(language)}
<p><font color="#c00000">${last[language]}</font></p>
<p><a href="/${language}/sermons">${more[language]}</a></p>`;

/**
 * Runs while the module loads, so the constants and helpers that it uses must be defined above it.
 * The index counts weeks back from the latest Friday, so inserting a row moves the later sermons a
 * week into the past. It also sets the rating: weeks 0, 1 and 2 get 3, 4 and 5, week 3 gets 3
 * again, and weeks 4 and 9 have none.
 */
export const sermons: Sermon[] = rows.map(([category, title, text], week) => {
  const date = getFriday(week);
  const option = optionSets['qz_fridaykhotba']['Category'][category];
  // Base of the file names: "Mercy in our lives" becomes "mercy-in-our-lives", and the suffix for
  // language and format follows. The English title is used for the Arabic and Urdu files too, and
  // also as the PDF text, because createPdf replaces non-ASCII characters with spaces.
  const name = title.en.toLowerCase().replace(/\W+/g, '-');
  const hijri = formatLocalizedDate(date, 'islamic-umalqura');
  // Both versions are built for each sermon. For the one without a translation, the English result
  // is simply not used.
  const [arabic, english] = [createHtml('ar', text), createHtml('en', text)];
  // The Word files are HTML documents under a .doc name. The charset declaration tells the reading
  // program how to decode the Arabic letters.
  const word = (language: string, html: string) => `<html lang="${language}"><meta charset="utf-8">${html}</html>`;
  // Compares the English title, so the constant must change together with the title in its row.
  // Otherwise the sermon would count as translated and get English texts and files.
  const isTranslated = title.en !== ARABIC_ONLY_SERMON;
  return {
    category: option.value,
    texts: [title, text],
    record: {
      id: createStableId('sermon', title.en),
      arabicTitle: title.ar,
      englishTitle: isTranslated ? title.en : undefined,
      arabicKhotba: arabic,
      englishKhotba: isTranslated ? english : undefined,
      khotbaDate: date,
      createdOn: date,
      hijriDate: hijri.en,
      hijriDateArabic: hijri.ar,
      category: option,
      rating: week % 5 === 4 ? undefined : { value: 3 + (week % 3), label: String(3 + (week % 3)) },
      // The latest sermon has no Urdu translation, and the oldest sermon has no documents, so that tests cover both
      // cases.
      documents:
        week === rows.length - 1
          ? []
          : [
              addPublishedFile('arabickhotbapdf', `${name}-ar.pdf`, createPdf('Friday sermon', title.en)),
              addPublishedFile('arabickhotbaword', `${name}-ar.doc`, word('ar', arabic)),
              ...(isTranslated
                ? [
                    addPublishedFile('englishkhotbapdf', `${name}-en.pdf`, createPdf('Friday sermon', title.en)),
                    addPublishedFile('englishkhotbaworld', `${name}-en.doc`, word('en', english)),
                  ]
                : []),
              ...(week
                ? [addPublishedFile('khotbaurdu', `${name}-ur.pdf`, createPdf('Friday sermon, Urdu', title.en))]
                : []),
            ],
    },
  };
});
