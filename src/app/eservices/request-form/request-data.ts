import { toUaeNoon } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import { hasThreeDecimals, normalizeAmount, removeWhitespace, toEnglishDigits } from '../../common/input-normalization';
import { RequestStatusOptions } from '../../common/request-status';
import { getOptionValue, hasValue, OptionLists, withCurrentLabels } from '../../forms/option-lists.service';
import { getMinDate } from '../../forms/dates';
import { DataField, FormDefinition, FormField, FormState, getDataFields, Model } from '../../forms/form-definition';
import { AttachmentEntry, getAttachmentIds, isNewAttachment, isPreviousAttachment } from '../../forms/form.service';
import { formatPhoneNumber, isStoredDate, isValidValue } from '../../forms/validators';
import type { StoredRequest } from './request-config';

/** Converts an ID to lower case, because the API returns the same ID in lower or upper case. */
export const normalizeId = (id?: unknown) => String(id ?? '').toLowerCase();

const isFileField = ({ type }: DataField) => type === 'file' || type === 'fileDate';

/** Returns the file fields of a form in the order in which their files are submitted. */
export const getFileFields = (definition: FormDefinition): DataField[] =>
  getDataFields(definition)
    .filter((field) => isFileField(field) && !field.props['submitSeparately'])
    .sort((first, second) => (first.props['submitOrder'] ?? 0) - (second.props['submitOrder'] ?? 0));

/** Returns the values of the selected options, or an empty list if none is selected. */
const getOptionValues = (options: unknown) => [options].flat().filter(hasValue).map(getOptionValue);

/** Returns the function that converts the value of a field for the request body. */
function getFieldSerializer({ type, props }: DataField): ((value: never) => unknown) | undefined {
  if (props['serialize']) return props['serialize'];
  if (type === 'dropdown') return props['multiple'] ? getOptionValues : getOptionValue;
  if (type === 'calendar') return toUaeNoon;
  if (type === 'inputmask')
    return (value: unknown) => (typeof value === 'string' ? toEnglishDigits(removeWhitespace(value)) : value);
  return undefined;
}

/** Whether the field belongs to a stored request that has no value for it. */
const isMissingInStoredRequest = ({ storedValue }: DataField['props']) =>
  storedValue !== undefined && !hasValue(storedValue);

/**
 * Returns the form data of a correction. Leaves out fields that were empty from the start, because the department may
 * have added their values.
 */
export function omitFieldsThatStayedEmpty(definition: FormDefinition, model: Model, initialModel: Model): Model {
  const result = { ...model };
  const emptyFields = getDataFields(definition).filter(({ key }) => (model[key] ?? '') === '');
  for (const { key, props } of emptyFields) {
    // The form data can start with null although the stored request has a value.
    const initialValue = initialModel[key] === null ? props.storedValue : initialModel[key];
    const wasEmpty = !hasValue(initialValue);
    const clearedValue = props['multiple'] ? [] : null;
    if (wasEmpty) result[key] = undefined;
    else result[key] ??= clearedValue;
  }
  return result;
}

/** Whether the files of a field are not submitted because the field is hidden. */
const isHiddenFileField = (field: DataField) => isFileField(field) && field.hide && !field.props['submitWhenHidden'];

/**
 * Converts form data into a request body. The files of hidden fields are left out. If the request is already stored in
 * the back office, an empty list replaces them there.
 */
export function createRequestBody(definition: FormDefinition, model: Model, isStored = false): Model {
  const body: Model = { ...model };
  for (const field of getDataFields(definition)) {
    const { key, hide, props } = field;
    const serialize = getFieldSerializer(field);
    // Without a selected option, a visible dropdown for several options submits an empty list instead of null.
    const isEmptyMultiSelect = serialize === getOptionValues && model[key] === null && !hide;
    const needsConversion = model[key] || isEmptyMultiSelect;
    if (serialize && needsConversion) body[key] = serialize(model[key] as never);
    if (isHiddenFileField(field)) body[key] = isStored && !props['submitSeparately'] ? [] : undefined;
  }
  const fileFields = getFileFields(definition);
  return fileFields.length ? { ...body, ...getDocumentIds(fileFields, model) } : body;
}

/** Returns the IDs of all files to submit: new ones, and those that belong to a previous permit. */
function getDocumentIds(fileFields: DataField[], model: Model) {
  const visibleFields = fileFields.filter((field) => !isHiddenFileField(field));
  const entries: AttachmentEntry[] = visibleFields.flatMap(({ key }) => model[key] ?? []);
  return {
    documents: getAttachmentIds(entries, isNewAttachment),
    previousDocuments: getAttachmentIds(entries, isPreviousAttachment),
  };
}

/**
 * Converts a stored request into form data. A missing list becomes null, because Formly would replace undefined with an
 * empty list.
 */
