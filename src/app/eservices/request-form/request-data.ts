import { noonOf } from '../../api/core/clock';
import { OptionItem } from '../../api/shared';
import { hasThreeDecimals, inEnglishDigits, plainAmount, withoutBlanks } from '../../common/entries';
import { RequestStatusOptions } from '../../common/request-status';
import { ChoiceLists, isMade, renamed, valueOf } from '../../forms/choice-lists.service';
import { firstDay } from '../../forms/dates';
import { DataField, Definition, fieldsOf, FormField, FormState, Model } from '../../forms/definition';
import { AttachmentEntry, identifiersOf, isCarriedOver, isOfRequest } from '../../forms/form.service';
import { isInTime, passes, telephoneFor } from '../../forms/validators';
import type { StoredRequest } from './request-declaration';

const holdsFiles = ({ type }: DataField) => type === 'file' || type === 'fileDate';

/** The attachments of a request, in the order in which they are sent: that of the form unless a field names its place. */
export const fileFieldsOf = (definition: Definition): DataField[] =>
  fieldsOf(definition)
    .filter((field) => holdsFiles(field) && !field.props['apart'])
    .sort((one, other) => (one.props['place'] ?? 0) - (other.props['place'] ?? 0));

/** A list whose choices were all taken back, or never made, is sent as an empty one. */
const valuesOf = (choices: unknown) => [choices].flat().filter(isMade).map(valueOf);

/** How a value leaves the app, by the type of its field. */
function sentForm({ type, props }: DataField): ((value: never) => unknown) | undefined {
  if (props['sent']) return props['sent'];
  if (type === 'dropdown') return props['multiple'] ? valuesOf : valueOf;
  if (type === 'calendar') return noonOf;
  if (type === 'inputmask')
    return (value: unknown) => (typeof value === 'string' ? inEnglishDigits(withoutBlanks(value)) : value);
  return undefined;
}

/** Whether there is a record, and it holds nothing here. */
const isLacking = ({ held }: DataField['props']) => held !== undefined && !isMade(held);

/**
 * A returned request says nothing of what its form lacked from the start and nobody has filled in since: the department may
 * know it all the same. What the form has given up, such as with a changed choice, is taken back, and so is what the record
 * holds and the form was drawn with null.
 */
export function withoutGaps(definition: Definition, model: Model, drawn: Model): Model {
  const changed = { ...model };
  for (const { key, props } of fieldsOf(definition).filter(({ key }) => (model[key] ?? '') === '')) {
    if (!isMade(drawn[key] === null ? props.held : drawn[key])) changed[key] = undefined;
    else changed[key] ??= props['multiple'] ? [] : null;
  }
  return changed;
}

/**
 * What is sent of a model: a copy, in which every field has the form of its type. Files go by their identifiers, those
 * that were carried over from an earlier permit apart from the others. Those of hidden fields stay behind: a new request
 * does not name their kinds, a stored one gives them back empty.
 */
export function bodyOf(definition: Definition, model: Model, isStored = false): Model {
  const body: Model = { ...model };
  for (const field of fieldsOf(definition)) {
    const { key, hide, props } = field;
    const form = sentForm(field);
    const isEmptyList = form === valuesOf && model[key] === null && !hide;
    if (form && (model[key] || isEmptyList)) body[key] = form(model[key] as never);
    if (hide && holdsFiles(field) && !props['sentHidden']) body[key] = isStored && !props['apart'] ? [] : undefined;
  }
  const fileFields = fileFieldsOf(definition);
  if (!fileFields.length) return body;
  const entries: AttachmentEntry[] = fileFields
    .filter(({ hide, props }) => !hide || props['sentHidden'])
    .flatMap(({ key }) => model[key] ?? []);
  body['documents'] = identifiersOf(entries, isOfRequest);
  body['previousDocuments'] = identifiersOf(entries, isCarriedOver);
  return body;
}

/**
 * The model that shows a stored request: choices, dates and numbers in the form in which their fields hold
 * them. A list that the request lacks is null: of nothing, the field would make an empty one.
 */
export function modelOf(definition: Definition, stored: StoredRequest): Model {
  const model: Model = { ...stored };
  for (const field of fieldsOf(definition)) {
    const { key, type, props } = field;
    if (props.telephone && model[key]) model[key] = telephoneFor(field, String(model[key]));
    if (type === 'number' && typeof model[key] === 'string' && !hasThreeDecimals(model[key]))
      model[key] = plainAmount(model[key]);
    if (type === 'dropdown' && props['multiple']) model[key] ??= null;
    if (type === 'picker' || type === 'radiobtn') model[key] = valueOf(model[key]);
    if (type === 'calendar') model[key] = model[key]?.toISOString();
  }
  return model;
}

