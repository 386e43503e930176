import { AbstractControl, ValidationErrors } from '@angular/forms';
import { FormlyFieldConfig } from '@ngx-formly/core';
import { momentOf, noonOf, partsOf, readMoment } from '../api/core/clock';
import { clean, telephoneNumber, withoutBlanks } from '../common/entries';
import { inYears } from './dates';
import type { FieldProps } from './definition';

/**
 * The checks that definitions ask for by name.
 *
 * A rule answers true for a value that passes, false for one that fails under the rule's own name, or the name under
 * which it fails. An empty field passes every rule but the few that say so: whether it must be filled is asked with
 * `required`.
 */
type Verdict = boolean | string;

const DAY = 24 * 60 * 60 * 1000;
const LETTER = /\p{L}/u;
/** What people are called: "Al-Zaabi", "Isma'il", "Mohammed A. Khan". Some alphabets need marks and joiners. */
const NAME = /^(?:[\p{L}\p{M}\p{Pd}\s.'‘’]|\u200C|\u200D)+$/u;
const SIGN = /[!@#$%^&*()_+\-=[\]{};':"\\|,.<>/?]/;

const length = (text: string, expected: number, otherwise: string): Verdict => text.length === expected || otherwise;

const telephoneLength = (text: string): Verdict => {
  if (text.startsWith('05')) return length(text, 10, 'landlineValidationlength9');
  return !text.startsWith('00971') || length(text, 14, 'landlineValidationlength14');
};
const mobile = (text: string): Verdict => /^(05|00971)/.test(text) && telephoneLength(text);
const landline = (text: string): Verdict =>
  text.startsWith('00971') ? length(text, 13, 'landlineValidationlength13') : 'mobile00971Validation';
const mobileOrLandline = (text: string): Verdict => [mobile, landline].some((rule) => rule(text) === true);

const identityNumber = (typed: string): Verdict => {
  const text = withoutBlanks(typed);
  const digits = text.replaceAll('-', '');
  if (digits.length !== 15) return 'emirateIdShouldBe15Chars';
  if (!/^[0-9\u0660-\u0669\u06F0-\u06F9-]+$/.test(text)) return 'invalidEmirateIdPattern';
  return /[^0]/.test(digits) || 'invalidEmirateId';
};

/** What a new password needs, in the order in which it is asked for. */
export const passwordRules = {
  passwordStrengthUpperCase: /[A-Z]/,
  passwordStrengthSmallChar: /[a-z]/,
  passwordStrengthSpecialCase: SIGN,
  passwordStrengthInteger: /[0-9]/,
  passwordStrengthMinLength: /^.{8}/s,
};
const passwordStrength = (text: string): Verdict =>
  Object.entries(passwordRules).find(([, rule]) => !rule.test(text))?.[0] ?? true;

const atMost = (limit: number) => (text: string) => text.length <= limit;
const hasLetter = (text: string) => LETTER.test(text);

/** Rules over the text of a field. */
const textRules = {
  numberOnlyValidation: (text) => /^\d+$/.test(text),
  numberAndDotOnlyValidation: (text) => /^\d+(\.\d+)?$/.test(text),
  numberWithDashesValidation: (text) => /^[\d\s-]*$/.test(text) && /\d/.test(text),
  arabicNumebrsValidations: (text) => !/[\u0600-\u06FF]/.test(text),
  enterLettersOnly: (text) => NAME.test(text) && hasLetter(text),
  enterAtLeastOneLetter: hasLetter,
  checkIfContainLetter: hasLetter,
  /** A number may have one digit. */
  enterAtLeastTwoLetter: (text) => /\p{Nd}/u.test(text) || text.replace(/\s/g, '').length >= 2,
  cannotContainSpace: (text) => !text.includes(' '),
  emailValidation: (text) => !text.includes(' ') && /\w@\w+(?:[.-]\w+)*\.\w{2,}$/.test(text),
  checkIfUrlIsValid: (text) => /[\da-z.-]\.[a-z.]{2}/.test(text),

  mobileValidation: mobile,
  landlineValidationlength9: telephoneLength,
  landlineValidationlength14: telephoneLength,
  mobile00971Validation: landline,
  landlineValidationlength13: landline,
  landlineValidation: (text) => text.length === 9,
  mobileSpecificValidation: (text) => text.startsWith('04'),
  phonePatternValidation: mobileOrLandline,

  emirateIdValidationLength: (text) => /^[0-9]{15}$/.test(text),
  invalidEmirateId: identityNumber,
  emirateIdShouldBe15Chars: identityNumber,
  invalidEmirateIdPattern: identityNumber,

  passwordStrengthUpperCase: passwordStrength,
  passwordStrengthSmallChar: passwordStrength,
  passwordStrengthSpecialCase: passwordStrength,
  passwordStrengthInteger: passwordStrength,
  passwordStrengthMinLength: passwordStrength,

  checkIfNumberIsNegative: (text) => !(Number(text) <= -1),
  checkIfDecimalNumber: (text) => Number.isInteger(Number(text)),
  ageLength: atMost(3),
  inputWithMaxSizeValidation: (text) => atMost(250)(text) || 'maxNumberOfCharecters250',
  textareaWithMaxSizeValidation: (text) => atMost(2000)(text) || 'maxNumberOfCharecters2000',
} satisfies Record<string, (text: string) => Verdict>;

const location = (place: { address?: string; lat?: unknown; long?: unknown }): Verdict => {
  if (!place.address) return 'required';
  return !!place.lat || !!place.long || 'locationNotValid';
};

/** Rules over a value that is no text: a date, a list of attachments, a place on the map. */
const valueRules = {
  checkIfDateTenDaysIsValid: (value) => !(daysFromToday(value) < 10),
  checkIfDate18YearsIsValid: (value) => !(time(value) <= inYears(-18).getTime()),
  enterOneAttachmentOnly: (value) => !((value as unknown[]).length > 1),
  locationNotValid: (value) => location(value as object),
  required: (value) => location(value as object),
} satisfies Record<string, (value: unknown) => Verdict>;

/** Rules that look at an empty field too. */
const strictRules = {
  checkboxValidation: (value) => !!value && value !== 'false',
  checkIfNumberIsPositive: (value) => value == null || value === '' || value === false || !(Number(value) < 1),
} satisfies Record<string, (value: unknown) => Verdict>;

/** Rules over two fields of one group, the earlier and the later one. The later one shows the error. */
const groupRules = {
  passwordMatch: [same, 'password', 'confirmPassword'],
  newPasswordMatch: [same, 'newPassword', 'confirmPassword'],

  checkStartEndDate: [dayOrder, 'activityStartDate', 'activityEndDate'],
  checkUseEndDate: [dayOrder, 'useStartDate', 'useEndDate'],
  checkLicenseDateExpiry: [dayOrder, 'licenseIssueDate', 'licenseDateExpiry'],
  checkTerminateAndJoinDate: [dayOrder, 'mosqueJoiningDate', 'terminationDate'],
  checkEventStartEndDate: [dayOrder, 'eventStartDate', 'eventEndDate'],
  activityDateToFrom: [dayOrder, 'activityDateFrom', 'activityDateTo'],
  checkVisitingStartEndDate: [dayOrder, 'startingVisitingDate', 'endingVisitingDate'],

  sixMonthValidation: [withinSixMonths, 'activityStartDate', 'activityEndDate'],
  oneYearAhadValidation: [withinOneYear, 'eventStartDate', 'eventEndDate'],

  endTimeShouldBeMoreThenStartTime: [timeOrder, 'activityStartTime', 'activityEndTime'],
  morningStartTimeShouldBeMoreThenStartTime: [timeOrder, 'workingStartTimeMorning', 'workingEndTimeMorning'],
  eveningStartTimeShouldBeMoreThenStartTime: [timeOrder, 'workingStartTimeEvening', 'workingEndTimeEvening'],
  excutionTimeShouldBeMoreThenStartTime: [timeOrder, 'executionStartTime', 'executionEndTime'],
  workingEndTimeShouldBeMoreThenStartTime: [timeOrder, 'workingTimeFrom', 'workingTimeTo'],
  eventEndTimeShouldBeMoreThenStartTime: [timeOrder, 'eventTimeFrom', 'eventTimeTo'],
} satisfies Record<string, [(first: unknown, second: unknown) => boolean, string, string]>;

function same(first: unknown, second: unknown) {
  return first === second;
}
function dayOrder(first: unknown, second: unknown) {
  return !(noonOf(second as string) < noonOf(first as string));
}
function withinSixMonths(first: unknown, second: unknown) {
  return !(Math.round((time(second) - time(first)) / DAY) > 182);
}
function withinOneYear(first: unknown, second: unknown) {
  const { year, month, day } = partsOf(first as string);
  return !(time(second) >= +momentOf(year + 1, month, day + 1, 0));
}
/** Whole days between the two, give or take half a minute, are no difference between times of day. */
function timeOrder(first: unknown, second: unknown) {
  const difference = time(second) - time(first);
  return !(difference <= 0 || difference % DAY < 30_000);
}

function daysFromToday(value: unknown) {
  return (+noonOf(value as string) - +noonOf(new Date())) / DAY;
}

/** A moment in milliseconds; NaN, with which every comparison is false, for what is no date. */
function time(value: unknown) {
  return Number(readMoment(value));
}

export type FieldValidator = keyof typeof textRules | keyof typeof valueRules | keyof typeof strictRules;
export type GroupValidator = keyof typeof groupRules;

/** The field of the group that shows the rule's error. */
export const errorPath = (name: GroupValidator) => groupRules[name][2];

/** The field that an end has to follow. */
export const beginningOf = (end: unknown) => Object.values(groupRules).find(([, , later]) => later === end)?.[1] ?? '';

/** Whether this day of a stored request still stands as it was sent. */
export const isInTime = (field: FormlyFieldConfig<FieldProps> | undefined, day: unknown) =>
  !!field?.props?.inTime && +noonOf(field.props.inTime) === +noonOf(day as string);

const result = (name: string, verdict: Verdict): ValidationErrors | null =>
  verdict === true ? null : { [verdict || name]: true };

/** What nobody sees is no part of a text, but of a password. */
const seen = (value: unknown, field?: FormlyFieldConfig) =>
  field?.type === 'password' ? String(value) : clean(String(value));

const checks = <V>(
  rules: Record<string, (value: V) => Verdict>,
  read: (value: unknown, field?: FormlyFieldConfig) => V,
  skipEmpty = true,
) =>
  Object.entries(rules).map(([name, rule]) => ({
    name,
    validation: ({ value }: AbstractControl, field?: FormlyFieldConfig) =>
      (skipEmpty && !value) || isInTime(field, value) ? null : result(name, rule(read(value, field))),
  }));

/** Every check by its name, as the form kit takes them. */
export const validators = [
  ...checks(textRules, seen),
  ...checks(valueRules, (value) => value),
  ...checks(strictRules, (value) => value, false),
  ...Object.entries(groupRules).map(([name, [rule, first, second]]) => ({
    name,
    validation: (group: AbstractControl) => {
      const [earlier, later] = [group.get(first), group.get(second)];
      if (!earlier?.value || !later?.value || later.disabled) return null;
      return result(name, rule(earlier.value, later.value));
    },
  })),
];

/** Whether a value passes the checks that its field names. */
export const passes = (field: FormlyFieldConfig, value: unknown): boolean =>
  (field.validators?.['validation'] ?? []).every(({ name }: { name: string }) => {
    const check = validators.find((one) => one.name === name);
    return !check?.validation({ value } as AbstractControl, field);
  });

/** A telephone number in the shape that its field asks for: a landline with the code of the country, or without. */
export function telephoneFor(field: FormlyFieldConfig, text: string): string {
  const number = telephoneNumber(text);
  const shapes = [number, number.replace(/^0(?=[1-9]\d{7}$)/, '00971'), number.replace(/^00971(?=[1-9]\d{7}$)/, '0')];
  return shapes.find((shape) => passes(field, shape)) ?? number;
}

/** The key below `forms.validations` of each error whose text has another name than the error itself. */
const messageKeys: Record<string, string> = {
  pattern: 'invalidPattern',
  passwordMatch: 'passwordMismatch',
  newPasswordMatch: 'passwordMismatch',
  emailValidation: 'wrongEmailPattern',
  numberAndDotOnlyValidation: 'numberOnlyValidation',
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

/** Every error that a field can show, with the key of its text. */
export const messages = [
  ...validators.map(({ name }) => name).filter((name) => !name.endsWith('WithMaxSizeValidation')),
  'maxNumberOfCharecters250',
  'maxNumberOfCharecters2000',
  'pattern',
  'emirateIdValidation',
  'arabicOnlyValidation',
  'emailCompareValidation',
  'chooseLaterDay',
].map((name) => ({ name, key: `forms.validations.${messageKeys[name] ?? name}` }));
