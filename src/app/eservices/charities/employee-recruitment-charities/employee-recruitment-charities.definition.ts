import { nationalities, optionSet } from '../../../forms/option-lists.service';
import { addYearsToNow, pastDateBounds } from '../../../forms/dates';
import {
  attachmentsHeader,
  button,
  Condition,
  count,
  dateField,
  DateOptions,
  documentsAndImages,
  dropdown,
  files,
  FormDefinition,
  FormField,
  growingText,
  identityNumber,
  images,
  isOptionSelected,
  isPreview,
  longText,
  mobile,
  Model,
  mustContainLetter,
  phone,
  picker,
  radios,
  row,
  section,
  text,
} from '../../../forms/form-definition';
import type { RowList } from '../../request-form/row-list';

const ENTRY_VISA = 266990000;
export const RESIDENCE = 266990001;

const noResidenceDates: Model = {
  dateOfIssuanceOfTheResidency: null,
  expirationDateOfResidence: null,
  identityIssuanceDate: null,
  identityExpirationDate: null,
};

/**
 * Returns empty values for the stored data of an employee that the app must not submit again: the permit, and the dates of
 * a residence visa that the employee no longer has.
 */
export function getClearedEmployeeValues({ typeOfVisa }: { typeOfVisa?: unknown }): Model {
  const hasResidenceVisa = isOptionSelected(typeOfVisa, RESIDENCE);
  return { permitdocument: [], ...(hasResidenceVisa ? {} : noResidenceDates) };
}

/** Columns of the job table. Maps each field key to the translation key of the column header. */
export const jobColumns = {
  jobTitle: 'forms.labels.job',
  functionalDegree: 'forms.labels.functionalDegree',
  totalSalary: 'forms.labels.totalSalary',
  previousWork: 'forms.labels.previousWork',
  descriptionOfJobTasks: 'forms.labels.descriptionOfJobTasks',
};

const isPreviewOrModification: Condition = ({ viewForm, modify }) => viewForm || modify;
/** Whether a submitted request is read-only. It is editable while the employee's residence data is missing. */
const isPreviewWithoutCompletion: Condition = ({ viewForm, completion }) => viewForm && !completion;

const unlessVisaType =
  (type: number): Condition =>
  (_, { typeOfVisa }) =>
    !isOptionSelected(typeOfVisa, type);

/** Field options for the expiry date of a document. */
const expiryDate = (): DateOptions => ({
  minDate: () => new Date(),
  maxDate: addYearsToNow(100),
  mustBeRenewed: true,
});

export interface EmployeeLabels {
  age: string;
  telephone: string;
}

/** Creates the fields for the personal data of a charity's employee. */
export const employeeFields = ({ age, telephone }: EmployeeLabels): FormField[] => [
  text('association', 'forms.labels.association', { disabled: true }),
  text('fullName', 'forms.labels.nameFull', { ...mustContainLetter, disabled: isPreviewOrModification }),
  dropdown('nationality', 'forms.labels.nationality', {
    from: nationalities,
    search: true,
    disabled: isPreviewOrModification,
  }),
  picker('gender', 'forms.labels.gender', { from: optionSet('Gender'), disabled: isPreviewOrModification }),
  dateField('birthdayDate', 'forms.labels.dateOfBirth', {
    ...pastDateBounds(),
    yearsBack: 30,
    disabled: isPreviewOrModification,
  }),
  text('placeOfBirth', 'forms.labels.placeOfBirth', { ...mustContainLetter, disabled: isPreviewOrModification }),
  dropdown('maritalStatus', 'forms.labels.maritalStatus', {
    from: optionSet('Marital Status'),
    disabled: isPreviewOrModification,
  }),
  count('age', age, {
    validators: ['numberOnlyValidation', 'checkIfNumberIsPositive', 'ageLength'],
    disabled: isPreviewOrModification,
  }),
  text('education', 'forms.labels.education', { ...mustContainLetter, disabled: isPreview }),
  text('residence', 'forms.labels.residence', { ...mustContainLetter, disabled: isPreviewOrModification }),
  mobile('mobile', 'forms.labels.mobileNo', { disabled: isPreviewOrModification }),
  phone('telephone', telephone, {
    validators: ['arabicNumebrsValidations', 'numberOnlyValidation', 'mobileSpecificValidation', 'landlineValidation'],
    disabled: isPreviewOrModification,
  }),
  text('addresses', 'forms.labels.address', { ...mustContainLetter, disabled: isPreviewOrModification }),
  radios('typeOfVisa', 'forms.labels.typeOfVisa', {
    from: optionSet('Type of Visa'),
    disabled: isPreviewOrModification,
  }),
  row(
    [
      text('numberOfResidency', 'forms.labels.residenceNumber', { validators: ['enterAtLeastTwoLetter'] }),
      dateField('dateOfIssuanceOfTheResidency', 'forms.labels.dateOfIssuanceOfTheResidency', pastDateBounds()),
      dateField('expirationDateOfResidence', 'forms.labels.expirationDateOfResidence', expiryDate()),
      identityNumber('idNumber', 'forms.labels.idNumber', { required: false, disabled: ({ modify }) => modify }),
      dateField('identityIssuanceDate', 'forms.labels.iDIssuanceDate', pastDateBounds()),
      dateField('identityExpirationDate', 'forms.labels.iDExpirationDate', expiryDate()),
    ],
    { hide: unlessVisaType(RESIDENCE), disabled: isPreviewWithoutCompletion },
  ),
  text('passportNumber', 'forms.labels.passportNo', { validators: ['enterAtLeastTwoLetter'], disabled: isPreview }),
  dateField('passportIssuanceDate', 'forms.labels.passportIssueDate', { ...pastDateBounds(), disabled: isPreview }),
  dateField('passportExpirationDate', 'forms.labels.passportExpiryDate', {
    ...expiryDate(),
    disabled: isPreview,
  }),
];

