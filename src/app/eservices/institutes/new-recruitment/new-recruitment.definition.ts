import { nationalities, optionSet } from '../../../forms/option-lists.service';
import { pastDateBounds } from '../../../forms/dates';
import {
  amount,
  checkbox,
  dateField,
  divider,
  documentsAndImages,
  dropdown,
  FieldOptions,
  files,
  FormDefinition,
  FormField,
  hint,
  images,
  isPreview,
  localLandline,
  longText,
  mobile,
  mustContainLetter,
  picker,
  prefilled,
  radios,
  repeat,
  row,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import { OTHER_COUNTRY } from '../../request-form/applicant';

const PART_TIME = 266990001;

const optional = { required: false };
const lettersOnly: FieldOptions = { validators: ['enterLettersOnly'] };
const visibleForPartTime = visibleWhenSelected('employmentType', PART_TIME);
const amountOptions: FieldOptions = {
  required: false,
  validators: ['numberAndDotOnlyValidation', 'checkIfNumberIsPositive'],
  serialize: Number,
};

const fullNameField = () => text('fullName', 'forms.labels.fullNameOnPassport', lettersOnly);
export const genderField = (options?: FieldOptions) =>
  picker('gender', 'forms.labels.gender', { from: optionSet('Gender'), ...options });
export const nationalityField = () =>
  dropdown('nationality', 'forms.labels.nationality', { search: true, from: nationalities });
export const dateOfBirthField = () => dateField('dateOfBirth', 'forms.labels.dateOfBirth', pastDateBounds(18));
export const maritalStatusField = () =>
  picker('maritalStatus', 'forms.labels.maritalStatus', { from: optionSet('Marital Status') });
export const employmentTypeField = () =>
  radios('employmentType', 'forms.labels.employmentType', { from: optionSet('Candidate Assigned as') });
const companyField = (label: string) => text('companyName', label, prefilled);

const personalFields = (): FormField[] => [
  text('placeOfBirth', 'forms.labels.placeOfBirth', mustContainLetter),
  text('lastAcademicEducationLevel', 'forms.labels.educationalQualifications', optional),
  text('address', 'forms.labels.addressInsideUAE', mustContainLetter),
];

const jobFields = (): FormField[] => [
  localLandline('landline', 'forms.labels.landLineNum', optional),
  text('jobTitle', 'forms.labels.jobTitle'),
  text('functionalClass', 'forms.labels.jobPost', optional),
  amount('netSalary', 'forms.labels.totalSalary', amountOptions),
  text('previousJob', 'forms.labels.previousJob', optional),
  employmentTypeField(),
  text('currentWork', 'forms.labels.currentWork', { ...visibleForPartTime, required: false }),
  amount('bonusAmount', 'forms.labels.bonusAmount', { ...visibleForPartTime, ...amountOptions }),
];

const experienceFields = (): FormField =>
  row(
    [
      repeat('previousExperiences', 'forms.labels.previousExperiences', 4, [
        text('job', 'forms.labels.job', { hideLabel: true, disabled: isPreview }),
      ]),
      divider(),
    ],
    { disabled: isPreview },
  );

const attachmentFields = (): FormField =>
  row(
    [
      hint('forms.labels.maxFileSize'),
      files('passportcopy', 'forms.labels.passportCopy', { ...documentsAndImages, expiry: true }),
      files('copyoftheacademiccertificate', 'forms.labels.academicCetificateCopy', documentsAndImages),
      files('personalphoto', 'forms.labels.onePersonalPhoto', { ...images, multiple: false }),
      files('certificateofgoodconduct', 'forms.labels.certificateOfGoodConduct', optional),
      files('cv', 'forms.labels.cv'),
      checkbox('terms', 'forms.labels.licenseRegistrationTerms', { hide: isPreview }),
    ],
    { disabled: isPreview },
  );

/** Creates the form to register a new employee or to modify the data of an employee. */
export const newDefinition = (): FormDefinition => [
  row([
    companyField('forms.labels.compName'),
    fullNameField(),
    nationalityField(),
    text('otherNationality', 'forms.labels.otherNationality', {
      ...lettersOnly,
      ...visibleWhenSelected('nationality', OTHER_COUNTRY),
    }),
    mobile('mobileNumber', 'forms.labels.mobileNumberInCountry'),
    genderField(),
    dateOfBirthField(),
    maritalStatusField(),
    ...personalFields(),
    ...jobFields(),
  ]),
  experienceFields(),
  attachmentFields(),
];

export const storedDefinition = (): FormDefinition => [
  row(
    [
      companyField('forms.labels.companyName'),
      fullNameField(),
      genderField(),
      nationalityField(),
      dateOfBirthField(),
      maritalStatusField(),
      ...personalFields(),
      mobile('mobileNumber', 'forms.labels.mobileNumber', optional),
      ...jobFields(),
      longText('cancellationReason', 'forms.labels.cancellationReason', {
        hide: ({ viewForm }, { cancellationReason }) => !viewForm || !cancellationReason,
      }),
    ],
    { disabled: isPreview },
  ),
  experienceFields(),
  attachmentFields(),
];
