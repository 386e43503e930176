/*
 * Describes both parties of a mosque contract as form fields, together with the data those fields
 * need. `donorDetails` turns the account into values keyed like the donor fields, while
 * `partyLists`, `partyValues` and `mosqueFields` refer to the same keys by name. Renaming a field
 * therefore means changing the key in each of these places too.
 */
import { AccountOrContactInfo } from '../../api/auth';
import { nationalities, records } from '../../forms/choice-lists.service';
import { inYears } from '../../forms/dates';
import {
  chosen,
  dateField,
  digits,
  email,
  FormField,
  identityNumber,
  letters,
  mobile,
  picker,
  pickList,
  section,
  text,
} from '../../forms/definition';
import { fullName, OTHER_COUNTRY } from '../request-form/applicant';

/** A contract binds two parties: the donor, who is signed in, and the worker of his mosque. */

/** What the account tells of the donor. */
export const donorDetails = ({ emailAddress, contact }: AccountOrContactInfo) => ({
  donor: contact && fullName(contact),
  emailOfRequester: emailAddress,
  mobileNumberOfRequester: contact?.mobileNumber,
  nationalityOfRequester: contact?.nationality,
  idNumber: contact?.idNumber,
  passportNumber: contact?.passportNumber,
  addressOfRequester: contact?.address,
  postOfficeBoxOfRequester: contact?.postOfficeBox,
});

/**
 * Option sources by field key. The `region`, `nationalityOfRequester` and
 * `nationalityOfSecondParty` fields name no source themselves, and `mosque` has no entry here.
 */
export const partyLists = {
  region: records('qz_region'),
  nationalityOfRequester: nationalities,
  nationalityOfSecondParty: nationalities,
};

/** The choices of which only the value is sent. */
export const partyValues = ['nationalityOfRequester', 'nationalityOfSecondParty', 'mosque'];

/**
 * Maps the role of each mosque field to its key in `donorFields`; only the type has a key that
 * differs from its role.
 */
export const mosqueFields = { region: 'region', mosque: 'mosque', type: 'mosqueType' };

/**
 * The user cannot type in a disabled field, so it must not be required either: an account without
 * a mobile number would otherwise leave an error that nobody can correct.
 */
const fromAccount = { required: false, disabled: true };

/**
 * Builds new field objects on each call. Address, ID number and passport number stay editable
 * although `donorDetails` supplies values for them.
 */
export const donorFields = (): FormField[] => [
  section('forms.labels.firstPartyData'),
  text('donor', 'forms.labels.donor', fromAccount),
  pickList('nationalityOfRequester', 'forms.labels.nationalityOfRequester', fromAccount),
  digits('mobileNumberOfRequester', 'forms.labels.mobileNumberOfRequester', fromAccount),
  email('emailOfRequester', 'forms.labels.emailOfRequester', fromAccount),
  text('addressOfRequester', 'forms.labels.addressOfRequester', letters),
  text('postOfficeBoxOfRequester', 'forms.labels.postOfficeBoxOfRequester', { required: false }),
  identityNumber('idNumber', 'forms.labels.idNumberForFirstParty', {
    // One identity document is enough. With both fields empty both are required; once a passport
    // number is entered, the ID number becomes optional, and the reverse.
    required: (_, { passportNumber }) => !passportNumber,
  }),
  text('passportNumber', 'forms.labels.passportNumberForFirstParty', {
    validators: ['enterAtLeastTwoLetter'],
    required: (_, { idNumber }) => !idNumber,
  }),
  picker('region', 'forms.labels.region'),
  pickList('mosque', 'forms.labels.mosque', { search: true }),
  text('mosqueType', 'forms.labels.mosqueType', fromAccount),
  text('plotNumber', 'forms.labels.plotNumber', { validators: ['enterAtLeastTwoLetter'] }),
];

/**
 * The date limits are computed when this function is called: with `earliestYears` 50, the joining
 * date runs from 50 years ago up to the moment of the call.
 */
export const workerFields = (earliestYears: number): FormField[] => [
  section('forms.labels.secondPartyData'),
  email('emailOfSecondParty', 'forms.labels.emailOfSecondParty'),
  text('secondParty', 'forms.labels.secondParty', letters),
  pickList('nationalityOfSecondParty', 'forms.labels.nationalityOfSecondParty', { search: true }),
  text('otherNationalityOfSecondParty', 'forms.labels.otherNationality', {
    ...letters,
    // The free text for the nationality appears only while the dropdown holds `OTHER_COUNTRY`.
    hide: (_, { nationalityOfSecondParty }) => !chosen(nationalityOfSecondParty, OTHER_COUNTRY),
  }),
  identityNumber('idNumberForSecondParty', 'forms.labels.idNumberForSecondParty', {
    // Same either-or rule as for the donor, but between the worker's own two numbers.
    required: (_, { passportNumberForSecondParty }) => !passportNumberForSecondParty,
  }),
  text('passportNumberForSecondParty', 'forms.labels.passportNumberForSecondParty', {
    validators: ['enterAtLeastTwoLetter'],
    required: (_, { idNumberForSecondParty }) => !idNumberForSecondParty,
  }),
  text('addressOfSecondParty', 'forms.labels.addressOfSecondParty', letters),
  mobile('mobileNumberOfSecondParty', 'forms.labels.mobileNumberOfSecondParty'),
  text('postOfficeBoxOfSecondParty', 'forms.labels.postOfficeBoxOfSecondParty', { required: false }),
  text('jobTitleOfSecondParty', 'forms.labels.jobTitleOfSecondParty', letters),
  digits('monthlyIncome', 'forms.labels.monthlyIncome', {
    validators: ['arabicNumebrsValidations', 'checkIfNumberIsNegative'],
  }),
  dateField('mosqueJoiningDate', 'forms.labels.mosqueJoiningDate', {
    minDate: inYears(-earliestYears),
    maxDate: new Date(),
  }),
];