/** The day on which a request was sent, if its record tells. */
export function dayOf(stored?: StoredRequest): Date | undefined {
  const { createdOn, creationDate, submissionDate, date } = { ...stored } as Record<string, Date | undefined>;
  return createdOn ?? creationDate ?? submissionDate ?? date;
}

/** What the state of a request is called. Some records name it, others only give its code. */
export function statusOf({ statusReason, status, statusCode }: StoredRequest, language: string | null) {
  const named = [statusReason, status, statusCode].find((state): state is OptionItem => !!Object(state).label);
  const states = RequestStatusOptions[language === 'en' ? 'en' : 'ar'];
  return (named ?? states.find(({ value }) => value === String(statusCode)))?.label;
}

/** What an option of a field comes to, where it depends on the form. */
function optionOf({ expressions, props }: DataField, name: string, model: Model, formState: FormState): unknown {
  const condition = expressions?.[`props.${name}`] as ((of: FormField) => unknown) | undefined;
  return condition ? condition({ model, options: { formState } }) : props[name];
}

/**
 * Opens what a request cannot do without and the account should tell, but does not, though its definition locks it. In a
 * returned request the person can change what its record shows; what a permit says stays locked. What a record lacks may
 * stay empty.
 */
export function openGaps(definition: Definition, accountFields: string[]) {
  for (const { expressions, ...field } of fieldsOf(definition).filter(({ key }) => accountFields.includes(key))) {
    const own = { ...field, expressions: { ...expressions }, props: { ...field.props } };
    const { held } = own.props;
    const says = (name: string, { model, options }: FormField) => !!optionOf(own, name, model, options!.formState);
    const isGap = (of: FormField) => {
      const { viewForm, signedIn, known, returnForCorrection } = of.options!.formState;
      const isUnfilled = signedIn && !viewForm && !(field.key in known);
      return isUnfilled && (returnForCorrection || !isMade(held)) && says('required', of);
    };
    for (const lock of ['disabled', 'readonly'])
      expressions![`props.${lock}`] = (of: FormField) => says(lock, of) && !isGap(of);
    expressions!['props.required'] = (of: FormField) => says('required', of) && !(isLacking(own.props) && isGap(of));
  }
}

/** What a request tells of a colleague who has sent it stays as it is. Where it tells nothing, nobody is asked. */
export function keepTold(definition: Definition, keys: string[]) {
  for (const { key, expressions } of fieldsOf(definition).filter((field) => keys.includes(field.key))) {
    const former = expressions!.hide as ((of: FormField) => boolean) | undefined;
    expressions!.hide = (of: FormField) => !isMade(of.model[key]) || !!former?.(of);
    expressions!['props.disabled'] = () => true;
    expressions!['props.required'] = () => false;
  }
}

/**
 * The days that come too early by now for the first one that their field takes: the one that it names, such as tomorrow, or
 * today in a new request. Locked fields keep what they hold, and a day that was in time stays until somebody changes it.
 */
export const passedDays = (definition: Definition, model: Model, formState: FormState): string[] =>
  fieldsOf(definition)
    .filter((field) => {
      const { key, type, props } = field;
      const day = model[key];
      const isAsked = 'minDate' in props || props.held === undefined;
      if (type !== 'calendar' || props['timeOnly'] || !day || !isAsked || isInTime(field, day)) return false;
      if (optionOf(field, 'disabled', model, formState)) return false;
      const first = noonOf(firstDay({ ...field, model, options: { formState } }));
      return first >= noonOf(new Date()) && !(noonOf(day) >= first && passes(field, day));
    })
    .map(({ key }) => key);

/**
 * What tells a value from a newer one. Choices go by their values and files by their identifiers: names and addresses
 * change with the language. Lists, and the members of a record, may come in any order.
 */
export function signOf(value: unknown): string {
  if (value instanceof Date) return value.toISOString();
  if (Array.isArray(value)) return value.length ? JSON.stringify(value.map(signOf).sort()) : '';
  if (typeof value !== 'object' || !value) return String(value ?? '');
  const record = value as Model;
  if ('downloadUrl' in record || 'fileName' in record) return String(record['guid'] ?? record['id']);
  if ('label' in record || 'value' in record) return String(record['value'] ?? '');
  const names = Object.keys(record).sort();
  return JSON.stringify(names.map((name) => [name, signOf(record[name])]));
}

/** A model in the words of newer lists. The rows that it holds stay the same rows. */
export function reworded(model: Model, lists: ChoiceLists): Model {
  const reword = (record: Model) => {
    for (const [key, list] of Object.entries(lists)) if (record?.[key]) record[key] = renamed(record[key], list);
    return record;
  };
  const rows = Object.entries(model).filter(([key, value]) => !lists[key] && Array.isArray(value));
  return reword({ ...model, ...Object.fromEntries(rows.map(([key, value]) => [key, value.map(reword)])) });
}
