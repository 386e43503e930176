import { FormlyFieldConfig } from '@ngx-formly/core';
import type { OptionItem } from '../api/shared';
import type { HijriDate } from '../common/hijri';
import { isMade, type ListSource } from './choice-lists.service';
import { clockText, shortClockText } from './dates';
import type { AttachmentEntry } from './form.service';
import { errorPath, FieldValidator, GroupValidator } from './validators';

/**
 * The words in which a page writes its form.
 *
 *     export const newDefinition = (): Definition => [
 *       row([
 *         text('questionerName', 'forms.labels.questionerName', {
 *           validators: ['enterAtLeastOneLetter'],
 *           disabled: (state) => !state.anonymous,
 *         }),
 *         email('email', 'forms.labels.email'),
 *         pickList('country', 'forms.labels.country', { search: true }),
 *         text('otherCountry', 'forms.labels.otherNation', when('country', OTHER)),
 *       ]),
 *       row([...aboveFiles(), files('otherdocument', 'forms.labels.otherdocument')]),
 *     ];
 *
 * A definition is a function: the kit keeps its state in the records, so every opening of a page takes fresh ones.
 * Every field is required unless it says otherwise.
 */
export type FormField = FormlyFieldConfig<FieldProps>;
export type Definition = FormField[];

/** What a field and its page tell each other, beside what its definition says. */
export interface Exchange {
  /**
   * The number of a telephone or a bank account, whose blanks and signs do not count. The definition says so; the box and
   * the page write it so.
   */
  telephone?: boolean;
  /** What a stored request holds here, or null. The page says so when it draws the form; a list keeps that on offer. */
  held?: unknown;
  /** The day of a stored request. It was in time when it was asked for, and is checked once somebody has changed it. */
  inTime?: string;
  /** Files that were chosen here, and are no longer this field's alone: they are only left out. */
  kept?: AttachmentEntry[];
  /** Reads the choices once more. It is there while they are missing, and the field does it when it is opened. */
  again?: () => Promise<unknown>;
  /** What somebody has typed for a choice, a day or a time, and the field cannot take, with the key of the reason. */
  refused?: { text: string; reason: string };
  /** The same choice was made once more: what belongs to it may be missing. */
  repeat?: () => unknown;
  /**
   * Why its files cannot be sent yet: the key of the message. The field tells, and sends again what has failed; the page asks
   * before it sends.
   */
  waits?: () => string | undefined;
}
export type FieldProps = NonNullable<FormlyFieldConfig['props']> & Exchange;

/** What a form edits, and what its page tells it: both hold whatever the definition names. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Model = Record<string, any>;
export type FormState = Model;

/** Is looked at again after every change of a field and of the form state. */
export type Condition<T = boolean> = (state: FormState, model: Model) => T;

/** The key of a field's caption, or of one that depends on the form. */
export type Caption = string | Condition<string>;

export interface FieldOptions {
  required?: boolean | Condition;
  disabled?: boolean | Condition;
  hide?: Condition;
  readonly?: boolean;
  /** What the field tells of the moment: `todayText` or `nowText`. */
  now?: (moment?: Date) => string;
  validators?: FieldValidator[];
  placeholder?: string;
  /** Stands for "{{param}}" in the caption. */
  param?: string;
  /** Marked like a required field, though the form can be sent without it: a row of a list needs it. */
  starred?: boolean;
  /** It holds something from the start: nobody has to be told that it is required. */
  hideRequiredMarker?: boolean;
  /** The caption only names the field for those who cannot see it. */
  hideLabel?: boolean;
  /** What it holds says nothing without its caption: a yes, or a code that may be anything. */
  named?: boolean;
  /** What the browser may fill in: only for what the person tells of himself. */
  autocomplete?: AutoFill;
  /** How the value is sent, where it is not in the usual form of its type: a choice goes by its value, a date as its noon. */
  sent?: (value: never) => unknown;
}

/** For choices that are sent with their names. */
export const whole = (value: unknown) => value;

export interface ChoiceOptions extends FieldOptions {
  /** Where the choices come from. */
  from?: ListSource;
  /** The choices themselves, where they are known from the start. */
  options?: OptionItem[];
  /** Is called when the user chooses something else: the value on a wheel, a date; an item, several or nothing from a list; a tick. */
  onChange?: (event: { value: unknown }) => void;
}

export interface ListOptions extends ChoiceOptions {
  search?: boolean;
  multiple?: boolean;
  /** The choice "8" excludes all others. */
  triggerDailyEvent?: boolean;
}

