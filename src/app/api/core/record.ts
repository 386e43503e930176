import { parseDateTime, toLocalIsoText, toUaeNoon } from './uae-time';

/**
 * Records: the JSON objects that the app and the back office exchange.
 *
 * A record class is its list of members, in the order in which they are written:
 *
 *     export class OptionItem extends record({ value: code(), label: text() }) {}
 */

export type PropertyKind =
  'plain' | 'code' | 'text' | 'number' | 'flag' | 'date' | 'dateMap' | 'list' | 'record' | 'records' | 'recordMap';

/** How one member is read from JSON and written to it; `undefined` stands for an absent member. */
export interface RecordProperty<T> {
  readonly kind: PropertyKind;
  /** The class of a member that holds records. */
  readonly record?: () => RecordClass;
  /** What a record made without data begins with. */
  readonly initial?: () => T;
  parse(json: unknown): T | undefined;
  serialize(value: T): unknown;
}

type RecordProperties = Record<string, RecordProperty<unknown>>;

export type PropertyValues<M> = { [K in keyof M]?: M[K] extends RecordProperty<infer T> ? T : never };

export interface RecordBase {
  /** Takes over every declared member that `data` holds. */
  init(data?: unknown): void;
  /** Writes the declared members, in their order, into `target` or a new object. */
  toJSON(target?: unknown): Record<string, unknown>;
}

/** Any record class. */
export interface RecordClass {
  new (data?: object): RecordBase;
  readonly properties: Readonly<Record<string, RecordProperty<unknown>>>;
  fromJS(data: unknown): RecordBase;
}

interface RecordConstructor<M> {
  new (data?: object): PropertyValues<M> & RecordBase;
  readonly properties: Readonly<Record<string, RecordProperty<unknown>>>;
  fromJS<R extends object>(this: new (data?: object) => R, data: unknown): R;
}

const isObject = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

/** Whether what a record writes says nothing: no member holds anything. */
export const isEmptyJson = (json: unknown): boolean =>
  isObject(json) ? Object.values(json).every(isEmptyJson) : !json;

export function record<P extends RecordProperties>(properties: P): RecordConstructor<P> {
  const declaredProperties: Readonly<RecordProperties> = properties;
  const getInitialValues = () => {
    const values: Record<string, unknown> = {};
    for (const [name, { initial }] of Object.entries(declaredProperties)) if (initial) values[name] = initial();
    return values;
  };

  class BaseRecord implements RecordBase {
    static readonly properties = declaredProperties;

    static fromJS(data: unknown) {
      const result = new this();
      result.init(typeof data === 'object' ? data : {});
      return result;
    }

    constructor(data?: object) {
      Object.assign(this, data ?? getInitialValues());
    }

    init(data?: unknown) {
      if (!data) return;
      const source = data as Record<string, unknown>;
      for (const [name, property] of Object.entries(declaredProperties)) {
        const value = property.parse(source[name]);
        if (value !== undefined) (this as Record<string, unknown>)[name] = value;
      }
    }

    toJSON(target?: unknown) {
      const result = isObject(target) ? target : {};
      for (const [name, property] of Object.entries(declaredProperties)) {
        const value = (this as Record<string, unknown>)[name];
        const json = value === undefined ? undefined : property.serialize(value);
        if (json !== undefined) result[name] = json;
      }
      return result;
    }
  }

  return BaseRecord as unknown as RecordConstructor<P>;
}

const parseRecord = <C extends RecordClass>(type: C, json: unknown) => type.fromJS(json) as InstanceType<C>;

/** Whatever object stands for a record is written as that record: its declared members, in their order. */
function serializeRecord(type: RecordClass, value: unknown): unknown {
  if (!isObject(value)) return value;
  const recordInstance = value instanceof type ? value : new type(value);
  return recordInstance.toJSON();
}

const unconverted = <T>(kind: PropertyKind): RecordProperty<T> => ({
  kind,
  parse: (json) => json as T,
  serialize: (value) => value,
});

