import { pastDateBounds } from '../../../forms/dates';
import {
  attachmentsHeader,
  button,
  checkbox,
  Condition,
  dateField,
  digits,
  documentsAndImages,
  files,
  FormDefinition,
  FormField,
  growingText,
  isPreview,
  row,
  section,
  text,
} from '../../../forms/form-definition';
import type { RowList } from '../../request-form/row-list';
import { boardMemberFields } from '../external-charity/external-charity.definition';

const isPreviewOrModification: Condition = ({ viewForm, modify }) => viewForm || modify;

const registrationTextOptions = { validators: ['enterAtLeastTwoLetter' as const], disabled: isPreview };

const charityFields = (): FormField[] => [
  text('applicantName', 'forms.labels.applicantName', { disabled: true }),
  text('associationName', 'forms.labels.associationName', { disabled: true }),
  text(
    'nameOfAssociationCenterOrFoundation',
    'forms.labels.nameOfAssociationCenterOrFoundation',
    registrationTextOptions,
  ),
  text('address', 'forms.labels.address', registrationTextOptions),
  text('bankName', 'forms.labels.bankName', registrationTextOptions),
  digits('accountNumber', 'forms.labels.accountNumber', {
    validators: ['arabicNumebrsValidations', 'enterAtLeastTwoLetter'],
    disabled: isPreview,
  }),
  text('managerName', 'forms.labels.managerName', registrationTextOptions),
  dateField('licenseIssueDate', 'forms.labels.licenseDateIssue', {
    ...pastDateBounds(),
    disabled: isPreviewOrModification,
  }),
  dateField('licenseDateExpiry', 'forms.labels.licenseExpirationDate', {
    hide: ({ modify }) => !modify,
    disabled: true,
  }),
  growingText('activityDescription', 'forms.labels.descriptionActivity', {
    validators: ['enterAtLeastOneLetter'],
    disabled: isPreviewOrModification,
  }),
];

const attachmentFields = (): FormField[] => [
  ...attachmentsHeader('forms.labels.documentTitleAndNote'),
  files('statuteoftheassociation', 'forms.labels.statuteOfTheAssociation'),
  files('employeeslist', 'forms.labels.employeesList'),
  files('reportofprogramsandactivities', 'forms.labels.ProgramAndActivitiesReport'),
  files('accountstatementofthelastsixmonths', 'forms.labels.accountstatementForTheLastSixMonths', { expiry: true }),
  files('noobjectioncertificatetoreceivedonations', 'forms.labels.noObjectionCertificateForDonations'),
  files('commerciallicense', 'forms.labels.commercialLicense', { expiry: true }),
];

const isModification: Condition = ({ modify }) => modify;

export const definition = (board: RowList): FormDefinition => [
  row(charityFields()),
  row(attachmentFields(), { disabled: isPreview }),
  row(
    [
      section('forms.labels.BoardofDirectors'),
      ...board.createInputFields([
        ...boardMemberFields({ texts: isModification, cv: isModification }, documentsAndImages),
        button('addMemberoftheBoardofDirectors', 'forms.buttons.addMemberoftheBoardofDirectors.label', {
          hide: ({ updateMemberData }) => updateMemberData,
          onClick: () => board.addEnteredRow(),
        }),
        button('updateMemberoftheBoardofDirectors', 'forms.buttons.updateMemberoftheBoardofDirectors.label', {
          hide: ({ updateMemberData }) => !updateMemberData,
          onClick: () => board.addEnteredRow(),
        }),
      ]),
    ],
    { hide: ({ viewForm, modify, updateMemberData }) => viewForm || (modify && !updateMemberData) },
  ),
  row([checkbox('terms', 'forms.labels.licenseRegistrationTerms')], { hide: isPreview }),
];
