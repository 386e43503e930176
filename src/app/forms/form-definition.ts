import { FormlyFieldConfig } from '@ngx-formly/core';
import type { OptionItem } from '../api/shared';
import type { HijriDate } from '../common/hijri';
import { hasValue, type OptionSource } from './option-lists.service';
import { formatApiTime, formatShortApiTime } from './dates';
import { FieldValidator, getErrorPath, GroupValidator } from './validators';

/**
 * Functions that create the definition of a form.
 *
 *     export const newDefinition = (): FormDefinition => [
 *       row([
 *         text('questionerName', 'forms.labels.questionerName', {
 *           validators: ['enterAtLeastOneLetter'],
 *           disabled: (state) => !state.anonymous,
 *         }),
 *         email('email', 'forms.labels.email'),
 *         dropdown('country', 'forms.labels.country', { search: true }),
 *         text('otherCountry', 'forms.labels.otherNation', visibleWhenSelected('country', OTHER)),
 *       ]),
 *       row([...attachmentsHeader(), files('otherdocument', 'forms.labels.otherdocument')]),
 *     ];
 *
 * A definition must be a function, because Formly stores its state in the field objects. Each page needs new ones.
 * Fields are required by default.
 */
export type FormField = FormlyFieldConfig<FieldProps>;
export type FormDefinition = FormField[];

/** Properties that a field and its page set at runtime. They are not part of the form definition. */
export interface RuntimeProps {
  isPhoneNumber?: boolean;
  /** Whether the field contains a bank account number, which can start like a phone number. */
  isAccountNumber?: boolean;
  /** Whether the number can contain a hyphen. The field keeps its spaces and separators, because it is not an amount. */
  canContainHyphen?: boolean;
  /**
   * The value of this field in the submitted request or permit. It stays valid, even if the back office has removed the
   * option, or if the date is before `minDate` or after `maxDate` by now.
   */
  storedValue?: unknown;
  /** Prepares the files of an attachment field for the submit. This repeats failed uploads. */
  prepareFiles?: () => void;
  /** Returns the translation key of an error if a file is rejected or not uploaded yet. */
  getFileError?: () => string | undefined;
}
export type FieldProps = NonNullable<FormlyFieldConfig['props']> & RuntimeProps;

/** The values of a form by field key. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Model = Record<string, any>;
export type FormState = Model;

/** A condition in a form definition. It is evaluated again after every change of the model or the form state. */
export type Condition<T = boolean> = (state: FormState, model: Model) => T;

/** Translation key of a field label, or a function that returns it. */
export type Label = string | Condition<string>;

export interface FieldOptions {
  required?: boolean | Condition;
  disabled?: boolean | Condition;
  hide?: Condition;
  readonly?: boolean;
  /** Format of a field that shows when the user submits the request. The page fills in this date or time. */
  formatSubmissionTime?: (moment?: Date) => string;
  validators?: FieldValidator[];
  placeholder?: string;
  /** Replaces "{{param}}" in the translated label. */
  param?: string;
  /** Whether the field is required to add its row to a list, but not to submit the form. */
  requiredInRow?: boolean;
  /** Whether a required field has no asterisk in its label, because it always has a value. */
  hideRequiredMarker?: boolean;
  /** Whether the label is invisible. Screen readers still announce it. */
  hideLabel?: boolean;
  /**
   * Translation key of the text before the value in the summary of a filter. A value such as "Yes" is not clear without
   * it.
   */
  summaryLabel?: string;
  /** The `autocomplete` attribute of the input. Only for data of the users themselves, such as their phone number. */
  autocomplete?: AutoFill;
  /** Converts the value for the API. By default an option is converted to its value, and a date to noon of that day. */
  serialize?: (value: never) => unknown;
}

/** Serializer that leaves the value unchanged. Used where the API needs the whole option, not only its value. */
export const serializeUnchanged = (value: unknown) => value;

export interface SelectOptions extends FieldOptions {
  /** The API call that loads the options, such as `optionSet()` or `records()`. */
  from?: OptionSource;
  /** Fixed options that need no API call. */
  options?: OptionItem[];
  /** Called when the user changes the value. `event.value` is the new field value. */
  onChange?: (event: { value: unknown }) => void;
}

