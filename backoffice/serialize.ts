import type { RecordClass } from '../src/app/api/core';
import { DocumentRecord, OptionItem } from '../src/app/api/shared';
import { findOption } from './data/options';
import type { BackOffice } from './back-office';
import { isLocalizedText, type Language } from './text';

/** The data that `serialize()` needs to add labels, translations and download URLs. */
export interface SerializeContext {
  language: Language;
  backOffice: BackOffice;
  /** The URL of the API. The download URLs of documents start with it. */
  apiRoot: string;
  /** The back office entity whose option sets contain the labels. */
  entity?: string;
}

interface ValueType {
  readonly kind: string;
  readonly record?: RecordClass | (() => RecordClass);
}

/**
 * Converts the result of a handler to the JSON that the app expects. Values of options get their labels, IDs of
 * documents become document records, and texts are reduced to the language of the API call.
 */
export function serialize(
  value: unknown,
  valueType: ValueType,
  serializeContext: SerializeContext,
  name = '',
): unknown {
  if (value === null || value === undefined) return value;
  if (isLocalizedText(value)) return value[serializeContext.language];
  if (valueType.kind === 'date') return serializeDate(value);
  const recordClass = getRecordClass(valueType);
  if (!recordClass) return serializePlainValue(value, serializeContext);

  const serializeItem = (item: unknown) => serializeRecord(item, recordClass, serializeContext, name);
  const serializeItems = (items: unknown) => (Array.isArray(items) ? items.map(serializeItem) : undefined);
  if (valueType.kind === 'record') return serializeItem(value);
  if (valueType.kind === 'records') return serializeItems(value);
  // The remaining types are objects with lists of records. A handler can return a list of document IDs instead.
  if (Array.isArray(value)) return groupByDocumentType(value, recordClass, serializeContext);
  return Object.fromEntries(Object.entries(value).map(([key, items]) => [key, serializeItems(items)]));
}

function serializeRecord(
  value: unknown,
  recordClass: RecordClass,
  serializeContext: SerializeContext,
  name: string,
): unknown {
  if (typeof value !== 'object' || value === null)
    return serializeBareValue(value, recordClass, serializeContext, name);
  const properties = value as Record<string, unknown>;
  const json: Record<string, unknown> = {};
  for (const [property, propertyType] of Object.entries(recordClass.properties)) {
    const propertyJson = serialize(properties[property], propertyType, serializeContext, property);
    if (propertyJson !== undefined) json[property] = propertyJson;
  }
  return json;
}

/** Serializes a record of which a controller has returned only one value: that of an option, or the ID of a document. */
function serializeBareValue(
  value: unknown,
  recordClass: RecordClass,
  serializeContext: SerializeContext,
  name: string,
): unknown {
  const propertyNames = Object.keys(recordClass.properties);
  if (propertyNames.length === 1) return { [propertyNames[0]]: value };
  const record = findRecord(value, recordClass, serializeContext, name);
  return record && serializeRecord(record, recordClass, serializeContext, name);
}

function findRecord(
  value: unknown,
  recordClass: RecordClass,
  { backOffice, apiRoot, entity }: SerializeContext,
  name: string,
) {
  if (recordClass === DocumentRecord) return backOffice.documentStore.getApiRecord(value, apiRoot);
  const isOption = recordClass === OptionItem && value !== '';
  return isOption ? (backOffice.findRecordAsOption(value) ?? findOption(value, name, entity)) : undefined;
}

/**
 * Converts a time such as "02:30 PM" to a date and time of today, because forms submit times as text but expect dates.
 * Returns other values unchanged.
 */
function serializeDate(value: unknown) {
  const time = /^\s*(\d+):(\d+)(?::\d+)?\s*([AP]M)?$/i.exec(String(value));
  if (!time) return value;
  const [, hours, minutes, period] = time;
  const today = new Date().toISOString().slice(0, 10);
  return `${today}T${to24Hours(Number(hours), period)}:${minutes}:00`;
}

/** Converts hours to two digits of a 24-hour clock. `period` is "AM" or "PM", or undefined for a 24-hour clock. */
function to24Hours(hours: number, period: string | undefined): string {
  const isPm = period?.toUpperCase() === 'PM';
  const hoursOfDay = period ? (hours % 12) + (isPm ? 12 : 0) : hours;
  return String(hoursOfDay).padStart(2, '0');
}

function serializePlainValue(value: unknown, serializeContext: SerializeContext): unknown {
  if (isLocalizedText(value)) return value[serializeContext.language];
  if (Array.isArray(value)) return value.map((item) => serializePlainValue(item, serializeContext));
  if (typeof value !== 'object' || value === null || value instanceof Date) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, item]) => [name, serializePlainValue(item, serializeContext)]),
  );
}

/** Returns the records of documents, grouped by document type. */
function groupByDocumentType(ids: unknown[], recordClass: RecordClass, serializeContext: SerializeContext) {
  const documents = ids
    .map((id) => serializeContext.backOffice.documentStore.find(id))
    .filter((document) => document !== undefined);
  const documentsByType = Object.groupBy(documents, ({ type }) => type);
  const entries = Object.entries(documentsByType).map(([type, documentsOfType = []]) => [
    type,
    documentsOfType.map(({ id }) => serializeRecord(id, recordClass, serializeContext, type)),
  ]);
  return Object.fromEntries(entries);
}

/** Returns the class of a record. A property gives it as a function, the result of an operation gives the class itself. */
function getRecordClass({ record }: ValueType): RecordClass | undefined {
  if (!record || 'properties' in record) return record;
  return (record as () => RecordClass)();
}
