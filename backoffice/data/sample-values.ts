import type { RecordClass } from '../../src/app/api/core';
import { createStableId } from '../text';
import { findOptions } from './options';
import { getNationalityId } from './nationalities';
import { mosques, regions } from './mosques';

/** Believable texts by the names of the members that hold them; the first line that fits counts. */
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

const getIsoDate = (offset: number, hour: string) =>
  `${new Date(Date.now() + offset * 86400000).toISOString().slice(0, 10)}T${hour}:00:00.000Z`;

const getSampleDate = (name: string) => {
  if (/birth/i.test(name)) return '1990-04-12T08:00:00.000Z';
  const late = /end|expir|terminat|to$/i.test(name);
  if (/time/i.test(name)) return getIsoDate(20, (/evening/i.test(name) ? ['13', '16'] : ['05', '09'])[Number(late)]);
  return getIsoDate(late ? 400 : /issu|conver|joining/i.test(name) ? -200 : 20, '08');
};

const getSampleOption = (name: string, entity: string) => {
  if (/nationality|country/i.test(name)) return findOptions(name, entity)?.[0].value ?? getNationalityId('ARE');
  if (/mosque/i.test(name) && !/type/i.test(name)) return mosques[0].value;
  if (/^region/i.test(name)) return regions[0].value;
  return findOptions(name, entity)?.[0].value;
};

/** What somebody might have sent to have a record like this read back. */
export function createSampleValues(type: RecordClass, entity: string): Record<string, unknown> {
  const value = (name: string, kind: string, record?: () => RecordClass): unknown => {
    const isChoice = record && Object.keys(record().properties).join() === 'value,label';
    if (kind === 'text') return textsByName.find(([names]) => names.test(name))?.[1];
    if (kind === 'number') return /^lat/.test(name) ? 25.2048 : /^long/.test(name) ? 55.2708 : 3;
    if (kind === 'date') return getSampleDate(name);
    if (kind === 'record' && record)
      return isChoice ? getSampleOption(name, entity) : createSampleValues(record(), entity);
    if (kind !== 'records' || !record) return undefined;
    if (isChoice)
      return findOptions(name, entity)
        ?.slice(0, 2)
        .map((one) => one.value);
    return [{ ...createSampleValues(record(), entity), id: createStableId(entity, name), isNew: false }];
  };
  // nobody sends by which names and numbers the department knows him
  const known = 'contactId' in type.properties ? [...contactProperties] : [];
  if ('requerster' in type.properties) known.push('requerster', 'mobile');
  const members = Object.entries(type.properties).filter(([name]) => !known.includes(name));
  return Object.fromEntries(members.map(([name, { kind, record }]) => [name, value(name, kind, record)]));
}
