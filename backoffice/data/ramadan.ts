/*
 * Generates the demo data of the Ramadan section: events, media items, mosques with reciters, and
 * their recitals. Event groups are templates that are built, with their photos published, when the
 * module loads; `getEvents` later expands them into dated records relative to the `now` it
 * receives. `getRecitals` works the same way on the mosques chosen here. Variety comes from the
 * index of an item: remainders decide which title, time or photo it gets and which optional values
 * are missing, so the results are repeatable for the same `now`.
 */
import { toUaeNoon } from '../../src/app/api/core/uae-time';
import type { MediaRecord } from '../../src/app/api/media';
import type { RamadanEventsRecord } from '../../src/app/api/ramadan-events';
import type { RamadanKarsaReadersRecord } from '../../src/app/api/ramadan-karsa-readers';
import { settings } from '../../src/app/settings';
import type { RecordData } from '../result-data';
import { createPdf } from '../documents';
import { DAY, createOptions, createStableId, formatLocalizedDate, t, type LocalizedText, type Option } from '../text';
import { optionSets } from './options';
import { addPublishedFile } from './published-files';
import { mosques } from './mosques';
import { drawServicePicture, type PictureName } from './pictures';

/**
 * The file name depends on the kind and the picture alone, so repeated calls, as for the reciter
 * mosques, publish the same file again instead of adding one for each mosque.
 */
const addPhoto = (kind: string, name: PictureName) =>
  addPublishedFile(kind, `${kind}-${name}.svg`, drawServicePicture(name)!);

/** The SVG view boxes of the upright and the square posters. All other posters are wide. */
const posterViewBoxes: Partial<Record<PictureName, string>> = { talk: '170 0 300 400', book: '120 0 400 400' };
/**
 * The "-poster" suffix keeps a poster apart from a photo of the same kind and picture. Without it,
 * the mosque poster and the mosque photo would both be "photo-mosque.svg" and one would replace
 * the other.
 */
const addPoster = (kind: string, name: PictureName) =>
  addPublishedFile(kind, `${kind}-${name}-poster.svg`, drawServicePicture(name, posterViewBoxes[name])!);

/** Returns noon on the date that is `days` days after `now`. */
const addDays = (now: Date, days: number) => toUaeNoon(new Date(+now + days * DAY));

const getEveningTime = (index: number): LocalizedText => {
  // The hour runs from 5 to 9 and odd indexes start at half past: 0 gives 5:00, 1 gives 6:30, 4
  // gives 9:00 and 5 gives 5:30. The pattern repeats after ten indexes.
  const time = `${5 + (index % 5)}:${index % 2 ? '30' : '00'}`;
  return t(`${time} م`, `${time} PM`);
};

/** Returns the URL of a mosque on a map website, or undefined if the mosque has no coordinates. */
const getMapUrl = ({ record: { rowcoordinates, lengthcoordinates } }: (typeof mosques)[number]) =>
  rowcoordinates ? `https://maps.example/?q=${rowcoordinates},${lengthcoordinates}` : undefined;

/**
 * A template from which `createEvent` makes `count` events. The inherited `value` is the ID by
 * which `getEventGroup` finds the group.
 */
interface Group extends Option {
  /**
   * May be empty, as for the meals; the events then have no subcategory.
   */
  subCategories: Option[];
  /** The document IDs of two photos: one shows the event group, and one is the photo of all its events. */
  photos: { ofGroup: string; ofEvents: string };
  /**
   * Needs at least one title, because `createEvent` reads the text of the title it picks. Events
   * take the titles in turn.
   */
  titles: LocalizedText[];
  /**
   * Limited by the number of mosques: event `index` uses `mosques[index * 7]`, so 24 events need a
   * mosque at position 161.
   */
  count: number;
  /** The time of events that take place every day, and therefore have no date. */
  dailyTime?: LocalizedText;
}

/**
 * The value depends on the English label alone. Two groups, or two subcategories, with the same
 * English label would share a value.
 */
const createOption = (label: LocalizedText): Option => ({ value: createStableId('ramadanevents', label.en), label });
/**
 * Publishes both photos straight away, so the events of a group share one poster document instead
 * of each adding its own.
 */
