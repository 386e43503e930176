import {
  attachmentsHeader,
  checkbox,
  dateField,
  divider,
  documentsAndImages,
  FieldOptions,
  files,
  FormDefinition,
  FormField,
  identityNumber,
  isPreview,
  mobile,
  row,
  text,
} from '../../../forms/form-definition';

/** What the account tells, and nobody types. */
export const disabledField: FieldOptions = { disabled: true };

export const applicantFields = (): FormField[] => [
  text('applicantName', 'forms.labels.applicantName', disabledField),
  text('address', 'forms.labels.address', { ...disabledField, hide: ({ hideAddressField }) => hideAddressField }),
  mobile('mobileNumber', 'forms.labels.mobileNumber', disabledField),
];

export const idNumberField = (): FormField => identityNumber('idNumber', 'forms.labels.idNumber', disabledField);

export const periodFields = (): FormField[] => [
  dateField('eventStartDate', 'forms.labels.dateOftheDeclaration'),
  dateField('eventEndDate', 'forms.labels.permitExpirationDate'),
];

/** The kinds of attachments, by their captions; most can do without. */
const attachmentLabels: Record<string, string> = {
  emiratesid: 'forms.labels.idCardCopy',
  sitemap: 'forms.labels.siteMap',
  therestaurantscommerciallicense: 'forms.labels.restaurantLicense',
  otherdocument: 'forms.labels.otherAttachments',
};
const optionalAttachments = ['therestaurantscommerciallicense', 'otherdocument'];

/** A permit to feed people: what it says, its attachments and the pledge. */
export const createPermitDefinition = (fields: FormField[], documentTypes: readonly string[]): FormDefinition => [
  row(
    [
      ...fields,
      ...attachmentsHeader('forms.labels.attachments'),
      ...documentTypes.map((documentType) =>
        files(documentType, attachmentLabels[documentType], {
          ...documentsAndImages,
          required: !optionalAttachments.includes(documentType),
        }),
      ),
      divider(),
      checkbox('terms', 'forms.labels.fastingTerms'),
    ],
    { disabled: isPreview, validators: ['checkEventStartEndDate', 'oneYearAhadValidation'] },
  ),
];
