import { toUaeNoon } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import {
  normalizeAccountNumber,
  normalizeAmount,
  removeWhitespace,
  toEnglishDigits,
} from '../../common/input-normalization';
import { getOptionValue, hasValue, OptionLists, withCurrentLabels } from '../../forms/option-lists.service';
import { getMinDate } from '../../forms/dates';
import {
  DataField,
  FormDefinition,
  FormField,
  getDataFields,
  Model,
  showsAccountValue,
} from '../../forms/form-definition';
import { AttachmentEntry, getAttachmentIds, isNewAttachment, isPreviousAttachment } from '../../forms/form.service';
import { formatPhoneNumber, isValidValue } from '../../forms/validators';
import type { StoredRequest } from './request-config';

const isFileField = ({ type }: DataField) => type === 'file' || type === 'fileDate';

/** Returns the file fields of a form in the order in which their files are submitted. */
export const getFileFields = (definition: FormDefinition): DataField[] =>
  getDataFields(definition)
    .filter((field) => isFileField(field) && !field.props['submitSeparately'])
    .sort((first, second) => (first.props['submitOrder'] ?? 0) - (second.props['submitOrder'] ?? 0));

/** Returns the values of all selected options in a dropdown. */
const getOptionValues = (options: unknown) => [options].flat().filter(hasValue).map(getOptionValue);

/** Removes spaces from a text and converts Arabic digits into English ones. */
const toPlainNumber = (value: unknown) =>
  typeof value === 'string' ? toEnglishDigits(removeWhitespace(value)) : value;

/**
 * Returns the form data for submitting a request again. Omits fields that were already empty in the submitted request,
 * so that they do not overwrite values that the department may have added since.
 */
export function omitFieldsThatStayedEmpty(definition: FormDefinition, model: Model): Model {
  const submittedData = { ...model };
  for (const field of getDataFields(definition)) {
    const { key, props } = field;
    const isEmpty = [undefined, null, ''].includes(model[key]);
    if (!isEmpty) continue;
    const hasUserClearedField = hasValue(props.storedValue);
    if (hasUserClearedField) submittedData[key] = getClearedValue(field, model[key]);
    else delete submittedData[key];
  }
  return submittedData;
}

/**
 * Returns the form data for renewing or changing a permit. Clears the fields that a changed selection has hidden, such as
 * the mosque of an event that now takes place elsewhere. `permitData` is the form data before the user has changed it.
 */
export function clearFieldsThatBecameHidden(definition: FormDefinition, model: Model, permitData: Model): Model {
  const submittedData = { ...model };
  for (const field of getDataFields(definition)) {
    const { key, hide } = field;
    // Formly removes the value of a field when it hides the field. A field that was hidden from the start keeps its value.
    const becameHidden = hide && model[key] === undefined && hasValue(permitData[key]);
    if (becameHidden) submittedData[key] = getClearedValue(field, undefined);
  }
  return submittedData;
}

/**
 * Returns the value that clears a field in the back office. JSON omits undefined, and the back office would keep the old
 * value.
 */
function getClearedValue({ props }: DataField, emptyValue: '' | null | undefined) {
  if (emptyValue === '') return '';
  return props['multiple'] ? [] : null;
}

/** Whether a file field is hidden, so that its files are not submitted. */
const omitsFiles = (field: DataField) => isFileField(field) && field.hide && !field.props['submitWhenHidden'];

/** Converts form data into a request body. Omits the files of hidden fields. */
export function serializeFormData(definition: FormDefinition, model: Model): Model {
  const requestBody = { ...model };
  for (const field of getDataFields(definition)) {
    const { key } = field;
    requestBody[key] = omitsFiles(field) ? undefined : serializeValue(field, model[key]);
  }
  // The API expects the files twice: in their fields, and as lists of document IDs.
  const fileFields = getFileFields(definition);
  return fileFields.length ? { ...requestBody, ...getDocumentIds(fileFields, model) } : requestBody;
}

/** Returns an empty list for each hidden file field. It removes the files that a stored request has in this field. */
export function getEmptyListsForHiddenFiles(definition: FormDefinition): Model {
  const hiddenFields = getFileFields(definition).filter(omitsFiles);
  return Object.fromEntries(hiddenFields.map(({ key }) => [key, []]));
}