const createEventGroup = (
  label: LocalizedText,
  picture: PictureName,
  count: number,
  subCategories: LocalizedText[],
  titles: LocalizedText[],
  dailyTime?: LocalizedText,
): Group => ({
  ...createOption(label),
  subCategories: subCategories.map(createOption),
  photos: { ofGroup: addPhoto('photo', picture), ofEvents: addPoster('eventphoto', picture) },
  titles,
  count,
  dailyTime,
});

/**
 * These two category values come from the app's settings, so the demo events carry the same values
 * that the app is configured with. Charity has no such setting here and gets a generated ID.
 */
const { islamic, community } = settings.ramadanCategories;

const categories: (Option & { details: Group[] })[] = [
  {
    value: islamic,
    label: t('الفعاليات الدينية', 'Religious events'),
    details: [
      createEventGroup(
        t('محاضرات رمضان', 'Ramadan lectures'),
        'talk',
        24,
        [t('في المساجد', 'In mosques'), t('في المجالس', 'In majlis'), t('عن بعد', 'Online')],
        [
          t('الصيام وبناء العادات', 'Fasting and the making of habits'),
          t('رحمة للعالمين', 'A mercy to the worlds'),
          t('القرآن في حياتنا', 'The Quran in our lives'),
          t('ليالي العشر الأواخر', 'The last ten nights'),
          t('صلة الأرحام', 'Keeping family ties'),
        ],
      ),
      createEventGroup(
        t('أمسيات قرآنية', 'Quran evenings'),
        'book',
        8,
        [t('تلاوة', 'Recitation'), t('تفسير', 'Interpretation')],
        [t('أمسية تلاوة', 'An evening of recitation'), t('وقفات مع سورة يوسف', 'Reflections on Surah Yusuf')],
      ),
    ],
  },
  {
    value: community,
    label: t('فعاليات المجتمع', 'Community events'),
    details: [
      createEventGroup(
        t('إفطار جماعي', 'Community iftar'),
        'people',
        11,
        [t('للأسر', 'For families'), t('للعمال', 'For workers')],
        [t('إفطار الحي', 'Neighbourhood iftar'), t('مائدة الخير', 'The table of kindness')],
      ),
    ],
  },
  {
    value: createStableId('ramadanevents', 'charity'),
    label: t('العمل الخيري', 'Charity'),
    details: [
      createEventGroup(
        t('توزيع الوجبات', 'Meals'),
        'donation',
        4,
        [],
        [t('وجبات للصائمين', 'Meals for those who fast')],
        t('يومياً قبل أذان المغرب', 'Every day before the Maghrib prayer'),
      ),
    ],
  },
];

const lecturers = createOptions(
  t('د. أحمد المنصوري', 'Dr Ahmed Al Mansoori'),
  t('د. مريم الكعبي', 'Dr Maryam Al Kaabi'),
  t('الشيخ يوسف عمر', 'Sheikh Yousef Omar'),
);
const kinds = createOptions(t('محاضرة', 'Lecture'), t('أمسية', 'Evening'), t('لقاء', 'Meeting'));

/**
 * `group`, `subCategory` and `date` repeat values from `record` in a plain form, so callers can
 * compare them without looking inside the record.
 */
export interface RamadanEvent {
  group: string;
  subCategory?: Option['value'];
  /**
   * Undefined for events that take place every day.
   */
  date?: Date;
  record: RecordData<RamadanEventsRecord>;
}

/** Returns the Ramadan events of the demo data. They take place today and on the days before and after. */
export const getEvents = (now: Date): RamadanEvent[] =>
  categories.flatMap((category) =>
    category.details.flatMap((group) =>
      Array.from({ length: group.count }, (_, index) => createEvent(category, group, index, now)),
    ),
  );

