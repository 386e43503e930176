import type { RecordClass } from '../src/app/api/core';
import { DocumentRecord, OptionItem } from '../src/app/api/shared';
import { choiceOf } from './data/choices';
import type { Documents } from './documents';
import { isText, type Language } from './text';

/** Where an answer's bare values find their words. */
export interface Source {
  language: Language;
  documents: Documents;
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
 * its label, an identifier the document with its link, a text in two languages the one of the call.
 */
export function write(value: unknown, shape: Shape, source: Source, name = ''): unknown {
  if (value === null || value === undefined) return value;
  if (isText(value)) return value[source.language];
  const type = classOf(shape);
  if (!type) return writePlain(value, source);
  const one = (item: unknown) => writeRecord(item, type, source, name);
  if (shape.kind === 'record') return one(value);
  if (shape.kind === 'records') return Array.isArray(value) ? value.map(one) : undefined;
  if (Array.isArray(value)) return byKind(value, source);
  return Object.fromEntries(Object.entries(value).map(([key, list]) => [key, (list as unknown[]).map(one)]));
}

function writeRecord(value: unknown, type: RecordClass, source: Source, name: string): unknown {
  if (typeof value !== 'object' || value === null) {
    if (type === DocumentRecord) return source.documents.record(value, source.root);
    return type === OptionItem && value !== ''
      ? writeRecord(choiceOf(value, name, source.entity), type, source, name)
      : undefined;
  }
  const given = value as Record<string, unknown>;
  return Object.fromEntries(
    Object.entries(type.members)
      .map(([member, shape]) => [member, write(given[member], shape, source, member)] as const)
      .filter(([, written]) => written !== undefined),
  );
}

function writePlain(value: unknown, source: Source): unknown {
  if (isText(value)) return value[source.language];
  if (Array.isArray(value)) return value.map((item) => writePlain(item, source));
  if (typeof value !== 'object' || value === null || value instanceof Date) return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, writePlain(item, source)]));
}

/** A list of identifiers, sorted by the kinds of the attachments. */
function byKind(ids: unknown[], { documents, root }: Source) {
  const records = ids.map((id) => documents.record(id, root)).filter((document) => document !== undefined);
  return Object.groupBy(records, (document) => document.documentType.documentConfigurationInternalName);
}

// a member names its class by a function, a result by the class itself
const classOf = ({ record }: Shape) => record && ('members' in record ? record : (record as () => RecordClass)());
