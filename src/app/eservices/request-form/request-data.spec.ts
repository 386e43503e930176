import { createUaeDate } from '../../api/core/uae-time';
import { DocumentRecord, OptionItem } from '../../api/shared';
import {
  amount,
  asIs,
  dateField,
  dropdown,
  FieldOptions,
  files,
  FormDefinition,
  FormField,
  FormState,
  getDataFields,
  identityNumber,
  localLandline,
  picker,
  row,
  shortTimeField,
  text,
  timeField,
} from '../../forms/form-definition';
import { AttachmentEntry } from '../../forms/form.service';
import {
  createFormModel,
  createRequestBody,
  findPastDates,
  getComparisonKey,
  getFileFields,
  getStatusLabel,
  omitUnchangedEmptyFields,
  unlockMissingAccountFields,
} from './request-data';
import type { StoredRequest } from './request-config';

const jordan = new OptionItem({ value: 7, label: 'Jordan' });
const file = (guid: string, uploaded = false): AttachmentEntry => ({ name: guid, guid, downloadUrl: guid, uploaded });

describe('What is sent', () => {
  it('has the form that the type of its field gives it, unless the field says otherwise', () => {
    const night = createUaeDate(2026, 2, 7, 1, 30);
    const definition = [
      row([
        text('name', ''),
        identityNumber('card', ''),
        dropdown('country', ''),
        dropdown('days', '', { multiple: true }),
        dropdown('materials', '', { multiple: true }),
        dropdown('helpers', '', { multiple: true }),
        dropdown('mosque', '', { serialize: asIs }),
        row([dateField('born', ''), timeField('from', ''), shortTimeField('to', '')]),
      ]),
    ];
    const lists = { days: [jordan], materials: [], helpers: null };
    const model = { id: 'x', name: 'Sara', card: '٧٨۴ -1', country: jordan, mosque: jordan, ...lists };
    const moments = { born: night.toISOString(), from: night.toISOString(), to: night.toISOString() };
    expect(createRequestBody(definition, { ...model, ...moments })).toEqual({
      ...model,
      card: '784-1',
      country: 7,
      days: [7],
      helpers: [],
      born: createUaeDate(2026, 2, 7),
      from: ' 1:30:00 AM',
      to: ' 01:30 AM',
    });
    expect(model.country).toBe(jordan);
  });

  it('says nothing about what its record lacks, and takes back what the form has given up', () => {
    const definition = [
      row(['lacked', 'given', 'emptied', 'hidden', 'void', 'unsaid'].map((key) => text(key, ''))),
      dropdown('days', '', { multiple: true }),
    ];
    // the record holds them, and the form was drawn without
    for (const { key, props } of getDataFields(definition))
      props.storedValue = ['void', 'unsaid'].includes(key) ? '08:00' : null;
    const model = { id: 'x', lacked: null, given: '04', emptied: '' };
    const drawn = { lacked: null, emptied: 'x', hidden: 7, void: null, unsaid: undefined, days: [jordan] };
    const sent = { ...model, lacked: undefined, hidden: null, void: null, days: [] };
    expect(omitUnchangedEmptyFields(definition, model, drawn)).toEqual(sent);
  });

  it('tells new files from those of an earlier permit, in their order, and leaves hidden ones behind', () => {
    const definition: FormDefinition = [
      row([
        files('last', '', { submitOrder: 1 }),
        files('first', ''),
        files('contract', '', { submitSeparately: true }),
      ]),
      { ...files('hidden', ''), hide: true },
      { ...files('kept', '', { submitWhenHidden: true }), hide: true },
    ];
    const model = {
      last: [file('4')],
      first: [file('1'), file('2', true)],
      kept: [file('3')],
      contract: [file('6')],
    };
    const documents = { documents: ['1', '3', '4'], previousDocuments: ['2'] };
    const held = { ...model, hidden: [file('5')] };
    expect(createRequestBody(definition, held)).toEqual({ ...model, ...documents });
    expect(createRequestBody(definition, held, true), 'a stored request').toEqual({
      ...model,
      ...documents,
      hidden: [],
    });
    expect(getFileFields(definition).map(({ key }) => key)).toEqual(['first', 'hidden', 'kept', 'last']);
  });
});

it('knows a value again in another language and order', () => {
  const place = { lat: '24.2', long: '55.7', address: 'Al Marsa' };
  const written = { address: 'Al Marsa', long: '55.7', lat: '24.2' };
  expect(getComparisonKey([place, jordan])).toBe(
    getComparisonKey([new OptionItem({ value: 7, label: 'الأردن' }), written]),
  );
  expect(getComparisonKey(place)).not.toBe(getComparisonKey({ ...place, lat: '24.3' }));
});