export interface DropdownOptions extends SelectOptions {
  search?: boolean;
  multiple?: boolean;
  /** Whether the option with the value "8" deselects and disables all other options. */
  triggerDailyEvent?: boolean;
}

export interface DateOptions extends FieldOptions, Pick<SelectOptions, 'onChange'> {
  /** The earliest valid date. The default is today. */
  minDate?: DateBound | Condition<DateBound>;
  /** The latest valid date, by default 50 years from now. */
  maxDate?: DateBound | Condition<DateBound>;
  /** Whether the user must select a new date to renew a permit if this date is too early by then. */
  mustBeRenewed?: boolean;
  /** The picker of an empty field opens at a date this many years ago. Useful for dates of birth. */
  yearsBack?: number;
  /** Format in which the field shows the date, with the tokens DD, MM, MMMM and YYYY. */
  displayFormat?: string;
  /** Format of the date picker. Without the token DD, the user selects only month and year. */
  pickerFormat?: string;
}
export type DateBound = Date | string | null | undefined;

export interface HijriDateOptions extends FieldOptions {
  minDate?: HijriDate;
  maxDate?: HijriDate;
}

export interface MapOptions extends FieldOptions {
  /** Whether the field has no map, only a search input. */
  hideMap?: boolean;
}

export interface FilesOptions extends FieldOptions {
  types?: string[];
  multiple?: boolean;
  /** Whether each file needs an expiry date. */
  expiry?: boolean;
  /** Whether the field has a link to a paper form for tents, which the user downloads, fills in and uploads. */
  downloadLink?: boolean;
  /** Position of these files in the attachment list of the API request. Lower numbers come first. The default is 0. */
  submitOrder?: number;
  /** Whether the files are submitted even if the field is hidden. */
  submitWhenHidden?: boolean;
  /** Whether the page submits these files with another record, not with the attachments of the request. */
  submitSeparately?: boolean;
}

/** File extensions that an attachment field accepts by default. */
export const DOCUMENT_TYPES = ['doc', 'docx', 'xls', 'xlsx', 'pdf'];

/** Field options for names and other texts that cannot consist of digits alone. */
export const mustContainLetter: FieldOptions = { validators: ['enterAtLeastOneLetter'] };

/** Field options for values that the app fills in from the account or the current date. */
export const prefilled: FieldOptions = { required: false, disabled: true };

/** Field options for documents that the user may have scanned or photographed. */
export const documentsAndImages: FilesOptions = { types: [...DOCUMENT_TYPES, 'png', 'jpg'] };
export const images: FilesOptions = { types: ['png', 'jpg', 'jpeg'] };

/** Whether the form shows a submitted request that the user cannot edit. */
export const isPreview: Condition = (state) => state['viewForm'];

/**
 * Field options for the date of a new request. The field is hidden in a submitted request, because the API does not
 * return this date.
 */
export const prefilledHiddenInPreview: FieldOptions = { ...prefilled, hide: isPreview };

/** Whether the form shows a submitted request, which the user views or corrects. */
export const isExistingRequest: Condition = ({ viewForm, returnForCorrection }) => viewForm || returnForCorrection;

/** Whether the user is signed in. This condition disables fields that the app fills in from the account. */
export const isSignedIn: Condition = ({ anonymous }) => !anonymous;

/** Returns a condition that is true if the field with this key shows the current value of the account. */
export const showsAccountValue =
  (key: string): Condition =>
  ({ fieldsWithAccountValue }) =>
    fieldsWithAccountValue.includes(key);

/** Field options for values that are required in a new request only, because the API does not accept them in a correction. */
export const requiredOnNewRequest: FieldOptions = { required: (state, model) => !isExistingRequest(state, model) };
/** The same options for values that the app fills in from the account. */
export const prefilledFromAccount: FieldOptions = { disabled: true, ...requiredOnNewRequest };

/**
 * Whether an option is selected in a field. The field value can be an option, the plain value of an option, or a list.
 */
export function isOptionSelected(fieldValue: unknown, option: string | number): boolean {
  if (Array.isArray(fieldValue)) return fieldValue.some((item) => isOptionSelected(item, option));
  const selectedValue = (fieldValue as { value?: unknown } | null)?.value ?? fieldValue;
  return String(selectedValue) === String(option);
}

