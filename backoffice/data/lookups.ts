/*
 * Builds the lists of records that select fields offer, keyed by table, and resolves a record ID
 * back to its option. The lists are put together once, when the module loads, from the data of the
 * neighbouring modules and from labels written here. One function splits the competition
 * sub-categories by category; the other searches all lists through a shared index that it fills on
 * its first call. Both rely on the lists staying as they were loaded.
 */
import { createStableId, t, type LocalizedText, type Option } from '../text';
import { mosques, regions } from './mosques';
import { getServiceId, type Service } from '../requests';
import { nationalities } from './nationalities';
import { services } from './services';

/**
 * The table name and the English label are the input of the ID, so rewording an English label can
 * change the ID of the record. The Arabic label plays no part.
 */
const createNamedOptions = (entity: string, names: LocalizedText[]): Option[] =>
  names.map((label) => ({ value: createStableId(entity, label.en), label }));

/** Creates options with fixed IDs, because the forms of the app contain the same IDs. */
const createOptionsById = (labels: Record<string, LocalizedText>): Option[] =>
  Object.entries(labels).map(([value, label]) => ({ value, label }));

/**
 * The records that users can select in forms, for example regions or nationalities. The keys are the names of back
 * office tables.
 */
export const lookupLists: Record<string, Option[]> = {
  qz_nationality: nationalities,
  qz_region: regions,
  qz_mosque: mosques,
  qz_mosqueproblem: createNamedOptions('qz_mosqueproblem', [
    t('التكييف', 'Air conditioning'),
    t('الإنارة', 'Lighting'),
    t('مكبرات الصوت', 'Loudspeakers'),
    t('النظافة', 'Cleanliness'),
    t('دورات المياه', 'Washrooms'),
    t('مواقف السيارات', 'Parking'),
  ]),
  qz_velmoservice: Object.values<Service>(services).map((service) => ({
    value: getServiceId(service),
    label: service.name,
  })),
  account: createNamedOptions('account', [
    t('مركز تولفان - المرسى', 'Tolvane centre - Al Marsa'),
    t('مركز تولفان - النخيل', 'Tolvane centre - Al Nakheel'),
    t('مركز تولفان - التلال', 'Tolvane centre - Al Tilal'),
  ]),
  /** The employees of the charities. All demo charities have the same employees. */
  qz_requestinganewappointmentorupdatingdata: createNamedOptions('qz_requestinganewappointmentorupdatingdata', [
    t('مريم الكعبي', 'Mariam Al Kaabi'),
    t('خالد النعيمي', 'Khalid Al Nuaimi'),
    t('هند المزروعي', 'Hind Al Mazrouei'),
    t('عمر الحمادي', 'Omar Al Hammadi'),
    t('ليلى الزعابي', 'Layla Al Zaabi'),
  ]),
  qz_lecturer: [
    ...createNamedOptions('qz_lecturer', [
      t('د. يوسف المهيري', 'Dr Yousef Al Muhairi'),
      t('د. عائشة السويدي', 'Dr Aisha Al Suwaidi'),
    ]),
    ...createOptionsById({ 'a6da158c-773c-ec11-a975-00505697235d': t('أخرى', 'Other') }),
  ],
  qz_courseconfiguration: [
    ...createNamedOptions('qz_courseconfiguration', [
      t('التجويد للمبتدئين', 'Tajweed for beginners'),
      t('فقه العبادات', 'Jurisprudence of worship'),
    ]),
    ...createOptionsById({ '382c14f5-7982-eb11-a2c7-00155d006f1c': t('دورة المسلم الجديد', 'Course for new Muslims') }),
    ...createNamedOptions('qz_courseconfiguration', [t('السيرة النبوية', 'Biography of the Prophet')]),
  ],
  qz_competitioncategoriesregisterintolvane: [
    ...createNamedOptions('qz_competitioncategoriesregisterintolvane', [
      t('حفظ القرآن', 'Quran memorization'),
      t('التلاوة', 'Recitation'),
      t('الأذان', 'Call to prayer'),
    ]),
    ...createOptionsById({
      'aeb84e64-246d-eb11-a2c6-00155d006f1c': t('القرآن كاملاً', 'The whole Quran'),
      '93f3f570-296d-eb11-a2c6-00155d006f1c': t('كبار السن', 'Senior citizens'),
      'aaa1a595-296d-eb11-a2c6-00155d006f1c': t('أصحاب الهمم', 'People of determination'),
      'b6aadcee-296d-eb11-a2c6-00155d006f1c': t('المسلمون الجدد', 'New Muslims'),
    }),
  ],
  qz_competitionsubcategories: createNamedOptions('qz_competitionsubcategories', [
    t('خمسة أجزاء', 'Five parts'),
    t('عشرة أجزاء', 'Ten parts'),
    t('عشرون جزءاً', 'Twenty parts'),
    t('أجمل صوت', 'The most beautiful voice'),
  ]),
};

/**
 * Returns the sub-categories of a competition category: three for memorization, one for recitation, and none for
 * others.
 */
export function getSubCategories(category: string): Option[] {
  // Categories are taken by position: the first two entries of the list must stay memorization and
  // recitation. An entry put in front of them would shift which category gets which
  // sub-categories.
  const [memorization, recitation] = lookupLists['qz_competitioncategoriesregisterintolvane'];
  const subCategories = lookupLists['qz_competitionsubcategories'];
  if (category === memorization.value) return subCategories.slice(0, 3);
  // The list has four entries: indexes 0 to 2 count parts of the Quran, and index 3, the most
  // beautiful voice, is left for recitation. An entry appended at the end would also go to
  // recitation.
  if (category === recitation.value) return subCategories.slice(3);
  return [];
}

const optionsById = new Map<string, Option>();

/** Finds an option by its ID in `lookupLists`. */
export function findLookupOption(id: unknown): Option | undefined {
  // An empty index means that no call has come before. Later calls reuse the map, so an option
  // added to `lookupLists` after the first call is not found.
  const isFirstCall = optionsById.size === 0;
  // The IDs of all tables share one map: if two lists held the same ID, the later list would win.
  if (isFirstCall)
    for (const option of Object.values(lookupLists).flat()) optionsById.set(String(option.value), option);
  // Keys are text on both sides, so a numeric and a textual ID match. An unknown ID gives
  // undefined.
  return optionsById.get(String(id));
}
