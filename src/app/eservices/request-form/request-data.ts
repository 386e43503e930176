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
 * A returned request says nothing of what its form lacked from the start and nobody has filled in since: the department may
 * know it all the same. What the form has given up, such as with a changed choice, is taken back, and so is what the record
 * holds and the form was drawn with null.
 */
export function omitUnchangedEmptyFields(definition: FormDefinition, model: Model, initialModel: Model): Model {
  const result = { ...model };
  for (const { key, props } of getDataFields(definition).filter(({ key }) => (model[key] ?? '') === '')) {
    if (!hasValue(initialModel[key] === null ? props.storedValue : initialModel[key])) result[key] = undefined;
    else result[key] ??= props['multiple'] ? [] : null;
  }
  return result;
}

/**
 * What is sent of a model: a copy, in which every field has the form of its type. Files go by their identifiers, those
 * that were carried over from an earlier permit apart from the others. Those of hidden fields stay behind: a new request
 * does not name their kinds, a stored one gives them back empty.
 */
export function createRequestBody(definition: FormDefinition, model: Model, isStored = false): Model {
  const body: Model = { ...model };
  for (const field of getDataFields(definition)) {
    const { key, hide, props } = field;
    const serialize = getSerializer(field);
    const isEmptyList = serialize === getOptionValues && model[key] === null && !hide;
    if (serialize && (model[key] || isEmptyList)) body[key] = serialize(model[key] as never);
    if (hide && isFileField(field) && !props['submitWhenHidden'])
      body[key] = isStored && !props['submitSeparately'] ? [] : undefined;
  }
  const fileFields = getFileFields(definition);
  if (!fileFields.length) return body;
  const entries: AttachmentEntry[] = fileFields
    .filter(({ hide, props }) => !hide || props['submitWhenHidden'])
    .flatMap(({ key }) => model[key] ?? []);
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

/** What the state of a request is called. Some records name it, others only give its code. */
export function getStatusLabel({ statusReason, status, statusCode }: StoredRequest, language: string | null) {
  const labelledStatus = [statusReason, status, statusCode].find((state): state is OptionItem => !!Object(state).label);
  const statusOptions = RequestStatusOptions[language === 'en' ? 'en' : 'ar'];
  return (labelledStatus ?? statusOptions.find(({ value }) => value === String(statusCode)))?.label;
}

/** What an option of a field comes to, where it depends on the form. */
function getPropValue({ expressions, props }: DataField, name: string, model: Model, formState: FormState): unknown {
  const expression = expressions?.[`props.${name}`] as ((formlyField: FormField) => unknown) | undefined;
  return expression ? expression({ model, options: { formState } }) : props[name];
}

/**
 * Opens what a request cannot do without and the account should tell, but does not, though its definition locks it. In a
 * returned request the person can change what its record shows; what a permit says stays locked. What a record lacks may
 * stay empty.
 */
export function unlockMissingAccountFields(definition: FormDefinition, accountFields: string[]) {
  for (const { expressions, ...field } of getDataFields(definition).filter(({ key }) => accountFields.includes(key))) {
    const originalField = { ...field, expressions: { ...expressions }, props: { ...field.props } };
    const { storedValue } = originalField.props;
    const isOriginally = (name: string, { model, options }: FormField) =>
      !!getPropValue(originalField, name, model, options!.formState);
    const shouldUnlock = (formlyField: FormField) => {
      const { viewForm, signedIn, known, returnForCorrection } = formlyField.options!.formState;
      const isNotPrefilled = signedIn && !viewForm && !(field.key in known);
      return isNotPrefilled && (returnForCorrection || !hasValue(storedValue)) && isOriginally('required', formlyField);
    };
    for (const prop of ['disabled', 'readonly'])
      expressions![`props.${prop}`] = (formlyField: FormField) =>
        isOriginally(prop, formlyField) && !shouldUnlock(formlyField);
    expressions!['props.required'] = (formlyField: FormField) =>
      isOriginally('required', formlyField) &&
      !(isMissingInStoredRequest(originalField.props) && shouldUnlock(formlyField));
  }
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
 * The days that come too early by now for the first one that their field takes: the one that it names, such as tomorrow, or
 * today in a new request. Locked fields keep what they hold, and a day that was in time stays until somebody changes it.
 */
export const findPastDates = (definition: FormDefinition, model: Model, formState: FormState): string[] =>
  getDataFields(definition)
    .filter((field) => {
      const { key, type, props } = field;
      const date = model[key];
      const hasMinDate = 'minDate' in props || props.storedValue === undefined;
      if (type !== 'calendar' || props['timeOnly'] || !date || !hasMinDate || isStoredDate(field, date)) return false;
      if (getPropValue(field, 'disabled', model, formState)) return false;
      const minDate = toUaeNoon(getMinDate({ ...field, model, options: { formState } }));
      return minDate >= toUaeNoon(new Date()) && !(toUaeNoon(date) >= minDate && isValidValue(field, date));
    })
    .map(({ key }) => key);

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

/** A model in the words of newer lists. The rows that it holds stay the same rows. */
export function translateOptions(model: Model, lists: OptionLists): Model {
  const translateRecord = (record: Model) => {
    for (const [key, list] of Object.entries(lists))
      if (record?.[key]) record[key] = withCurrentLabels(record[key], list);
    return record;
  };
  const rows = Object.entries(model).filter(([key, value]) => !lists[key] && Array.isArray(value));
  return translateRecord({
    ...model,
    ...Object.fromEntries(rows.map(([key, value]) => [key, value.map(translateRecord)])),
  });
}
