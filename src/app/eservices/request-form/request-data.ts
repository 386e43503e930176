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

/** The attachments of a request, in the order in which they are sent: that of the form unless a field names its place. */
export const getFileFields = (definition: FormDefinition): DataField[] =>
  getDataFields(definition)
    .filter((field) => isFileField(field) && !field.props['submitSeparately'])
    .sort((one, other) => (one.props['submitOrder'] ?? 0) - (other.props['submitOrder'] ?? 0));

/** A list whose choices were all taken back, or never made, is sent as an empty one. */
const getOptionValues = (options: unknown) => [options].flat().filter(hasValue).map(getOptionValue);

/** How a value leaves the app, by the type of its field. */
function getSerializer({ type, props }: DataField): ((value: never) => unknown) | undefined {
  if (props['serialize']) return props['serialize'];
  if (type === 'dropdown') return props['multiple'] ? getOptionValues : getOptionValue;
  if (type === 'calendar') return toUaeNoon;
  if (type === 'inputmask')
    return (value: unknown) => (typeof value === 'string' ? toEnglishDigits(removeWhitespace(value)) : value);
  return undefined;
}

/** Whether there is a record, and it holds nothing here. */
const isMissingInStoredRequest = ({ storedValue }: DataField['props']) =>
  storedValue !== undefined && !hasValue(storedValue);

/**
 * Returns the form data of a correction. Fields that were empty from the start are left out, because the department may
 * have their values. Fields that the user has emptied are sent as null or as an empty list.
 */
export function omitUnchangedEmptyFields(definition: FormDefinition, model: Model, initialModel: Model): Model {
  const result = { ...model };
  const emptyFields = getDataFields(definition).filter(({ key }) => (model[key] ?? '') === '');
  for (const { key, props } of emptyFields) {
    // The form may have started with null although the record has a value.
    const initialValue = initialModel[key] === null ? props.storedValue : initialModel[key];
    const wasEmpty = !hasValue(initialValue);
    if (wasEmpty) result[key] = undefined;
    else result[key] ??= props['multiple'] ? [] : null;
  }
  return result;
}

/** Whether the files of a field are left out of the request, because the field is hidden. */
const isHiddenFileField = (field: DataField) => isFileField(field) && field.hide && !field.props['submitWhenHidden'];

/**
 * Returns the request body for the form data. Each value is serialized for the type of its field, and files are listed by
 * their IDs. With `isStored`, hidden file fields are sent as empty lists.
 */
export function createRequestBody(definition: FormDefinition, model: Model, isStored = false): Model {
  const body: Model = { ...model };
  for (const field of getDataFields(definition)) {
    const { key, hide, props } = field;
    const serialize = getSerializer(field);
    const isEmptyList = serialize === getOptionValues && model[key] === null && !hide;
    if (serialize && (model[key] || isEmptyList)) body[key] = serialize(model[key] as never);
    if (isHiddenFileField(field)) body[key] = isStored && !props['submitSeparately'] ? [] : undefined;
  }
  const fileFields = getFileFields(definition);
  if (!fileFields.length) return body;
  const visibleFileFields = fileFields.filter((field) => !isHiddenFileField(field));
  const entries: AttachmentEntry[] = visibleFileFields.flatMap(({ key }) => model[key] ?? []);
  body['documents'] = getAttachmentIds(entries, isNewAttachment);
  body['previousDocuments'] = getAttachmentIds(entries, isPreviousAttachment);
  return body;
}

/**
 * The model that shows a stored request: choices, dates and numbers in the form in which their fields hold
 * them. A list that the request lacks is null: of nothing, the field would make an empty one.
 */
