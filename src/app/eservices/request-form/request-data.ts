import { toUaeNoon } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import { normalizeAmount, removeWhitespace, toEnglishDigits } from '../../common/input-normalization';
import { RequestStatusOptions } from '../../common/request-status';
import { getOptionValue, hasValue, OptionLists, withCurrentLabels } from '../../forms/option-lists.service';
import { getMinDate } from '../../forms/dates';
import { DataField, FormDefinition, FormField, FormState, getDataFields, Model } from '../../forms/form-definition';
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
 * Returns the form data for submitting a correction. Omits fields that were empty and stayed empty, so that they do not
 * overwrite values that the department may have added since.
 */
export function omitFieldsThatStayedEmpty(definition: FormDefinition, model: Model, initialModel: Model): Model {
  const submittedData = { ...model };
  for (const field of getDataFields(definition)) {
    const { key, props } = field;
    const isEmpty = [undefined, null, ''].includes(model[key]);
    if (!isEmpty) continue;
    const isCleared = hadValueInRequest(field, initialModel[key]);
    // JSON omits undefined, but the back office needs an empty value to delete the old one.
    if (isCleared) submittedData[key] ??= props['multiple'] ? [] : null;
    else delete submittedData[key];
  }
  return submittedData;
}

/** Whether the stored request contains a value for a field. */
function hadValueInRequest({ props }: DataField, initialValue: unknown): boolean {
  // An initial value of null means that the page itself has cleared the stored value.
  return hasValue(initialValue === null ? props.storedValue : initialValue);
}

/** Whether a file field is hidden, so that its files are not submitted. */
const omitsFiles = (field: DataField) => isFileField(field) && field.hide && !field.props['submitWhenHidden'];

/** Converts form data into a request body. */
export function serializeFormData(definition: FormDefinition, model: Model): Model {
  const requestBody = { ...model };
  for (const field of getDataFields(definition)) {
    const { key } = field;
    requestBody[key] = omitsFiles(field) ? undefined : serializeValue(field, model[key]);
  }
  return { ...requestBody, ...getDocumentIds(definition, model) };
}

/** Returns an empty list for each hidden file field. It removes the files that a stored request has in this field. */
export const getEmptyListsForHiddenFiles = (definition: FormDefinition): Model =>
  Object.fromEntries(
    getFileFields(definition)
      .filter(omitsFiles)
      .map(({ key }) => [key, []]),
  );

