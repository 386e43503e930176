import { optionSet, records } from '../../../forms/choice-lists.service';
import {
  ChoiceOptions,
  Condition,
  dateField,
  digits,
  email,
  files,
  FormField,
  letters,
  longText,
  mobile,
  pickList,
  text,
} from '../../../forms/definition';

/** The kinds of documents of an external charity, in the order in which they are sent. */
export const charityFiles = [
  'statuteoftheassociation',
  'employeeslist',
  'reportofprogramsandactivities',
  'accountstatementofthelastsixmonths',
  'noobjectioncertificatetoreceivedonations',
  'commerciallicense',
];

export const withImages = ['doc', 'docx', 'xls', 'xlsx', 'pdf', 'png', 'jpg'];

/** What a cooperation says of itself and of the charity abroad: both are chosen, typed or copied from the registration. */
export const cooperationLists = {
  buildingProjects: optionSet('Building Projects'),
  sponsor: optionSet('Sponsor'),
  seasonalProjects: optionSet('Seasonal Projects'),
  nameOfAssociationCenterOrFoundation: records('qz_rm_externalcharity', 'qz_charitynameabroad', 'getApproveCharity'),
};

/** At least one of the three lists of projects holds a choice. */
const projects = (key: string, others: string[]): FormField =>
  pickList(key, `forms.labels.${key}`, {
    multiple: true,
    search: true,
    required: (_, model) => !others.some((other) => model[other]?.length),
  });

export const cooperation = (): FormField[] => [
  text('associationName', 'forms.labels.associationName', { disabled: true }),
  text('addressCooperation', 'forms.labels.address', { disabled: true }),
  mobile('telNo', 'forms.labels.telNo', { disabled: true }),
  mobile('mobileNo', 'forms.labels.mobileNo', { disabled: true }),
  text('pOBox', 'forms.labels.pOBox', { required: false }),
  digits(
    'accountNumberTransferredForBeneficiary',
    'forms.labels.theAccountNumberFromWhichTheTransferWillMadeBeneficiary',
    { validators: ['arabicNumebrsValidations', 'numberWithDashesValidation'] },
  ),
  text('bankNameCooperation', 'forms.labels.bankName', letters),
  projects('buildingProjects', ['sponsor', 'seasonalProjects']),
  projects('sponsor', ['buildingProjects', 'seasonalProjects']),
  projects('seasonalProjects', ['buildingProjects', 'sponsor']),
  longText('comments', 'forms.labels.comments', { required: false }),
];

export const partner = (choose?: ChoiceOptions['onChange']): FormField[] => [
  pickList('nameOfAssociationCenterOrFoundation', 'forms.labels.nameOfAssociationCenterOrFoundation', {
    search: true,
    disabled: ({ modify }) => modify,
    onChange: choose,
  }),
  text('address', 'forms.labels.address', { disabled: true }),
  digits('accountNumber', 'forms.labels.accountNumber', { disabled: true }),
  text('bankName', 'forms.labels.bankName', { disabled: true }),
  text('managerName', 'forms.labels.managerName', { disabled: ({ modify }) => !modify }),
  dateField('licenseIssueDate', 'forms.labels.licenseDateIssue', { disabled: true }),
];

/** Where a member of the board is typed or changed. */
export const boardMember = (locked: { texts: Condition; cv: Condition }, cvTypes?: string[]): FormField[] => {
  const typed = { ...letters, required: false, disabled: locked.texts };
  return [
    text('boardOfDirectorsEmployeeName', 'forms.labels.fullName', typed),
    text('jobTitleOfDirectors', 'forms.labels.jobTitle', typed),
    digits('phoneNumberOfDirectors', 'forms.labels.mobileNumber', { required: false, disabled: locked.texts }),
    email('emailAddressOfDirectors', 'forms.labels.email', { required: false, disabled: locked.texts }),
    files('passportcopy', 'forms.labels.passportCopy', { types: withImages, expiry: true, required: false }),
    files('cv', 'forms.labels.cv', { types: cvTypes, required: false, disabled: locked.cv }),
  ];
};
