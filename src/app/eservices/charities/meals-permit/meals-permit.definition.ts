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

/** Disables a field, because its value comes from the account. */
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

/** Labels of the file upload fields, by document type. */
const attachmentLabels: Record<string, string> = {
  emiratesid: 'forms.labels.idCardCopy',
  sitemap: 'forms.labels.siteMap',
  therestaurantscommerciallicense: 'forms.labels.restaurantLicense',
  otherdocument: 'forms.labels.otherAttachments',
};
const optionalAttachments = ['therestaurantscommerciallicense', 'otherdocument'];

/**
 * Creates the form for a tent permit or meals distribution permit. Adds the attachments and the terms to the given
 * fields.
 */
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
