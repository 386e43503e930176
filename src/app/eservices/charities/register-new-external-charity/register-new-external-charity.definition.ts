import { past } from '../../../forms/dates';
import {
  aboveFiles,
  button,
  checkbox,
  Condition,
  dateField,
  Definition,
  digits,
  files,
  FormField,
  inPreview,
  row,
  scans,
  section,
  sentences,
  text,
} from '../../../forms/definition';
import { boardMember } from '../external-charity/external-charity.definition';

/** What the registration says stays as it is once it is returned for a modification. */
const registered: Condition = ({ viewForm, disabled }) => viewForm || disabled;
const fixed: Condition = ({ viewForm, disabled, modify }) => viewForm || disabled || modify;
const isNotNew: Condition = ({ viewForm, returnForCorrection, modify }) => viewForm || returnForCorrection || modify;

const twoLetters = { validators: ['enterAtLeastTwoLetter' as const], disabled: registered };

const charity = (): FormField[] => [
  text('applicantName', 'forms.labels.applicantName', { disabled: true }),
  text('associationName', 'forms.labels.associationName', { disabled: true }),
  text('nameOfAssociationCenterOrFoundation', 'forms.labels.nameOfAssociationCenterOrFoundation', twoLetters),
  text('address', 'forms.labels.address', twoLetters),
  text('bankName', 'forms.labels.bankName', twoLetters),
  digits('accountNumber', 'forms.labels.accountNumber', {
    validators: ['arabicNumebrsValidations', 'enterAtLeastTwoLetter'],
    disabled: registered,
  }),
  text('managerName', 'forms.labels.managerName', twoLetters),
  dateField('licenseIssueDate', 'forms.labels.licenseDateIssue', { ...past(), disabled: isNotNew }),
  dateField('licenseDateExpiry', 'forms.labels.licenseExpirationDate', {
    hide: ({ modify }) => !modify,
    disabled: true,
  }),
  sentences('activityDescription', 'forms.labels.descriptionActivity', {
    validators: ['enterAtLeastOneLetter'],
    disabled: fixed,
  }),
];

const documents = (): FormField[] => [
  ...aboveFiles('forms.labels.documentTitleAndNote'),
  files('statuteoftheassociation', 'forms.labels.statuteOfTheAssociation'),
  files('employeeslist', 'forms.labels.employeesList'),
  files('reportofprogramsandactivities', 'forms.labels.ProgramAndActivitiesReport'),
  files('accountstatementofthelastsixmonths', 'forms.labels.accountstatementForTheLastSixMonths', { expiry: true }),
  files('noobjectioncertificatetoreceivedonations', 'forms.labels.noObjectionCertificateForDonations'),
  files('commerciallicense', 'forms.labels.commercialLicense', { expiry: true }),
];

const isModified: Condition = ({ modify }) => modify;

export const definition = (takeMember: () => void): Definition => [
  row(charity()),
  row(documents(), { disabled: inPreview }),
  row(
    [
      section('forms.labels.BoardofDirectors'),
      ...boardMember({ texts: isModified, cv: isModified }, scans),
      button('addMemberoftheBoardofDirectors', 'forms.buttons.addMemberoftheBoardofDirectors.label', {
        hide: ({ updateMemberData }) => updateMemberData,
        onClick: takeMember,
      }),
      button('updateMemberoftheBoardofDirectors', 'forms.buttons.updateMemberoftheBoardofDirectors.label', {
        hide: ({ updateMemberData }) => !updateMemberData,
        onClick: takeMember,
      }),
    ],
    { hide: ({ viewForm, modify, updateMemberData }) => viewForm || (modify && !updateMemberData) },
  ),
  row([checkbox('terms', 'forms.labels.licenseRegistrationTerms')], { hide: inPreview }),
];
