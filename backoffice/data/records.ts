import { identifier, t, type Choice, type Text } from '../text';
import { nationalities } from './nationalities';

const named = (entity: string, names: Text[]): Choice[] =>
  names.map((label) => ({ value: identifier(entity, label.en), label }));

export const regions = named('qz_region', [
  t('المرسى', 'Al Marsa'),
  t('الواحة', 'Al Waha'),
  t('النخيل', 'Al Nakheel'),
  t('التلال', 'Al Tilal'),
  t('الميناء القديم', 'Old Harbour'),
  t('الروابي', 'Al Rawabi'),
  t('الفنار', 'Al Fanar'),
  t('السدرة', 'Al Sidra'),
]);

export interface Mosque extends Choice {
  region: Choice;
  type: Text;
  plot: string;
}

const mosqueNames = [
  t('مسجد النور', 'Al Noor Mosque'),
  t('مسجد السلام', 'Al Salam Mosque'),
  t('مسجد التقوى', 'Al Taqwa Mosque'),
  t('مسجد الرحمة', 'Al Rahma Mosque'),
  t('مسجد الهدى', 'Al Huda Mosque'),
];
const mosqueTypes = [t('جامع', 'Friday mosque'), t('مسجد', 'Mosque'), t('مصلى', 'Prayer room')];

/** Every region has a mosque of each name. */
export const mosques: Mosque[] = regions.flatMap((region, row) =>
  mosqueNames.map((name, column) => ({
    value: identifier('qz_mosque', region.label.en, name.en),
    label: t(`${name.ar} - ${region.label.ar}`, `${name.en} - ${region.label.en}`),
    region,
    type: mosqueTypes[(row + column) % mosqueTypes.length],
    plot: `${311 + row}-${1024 + column * 7}`,
  })),
);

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
};

const all = new Map<string, Choice[]>();

/** The record with an identifier, in whatever list it stands. */
export function records(id: unknown): Choice[] | undefined {
  if (!all.size) for (const choice of Object.values(recordLists).flat()) all.set(String(choice.value), [choice]);
  return all.get(String(id));
}
