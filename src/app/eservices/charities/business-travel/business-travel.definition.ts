import { optionSet, records } from '../../../forms/option-lists.service';
import {
  attachmentsHeader,
  button,
  checkbox,
  dateField,
  divider,
  dropdown,
  files,
  FormDefinition,
  growingText,
  isPreview,
  mustContainLetter,
  row,
  section,
  serializeUnchanged,
  text,
} from '../../../forms/form-definition';
import type { RowList } from '../../request-form/row-list';

export const definition = (delegation: RowList): FormDefinition => [
  row(
    [
      text('association', 'forms.labels.association', { disabled: true }),
      dropdown('countryName', 'forms.labels.countryName', { search: true, from: optionSet('Country Name') }),
      text('cityName', 'forms.labels.cityName', mustContainLetter),
      growingText('thePurposeFromTheVisit', 'forms.labels.ThePurposeFromTheVisit', mustContainLetter),
      dateField('startingVisitingDate', 'forms.labels.visitStartDate'),
      dateField('endingVisitingDate', 'forms.labels.endingVisitingDate', {
        minDate: (_, { startingVisitingDate }) => startingVisitingDate,
      }),
      ...attachmentsHeader(),
      files('travelpermitordecision', 'forms.labels.travelPermitOrDecision'),
      divider(),
      checkbox('terms', 'forms.labels.terms'),
    ],
    { disabled: isPreview, validators: ['checkVisitingStartEndDate'] },
  ),
  row([
    section('forms.labels.visitingDelegation'),
    row(
      delegation.createInputFields([
        dropdown('fullName', 'forms.labels.fullName', {
          from: records('qz_requestinganewappointmentorupdatingdata', 'qz_fullname', 'getApproveEmployee'),
          search: true,
          serialize: serializeUnchanged,
        }),
        button('addNewVisitor', 'forms.buttons.addNewVisitor.label', { onClick: () => delegation.addEnteredRow() }),
      ]),
      { hide: isPreview },
    ),
  ]),
];
