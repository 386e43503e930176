/*
 * Generates the demo mosques by combining eight region centres with a list of mosque names, one
 * mosque for each pair. The varying attributes are computed from two positions, `row` for the
 * region and `column` for the name, with no random step, so the data does not change between
 * starts. Regions and mosques are options as well, which lets other modules use them as select
 * lists.
 */
import { createUaeDate } from '../../src/app/api/core/uae-time';
import type { MosqueRecord } from '../../src/app/api/mosque';
import type { RecordData } from '../result-data';
import { createStableId, t, type LocalizedText, type Option } from '../text';

interface Region extends Option {
  coordinates: readonly [latitude: number, longitude: number];
}

const createRegion = (ar: string, en: string, ...place: Region['coordinates']): Region => ({
  value: createStableId('qz_region', en),
  label: t(ar, en),
  coordinates: place,
});

/**
 * The position of a region is the `row` that enters the plot, code, type and age of its mosques,
 * so new regions belong at the end. The closest centres, Al Nakheel and Al Fanar, are about 0.057
 * degrees apart, more than twice the spiral radius of 0.022.
 */
export const regions: Region[] = [
  createRegion('المرسى', 'Al Marsa', 25.19, 55.25),
  createRegion('الواحة', 'Al Waha', 25.13, 55.38),
  createRegion('النخيل', 'Al Nakheel', 25.06, 55.2),
  createRegion('التلال', 'Al Tilal', 25.05, 55.42),
  createRegion('الميناء القديم', 'Old Harbour', 25.25, 55.32),
  createRegion('الروابي', 'Al Rawabi', 25.2, 55.43),
  createRegion('الفنار', 'Al Fanar', 25.1, 55.16),
  createRegion('السدرة', 'Al Sidra', 25, 55.3),
];

export interface Mosque extends Option {
  region: Option;
  type: LocalizedText;
  plot: string;
  /** The mosque in the format of the public mosque directory. */
  record: RecordData<MosqueRecord> & { name: LocalizedText };
}

/**
 * The number of names, 36, sets the spacing of the spiral. The mosque codes leave room for 100
 * names per region before numbers repeat.
 */
const names = [
  t('مسجد النور', 'Al Noor Mosque'),
  t('مسجد السلام', 'Al Salam Mosque'),
  t('مسجد التقوى', 'Al Taqwa Mosque'),
  t('مسجد الرحمة', 'Al Rahma Mosque'),
  t('مسجد الهدى', 'Al Huda Mosque'),
  t('مسجد الإيمان', 'Al Iman Mosque'),
  t('مسجد الفرقان', 'Al Furqan Mosque'),
  t('مسجد الإخلاص', 'Al Ikhlas Mosque'),
  t('مسجد التوبة', 'Al Tawba Mosque'),
  t('مسجد الفتح', 'Al Fath Mosque'),
  t('مسجد الصفا', 'Al Safa Mosque'),
  t('مسجد المروة', 'Al Marwa Mosque'),
  t('مسجد الكوثر', 'Al Kawthar Mosque'),
  t('مسجد البركة', 'Al Baraka Mosque'),
  t('مسجد الغفران', 'Al Ghufran Mosque'),
  t('مسجد اليقين', 'Al Yaqeen Mosque'),
  t('مسجد الأبرار', 'Al Abrar Mosque'),
  t('مسجد المحسنين', 'Al Muhsineen Mosque'),
  t('مسجد القبلتين', 'Al Qiblatain Mosque'),
  t('مسجد المنارة', 'Al Manara Mosque'),
  t('مسجد الروضة', 'Al Rawda Mosque'),
  t('مسجد الشورى', 'Al Shura Mosque'),
  t('مسجد أبي بكر الصديق', 'Abu Bakr Al Siddiq Mosque'),
  t('مسجد عمر بن الخطاب', 'Omar bin Al Khattab Mosque'),
  t('مسجد عثمان بن عفان', 'Othman bin Affan Mosque'),
  t('مسجد علي بن أبي طالب', 'Ali bin Abi Talib Mosque'),
  t('مسجد خديجة بنت خويلد', 'Khadija bint Khuwailid Mosque'),
  t('مسجد عائشة أم المؤمنين', 'Aisha Umm Al Mumineen Mosque'),
  t('مسجد بلال بن رباح', 'Bilal bin Rabah Mosque'),
  t('مسجد خالد بن الوليد', 'Khalid bin Al Waleed Mosque'),
  t('مسجد أنس بن مالك', 'Anas bin Malik Mosque'),
  t('مسجد سعد بن معاذ', 'Saad bin Muath Mosque'),
  t('مسجد حمزة بن عبد المطلب', 'Hamza bin Abdul Muttalib Mosque'),
  t('مسجد مصعب بن عمير', 'Musab bin Umair Mosque'),
  t('مسجد زيد بن ثابت', 'Zaid bin Thabit Mosque'),
  t('مسجد أسماء بنت أبي بكر', 'Asma bint Abi Bakr Mosque'),
];
const types = [t('جامع', 'Friday mosque'), t('مسجد', 'Mosque'), t('مصلى', 'Prayer room')];

/**
 * Calculates the map position of a mosque. The mosques of a region form a spiral around its centre, so that their
 * markers do not overlap.
 */
function getMosqueCoordinates({ coordinates: [latitude, longitude] }: Region, index: number) {
  const regionRadius = 0.022;
  // In radians, about 137.5 degrees. This turn does not divide the circle evenly, so the mosques
  // do not line up in rays.
  const angleBetweenMosques = 2.4;
  // The square root spreads the mosques evenly over the area, and the added half keeps the first
  // one off the centre. Index 0 in Al Waha lies 0.002593 degrees to the east, at 25.13, 55.382593.
  const distance = regionRadius * Math.sqrt((index + 0.5) / names.length);
  const angle = index * angleBetweenMosques;
  return {
    rowcoordinates: Number((latitude + distance * Math.sin(angle)).toFixed(6)),
    lengthcoordinates: Number((longitude + distance * Math.cos(angle)).toFixed(6)),
  };
}

/** The mosques of the demo data. One mosque in each region is new and has no coordinates yet. */
export const mosques: Mosque[] = regions.flatMap((region, row) =>
  names.map((name, column) => {
    const value = createStableId('qz_mosque', region.label.en, name.en);
    const type = types[(row + column) % types.length];
    // Ranges: block 1 to 4, age 0 to 47 years, size 1 to 9. Row 1, column 2 gives block 3, age 29
    // and size 3: built in 1995, for 450 men and 90 women. With age 0, the spread at the end of
    // the record adds no coordinates.
    const [block, age, size] = [1 + (column % 4), (row * 7 + column * 11) % 48, 1 + ((row + column * 5) % 9)];
    // Remainder 2 is also the one that selects "Prayer room" above, so the prayer rooms are the
    // mosques without a number of female worshippers.
    const women = (row + column) % 3 !== 2;
    return {
      value,
      label: t(`${name.ar} - ${region.label.ar}`, `${name.en} - ${region.label.en}`),
      region,
      type,
      plot: `${311 + row}-${1024 + column * 7}`,
      record: {
        id: value,
        code: `M-${1001 + row * 100 + column}`,
        name,
        region,
        area: t(`${region.label.ar} ${block}`, `${region.label.en} ${block}`),
        type,
        constructionDate: createUaeDate(2024 - age, column % 12, 1 + ((row * 5 + column) % 28)),
        maleWorshipersNumber: size * 150,
        femaleWorshipersNumber: women ? size * 30 : undefined,
        femalPrayer: women,
        ...(age && getMosqueCoordinates(region, column)),
      },
    };
  }),
);
