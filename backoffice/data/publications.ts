/*
 * Turns a compact table of books into full publication records with ratings, counters,
 * cross-references and files. Rows point to authors and categories by position; `publications`
 * resolves these indexes and derives many other values from the position of the row itself. Each
 * call also publishes the covers, portraits and PDFs again, with IDs seeded by kind and file name,
 * and the records hold those IDs.
 */
import { createPdf } from '../documents';
import { createStableId, t, type LocalizedText } from '../text';
import { addPublishedFile } from './published-files';
import { drawBookCover, drawPortrait } from './pictures';

/**
 * `author` and `category` are positions in the `authors` and `categories` arrays. `publications`
 * also reads elements 1 and 2 of a row by number to find related books, so a new tuple order must
 * be followed there.
 */
type Row = [name: LocalizedText, author: number, category: number, year: number, parts: number];

const authors = [
  {
    name: t('د. يوسف المهيري', 'Dr Yousef Al Muhairi'),
    about: t(
      'أستاذ الفقه، وله ثلاثون عاماً في الإفتاء والتعليم.',
      'Professor of jurisprudence, who has taught and given fatwas for thirty years.',
    ),
    picture: true,
  },
  {
    name: t('د. عائشة السويدي', 'Dr Aisha Al Suwaidi'),
    about: t(
      'باحثة في علوم القرآن، تشرف على مراكز التحفيظ.',
      'Scholar of the Quran, who supervises the memorization centres.',
    ),
    picture: true,
  },
  {
    name: t('إدارة البحوث', 'Research department'),
    about: t('إصدارات الدائرة.', 'The department’s own editions.'),
    picture: false,
  },
];
const categories = [t('فقه', 'Jurisprudence'), t('قرآن', 'Quran'), t('سيرة', 'Biography'), t('أسرة', 'Family')];

/**
 * Moving a row changes its demo values, such as counters, edition and cover colour. The row at
 * index 2 is the one without a PDF.
 */
const books: Row[] = [
  [t('فقه الصلاة الميسر', 'Prayer made easy'), 0, 0, 2019, 1],
  [t('أحكام التجويد للمبتدئين', 'Tajweed for beginners'), 1, 1, 2021, 1],
  [t('السيرة النبوية للناشئة', 'The life of the Prophet for the young'), 2, 2, 2018, 2],
  [t('دليل الزكاة', 'A guide to zakat'), 0, 0, 2023, 1],
  [t('قصص الأنبياء', 'Stories of the prophets'), 1, 2, 2016, 4],
  [t('البيت السعيد', 'The happy home'), 2, 3, 2020, 1],
  [t('أحكام الصيام', 'The rules of fasting'), 0, 0, 2022, 1],
  [t('كيف تحفظ القرآن', 'How to memorize the Quran'), 1, 1, 2024, 1],
  [t('حقوق الأبناء', 'The rights of children'), 2, 3, 2017, 1],
  [t('أذكار اليوم والليلة', 'Remembrance by day and night'), 2, 0, 2015, 1],
  [t('مدخل إلى علوم القرآن', 'Introduction to the sciences of the Quran'), 1, 1, 2014, 3],
  [t('مناسك الحج والعمرة', 'The rites of Hajj and Umrah'), 0, 0, 2025, 1],
];

/**
 * Needs nothing but the title, so a book can refer to related books before their records exist.
 * English titles must therefore be unique.
 */
const getPublicationId = (name: LocalizedText) => createStableId('publication', name.en);
/**
 * Covers cycle through these colours, but a portrait uses the author's position without wrapping
 * round. An author with a picture must therefore be among the first four.
 */
const colours = ['#175a63', '#23395d', '#6b4a05', '#3d7f88'];

/**
 * Creates the electronic books of the department. Each call returns new objects, because users change the ratings and
 * download counters.
 */
export const publications = () =>
  books.map(([name, by, kind, year, parts], index) => {
    const { name: author, about, picture } = authors[by];
    const word = name.en.toLowerCase().replace(/\W+/g, '-');
    // Leaves out the current book by comparing title objects, not their text. This works because
    // `name` comes from the same `books` array.
    const others = (same: (row: Row) => boolean) =>
      books
        .filter((row) => row[0] !== name && same(row))
        .map(([other]) => ({ id: getPublicationId(other), publicationName: other, author }));
    // `rating` equals `totalForRate / numberForSubmit`, rounded: at index 7, 37 / 10 gives 4, and
    // so does 3 + Math.round(0.7). At indexes 0, 5 and 10 all three are 0, which gives books
    // without ratings.
    return {
      name,
      author,
      record: {
        id: getPublicationId(name),
        publicationName: name,
        author,
        authorDescription: about,
        classification: categories[kind],
        category: t('كتاب', 'Book'),
        investigator: index % 4 ? undefined : t('أ. سالم الكعبي', 'Salem Al Kaabi'),
        publicationYear: year,
        edition: 1 + (index % 3),
        partsNumber: parts,
        numberForSubmit: index % 5 ? 10 : 0,
        totalForRate: index % 5 ? 30 + index : 0,
        rating: index % 5 ? 3 + Math.round(index / 10) : 0,
        numberOfReadingTimes: index * 137,
        downloadTimes: index * 41,
        availableAsAHardCopy: index % 2 === 0,
        allPublicationRelatedForAuthor: others((row) => row[1] === by),
        relatedPublications: others((row) => row[2] === kind),
        documents: [
          addPublishedFile('publicationcover', `${word}.svg`, drawBookCover(colours[index % colours.length])),
          ...(picture ? [addPublishedFile('addauthorpicture', `author-${by}.svg`, drawPortrait(colours[by]))] : []),
          ...(index === 2 ? [] : [addPublishedFile('attachabook', `${word}.pdf`, createPdf(name.en, author.en))]),
        ],
      },
    };
  });
