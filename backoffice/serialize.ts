import type { RecordClass } from '../src/app/api/core';
import { DocumentRecord, OptionItem } from '../src/app/api/shared';
import { findOption } from './data/options';
import type { BackOffice } from './back-office';
import { isLocalizedText, type Language } from './text';

/** Where an answer's bare values find their words. */
export interface SerializeContext {
  language: Language;
  backOffice: BackOffice;
  /** The address of the API, below which documents are downloaded. */
  apiRoot: string;
  /** The entity whose option sets hold the labels. */
  entity?: string;
}

interface ValueType {
  readonly kind: string;
  readonly record?: RecordClass | (() => RecordClass);
}

/**
 * Makes the JSON that the app's tables describe from what a controller says in short: a bare value becomes the choice with
 * its label, an identifier the document with its link, a text in two languages the one of the call, and what a record
 * with a single member holds is enough for that record.
 */
export function serialize(
  value: unknown,
  valueType: ValueType,
  serializeContext: SerializeContext,
  name = '',
): unknown {
  if (value === null || value === undefined) return value;
  if (isLocalizedText(value)) return value[serializeContext.language];
  const type = getRecordClass(valueType);
  if (valueType.kind === 'date') return serializeDate(value);
  if (!type) return serializePlainValue(value, serializeContext);
  const serializeItem = (item: unknown) => serializeRecord(item, type, serializeContext, name);
  if (valueType.kind === 'record') return serializeItem(value);
  if (valueType.kind === 'records') return Array.isArray(value) ? value.map(serializeItem) : undefined;
  if (Array.isArray(value)) return groupByDocumentType(value, type, serializeContext);
  return Object.fromEntries(Object.entries(value).map(([key, list]) => [key, (list as unknown[]).map(serializeItem)]));
}

function serializeRecord(value: unknown, type: RecordClass, serializeContext: SerializeContext, name: string): unknown {
  if (typeof value !== 'object' || value === null) {
    const { backOffice, entity, apiRoot } = serializeContext;
    const [member, ...others] = Object.keys(type.properties);
    if (!others.length) return { [member]: value };
    const data =
      type === DocumentRecord
        ? backOffice.documentStore.getRecord(value, apiRoot)
        : type === OptionItem && value !== '' && (backOffice.findOption(value) ?? findOption(value, name, entity));
    return data ? serializeRecord(data, type, serializeContext, name) : undefined;
  }
  const properties = value as Record<string, unknown>;
  return Object.fromEntries(
    Object.entries(type.properties)
      .map(([member, shape]) => [member, serialize(properties[member], shape, serializeContext, member)] as const)
      .filter(([, json]) => json !== undefined),
  );
}

/** Forms send a time of day as text, for example "02:30 PM"; it is read back as a moment. */
function serializeDate(value: unknown) {
  const [, hour, minute, half] = /^\s*(\d+):(\d+)(?::\d+)?\s*([AP]M)?$/i.exec(String(value)) ?? [];
  if (!hour) return value;
  const hours = half ? (Number(hour) % 12) + (half.toUpperCase() === 'PM' ? 12 : 0) : Number(hour);
  const today = new Date().toISOString().slice(0, 10);
  return `${today}T${String(hours).padStart(2, '0')}:${minute}:00`;
}

function serializePlainValue(value: unknown, serializeContext: SerializeContext): unknown {
  if (isLocalizedText(value)) return value[serializeContext.language];
  if (Array.isArray(value)) return value.map((item) => serializePlainValue(item, serializeContext));
  if (typeof value !== 'object' || value === null || value instanceof Date) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, item]) => [name, serializePlainValue(item, serializeContext)]),
  );
}

/** A list of documents, sorted by the kinds of the attachments. */
function groupByDocumentType(ids: unknown[], type: RecordClass, serializeContext: SerializeContext) {
  const documents = ids
    .map((id) => serializeContext.backOffice.documentStore.find(id))
    .filter((document) => document !== undefined);
  return Object.fromEntries(
    Object.entries(Object.groupBy(documents, ({ type }) => type)).map(([kind, documents = []]) => [
      kind,
      documents.map(({ id }) => serializeRecord(id, type, serializeContext, kind)),
    ]),
  );
}

// a member names its class by a function, a result by the class itself
const getRecordClass = ({ record }: ValueType) =>
  record && ('properties' in record ? record : (record as () => RecordClass)());
