import { FormControl, FormGroup } from '@angular/forms';
import ar from '../../../public/assets/i18n/ar.json';
import en from '../../../public/assets/i18n/en.json';
import { validationMessages, validators } from './validators';

const check = (name: string) => validators.find((validator) => validator.name === name)!.validation;
const errors = (result: object | null) => (result ? Object.keys(result).join() : 'passes');

/**
 * Test values by rule: the value, and "passes" or the name of the expected error. Without a name, the error is called
 * like the rule.
 */
const fieldCases: Record<string, [value: unknown, verdict?: string][]> = {
  numberOnlyValidation: [['0123', 'passes'], ['12\n', 'passes'], ['12 3'], ['1.5'], ['٣']],
  numberAndDotOnlyValidation: [
    ['12.50', 'passes'],
    ['12', 'passes'],
    ['12.'],
    ['.5'],
    ['1.2.3'],
    ['1.000', 'tooManyDecimals'],
  ],
  numberWithDashesValidation: [['04 - 123', 'passes'], ['- -'], ['12a']],
  arabicNumebrsValidations: [['12a', 'passes'], ['١٢'], ['سلام']],
  enterLettersOnly: [
    ...['Ali علي', 'محمّد', 'Al-Zaabi', 'Isma’il', 'Mohammed A. Khan', 'José', 'علی\u200Cرضا', 'ฟาติมา'].map(
      (name): [string, string] => [name, 'passes'],
    ),
    ...['Ali 2', 'Ali ٢', 'Ali & Sons', 'a_b', '- .'].map((name): [string] => [name]),
  ],
  enterAtLeastOneLetter: [['1a', 'passes'], ['1ع', 'passes'], ['Мир', 'passes'], ['和平', 'passes'], ['123'], ['1-٢.']],
  checkIfContainLetter: [['1a', 'passes'], ['123']],
  enterAtLeastTwoLetter: [['3', 'passes'], ['٣', 'passes'], [' a ']],
  cannotContainSpace: [['a\tb', 'passes'], ['a b']],
  emailValidation: [
    ['name.last-one@mail.example.com', 'passes'],
    ['\u200Fname@example.com ', 'passes'],
    ['!! name@example.ae'],
    ['!!name@example.ae', 'passes'],
    ['name@example.photography', 'passes'],
    ['name@example'],
    ['name@example.a'],
    ['a'.repeat(50_000)],
  ],
  checkIfUrlIsValid: [['see velmo.ae', 'passes'], ['https://velmo.ae/a?b=c', 'passes'], ['WWW.VELMO.AE'], ['velmo']],
  mobileValidation: [
    ['0501234567', 'passes'],
    ['050123456', 'landlineValidationlength9'],
    ['00971501234567', 'passes'],
    ['0097150123456', 'landlineValidationlength14'],
    ['0601234567'],
    ['0'],
  ],
  internationalMobileValidation: [
    ['0501234567', 'passes'],
    ['050123456', 'landlineValidationlength9'],
    ['00971501234567', 'passes'],
    ['0097150123456', 'landlineValidationlength14'],
    ['00447700900123', 'passes'],
    ['006581234567', 'passes'],
    ['501234567'],
    ['00501234567'],
    ['000501234567'],
  ],
  landlineValidationlength9: [['050 123 45', 'passes'], ['0501'], ['061', 'passes']],
  landlineValidationlength14: [['00971501234567', 'passes'], ['009715'], ['0501', 'landlineValidationlength9']],
  mobile00971Validation: [['0097141234567', 'passes'], ['041234567'], ['009714', 'landlineValidationlength13']],
  landlineValidationlength13: [['0097141234567', 'passes'], ['009714'], ['04', 'mobile00971Validation']],
  landlineValidation: [['041234567', 'passes'], ['04123456']],
  mobileSpecificValidation: [['04123', 'passes'], ['0504']],
  phonePatternValidation: [['0501234567', 'passes'], ['0097142223333', 'passes'], ['042223333'], ['050123456']],
  emirateIdValidationLength: [['784198712345671', 'passes'], ['784-1987-1234567-1']],
  invalidEmirateId: [
    ['784-1987-1234567-1', 'passes'],
    ['784198712345671', 'passes'],
    ['784 1987 1234567 1 ', 'passes'],
    ['784-1987-123456', 'emirateIdShouldBe15Chars'],
    ['784-1987-123456a-1', 'invalidEmirateIdPattern'],
    ['000-0000-0000000-0'],
    ['٠٠٠٠٠٠٠٠٠٠٠٠٠٠٠', 'passes'],
    ['۷۸۴۱۹۸۷۱۲۳۴۵۶۷۱', 'passes'],
  ],
  emirateIdShouldBe15Chars: [['784']],
  invalidEmirateIdPattern: [['784-1987-123456a-1']],
  passwordStrengthUpperCase: [['Aa1!aaaa', 'passes'], ['aaa'], ['AAAAAAAA', 'passwordStrengthSmallChar']],
  passwordStrengthSmallChar: [['AAA']],
  passwordStrengthSpecialCase: [['Aa1 ~`aaaa'], ['Aa1\\aaaa', 'passes']],
  passwordStrengthInteger: [['Aa!!aaaa']],
  passwordStrengthMinLength: [['Aa1!aaa']],
  checkIfNumberIsNegative: [['-0.5', 'passes'], [0, 'passes'], ['text', 'passes'], [-1]],
  checkIfNumberIsPositive: [[1, 'passes'], [null, 'passes'], ['', 'passes'], ['text', 'passes'], [0], ['0'], [0.5]],
  checkIfDecimalNumber: [['12', 'passes'], [2.5], ['text']],
  ageLength: [['120', 'passes'], [1200]],
  checkIfDateTenDaysIsValid: [
    ['2026-03-15T08:00:00Z', 'passes'],
    ['2026-03-14T13:00:00Z'],
    ['2026-03-01T12:00:00Z'],
    ['no date', 'passes'],
  ],
  checkIfDate18YearsIsValid: [[new Date('2008-03-05T12:00:01Z'), 'passes'], ['2008-03-05T12:00:00Z']],
  checkboxValidation: [[true, 'passes'], [false], [null], ['false']],
  enterOneAttachmentOnly: [[[{}], 'passes'], [[], 'passes'], [[{}, {}]]],
  locationNotValid: [
    [{ lat: 25.2, long: 55.3, address: 'Karsa' }, 'passes'],
    [{ lat: '', long: '', address: 'Karsa' }],
    [[], 'required'],
  ],
  required: [[[]], [{ lat: '', long: '', address: 'Karsa' }, 'locationNotValid']],
  inputWithMaxSizeValidation: [
    ['a'.repeat(250), 'passes'],
    ['a'.repeat(251), 'maxNumberOfCharecters250'],
  ],
  textareaWithMaxSizeValidation: [
    ['a'.repeat(2000), 'passes'],
    ['a'.repeat(2001), 'maxNumberOfCharecters2000'],
  ],
};