/** Members that are kept as they come; the kind tells what the back office sends. */
export const plain = <T = unknown>() => unconverted<T>('plain');
/** The code of a choice: a number or a text, compared by its text. */
export const code = () => unconverted<string | number>('code');
/** A number or a flag stands for its text; what has none is left out. */
export const text = (): RecordProperty<string> => ({
  kind: 'text',
  parse: (json) => {
    if (isObject(json)) return undefined;
    return typeof json === 'number' || typeof json === 'boolean' ? String(json) : (json as string);
  },
  serialize: (value) => value,
});
/** An identifier, which the app only gives back. It stays what it was, also a number. */
export const id = () => unconverted<string>('text');
export const number = () => unconverted<number>('number');
export const flag = () => unconverted<boolean>('flag');

const MIDNIGHT = /T00:00(:00(\.0+)?)?$/;

/** A day without an hour is held and written as its noon. */
const parseDate = (value: unknown): Date | undefined => {
  const date = parseDateTime(value);
  if (!date) return undefined;
  const hasNoTime = MIDNIGHT.test(toLocalIsoText(String(value)) ?? '');
  return hasNoTime ? toUaeNoon(date) : date;
};

const dateProperty = (parse: (value: unknown) => Date | undefined): RecordProperty<Date> => ({
  kind: 'date',
  parse,
  serialize: (value) => parse(value)?.toISOString(),
});

/** A date, on the wire as ISO 8601 text. */
export const date = () => dateProperty(parseDate);
/** A time of day, on the wire as a moment of any day. */
export const time = () => dateProperty(parseDateTime);

/** The codes of several choices. */
export const codeList = () => plainList<string | number>();

export const plainList = <T = string>(): RecordProperty<T[]> => ({
  kind: 'list',
  parse: (json) => (Array.isArray(json) ? [...json] : undefined),
  serialize: (value) => (Array.isArray(value) ? [...value] : undefined),
});

/** Identifiers or codes in the body of a request; a body made without data begins with an empty list. */
export const listDefaultingToEmpty = (): RecordProperty<(string | number)[]> => ({ ...codeList(), initial: () => [] });

/** A map from a name to a moment. */
export const dateMap = (): RecordProperty<Record<string, Date | undefined>> => ({
  kind: 'dateMap',
  parse: (json) => (json ? mapValues(json, parseDate) : undefined),
  serialize: (value) => (value ? mapValues(value, (date) => parseDate(date)?.toISOString()) : undefined),
});

/** A record inside this one. */
export const nested = <C extends RecordClass>(type: () => C): RecordProperty<InstanceType<C>> => ({
  kind: 'record',
  record: type,
  parse: (json) => (json ? parseRecord(type(), json) : undefined),
  serialize: (value) => (value ? serializeRecord(type(), value) : undefined),
});

export const recordList = <C extends RecordClass>(type: () => C): RecordProperty<InstanceType<C>[]> => ({
  kind: 'records',
  record: type,
  parse: (json) => (Array.isArray(json) ? json.map((item) => parseRecord(type(), item)) : undefined),
  serialize: (value) => (Array.isArray(value) ? value.map((item) => serializeRecord(type(), item)) : undefined),
});

export type RecordMap<C extends RecordClass> = Record<string, InstanceType<C>[]>;

/** A map from a name to a list of records; a name without a list has an empty one. */
export const recordMap = <C extends RecordClass>(type: () => C): RecordProperty<RecordMap<C>> => ({
  kind: 'recordMap',
  record: type,
  parse: (json) => (json ? parseRecordMap(json, type()) : undefined),
  serialize: (value) => (value ? mapLists(value, (item) => serializeRecord(type(), item)) : undefined),
});

export const parseRecordMap = <C extends RecordClass>(json: unknown, type: C): RecordMap<C> =>
  mapLists(json as object, (item) => parseRecord(type, item));

const mapValues = <T>(values: object, convert: (value: unknown) => T): Record<string, T> =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, convert(value)]));

const mapLists = <T>(lists: object, convertItem: (item: unknown) => T): Record<string, T[]> =>
  mapValues(lists, (list) => (Array.isArray(list) ? list.map(convertItem) : []));
