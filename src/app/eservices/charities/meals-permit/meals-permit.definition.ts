import {
  aboveFiles,
  checkbox,
  dateField,
  Definition,
  FieldOptions,
  files,
  FormField,
  identityNumber,
  inPreview,
  mobile,
  row,
  rule,
  scans,
  text,
} from '../../../forms/definition';

/** What the account tells, and nobody types. */
export const told: FieldOptions = { disabled: true };

export const applicant = (): FormField[] => [
  text('applicantName', 'forms.labels.applicantName', told),
  text('address', 'forms.labels.address', { ...told, hide: ({ hideAddressField }) => hideAddressField }),
  mobile('mobileNumber', 'forms.labels.mobileNumber', told),
];

export const identity = (): FormField => identityNumber('idNumber', 'forms.labels.idNumber', told);

export const period = (): FormField[] => [
  dateField('eventStartDate', 'forms.labels.dateOftheDeclaration'),
  dateField('eventEndDate', 'forms.labels.permitExpirationDate'),
];

/** The kinds of attachments, by their captions; most can do without. */
const captions: Record<string, string> = {
  emiratesid: 'forms.labels.idCardCopy',
  sitemap: 'forms.labels.siteMap',
  therestaurantscommerciallicense: 'forms.labels.restaurantLicense',
  otherdocument: 'forms.labels.otherAttachments',
};
const optional = ['therestaurantscommerciallicense', 'otherdocument'];

/** A permit to feed people: what it says, its attachments and the pledge. */
export const permit = (fields: FormField[], kinds: readonly string[]): Definition => [
  row(
    [
      ...fields,
      ...aboveFiles('forms.labels.attachments'),
      ...kinds.map((kind) => files(kind, captions[kind], { ...scans, required: !optional.includes(kind) })),
      rule(),
      checkbox('terms', 'forms.labels.fastingTerms'),
    ],
    { disabled: inPreview, validators: ['checkEventStartEndDate', 'oneYearAhadValidation'] },
  ),
];
