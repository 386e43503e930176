import type { RecordClass } from '../src/app/api/core';
import { padTwoDigits } from '../src/app/api/core/uae-time';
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
 * Converts the result of a handler to the JSON that the app expects. Option values get their labels, document IDs become
 * document records, and texts in two languages become texts in the language of the API call. `name` is the property
 * that contains the value.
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
  const serializeList = (items: unknown) => (Array.isArray(items) ? items.map(serializeItem) : undefined);
  if (valueType.kind === 'record') return serializeItem(value);
  if (valueType.kind === 'records') return serializeList(value);
  // The value is an object with lists of records. For documents, handlers return a list of IDs instead.
  if (Array.isArray(value)) return groupByDocumentType(value, recordClass, serializeContext);
  const jsonEntries = Object.entries(value).map(([key, items]) => [key, serializeList(items)]);
  return Object.fromEntries(jsonEntries);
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

/** Serializes a record for which a handler has returned only an option value or a document ID instead of an object. */
function serializeBareValue(
  value: unknown,
  recordClass: RecordClass,
  serializeContext: SerializeContext,
  name: string,
): unknown {
  const propertyNames = Object.keys(recordClass.properties);
  if (propertyNames.length === 1) return { [propertyNames[0]]: value };
  const record = findDocumentOrOption(value, recordClass, serializeContext, name);
  return record && serializeRecord(record, recordClass, serializeContext, name);
}

function findDocumentOrOption(
  idOrValue: unknown,
  recordClass: RecordClass,
  { backOffice, apiRoot, entity }: SerializeContext,
  propertyName: string,
) {
  if (recordClass === DocumentRecord) return backOffice.documentStore.getApiRecord(idOrValue, apiRoot);
  if (recordClass !== OptionItem || idOrValue === '') return undefined;
  return backOffice.findRecordAsOption(idOrValue) ?? findOption(idOrValue, propertyName, entity);
}

/**
 * Converts a time such as "02:30 PM" to a date and time of today: forms submit times as text, but expect dates in the
 * response. Returns dates unchanged.
 */
function serializeDate(value: unknown) {
  const time = /^\s*(\d+):(\d+)(?::\d+)?\s*([AP]M)?$/i.exec(String(value));
  if (!time) return value;
  const [, hours, minutes, period] = time;
  const today = new Date().toISOString().slice(0, 10);
  return `${today}T${to24Hours(Number(hours), period)}:${minutes}:00`;
}

/** Converts hours to two digits of a 24-hour clock. 12 AM is "00", and 12 PM is "12". */
function to24Hours(hours: number, period: string | undefined): string {
  const hoursSinceNoonOrMidnight = hours % 12;
  const isPm = period?.toUpperCase() === 'PM';
  const hoursOfPeriod = isPm ? hoursSinceNoonOrMidnight + 12 : hoursSinceNoonOrMidnight;
  return padTwoDigits(period ? hoursOfPeriod : hours);
}

/** Translates all texts within a value that no record class describes. */
function serializePlainValue(value: unknown, serializeContext: SerializeContext): unknown {
  if (isLocalizedText(value)) return value[serializeContext.language];
  if (Array.isArray(value)) return value.map((item) => serializePlainValue(item, serializeContext));
  if (typeof value !== 'object' || value === null || value instanceof Date) return value;
  const jsonEntries = Object.entries(value).map(([name, item]) => [name, serializePlainValue(item, serializeContext)]);
  return Object.fromEntries(jsonEntries);
}

/** Returns an object with a list of document records for each document type. */
function groupByDocumentType(documentIds: unknown[], recordClass: RecordClass, serializeContext: SerializeContext) {
  const { documentStore } = serializeContext.backOffice;
  const documents = documentIds.map((id) => documentStore.find(id)).filter((document) => document !== undefined);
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
