import { toUaeNoon } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import { normalizeAmount, removeWhitespace, toEnglishDigits } from '../../common/input-normalization';
import { RequestStatusOptions } from '../../common/request-status';
import { getOptionValue, hasValue, OptionLists, withCurrentLabels } from '../../forms/option-lists.service';
import { getMinDate } from '../../forms/dates';
import { DataField, FormDefinition, FormField, FormState, getDataFields, Model } from '../../forms/form-definition';
import { AttachmentEntry, getAttachmentIds, isNewAttachment, isPreviousAttachment } from '../../forms/form.service';
import { formatPhoneNumber, isStoredDate, isValidValue } from '../../forms/validators';
import type { StoredRequest } from './request-config';

/** Converts an ID to lower case for comparisons, because the API does not always return it in the same case. */
export const normalizeId = (id?: unknown) => String(id ?? '').toLowerCase();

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
 * Returns the function that converts the value of a form field into the format of the API. Undefined if none is
 * necessary.
 */
function getFieldSerializer({ type, props }: DataField): ((value: never) => unknown) | undefined {
  if (props['serialize']) return props['serialize'];
  if (type === 'dropdown') return props['multiple'] ? getOptionValues : getOptionValue;
  if (type === 'calendar') return toUaeNoon;
  if (type === 'inputmask') return toPlainNumber;
  return undefined;
}

/** Whether the form shows a stored request that has no value for this field. */
const isMissingInStoredRequest = ({ storedValue }: DataField['props']) =>
  storedValue !== undefined && !hasValue(storedValue);

/**
 * Returns the form data for submitting a correction. Omits fields that the user has left empty, so that they do not
 * overwrite values that the department may have added.
 */
export function omitFieldsThatStayedEmpty(definition: FormDefinition, model: Model, initialModel: Model): Model {
  const result = { ...model };
  const emptyFields = getDataFields(definition).filter(({ key }) => (model[key] ?? '') === '');
  for (const { key, props } of emptyFields) {
    // The initial form data can be null even if the stored request has a value.
    const initialValue = initialModel[key] === null ? props.storedValue : initialModel[key];
    const wasEmpty = !hasValue(initialValue);
    const clearedValue = props['multiple'] ? [] : null;
    if (wasEmpty) result[key] = undefined;
    else result[key] ??= clearedValue;
  }
  return result;
}

/** Whether this is a hidden file field whose files are not submitted. */
const isHiddenFileField = (field: DataField) => isFileField(field) && field.hide && !field.props['submitWhenHidden'];

/**
 * Converts form data into a request body. For a stored request, hidden file fields become empty lists, so that the back
 * office removes their old files.
 */
