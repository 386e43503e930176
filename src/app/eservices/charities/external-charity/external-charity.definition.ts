import { optionSet, records } from '../../../forms/choice-lists.service';
import {
  ChoiceOptions,
  Condition,
  dateField,
  digits,
  email,
  files,
  FilesOptions,
  FormField,
  letters,
  longText,
  mobile,
  mobileOrLandline,
  phone,
  pickList,
  scans,
  text,
  whole,
} from '../../../forms/definition';

/** The documents of an external charity. */
export const charityFiles = [
  'statuteoftheassociation',
  'employeeslist',
  'reportofprogramsandactivities',
  'accountstatementofthelastsixmonths',
  'noobjectioncertificatetoreceivedonations',
  'commerciallicense',
];

/** At least one of the three lists of projects holds a choice. */
const projects = (key: string, name: string, others: string[]): FormField =>
  pickList(key, `forms.labels.${key}`, {
    from: optionSet(name),
    multiple: true,
    search: true,
    required: (_, model) => !others.some((other) => model[other]?.length),
  });

export const cooperation = (): FormField[] => [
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
  text('bankNameCooperation', 'forms.labels.bankName', letters),
  projects('buildingProjects', 'Building Projects', ['sponsor', 'seasonalProjects']),
  projects('sponsor', 'Sponsor', ['buildingProjects', 'seasonalProjects']),
  projects('seasonalProjects', 'Seasonal Projects', ['buildingProjects', 'sponsor']),
  longText('comments', 'forms.labels.comments', { required: false }),
];

export const partner = (choose?: ChoiceOptions['onChange']): FormField[] => [
  pickList('nameOfAssociationCenterOrFoundation', 'forms.labels.nameOfAssociationCenterOrFoundation', {
    from: records('qz_rm_externalcharity', 'qz_charitynameabroad', 'getApproveCharity'),
    search: true,
    disabled: ({ modify }) => modify,
    onChange: choose,
  }),
  text('address', 'forms.labels.address', { disabled: true }),
  digits('accountNumber', 'forms.labels.accountNumber', { disabled: true }),
  text('bankName', 'forms.labels.bankName', { disabled: true }),
  text('managerName', 'forms.labels.managerName', { disabled: ({ modify }) => !modify }),
  dateField('licenseIssueDate', 'forms.labels.licenseDateIssue', { disabled: true, sent: whole }),
];

/** Where a member of the board is typed or changed. His files are sent with him. */
export const boardMember = (locked: { texts: Condition; cv: Condition }, cv?: FilesOptions): FormField[] => {
  const typed = { disabled: locked.texts };
  return [
    text('boardOfDirectorsEmployeeName', 'forms.labels.fullName', { ...letters, ...typed }),
    text('jobTitleOfDirectors', 'forms.labels.jobTitle', { ...letters, ...typed }),
    phone('phoneNumberOfDirectors', 'forms.labels.mobileNumber', typed),
    email('emailAddressOfDirectors', 'forms.labels.email', typed),
    files('passportcopy', 'forms.labels.passportCopy', { ...scans, expiry: true, apart: true }),
    files('cv', 'forms.labels.cv', { ...cv, disabled: locked.cv, apart: true }),
  ];
};