/** Test values by rule for two fields: the keys of the fields, then pairs of values. Pairs with "fails" are invalid. */
const groupCases: Record<string, [fields: [string, string], ...cases: [unknown, unknown, 'fails'?][]]> = {
  passwordMatch: [
    ['password', 'confirmPassword'],
    ['Aa1!', 'Aa1!'],
    ['Aa1!', 'aa1!', 'fails'],
    ['Aa1!', ''],
  ],
  newPasswordMatch: [
    ['newPassword', 'confirmPassword'],
    ['Aa1!', 'Aa1! ', 'fails'],
  ],
  checkStartEndDate: [
    ['activityStartDate', 'activityEndDate'],
    ['2026-03-10T15:00', '2026-03-10T09:00'],
    ['2026-03-10T15:00', '2026-03-09T16:00', 'fails'],
    ['2026-03-10T15:00', null],
    [null, '2026-03-09T16:00'],
    ['no date', '2026-03-09T16:00'],
  ],
  checkUseEndDate: [
    ['useStartDate', 'useEndDate'],
    ['2026-03-10', '2026-03-08', 'fails'],
  ],
  checkLicenseDateExpiry: [
    ['licenseIssueDate', 'licenseDateExpiry'],
    ['2026-03-10', '2026-03-08', 'fails'],
  ],
  checkTerminateAndJoinDate: [
    ['mosqueJoiningDate', 'terminationDate'],
    ['2026-03-10', '2026-03-08', 'fails'],
  ],
  checkEventStartEndDate: [
    ['eventStartDate', 'eventEndDate'],
    ['2026-03-10', '2026-03-08', 'fails'],
  ],
  activityDateToFrom: [
    ['activityDateFrom', 'activityDateTo'],
    ['2026-03-10', '2026-03-08', 'fails'],
  ],
  checkVisitingStartEndDate: [
    ['startingVisitingDate', 'endingVisitingDate'],
    ['2026-03-10', '2026-03-08', 'fails'],
  ],
  sixMonthValidation: [
    ['activityStartDate', 'activityEndDate'],
    ['2026-01-01T00:00', '2026-07-02T00:00'],
    ['2026-01-01T00:00', '2026-07-03T00:00', 'fails'],
  ],
  oneYearAhadValidation: [
    ['eventStartDate', 'eventEndDate'],
    ['2026-03-10T08:00', '2027-03-10T23:00'],
    ['2026-03-10T08:00', '2027-03-11T00:00', 'fails'],
    ['2028-02-29T08:00', '2029-03-01T23:00'],
    ['2028-02-29T08:00', '2029-03-02T00:00', 'fails'],
  ],
  endTimeShouldBeMoreThenStartTime: [
    ['activityStartTime', 'activityEndTime'],
    ['2026-03-10T09:00', '2026-03-10T09:01'],
    ['2026-03-10T09:00', '2026-03-10T09:00', 'fails'],
    ['2026-03-10T09:00', '2026-03-10T08:59', 'fails'],
    ['2026-03-10T09:00:00', '2026-03-12T09:00:29', 'fails'],
    ['2026-03-12T09:00', '2026-03-10T13:00'],
    ['2026-03-10T13:00', '2026-03-12T09:00', 'fails'],
    // 11:00 PM and 1:00 AM in UTC.
    ['2026-03-10T03:00', '2026-03-10T05:00'],
  ],
  morningStartTimeShouldBeMoreThenStartTime: [
    ['workingStartTimeMorning', 'workingEndTimeMorning'],
    ['2026-03-10T09:00', '2026-03-10T08:00', 'fails'],
  ],
  eveningStartTimeShouldBeMoreThenStartTime: [
    ['workingStartTimeEvening', 'workingEndTimeEvening'],
    ['2026-03-10T09:00', '2026-03-10T08:00', 'fails'],
  ],
  excutionTimeShouldBeMoreThenStartTime: [
    ['executionStartTime', 'executionEndTime'],
    ['2026-03-10T09:00', '2026-03-10T08:00', 'fails'],
  ],
  workingEndTimeShouldBeMoreThenStartTime: [
    ['workingTimeFrom', 'workingTimeTo'],
    ['2026-03-10T09:00', '2026-03-10T08:00', 'fails'],
  ],
  eventEndTimeShouldBeMoreThenStartTime: [
    ['eventTimeFrom', 'eventTimeTo'],
    ['2026-03-10T09:00', '2026-03-10T08:00', 'fails'],
  ],
};