export function createFormModel(definition: FormDefinition, stored: StoredRequest): Model {
  const model: Model = { ...stored };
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

/** The day on which a request was sent, if its record tells. */
export function getSubmissionDate(stored?: StoredRequest): Date | undefined {
  const { createdOn, creationDate, submissionDate, date } = { ...stored } as Record<string, Date | undefined>;
  return createdOn ?? creationDate ?? submissionDate ?? date;
}

/** Returns the label of a request's status. Some records contain the label, others only a status code. */
export function getStatusLabel({ statusReason, status, statusCode }: StoredRequest, language: string | null) {
  const labelledStatus = [statusReason, status, statusCode].find((value): value is OptionItem => !!Object(value).label);
  if (labelledStatus) return labelledStatus.label;
  const statusOptions = RequestStatusOptions[language === 'en' ? 'en' : 'ar'];
  return statusOptions.find(({ value }) => value === String(statusCode))?.label;
}

/** What an option of a field comes to, where it depends on the form. */
function getPropValue({ expressions, props }: DataField, name: string, model: Model, formState: FormState): unknown {
  const expression = expressions?.[`props.${name}`] as ((formlyField: FormField) => unknown) | undefined;
  return expression ? expression({ model, options: { formState } }) : props[name];
}

/**
 * Enables required fields that the account should fill in but cannot, because it lacks the value. Fields with a value from a
 * permit stay disabled.
 */
export function unlockMissingAccountFields(definition: FormDefinition, accountFields: string[]) {
  for (const field of getDataFields(definition)) if (accountFields.includes(field.key)) unlockIfMissing(field);
}

function unlockIfMissing(field: DataField) {
  // Formly writes the results of the expressions below into the properties of the field, so the original ones are copied.
  const originalField = { ...field, expressions: { ...field.expressions }, props: { ...field.props } };
  const isOriginally = (prop: string, { model, options }: FormField) =>
    !!getPropValue(originalField, prop, model, options!.formState);
  const shouldUnlock = (formlyField: FormField) => {
    const { viewForm, signedIn, known, returnForCorrection } = formlyField.options!.formState;
    const isMissingInAccount = signedIn && !viewForm && !(field.key in known);
    const canChangeValue = returnForCorrection || !hasValue(originalField.props.storedValue);
    return isMissingInAccount && canChangeValue && isOriginally('required', formlyField);
  };
  const expressions = field.expressions!;
  for (const prop of ['disabled', 'readonly'])
    expressions[`props.${prop}`] = (formlyField: FormField) =>
      isOriginally(prop, formlyField) && !shouldUnlock(formlyField);
  expressions['props.required'] = (formlyField: FormField) => {
    const mayStayEmpty = isMissingInStoredRequest(originalField.props) && shouldUnlock(formlyField);
    return isOriginally('required', formlyField) && !mayStayEmpty;
  };
}

/** What a request tells of a colleague who has sent it stays as it is. Where it tells nothing, nobody is asked. */
export function lockSenderFields(definition: FormDefinition, keys: string[]) {
  for (const { key, expressions } of getDataFields(definition).filter((field) => keys.includes(field.key))) {
    const originalHide = expressions!.hide as ((formlyField: FormField) => boolean) | undefined;
    expressions!.hide = (formlyField: FormField) => !hasValue(formlyField.model[key]) || !!originalHide?.(formlyField);
    expressions!['props.disabled'] = () => true;
    expressions!['props.required'] = () => false;
  }
}

/**
 * Returns the keys of the date fields whose date has become too early, such as a start date that must be in the future.
 * Disabled fields and unchanged dates of a stored request are left out.
 */
export const findPastDates = (definition: FormDefinition, model: Model, formState: FormState): string[] =>
  getDataFields(definition)
    .filter((field) => hasPastDate(field, model, formState))
    .map(({ key }) => key);

function hasPastDate(field: DataField, model: Model, formState: FormState): boolean {
  const { key, type, props } = field;
  const date = model[key];
  if (type !== 'calendar' || props['timeOnly'] || !date) return false;
  const hasMinDate = 'minDate' in props || props.storedValue === undefined;
  if (!hasMinDate || isStoredDate(field, date)) return false;
  if (getPropValue(field, 'disabled', model, formState)) return false;
  const minDate = toUaeNoon(getMinDate({ ...field, model, options: { formState } }));
  const needsFutureDate = minDate >= toUaeNoon(new Date());
  if (!needsFutureDate) return false;
  const isAllowed = toUaeNoon(date) >= minDate && isValidValue(field, date);
  return !isAllowed;
}
/**
 * What tells a value from a newer one. Choices go by their values and files by their identifiers: names and addresses
 * change with the language. Lists, and the members of a record, may come in any order.
 */
export function getComparisonKey(value: unknown): string {
  if (value instanceof Date) return value.toISOString();
  if (Array.isArray(value)) return value.length ? JSON.stringify(value.map(getComparisonKey).sort()) : '';
  if (typeof value !== 'object' || !value) return String(value ?? '');
  const record = value as Model;
  if ('downloadUrl' in record || 'fileName' in record) return String(record['guid'] ?? record['id']);
  if ('label' in record || 'value' in record) return String(record['value'] ?? '');
  const keys = Object.keys(record).sort();
  return JSON.stringify(keys.map((name) => [name, getComparisonKey(record[name])]));
}

/** Returns the form data with the option labels of the new lists. Rows stay the same objects, because the page compares them. */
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