export interface DateOptions extends FieldOptions, Pick<ChoiceOptions, 'onChange'> {
  /**
   * Without bounds a date lies between today and fifty years from now. Those that move on with the days are functions.
   * Where a field names its first day, a renewal is asked anew for an earlier one.
   */
  minDate?: DateBound | Condition<DateBound>;
  maxDate?: DateBound | Condition<DateBound>;
  /** So many years ago an empty field opens its wheels: an adult is not born today. */
  yearsBack?: number;
  /** In the tokens DD, MM, MMMM and YYYY: how the date is shown, and which wheels choose it. */
  displayFormat?: string;
  pickerFormat?: string;
}
export type DateBound = Date | string | null | undefined;

export interface HijriDateOptions extends FieldOptions {
  minDate?: HijriDate;
  maxDate?: HijriDate;
}

export interface MapOptions extends FieldOptions {
  /** A place is searched by its name alone. */
  hideMap?: boolean;
}

export interface FilesOptions extends FieldOptions {
  types?: string[];
  multiple?: boolean;
  /** Asks for the expiry date of every file. */
  expiry?: boolean;
  /** Offers the form for a tent, which is filled by hand and uploaded again. */
  downloadLink?: boolean;
  /** Where the files stand among those that are sent, if not where the field stands in the form: 0 goes first. */
  place?: number;
  /** The request keeps its files while the form does not show them. */
  sentHidden?: boolean;
  /** The files belong to something inside the request, with which its page sends them. */
  apart?: boolean;
}

/** The types of files that a field takes where nothing else is said. */
export const DOCUMENTS = ['doc', 'docx', 'xls', 'xlsx', 'pdf'];

/** For names and other texts that digits alone cannot be. */
export const letters: FieldOptions = { validators: ['enterAtLeastOneLetter'] };

/** For what the account or the calendar tells. */
export const given: FieldOptions = { required: false, disabled: true };

/** For papers, which people may have scanned or photographed. */
export const scans: FilesOptions = { types: [...DOCUMENTS, 'png', 'jpg'] };
export const photos: FilesOptions = { types: ['png', 'jpg', 'jpeg'] };

/** The form shows a sent request, which can only be read. */
export const inPreview: Condition = (state) => state['viewForm'];

/** For the day of a request that is read back without it. */
export const givenOnce: FieldOptions = { ...given, hide: inPreview };

/** The form shows a sent request, to read or to correct it. */
export const isStored: Condition = ({ viewForm, returnForCorrection }) => viewForm || returnForCorrection;

/** Locks what only visitors fill in: the account tells it of whoever has signed in. */
export const whenSignedIn: Condition = ({ anonymous }) => !anonymous;

/** What only a new request carries: in a returned one nobody is asked for it, or could change it. */
export const onlyNew: FieldOptions = { required: (state, model) => !isStored(state, model) };
/** The same, where the account should tell it. */
export const fromAccount: FieldOptions = { disabled: true, ...onlyNew };

/** Whether a choice field holds this choice: as the whole item, as its bare value, or among several. */
export const chosen = (value: unknown, choice: string | number): boolean =>
  Array.isArray(value)
    ? value.some((item) => chosen(item, choice))
    : String((value as { value?: unknown } | null)?.value ?? value) === String(choice);

/** Hides a field until another one holds one of these choices. */
export const unless =
  (key: string, ...choices: (string | number)[]): Condition =>
  (_, model) =>
    !choices.some((choice) => chosen(model[key], choice));

/** Shows a field only while this choice is made in another one. */
export const when = (key: string, choice: string | number): { hide: Condition } => ({
  hide: (_, model) => !chosen(model[key], choice),
});

/** Closes a field until a choice is made in another one, on which its own choices depend. */
export const after = (key: string): { disabled: Condition } => ({ disabled: (_, model) => !isMade(model[key]) });

/** Functions that the field itself calls, when somebody does something or wants to know how far a date may go. */
const CALLED = /^on|^(min|max)Date$/;

/** A field of any type. Options that are conditions become expressions of the kit, the others its properties. */
export function field(type: string, key: string, label: Caption, options: FieldOptions = {}): FormField {
  const { hide, validators, now, sent, from, autocomplete, ...others } = options as ChoiceOptions;
  const props: Model = {
    ...(now && { now }),
    ...(sent && { sent }),
    ...(from && { from }),
    ...(autocomplete && { attributes: { autocomplete } }),
  };
  const expressions: FormField['expressions'] = hide ? { hide: expression(hide) } : {};
  for (const [name, value] of Object.entries({ label, translate: true, required: true, ...others })) {
    if (typeof value === 'function' && !CALLED.test(name))
      expressions[`props.${name}`] = expression(value as Condition<unknown>);
    else props[name] = value;
  }
  return {
    type,
    key,
    props,
    expressions,
    ...(validators && { validators: { validation: validators.map((name) => ({ name })) } }),
  };
}

