import { createStableId, t } from '../text';
import { optionSets } from './options';
import { regions } from './mosques';
import { lookupLists } from './lookups';

/** The initiatives of the department for which people can register, for example "Iftar on the road". */

export const initiatives = [
  { label: t('حافظ الصغير', 'The young memorizer'), needSchoolName: true },
  { label: t('سفراء القيم', 'Ambassadors of values'), needSchoolName: false },
  { label: t('إفطار الطريق', 'Iftar on the road'), needSchoolName: false },
].map((initiative) => ({ value: createStableId('initiative', initiative.label.en), ...initiative }));

const createDayOption = (value: string, ar: string, en: string) => ({ value, label: t(ar, en) });
const place = { value: 1, label: t('مركز أورفانديل', 'Orvandel centre') };

const createCourse = (lesson: string, number: number, women: boolean, schedule: string) => ({
  courseId: createStableId('course', lesson, String(number)),
  courseConfigurationId: lesson,
  coursePeriod: [{ value: number, label: women ? t('صباحي', 'Morning') : t('مسائي', 'Evening') }],
  daysOfWeek: women
    ? [createDayOption('2', 'الأحد', 'Sunday'), createDayOption('4', 'الثلاثاء', 'Tuesday')]
    : [createDayOption('3', 'الاثنين', 'Monday'), createDayOption('5', 'الأربعاء', 'Wednesday')],
  language: [createDayOption('0', 'العربية', 'Arabic')],
  gender: women ? { value: 266990001, label: t('أنثى', 'Female') } : { value: 266990000, label: t('ذكر', 'Male') },
  instructor: women
    ? { value: 1, label: t('عائشة السويدي', 'Aisha Al Suwaidi') }
    : { value: 2, label: t('يوسف المهيري', 'Yousef Al Muhairi') },
  location: place,
  target: { value: 1, label: t('الكبار', 'Adults') },
  notes: t('يبدأ التسجيل قبل أسبوعين من الدورة.', 'Registration opens two weeks before the course.'),
  schedule,
  transportation: t('غير متوفرة', 'Not provided'),
});

/** The courses of the Orvandel centre. Each group contains the courses for one subject. */
export const courseGroups = lookupLists['qz_courseconfiguration'].map(({ value }, index) => ({
  value,
  courses:
    index === 3
      ? []
      : [createCourse(String(value), 1, true, '09:00 - 11:00'), createCourse(String(value), 2, false, '18:00 - 20:00')],
}));

/** The document ID of the site plan. All plots of land in the demo data share it. */
export const landDesignDocument = createStableId('document', 'landdesign');

/** The plots of land on which a donor can build a mosque. */
export const plots = Array.from({ length: 23 }, (_, index) => {
  const square = 1800 + index * 130;
  return {
    id: createStableId('plot', String(index)),
    region: regions[index % regions.length].value,
    landNumber: `${411 + (index % 8)}-${2001 + index}`,
    totalArea: Math.round(square * 10.764),
    totalAreaInSquare: square,
    longitudeCoordinates: (5520 + index) / 100,
    displayCoordinates: (2510 + index) / 100,
    documents: [landDesignDocument],
    mosqueType: optionSets['qz_locationofplotentity']['Mosque Type'][index % 3],
    mosqueCapacity: 200 + index * 50,
    budgetAllocated: 1000000 + index * 250000,
    theNumberOfFloors: 1 + (index % 2),
    estimatedCost: optionSets['qz_locationofplotentity']['Estimated Cost'][index % 3],
  };
});
