import { localText, noonOf, readMoment } from './clock';

/**
 * Records: the JSON objects that the app and the back office exchange.
 *
 * A record class is its list of members, in the order in which they are written:
 *
 *     export class OptionItem extends record({ value: code(), label: text() }) {}
 */

export type MemberKind =
  'plain' | 'code' | 'text' | 'number' | 'flag' | 'date' | 'dateMap' | 'list' | 'record' | 'records' | 'recordMap';

/** How one member is read from JSON and written to it; `undefined` stands for an absent member. */
export interface Member<T> {
  readonly kind: MemberKind;
  /** The class of a member that holds records. */
  readonly record?: () => RecordClass;
  /** What a record made without data begins with. */
  readonly initial?: () => T;
  read(json: unknown): T | undefined;
  write(value: T): unknown;
}

type Members = Record<string, Member<unknown>>;

export type MemberValues<M> = { [K in keyof M]?: M[K] extends Member<infer T> ? T : never };

export interface RecordBase {
  /** Takes over every declared member that `data` holds. */
  init(data?: unknown): void;
  /** Writes the declared members, in their order, into `target` or a new object. */
  toJSON(target?: unknown): Record<string, unknown>;
}

/** Any record class. */
export interface RecordClass {
  new (data?: object): RecordBase;
  readonly members: Readonly<Record<string, Member<unknown>>>;
  fromJS(data: unknown): RecordBase;
}

interface RecordConstructor<M> {
  new (data?: object): MemberValues<M> & RecordBase;
  readonly members: Readonly<Record<string, Member<unknown>>>;
  fromJS<R extends object>(this: new (data?: object) => R, data: unknown): R;
}

const isObject = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

/** Whether what a record writes says nothing: no member holds anything. */
export const isBlank = (json: unknown): boolean => (isObject(json) ? Object.values(json).every(isBlank) : !json);

export function record<M extends Members>(members: M): RecordConstructor<M> {
  const table: Readonly<Members> = members;
  const initial = () =>
    Object.fromEntries(
      Object.entries(table).flatMap(([name, member]) => (member.initial ? [[name, member.initial()]] : [])),
    );

  class BaseRecord implements RecordBase {
    static readonly members = table;

    static fromJS(data: unknown) {
      const result = new this();
      result.init(typeof data === 'object' ? data : {});
      return result;
    }

    constructor(data?: object) {
      Object.assign(this, data ?? initial());
    }

    init(data?: unknown) {
      if (!data) return;
      const source = data as Record<string, unknown>;
      for (const [name, member] of Object.entries(table)) {
        const value = member.read(source[name]);
        if (value !== undefined) (this as Record<string, unknown>)[name] = value;
      }
    }

    toJSON(target?: unknown) {
      const result = isObject(target) ? target : {};
      for (const [name, member] of Object.entries(table)) {
        const value = (this as Record<string, unknown>)[name];
        const written = value === undefined ? undefined : member.write(value);
        if (written !== undefined) result[name] = written;
      }
      return result;
    }
  }

  return BaseRecord as unknown as RecordConstructor<M>;
}

const read = <C extends RecordClass>(type: C, json: unknown) => type.fromJS(json) as InstanceType<C>;

/** Whatever object stands for a record is written as that record: its declared members, in their order. */
const write = (type: RecordClass, value: unknown) =>
  isObject(value) ? (value instanceof type ? value : new type(value)).toJSON() : value;

const asItComes = <T>(kind: MemberKind): Member<T> => ({
  kind,
  read: (json) => json as T,
  write: (value) => value,
});

/** Members that are kept as they come; the kind tells what the back office sends. */
export const plain = <T = unknown>() => asItComes<T>('plain');
/** The code of a choice: a number or a text, compared by its text. */
export const code = () => asItComes<string | number>('code');
/** A number or a flag stands for its text; what has none is left out. */
export const text = (): Member<string> => ({
  kind: 'text',
  read: (json) => {
    if (isObject(json)) return undefined;
    return typeof json === 'number' || typeof json === 'boolean' ? String(json) : (json as string);
  },
  write: (value) => value,
});
/** An identifier, which the app only gives back. It stays what it was, also a number. */
export const key = () => asItComes<string>('text');
export const number = () => asItComes<number>('number');
export const flag = () => asItComes<boolean>('flag');

const MIDNIGHT = /T00:00(:00(\.0+)?)?$/;

/** A day without an hour is held and written as its noon. */
const readDate = (value: unknown) => {
  const moment = readMoment(value);
  return moment && MIDNIGHT.test(localText(String(value)) ?? '') ? noonOf(moment) : moment;
};

const moments = (read: (value: unknown) => Date | undefined): Member<Date> => ({
  kind: 'date',
  read,
  write: (value) => read(value)?.toISOString(),
});

/** A date, on the wire as ISO 8601 text. */
export const date = () => moments(readDate);
/** A time of day, on the wire as a moment of any day. */
export const time = () => moments(readMoment);

/** The codes of several choices. */
export const codeList = () => plainList<string | number>();

export const plainList = <T = string>(): Member<T[]> => ({
  kind: 'list',
  read: (json) => (Array.isArray(json) ? [...json] : undefined),
  write: (value) => (Array.isArray(value) ? [...value] : undefined),
});

/** Identifiers or codes in the body of a request; a body made without data begins with an empty list. */
export const emptyList = (): Member<(string | number)[]> => ({ ...codeList(), initial: () => [] });

/** A map from a name to a moment. */
export const dateMap = (): Member<Record<string, Date | undefined>> => ({
  kind: 'dateMap',
  read: (json) => (json ? mapEntries(json, readDate) : undefined),
  write: (value) => (value ? mapEntries(value, (moment) => readDate(moment)?.toISOString()) : undefined),
});

/** A record inside this one. */
export const nested = <C extends RecordClass>(type: () => C): Member<InstanceType<C>> => ({
  kind: 'record',
  record: type,
  read: (json) => (json ? read(type(), json) : undefined),
  write: (value) => (value ? write(type(), value) : undefined),
});

export const recordList = <C extends RecordClass>(type: () => C): Member<InstanceType<C>[]> => ({
  kind: 'records',
  record: type,
  read: (json) => (Array.isArray(json) ? json.map((item) => read(type(), item)) : undefined),
  write: (value) => (Array.isArray(value) ? value.map((item) => write(type(), item)) : undefined),
});

export type RecordMap<C extends RecordClass> = Record<string, InstanceType<C>[]>;

/** A map from a name to a list of records; a name without a list has an empty one. */
export const recordMap = <C extends RecordClass>(type: () => C): Member<RecordMap<C>> => ({
  kind: 'recordMap',
  record: type,
  read: (json) => (json ? readRecordMap(json, type()) : undefined),
  write: (value) => (value ? mapLists(value, (item) => write(type(), item)) : undefined),
});

export const readRecordMap = <C extends RecordClass>(json: unknown, type: C): RecordMap<C> =>
  mapLists(json as object, (item) => read(type, item));

const mapEntries = <T>(map: object, entry: (value: unknown) => T): Record<string, T> =>
  Object.fromEntries(Object.entries(map).map(([name, value]) => [name, entry(value)]));

const mapLists = <T>(lists: object, item: (value: unknown) => T): Record<string, T[]> =>
  mapEntries(lists, (list) => (Array.isArray(list) ? list.map(item) : []));
