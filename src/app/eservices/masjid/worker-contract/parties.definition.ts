/*
 * Defines the donor and worker halves of a mosque contract form, for contract pages to combine
 * with their own fields. The donor half starts from account data: `donorMapping` links each field
 * key to a path in the account, so its keys must stay equal to the field names in `donorFields`.
 * The worker half has no such mapping and is filled in by hand. Within each half, some fields
 * depend on others through the form model, such as the mosque on the region.
 */
import { nationalities, records } from '../../../forms/option-lists.service';
import { addYearsToNow } from '../../../forms/dates';
import {
  dateField,
  disabledUntilSelected,
  dropdown,
  email,
  FormField,
  hiddenUnlessSelected,
  identityNumber,
  mobile,
  mustContainLetter,
  numberOrText,
  phone,
  picker,
  prefilled,
  section,
  text,
} from '../../../forms/form-definition';
import { AccountMapping, OTHER_COUNTRY } from '../../request-form/applicant';

/** Maps the keys of the donor fields to the account data that prefills them. */
export const donorMapping: AccountMapping = {
  donor: 'contact.fullName',
  emailOfRequester: 'contact.emailAddress',
  mobileNumberOfRequester: 'contact.mobileNumber',
  nationalityOfRequester: 'contact.nationality',
  idNumber: 'contact.idNumber',
  passportNumber: 'contact.passportNumber',
  addressOfRequester: 'contact.address',
  postOfficeBoxOfRequester: 'contact.postOfficeBox',
};

/** Creates the fields for the first party of the contract: the donor and the donor's mosque. */
export const donorFields = (): FormField[] => [
  section('forms.labels.firstPartyData'),
  text('donor', 'forms.labels.mosqueDonor', prefilled),
  dropdown('nationalityOfRequester', 'forms.labels.nationalityOfRequester', { ...prefilled, from: nationalities }),
  phone('mobileNumberOfRequester', 'forms.labels.mobileNumberOfRequester', prefilled),
  email('emailOfRequester', 'forms.labels.emailOfRequester', prefilled),
  text('addressOfRequester', 'forms.labels.addressOfRequester', {
    ...mustContainLetter,
    autocomplete: 'street-address',
  }),
  text('postOfficeBoxOfRequester', 'forms.labels.postOfficeBoxOfRequester', { required: false }),
  identityNumber('idNumber', 'forms.labels.idNumberForFirstParty', {
    // Receives the form model as second argument and requires the ID number only while the
    // passport number is empty. With neither filled in, both fields are required, so at least one
    // document is always given. The mapping can prefill either number, and neither field uses the
    // `prefilled` options.
    required: (_, { passportNumber }) => !passportNumber,
  }),
  text('passportNumber', 'forms.labels.passportNumberForFirstParty', {
    validators: ['enterAtLeastTwoLetter'],
    // Mirror of the rule for the ID number. Change the two together, or the form could accept a
    // donor without any identity document.
    required: (_, { idNumber }) => !idNumber,
  }),
  picker('region', 'forms.labels.region', { from: records('qz_region') }),
  dropdown('mosque', 'forms.labels.mosque', { search: true, ...disabledUntilSelected('region') }),
  text('mosqueType', 'forms.labels.mosqueType', prefilled),
  text('plotNumber', 'forms.labels.plotNumber', { validators: ['enterAtLeastTwoLetter'] }),
];

/**
 * Creates the fields for the second party of the contract, the mosque worker. `maxYears` limits how many years ago the
 * worker started at the mosque.
 */
export const workerFields = (maxYears: number): FormField[] => [
  section('forms.labels.secondPartyData'),
  email('emailOfSecondParty', 'forms.labels.emailOfSecondParty'),
  text('secondParty', 'forms.labels.secondParty', mustContainLetter),
  dropdown('nationalityOfSecondParty', 'forms.labels.nationalityOfSecondParty', { search: true, from: nationalities }),
  text('otherNationalityOfSecondParty', 'forms.labels.otherNationality', {
    ...mustContainLetter,
    hide: hiddenUnlessSelected('nationalityOfSecondParty', OTHER_COUNTRY),
  }),
  identityNumber('idNumberForSecondParty', 'forms.labels.idNumberForSecondParty', {
    // The worker needs one of the two numbers as well. A filled passport number makes this field
    // optional, and both may be filled in.
    required: (_, { passportNumberForSecondParty }) => !passportNumberForSecondParty,
  }),
  text('passportNumberForSecondParty', 'forms.labels.passportNumberForSecondParty', {
    validators: ['enterAtLeastTwoLetter'],
    // Counterpart of the previous rule: empty ID number means a required passport number.
    required: (_, { idNumberForSecondParty }) => !idNumberForSecondParty,
  }),
  text('addressOfSecondParty', 'forms.labels.addressOfSecondParty', mustContainLetter),
  mobile('mobileNumberOfSecondParty', 'forms.labels.mobileNumberOfSecondParty'),
  text('postOfficeBoxOfSecondParty', 'forms.labels.postOfficeBoxOfSecondParty', { required: false }),
  text('jobTitleOfSecondParty', 'forms.labels.jobTitleOfSecondParty', mustContainLetter),
  numberOrText('monthlyIncome', 'forms.labels.monthlyIncome'),
  dateField('mosqueJoiningDate', 'forms.labels.mosqueJoiningDate', {
    minDate: addYearsToNow(-maxYears),
    // A function, so that today's date is computed when the limit is asked for. The lower limit is
    // fixed when the list is built: `maxYears` 50 gives `addYearsToNow(-50)`.
    maxDate: () => new Date(),
  }),
];