export function serializeFormData(definition: FormDefinition, model: Model, isStored = false): Model {
  const body: Model = { ...model };
  for (const field of getDataFields(definition)) {
    const { key, hide, props } = field;
    const serialize = getFieldSerializer(field);
    // A visible dropdown for several options submits an empty list instead of null if no option is selected.
    const isEmptyMultiSelect = serialize === getOptionValues && model[key] === null && !hide;
    const needsConversion = model[key] || isEmptyMultiSelect;
    if (serialize && needsConversion) body[key] = serialize(model[key] as never);
    if (isHiddenFileField(field)) body[key] = isStored && !props['submitSeparately'] ? [] : undefined;
  }
  const fileFields = getFileFields(definition);
  return fileFields.length ? { ...body, ...getDocumentIds(fileFields, model) } : body;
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

/**
 * Converts a stored request into form data. Missing lists become null, because Formly would replace undefined with an
 * empty list.
 */
export function createFormModel(definition: FormDefinition, storedRequest: StoredRequest): Model {
  const model: Model = { ...storedRequest };
  for (const field of getDataFields(definition)) {
    const { key, type, props } = field;
    if (props.isPhoneNumber && model[key]) model[key] = formatPhoneNumber(field, String(model[key]));
    const isAmountText = type === 'number' && typeof model[key] === 'string';
    if (isAmountText) model[key] = normalizeAmount(model[key]);
    const isMultiSelect = type === 'dropdown' && props['multiple'];
    if (isMultiSelect) model[key] ??= null;
    const needsOptionValue = type === 'picker' || type === 'radiobtn';
    if (needsOptionValue) model[key] = getOptionValue(model[key]);
    if (type === 'calendar') model[key] = model[key]?.toISOString();
  }
  return model;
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

/** Returns the current value of a field property such as `disabled`, which can depend on a condition. */
function getPropValue({ expressions, props }: DataField, name: string, model: Model, formState: FormState): unknown {
  const expression = expressions?.[`props.${name}`] as ((formlyField: FormField) => unknown) | undefined;
  return expression ? expression({ model, options: { formState } }) : props[name];
}

/** Enables required fields that the account cannot prefill, so that the user can fill them in. */
export function unlockMissingAccountFields(definition: FormDefinition, accountFields: string[]) {
  for (const field of getDataFields(definition)) if (accountFields.includes(field.key)) unlockIfMissing(field);
}

/**
 * Enables a required field if the account has no value for it. The field becomes optional if the stored request has no
 * value either.
 */
function unlockIfMissing(field: DataField) {
  // Keeps a copy of the original conditions, because Formly overwrites the properties of the field.
  const originalField = { ...field, expressions: { ...field.expressions }, props: { ...field.props } };
  const isOriginally = (prop: 'disabled' | 'readonly' | 'required', { model, options }: FormField) =>
    !!getPropValue(originalField, prop, model, options!.formState);
  const isUnlocked = (formlyField: FormField) =>
    canFillInMissingValue(originalField, formlyField.options!.formState) && isOriginally('required', formlyField);
  const canStayEmpty = (formlyField: FormField) =>
    isMissingInStoredRequest(originalField.props) && isUnlocked(formlyField);

  const expressions = field.expressions!;
  expressions['props.disabled'] = (formlyField: FormField) =>
    isOriginally('disabled', formlyField) && !isUnlocked(formlyField);
  expressions['props.readonly'] = (formlyField: FormField) =>
    isOriginally('readonly', formlyField) && !isUnlocked(formlyField);
  expressions['props.required'] = (formlyField: FormField) =>
    isOriginally('required', formlyField) && !canStayEmpty(formlyField);
}

/**
 * Whether the user may fill in a field that the account cannot prefill. The user can change a stored value only in a
 * correction.
 */
function canFillInMissingValue({ key, props }: DataField, formState: FormState): boolean {
  const { viewForm, signedIn, known, returnForCorrection } = formState;
  const isMissingInAccount = signedIn && !viewForm && !(key in known);
  const canChangeStoredValue = returnForCorrection || !hasValue(props.storedValue);
  return isMissingInAccount && canChangeStoredValue;
}

/** Disables the fields with the personal data of the colleague who submitted the request, and hides empty ones. */
export function lockColleagueFields(definition: FormDefinition, keys: string[]) {
  for (const { key, expressions } of getDataFields(definition).filter((field) => keys.includes(field.key))) {
    const originalHide = expressions!.hide as ((formlyField: FormField) => boolean) | undefined;
    expressions!.hide = (formlyField: FormField) => !hasValue(formlyField.model[key]) || !!originalHide?.(formlyField);
    expressions!['props.disabled'] = () => true;
    expressions!['props.required'] = () => false;
  }
}

/**
 * Returns the keys of date fields whose date has become too early. Ignores disabled fields and unchanged dates of a
 * stored request.
 */
export const findPastDates = (definition: FormDefinition, model: Model, formState: FormState): string[] =>
  getDataFields(definition)
    .filter((field) => hasPastDate(field, model, formState))
    .map(({ key }) => key);

/** Whether the field contains a date that was valid before, but is now earlier than the minimum date. */
function hasPastDate(field: DataField, model: Model, formState: FormState): boolean {
  const { key, type, props } = field;
  const date = model[key];
  const isDateField = type === 'calendar' && !props['timeOnly'];
  if (!isDateField || !date || isStoredDate(field, date)) return false;
  // In a stored request, only date fields with a `minDate` are checked.
  const hasMinDate = 'minDate' in props || props.storedValue === undefined;
  const isDisabled = getPropValue(field, 'disabled', model, formState);
  if (!hasMinDate || isDisabled) return false;
  const minDate = toUaeNoon(getMinDate({ ...field, model, options: { formState } }));
  // If the field allows past dates, its date cannot become outdated.
  const allowsPastDates = minDate < toUaeNoon(new Date());
  if (allowsPastDates) return false;
  const isAllowed = toUaeNoon(date) >= minDate && isValidValue(field, date);
  return !isAllowed;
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