function createEvent(category: Option, group: Group, index: number, now: Date): RamadanEvent {
  // Every fourth event is today, and the others are `index - 3` days away: index 1 was two days
  // ago, 3 is today and 23 is in 20 days. Each dated group thus has an event today.
  const date = group.dailyTime ? undefined : addDays(now, index % 4 === 0 ? 0 : index - 3);
  const mosque = mosques[index * 7];
  const { rowcoordinates: latitude, lengthcoordinates: longitude } = mosque.record;
  // For an empty list the remainder is NaN, which finds no element, so `subCategory` is undefined.
  // That is why its value is read with `?.` below.
  const subCategory = group.subCategories[index % group.subCategories.length];
  const title = group.titles[index % group.titles.length];
  // The date is not part of the seed, so an event keeps its ID while its date moves along with
  // `now`.
  const id = createStableId('ramadanevent', group.label.en, String(index));
  // These three flags use different divisors, so the gaps fall in different combinations: index 3
  // has links but no photo, and index 4 has a photo but neither links nor a position. An event
  // with links still lacks `eventLink` if its mosque has no coordinates.
  const hasLinks = index % 3 === 0;
  const hasPosition = index % 5 !== 4;
  const hasPhoto = index % 4 !== 3;
  return {
    group: String(group.value),
    subCategory: subCategory?.value,
    date,
    record: {
      id,
      eventCategory: { value: category.value, label: category.label },
      categoryDetails: { value: group.value, label: group.label },
      subCategoryDetails: subCategory,
      eventTitle: title,
      eventDate: date,
      eventTime: group.dailyTime ?? getEveningTime(index),
      eventDetails: t(
        `${title.ar}: لقاء مفتوح للجميع،&nbsp;والمقاعد بأسبقية الحضور.`,
        `${title.en} &ndash; open to everybody; seats go to those who come first.`,
      ),
      eventLocation: mosque.label,
      hijriDate: date && formatLocalizedDate(date, 'islamic-umalqura'),
      subType: kinds[index % kinds.length],
      lecturer: index % 4 ? lecturers[index % lecturers.length] : undefined,
      eventLink: hasLinks ? getMapUrl(mosque) : undefined,
      eventUrl: hasLinks ? `https://events.example/${id}` : undefined,
      ...(hasPosition && { latitude, longitude }),
      documents: hasPhoto ? [group.photos.ofEvents] : [],
    },
  };
}

/**
 * Exposes just the IDs and labels of the templates. The `categoryDetailsId` given here is what
 * `getEventGroup` accepts.
 */
export const eventCategories = categories.map(({ value, label, details }) => ({
  categoryId: String(value),
  category: label,
  categoryDetails: details.map((group) => ({ categoryDetailsId: String(group.value), categoryDetails: group.label })),
}));

export function getEventGroup(id: string) {
  // The strict comparison with a string works because group values come from `createStableId`. The
  // values of the outer categories are not searched, so passing one gives undefined.
  const group = categories.flatMap(({ details }) => details).find(({ value }) => value === id);
  if (!group) return undefined;
  return {
    subCategory: group.subCategories.map(({ value, label }) => ({
      subCategoryDetailsId: String(value),
      subCategoryDetails: label,
    })),
    documents: [group.photos.ofGroup],
  };
}

/**
 * Read by position: the four counts in `media` belong to the first four options here, so their
 * order must match. Position 1 must be the weekly reports, which alone get a PDF and no URL.
 */
const mediaTypes = optionSets['qz_media']['Type'];

const programmes: [LocalizedText, PictureName][] = [
  [t('ليلة القرآن في مسجد النور', 'Quran night at Al Noor Mosque'), 'mosque'],
  [t('إفطار ألف صائم', 'Iftar for a thousand'), 'people'],
  [t('محاضرة: آداب الصيام', 'Lecture: the manners of fasting'), 'talk'],
  [t('ختمة جماعية', 'Completing the Quran together'), 'book'],
  [t('سوق رمضان الخيري', 'The Ramadan charity market'), 'donation'],
];

