import { formatUaeDate, parseDateTime, toUaeIsoText, toUaeNoon } from './uae-time';

export type PropertyKind =
  'plain' | 'code' | 'text' | 'number' | 'flag' | 'date' | 'dateMap' | 'list' | 'record' | 'records' | 'recordMap';

/**
 * Defines how a property of an API object is parsed and serialized. Properties with the value `undefined` are omitted.
 */
export interface RecordProperty<T> {
  readonly kind: PropertyKind;
  /** Returns the class of the API objects that the property contains, if any. */
  readonly record?: () => RecordClass;
  /** Returns the default value for new API objects. */
  readonly initial?: () => T;
  parse(json: unknown): T | undefined;
  serialize(value: T): unknown;
}

type RecordProperties = Record<string, RecordProperty<unknown>>;

export type PropertyValues<M> = { [K in keyof M]?: M[K] extends RecordProperty<infer T> ? T : never };

export interface RecordBase {
  /** Sets the properties of this record to the values of a JSON object. */
  init(data?: unknown): void;
  /** Converts this record to JSON. Adds the properties to `target`, if it is given. */
  toJSON(target?: unknown): Record<string, unknown>;
}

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

/** Whether a JSON value is empty. An object is empty if all its nested values are empty. */
export const isEmptyJson = (json: unknown): boolean =>
  isObject(json) ? Object.values(json).every(isEmptyJson) : !json;

/**
 * Creates the base class of a record, which represents a JSON object of the API. Only the declared properties are
 * serialized, in the order of their declaration:
 *
 *     export class OptionItem extends record({ value: code(), label: text() }) {}
 */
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

    /**
     * Fills this record with a JSON object of the API. Parses each property that the call of `record()` declares, such as
     * `label: text()`, and ignores all others.
     */
    init(data?: unknown) {
      if (!data) return;
      const json = data as Record<string, unknown>;
      const values = this as Record<string, unknown>;
      for (const [name, property] of Object.entries(declaredProperties)) {
        const value = property.parse(json[name]);
        if (value !== undefined) values[name] = value;
      }
    }

    /**
     * Returns the declared properties that have a value, as JSON for the API. A caller can pass an object as `target`, to
     * which this method adds the properties.
     */
    toJSON(target?: unknown) {
      const values = this as Record<string, unknown>;
      // `JSON.stringify()` also passes an argument, but it is a text.
      const json = isObject(target) ? target : {};
      for (const [name, property] of Object.entries(declaredProperties)) {
        const value = property.serialize(values[name]);
        if (value !== undefined) json[name] = value;
      }
      return json;
    }
  }

  return BaseRecord as unknown as RecordConstructor<P>;
}

const parseRecord = <C extends RecordClass>(type: C, json: unknown) => type.fromJS(json) as InstanceType<C>;

/**
 * Serializes the properties that the class `type` declares. `value` can be a plain object, for example a form model.
 */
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

/** Defines a property whose value the app neither converts nor checks. */
export const plain = <T = unknown>() => unconverted<T>('plain');
/** Defines a property that contains the code of an option, which is a number or a string. */
export const code = () => unconverted<string | number>('code');
/** Defines a text property of an API object. Numbers and booleans are converted to text, and objects are ignored. */
export const text = (): RecordProperty<string> => ({
  kind: 'text',
  parse: (json) => {
    if (isObject(json)) return undefined;
    return typeof json === 'number' || typeof json === 'boolean' ? String(json) : (json as string);
  },
  serialize: (value) => value,
});
/**
 * Defines an ID property of an API object. Numbers are not converted to text, because the back office expects the ID
 * unchanged.
 */
export const id = () => unconverted<string>('text');
export const number = () => unconverted<number>('number');
export const flag = () => unconverted<boolean>('flag');

const MIDNIGHT = /T00:00(:00(\.0+)?)?$/;

/** Parses a date. If the text has no time, the result is noon in the Emirates. */
const parseDate = (value: unknown): Date | undefined => {
  const date = parseDateTime(value);
  if (!date) return undefined;
  const hasNoTime = MIDNIGHT.test(toUaeIsoText(String(value)) ?? '');
  return hasNoTime ? toUaeNoon(date) : date;
};

/** Matches the date that the back office may add to a time of day. At midnight, the whole value is empty instead. */
const DATE_OF_TIME = /^0001-01-01(?=T(?!00:00))/;

/** Parses a time of day. A time without a date gets today's date, because `parseDateTime()` ignores the year 1. */
const parseTime = (value: unknown): Date | undefined => {
  if (typeof value !== 'string') return parseDateTime(value);
  const today = formatUaeDate(new Date(), 'YYYY-MM-DD');
  return parseDateTime(value.replace(DATE_OF_TIME, today));
};

const dateProperty = (parse: (value: unknown) => Date | undefined): RecordProperty<Date> => ({
  kind: 'date',
  parse,
  serialize: (value) => parse(value)?.toISOString(),
});

/** Defines a date property of an API object, which is serialized as ISO 8601 text. */
export const date = () => dateProperty(parseDate);
/** Defines a property that contains a time of day. It is serialized as ISO 8601 text with an arbitrary date. */
export const time = () => dateProperty(parseTime);

/** Defines a property that contains the codes of all selected options. */
export const codeList = () => plainList<string | number>();

export const plainList = <T = string>(): RecordProperty<T[]> => ({
  kind: 'list',
  parse: (json) => (Array.isArray(json) ? [...json] : undefined),
  serialize: (value) => (Array.isArray(value) ? [...value] : undefined),
});

/** Defines a property that contains a list of IDs or codes. The default value is an empty list. */
export const listDefaultingToEmpty = (): RecordProperty<(string | number)[]> => ({ ...codeList(), initial: () => [] });

/** Defines a property that contains an object whose values are dates. */
export const dateMap = (): RecordProperty<Record<string, Date | undefined>> => ({
  kind: 'dateMap',
  parse: (json) => (json ? mapValues(json, parseDate) : undefined),
  serialize: (value) => (value ? mapValues(value, (date) => parseDate(date)?.toISOString()) : undefined),
});

/** Defines a property that contains an API object. */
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

/** Defines a property that contains an object whose values are lists of API objects. */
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