/** Converts the value of a form field into the format of the API. */
function serializeValue(field: DataField, value: unknown): unknown {
  const { type, props } = field;
  if (!value) return serializeEmptyValue(field, value);
  if (props['serialize']) return props['serialize'](value);
  if (type === 'dropdown') return props['multiple'] ? getOptionValues(value) : getOptionValue(value);
  // The API expects each date at noon.
  if (type === 'calendar') return toUaeNoon(value as string);
  // For example the number of an identity card, "784-1990-1234567-1".
  if (type === 'inputmask') return toPlainNumber(value);
  return value;
}

/** Replaces null by an empty list if the user could select several options and has selected none. */
function serializeEmptyValue({ type, props, hide }: DataField, emptyValue: unknown): unknown {
  const isMultiSelect = type === 'dropdown' && props['multiple'] && !props['serialize'];
  return isMultiSelect && !hide && emptyValue === null ? [] : emptyValue;
}

/**
 * Returns the IDs of the submitted files: new files in `documents`, files of a previous permit in `previousDocuments`.
 * Omits the files of hidden fields.
 */
function getDocumentIds(fileFields: DataField[], model: Model): Model {
  const submittedFields = fileFields.filter((field) => !omitsFiles(field));
  const entries: AttachmentEntry[] = submittedFields.flatMap(({ key }) => model[key] ?? []);
  return {
    documents: getAttachmentIds(entries, isNewAttachment),
    previousDocuments: getAttachmentIds(entries, isPreviousAttachment),
  };
}

/** Converts a stored request into form data. */
export function createFormModel(definition: FormDefinition, storedRequest: StoredRequest): Model {
  const model: Model = { ...storedRequest };
  const fields = getDataFields(definition).filter((field) => !isFileField(field));
  for (const field of fields) model[field.key] = toFormValue(field, model[field.key]);
  return model;
}

/** Converts a value of a stored request into the value of its form field. */
function toFormValue(field: DataField, storedValue: Model[string]): unknown {
  const { type, props } = field;
  if (props.isPhoneNumber && storedValue) return formatPhoneNumber(field, String(storedValue));
  if (props.isAccountNumber && storedValue) return normalizeAccountNumber(String(storedValue));
  if (type === 'number' && typeof storedValue === 'string') return normalizeAmount(storedValue);
  // These fields contain only the value of the selected option. Dropdowns contain the whole option.
  if (type === 'picker' || type === 'radiobtn') return getOptionValue(storedValue);
  if (type === 'calendar') return storedValue?.toISOString();
  // Formly would replace undefined with an empty list. A correction would then submit this list, and overwrite options
  // that the department may have added since.
  if (type === 'dropdown' && props['multiple']) return storedValue ?? null;
  return storedValue;
}

/** Returns the date on which the request was submitted. Undefined if the request does not contain it. */
export function getSubmissionDate(storedRequest?: StoredRequest): Date | undefined {
  const { createdOn, creationDate, submissionDate, date } = { ...storedRequest } as Record<string, Date | undefined>;
  return createdOn ?? creationDate ?? submissionDate ?? date;
}

/**
 * Returns the status code of a request. Each service returns it in another property, and has its own codes. Ignores
 * texts and lists, because two responses with the same status may contain different ones.
 */
export const getStatusCode = ({ statusReason, status, statusCode }: StoredRequest): string | undefined =>
  [statusReason, status, statusCode].map((value) => String(getOptionValue(value))).find((value) => /^\d+$/.test(value));

const hasLabel = (status: unknown): status is OptionItem => !!(status as Partial<OptionItem> | null | undefined)?.label;

/** Returns the status in the record of a request, if it has a label. Each service returns it in another property. */
export const getStatusWithLabel = ({ statusReason, status, statusCode }: StoredRequest): OptionItem | undefined =>
  [statusReason, status, statusCode].find(hasLabel);

type FieldCondition = (formField: FormField) => boolean;

/**
 * Lets the user edit a required field that the form locks, unless it shows the value of the account. An optional field
 * stays locked.
 */
export function unlockWithoutAccountValue(field: DataField) {
  const isRequired = getCondition(field, 'required');
  const isDisabled = getCondition(field, 'disabled');
  const isReadonly = getCondition(field, 'readonly');
  const canBeLocked = (formField: FormField) =>
    !isRequired(formField) || showsAccountValue(field.key)(formField.options?.formState, formField.model);
  Object.assign(field.expressions!, {
    'props.disabled': (formField: FormField) => isDisabled(formField) && canBeLocked(formField),
    'props.readonly': (formField: FormField) => isReadonly(formField) && canBeLocked(formField),
  });
}