/** Returns a condition that hides a field until one of the given options is selected in another field. */
export const hiddenUnlessSelected =
  (key: string, ...options: (string | number)[]): Condition =>
  (_, model) =>
    !options.some((option) => isOptionSelected(model[key], option));

/** Shows a field only while the given option is selected in another field. */
export const visibleWhenSelected = (key: string, option: string | number): { hide: Condition } => ({
  hide: (_, model) => !isOptionSelected(model[key], option),
});

/** Disables a field until the user has selected an option in another field. */
export const disabledUntilSelected = (key: string): { disabled: Condition } => ({
  disabled: (_, model) => !hasValue(model[key]),
});

/** The field options that can be a condition. In all other options, a function is a callback, such as `onChange`. */
const CONDITIONAL_OPTIONS = ['label', 'required', 'disabled', 'entityName'];

/**
 * Creates a form field of the given type, which is required by default. Its options become `props`. But an option such as
 * `disabled` can be a condition. Then it becomes an expression, which Formly evaluates again after each change of the form.
 */
export function createField(type: string, key: string, label: Label, options: FieldOptions = {}): FormField {
  const { hide, validators = [], autocomplete, ...otherOptions } = options;
  const props: Model = autocomplete ? { attributes: { autocomplete } } : {};
  const expressions = createHideExpression(hide);
  const optionsWithDefaults = { label, translate: true, required: true, ...otherOptions };
  for (const [name, option] of Object.entries(optionsWithDefaults)) {
    const isCondition = typeof option === 'function' && CONDITIONAL_OPTIONS.includes(name);
    if (isCondition) expressions[`props.${name}`] = toExpression(option as Condition<unknown>);
    else props[name] = option;
  }
  return { type, key, props, expressions, validators: { validation: validators.map((name) => ({ name })) } };
}

type Expression<T = unknown> = (field: FormField) => T;

/** Converts a condition of a form definition to a Formly expression. */
const toExpression =
  <T>(condition: Condition<T>): Expression<T> =>
  (field) =>
    condition(field.options?.formState, field.model);

/**
 * Creates the `expressions` of a field that is hidden while the condition is true. They are empty without a condition.
 */
const createHideExpression = (hide?: Condition): Record<string, Expression> =>
  hide ? { hide: toExpression(hide) } : {};

/**
 * Creates a function such as `text()`, which creates form fields of one type. `defaults` are the default options of
 * these fields.
 */
const createFieldBuilder =
  <O extends FieldOptions>(type: string, defaults: object = {}) =>
  (key: string, label: Label, options?: O) =>
    createField(type, key, label, { ...defaults, ...options });

const DIGITS: FieldValidator[] = ['arabicNumebrsValidations', 'numberOnlyValidation'];
const AMOUNT: FieldValidator[] = ['checkIfNumberIsNegative', 'numberAndDotOnlyValidation'];
const NUMBER_OR_TEXT: FieldValidator[] = ['arabicNumebrsValidations', 'checkIfNumberIsNegative'];
const SELECT = { placeholder: 'forms.placeholders.select' };

/* ------------------------------------------------------------ Text and numbers */

export const text = createFieldBuilder('inputWithMaxSizeValidation');
/** Field for one or two sentences. It grows with the text. */
export const growingText = createFieldBuilder('sentences');
export const longText = createFieldBuilder('textareaWithMaxSizeValidation');
export const password = createFieldBuilder('password');
export const email = createFieldBuilder('emailMobile', { validators: ['emailValidation'] });
/** Field for a text that consists of digits. Phones show the numeric keyboard. */
export const digits = createFieldBuilder('inputNumber', { validators: DIGITS });
/** Field for a phone number in any format. */
export const phone = createFieldBuilder('inputNumber', { validators: DIGITS, isPhoneNumber: true });
export const mobile = createFieldBuilder('inputNumber', {
  validators: [...DIGITS, 'mobileValidation'],
  isPhoneNumber: true,
});
export const mobileOrLandline = createFieldBuilder('inputNumber', {
  validators: [...DIGITS, 'phonePatternValidation'],
  isPhoneNumber: true,
});
export const accountNumber = createFieldBuilder('inputNumber', { validators: DIGITS, isAccountNumber: true });
/** Field for a landline number with the country code, as the requests of charities need it. */
export const landline = createFieldBuilder('inputNumber', {
  validators: [...DIGITS, 'mobile00971Validation'],
  isPhoneNumber: true,
});
/** Field for a landline number without the country code. */
export const localLandline = createFieldBuilder('inputNumber', {
  validators: [...DIGITS, 'landlineValidation'],
  isPhoneNumber: true,
});
/** Field for an amount of 0 or more. Its value is a string of digits with an optional decimal point. */
export const amount = createFieldBuilder('number', { validators: AMOUNT });
/** Field for a whole number of 0 or more. */
export const count = createFieldBuilder('number', { validators: [...AMOUNT, 'checkIfDecimalNumber'] });
/** Field for a number. The user can also enter a range or a text, such as "6 months". */
export const numberOrText = createFieldBuilder('number', { validators: NUMBER_OR_TEXT });
/**
 * Field for a number that often contains a hyphen, such as "345-1234" or "100-150". Phones show the normal keyboard, because
 * the numeric one of iPhones has no hyphen.
 */
