import {
  checkbox,
  ChoiceOptions,
  Definition,
  digits,
  email,
  files,
  hint,
  inPreview,
  picker,
  pickList,
  row,
  rule,
  section,
  text,
} from '../../../forms/definition';

const fromAccount = { required: false, disabled: true };

/** `filter` looks for the plots that fit the choices of the last row. */
export const definition = (filter: () => void): Definition => {
  const criterion: ChoiceOptions = { required: false, onChange: filter, disabled: inPreview };
  return [
    row([
      text('fullName', 'forms.labels.fullName', fromAccount),
      pickList('nationality', 'forms.labels.nationality', fromAccount),
      text('contactNumber', 'forms.labels.contactNumber', fromAccount),
      email('email', 'forms.labels.email', fromAccount),
      digits('landlineNumber', 'forms.labels.landlineNumber', {
        validators: ['arabicNumebrsValidations', 'numberOnlyValidation', 'landlineValidation'],
        disabled: ({ viewForm, returnForCorrection, hasLandline }) => viewForm || returnForCorrection || hasLandline,
      }),
      text('fax', 'forms.labels.faxNumber', { disabled: ({ viewForm, hasFax }) => viewForm || hasFax }),
    ]),
    row(
      [
        rule(),
        hint('forms.labels.maxFileSize'),
        files('emiratesidcopy', 'forms.labels.emiratesidcopy', {
          types: ['doc', 'docx', 'xls', 'xlsx', 'pdf', 'png', 'jpg'],
        }),
        checkbox('terms', 'forms.labels.registerInLocatingTerms'),
      ],
      { disabled: inPreview },
    ),
    row([
      section('forms.labels.landDetails'),
      picker('mosqueConstruction', 'forms.labels.mosqueConstruction', criterion),
      picker('expectedCost', 'forms.labels.expectedCost', criterion),
      picker('region', 'forms.labels.region', criterion),
    ]),
  ];
};