/** Returns the condition of the form definition under which a field is required, disabled or read-only. */
function getCondition(field: DataField, name: 'required' | 'disabled' | 'readonly'): FieldCondition {
  const condition = field.expressions?.[`props.${name}`] as FieldCondition | undefined;
  // Reads the fixed value only once, because Formly replaces it with the result of a condition that is added later.
  const fixedValue = !!field.props[name];
  return condition ?? (() => fixedValue);
}

/** Returns the IDs of the files that the user has removed from these file fields. */
export function getRemovedFileIds(fileFields: DataField[], model: Model, initialModel: Model): string[] {
  // Formly empties a field when it hides it. The user has not removed these files.
  const visibleFields = fileFields.filter(({ hide }) => !hide);
  const getFileIds = (formData: Model): string[] =>
    visibleFields.flatMap(({ key }) => (formData[key] ?? []) as AttachmentEntry[]).map(({ guid }) => guid);
  const remainingIds = getFileIds(model);
  return getFileIds(initialModel).filter((id) => !remainingIds.includes(id));
}

/** Whether a date has become too early for its field. */
export function isTooEarly(field: DataField, date: string): boolean {
  const isBeforeMinDate = toUaeNoon(date) < toUaeNoon(getMinDate(field));
  // Some events must start even later than `minDate`. A validator of the field checks this.
  return isBeforeMinDate || !isValidValue(field, date);
}

const isRecord = (value: unknown): value is Model => typeof value === 'object' && value !== null;
const isOption = (record: Model) => 'label' in record || 'value' in record;
const isFile = (record: Model) => 'downloadUrl' in record || 'fileName' in record;

/**
 * Converts a field value into a string, with which two values can be compared. Ignores the labels of options, because
 * they depend on the language, and the order of lists. All empty values are equal.
 */
export function getComparisonKey(value: unknown): string {
  if (value instanceof Date) return value.toISOString();
  if (Array.isArray(value)) return value.length ? JSON.stringify(value.map(getComparisonKey).sort()) : '';
  return isRecord(value) ? getComparisonKeyOfRecord(value) : String(value ?? '');
}

function getComparisonKeyOfRecord(record: Model): string {
  if (isFile(record)) return String(record['guid'] ?? record['id']);
  if (isOption(record)) return String(record['value'] ?? '');
  const propertyNames = Object.keys(record).sort();
  return JSON.stringify(propertyNames.map((name) => [name, getComparisonKey(record[name])]));
}

/** Whether a form field shows the same for two values. A date field shows only the day. False if a value is empty. */
export function isSameInField({ type }: DataField, value: unknown, otherValue: unknown): boolean {
  if (!hasValue(value) || !hasValue(otherValue)) return false;
  const getKey = (one: unknown) => getComparisonKey(type === 'calendar' ? toUaeNoon(one as string) : one);
  return getKey(value) === getKey(otherValue);
}

/** Whether an item of a list is a row. A file is not, and must not be copied while its upload is running. */
const isRow = (item: unknown): item is Model => isRecord(item) && !isFile(item);

/**
 * Returns a copy of the form data with the selected options in another language. `optionLists` contains the options of
 * all fields in this language.
 */
export function withTranslatedOptions(model: Model, optionLists: OptionLists): Model {
  const translatedModel = translateRecord(model, optionLists);
  for (const [key, value] of Object.entries(translatedModel)) {
    // The user can also select options in the rows of a list, such as board members.
    const isRowList = Array.isArray(value) && value.every(isRow);
    if (isRowList) translatedModel[key] = value.map((row) => translateRecord(row, optionLists));
  }
  return translatedModel;
}

/** Returns a copy of a record that keeps its class, because `toJSON()` of this class converts it for the request body. */
function copyWithMethods(record: Model): Model {
  const emptyRecord = Object.create(Object.getPrototypeOf(record));
  return Object.assign(emptyRecord, record);
}

/** Returns a copy of a record with its selected options in the language of `optionLists`. */
function translateRecord(record: Model, optionLists: OptionLists): Model {
  const copy = copyWithMethods(record);
  for (const [key, options] of Object.entries(optionLists)) {
    if (copy[key]) copy[key] = withCurrentLabels(copy[key], options);
  }
  return copy;
}
