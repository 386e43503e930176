import { createUaeDate } from '../../api/core/uae-time';
import { DocumentRecord, OptionItem } from '../../api/shared';
import {
  amount,
  dateField,
  dropdown,
  FieldOptions,
  files,
  FormDefinition,
  FormField,
  getDataFields,
  identityNumber,
  localLandline,
  numberWithHyphen,
  picker,
  row,
  serializeUnchanged,
  shortTimeField,
  text,
  timeField,
} from '../../forms/form-definition';
import { AttachmentEntry } from '../../forms/form.service';
import {
  createFormModel,
  getComparisonKey,
  getEmptyListsForHiddenFiles,
  getFileFields,
  getStatusWithLabel,
  isSameInField,
  isTooEarly,
  omitFieldsThatStayedEmpty,
  serializeFormData,
  unlockWithoutAccountValue,
  withTranslatedOptions,
} from './request-data';

const jordan = new OptionItem({ value: 7, label: 'Jordan' });
const file = (guid: string, uploaded = false): AttachmentEntry => ({ name: guid, guid, downloadUrl: guid, uploaded });

describe('Request body', () => {
  it('converts each value into the format that the API expects for its field type', () => {
    const night = createUaeDate(2026, 2, 7, 1, 30);
    const definition = [
      row([
        text('name', ''),
        identityNumber('card', ''),
        dropdown('country', ''),
        dropdown('days', '', { multiple: true }),
        dropdown('materials', '', { multiple: true }),
        dropdown('helpers', '', { multiple: true }),
        dropdown('mosque', '', { serialize: serializeUnchanged }),
        row([dateField('born', ''), timeField('from', ''), shortTimeField('to', '')]),
      ]),
    ];
    const lists = { days: [jordan], materials: [], helpers: null };
    const model = { id: 'x', name: 'Sara', card: '٧٨۴ -1', country: jordan, mosque: jordan, ...lists };
    const dateTimes = { born: night.toISOString(), from: night.toISOString(), to: night.toISOString() };
    expect(serializeFormData(definition, { ...model, ...dateTimes })).toEqual({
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

  it('omits fields of a returned request that were empty from the start, and submits null for fields that the user has cleared', () => {
    const definition = [
      row(['lacked', 'given', 'emptied', 'hidden'].map((key) => text(key, ''))),
      dropdown('days', '', { multiple: true }),
    ];
    const storedRequest: Record<string, unknown> = { lacked: null, emptied: 'x', hidden: 7, days: [jordan] };
    for (const { key, props } of getDataFields(definition)) props.storedValue = storedRequest[key];
    const model = { id: 'x', lacked: null, given: '04', emptied: '' };
    const expectedBody = { id: 'x', given: '04', emptied: '', hidden: null, days: [] };
    expect(omitFieldsThatStayedEmpty(definition, model)).toStrictEqual(expectedBody);
  });

  it('lists new files and files of a previous permit separately, and omits the files of hidden fields', () => {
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
    const modelWithHiddenFile = { ...model, hidden: [file('5')] };
    expect(serializeFormData(definition, modelWithHiddenFile)).toEqual({ ...model, ...documents });
    expect(getEmptyListsForHiddenFiles(definition)).toEqual({ hidden: [] });
    expect(getFileFields(definition).map(({ key }) => key)).toEqual(['first', 'hidden', 'kept', 'last']);
  });
});

it('equal values have the same comparison key even if their language or order is different', () => {
  const place = { lat: '24.2', long: '55.7', address: 'Al Marsa' };
  const reorderedPlace = { address: 'Al Marsa', long: '55.7', lat: '24.2' };
  const arabicJordan = new OptionItem({ value: 7, label: 'الأردن' });
  expect(getComparisonKey([place, jordan])).toBe(getComparisonKey([arabicJordan, reorderedPlace]));
  expect(getComparisonKey(place)).not.toBe(getComparisonKey({ ...place, lat: '24.3' }));
});

it('a date field shows the same for two times of one day', () => {
  const [field] = getDataFields([dateField('born', '')]);
  const [midnight, noon, nextDay] = ['1990-05-01T20:00Z', '1990-05-02T08:00Z', '1990-05-02T20:00Z'];
  expect([noon, nextDay, undefined].map((date) => isSameInField(field, midnight, date))).toEqual([true, false, false]);
});

it('withTranslatedOptions translates the options in rows, keeps the class of the rows and does not copy files', () => {
  class Member {
    constructor(readonly country: OptionItem) {}
  }
  const arabicJordan = new OptionItem({ value: 7, label: 'الأردن' });
  const uploadingFile = file('');
  const model = { members: [new Member(jordan)], cv: [uploadingFile] };
  const translatedModel = withTranslatedOptions(model, { country: [arabicJordan] });
  expect(translatedModel['members']).toStrictEqual([new Member(arabicJordan)]);
  expect(translatedModel['cv'][0]).toBe(uploadingFile);
  expect(model.members[0].country).toBe(jordan);
});

it('a stored request is converted into form data that its fields can show', () => {
  const born = createUaeDate(2000, 0, 2);
  const documents = { cv: [new DocumentRecord()] };
  const definition = [
    row([picker('gender', ''), dropdown('country', ''), dateField('born', ''), localLandline('home', '')]),
    row([amount('income', ''), amount('rent', ''), amount('fees', ''), numberWithHyphen('plot', '')]),
  ];
  const stored = { id: 'x', gender: jordan, country: jordan, born, home: '+971 4 222 3333', documents };
  const amounts = { income: '12,500', rent: 900, fees: '20.000' };
  expect(createFormModel(definition, { ...stored, ...amounts, plot: '345 123' } as never)).toEqual({
    id: 'x',
    gender: 7,
    country: jordan,
    born: born.toISOString(),
    home: '042223333',
    income: '12500',
    rent: 900,
    fees: '20.000',
    plot: '345 123',
    documents,
  });
});

it('only a status with a label is readable, because each service has its own status codes', () => {
  const approved = new OptionItem({ value: 2, label: 'Approved' });
  expect(getStatusWithLabel({ status: '2', statusReason: approved })).toBe(approved);
  expect(getStatusWithLabel({ status: { value: 2 }, statusCode: 2 })).toBeUndefined();
});

it('a date is too early if it is before `minDate`, or if a validator of the field needs a later date', () => {
  const daysFromNow = (days: number) => new Date(Date.now() + days * 24 * 60 * 60 * 1000).toISOString();
  const minDate = daysFromNow(1);
  const getTooEarlyKeys = (days: number) =>
    getDataFields([
      dateField('start', '', { minDate }),
      dateField('early', '', { minDate, validators: ['checkIfDateTenDaysIsValid'] }),
    ])
      .filter((field) => isTooEarly(field, daysFromNow(days)))
      .map(({ key }) => key);
  expect([0, 1, 10].map(getTooEarlyKeys)).toEqual([['start', 'early'], ['early'], []]);
});

describe('unlockWithoutAccountValue', () => {
  it.each<[string, FieldOptions, fieldsWithAccountValue: string[], expected: object]>([
    ['unlocks a required field', { disabled: true, readonly: true }, [], { disabled: false, readonly: false }],
    ['keeps the value of the account locked', { disabled: true, readonly: true }, ['name'], { disabled: true }],
    ['keeps an optional field locked', { disabled: true, required: false }, [], { disabled: true }],
    ['respects conditions', { disabled: () => true, required: (_, { city }) => !city }, [], { disabled: false }],
  ])('%s', (_, options, fieldsWithAccountValue, expected) => {
    const field = text('name', '', options);
    unlockWithoutAccountValue(getDataFields([field])[0]);
    const formField = { model: {}, options: { formState: { fieldsWithAccountValue } } };
    const evaluate = (name: string) =>
      (field.expressions![`props.${name}`] as (formField: FormField) => boolean)(formField);
    // Formly writes the result of an expression into the properties of the field.
    for (let run = 0; run < 2; run++)
      for (const [name, value] of Object.entries(expected)) expect((field.props![name] = evaluate(name))).toBe(value);
  });
});
