import type { RecordClass } from '../../src/app/api/core';
import { DAY, createStableId, type Option } from '../text';
import { findOptions } from './options';
import { getNationalityId } from './nationalities';
import { mosques, regions } from './mosques';

/** Sample texts for form values. The first pattern that matches the property name determines the text. */
const textsByName: [names: RegExp, value: string | undefined][] = [
  [/^(other|error|review|cancel|licenseWithdraw|modification|reasons?For)|id$/i, undefined],
  [/^first/, 'أحمد'],
  [/^last/, 'المنصوري'],
  [/^mosque/, 'مسجد النور'],
  [/email/i, 'ahmed@example.com'],
  [/landline|home(number|phone)|fax/i, '042345678'],
  [/mobile|phone|tel$|telno/i, '0501234567'],
  [/passport/i, 'N1234567'],
  [/idnumber|idcard|identity/i, '784-1985-1234567-1'],
  [/account/i, 'AE070331234567890123456'],
  [/url|link|website/i, 'https://example.com'],
  [/box/i, '1134'],
  [/bank/i, 'بنك المرسى'],
  [/time/i, '09:30'],
  [/^address$/, 'فيلا 12\nشارع الواحة\nالمرسى'],
  [/address|place|region|city|location|area|site/i, 'المرسى، شارع 12'],
  [/charit|association|organi[sz]ation|company|center|entit|agenc/i, 'جمعية الواحة الخيرية'],
  [/job|profession|work(?!shop)/i, 'مشرف'],
  [/title|subject/i, 'الرحمة في حياتنا'],
  [
    /name|manager|owner|donor|consultant|contractor|teacher|lecturer|author|party|responsible|requester$/i,
    'أحمد المنصوري',
  ],
  [/number|age|count|amount|total|salary|income/i, '12'],
  [/./, 'كما كتبه مقدم الطلب'],
];

const contactProperties = [
  'contactId',
  'firstName',
  'lastName',
  'fullName',
  'email',
  'phoneNumber',
  'mobileNumber',
  'postOfficeBox',
];

function getDateInDays(days: number, hour: string): string {
  const date = new Date(Date.now() + days * DAY).toISOString().slice(0, 10);
  return `${date}T${hour}:00:00.000Z`;
}

/** Returns a sample date that fits a property name. For example, "dateOfBirth" gets a date in the past. */
function getSampleDate(property: string): string {
  if (/birth/i.test(property)) return '1990-04-12T08:00:00.000Z';
  const isEndDate = /end|expir|terminat|to$/i.test(property);
  if (/time/i.test(property)) {
    const [startHour, endHour] = /evening/i.test(property) ? ['13', '16'] : ['05', '09'];
    // The date of a stored time has no meaning, so a start can have a later one than its end.
    return isEndDate ? getDateInDays(20, endHour) : getDateInDays(21, startHour);
  }
  if (isEndDate) return getDateInDays(400, '08');
  const isPastDate = /issu|conver|joining/i.test(property);
  return getDateInDays(isPastDate ? -200 : 20, '08');
}

function getSampleOption(property: string, entity: string): Option['value'] | undefined {
  const firstOption = findOptions(property, entity)?.[0].value;
  if (/nationality|country/i.test(property)) return firstOption ?? getNationalityId('ARE');
  if (/mosque/i.test(property) && !/type/i.test(property)) return mosques[0].value;
  if (/^region/i.test(property)) return regions[0].value;
  return firstOption;
}

/** Creates the form values of a demo request: one sample value for each property of its class. */
export function createSampleValues(type: RecordClass, entity: string): Record<string, unknown> {
  const properties = Object.entries(type.properties).filter(([name]) => !isApplicantProperty(name, type));
  return Object.fromEntries(properties.map(([name, property]) => [name, createSampleValue(name, property, entity)]));
}

/**
 * Whether the back office copies the value of a property from the applicant's account, so that the form does not
 * contain it.
 */
function isApplicantProperty(name: string, type: RecordClass): boolean {
  if ('contactId' in type.properties && contactProperties.includes(name)) return true;
  return 'requerster' in type.properties && ['requerster', 'mobile'].includes(name);
}

/** Creates a sample value that fits the type and the name of a property. */
function createSampleValue(name: string, { kind, record }: RecordClass['properties'][string], entity: string): unknown {
  if (kind === 'text') return textsByName.find(([names]) => names.test(name))?.[1];
  if (kind === 'number') return 3;
  if (kind === 'date') return getSampleDate(name);
  if (!record) return undefined;
  const recordClass = record();
  const isOption = Object.keys(recordClass.properties).join() === 'value,label';
  const isPlaceOnMap = 'lat' in recordClass.properties;
  if (isPlaceOnMap) return { lat: 25.2048, long: 55.2708, address: 'المرسى، شارع 12' };
  if (kind === 'record') return isOption ? getSampleOption(name, entity) : createSampleValues(recordClass, entity);
  if (kind === 'records')
    return isOption ? getSampleOptions(name, entity) : [createSampleRow(name, recordClass, entity)];
  return undefined;
}

const getSampleOptions = (name: string, entity: string) =>
  findOptions(name, entity)
    ?.slice(0, 2)
    .map(({ value }) => value);

const createSampleRow = (name: string, type: RecordClass, entity: string) => ({
  ...createSampleValues(type, entity),
  id: createStableId(entity, name),
  isNew: false,
});