const expression =
  <T>(condition: Condition<T>) =>
  (of: FormField) =>
    condition(of.options?.formState, of.model);

/** A function that makes fields of one type, with the options that most of them have. */
const fieldOf =
  <O extends FieldOptions>(type: string, usual: object = {}) =>
  (key: string, label: Caption, options?: O) =>
    field(type, key, label, { ...usual, ...options });

const DIGITS: FieldValidator[] = ['arabicNumebrsValidations', 'numberOnlyValidation'];
const AMOUNT: FieldValidator[] = ['checkIfNumberIsNegative', 'numberAndDotOnlyValidation'];
const SELECT = { placeholder: 'forms.placeholders.select' };

/* ------------------------------------------------------------ Typed in */

export const text = fieldOf('inputWithMaxSizeValidation');
/** A text of a sentence or two, which stays in sight as a whole. */
export const sentences = fieldOf('sentences');
export const longText = fieldOf('textareaWithMaxSizeValidation');
export const password = fieldOf('password');
export const email = fieldOf('emailMobile', { validators: ['emailValidation'] });
/** A text of digits, typed on the telephone keypad. */
export const digits = fieldOf('inputNumber', { validators: DIGITS });
/** A telephone number, however it is written. */
export const phone = fieldOf('inputNumber', { validators: DIGITS, telephone: true });
export const mobile = fieldOf('inputNumber', { validators: [...DIGITS, 'mobileValidation'], telephone: true });
export const mobileOrLandline = fieldOf('inputNumber', {
  validators: [...DIGITS, 'phonePatternValidation'],
  telephone: true,
});
/** The number of a bank account. A bank's app writes it in groups, too. */
export const accountNumber = phone;
/** A landline with the code of the country, as the charities' requests carry it. */
export const landline = fieldOf('inputNumber', { validators: [...DIGITS, 'mobile00971Validation'], telephone: true });
/** A landline as it is dialled within the country. */
export const localLandline = fieldOf('inputNumber', { validators: [...DIGITS, 'landlineValidation'], telephone: true });
/** An amount that is not below 0, however it is written. It is held as a text of digits, with a point if need be. */
export const amount = fieldOf('number', { validators: AMOUNT });
/** The same of what is counted. */
export const count = fieldOf('number', { validators: [...AMOUNT, 'checkIfDecimalNumber'] });
/** An answer that mostly is a number, but may be a range, or "6 months". */
export const figure = fieldOf('number', { validators: ['arabicNumebrsValidations', 'checkIfNumberIsNegative'] });
export const identityNumber = fieldOf('inputmask', {
  placeholder: 'xxx-xxxx-xxxxxxx-x',
  validators: ['arabicNumebrsValidations', 'invalidEmirateId'],
});

/* ------------------------------------------------------------ Chosen */

/** One choice on a wheel; the model holds its value. */
export const picker = fieldOf<ChoiceOptions>('picker', SELECT);
/** One choice or several from a page of them; the model holds the whole items. Several begin with none. */
export const pickList = (key: string, label: Caption, options?: ListOptions): FormField => ({
  ...field('dropdown', key, label, { ...SELECT, ...options }),
  ...(options?.multiple && { defaultValue: [] }),
});
/** A few choices, all in sight; the model holds the value. */
export const radios = fieldOf<ChoiceOptions>('radiobtn');
export const checkbox = fieldOf('checkbox', { validators: ['checkboxValidation'] });
/** A box that may stay empty. */
export const optionalCheckbox = fieldOf<ChoiceOptions>('checkbox', { required: false });
export const dateField = fieldOf<DateOptions>('calendar');
/** A day of the Hijri calendar; its bounds are such days too. */
export const hijriDateField = fieldOf<HijriDateOptions>('hijriCalendar');
export const timeField = fieldOf('calendar', { timeOnly: true, sent: clockText });
/** A time that is sent without its seconds, as religious events are. */
export const shortTimeField = fieldOf('calendar', { timeOnly: true, sent: shortClockText });
export const map = fieldOf<MapOptions>('googlemap', { validators: ['locationNotValid'] });