describe('Form validators', () => {
  beforeEach(() => vi.useFakeTimers({ now: new Date('2026-03-05T12:00:00Z') }));
  afterEach(() => vi.useRealTimers());

  it('have test cases for each rule', () => {
    expect(validators.map(({ name }) => name).sort()).toEqual(
      [...Object.keys(fieldCases), ...Object.keys(groupCases)].sort(),
    );
    expect(validators).toHaveLength(58);
  });

  it.each(Object.entries(fieldCases))('%s returns the expected errors', (name, cases) => {
    const verdicts = cases.map(([value]) => errors(check(name)(new FormControl(value))));
    expect(verdicts).toEqual(cases.map(([, verdict]) => verdict ?? name));
  });

  it('cannotContainSpace also rejects a space at the end of a password', () => {
    const [control, field] = [new FormControl('Aa1! '), { type: 'password' }];
    const { validation } = validators.find(({ name }) => name === 'cannotContainSpace')!;
    expect([validation(control), validation(control, field)]).toEqual([null, { cannotContainSpace: true }]);
  });

  it('checkIfNumberIsPositive accepts 0 only if the submitted request contains it', () => {
    const validate = (value: unknown, storedValue: unknown) =>
      check('checkIfNumberIsPositive')(new FormControl(value), { props: { storedValue } });
    expect([validate(0, 0), validate('0', '0.0000')]).toEqual([null, null]);
    expect([undefined, null, '', 5].filter((storedValue) => !validate(0, storedValue))).toEqual([]);
  });

  it('accept an empty value, except checkboxValidation', () => {
    const empty = [null, undefined, '', false].map((value) => new FormControl(value));
    const strict = Object.keys(fieldCases).filter((name) => empty.some((field) => check(name)(field)));
    expect(strict).toEqual(['checkboxValidation']);
  });

  it.each(Object.entries(groupCases))('%s compares the values of two fields', (name, [[first, second], ...cases]) => {
    const group = ([one, other]: unknown[]) =>
      new FormGroup({ [first]: new FormControl(one), [second]: new FormControl(other) });
    const verdicts = cases.map((values) => errors(check(name)(group(values))));
    expect(verdicts).toEqual(cases.map(([, , fails]) => (fails ? name : 'passes')));
  });

  it('have an error message in English and Arabic', () => {
    const without = validationMessages.filter(({ key }) => {
      const name = key.split('.').at(-1) as keyof typeof en.forms.validations;
      return !en.forms.validations[name] || !ar.forms.validations[name];
    });
    expect(without).toEqual([]);
    expect(validationMessages).toHaveLength(64);
  });
});
