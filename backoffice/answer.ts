import type { RecordClass } from '../src/app/api/core';
import { DocumentRecord, OptionItem } from '../src/app/api/shared';
import { choiceOf } from './data/choices';
import type { Office } from './office';
import { isText, type Language } from './text';

/** Where an answer's bare values find their words. */
export interface Source {
  language: Language;
  office: Office;
  /** The address of the API, below which documents are downloaded. */
  root: string;
  /** The entity whose option sets hold the labels. */
  entity?: string;
}

interface Shape {
  readonly kind: string;
  readonly record?: RecordClass | (() => RecordClass);
}

/**
 * Makes the JSON that the app's tables describe from what a controller says in short: a bare value becomes the choice with
 * its label, an identifier the document with its link, a text in two languages the one of the call, and what a record
 * with a single member holds is enough for that record.
 */
export function write(value: unknown, shape: Shape, source: Source, name = ''): unknown {
  if (value === null || value === undefined) return value;
  if (isText(value)) return value[source.language];
  const type = classOf(shape);
  if (shape.kind === 'date') return writeDate(value);
  if (!type) return writePlain(value, source);
  const one = (item: unknown) => writeRecord(item, type, source, name);
  if (shape.kind === 'record') return one(value);
  if (shape.kind === 'records') return Array.isArray(value) ? value.map(one) : undefined;
  if (Array.isArray(value)) return byKind(value, type, source);
  return Object.fromEntries(Object.entries(value).map(([key, list]) => [key, (list as unknown[]).map(one)]));
}

function writeRecord(value: unknown, type: RecordClass, source: Source, name: string): unknown {
  if (typeof value !== 'object' || value === null) {
    const { office, entity, root } = source;
    const [member, ...others] = Object.keys(type.members);
    if (!others.length) return { [member]: value };
    const meant =
      type === DocumentRecord
        ? office.documents.record(value, root)
        : type === OptionItem && value !== '' && (office.choice(value) ?? choiceOf(value, name, entity));
    return meant ? writeRecord(meant, type, source, name) : undefined;
  }
  const given = value as Record<string, unknown>;
  return Object.fromEntries(
    Object.entries(type.members)
      .map(([member, shape]) => [member, write(given[member], shape, source, member)] as const)
      .filter(([, written]) => written !== undefined),
  );
}

/** Forms send a time of day as text, for example "02:30 PM"; it is read back as a moment. */
function writeDate(value: unknown) {
  const [, hour, minute, half] = /^\s*(\d+):(\d+)(?::\d+)?\s*([AP]M)?$/i.exec(String(value)) ?? [];
  if (!hour) return value;
  const hours = half ? (Number(hour) % 12) + (half.toUpperCase() === 'PM' ? 12 : 0) : Number(hour);
  const today = new Date().toISOString().slice(0, 10);
  return `${today}T${String(hours).padStart(2, '0')}:${minute}:00`;
}

function writePlain(value: unknown, source: Source): unknown {
  if (isText(value)) return value[source.language];
  if (Array.isArray(value)) return value.map((item) => writePlain(item, source));
  if (typeof value !== 'object' || value === null || value instanceof Date) return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, writePlain(item, source)]));
}

/** A list of documents, sorted by the kinds of the attachments. */
function byKind(ids: unknown[], type: RecordClass, source: Source) {
  const known = ids.map((id) => source.office.documents.find(id)).filter((document) => document !== undefined);
  return Object.fromEntries(
    Object.entries(Object.groupBy(known, ({ kind }) => kind)).map(([kind, documents = []]) => [
      kind,
      documents.map(({ id }) => writeRecord(id, type, source, kind)),
    ]),
  );
}

// a member names its class by a function, a result by the class itself
const classOf = ({ record }: Shape) => record && ('members' in record ? record : (record as () => RecordClass)());
