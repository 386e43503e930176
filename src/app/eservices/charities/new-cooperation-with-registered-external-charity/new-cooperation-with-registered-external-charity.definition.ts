import {
  attachmentsHeader,
  button,
  checkbox,
  Condition,
  divider,
  documentsAndImages,
  files,
  FormDefinition,
  FormField,
  hint,
  isPreview,
  longText,
  mustContainLetter,
  row,
  section,
  SelectOptions,
} from '../../../forms/form-definition';
import type { RowList } from '../../request-form/row-list';
import {
  boardMemberFields,
  cooperationFields,
  externalCharityFields,
} from '../external-charity/external-charity.definition';

const remarkField = (): FormField =>
  longText('remark', 'forms.labels.remark', {
    ...mustContainLetter,
    required: false,
    hide: ({ viewForm }, model) => viewForm && !model['remark'],
  });

const attachmentFields = (): FormField =>
  row(
    [
      ...attachmentsHeader(),
      files('statuteoftheassociation', 'forms.labels.statuteOfTheAssociation', documentsAndImages),
      files('employeeslist', 'forms.labels.employeesList'),
      files('reportofprogramsandactivities', 'forms.labels.reportOfProgramsAndActivities'),
      files('accountstatementofthelastsixmonths', 'forms.labels.accountStatementOfTheLastSixMonths'),
      files('noobjectioncertificatetoreceivedonations', 'forms.labels.noObjectionCertificateFromReceivingDonations'),
      files('commerciallicense', 'forms.labels.commercialLicense', { expiry: true }),
    ],
    { disabled: isPreview },
  );

const always: Condition = () => true;

export const definition = (onCharityChange: SelectOptions['onChange'], board: RowList): FormDefinition => [
  row(cooperationFields(), { disabled: isPreview }),
  row([divider(), ...externalCharityFields(onCharityChange), remarkField()], { disabled: isPreview }),
  attachmentFields(),
  row([
    hint('forms.labels.maxFileSize', { hide: ({ completion }) => !completion }),
    files('report', 'forms.labels.report', {
      hide: ({ pendingReports }) => !pendingReports,
      disabled: ({ viewForm, completion }) => viewForm && !completion,
    }),
  ]),
  row(
    [
      section('forms.labels.updateBoardofDirectors'),
      ...board.createInputFields([
        ...boardMemberFields({
          texts: always,
          cv: ({ modify, modifyDisabledFields }) => modify || modifyDisabledFields,
        }),
        button('updateMemberoftheBoardofDirectors', 'forms.buttons.updateMemberoftheBoardofDirectors.label', {
          onClick: () => board.addEnteredRow(),
        }),
      ]),
    ],
    { hide: ({ updateMemberData }) => !updateMemberData },
  ),
  row([checkbox('terms', 'forms.labels.terms')], { disabled: isPreview }),
];
