import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { past } from '../../../forms/dates';
import {
  amount,
  checkbox,
  dateField,
  Definition,
  FieldOptions,
  files,
  FormField,
  given,
  hint,
  inPreview,
  letters,
  localLandline,
  longText,
  mobile,
  photos,
  picker,
  pickList,
  radios,
  repeat,
  row,
  rule,
  scans,
  text,
  when,
} from '../../../forms/definition';
import { OTHER_COUNTRY } from '../../request-form/applicant';

const PART_TIME = 266990001;

const optional = { required: false };
const lettersOnly: FieldOptions = { validators: ['enterLettersOnly'] };
const inPartTime = when('employmentType', PART_TIME);
const salary: FieldOptions = {
  required: false,
  validators: ['numberAndDotOnlyValidation', 'checkIfNumberIsPositive'],
  sent: Number,
};

const fullName = () => text('fullName', 'forms.labels.fullNameOnPassport', lettersOnly);
export const gender = (options?: FieldOptions) =>
  picker('gender', 'forms.labels.gender', { from: optionSet('Gender'), ...options });
export const nationality = () =>
  pickList('nationality', 'forms.labels.nationality', { search: true, from: nationalities });
export const dateOfBirth = () => dateField('dateOfBirth', 'forms.labels.dateOfBirth', past(18));
export const maritalStatus = () =>
  picker('maritalStatus', 'forms.labels.maritalStatus', { from: optionSet('Marital Status') });
export const employmentType = () =>
  radios('employmentType', 'forms.labels.employmentType', { from: optionSet('Candidate Assigned as') });
const company = (label: string) => text('companyName', label, given);

const home = (): FormField[] => [
  text('placeOfBirth', 'forms.labels.placeOfBirth', letters),
  text('lastAcademicEducationLevel', 'forms.labels.educationalQualifications', optional),
  text('address', 'forms.labels.addressInsideUAE', letters),
];

const work = (): FormField[] => [
  localLandline('landline', 'forms.labels.landLineNum', optional),
  text('jobTitle', 'forms.labels.jobTitle'),
  text('functionalClass', 'forms.labels.jobPost', optional),
  amount('netSalary', 'forms.labels.totalSalary', salary),
  text('previousJob', 'forms.labels.previousJob', optional),
  employmentType(),
  text('currentWork', 'forms.labels.currentWork', { ...inPartTime, required: false }),
  amount('bonusAmount', 'forms.labels.bonusAmount', { ...inPartTime, ...salary }),
];

const experience = (): FormField =>
  row(
    [
      repeat('previousExperiences', 'forms.labels.previousExperiences', 4, [
        text('job', 'forms.labels.job', { hideLabel: true, disabled: inPreview }),
      ]),
      rule(),
    ],
    { disabled: inPreview },
  );

const attachments = (): FormField =>
  row(
    [
      hint('forms.labels.maxFileSize'),
      files('passportcopy', 'forms.labels.passportCopy', { ...scans, expiry: true }),
      files('copyoftheacademiccertificate', 'forms.labels.academicCetificateCopy', scans),
      files('personalphoto', 'forms.labels.onePersonalPhoto', { ...photos, multiple: false }),
      files('certificateofgoodconduct', 'forms.labels.certificateOfGoodConduct', optional),
      files('cv', 'forms.labels.cv'),
      checkbox('terms', 'forms.labels.licenseRegistrationTerms', { hide: inPreview }),
    ],
    { disabled: inPreview },
  );

/** The form of a new employee, and of changes to one who is employed. */
export const newDefinition = (): Definition => [
  row([
    company('forms.labels.compName'),
    fullName(),
    nationality(),
    text('otherNationality', 'forms.labels.otherNationality', {
      ...lettersOnly,
      ...when('nationality', OTHER_COUNTRY),
    }),
    mobile('mobileNumber', 'forms.labels.mobileNumberInCountry'),
    gender(),
    dateOfBirth(),
    maritalStatus(),
    ...home(),
    ...work(),
  ]),
  experience(),
  attachments(),
];

export const storedDefinition = (): Definition => [
  row(
    [
      company('forms.labels.companyName'),
      fullName(),
      gender(),
      nationality(),
      dateOfBirth(),
      maritalStatus(),
      ...home(),
      mobile('mobileNumber', 'forms.labels.mobileNumber', optional),
      ...work(),
      longText('cancellationReason', 'forms.labels.cancellationReason', {
        hide: ({ viewForm }, { cancellationReason }) => !viewForm || !cancellationReason,
      }),
    ],
    { disabled: inPreview },
  ),
  experience(),
  attachments(),
];
