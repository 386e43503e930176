import { FormlyFieldConfig } from '@ngx-formly/core';
import type { OptionItem } from '../api/shared';
import type { HijriDate } from '../common/hijri';
import { hasValue, type OptionSource, type ReloadResult } from './option-lists.service';
import { formatApiTime, formatShortApiTime } from './dates';
import type { AttachmentEntry } from './form.service';
import { FieldValidator, getErrorPath, GroupValidator } from './validators';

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
 *         dropdown('country', 'forms.labels.country', { search: true }),
 *         text('otherCountry', 'forms.labels.otherNation', when('country', OTHER)),
 *       ]),
 *       row([...attachmentsHeader(), files('otherdocument', 'forms.labels.otherdocument')]),
 *     ];
 *
 * A definition is a function: the kit keeps its state in the records, so every opening of a page takes fresh ones.
 * Every field is required unless it says otherwise.
 */
export type FormField = FormlyFieldConfig<FieldProps>;
export type FormDefinition = FormField[];

/** What a field and its page tell each other, beside what its definition says. */
export interface RuntimeProps {
  /**
   * The number of a telephone or a bank account, whose blanks and signs do not count. The definition says so; the box and
   * the page write it so.
   */
  isPhoneNumber?: boolean;
  /** What a stored request holds here, or null. The page says so when it draws the form; a list keeps that on offer. */
  storedValue?: unknown;
  /** The day of a stored request. It was in time when it was asked for, and is checked once somebody has changed it. */
  storedDate?: string;
  /** Files that were chosen here, and are no longer this field's alone: they are only left out. */
  retainedFiles?: AttachmentEntry[];
  /** Loads the options again. Only set while they are missing. The field calls it when the user opens the options. */
  reloadOptions?: () => Promise<ReloadResult>;
  /** What somebody has typed for a choice, a day or a time, and the field cannot take, with the key of the reason. */
  rejectedInput?: { text: string; errorKey: string };
  /** The same choice was made once more: what belongs to it may be missing. */
  onReselect?: () => unknown;
  /**
   * Why its files cannot be sent yet: the key of the message. The field tells, and sends again what has failed; the page asks
   * before it sends.
   */
  checkUploads?: () => string | undefined;
}
export type FieldProps = NonNullable<FormlyFieldConfig['props']> & RuntimeProps;

/** What a form edits, and what its page tells it: both hold whatever the definition names. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Model = Record<string, any>;
export type FormState = Model;

/** Is looked at again after every change of a field and of the form state. */
export type Condition<T = boolean> = (state: FormState, model: Model) => T;

/** The key of a field's caption, or of one that depends on the form. */
export type Label = string | Condition<string>;

export interface FieldOptions {
  required?: boolean | Condition;
  disabled?: boolean | Condition;
  hide?: Condition;
  readonly?: boolean;
  /** What the field tells of the moment: `formatShortDate` or `formatCompactTime`. */
  formatNow?: (moment?: Date) => string;
  validators?: FieldValidator[];
  placeholder?: string;
  /** Stands for "{{param}}" in the caption. */
  param?: string;
  /** Marked like a required field, though the form can be sent without it: a row of a list needs it. */
  requiredInRow?: boolean;
  /** It holds something from the start: nobody has to be told that it is required. */
  hideRequiredMarker?: boolean;
  /** The caption only names the field for those who cannot see it. */
  hideLabel?: boolean;
  /** What it holds says nothing without its caption: a yes, or a code that may be anything. */
  showLabelInSummary?: boolean;
  /** What the browser may fill in: only for what the person tells of himself. */
  autocomplete?: AutoFill;
  /** How the value is sent, where it is not in the usual form of its type: a choice goes by its value, a date as its noon. */
  serialize?: (value: never) => unknown;
}

/** For choices that are sent with their names. */
export const asIs = (value: unknown) => value;

export interface SelectOptions extends FieldOptions {
  /** Where the choices come from. */
  from?: OptionSource;
  /** The choices themselves, where they are known from the start. */
  options?: OptionItem[];
  /** Is called when the user chooses something else: the value on a wheel, a date; an item, several or nothing from a list; a tick. */
  onChange?: (event: { value: unknown }) => void;
}

export interface DropdownOptions extends SelectOptions {
  search?: boolean;
  multiple?: boolean;
  /** The choice "8" excludes all others. */
  triggerDailyEvent?: boolean;
}

export interface DateOptions extends FieldOptions, Pick<SelectOptions, 'onChange'> {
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
  submitOrder?: number;
  /** The request keeps its files while the form does not show them. */
  submitWhenHidden?: boolean;
  /** The files belong to something inside the request, with which its page sends them. */
  submitSeparately?: boolean;
}

