/*
 * Builds the contact details of the offices as two parallel lists, one in Arabic and one in
 * English. Values from the settings are combined with the texts and the table of offices below,
 * and createOffices runs once per language when the module loads. The position in the table
 * decides the ID of an office, so the same ID means the same office in both lists.
 */
import { Language } from '../../common/language.service';
import { settings } from '../../settings';

export interface ContactOffice {
  value: string;
  label?: string;
  email?: string;
  telephone?: string;
  commonMobileNumber: string;
  fax?: string;
  POBox?: string;
  /** The working hours as HTML, because the text has several lines. */
  workingHours: string;
  officialCallingTime?: string;
}

/**
 * ID of the head office. The offices in the dropdown are numbered from 1, so '0' cannot collide
 * with one of them.
 */
export const HEAD_OFFICE = '0';

const { email, telephone, fax, postOfficeBox, callCentre } = settings.contact;

export const workingHours = {
  ar: 'الاثنين - الخميس: 7:30&nbsp;صباحًا&nbsp;إلى&nbsp;3:30&nbsp;عصرًا<br>الجمعة: 7:30&nbsp;صباحًا&nbsp;إلى&nbsp;12:00&nbsp;ظهرًا',
  en: 'Monday to Thursday: 7:30&nbsp;AM&nbsp;to&nbsp;3:30&nbsp;PM<br>Friday: 7:30&nbsp;AM&nbsp;to&nbsp;12:00&nbsp;PM',
};

const headOffice = {
  ar: {
    email,
    telephone,
    fax,
    POBox: `${postOfficeBox}، كارسا`,
    officialCallingTime: 'على مدار الساعة، طوال أيام الأسبوع',
  },
  en: {
    email,
    telephone,
    fax,
    POBox: `${postOfficeBox}, Karsa`,
    officialCallingTime: 'Around the clock, seven days a week',
  },
};

/** Offices in the dropdown. Offices without a telephone number are available through the call centre. */
const offices = [
  { ar: 'مكتب المرسى', en: 'Al Marsa Office', email: 'marsa@velmo.example', telephone: '+971-4-321-0010' },
  { ar: 'مكتب النخيل', en: 'Al Nakheel Office', email: 'nakheel@velmo.example', telephone: '+971-4-321-0020' },
  { ar: 'مكتب التلال', en: 'Al Tilal Office', email: 'tilal@velmo.example', telephone: '+971-4-321-0030' },
  { ar: 'مراكز تولفان', en: 'Tolvane Centers', email: 'tolvane@velmo.example', telephone: '+971-4-321-0040' },
  { ar: 'مركز الاتصال والخدمات', en: 'Contact and Service Center' },
  { ar: 'مركز أورفانديل', en: 'Orvandel Center', email: 'orvandel@velmo.example', telephone: '+971-4-321-0060' },
  { ar: 'مركز بيلفار', en: 'Pelvar Center', email: 'pelvar@velmo.example', telephone: '+971-4-321-0070' },
  { ar: 'مركز كوينبي', en: 'Quenby Center', email: 'quenby@velmo.example', telephone: '+971-4-321-0080' },
  { ar: 'مكتب شؤون المساجد', en: 'Mosque Affairs', email: 'mosques@velmo.example', telephone: '+971-4-321-0090' },
];

/** Returns the contact details of the head office, followed by the offices in the dropdown. */
function createOffices(language: Language): ContactOffice[] {
  const commonDetails = { commonMobileNumber: callCentre, workingHours: workingHours[language] };
  // The ID is the index plus one: Al Marsa Office at index 0 gets '1', and Mosque Affairs at index
  // 8 gets '9'. Inserting or reordering entries therefore changes the IDs of other offices. An
  // entry without an e-mail address or telephone number gets undefined in those fields.
  const selectableOffices = offices.map((office, index) => ({
    value: String(index + 1),
    label: office[language],
    email: office.email,
    telephone: office.telephone,
    ...commonDetails,
  }));
  // The head office gets no label, which keeps it out of the dropdown, because the contact page
  // offers only labelled offices as options.
  return [{ value: HEAD_OFFICE, ...headOffice[language], ...commonDetails }, ...selectableOffices];
}

export const ContactOfficeDetails = { ar: createOffices('ar'), en: createOffices('en') };