it('shows a stored request as its fields hold it', () => {
  const born = createUaeDate(2000, 0, 2);
  const documents = { cv: [new DocumentRecord()] };
  const definition = [
    row([picker('gender', ''), dropdown('country', ''), dateField('born', ''), localLandline('home', '')]),
    row([amount('income', ''), amount('rent', ''), amount('fees', '')]),
  ];
  const stored = { id: 'x', gender: jordan, country: jordan, born, home: '+971 4 222 3333', documents };
  const amounts = { income: '12,500', rent: 900, fees: '20.000' };
  expect(createFormModel(definition, { ...stored, ...amounts } as never)).toEqual({
    id: 'x',
    gender: 7,
    country: jordan,
    born: born.toISOString(),
    home: '042223333',
    income: '12500',
    rent: 900,
    fees: '20.000',
    documents,
  });
});

it.each([
  ['in words', { status: '2', statusReason: { value: 2, label: 'Approved' } }, 'en', 'Approved'],
  ['as a code', { statusCode: 2 }, 'en', 'Completed - Approved'],
  ['as a code, for Arabic readers', { statusCode: 2 }, 'ar', 'تمت الموافقة'],
])('names the state of a request that is told %s', (_, stored, language, state) => {
  expect(getStatusLabel(stored as StoredRequest, language)).toBe(state);
});

it('finds the days that have passed where a field is open and looks ahead', () => {
  const daysFromNow = (days: number) => new Date(Date.now() + days * 24 * 60 * 60 * 1000).toISOString();
  const [lastYear, yesterday, today, tomorrow] = [daysFromNow(-365), daysFromNow(-1), daysFromNow(0), daysFromNow(1)];
  const definition = (): FormDefinition => [
    row([
      dateField('start', '', { minDate: tomorrow }),
      dateField('end', '', { minDate: (_, { start }) => start }),
      dateField('early', '', { minDate: tomorrow, validators: ['checkIfDateTenDaysIsValid'] }),
      dateField('use', ''),
      dateField('issued', '', { minDate: daysFromNow(-100), maxDate: today }),
      timeField('from', ''),
      dateField('locked', '', { disabled: ({ modify }) => modify }),
    ]),
  ];
  const getPastDates = (day: string, props?: object) => {
    const fields = definition();
    for (const field of getDataFields(fields)) Object.assign(field.props, props);
    const model = Object.fromEntries(getDataFields(fields).map(({ key }) => [key, day]));
    return findPastDates(fields, model, { modify: true });
  };
  expect(getPastDates(yesterday), 'a new request').toEqual(['start', 'early', 'use']);
  expect(getPastDates(today)).toEqual(['start', 'early']);
  const stored = { storedValue: new Date(lastYear) };
  expect(getPastDates(lastYear, stored), 'a renewal').toEqual(['start', 'early']);
  expect(getPastDates(tomorrow, stored)).toEqual(['early']);
  expect(getPastDates(daysFromNow(10), stored)).toEqual([]);
  expect(getPastDates(lastYear, { ...stored, storedDate: lastYear }), 'a correction or a change').toEqual([]);
  expect(getPastDates(yesterday, { ...stored, storedDate: lastYear }), 'with another day').toEqual(['start', 'early']);
});

describe('A field that the account should fill', () => {
  const signedIn = { signedIn: true, known: {} };
  it.each<[string, boolean, FormState, FieldOptions?]>([
    ['nobody is signed in', true, { known: {} }],
    ['the account tells it', true, { signedIn: true, known: { name: 'Sara' } }],
    ['the account tells only other things', false, { signedIn: true, known: { city: 'Karsa' } }],
    ['the request can do without', true, signedIn, { required: false }],
    ['the request can only be read', true, { ...signedIn, viewForm: true }],
  ])('is locked where %s: %s', (_, isLocked, formState, options) => {
    for (const prop of ['disabled', 'readonly'] as const) {
      const field = text('name', '', { ...options, [prop]: true });
      unlockMissingAccountFields([row([field])], ['name']);
      const isPropSet = field.expressions![`props.${prop}`] as (of: FormField) => boolean;
      // the form kit writes what it finds into the properties
      for (let run = 0; run < 2; run++)
        expect((field.props![prop] = isPropSet({ model: {}, options: { formState } }))).toBe(isLocked);
    }
  });

  it.each<[string, FormState, held: unknown, isLocked: boolean, isRequired: boolean, FieldOptions?]>([
    ['a new request asks for it', {}, undefined, false, true],
    ['a returned one lets it be changed, but not emptied', { returnForCorrection: true }, 'Sara', false, true],
    ['neither can a day be emptied', { returnForCorrection: true }, new Date(), false, true],
    ['a returned one does without what it lacks', { returnForCorrection: true }, null, false, false],
    ['also where it is never locked', { returnForCorrection: true }, null, false, false, {}],
    ['what a permit says stays', { renew: true }, 'Sara', true, true],
    ['what a permit does not say may stay empty', { renew: true }, null, false, false],
  ])('%s', (_, state, held, isLocked, isRequired, options = { disabled: true }) => {
    const field = text('name', '', options);
    field.props!.storedValue = held;
    unlockMissingAccountFields([field], ['name']);
    const isPropSet = (name: 'disabled' | 'required') =>
      (field.expressions![`props.${name}`] as (of: FormField) => boolean)({
        model: {},
        options: { formState: { ...signedIn, ...state } },
      });
    expect([isPropSet('disabled'), isPropSet('required')]).toEqual([isLocked, isRequired]);
  });
});
