/*
 * Builds the part of the Quran request form that consists of ordinary fields: the applicant, the
 * destination and the beneficiary. Name, nationality and mobile number are locked for signed-in
 * users and open to visitors. The list ends with a heading that has no fields below it, because
 * the page supplies the table of copies separately.
 */
import { nationalities, optionSet } from '../../../forms/option-lists.service';
import { formatShortDate } from '../../../forms/dates';
import {
  divider,
  dropdown,
  FormDefinition,
  hiddenUnlessSelected,
  identityNumber,
  isPreview,
  isSignedIn,
  mobile,
  mustContainLetter,
  prefilled,
  row,
  section,
  text,
} from '../../../forms/form-definition';
import { OTHER_COUNTRY } from '../../request-form/applicant';

/**
 * These four values are compared with the distributor field. It accepts several choices, so more
 * than one name field can be visible: a selection of 266990000 and 266990002 shows both mosqueName
 * and officialEntitiesName.
 */
const MOSQUE = 266990000;
const CENTRE = 266990001;
const OFFICIAL_ENTITY = 266990002;
const OTHER_DISTRIBUTOR = 266990003;

/**
 * The country field offers the nationalities list, which is why OTHER_COUNTRY from the applicant
 * code can reveal otherCountry. The identity and passport numbers are both optional and, unlike
 * the name, stay editable for signed-in users.
 */
export const definition = (): FormDefinition => [
  row(
    [
      text('dateOfApplication', 'forms.labels.dateOfApplication', {
        ...prefilled,
        formatSubmissionTime: formatShortDate,
      }),
      text('requester', 'forms.labels.applicantName', {
        ...mustContainLetter,
        autocomplete: 'name',
        disabled: isSignedIn,
      }),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        disabled: isSignedIn,
      }),
      mobile('mobileNumber', 'forms.labels.mobileNumber', { autocomplete: 'tel', disabled: isSignedIn }),
      identityNumber('idNumber', 'forms.labels.idNumber', { required: false }),
      text('passport', 'forms.labels.passportNumber', { required: false, validators: ['checkIfNumberIsNegative'] }),
      divider(),
      section('forms.labels.destinationAndPlaceOfDistribution'),
      dropdown('country', 'forms.labels.state', { from: nationalities, search: true }),
      text('otherCountry', 'forms.labels.otherCountry', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('country', OTHER_COUNTRY),
      }),
      text('city', 'forms.labels.city', mustContainLetter),
      divider(),
      section('forms.labels.beneficiary'),
      dropdown('distributor', 'forms.labels.distributor', { from: optionSet('Distributor'), multiple: true }),
      text('officialEntitiesName', 'forms.labels.officialEntitiesName', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('distributor', OFFICIAL_ENTITY),
      }),
      text('otherDistributor', 'forms.labels.otherDistributor', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('distributor', OTHER_DISTRIBUTOR),
      }),
      text('mosqueName', 'forms.labels.nameOfMosque', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('distributor', MOSQUE),
      }),
      text('centerName', 'forms.labels.centerName', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('distributor', CENTRE),
      }),
      divider(),
      section('forms.labels.requiredNumberOfCopies'),
    ],
    { disabled: isPreview },
  ),
];