/** Attachments of one kind; the key is the name under which the back office keeps the kind. */
export function files(key: string, label: Caption, options: FilesOptions = {}): FormField {
  const { types = DOCUMENTS, multiple = true, expiry, ...others } = options;
  return field(expiry ? 'fileDate' : 'file', key, label, {
    // written from left to right in an Arabic caption too, and on one line, where nobody has to put the halves together
    param: `\u2066(${types.join(',\u00a0')})\u2069`,
    ...others,
    ...{ acceptedType: types, multiple, fileLimit: multiple ? undefined : 1, hasDate: expiry },
    ...{ entityName: (state: FormState) => state['entityName'] },
  });
}

/* ------------------------------------------------------------ Around the fields */

export interface RowOptions {
  hide?: Condition;
  /** Locks every field of the row, beside the fields' own conditions. */
  disabled?: Condition;
  /** Checks that compare two fields, wherever in the form they stand. */
  validators?: GroupValidator[];
}

/** Fields that are shown, locked or compared together. A heading at their top names them all. */
export function row(fields: FormField[], { hide, disabled, validators }: RowOptions = {}): FormField {
  return {
    fieldGroup: disabled ? fields.map((one) => locked(one, disabled)) : fields,
    ...(fields[0]?.props?.['heading'] && { wrappers: ['group'] }),
    ...hiding(hide),
    ...(validators && {
      validators: { validation: validators.map((name) => ({ name, options: { errorPath: errorPath(name) } })) },
    }),
  };
}

function locked(one: FormField, condition: Condition): FormField {
  if (one.fieldGroup) return { ...one, fieldGroup: one.fieldGroup.map((inner) => locked(inner, condition)) };
  if (!one.key) return one;
  const always = !!one.props?.disabled;
  const own = one.expressions?.['props.disabled'] as ((of: FormField) => boolean) | undefined;
  const disabled = (of: FormField) => always || !!own?.(of) || expression(condition)(of);
  return { ...one, expressions: { ...one.expressions, 'props.disabled': disabled } };
}

const hiding = (hide?: Condition) => hide && { expressions: { hide: expression(hide) } };

const caption =
  (heading?: 'h2' | 'h3') =>
  (label: string, { hide }: { hide?: Condition } = {}): FormField => ({
    type: 'caption',
    props: { label, heading, translate: true },
    ...hiding(hide),
  });

export const section = caption('h2');
/** One of several parts of a section. */
export const subsection = caption('h3');
/** What to know before files are chosen. It goes when none of those that follow can be. */
export const hint = caption();
export const rule = ({ hide }: { hide?: Condition } = {}): FormField => ({ template: '<hr>', ...hiding(hide) });
/** What stands above the attachments of a form: their title, or a line, and how large a file may be. */
export const aboveFiles = (title?: string) => [title ? section(title) : rule(), hint('forms.labels.maxFileSize')];

/** A push button. Its page may also find it by its key and set `onClick` later. */
export const button = (key: string, label: string, options: { hide?: Condition; onClick?: () => void } = {}) =>
  field('button', key, label, { required: false, ...options });

/** A text that the page builds, as HTML. */
export const note = (template: Condition<string>, { hide }: { hide?: Condition } = {}): FormField => ({
  type: 'template',
  expressions: { 'props.template': expression(template), ...hiding(hide)?.expressions },
});

/** A row of fields that the user repeats, up to `limit` times; the model holds a list of records. */
export const repeat = (key: string, label: string, limit: number, fields: FormField[]): FormField => ({
  type: 'repeat',
  key,
  defaultValue: [{}],
  props: { label, translate: true, limit },
  fieldArray: { fieldGroup: fields },
});

export interface DataField extends FormField {
  key: string;
  props: FieldProps;
}

/** The fields of a definition that hold a value. */
export function fieldsOf(definition: Definition): DataField[] {
  return definition.flatMap((field) =>
    field.key
      ? [{ ...field, key: String(field.key), props: field.props ?? {} }]
      : fieldsOf(field.fieldGroup ?? []).map((inner) => (field.hide ? { ...inner, hide: true } : inner)),
  );
}

/** From now on these files are only left out: something else may have them, such as a request that was sent without an answer. */
export function keepFiles(definition: Definition, files: Model) {
  for (const { key, props } of fieldsOf(definition)) if (props.waits && files[key]) props.kept = files[key];
}

/** Where the choices of the fields come from. */
export const sourcesOf = (definition: Definition): Record<string, ListSource> =>
  Object.fromEntries(fieldsOf(definition).flatMap(({ key, props }) => (props['from'] ? [[key, props['from']]] : [])));