/** The types of files that a field takes where nothing else is said. */
export const DOCUMENT_TYPES = ['doc', 'docx', 'xls', 'xlsx', 'pdf'];

/** For names and other texts that digits alone cannot be. */
export const mustContainLetter: FieldOptions = { validators: ['enterAtLeastOneLetter'] };

/** For what the account or the calendar tells. */
export const prefilled: FieldOptions = { required: false, disabled: true };

/** For papers, which people may have scanned or photographed. */
export const documentsAndImages: FilesOptions = { types: [...DOCUMENT_TYPES, 'png', 'jpg'] };
export const images: FilesOptions = { types: ['png', 'jpg', 'jpeg'] };

/** The form shows a sent request, which can only be read. */
export const isPreview: Condition = (state) => state['viewForm'];

/** For the day of a request that is read back without it. */
export const prefilledHiddenInPreview: FieldOptions = { ...prefilled, hide: isPreview };

/** The form shows a sent request, to read or to correct it. */
export const isExistingRequest: Condition = ({ viewForm, returnForCorrection }) => viewForm || returnForCorrection;

/** Locks what only visitors fill in: the account tells it of whoever has signed in. */
export const isSignedIn: Condition = ({ anonymous }) => !anonymous;

/** What only a new request carries: in a returned one nobody is asked for it, or could change it. */
export const requiredOnNewRequest: FieldOptions = { required: (state, model) => !isExistingRequest(state, model) };
/** The same, where the account should tell it. */
export const prefilledFromAccount: FieldOptions = { disabled: true, ...requiredOnNewRequest };

/** Whether the value of a field is or contains the given option. The value can be an option, its plain value, or a list. */
export function isOptionSelected(fieldValue: unknown, option: string | number): boolean {
  if (Array.isArray(fieldValue)) return fieldValue.some((item) => isOptionSelected(item, option));
  const selectedValue = (fieldValue as { value?: unknown } | null)?.value ?? fieldValue;
  return String(selectedValue) === String(option);
}

/** Hides a field until another one holds one of these choices. */
export const unlessSelected =
  (key: string, ...choices: (string | number)[]): Condition =>
  (_, model) =>
    !choices.some((choice) => isOptionSelected(model[key], choice));

/** Shows a field only while this choice is made in another one. */
export const visibleWhenSelected = (key: string, choice: string | number): { hide: Condition } => ({
  hide: (_, model) => !isOptionSelected(model[key], choice),
});

/** Closes a field until a choice is made in another one, on which its own choices depend. */
export const disabledUntilSelected = (key: string): { disabled: Condition } => ({
  disabled: (_, model) => !hasValue(model[key]),
});

/** Functions that the field itself calls, when somebody does something or wants to know how far a date may go. */
const CALLBACK_NAMES = /^on|^(min|max)Date$/;

/**
 * Creates a form field of the given type. Options that are conditions become Formly expressions, all others become Formly
 * properties.
 */
export function createField(type: string, key: string, label: Label, options: FieldOptions = {}): FormField {
  const { hide, validators, formatNow, serialize, from, autocomplete, ...otherOptions } = options as SelectOptions;
  const props: Model = {};
  if (formatNow) props['formatNow'] = formatNow;
  if (serialize) props['serialize'] = serialize;
  if (from) props['from'] = from;
  if (autocomplete) props['attributes'] = { autocomplete };

  const expressions: FormField['expressions'] = {};
  if (hide) expressions['hide'] = toExpression(hide);
  for (const [name, value] of Object.entries({ label, translate: true, required: true, ...otherOptions })) {
    const isCondition = typeof value === 'function' && !CALLBACK_NAMES.test(name);
    if (isCondition) expressions[`props.${name}`] = toExpression(value as Condition<unknown>);
    else props[name] = value;
  }

  const field: FormField = { type, key, props, expressions };
  if (validators) field.validators = { validation: validators.map((name) => ({ name })) };
  return field;
}

/** Converts a condition of a form definition to a Formly expression. */
const toExpression =
  <T>(condition: Condition<T>) =>
  (field: FormField) =>
    condition(field.options?.formState, field.model);

/** A function that makes fields of one type, with the options that most of them have. */
const createFieldBuilder =
  <O extends FieldOptions>(type: string, defaults: object = {}) =>
  (key: string, label: Label, options?: O) =>
    createField(type, key, label, { ...defaults, ...options });

const DIGITS: FieldValidator[] = ['arabicNumebrsValidations', 'numberOnlyValidation'];
const AMOUNT: FieldValidator[] = ['checkIfNumberIsNegative', 'numberAndDotOnlyValidation'];
const SELECT = { placeholder: 'forms.placeholders.select' };