const remarkField = (): FormField =>
  longText('remark', 'forms.labels.remark', {
    ...mustContainLetter,
    required: false,
    hide: ({ viewForm, returnForCorrection }, model) => !returnForCorrection && !(viewForm && model['remark']),
    disabled: isPreview,
  });

/** Options of the file upload fields that depend on the visa type. The request body contains their files last. */
const visaAttachmentOptions = { submitOrder: 1, submitWhenHidden: true };

export const attachmentFields = (): FormField[] => [
  ...attachmentsHeader('forms.labels.documentTitleAndNote'),
  files('copyofentryvisa', 'forms.labels.CopyOfEntryVisa', {
    ...visaAttachmentOptions,
    hide: unlessVisaType(ENTRY_VISA),
    disabled: isPreview,
  }),
  files('photograph', 'forms.labels.personalPhoto', { ...images, disabled: isPreviewOrModification }),
  files('copyofthenationalidentity', 'forms.labels.copyOfTheNationalId', {
    ...documentsAndImages,
    ...visaAttachmentOptions,
    hide: unlessVisaType(RESIDENCE),
    disabled: isPreviewWithoutCompletion,
  }),
  files('certificateofgoodconduct', 'forms.labels.certificateOfGoodConduct', { disabled: isPreviewOrModification }),
  files('copyofthecvinarabic', 'forms.labels.copyOfTheCnInArabic', { disabled: isPreviewOrModification }),
  files('copyofthepassport', 'forms.labels.passportCopyAttach', { ...documentsAndImages, disabled: isPreview }),
  files('copyofresidencyforexpatriates', 'forms.labels.CopyOfResidencyForExpatriates', {
    ...documentsAndImages,
    ...visaAttachmentOptions,
    hide: unlessVisaType(RESIDENCE),
    disabled: isPreviewWithoutCompletion,
  }),
];

const jobFields = (staff: RowList): FormField[] => [
  section('forms.labels.staff'),
  ...staff.createInputFields([
    text('jobTitle', jobColumns.jobTitle, mustContainLetter),
    text('functionalDegree', jobColumns.functionalDegree),
    count('totalSalary', jobColumns.totalSalary, { validators: ['numberOnlyValidation', 'checkIfNumberIsPositive'] }),
    text('previousWork', jobColumns.previousWork, { ...mustContainLetter, required: false }),
    growingText('descriptionOfJobTasks', jobColumns.descriptionOfJobTasks, mustContainLetter),
    button('addNewEmployee', 'forms.buttons.addNewEmployee.label', { onClick: () => staff.addEnteredRow() }),
  ]),
];

export const definition = (staff: RowList): FormDefinition => [
  row([
    ...employeeFields({ age: 'forms.labels.ageOfApplicant', telephone: 'forms.labels.mobileNoTelephone' }),
    remarkField(),
  ]),
  row(attachmentFields()),
  row(jobFields(staff), { hide: isPreview }),
];