/** Converts the value of a form field into the format of the API. */
function serializeValue(field: DataField, value: unknown): unknown {
  const { type, props } = field;
  if (!value) return serializeEmptyValue(field, value);
  if (props['serialize']) return props['serialize'](value);
  if (type === 'dropdown') return props['multiple'] ? getOptionValues(value) : getOptionValue(value);
  // The API expects each date at noon.
  if (type === 'calendar') return toUaeNoon(value as string);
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
 * Returns no lists if the form has no file fields.
 */
function getDocumentIds(definition: FormDefinition, model: Model): Model {
  const fileFields = getFileFields(definition);
  if (!fileFields.length) return {};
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
  if (type === 'number' && typeof storedValue === 'string') return normalizeAmount(storedValue);
  if (type === 'picker' || type === 'radiobtn') return getOptionValue(storedValue);
  if (type === 'calendar') return storedValue?.toISOString();
  // Formly would replace undefined with an empty list, which counts as a value.
  if (type === 'dropdown' && props['multiple']) return storedValue ?? null;
  return storedValue;
}

/** Returns the date on which the request was submitted. Undefined if the request does not contain it. */
export function getSubmissionDate(storedRequest?: StoredRequest): Date | undefined {
  const { createdOn, creationDate, submissionDate, date } = { ...storedRequest } as Record<string, Date | undefined>;
  return createdOn ?? creationDate ?? submissionDate ?? date;
}

/** Returns the translated status of a request. */
export function getStatusLabel({ statusReason, status, statusCode }: StoredRequest, language: string | null) {
  const statuses = [statusReason, status, statusCode] as (OptionItem | undefined)[];
  const label = statuses.find((option) => option?.label)?.label;
  if (label) return label;
  // The request contains only the code of its status.
  const statusOptions = RequestStatusOptions[language === 'en' ? 'en' : 'ar'];
  return statusOptions.find(({ value }) => value === String(statusCode))?.label;
}

/**
 * Enables required fields that are normally disabled, because the account fills them in. So the user can enter a value
 * that is missing in their account. With `canStayEmpty`, the fields become optional, too.
 */
export function enableRequiredFields(fields: DataField[], { canStayEmpty }: { canStayEmpty: boolean }) {
  for (const field of fields) {
    const isRequired = getPropExpression(field, 'required');
    const isDisabled = getPropExpression(field, 'disabled');
    const isReadonly = getPropExpression(field, 'readonly');
    const expressions = field.expressions!;
    expressions['props.disabled'] = (formField: FormField) => isDisabled(formField) && !isRequired(formField);
    expressions['props.readonly'] = (formField: FormField) => isReadonly(formField) && !isRequired(formField);
    if (canStayEmpty) expressions['props.required'] = () => false;
  }
}

/** Returns the function that computes a property of a field, such as `disabled`. */
function getPropExpression({ expressions, props }: DataField, name: string): (formField: FormField) => boolean {
  // Formly later replaces the property with the result of the new expression.
  const initialValue = !!props[name];
  const expression = expressions?.[`props.${name}`] as ((formField: FormField) => boolean) | undefined;
  return expression ?? (() => initialValue);
}

/** Returns the IDs of the files that the user has removed from visible fields. */
export function getRemovedFileIds(definition: FormDefinition, model: Model, initialModel: Model): string[] {
  const visibleFields = getFileFields(definition).filter(({ hide }) => !hide);
  return visibleFields.flatMap(({ key }) => {
    const getFileIds = (formData: Model) => ((formData[key] ?? []) as AttachmentEntry[]).map(({ guid }) => guid);
    const remainingIds = getFileIds(model);
    return getFileIds(initialModel).filter((id) => !remainingIds.includes(id));
  });
}

/**
 * Returns the keys of the date fields whose date has become too early, so that the user must select a new one to renew a
 * permit. Ignores disabled fields, because the user cannot change them.
 */
export function findPastDates(definition: FormDefinition, permitData: Model, formState: FormState): string[] {
  // The conditions of a field use these two properties. Formly sets them only when the form is visible.
  const formProperties = { model: permitData, options: { formState } };
  const fields = getDataFields(definition).map((field) => ({ ...field, ...formProperties }));
  const isDisabled = (field: DataField) => getPropExpression(field, 'disabled')(field);
  const mustBeReplaced = (field: DataField) => {
    const date = permitData[field.key];
    return date && needsFutureDate(field) && !isDisabled(field) && isTooEarly(field, date);
  };
  return fields.filter(mustBeReplaced).map(({ key }) => key);
}

/** Whether a date field accepts only dates from today on. Other fields accept past dates, such as a date of birth. */
const needsFutureDate = (field: DataField): boolean =>
  field.type === 'calendar' && 'minDate' in field.props && toUaeNoon(getMinDate(field)) >= toUaeNoon(new Date());

/** Whether a date is before the minimum date of its field. Some fields have a validator that needs an even later date. */
const isTooEarly = (field: DataField, date: string): boolean =>
  toUaeNoon(date) < toUaeNoon(getMinDate(field)) || !isValidValue(field, date);

/**
 * Converts a field value into a string, with which two values can be compared. Options are equal if they have the same
 * value, because their labels depend on the language. Files are equal if they have the same ID. The order of a list does
 * not matter.
 */
export function getComparisonKey(value: unknown): string {
  if (value instanceof Date) return value.toISOString();
  if (Array.isArray(value)) return value.length ? JSON.stringify(value.map(getComparisonKey).sort()) : '';
  if (typeof value !== 'object' || !value) return String(value ?? '');
  const record = value as Model;
  const isFile = 'downloadUrl' in record || 'fileName' in record;
  if (isFile) return String(record['guid'] ?? record['id']);
  const isOption = 'label' in record || 'value' in record;
  if (isOption) return String(record['value'] ?? '');
  const keys = Object.keys(record).sort();
  return JSON.stringify(keys.map((name) => [name, getComparisonKey(record[name])]));
}

/**
 * Returns the form data with the selected options in another language. `optionLists` contains the options of all fields
 * in this language.
 */
export function translateOptions(model: Model, optionLists: OptionLists): Model {
  const translateValue = (fieldKey: string, value: unknown): unknown => {
    const options = optionLists[fieldKey];
    if (options) return withCurrentLabels(value, options);
    const isRowList = Array.isArray(value);
    return isRowList ? value.map((row) => translateRow(row, optionLists)) : value;
  };
  return Object.fromEntries(Object.entries(model).map(([key, value]) => [key, translateValue(key, value)]));
}

/**
 * Translates the selected options in a row that the user has added to a list, such as a board member. Changes the row
 * itself, because other code finds rows by reference.
 */
function translateRow(row: Model | null, optionLists: OptionLists) {
  for (const [key, options] of Object.entries(optionLists)) {
    const selectedOption = row?.[key];
    if (selectedOption) row[key] = withCurrentLabels(selectedOption, options);
  }
  return row;
}
