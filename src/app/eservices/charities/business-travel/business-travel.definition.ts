import { optionSet, records } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  button,
  checkbox,
  dateField,
  Definition,
  files,
  inPreview,
  letters,
  pickList,
  row,
  rule,
  section,
  sentences,
  text,
  whole,
} from '../../../forms/definition';

export const definition = (addDelegate: () => void): Definition => [
  row(
    [
      text('association', 'forms.labels.association', { disabled: true }),
      pickList('countryName', 'forms.labels.countryName', { search: true, from: optionSet('Country Name') }),
      text('cityName', 'forms.labels.cityName', letters),
      sentences('thePurposeFromTheVisit', 'forms.labels.ThePurposeFromTheVisit', letters),
      dateField('startingVisitingDate', 'forms.labels.visitStartDate'),
      dateField('endingVisitingDate', 'forms.labels.endingVisitingDate', {
        minDate: (_, { startingVisitingDate }) => startingVisitingDate,
      }),
      ...aboveFiles(),
      files('travelpermitordecision', 'forms.labels.travelPermitOrDecision'),
      rule(),
      checkbox('terms', 'forms.labels.terms'),
    ],
    { disabled: inPreview, validators: ['checkVisitingStartEndDate'] },
  ),
  row([
    section('forms.labels.visitingDelegation'),
    pickList('fullName', 'forms.labels.fullName', {
      from: records('qz_requestinganewappointmentorupdatingdata', 'qz_fullname', 'getApproveEmployee'),
      search: true,
      hide: inPreview,
      sent: whole,
    }),
    button('addNewVisitor', 'forms.buttons.addNewVisitor.label', { hide: inPreview, onClick: addDelegate }),
  ]),
];
