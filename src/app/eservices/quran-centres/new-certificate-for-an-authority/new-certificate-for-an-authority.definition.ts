/*
 * Builds the form for a certificate addressed to an authority. The first row holds personal data
 * that mostly comes from the account, and its fields carry their own rules for locking. The second
 * row holds what the user adds, and is locked as a whole in a preview. The selected
 * `targetAuthority` decides whether the bank details and the residence copy appear.
 */
import { nationalities, optionSet } from '../../../forms/option-lists.service';
import { pastDateBounds } from '../../../forms/dates';
import {
  accountNumber,
  attachmentsHeader,
  dateField,
  documentsAndImages,
  dropdown,
  FieldOptions,
  files,
  FormDefinition,
  identityNumber,
  isExistingRequest,
  isPreview,
  longText,
  mobile,
  picker,
  prefilled,
  prefilledHiddenInPreview,
  requiredOnNewRequest,
  row,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import { dateOfBirthField, genderField } from '../person.definition';

/**
 * Code of the `targetAuthority` option that makes the bank fields visible.
 */
const BANK = 266990000;

/**
 * Spread this first where a field needs its own settings, because later properties replace earlier
 * ones.
 */
const optionalText: FieldOptions = { required: false, validators: ['checkIfContainLetter', 'enterAtLeastTwoLetter'] };
/**
 * Shared by the account number, the bank name and the residence copy, so they appear and disappear
 * together. The first two are optional even for a bank. The account statement is not tied to this
 * condition.
 */
const visibleForBank = visibleWhenSelected('targetAuthority', BANK);

/**
 * For the marital status, `disabled` comes after the spread options, so it wins over a `disabled`
 * setting among them.
 */
export const definition = (): FormDefinition => [
  row([
    text('date', 'forms.labels.submissionDate', prefilledHiddenInPreview),
    text('fullName', 'forms.labels.fullName', prefilled),
    dropdown('nationality', 'forms.labels.nationality', { from: nationalities, ...prefilled }),
    mobile('mobileNumber', 'forms.labels.mobileNumber', prefilled),
    dateOfBirthField(requiredOnNewRequest),
  ]),
  row(
    [
      genderField(requiredOnNewRequest),
      identityNumber('idNumber', 'forms.labels.idNumber'),
      text('address', 'forms.labels.address', { ...optionalText, autocomplete: 'street-address' }),
      picker('maritalStatus', 'forms.labels.maritalStatus', {
        from: optionSet('Marital Status', 'contact'),
        ...requiredOnNewRequest,
        // A correction does not contain the marital status.
        disabled: isExistingRequest,
      }),
      dateField('islamConversionDate', 'forms.labels.dateEmbracingIslam', pastDateBounds()),
      picker('targetAuthority', 'forms.labels.targetAuthority', { from: optionSet('Parties') }),
      accountNumber('accountNumber', 'forms.labels.accountNumber', { required: false, ...visibleForBank }),
      text('bankName', 'forms.labels.bankName', { ...optionalText, ...visibleForBank }),
      longText('details', 'forms.labels.details', optionalText),
      ...attachmentsHeader(),
      files('copyofembracingislamcertificate', 'forms.labels.copyEmbracingIslamCertificate'),
      files('validpassportcopy', 'forms.labels.validPassportCopy', documentsAndImages),
      files('idcardcopy', 'forms.labels.idCopy', documentsAndImages),
      files('validresidencecopy', 'forms.labels.validResidencyCopy', {
        ...documentsAndImages,
        ...visibleForBank,
        submitOrder: 1,
      }),
      files('copyofthepassingcertificate', 'forms.labels.copyOfTheAccountStatement', {
        ...documentsAndImages,
        required: false,
      }),
    ],
    { disabled: isPreview },
  ),
];
