/*
 * Checks how records turn API JSON into typed values and back. A table drives one generic test:
 * each row wraps its property in a throwaway class, parses the JSON with `fromJS()` and serializes
 * the result with `toJSON()`. The remaining tests cover what depends on a whole record: input that
 * is no object, undeclared properties, plain form models, default values and property order. The
 * rows share the moments and the `Inner` record built at the top.
 */
import { CreateResult, OptionItem, RegisterInSeminarRequest, UpdateResult } from '../../../testing/api';
import {
  date,
  dateMap,
  flag,
  listDefaultingToEmpty,
  nested,
  number,
  plain,
  plainList,
  record,
  recordList,
  recordMap,
  RecordProperty,
  text,
  time,
} from './';
import { createUaeDate, getUaeDateParts } from './uae-time';

class Inner extends record({ id: number(), label: text() }) {}

/**
 * Midnight of 10 March in the Emirates, four hours ahead of UTC, so the UTC text still shows 9
 * March. A `date()` text with a zone keeps this moment, while the same midnight without a zone
 * becomes noon.
 */
const timestamp = new Date('2025-03-09T20:00:00Z');
const iso = '2025-03-09T20:00:00.000Z';
/**
 * Months count from 0, so 2 is March. Without an hour, `createUaeDate()` returns noon.
 */
const midnight = createUaeDate(2025, 2, 10, 0);
const noon = createUaeDate(2025, 2, 10);
/**
 * `time()` replaces the year 1 with the current day in the Emirates, so the expected value has to
 * be computed at run time.
 */
const today = getUaeDateParts(Date.now());
const earlyMorning = createUaeDate(today.year, today.month, today.day, 5, 30);
const inner = new Inner({ id: 1 });

/**
 * Columns: name, property type, JSON input, parsed value, JSON output. `undefined` means that the property is missing.
 */
it.each<[string, RecordProperty<unknown>, unknown, unknown, unknown]>([
  ['an unconverted value', plain(), 0, 0, 0],
  ['an unconverted null', plain(), null, null, null],
  ['a missing unconverted value', plain(), undefined, undefined, undefined],
  ['false', flag(), false, false, false],
  ['a number in a text property', text(), 12, '12', '12'],
  ['an object in a text property', text(), { ar: 'a' }, undefined, undefined],
  ['null in a text property', text(), null, null, null],
  ['a date with a time zone', date(), '2025-03-10T00:00:00+04:00', timestamp, iso],
  ['a date at midnight without a time zone', date(), '2025-03-10T00:00:00', noon, noon.toISOString()],
  ['a date without a time', date(), '2025-03-10', noon, noon.toISOString()],
  ['a date in the format DD/MM/YYYY', date(), '10/03/2025', noon, noon.toISOString()],
  ['a date with a time', date(), '2025-03-10T12:00:00', noon, noon.toISOString()],
  ['midnight', time(), '2025-03-10T00:00:00', midnight, midnight.toISOString()],
  ['a time without a date as a time of today', time(), '0001-01-01T05:30:00', earlyMorning, earlyMorning.toISOString()],
  ['the empty date of the back office', date(), '0001-01-01T00:00:00', undefined, undefined],
  ['the empty time of the back office', time(), '0001-01-01T00:00:00', undefined, undefined],
  ['an empty string in a date property', date(), '', undefined, undefined],
  ['an invalid date', date(), 'soon', undefined, undefined],
  ['a nested record', nested(() => Inner), { id: 1, other: 2 }, inner, { id: 1 }],
  ['a number instead of a nested record', nested(() => Inner), 5, new Inner(), {}],
  ['null instead of a nested record', nested(() => Inner), null, undefined, undefined],
  ['a list', plainList(), ['b', 'a'], ['b', 'a'], ['b', 'a']],
  ['a string instead of a list', plainList(), 'b', undefined, undefined],
  ['null in a list that defaults to empty', listDefaultingToEmpty(), null, [], []],
  ['a list of records', recordList(() => Inner), [{ id: 1 }, null], [inner, new Inner()], [{ id: 1 }, {}]],
  ['an empty list of records', recordList(() => Inner), [], [], []],
  ['an object instead of a list of records', recordList(() => Inner), {}, undefined, undefined],
  [
    'lists of records by name',
    recordMap(() => Inner),
    { c: 'none', b: null, a: [{ id: 1 }] },
    { c: [], b: [], a: [inner] },
    { c: [], b: [], a: [{ id: 1 }] },
  ],
  ['null instead of lists of records by name', recordMap(() => Inner), null, undefined, undefined],
  ['dates by name', dateMap(), { b: iso, a: '' }, { b: timestamp, a: undefined }, { b: iso, a: undefined }],
])('a record parses and serializes %s', (_, recordProperty, json, value, expectedJson) => {
  class Outer extends record({ property: recordProperty }) {}
  const parsed = Outer.fromJS({ property: json });
  // The strict comparison also checks the class: a plain `{ id: 1 }` would not pass for `inner`.
  expect(parsed.property).toStrictEqual(value);
  // Strict equality tells `{}` from `{ property: undefined }`, which proves that the key is left
  // out.
  expect(parsed.toJSON()).toStrictEqual(expectedJson === undefined ? {} : { property: expectedJson });
});

