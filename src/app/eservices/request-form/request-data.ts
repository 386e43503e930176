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
 * Returns the form data for submitting a correction. Omits fields that the user has left empty, so that they do not
 * overwrite values that the department may have added.
 */
export function omitFieldsThatStayedEmpty(definition: FormDefinition, model: Model, initialModel: Model): Model {
  const result = { ...model };
  for (const field of getDataFields(definition)) {
    const { key, props } = field;
    const isEmpty = (model[key] ?? '') === '';
    if (!isEmpty) continue;
    const emptyValue = model[key] ?? (props['multiple'] ? [] : null);
    result[key] = hadValueInRequest(field, initialModel[key]) ? emptyValue : undefined;
  }
  return result;
}

/** Whether the stored request contains a value for a field. */
function hadValueInRequest({ props }: DataField, initialValue: unknown): boolean {
  // An initial value of null means that the page itself has cleared the stored value.
  return hasValue(initialValue === null ? props.storedValue : initialValue);
}

/** Whether this is a hidden file field whose files are not submitted. */
const isHiddenFileField = (field: DataField) => isFileField(field) && field.hide && !field.props['submitWhenHidden'];

/** Converts form data into a request body. `isStored` means that the form shows a submitted request or a permit. */
export function serializeFormData(definition: FormDefinition, model: Model, isStored = false): Model {
  const body: Model = { ...model };
  for (const field of getDataFields(definition)) {
    const { key, props } = field;
    // An empty list removes the old files of a hidden field from the stored request.
    const removesOldFiles = isStored && !props['submitSeparately'];
    if (isHiddenFileField(field)) body[key] = removesOldFiles ? [] : undefined;
    else body[key] = serializeValue(field, model[key]);
  }
  const fileFields = getFileFields(definition);
  return fileFields.length ? { ...body, ...getDocumentIds(fileFields, model) } : body;
}

/** Converts the value of a form field into the format of the API. */
function serializeValue({ type, props, hide }: DataField, value: unknown): unknown {
  const isMultiSelect = type === 'dropdown' && props['multiple'] && !props['serialize'];
  // The API expects an empty list if the user has selected no option.
  if (isMultiSelect && value === null && !hide) return [];
  if (!value) return value;
  if (props['serialize']) return props['serialize'](value);
  if (isMultiSelect) return getOptionValues(value);
  if (type === 'dropdown') return getOptionValue(value);
  if (type === 'calendar') return toUaeNoon(value as string);
  if (type === 'inputmask') return toPlainNumber(value);
  return value;
}

/**
 * Returns the IDs of the submitted files: new files in `documents`, files of a previous permit in `previousDocuments`.
 */
function getDocumentIds(fileFields: DataField[], model: Model) {
  const visibleFields = fileFields.filter((field) => !isHiddenFileField(field));
  const entries: AttachmentEntry[] = visibleFields.flatMap(({ key }) => model[key] ?? []);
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
  const labelledStatus = [statusReason, status, statusCode].find((value): value is OptionItem => !!Object(value).label);
  if (labelledStatus) return labelledStatus.label;
  const statusOptions = RequestStatusOptions[language === 'en' ? 'en' : 'ar'];
  return statusOptions.find(({ value }) => value === String(statusCode))?.label;
}

/**
 * Enables required fields, so that the user can fill them in. With `canStayEmpty`, the fields become optional, too.
 */
export function enableRequiredFields(fields: DataField[], { canStayEmpty }: { canStayEmpty: boolean }) {
  for (const field of fields) {
    const expressions = field.expressions!;
    const isRequired = getPropExpression(field, 'required');
    for (const name of ['disabled', 'readonly']) {
      const isLocked = getPropExpression(field, name);
      expressions[`props.${name}`] = (formField: FormField) => isLocked(formField) && !isRequired(formField);
    }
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
    const remainingFiles: AttachmentEntry[] = model[key] ?? [];
    const initialFiles: AttachmentEntry[] = initialModel[key] ?? [];
    const isRemoved = ({ guid }: AttachmentEntry) => !remainingFiles.some((file) => file.guid === guid);
    return initialFiles.filter(isRemoved).map(({ guid }) => guid);
  });
}

/** Returns the keys of the date fields whose date is too early for a new permit. Ignores disabled fields. */
export const findPastDates = (definition: FormDefinition, model: Model, formState: FormState): string[] =>
  getDataFields(definition)
    .filter((field) => hasPastDate(field, model, formState))
    .map(({ key }) => key);

/** Whether a field with a minimum date contains an earlier date. */
function hasPastDate(field: DataField, model: Model, formState: FormState): boolean {
  const { key, type, props } = field;
  const hasMinDate = type === 'calendar' && 'minDate' in props;
  if (!hasMinDate || !model[key]) return false;
  const formField = { ...field, model, options: { formState } };
  const isDisabled = getPropExpression(field, 'disabled')(formField);
  const minDate = toUaeNoon(getMinDate(formField));
  // Dates of the past, such as a date of birth, stay valid.
  const allowsPastDates = minDate < toUaeNoon(new Date());
  if (isDisabled || allowsPastDates) return false;
  return toUaeNoon(model[key]) < minDate || !isValidValue(field, model[key]);
}

/**
 * Converts a value into a string for comparisons. Equal values have the same string, even if their order or language is
 * different.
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
 * Translates the selected options in the form data. Keeps the row objects, because other code compares rows by
 * reference.
 */
export function translateOptions(model: Model, lists: OptionLists): Model {
  const translatedModel = { ...model };
  for (const [key, value] of Object.entries(model)) {
    const isRowList = Array.isArray(value) && !lists[key];
    if (!isRowList) continue;
    for (const row of value) updateLabels(row, lists);
    translatedModel[key] = [...value];
  }
  updateLabels(translatedModel, lists);
  return translatedModel;
}

function updateLabels(record: Model | undefined, lists: OptionLists) {
  for (const [key, list] of Object.entries(lists))
    if (record?.[key]) record[key] = withCurrentLabels(record[key], list);
}
