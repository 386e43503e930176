import { nationalities, records } from '../../../forms/choice-lists.service';
import { inYears } from '../../../forms/dates';
import {
  after,
  Condition,
  dateField,
  email,
  figure,
  FormField,
  given,
  identityNumber,
  isStored,
  letters,
  mobile,
  phone,
  picker,
  pickList,
  section,
  text,
  unless,
} from '../../../forms/definition';
import { FilledIn, OTHER_COUNTRY } from '../../request-form/applicant';

/** A stored request leaves the donor's address out when his account has none. */
export const withoutAddress: Condition = (state, model) => isStored(state, model) && !state['hasAddress'];

/** What the account tells of the donor. */
export const donor: FilledIn = {
  donor: 'contact.fullName',
  emailOfRequester: 'contact.emailAddress',
  mobileNumberOfRequester: 'contact.mobileNumber',
  nationalityOfRequester: 'contact.nationality',
  idNumber: 'contact.idNumber',
  passportNumber: 'contact.passportNumber',
  addressOfRequester: 'contact.address',
  postOfficeBoxOfRequester: 'contact.postOfficeBox',
};

/** The first party: the donor, who is signed in, with his mosque. */
export const donorFields = (hideAddress?: Condition): FormField[] => [
  section('forms.labels.firstPartyData'),
  text('donor', 'forms.labels.mosqueDonor', given),
  pickList('nationalityOfRequester', 'forms.labels.nationalityOfRequester', { ...given, from: nationalities }),
  phone('mobileNumberOfRequester', 'forms.labels.mobileNumberOfRequester', given),
  email('emailOfRequester', 'forms.labels.emailOfRequester', given),
  text('addressOfRequester', 'forms.labels.addressOfRequester', {
    ...letters,
    autocomplete: 'street-address',
    hide: hideAddress,
  }),
  text('postOfficeBoxOfRequester', 'forms.labels.postOfficeBoxOfRequester', { required: false }),
  identityNumber('idNumber', 'forms.labels.idNumberForFirstParty', {
    required: (_, { passportNumber }) => !passportNumber,
  }),
  text('passportNumber', 'forms.labels.passportNumberForFirstParty', {
    validators: ['enterAtLeastTwoLetter'],
    required: (_, { idNumber }) => !idNumber,
  }),
  picker('region', 'forms.labels.region', { from: records('qz_region') }),
  pickList('mosque', 'forms.labels.mosque', { search: true, ...after('region') }),
  text('mosqueType', 'forms.labels.mosqueType', given),
  text('plotNumber', 'forms.labels.plotNumber', { validators: ['enterAtLeastTwoLetter'] }),
];

/** The second party: the worker, who joined the mosque no more than so many years ago. */
export const workerFields = (years: number): FormField[] => [
  section('forms.labels.secondPartyData'),
  email('emailOfSecondParty', 'forms.labels.emailOfSecondParty'),
  text('secondParty', 'forms.labels.secondParty', letters),
  pickList('nationalityOfSecondParty', 'forms.labels.nationalityOfSecondParty', { search: true, from: nationalities }),
  text('otherNationalityOfSecondParty', 'forms.labels.otherNationality', {
    ...letters,
    hide: unless('nationalityOfSecondParty', OTHER_COUNTRY),
  }),
  identityNumber('idNumberForSecondParty', 'forms.labels.idNumberForSecondParty', {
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
  figure('monthlyIncome', 'forms.labels.monthlyIncome'),
  dateField('mosqueJoiningDate', 'forms.labels.mosqueJoiningDate', {
    minDate: inYears(-years),
    maxDate: () => new Date(),
  }),
];
