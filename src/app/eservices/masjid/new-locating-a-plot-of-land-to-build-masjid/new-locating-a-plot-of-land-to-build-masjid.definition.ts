import { ListSource, nationalities, optionSet, records } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  checkbox,
  Definition,
  email,
  files,
  FormField,
  fromAccount,
  given,
  inPreview,
  localLandline,
  picker,
  pickList,
  row,
  scans,
  section,
  text,
} from '../../../forms/definition';

/** `filter` looks for the plots that fit the choices of the last row. */
export const definition = (filter: () => void): Definition => {
  const criterion = (key: string, from: ListSource): FormField =>
    picker(key, `forms.labels.${key}`, { required: false, onChange: filter, disabled: inPreview, from });
  return [
    row([
      text('fullName', 'forms.labels.fullName', given),
      pickList('nationality', 'forms.labels.nationality', { ...given, from: nationalities }),
      text('contactNumber', 'forms.labels.contactNumber', given),
      email('email', 'forms.labels.email', given),
      localLandline('landlineNumber', 'forms.labels.landlineNumber', fromAccount),
      text('fax', 'forms.labels.faxNumber', fromAccount),
    ]),
    row(
      [
        ...aboveFiles(),
        files('emiratesidcopy', 'forms.labels.emiratesidcopy', scans),
        checkbox('terms', 'forms.labels.registerInLocatingTerms'),
      ],
      { disabled: inPreview },
    ),
    row([
      section('forms.labels.landDetails'),
      criterion('mosqueConstruction', optionSet('Mosque Type', 'qz_locationofplotentity')),
      criterion('expectedCost', optionSet('Estimated Cost', 'qz_locationofplotentity')),
      criterion('region', records('qz_region')),
    ]),
  ];
};
