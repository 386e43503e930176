import { nationalities, optionalList, optionSet, OptionSource, records } from '../../../forms/option-lists.service';
import {
  attachmentsHeader,
  checkbox,
  documentsAndImages,
  dropdown,
  email,
  files,
  FormDefinition,
  FormField,
  isPreview,
  localLandline,
  picker,
  prefilledFromAccount,
  row,
  section,
  text,
} from '../../../forms/form-definition';

/** Creates the form. `applyFilter` reloads the plots of land when the user changes a filter. */
export const definition = (applyFilter: () => void): FormDefinition => {
  const filterField = (key: string, from: OptionSource): FormField =>
    picker(key, `forms.labels.${key}`, {
      required: false,
      onChange: applyFilter,
      disabled: isPreview,
      from: optionalList(from),
    });
  return [
    row([
      text('fullName', 'forms.labels.fullName', prefilledFromAccount),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        ...prefilledFromAccount,
      }),
      text('contactNumber', 'forms.labels.contactNumber', prefilledFromAccount),
      email('email', 'forms.labels.email', prefilledFromAccount),
      localLandline('landlineNumber', 'forms.labels.landlineNumber', prefilledFromAccount),
      text('fax', 'forms.labels.faxNumber', prefilledFromAccount),
    ]),
    row(
      [
        ...attachmentsHeader(),
        files('emiratesidcopy', 'forms.labels.emiratesidcopy', documentsAndImages),
        checkbox('terms', 'forms.labels.registerInLocatingTerms'),
      ],
      { disabled: isPreview },
    ),
    row([
      section('forms.labels.landDetails'),
      filterField('mosqueConstruction', optionSet('Mosque Type', 'qz_locationofplotentity')),
      filterField('expectedCost', optionSet('Estimated Cost', 'qz_locationofplotentity')),
      filterField('region', records('qz_region')),
    ]),
  ];
};
