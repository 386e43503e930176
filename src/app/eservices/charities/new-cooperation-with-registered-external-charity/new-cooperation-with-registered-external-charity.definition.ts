import {
  aboveFiles,
  button,
  checkbox,
  ChoiceOptions,
  Condition,
  Definition,
  files,
  FormField,
  hint,
  inPreview,
  letters,
  longText,
  row,
  rule,
  scans,
  section,
} from '../../../forms/definition';
import { boardMember, cooperation, partner } from '../external-charity/external-charity.definition';

const remark = (): FormField =>
  longText('remark', 'forms.labels.remark', {
    ...letters,
    required: false,
    hide: ({ viewForm }, model) => viewForm && !model['remark'],
  });

const documents = (): FormField =>
  row(
    [
      ...aboveFiles(),
      files('statuteoftheassociation', 'forms.labels.statuteOfTheAssociation', scans),
      files('employeeslist', 'forms.labels.employeesList'),
      files('reportofprogramsandactivities', 'forms.labels.reportOfProgramsAndActivities'),
      files('accountstatementofthelastsixmonths', 'forms.labels.accountStatementOfTheLastSixMonths'),
      files('noobjectioncertificatetoreceivedonations', 'forms.labels.noObjectionCertificateFromReceivingDonations'),
      files('commerciallicense', 'forms.labels.commercialLicense', { expiry: true }),
    ],
    { disabled: inPreview },
  );

const always: Condition = () => true;

export const definition = (choose: ChoiceOptions['onChange'], updateMember: () => void): Definition => [
  row(cooperation(), { disabled: inPreview }),
  row([rule(), ...partner(choose), remark()], { disabled: inPreview }),
  documents(),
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
      ...boardMember({ texts: always, cv: ({ modify, modifyDisabledFields }) => modify || modifyDisabledFields }),
      button('updateMemberoftheBoardofDirectors', 'forms.buttons.updateMemberoftheBoardofDirectors.label', {
        onClick: updateMember,
      }),
    ],
    { hide: ({ updateMemberData }) => !updateMemberData },
  ),
  row([checkbox('terms', 'forms.labels.terms')], { disabled: inPreview }),
];
