import { coded, choices, t, type Choice } from '../text';
import { records } from './records';

const yesNo = choices(t('نعم', 'Yes'), t('لا', 'No'));
const gender = choices(t('ذكر', 'Male'), t('أنثى', 'Female'));
const maritalStatus = choices(t('أعزب', 'Single'), t('متزوج', 'Married'), t('مطلق', 'Divorced'), t('أرمل', 'Widowed'));
const language = choices(t('العربية', 'Arabic'), t('الإنجليزية', 'English'));
const education = choices(
  t('ابتدائي', 'Primary'),
  t('ثانوي', 'Secondary'),
  t('دبلوم', 'Diploma'),
  t('بكالوريوس', "Bachelor's degree"),
  t('دراسات عليا', 'Postgraduate'),
);

const organisations = choices(
  t('جمعية خيرية', 'Charity'),
  t('مؤسسة إسلامية', 'Islamic institute'),
  t('مركز تحفيظ', 'Memorization centre'),
  t('جهة حكومية', 'Governmental entity'),
  t('أخرى', 'Other'),
);

export const requestStatus = coded({
  '1': t('جديد', 'New'),
  '266990000': t('بإنتظار رد المتعامل', 'Awaiting Customer Updates'),
  '266990010': t('بانتظار ارفاق التقارير', 'Uploading Reports'),
  '266990011': t('بانتظار استكمال الإقامة', 'Pending Residency'),
  '266990004': t('قيد المعالجة', 'In Progress'),
  '266990005': t('قيد تنفيذ الطلب', 'Under Execution'),
  '2': t('تمت الموافقة', 'Completed - Approved'),
  '266990003': t('تم الرفض', 'Rejected'),
});

/** The option sets by entity and English field name, as the forms ask for them. */
export const optionSets: Record<string, Record<string, Choice[]>> = {
  contact: {
    'Registration Type': choices(t('فرد', 'Individual'), t('جهة', 'Organization')),
    'Account Type': organisations,
    Gender: gender,
    'Marital Status': maritalStatus,
    'Preferred Language': language,
    Education: education,
  },
  incident: {
    Type: coded({ '1': t('شكوى', 'Complaint'), '2': t('طلب', 'Request'), '3': t('استفسار', 'Enquiry') }),
    Category: coded({ '1': t('خدمة', 'Service'), '2': t('مسجد', 'Mosque'), '3': t('أخرى', 'Other') }),
  },
};

/** Choices that stand in records under the same member name everywhere. */
const common: Record<string, Choice[]> = {
  registrationType: optionSets['contact']['Registration Type'],
  organizationType: organisations,
  role: [
    ...organisations,
    { value: 266990005, label: t('فرد', 'Individual') },
    { value: 266990006, label: t('فئة خاصة', 'Special category') },
  ],
  accountType: coded({ '5': t('مسؤول النظام', 'System administrator'), '6': t('فرد', 'Individual') }),
  contactRole: coded({
    '2': t('منسق', 'Coordinator'),
    '4': t('عضو', 'Member'),
    '5': t('مسؤول النظام', 'System administrator'),
  }),
  statusReason: requestStatus,
  status: requestStatus,
  gender,
  maritalStatus,
  preferredLanguage: language,
  education,
  yesNo,
};

const letters = (name: string) => name.toLowerCase().replace(/[^a-z]/g, '');
const same = (value: unknown) => (choice: Choice) => String(choice.value) === String(value);

/** The entity's option sets, those first whose English name is most like the member's. */
function setsFor(name: string, entity: string) {
  const member = letters(name);
  const unlike = (field: string) => {
    const words = letters(field);
    return words === member ? 0 : words.includes(member) || member.includes(words) ? 1 : 2;
  };
  return Object.entries(optionSets[entity] ?? {})
    .map(([field, set]) => ({ set, unlike: unlike(field) }))
    .sort((one, other) => one.unlike - other.unlike);
}

/**
 * The choice that a bare value of the member `name` stands for: of the entity's option set of that name, of the choices
 * that are the same everywhere, of the records, or at last of any set of the entity.
 */
export function choiceOf(value: unknown, name: string, entity = 'contact'): Choice {
  const sets = setsFor(name, entity);
  const lists = [
    ...sets.filter(({ unlike }) => unlike < 2).map(({ set }) => set),
    common[name],
    records(value),
    ...sets.map(({ set }) => set),
  ];
  for (const list of lists) {
    const found = list?.find(same(value));
    if (found) return found;
  }
  return { value: value as string, label: t(String(value), String(value)) };
}