// `null` reaches `init()`, which returns at once. The other values are replaced by `{}`, so each
// property parses `undefined`.
it.each([null, undefined, 5, 'text', true])('a record omits a property that is undefined after parsing %s', (json) => {
  expect(Inner.fromJS(json)).toStrictEqual(new Inner());
});

it('a record keeps undeclared properties of its constructor argument but does not serialize them', () => {
  // The constructor copies its argument without parsing it, hence `other` stays on the object.
  const built = new Inner({ other: 1, label: null, id: 2 });
  expect(built).toMatchObject({ other: 1 });
  // `JSON.stringify()` passes the key "built" to `toJSON()`, which must not take that text for a
  // target. `null` is written, since only `undefined` is omitted.
  expect(JSON.stringify({ built })).toBe('{"built":{"id":2,"label":null}}');
  // Here `other` comes from the target: the record's own value is 1, not `true`.
  expect(built.toJSON({ other: true })).toEqual({ other: true, id: 2, label: null });
});

it('a record serializes only the declared properties of nested form objects', () => {
  class Body extends record({ day: date(), rows: recordList(() => Inner), place: nested(() => Inner) }) {}
  // The model holds plain objects and a date as text, so serializing has to wrap the rows in
  // `Inner` and parse the day again. Its keys are out of order on purpose: the output follows the
  // declaration.
  const model = { rows: [{ label: 'a', id: 1, editing: true }], place: { id: 2, open: true }, day: iso };
  expect(JSON.stringify(new Body(model))).toBe(`{"day":"${iso}","rows":[{"id":1,"label":"a"}],"place":{"id":2}}`);
});

it('a record gets the default value of a list only if it is created without data', () => {
  expect(new RegisterInSeminarRequest().toJSON()).toEqual({ documents: [] });
  // Any argument suppresses the defaults, so `documents` is not added to the given data.
  expect(new RegisterInSeminarRequest({ address: 'a' }).toJSON()).toEqual({ address: 'a' });
});

it('CreateResult and UpdateResult serialize the same properties in a different order', () => {
  const data = { workingDays: 3, requestNumber: '7' };
  // Compares text because `toEqual()` ignores the order of keys.
  expect(JSON.stringify(new CreateResult(data))).toBe('{"requestNumber":"7","workingDays":3}');
  expect(JSON.stringify(new UpdateResult(data))).toBe('{"workingDays":3,"requestNumber":"7"}');
  expect(OptionItem.fromJS({})).toBeInstanceOf(OptionItem);
});