/* ------------------------------------------------------------ Typed in */

export const text = createFieldBuilder('inputWithMaxSizeValidation');
/** A text of a sentence or two, which stays in sight as a whole. */
export const growingText = createFieldBuilder('sentences');
export const longText = createFieldBuilder('textareaWithMaxSizeValidation');
export const password = createFieldBuilder('password');
export const email = createFieldBuilder('emailMobile', { validators: ['emailValidation'] });
/** A text of digits, typed on the telephone keypad. */
export const digits = createFieldBuilder('inputNumber', { validators: DIGITS });
/** A telephone number, however it is written. */
export const phone = createFieldBuilder('inputNumber', { validators: DIGITS, isPhoneNumber: true });
export const mobile = createFieldBuilder('inputNumber', {
  validators: [...DIGITS, 'mobileValidation'],
  isPhoneNumber: true,
});
export const mobileOrLandline = createFieldBuilder('inputNumber', {
  validators: [...DIGITS, 'phonePatternValidation'],
  isPhoneNumber: true,
});
/** The number of a bank account. A bank's app writes it in groups, too. */
export const accountNumber = phone;
/** A landline with the code of the country, as the charities' requests carry it. */
export const landline = createFieldBuilder('inputNumber', {
  validators: [...DIGITS, 'mobile00971Validation'],
  isPhoneNumber: true,
});
/** A landline as it is dialled within the country. */
export const localLandline = createFieldBuilder('inputNumber', {
  validators: [...DIGITS, 'landlineValidation'],
  isPhoneNumber: true,
});
/** An amount that is not below 0, however it is written. It is held as a text of digits, with a point if need be. */
export const amount = createFieldBuilder('number', { validators: AMOUNT });
/** The same of what is counted. */
export const count = createFieldBuilder('number', { validators: [...AMOUNT, 'checkIfDecimalNumber'] });
/** An answer that mostly is a number, but may be a range, or "6 months". */
export const numberOrText = createFieldBuilder('number', {
  validators: ['arabicNumebrsValidations', 'checkIfNumberIsNegative'],
});
export const identityNumber = createFieldBuilder('inputmask', {
  placeholder: 'xxx-xxxx-xxxxxxx-x',
  validators: ['arabicNumebrsValidations', 'invalidEmirateId'],
});

/* ------------------------------------------------------------ Chosen */

/** One choice on a wheel; the model holds its value. */
export const picker = createFieldBuilder<SelectOptions>('picker', SELECT);
/** One choice or several from a page of them; the model holds the whole items. Several begin with none. */
export const dropdown = (key: string, label: Label, options?: DropdownOptions): FormField => ({
  ...createField('dropdown', key, label, { ...SELECT, ...options }),
  ...(options?.multiple && { defaultValue: [] }),
});
/** A few choices, all in sight; the model holds the value. */
export const radios = createFieldBuilder<SelectOptions>('radiobtn');
export const checkbox = createFieldBuilder('checkbox', { validators: ['checkboxValidation'] });
/** A box that may stay empty. */
export const optionalCheckbox = createFieldBuilder<SelectOptions>('checkbox', { required: false });
export const dateField = createFieldBuilder<DateOptions>('calendar');
/** A day of the Hijri calendar; its bounds are such days too. */
export const hijriDateField = createFieldBuilder<HijriDateOptions>('hijriCalendar');
export const timeField = createFieldBuilder('calendar', { timeOnly: true, serialize: formatApiTime });
/** A time that is sent without its seconds, as religious events are. */
export const shortTimeField = createFieldBuilder('calendar', { timeOnly: true, serialize: formatShortApiTime });
export const map = createFieldBuilder<MapOptions>('googlemap', { validators: ['locationNotValid'] });

/** Attachments of one kind; the key is the name under which the back office keeps the kind. */
export function files(key: string, label: Label, options: FilesOptions = {}): FormField {
  const { types = DOCUMENT_TYPES, multiple = true, expiry, ...otherOptions } = options;
  const fieldType = expiry ? 'fileDate' : 'file';
  const attachmentProps = {
    acceptedType: types,
    multiple,
    fileLimit: multiple ? undefined : 1,
    hasDate: expiry,
    entityName: (state: FormState) => state['entityName'],
  };
  return createField(fieldType, key, label, { param: formatFileTypes(types), ...otherOptions, ...attachmentProps });
}

/** Formats the accepted file types for a label, such as "(pdf, png)". The text runs left to right and never wraps. */
const formatFileTypes = (types: string[]) => `\u2066(${types.join(',\u00a0')})\u2069`;

