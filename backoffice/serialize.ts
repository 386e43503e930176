import type { RecordClass } from '../src/app/api/core';
import { padTwoDigits } from '../src/app/api/core/uae-time';
import { DocumentRecord, OptionItem } from '../src/app/api/shared';
import { findOption } from './data/options';
import type { BackOffice } from './back-office';
import { isLocalizedText, type Language } from './text';

/** The data that `serialize()` needs to add option labels, translated texts and download URLs. */
export interface SerializeContext {
  language: Language;
  backOffice: BackOffice;
  /** The root URL of the API, for example "http://localhost:4300/API". Download URLs start with it. */
  apiRoot: string;
  /** The back office table that defines the labels of the options. */
  entity?: string;
}

interface ValueType {
  readonly kind: string;
  readonly record?: RecordClass | (() => RecordClass);
}

/**
 * Converts the result of an API handler to the JSON that the app expects: adds the labels of options and the data of
 * documents, and translates texts.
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
  // The API returns an object with one list for each document type. The handler may return a plain list of document IDs
  // instead.
  if (Array.isArray(value)) return groupByDocumentType(value, recordClass, serializeContext);
  const jsonEntries = Object.entries(value).map(([key, items]) => [key, serializeList(items)]);
  return Object.fromEntries(jsonEntries);
}

/** Serializes the properties that `recordClass` declares. Other properties are omitted. */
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

/** Serializes an option of which only the value is known, or a document of which only the ID is known. */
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
  if (recordClass === DocumentRecord) return backOffice.documentStore.toDocumentRecord(idOrValue, apiRoot);
  if (recordClass !== OptionItem || idOrValue === '') return undefined;
  return backOffice.findRecordAsOption(idOrValue) ?? findOption(idOrValue, propertyName, entity);
}

/**
 * Converts a time such as "02:30 PM" to today's date with this time, because forms submit times as text but load them
 * as dates.
 */
function serializeDate(value: unknown) {
  const time = /^\s*(\d+):(\d+)(?::\d+)?\s*([AP]M)?$/i.exec(String(value));
  if (!time) return value;
  const [, hours, minutes, period] = time;
  const today = new Date().toISOString().slice(0, 10);
  return `${today}T${to24Hours(Number(hours), period)}:${minutes}:00`;
}

/**
 * Converts hours to two digits in 24-hour format. `period` is "AM" or "PM": 12 AM becomes "00", and 1 PM becomes "13".
 */
function to24Hours(hours: number, period: string | undefined): string {
  const hoursSinceNoonOrMidnight = hours % 12;
  const isPm = period?.toUpperCase() === 'PM';
  const hoursOfPeriod = isPm ? hoursSinceNoonOrMidnight + 12 : hoursSinceNoonOrMidnight;
  return padTwoDigits(period ? hoursOfPeriod : hours);
}

/** Translates all localized texts in a value to the language of the API call. */
function serializePlainValue(value: unknown, serializeContext: SerializeContext): unknown {
  if (isLocalizedText(value)) return value[serializeContext.language];
  if (Array.isArray(value)) return value.map((item) => serializePlainValue(item, serializeContext));
  if (typeof value !== 'object' || value === null || value instanceof Date) return value;
  const jsonEntries = Object.entries(value).map(([name, item]) => [name, serializePlainValue(item, serializeContext)]);
  return Object.fromEntries(jsonEntries);
}

/** Groups documents by their type, for example "passportcopy". */
function groupByDocumentType(documentIds: unknown[], recordClass: RecordClass, serializeContext: SerializeContext) {
  const { documentStore } = serializeContext.backOffice;
  const documents = documentIds
    .map((id) => documentStore.findDocument(id))
    .filter((document) => document !== undefined);
  const documentsByType = Object.groupBy(documents, ({ type }) => type);
  const entries = Object.entries(documentsByType).map(([type, documentsOfType = []]) => [
    type,
    documentsOfType.map(({ id }) => serializeRecord(id, recordClass, serializeContext, type)),
  ]);
  return Object.fromEntries(entries);
}

/** Returns the class of the API objects that a property contains, if any. */
function getRecordClass({ record }: ValueType): RecordClass | undefined {
  if (!record || 'properties' in record) return record;
  return (record as () => RecordClass)();
}
