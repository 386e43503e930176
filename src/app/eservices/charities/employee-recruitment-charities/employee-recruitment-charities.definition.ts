import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { inYears, past } from '../../../forms/dates';
import {
  aboveFiles,
  button,
  chosen,
  Condition,
  count,
  dateField,
  DateOptions,
  Definition,
  files,
  FormField,
  identityNumber,
  inPreview,
  letters,
  longText,
  mobile,
  Model,
  phone,
  photos,
  picker,
  pickList,
  radios,
  row,
  scans,
  section,
  sentences,
  text,
} from '../../../forms/definition';

const ENTRY_VISA = 266990000;
export const RESIDENCE = 266990001;

/** Without a residence the record's dates of it say nothing. */
export const withoutResidence = ({ typeOfVisa }: { typeOfVisa?: unknown }): Model =>
  chosen(typeOfVisa, RESIDENCE)
    ? {}
    : {
        dateOfIssuanceOfTheResidency: null,
        expirationDateOfResidence: null,
        identityIssuanceDate: null,
        identityExpirationDate: null,
      };

/** What is said of the post, with the captions. */
export const post = {
  jobTitle: 'forms.labels.job',
  functionalDegree: 'forms.labels.functionalDegree',
  totalSalary: 'forms.labels.totalSalary',
  previousWork: 'forms.labels.previousWork',
  descriptionOfJobTasks: 'forms.labels.descriptionOfJobTasks',
};

/** What stays as it is while an employee's data are changed. */
const fixed: Condition = ({ viewForm, modify }) => viewForm || modify;
/** What a preview opens when the employee's residence is still to be told. */
const residence: Condition = ({ viewForm, completion }) => viewForm && !completion;

const withoutVisa =
  (type: number): Condition =>
  (_, { typeOfVisa }) =>
    !chosen(typeOfVisa, type);

const future = (): DateOptions => ({ minDate: () => new Date(), maxDate: inYears(100) });

export interface Wording {
  age: string;
  telephone: string;
}

/** An employee of a charity. */
export const employee = ({ age, telephone }: Wording): FormField[] => [
  text('association', 'forms.labels.association', { disabled: true }),
  text('fullName', 'forms.labels.nameFull', { ...letters, disabled: fixed }),
  pickList('nationality', 'forms.labels.nationality', { from: nationalities, search: true, disabled: fixed }),
  picker('gender', 'forms.labels.gender', { from: optionSet('Gender'), disabled: fixed }),
  dateField('birthdayDate', 'forms.labels.dateOfBirth', { ...past(), yearsBack: 30, disabled: fixed }),
  text('placeOfBirth', 'forms.labels.placeOfBirth', { ...letters, disabled: fixed }),
  pickList('maritalStatus', 'forms.labels.maritalStatus', { from: optionSet('Marital Status'), disabled: fixed }),
  count('age', age, {
    validators: ['numberOnlyValidation', 'checkIfNumberIsPositive', 'ageLength'],
    disabled: fixed,
  }),
  text('education', 'forms.labels.education', { ...letters, disabled: inPreview }),
  text('residence', 'forms.labels.residence', { ...letters, disabled: fixed }),
  mobile('mobile', 'forms.labels.mobileNo', { disabled: fixed }),
  phone('telephone', telephone, {
    validators: ['arabicNumebrsValidations', 'numberOnlyValidation', 'mobileSpecificValidation', 'landlineValidation'],
    disabled: fixed,
  }),
  text('addresses', 'forms.labels.address', { ...letters, disabled: fixed }),
  radios('typeOfVisa', 'forms.labels.typeOfVisa', { from: optionSet('Type of Visa'), disabled: fixed }),
  row(
    [
      text('numberOfResidency', 'forms.labels.residenceNumber', { validators: ['enterAtLeastTwoLetter'] }),
      dateField('dateOfIssuanceOfTheResidency', 'forms.labels.dateOfIssuanceOfTheResidency', past()),
      dateField('expirationDateOfResidence', 'forms.labels.expirationDateOfResidence', future()),
      identityNumber('idNumber', 'forms.labels.idNumber', { required: false, disabled: ({ modify }) => modify }),
      dateField('identityIssuanceDate', 'forms.labels.iDIssuanceDate', past()),
      dateField('identityExpirationDate', 'forms.labels.iDExpirationDate', future()),
    ],
    { hide: withoutVisa(RESIDENCE), disabled: residence },
  ),
  text('passportNumber', 'forms.labels.passportNo', { validators: ['enterAtLeastTwoLetter'], disabled: inPreview }),
  dateField('passportIssuanceDate', 'forms.labels.passportIssueDate', { ...past(), disabled: inPreview }),
  dateField('passportExpirationDate', 'forms.labels.passportExpiryDate', { ...future(), disabled: inPreview }),
];

const remark = (): FormField =>
  longText('remark', 'forms.labels.remark', {
    ...letters,
    required: false,
    hide: ({ viewForm, returnForCorrection }, model) => !returnForCorrection && !(viewForm && model['remark']),
    disabled: inPreview,
  });

/** What depends on the visa goes last, and stays with the request when the visa changes. */
const ofVisa = { place: 1, sentHidden: true };

export const attachments = (): FormField[] => [
  ...aboveFiles('forms.labels.documentTitleAndNote'),
  files('copyofentryvisa', 'forms.labels.CopyOfEntryVisa', {
    ...ofVisa,
    hide: withoutVisa(ENTRY_VISA),
    disabled: inPreview,
  }),
  files('photograph', 'forms.labels.personalPhoto', { ...photos, disabled: fixed }),
  files('copyofthenationalidentity', 'forms.labels.copyOfTheNationalId', {
    ...scans,
    ...ofVisa,
    hide: withoutVisa(RESIDENCE),
    disabled: residence,
  }),
  files('certificateofgoodconduct', 'forms.labels.certificateOfGoodConduct', { disabled: fixed }),
  files('copyofthecvinarabic', 'forms.labels.copyOfTheCnInArabic', { disabled: fixed }),
  files('copyofthepassport', 'forms.labels.passportCopyAttach', { ...scans, disabled: inPreview }),
  files('copyofresidencyforexpatriates', 'forms.labels.CopyOfResidencyForExpatriates', {
    ...scans,
    ...ofVisa,
    hide: withoutVisa(RESIDENCE),
    disabled: residence,
  }),
];

const staff = (add: () => void): FormField[] => [
  section('forms.labels.staff'),
  text('jobTitle', post.jobTitle, letters),
  text('functionalDegree', post.functionalDegree),
  count('totalSalary', post.totalSalary, { validators: ['numberOnlyValidation', 'checkIfNumberIsPositive'] }),
  text('previousWork', post.previousWork, letters),
  sentences('descriptionOfJobTasks', post.descriptionOfJobTasks, letters),
  button('addNewEmployee', 'forms.buttons.addNewEmployee.label', { onClick: add }),
];

export const definition = (addPost: () => void): Definition => [
  row([...employee({ age: 'forms.labels.ageOfApplicant', telephone: 'forms.labels.mobileNoTelephone' }), remark()]),
  row(attachments()),
  row(staff(addPost), { hide: inPreview }),
];
