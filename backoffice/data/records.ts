/*
 * Builds the choices that form lookups offer, in one table keyed by entity name. A choice's value
 * is computed from its English label, taken from another data module or a service, or written out
 * as a fixed identifier. Two functions read the table: one narrows the competition sub-categories
 * to a chosen category, the other finds a single choice by its identifier through an index that it
 * fills on first use.
 */
import { identifier, t, type Choice, type Text } from '../text';
import { mosques, regions } from './mosques';
import { serviceId, type Service } from '../requests';
import { nationalities } from './nationalities';
import { services } from './services';

/**
 * The value depends on the entity and the English label, not on the position or the Arabic text.
 * Reordering a list therefore keeps its identifiers, while rewording an English label feeds a
 * different text into the identifier.
 */
const named = (entity: string, names: Text[]): Choice[] =>
  names.map((label) => ({ value: identifier(entity, label.en), label }));

/** Records that the forms know by their identifiers. */
const known = (labels: Record<string, Text>): Choice[] =>
  Object.entries(labels).map(([value, label]) => ({ value, label }));

/** The lists of records that the forms ask for, by entity. */
export const recordLists: Record<string, Choice[]> = {
  qz_nationality: nationalities,
  qz_region: regions,
  qz_mosque: mosques,
  qz_mosqueproblem: named('qz_mosqueproblem', [
    t('التكييف', 'Air conditioning'),
    t('الإنارة', 'Lighting'),
    t('مكبرات الصوت', 'Loudspeakers'),
    t('النظافة', 'Cleanliness'),
    t('دورات المياه', 'Washrooms'),
    t('مواقف السيارات', 'Parking'),
  ]),
  qz_velmoservice: Object.values<Service>(services).map((service) => ({
    value: serviceId(service),
    label: service.name,
  })),
  account: named('account', [
    t('مركز تولفان - المرسى', 'Tolvane centre - Al Marsa'),
    t('مركز تولفان - النخيل', 'Tolvane centre - Al Nakheel'),
    t('مركز تولفان - التلال', 'Tolvane centre - Al Tilal'),
  ]),
  /** The staff that a charity has from the start. */
  qz_requestinganewappointmentorupdatingdata: named('qz_requestinganewappointmentorupdatingdata', [
    t('مريم الكعبي', 'Mariam Al Kaabi'),
    t('خالد النعيمي', 'Khalid Al Nuaimi'),
    t('هند المزروعي', 'Hind Al Mazrouei'),
    t('عمر الحمادي', 'Omar Al Hammadi'),
    t('ليلى الزعابي', 'Layla Al Zaabi'),
  ]),
  qz_lecturer: [
    ...named('qz_lecturer', [
      t('د. يوسف المهيري', 'Dr Yousef Al Muhairi'),
      t('د. عائشة السويدي', 'Dr Aisha Al Suwaidi'),
    ]),
    ...known({ 'a6da158c-773c-ec11-a975-00505697235d': t('أخرى', 'Other') }),
  ],
  qz_courseconfiguration: [
    ...named('qz_courseconfiguration', [
      t('التجويد للمبتدئين', 'Tajweed for beginners'),
      t('فقه العبادات', 'Jurisprudence of worship'),
    ]),
    ...known({ '382c14f5-7982-eb11-a2c7-00155d006f1c': t('دورة المسلم الجديد', 'Course for new Muslims') }),
    ...named('qz_courseconfiguration', [t('السيرة النبوية', 'Biography of the Prophet')]),
  ],
  qz_competitioncategoriesregisterintolvane: [
    ...named('qz_competitioncategoriesregisterintolvane', [
      t('حفظ القرآن', 'Quran memorization'),
      t('التلاوة', 'Recitation'),
    ]),
    ...known({
      'aeb84e64-246d-eb11-a2c6-00155d006f1c': t('القرآن كاملاً', 'The whole Quran'),
      '93f3f570-296d-eb11-a2c6-00155d006f1c': t('كبار السن', 'Senior citizens'),
      'aaa1a595-296d-eb11-a2c6-00155d006f1c': t('أصحاب الهمم', 'People of determination'),
      'b6aadcee-296d-eb11-a2c6-00155d006f1c': t('المسلمون الجدد', 'New Muslims'),
    }),
  ],
  qz_competitionsubcategories: named('qz_competitionsubcategories', [
    t('خمسة أجزاء', 'Five parts'),
    t('عشرة أجزاء', 'Ten parts'),
    t('عشرون جزءاً', 'Twenty parts'),
    t('أجمل صوت', 'The most beautiful voice'),
  ]),
};

/** The sub-categories of a competition's category: the memorization has the parts, the recitation the voice. */
export const subCategories = (category: string) => {
  // Relies on memorization and recitation being the first two entries of their list. An entry
  // inserted before them would shift both names.
  const [memorization, recitation] = recordLists['qz_competitioncategoriesregisterintolvane'];
  const all = recordLists['qz_competitionsubcategories'];
  // Indexes 0 to 2 are the five, ten and twenty parts.
  if (category === memorization.value) return all.slice(0, 3);
  // Everything from index 3 on belongs to recitation, so a sub-category appended to the list lands
  // here. Other categories, such as senior citizens, get an empty list.
  return category === recitation.value ? all.slice(3) : [];
};

/**
 * Index from identifier to a list with just that choice, empty until the first lookup.
 */
const all = new Map<string, Choice[]>();

/** The record with an identifier, in whatever list it stands. */
export function records(id: unknown): Choice[] | undefined {
  // Filled once, so later changes to the lists do not show up here. If two lists share an
  // identifier, the later list wins.
  if (!all.size) for (const choice of Object.values(recordLists).flat()) all.set(String(choice.value), [choice]);
  return all.get(String(id));
}
