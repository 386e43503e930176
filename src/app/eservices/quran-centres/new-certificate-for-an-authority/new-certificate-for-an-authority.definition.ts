import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { past } from '../../../forms/dates';
import {
  aboveFiles,
  accountNumber,
  dateField,
  Definition,
  FieldOptions,
  files,
  given,
  givenOnce,
  identityNumber,
  inPreview,
  longText,
  mobile,
  onlyNew,
  picker,
  pickList,
  row,
  scans,
  text,
  when,
} from '../../../forms/definition';
import { dateOfBirth, gender } from '../person.definition';

const BANK = 266990000;

const optionalText: FieldOptions = { required: false, validators: ['checkIfContainLetter', 'enterAtLeastTwoLetter'] };
const forBank = when('targetAuthority', BANK);

export const definition = (): Definition => [
  row([
    text('date', 'forms.labels.submissionDate', givenOnce),
    text('fullName', 'forms.labels.fullName', given),
    pickList('nationality', 'forms.labels.nationality', { from: nationalities, ...given }),
    mobile('mobileNumber', 'forms.labels.mobileNumber', given),
    dateOfBirth(onlyNew),
  ]),
  row(
    [
      gender(onlyNew),
      identityNumber('idNumber', 'forms.labels.idNumber'),
      text('address', 'forms.labels.address', { ...optionalText, autocomplete: 'street-address' }),
      picker('maritalStatus', 'forms.labels.maritalStatus', { from: optionSet('Marital Status', 'contact') }),
      dateField('islamConversionDate', 'forms.labels.dateEmbracingIslam', past()),
      picker('targetAuthority', 'forms.labels.targetAuthority', { from: optionSet('Parties') }),
      accountNumber('accountNumber', 'forms.labels.accountNumber', { required: false, ...forBank }),
      text('bankName', 'forms.labels.bankName', { ...optionalText, ...forBank }),
      longText('details', 'forms.labels.details', optionalText),
      ...aboveFiles(),
      files('copyofembracingislamcertificate', 'forms.labels.copyEmbracingIslamCertificate'),
      files('validpassportcopy', 'forms.labels.validPassportCopy', scans),
      files('idcardcopy', 'forms.labels.idCopy', scans),
      files('validresidencecopy', 'forms.labels.validResidencyCopy', { ...scans, ...forBank, place: 1 }),
      files('copyofthepassingcertificate', 'forms.labels.copyOfTheAccountStatement', { ...scans, required: false }),
    ],
    { disabled: inPreview },
  ),
];