/** The media centre of the Ramadan section: 6 news articles, 4 weekly reports, 13 photos and 12 videos. */
export const media: RecordData<MediaRecord>[] = [6, 4, 13, 12].flatMap((count, type) =>
  Array.from({ length: count }, (_, index) => {
    // Adding `type` shifts the starting point, so the lists do not all open with the same
    // programme: type 0 starts with the first and type 3 with the fourth.
    const [name, drawing] = programmes[(index + type) % programmes.length];
    // Numbers the reports from 1, and also ends the URL of the other media types.
    const week = index + 1;
    const report = type === 1;
    return {
      id: createStableId('media', String(type), String(index)),
      type: mediaTypes[type],
      name: report ? t(`تقرير الأسبوع ${week}`, `Report of week ${week}`) : name,
      details: t(
        'لقطات من فعاليات رمضان كارسا، بمشاركة الأسر والمتطوعين.',
        'Moments of Ramadan Karsa, with families and volunteers.',
      ),
      url: report ? undefined : `https://media.example/${type}/${week}`,
      date: addDays(new Date(), -index),
      time: getEveningTime(index),
      documents: [
        ...(index % 6 === 5 ? [] : [addPoster('photo', drawing)]),
        ...(report
          ? [
              addPublishedFile(
                'attachment',
                `report-week-${week}.pdf`,
                createPdf('Ramadan Karsa', `Report of week ${week}`),
              ),
            ]
          : []),
      ],
    };
  }),
);

/**
 * The positions match the counts in `reciterMosques`. Category 1, for example, takes 12 mosques
 * from position 40, so 40 to 51. Counts up to 40 keep the blocks apart, and `getRecitals` relies
 * on this because it takes the first record with a given mosque ID.
 */
export const mosqueCategories = createOptions(
  t('مساجد التراويح', 'Mosques for Tarawih'),
  t('مساجد التهجد', 'Mosques for Tahajjud'),
  t('مساجد المهرجان', 'Festival mosques'),
);

/**
 * The mosques in which Quran reciters lead the prayer, in three categories. Some have no name, so that tests cover
 * missing names.
 */
export const reciterMosques = [25, 12, 5].flatMap((count, category) =>
  mosques.slice(category * 40, category * 40 + count).map((mosque, index) => ({
    category: mosqueCategories[category].value,
    record: {
      mosqueId: String(mosque.value),
      mosqueName: index % 9 === 8 ? undefined : mosque.label,
      lengthcoordinates: mosque.record.lengthcoordinates,
      rowcoordinates: mosque.record.rowcoordinates,
      urllink: getMapUrl(mosque),
      location: mosque.record.area,
      documents: index % 4 === 3 ? [] : [addPhoto('photo', 'mosque')],
    },
  })),
);

/**
 * There are four names, and `getRecitals` leaves out the photo when `index % 4` is 3. So it is the
 * fourth reciter who has no photo, on each of his evenings; a different number of names would make
 * photos come and go for the same person.
 */
const reciterNames = [
  t('عبد الله الهاشمي', 'Abdullah Al Hashimi'),
  t('يوسف إدريس', 'Yousef Idris'),
  t('عمر الشامسي', 'Omar Al Shamsi'),
  t('سالم بن راشد', 'Salem bin Rashid'),
];

const readerPhoto = addPhoto('photo', 'people');

/** Returns the Quran recitals in a mosque on the next twelve evenings. */
export const getRecitals = (mosque: string, now: Date): RecordData<RamadanKarsaReadersRecord>[] => {
  // The name in this record can be undefined, and the recitals then carry a mosque without a
  // label.
  const place = reciterMosques.find(({ record }) => record.mosqueId === mosque)?.record;
  // An unknown mosque ID gives an empty list, not an error.
  if (!place) return [];
  // Index 0 is today, so the last recital is eleven days from `now`.
  return Array.from({ length: 12 }, (_, index) => {
    const name = reciterNames[index % reciterNames.length];
    // Seeded by the name alone, so a reciter has the same ID in every mosque, while the session ID
    // also includes the mosque and the index.
    const reader = createStableId('reader', name.en);
    return {
      id: createStableId('session', mosque, String(index)),
      mosque: { value: mosque, label: place.mosqueName },
      mosqueResponse: place,
      reader: { value: reader, label: name },
      readerResponse: { id: reader, name, documents: index % 4 === 3 ? [] : [readerPhoto] },
      date: addDays(now, index),
      time: t('بعد العشاء', 'After Isha'),
    };
  });
};
