import { optionSet, records } from '../../../forms/option-lists.service';
import {
  Condition,
  dateField,
  digits,
  documentsAndImages,
  dropdown,
  email,
  files,
  FilesOptions,
  FormField,
  longText,
  mobile,
  mobileOrLandline,
  mustContainLetter,
  phone,
  SelectOptions,
  serializeUnchanged,
  text,
} from '../../../forms/form-definition';

/** Types of the documents that an external charity must provide. */
export const charityDocumentTypes = [
  'statuteoftheassociation',
  'employeeslist',
  'reportofprogramsandactivities',
  'accountstatementofthelastsixmonths',
  'noobjectioncertificatetoreceivedonations',
  'commerciallicense',
];

/** Creates a dropdown for projects. It is required if the other project dropdowns are empty. */
const projectField = (key: string, name: string, otherKeys: string[]): FormField =>
  dropdown(key, `forms.labels.${key}`, {
    from: optionSet(name),
    multiple: true,
    search: true,
    required: (_, model) => !otherKeys.some((other) => model[other]?.length),
  });

export const cooperationFields = (): FormField[] => [
  text('associationName', 'forms.labels.associationName', { disabled: true }),
  text('addressCooperation', 'forms.labels.address', { disabled: true }),
  mobileOrLandline('telNo', 'forms.labels.telNo', { disabled: true }),
  mobile('mobileNo', 'forms.labels.mobileNo', { disabled: true }),
  text('pOBox', 'forms.labels.pOBox', { required: false }),
  digits(
    'accountNumberTransferredForBeneficiary',
    'forms.labels.theAccountNumberFromWhichTheTransferWillMadeBeneficiary',
    { validators: ['arabicNumebrsValidations', 'numberWithDashesValidation'] },
  ),
  text('bankNameCooperation', 'forms.labels.bankName', mustContainLetter),
  projectField('buildingProjects', 'Building Projects', ['sponsor', 'seasonalProjects']),
  projectField('sponsor', 'Sponsor', ['buildingProjects', 'seasonalProjects']),
  projectField('seasonalProjects', 'Seasonal Projects', ['buildingProjects', 'sponsor']),
  longText('comments', 'forms.labels.comments', { required: false }),
];

export const externalCharityFields = (onCharityChange?: SelectOptions['onChange']): FormField[] => [
  dropdown('nameOfAssociationCenterOrFoundation', 'forms.labels.nameOfAssociationCenterOrFoundation', {
    from: records('qz_rm_externalcharity', 'qz_charitynameabroad', 'getApproveCharity'),
    search: true,
    disabled: ({ modify }) => modify,
    onChange: onCharityChange,
  }),
  text('address', 'forms.labels.address', { disabled: true }),
  digits('accountNumber', 'forms.labels.accountNumber', { disabled: true }),
  text('bankName', 'forms.labels.bankName', { disabled: true }),
  text('managerName', 'forms.labels.managerName', { disabled: ({ modify }) => !modify }),
  dateField('licenseIssueDate', 'forms.labels.licenseDateIssue', { disabled: true, serialize: serializeUnchanged }),
];

/** Creates the fields in which the user adds or edits a board member. */
export const boardMemberFields = (disabled: { texts: Condition; cv: Condition }, cv?: FilesOptions): FormField[] => {
  const textOptions = { disabled: disabled.texts };
  return [
    text('boardOfDirectorsEmployeeName', 'forms.labels.fullName', { ...mustContainLetter, ...textOptions }),
    text('jobTitleOfDirectors', 'forms.labels.jobTitle', { ...mustContainLetter, ...textOptions }),
    phone('phoneNumberOfDirectors', 'forms.labels.mobileNumber', textOptions),
    email('emailAddressOfDirectors', 'forms.labels.email', textOptions),
    files('passportcopy', 'forms.labels.passportCopy', { ...documentsAndImages, expiry: true, submitSeparately: true }),
    files('cv', 'forms.labels.cv', { ...cv, disabled: disabled.cv, submitSeparately: true }),
  ];
};