/* ------------------------------------------------------------ Around the fields */

export interface RowOptions {
  hide?: Condition;
  /** Locks every field of the row, beside the fields' own conditions. */
  disabled?: Condition;
  /** Checks that compare two fields, wherever in the form they stand. */
  validators?: GroupValidator[];
}

/** Groups fields that are hidden, disabled or validated together. If the first field is a heading, it labels the group. */
export function row(fields: FormField[], { hide, disabled, validators }: RowOptions = {}): FormField {
  const group: FormField = {
    fieldGroup: disabled ? fields.map((field) => withDisabledCondition(field, disabled)) : fields,
    ...toHideExpression(hide),
  };
  const startsWithHeading = !!fields[0]?.props?.['heading'];
  if (startsWithHeading) group.wrappers = ['group'];
  if (validators) {
    const validation = validators.map((name) => ({ name, options: { errorPath: getErrorPath(name) } }));
    group.validators = { validation };
  }
  return group;
}

/** Returns a copy of a field, or of all fields in a group, that is also disabled when the condition is true. */
function withDisabledCondition(field: FormField, condition: Condition): FormField {
  if (field.fieldGroup) {
    const fieldGroup = field.fieldGroup.map((child) => withDisabledCondition(child, condition));
    return { ...field, fieldGroup };
  }
  const isDataField = !!field.key;
  if (!isDataField) return field;
  const isAlwaysDisabled = !!field.props?.disabled;
  const isDisabledByField = field.expressions?.['props.disabled'] as ((field: FormField) => boolean) | undefined;
  const isDisabledByRow = toExpression(condition);
  const isDisabled = (formField: FormField) =>
    isAlwaysDisabled || !!isDisabledByField?.(formField) || isDisabledByRow(formField);
  return { ...field, expressions: { ...field.expressions, 'props.disabled': isDisabled } };
}

/** Returns the Formly expression that hides a field, or undefined without a condition. */
const toHideExpression = (hide?: Condition) => hide && { expressions: { hide: toExpression(hide) } };

const createHeadingBuilder =
  (heading?: 'h2' | 'h3') =>
  (label: string, { hide }: { hide?: Condition } = {}): FormField => ({
    type: 'caption',
    props: { label, heading, translate: true },
    ...toHideExpression(hide),
  });

export const section = createHeadingBuilder('h2');
/** One of several parts of a section. */
export const subsection = createHeadingBuilder('h3');
/** What to know before files are chosen. It goes when none of those that follow can be. */
export const hint = createHeadingBuilder();
export const divider = ({ hide }: { hide?: Condition } = {}): FormField => ({
  template: '<hr>',
  ...toHideExpression(hide),
});
/** What stands above the attachments of a form: their title, or a line, and how large a file may be. */
export const attachmentsHeader = (title?: string) => [
  title ? section(title) : divider(),
  hint('forms.labels.maxFileSize'),
];

/** A push button. Its page may also find it by its key and set `onClick` later. */
export const button = (key: string, label: string, options: { hide?: Condition; onClick?: () => void } = {}) =>
  createField('button', key, label, { required: false, ...options });

/** A text that the page builds, as HTML. */
export const htmlText = (template: Condition<string>, { hide }: { hide?: Condition } = {}): FormField => ({
  type: 'template',
  expressions: { 'props.template': toExpression(template), ...toHideExpression(hide)?.expressions },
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

/** Returns the fields of a form that have a value, including the fields of groups. Fields of a hidden group are hidden, too. */
export function getDataFields(definition: FormDefinition): DataField[] {
  return definition.flatMap((field) => {
    if (field.key) return [{ ...field, key: String(field.key), props: field.props ?? {} }];
    const groupFields = getDataFields(field.fieldGroup ?? []);
    return field.hide ? groupFields.map((groupField) => ({ ...groupField, hide: true })) : groupFields;
  });
}

/**
 * Makes sure that these files stay in the back office when the user removes them from the form. A request may already use
 * them, for example if its submit had no response.
 */
export function retainFiles(definition: FormDefinition, files: Model) {
  for (const { key, props } of getDataFields(definition)) {
    const isAttachmentField = !!props.checkUploads;
    if (isAttachmentField && files[key]) props.retainedFiles = files[key];
  }
}

/** Returns the sources from which the options of the fields are loaded, by field key. */
export function getOptionSources(definition: FormDefinition): Record<string, OptionSource> {
  const sources: Record<string, OptionSource> = {};
  for (const { key, props } of getDataFields(definition)) if (props['from']) sources[key] = props['from'];
  return sources;
}