export const numberWithHyphen = createFieldBuilder('inputNumber', {
  validators: NUMBER_OR_TEXT,
  canContainHyphen: true,
});
export const identityNumber = createFieldBuilder('inputmask', {
  placeholder: 'xxx-xxxx-xxxxxxx-x',
  validators: ['arabicNumebrsValidations', 'invalidEmirateId'],
});

/* ------------------------------------------------------------ Options and dates */

/** Field in which the user selects an option in a picker column. Its value is the value of the option. */
export const picker = createFieldBuilder<SelectOptions>('picker', SELECT);
/**
 * Field in which the user selects an option from a list. Its value is the whole option. With `multiple`, its value is a
 * list of options.
 */
export const dropdown = (key: string, label: Label, options?: DropdownOptions): FormField => ({
  ...createField('dropdown', key, label, { ...SELECT, ...options }),
  ...(options?.multiple && { defaultValue: [] }),
});
/** Field in which the user selects an option with radio buttons. Its value is the value of the option. */
export const radios = createFieldBuilder<SelectOptions>('radiobtn');
export const checkbox = createFieldBuilder('checkbox', { validators: ['checkboxValidation'] });
/** Field for a checkbox that the user can leave empty. */
export const optionalCheckbox = createFieldBuilder<SelectOptions>('checkbox', { required: false });
export const dateField = createFieldBuilder<DateOptions>('calendar');
/** Field for a date in the Hijri calendar. `minDate` and `maxDate` are Hijri dates, too. */
export const hijriDateField = createFieldBuilder<HijriDateOptions>('hijriCalendar');
export const timeField = createFieldBuilder('calendar', { timeOnly: true, serialize: formatApiTime });
/** Field for a time that is submitted without seconds, as the API for religious events needs it. */
export const shortTimeField = createFieldBuilder('calendar', { timeOnly: true, serialize: formatShortApiTime });
export const map = createFieldBuilder<MapOptions>('googlemap', { validators: ['locationNotValid'] });

/**
 * Field in which the user uploads documents of one type. The key is the name of the document type in the back office.
 */
export function files(key: string, label: Label, options: FilesOptions = {}): FormField {
  const { types = DOCUMENT_TYPES, multiple = true, expiry, ...otherOptions } = options;
  const attachmentOptions = {
    ...otherOptions,
    // Replaces "{{param}}" in the label, for example "Passport {{param}}".
    param: formatFileTypes(types),
    acceptedType: types,
    multiple,
    fileLimit: multiple ? undefined : 1,
    hasDate: expiry,
    // Uploads need the record type of the request in the back office. The page sets it in the form state.
    entityName: (state: FormState) => state['entityName'],
  };
  return createField(expiry ? 'fileDate' : 'file', key, label, attachmentOptions);
}

/** Formats the accepted file types for a label, such as "(pdf, png)". The text runs left to right and never wraps. */
const formatFileTypes = (types: string[]) => `\u2066(${types.join(',\u00a0')})\u2069`;

/* ------------------------------------------------------------ Layout */

export interface RowOptions {
  hide?: Condition;
  /** Disables all fields of the row while the condition is true. */
  disabled?: Condition;
  /** Validators that compare two fields of the form. The fields can be in other rows. */
  validators?: GroupValidator[];
}

