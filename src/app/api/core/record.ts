/**
 * Records: the JSON objects that the app and the back office exchange.
 *
 * A record class is its list of members, in the order in which they are written:
 *
 *     export class OptionItem extends record({ value: plain<string | number>(), label: plain<string>() }) {}
 */

/** How one member is read from JSON and written to it; `undefined` stands for an absent member. */
export interface Member<T> {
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

export function record<M extends Members>(members: M): RecordConstructor<M> {
  const table: Readonly<Members> = members;

  class BaseRecord implements RecordBase {
    static readonly members = table;

    static fromJS(data: unknown) {
      const result = new this();
      result.init(typeof data === 'object' ? data : {});
      return result;
    }

    constructor(data?: object) {
      if (data) Object.assign(this, data);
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

/** A JSON value that is kept as it comes. */
export const plain = <T = unknown>(): Member<T> => ({
  read: (json) => json as T,
  write: (value) => value,
});

/** A moment, on the wire as ISO 8601 text. */
export const date = (): Member<Date> => ({
  read: (json) => {
    const value = json ? new Date(String(json)) : undefined;
    return value && !Number.isNaN(value.getTime()) ? value : undefined;
  },
  write: (value) => (value ? value.toISOString() : undefined),
});

/** A record inside this one. */
export const nested = <C extends RecordClass>(type: () => C): Member<InstanceType<C>> => ({
  read: (json) => (json ? read(type(), json) : undefined),
  write: (value) => (value ? writeItem(value) : undefined),
});

export const plainList = <T = string>(): Member<T[]> => ({
  read: (json) => (Array.isArray(json) ? [...json] : undefined),
  write: (value) => (Array.isArray(value) ? [...value] : undefined),
});

export const recordList = <C extends RecordClass>(type: () => C): Member<InstanceType<C>[]> => ({
  read: (json) => (Array.isArray(json) ? json.map((item) => read(type(), item)) : undefined),
  write: (value) => (Array.isArray(value) ? value.map(writeItem) : undefined),
});

/** A map from a name to a list of records; a name without a list has an empty one. */
export const recordMap = <C extends RecordClass>(type: () => C): Member<Record<string, InstanceType<C>[]>> => ({
  read: (json) => (json ? readRecordMap(json, type()) : undefined),
  write: (value) =>
    value ? Object.fromEntries(Object.entries(value).map(([name, items]) => [name, items?.map(writeItem)])) : undefined,
});

export function readRecordMap<C extends RecordClass>(json: unknown, type: C): Record<string, InstanceType<C>[]> {
  return Object.fromEntries(
    Object.entries(json as object).map(([name, items]) => {
      if (items && !Array.isArray(items)) throw new TypeError(`"${name}" is not a list.`);
      return [name, ((items || []) as unknown[]).map((item) => read(type, item))];
    }),
  );
}

function writeItem(item: unknown): unknown {
  return typeof (item as RecordBase | undefined)?.toJSON === 'function' ? (item as RecordBase).toJSON() : item;
}