export function createFormModel(definition: FormDefinition, storedRequest: StoredRequest): Model {
  const model: Model = { ...storedRequest };
  for (const field of getDataFields(definition)) {
    const { key, type, props } = field;
    if (props.isPhoneNumber && model[key]) model[key] = formatPhoneNumber(field, String(model[key]));
    if (type === 'number' && typeof model[key] === 'string' && !hasThreeDecimals(model[key]))
      model[key] = normalizeAmount(model[key]);
    if (type === 'dropdown' && props['multiple']) model[key] ??= null;
    if (type === 'picker' || type === 'radiobtn') model[key] = getOptionValue(model[key]);
    if (type === 'calendar') model[key] = model[key]?.toISOString();
  }
  return model;
}

/** Returns the date on which the request was submitted, if the record contains it. */
export function getSubmissionDate(storedRequest?: StoredRequest): Date | undefined {
  const { createdOn, creationDate, submissionDate, date } = { ...storedRequest } as Record<string, Date | undefined>;
  return createdOn ?? creationDate ?? submissionDate ?? date;
}

/** Returns the label of the request's status. Some records contain only a status code. */
export function getStatusLabel({ statusReason, status, statusCode }: StoredRequest, language: string | null) {
  const labelledStatus = [statusReason, status, statusCode].find((value): value is OptionItem => !!Object(value).label);
  if (labelledStatus) return labelledStatus.label;
  const statusOptions = RequestStatusOptions[language === 'en' ? 'en' : 'ar'];
  return statusOptions.find(({ value }) => value === String(statusCode))?.label;
}

/** Returns the value of a field property. If the property has an expression, evaluates it. */
function getPropValue({ expressions, props }: DataField, name: string, model: Model, formState: FormState): unknown {
  const expression = expressions?.[`props.${name}`] as ((formlyField: FormField) => unknown) | undefined;
  return expression ? expression({ model, options: { formState } }) : props[name];
}

/** Enables disabled fields that are required, but that the account cannot prefill because it lacks the value. */
export function unlockMissingAccountFields(definition: FormDefinition, accountFields: string[]) {
  for (const field of getDataFields(definition)) if (accountFields.includes(field.key)) unlockIfMissing(field);
}

/**
 * Replaces the conditions of a field, so that the user can fill it in if it is required but the account lacks its
 * value. If the stored request lacks the value, too, the field can also stay empty.
 */
function unlockIfMissing(field: DataField) {
  // Formly writes the results of the new conditions into the field, so they must use a copy of it.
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

/** Whether the account lacks the value of a field, and the user may change the value of the stored request. */
function canFillInMissingValue({ key, props }: DataField, formState: FormState): boolean {
  const { viewForm, signedIn, known, returnForCorrection } = formState;
  const isMissingInAccount = signedIn && !viewForm && !(key in known);
  const canChangeStoredValue = returnForCorrection || !hasValue(props.storedValue);
  return isMissingInAccount && canChangeStoredValue;
}

/** Disables the fields with the personal data of the colleague who submitted the request, and hides the empty ones. */
export function lockColleagueFields(definition: FormDefinition, keys: string[]) {
  for (const { key, expressions } of getDataFields(definition).filter((field) => keys.includes(field.key))) {
    const originalHide = expressions!.hide as ((formlyField: FormField) => boolean) | undefined;
    expressions!.hide = (formlyField: FormField) => !hasValue(formlyField.model[key]) || !!originalHide?.(formlyField);
    expressions!['props.disabled'] = () => true;
    expressions!['props.required'] = () => false;
  }
}

/**
 * Returns the keys of date fields whose date is earlier than the field now allows. Ignores disabled fields and
 * unchanged dates of a stored request.
 */
export const findPastDates = (definition: FormDefinition, model: Model, formState: FormState): string[] =>
  getDataFields(definition)
    .filter((field) => hasPastDate(field, model, formState))
    .map(({ key }) => key);

function hasPastDate(field: DataField, model: Model, formState: FormState): boolean {
  const { key, type, props } = field;
  const date = model[key];
  const isDateField = type === 'calendar' && !props['timeOnly'];
  if (!isDateField || !date || isStoredDate(field, date)) return false;
  const hasMinDate = 'minDate' in props || props.storedValue === undefined;
  const isDisabled = getPropValue(field, 'disabled', model, formState);
  if (!hasMinDate || isDisabled) return false;
  const minDate = toUaeNoon(getMinDate({ ...field, model, options: { formState } }));
  // A date can only become too early if the field allows no dates before today.
  const allowsPastDates = minDate < toUaeNoon(new Date());
  if (allowsPastDates) return false;
  const isAllowed = toUaeNoon(date) >= minDate && isValidValue(field, date);
  return !isAllowed;
}

/**
 * Returns a text that is the same for equal values. Ignores the order of lists and properties, and texts that depend on
 * the language.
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
 * Translates the selected options in the form data. Rows are changed in place, because other code compares them by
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
