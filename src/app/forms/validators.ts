import { AbstractControl, ValidationErrors } from '@angular/forms';
import { FormlyFieldConfig } from '@ngx-formly/core';
import { createUaeDate, getUaeDateParts, parseDateTime, toUaeNoon } from '../api/core/uae-time';
import { cleanText, normalizePhoneNumber, removeWhitespace } from '../common/input-normalization';
import { addYearsToNow } from './dates';
import type { FieldProps } from './form-definition';

/**
 * Result of a validation rule: true if the value is valid, or the name of the validation error. False stands for an
 * error with the name of the rule.
 */
type RuleResult = boolean | string;

const DAY = 24 * 60 * 60 * 1000;
const LETTER = /\p{L}/u;
/**
 * Matches the names of people, such as "Al-Zaabi", "Isma'il" or "Mohammed A. Khan". Some languages need combining marks
 * and joiners.
 */
const NAME = /^(?:[\p{L}\p{M}\p{Pd}\s.'‘’]|\u200C|\u200D)+$/u;
/** Matches phone numbers without an area code, such as "600 522222" and "800 22". Many organisations have one. */
const SERVICE_NUMBER = /^(600|800)\d{2,}$/;
const SPECIAL_CHARACTER = /[!@#$%^&*()_+\-=[\]{};':"\\|,.<>/?]/;

const checkLength = (text: string, expected: number, errorName: string): RuleResult =>
  text.length === expected || errorName;

const checkPhoneLength = (text: string): RuleResult => {
  if (text.startsWith('05')) return checkLength(text, 10, 'landlineValidationlength9');
  return !text.startsWith('00971') || checkLength(text, 14, 'landlineValidationlength14');
};
const checkMobileNumber = (text: string): RuleResult => /^(05|00971)/.test(text) && checkPhoneLength(text);
/** Checks a mobile number of any country. With its country code, it has at least ten digits after "00". */
const checkInternationalMobileNumber = (text: string): RuleResult =>
  /^(05|00[1-9]\d{9})/.test(text) && checkPhoneLength(text);
const checkLandlineNumber = (text: string): RuleResult =>
  text.startsWith('00971') ? checkLength(text, 13, 'landlineValidationlength13') : 'mobile00971Validation';
const checkMobileOrLandline = (text: string): RuleResult =>
  SERVICE_NUMBER.test(text) || [checkMobileNumber, checkLandlineNumber].some((rule) => rule(text) === true);

const checkIdentityNumber = (typedNumber: string): RuleResult => {
  const text = removeWhitespace(typedNumber);
  const digits = text.replaceAll('-', '');
  if (digits.length !== 15) return 'emirateIdShouldBe15Chars';
  if (!/^[0-9\u0660-\u0669\u06F0-\u06F9-]+$/.test(text)) return 'invalidEmirateIdPattern';
  return /[^0]/.test(digits) || 'invalidEmirateId';
};

/**
 * Rules for a new password, in the order in which the form lists them. The keys are the names of the validation errors.
 */
export const passwordRules = {
  passwordStrengthUpperCase: /[A-Z]/,
  passwordStrengthSmallChar: /[a-z]/,
  passwordStrengthSpecialCase: SPECIAL_CHARACTER,
  passwordStrengthInteger: /[0-9]/,
  passwordStrengthMinLength: /^.{8}/s,
};
const checkPasswordStrength = (text: string): RuleResult => {
  const brokenRule = Object.entries(passwordRules).find(([, pattern]) => !pattern.test(text));
  return brokenRule ? brokenRule[0] : true;
};

/** Rejects three decimals, because "1.000" can mean one or one thousand. */
const checkAmount = (text: string): RuleResult => {
  const isNumber = /^\d+(\.\d+)?$/.test(text);
  const hasTooManyDecimals = /\.\d{3}/.test(text);
  return isNumber && (!hasTooManyDecimals || 'tooManyDecimals');
};

const maxLength = (limit: number) => (text: string) => text.length <= limit;
const hasLetter = (text: string) => LETTER.test(text);

/** Validation rules for text fields. The keys are the names of the validation errors. */
const textRules = {
  numberOnlyValidation: (text) => /^\d+$/.test(text),
  numberAndDotOnlyValidation: checkAmount,
  numberWithDashesValidation: (text) => /^[\d\s-]*$/.test(text) && /\d/.test(text),
  arabicNumebrsValidations: (text) => !/[\u0600-\u06FF]/.test(text),
  enterLettersOnly: (text) => NAME.test(text) && hasLetter(text),
  enterAtLeastOneLetter: hasLetter,
  checkIfContainLetter: hasLetter,
  /** Accepts texts with at least two characters or with a digit. */
  enterAtLeastTwoLetter: (text) => /\p{Nd}/u.test(text) || text.replace(/\s/g, '').length >= 2,
  cannotContainSpace: (text) => !text.includes(' '),
  emailValidation: (text) => !text.includes(' ') && /\w@\w+(?:[.-]\w+)*\.\w{2,}$/.test(text),
  checkIfUrlIsValid: (text) => /[\da-z.-]\.[a-z.]{2}/.test(text),

  mobileValidation: checkMobileNumber,
  internationalMobileValidation: checkInternationalMobileNumber,
  landlineValidationlength9: checkPhoneLength,
  landlineValidationlength14: checkPhoneLength,
  mobile00971Validation: checkLandlineNumber,
  landlineValidationlength13: checkLandlineNumber,
  landlineValidation: (text) => text.length === 9,
  mobileSpecificValidation: (text) => text.startsWith('04'),
  phonePatternValidation: checkMobileOrLandline,

  emirateIdValidationLength: (text) => /^[0-9]{15}$/.test(text),
  invalidEmirateId: checkIdentityNumber,
  emirateIdShouldBe15Chars: checkIdentityNumber,
  invalidEmirateIdPattern: checkIdentityNumber,

  passwordStrengthUpperCase: checkPasswordStrength,
  passwordStrengthSmallChar: checkPasswordStrength,
  passwordStrengthSpecialCase: checkPasswordStrength,
  passwordStrengthInteger: checkPasswordStrength,
  passwordStrengthMinLength: checkPasswordStrength,

  checkIfNumberIsNegative: (text) => !(Number(text) <= -1),
  checkIfDecimalNumber: (text) => Number.isInteger(Number(text)),
  ageLength: maxLength(3),
  inputWithMaxSizeValidation: (text) => maxLength(250)(text) || 'maxNumberOfCharecters250',
  textareaWithMaxSizeValidation: (text) => maxLength(2000)(text) || 'maxNumberOfCharecters2000',
} satisfies Record<string, (text: string) => RuleResult>;

const checkLocation = (place: { address?: string; lat?: unknown; long?: unknown }): RuleResult => {
  if (!place.address) return 'required';
  return !!place.lat || !!place.long || 'locationNotValid';
};

/** Validation rules for values that are no text, such as dates, attachments and places. */
const valueRules = {
  checkIfDateTenDaysIsValid: (value) => !(getDaysFromToday(value) < 10),
  checkIfDate18YearsIsValid: (value) => !(toTimestamp(value) <= addYearsToNow(-18).getTime()),
  enterOneAttachmentOnly: (value) => !((value as unknown[]).length > 1),
  locationNotValid: (value) => checkLocation(value as object),
  required: (value) => checkLocation(value as object),
} satisfies Record<string, (value: unknown) => RuleResult>;

/** Validation rules that also apply to empty fields. */
const strictRules = {
  checkboxValidation: (value) => !!value && value !== 'false',
  checkIfNumberIsPositive: (value, field) =>
    value == null || value === '' || value === false || !(Number(value) < 1) || isStoredZero(field, value),
} satisfies Record<string, (value: unknown, field?: FormlyFieldConfig<FieldProps>) => RuleResult>;

/** A function that compares two field values, and the keys of both fields. The second field shows the error. */
type GroupRule = [isValid: (first: unknown, second: unknown) => boolean, firstKey: string, secondKey: string];

/** Validation rules that compare two fields. */
const groupRules = {
  passwordMatch: [isEqual, 'password', 'confirmPassword'],
  newPasswordMatch: [isEqual, 'newPassword', 'confirmPassword'],

  checkStartEndDate: [isSameDayOrLater, 'activityStartDate', 'activityEndDate'],
  checkUseEndDate: [isSameDayOrLater, 'useStartDate', 'useEndDate'],
  checkLicenseDateExpiry: [isSameDayOrLater, 'licenseIssueDate', 'licenseDateExpiry'],
  checkTerminateAndJoinDate: [isSameDayOrLater, 'mosqueJoiningDate', 'terminationDate'],
  checkEventStartEndDate: [isSameDayOrLater, 'eventStartDate', 'eventEndDate'],
  activityDateToFrom: [isSameDayOrLater, 'activityDateFrom', 'activityDateTo'],
  checkVisitingStartEndDate: [isSameDayOrLater, 'startingVisitingDate', 'endingVisitingDate'],

  sixMonthValidation: [isWithinSixMonths, 'activityStartDate', 'activityEndDate'],
  oneYearAhadValidation: [isWithinOneYear, 'eventStartDate', 'eventEndDate'],

  endTimeShouldBeMoreThenStartTime: [isLaterTime, 'activityStartTime', 'activityEndTime'],
  morningStartTimeShouldBeMoreThenStartTime: [isLaterTime, 'workingStartTimeMorning', 'workingEndTimeMorning'],
  eveningStartTimeShouldBeMoreThenStartTime: [isLaterTime, 'workingStartTimeEvening', 'workingEndTimeEvening'],
  excutionTimeShouldBeMoreThenStartTime: [isLaterTime, 'executionStartTime', 'executionEndTime'],
  workingEndTimeShouldBeMoreThenStartTime: [isLaterTime, 'workingTimeFrom', 'workingTimeTo'],
  eventEndTimeShouldBeMoreThenStartTime: [isLaterTime, 'eventTimeFrom', 'eventTimeTo'],
} satisfies Record<string, GroupRule>;

function isEqual(first: unknown, second: unknown) {
  return first === second;
}
function isSameDayOrLater(first: unknown, second: unknown) {
  return !(toUaeNoon(second as string) < toUaeNoon(first as string));
}
function isWithinSixMonths(first: unknown, second: unknown) {
  return !(Math.round((toTimestamp(second) - toTimestamp(first)) / DAY) > 182);
}
function isWithinOneYear(first: unknown, second: unknown) {
  const { year, month, day } = getUaeDateParts(first as string);
  return !(toTimestamp(second) >= +createUaeDate(year + 1, month, day + 1, 0));
}
/** Whether the second time of day is later than the first. Ignores the dates, because a stored time can have any date. */
function isLaterTime(first: unknown, second: unknown) {
  return !(getMinuteOfDay(second) <= getMinuteOfDay(first));
}
function getMinuteOfDay(time: unknown) {
  const { hour, minute } = getUaeDateParts(time as string);
  return hour * 60 + minute;
}

function getDaysFromToday(value: unknown) {
  return (+toUaeNoon(value as string) - +toUaeNoon(new Date())) / DAY;
}

/** Returns a date in milliseconds, or NaN if it is invalid. Comparisons with NaN are always false. */
function toTimestamp(value: unknown) {
  return Number(parseDateTime(value));
}

export type FieldValidator = keyof typeof textRules | keyof typeof valueRules | keyof typeof strictRules;
export type GroupValidator = keyof typeof groupRules;

/** Returns the key of the field that shows the error of a validator for two fields. */
export const getErrorPath = (name: GroupValidator) => groupRules[name][2];

/** Whether a date is the same as in the submitted request. Such a date is always valid. */
export const isStoredDate = (field: FormlyFieldConfig<FieldProps> | undefined, day: unknown) =>
  field?.type === 'calendar' &&
  !!field.props?.storedValue &&
  +toUaeNoon(field.props.storedValue as string) === +toUaeNoon(day as string);

/** Matches 0 as text, such as "0" or "0.0000". */
const ZERO = /^0(\.0+)?$/;

/** Whether a number is 0, as in the submitted request. This is valid, because the back office stores 0 for an empty field. */
const isStoredZero = (field: FormlyFieldConfig<FieldProps> | undefined, value: unknown) =>
  [value, field?.props?.storedValue].every((number) => ZERO.test(String(number)));

const toValidationErrors = (name: string, ruleResult: RuleResult): ValidationErrors | null =>
  ruleResult === true ? null : { [ruleResult || name]: true };

/** A validator in the format that Formly needs. */
interface FormlyValidator {
  name: string;
  validation: (control: AbstractControl, field?: FormlyFieldConfig) => ValidationErrors | null;
}

/**
 * Creates the validator of a single field. An empty field is valid, because another validator checks required fields.
 */
const createFieldValidator = (name: string, rule: (value: unknown, field?: FormlyFieldConfig) => RuleResult) => ({
  name,
  validation: ({ value }: AbstractControl, field?: FormlyFieldConfig) => {
    const isValid = !value || isStoredDate(field, value);
    return isValid ? null : toValidationErrors(name, rule(value, field));
  },
});

/** Creates the validator that compares two fields. It ignores empty fields. */
const toGroupValidator = ([name, [rule, firstKey, secondKey]]: [string, GroupRule]): FormlyValidator => ({
  name,
  validation: (group) => {
    const first = group.get(firstKey);
    const second = group.get(secondKey);
    const canCompare = !!first?.value && !!second?.value && second.enabled;
    return canCompare ? toValidationErrors(name, rule(first.value, second.value)) : null;
  },
});

/** Removes invisible characters and outer spaces from a text before its validation, but not from a password. */
const getVisibleText = (value: unknown, field?: FormlyFieldConfig) =>
  field?.type === 'password' ? String(value) : cleanText(String(value));

const fieldValidators: FormlyValidator[] = [
  ...Object.entries(textRules).map(([name, rule]) =>
    createFieldValidator(name, (value, field) => rule(getVisibleText(value, field))),
  ),
  ...Object.entries(valueRules).map(([name, rule]) => createFieldValidator(name, rule)),
  ...Object.entries(strictRules).map(([name, rule]) => ({
    name,
    validation: ({ value }: AbstractControl, field?: FormlyFieldConfig) => toValidationErrors(name, rule(value, field)),
  })),
];

export const validators: FormlyValidator[] = [...fieldValidators, ...Object.entries(groupRules).map(toGroupValidator)];

/** Returns the names of the validators in a form definition. */
export const getValidatorNames = ({ validators }: FormlyFieldConfig): string[] =>
  (validators?.['validation'] ?? []).map(({ name }: { name: string }) => name);

/** Whether a value passes all validators of a field. */
export function isValidValue(field: FormlyFieldConfig, value: unknown): boolean {
  const validatorNames = getValidatorNames(field);
  const validatorsOfField = fieldValidators.filter(({ name }) => validatorNames.includes(name));
  return validatorsOfField.every(({ validation }) => !validation({ value } as AbstractControl, field));
}

/** Converts the landline number "042223333" to "0097142223333". Other numbers stay unchanged. */
const addCountryCodeToLandline = (phoneNumber: string) => phoneNumber.replace(/^0([1-9]\d{7})$/, '00971$1');

/** Converts the landline number "0097142223333" to "042223333". Other numbers stay unchanged. */
const removeCountryCodeFromLandline = (phoneNumber: string) => phoneNumber.replace(/^00971([1-9]\d{7})$/, '0$1');

/**
 * Normalizes a phone number. Some fields accept landline numbers only with the country code, others only without it. So
 * this function adds or removes the code if the number is then valid.
 */
export function formatPhoneNumber(field: FormlyFieldConfig, typedNumber: string): string {
  const phoneNumber = normalizePhoneNumber(typedNumber);
  const formats = [phoneNumber, addCountryCodeToLandline(phoneNumber), removeCountryCodeFromLandline(phoneNumber)];
  return formats.find((format) => isValidValue(field, format)) ?? phoneNumber;
}

/** Translation keys of the validation errors whose key differs from their name. */
const messageKeys: Record<string, string> = {
  pattern: 'invalidPattern',
  passwordMatch: 'passwordMismatch',
  newPasswordMatch: 'passwordMismatch',
  emailValidation: 'wrongEmailPattern',
  numberAndDotOnlyValidation: 'numberOnlyValidation',
  internationalMobileValidation: 'mobileValidation',
  emirateIdValidation: 'numberOnlyValidation',
  checkboxValidation: 'required',
  checkIfDateTenDaysIsValid: 'checkIfDateIsValid',
  checkIfDate18YearsIsValid: 'checkIfDateIsValid1',
  checkIfNumberIsNegative: 'numberCantBeNegative',
  checkIfNumberIsPositive: 'numberCantBeLessThenZero',
  checkIfUrlIsValid: 'invalidUrl',
  morningStartTimeShouldBeMoreThenStartTime: 'endTimeShouldBeMoreThenStartTime',
  eveningStartTimeShouldBeMoreThenStartTime: 'endTimeShouldBeMoreThenStartTime',
  excutionTimeShouldBeMoreThenStartTime: 'endTimeShouldBeMoreThenStartTime',
};

/** All validation errors with the translation keys of their messages. */
export const validationMessages = [
  ...validators.map(({ name }) => name).filter((name) => !name.endsWith('WithMaxSizeValidation')),
  'maxNumberOfCharecters250',
  'maxNumberOfCharecters2000',
  'pattern',
  'emirateIdValidation',
  'arabicOnlyValidation',
  'emailCompareValidation',
  'chooseLaterDay',
  'tooManyDecimals',
].map((name) => ({ name, key: `forms.validations.${messageKeys[name] ?? name}` }));
