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
import { createUaeDate } from './uae-time';

class Inner extends record({ id: number(), label: text() }) {}

const moment = new Date('2025-03-09T20:00:00Z');
const iso = '2025-03-09T20:00:00.000Z';
const midnight = createUaeDate(2025, 2, 10, 0);
const noon = createUaeDate(2025, 2, 10);
const inner = new Inner({ id: 1 });

/** A member, the JSON value that arrives, what the record holds, and what it writes; `undefined` means left out. */
it.each<[string, RecordProperty<unknown>, unknown, unknown, unknown]>([
  ['a plain value', plain(), 0, 0, 0],
  ['a plain null', plain(), null, null, null],
  ['a missing plain value', plain(), undefined, undefined, undefined],
  ['false', flag(), false, false, false],
  ['a number where a text is expected', text(), 12, '12', '12'],
  ['a record where a text is expected', text(), { ar: 'a' }, undefined, undefined],
  ['a missing text', text(), null, null, null],
  ['a date with an offset', date(), '2025-03-10T00:00:00+04:00', moment, iso],
  ['a date without an hour', date(), '2025-03-10T00:00:00', noon, noon.toISOString()],
  ['a day alone', date(), '2025-03-10', noon, noon.toISOString()],
  ['a day in another notation', date(), '10/03/2025', noon, noon.toISOString()],
  ['a date with an hour', date(), '2025-03-10T12:00:00', noon, noon.toISOString()],
  ['midnight', time(), '2025-03-10T00:00:00', midnight, midnight.toISOString()],
  ['no date', date(), '0001-01-01T00:00:00', undefined, undefined],
  ['no time', time(), '0001-01-01T00:00:00', undefined, undefined],
  ['an empty date', date(), '', undefined, undefined],
  ['a text that is no date', date(), 'soon', undefined, undefined],
  ['a record', nested(() => Inner), { id: 1, other: 2 }, inner, { id: 1 }],
  ['a record that is no object', nested(() => Inner), 5, new Inner(), {}],
  ['a missing record', nested(() => Inner), null, undefined, undefined],
  ['a list', plainList(), ['b', 'a'], ['b', 'a'], ['b', 'a']],
  ['a list that is none', plainList(), 'b', undefined, undefined],
  ['a list that begins empty', listDefaultingToEmpty(), null, [], []],
  ['records', recordList(() => Inner), [{ id: 1 }, null], [inner, new Inner()], [{ id: 1 }, {}]],
  ['no records', recordList(() => Inner), [], [], []],
  ['records that are no list', recordList(() => Inner), {}, undefined, undefined],
  [
    'lists by name',
    recordMap(() => Inner),
    { c: 'none', b: null, a: [{ id: 1 }] },
    { c: [], b: [], a: [inner] },
    { c: [], b: [], a: [{ id: 1 }] },
  ],
  ['missing lists by name', recordMap(() => Inner), null, undefined, undefined],
  ['dates by name', dateMap(), { b: iso, a: '' }, { b: moment, a: undefined }, { b: iso, a: undefined }],
])('reads and writes %s', (_, recordProperty, json, value, expectedJson) => {
  class Outer extends record({ member: recordProperty }) {}
  const parsed = Outer.fromJS({ member: json });
  expect(parsed.member).toStrictEqual(value);
  expect(parsed.toJSON()).toStrictEqual(expectedJson === undefined ? {} : { member: expectedJson });
});

it.each([null, undefined, 5, 'text', true])('reads %s as a record without members', (json) => {
  expect(Inner.fromJS(json)).toStrictEqual(new Inner());
});

it('takes over what it is built from and writes what it declares', () => {
  const built = new Inner({ other: 1, label: null, id: 2 });
  expect(built).toMatchObject({ other: 1 });
  expect(JSON.stringify({ built })).toBe('{"built":{"id":2,"label":null}}');
  expect(built.toJSON({ kept: true })).toEqual({ kept: true, id: 2, label: null });
});

it('writes the objects of a form as the records that they stand for', () => {
  class Body extends record({ day: date(), rows: recordList(() => Inner), place: nested(() => Inner) }) {}
  const model = { rows: [{ label: 'a', id: 1, editing: true }], place: { id: 2, open: true }, day: iso };
  expect(JSON.stringify(new Body(model))).toBe(`{"day":"${iso}","rows":[{"id":1,"label":"a"}],"place":{"id":2}}`);
});

it('begins with empty lists only when it is built from nothing', () => {
  expect(new RegisterInSeminarRequest().toJSON()).toEqual({ documents: [] });
  expect(new RegisterInSeminarRequest({ address: 'a' }).toJSON()).toEqual({ address: 'a' });
});

it('keeps the order of creations and updates apart', () => {
  const data = { workingDays: 3, requestNumber: '7' };
  expect(JSON.stringify(new CreateResult(data))).toBe('{"requestNumber":"7","workingDays":3}');
  expect(JSON.stringify(new UpdateResult(data))).toBe('{"workingDays":3,"requestNumber":"7"}');
  expect(OptionItem.fromJS({})).toBeInstanceOf(OptionItem);
});