/**
 * Creates a row: a group of fields that are hidden, disabled or validated together. A heading at its start labels the
 * group.
 */
export function row(fields: FormField[], { hide, disabled, validators = [] }: RowOptions = {}): FormField {
  const startsWithHeading = !!fields[0]?.props?.['heading'];
  return {
    fieldGroup: disabled ? fields.map((field) => withDisabledCondition(field, disabled)) : fields,
    wrappers: startsWithHeading ? ['group'] : [],
    validators: { validation: validators.map(toFormlyGroupValidator) },
    expressions: createHideExpression(hide),
  };
}

/**
 * Converts a validator that compares two fields to the format of Formly. `errorPath` is the field that shows the error, for
 * example `confirmPassword` for the validator `passwordMatch`.
 */
const toFormlyGroupValidator = (name: GroupValidator) => ({ name, options: { errorPath: getErrorPath(name) } });

/**
 * Returns a copy of a field that is disabled while the condition of its row or its own condition is true. A row can
 * contain other rows, whose fields are then disabled, too.
 */
function withDisabledCondition(field: FormField, rowCondition: Condition): FormField {
  const { fieldGroup } = field;
  if (fieldGroup) {
    return { ...field, fieldGroup: fieldGroup.map((child) => withDisabledCondition(child, rowCondition)) };
  }
  const isAlwaysDisabled = !!field.props?.disabled;
  if (isAlwaysDisabled) return field;
  const isRowDisabled = toExpression(rowCondition);
  const isFieldDisabled = field.expressions?.['props.disabled'] as Expression<boolean> | undefined;
  const isDisabled = (formField: FormField) => isRowDisabled(formField) || !!isFieldDisabled?.(formField);
  return { ...field, expressions: { ...field.expressions, 'props.disabled': isDisabled } };
}

const createHeadingBuilder =
  (heading?: 'h2' | 'h3') =>
  (label: string, { hide }: { hide?: Condition } = {}): FormField => ({
    type: 'caption',
    props: { label, heading, translate: true },
    expressions: createHideExpression(hide),
  });

export const section = createHeadingBuilder('h2');
export const subsection = createHeadingBuilder('h3');
/** Hint above attachment fields. Hidden if the user cannot add files. */
export const hint = createHeadingBuilder();
export const divider = ({ hide }: { hide?: Condition } = {}): FormField => ({
  template: '<hr>',
  expressions: createHideExpression(hide),
});
/** Returns the start of an attachments section: its title or a divider, and a hint about the maximum file size. */
export const attachmentsHeader = (title?: string) => [
  title ? section(title) : divider(),
  hint('forms.labels.maxFileSize'),
];

/** Button with a click handler. A page can also set the `onClick` property of the field later. */
export const button = (key: string, label: string, options: { hide?: Condition; onClick?: () => void } = {}) =>
  createField('button', key, label, { required: false, ...options });

/** Text with HTML that can depend on the values and the state of the form. */
export const htmlText = (template: Condition<string>, { hide }: { hide?: Condition } = {}): FormField => ({
  type: 'template',
  expressions: { 'props.template': toExpression(template), ...createHideExpression(hide) },
});

/**
 * Row of fields that the user can repeat up to `limit` times. The field value is a list with one object for each row.
 */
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

/**
 * Returns the fields of a form that the user can fill in, without headings and hints. Includes the fields of groups,
 * and marks the fields of a hidden group as hidden.
 */
export function getDataFields(definition: FormDefinition, isInHiddenGroup = false): DataField[] {
  return definition.flatMap((field): DataField[] => {
    const { key, props = {}, fieldGroup = [] } = field;
    const hide = isInHiddenGroup || field.hide;
    if (key) return [{ ...field, key: String(key), props, hide }];
    // A group has no key. A heading has neither a key nor fields, so the result is empty.
    return getDataFields(fieldGroup, hide);
  });
}

/** Returns the sources from which the fields load their options, by field key. */
export function getOptionSources(definition: FormDefinition): Record<string, OptionSource> {
  const fieldsWithSource = getDataFields(definition).filter(({ props }) => props['from']);
  return Object.fromEntries(fieldsWithSource.map(({ key, props }) => [key, props['from']]));
}
