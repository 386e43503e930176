import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { todayText } from '../../../forms/dates';
import {
  Definition,
  given,
  identityNumber,
  inPreview,
  letters,
  mobile,
  pickList,
  row,
  rule,
  section,
  text,
  unless,
  whenSignedIn,
} from '../../../forms/definition';
import { OTHER_COUNTRY } from '../../request-form/applicant';

const MOSQUE = 266990000;
const CENTRE = 266990001;
const OFFICIAL_ENTITY = 266990002;
const OTHER_DISTRIBUTOR = 266990003;

export const definition = (): Definition => [
  row(
    [
      text('dateOfApplication', 'forms.labels.dateOfApplication', { ...given, now: todayText }),
      text('requester', 'forms.labels.applicantName', { ...letters, autocomplete: 'name', disabled: whenSignedIn }),
      pickList('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        disabled: whenSignedIn,
      }),
      mobile('mobileNumber', 'forms.labels.mobileNumber', { autocomplete: 'tel', disabled: whenSignedIn }),
      identityNumber('idNumber', 'forms.labels.idNumber', { required: false }),
      text('passport', 'forms.labels.passportNumber', { required: false, validators: ['checkIfNumberIsNegative'] }),
      rule(),
      section('forms.labels.destinationAndPlaceOfDistribution'),
      pickList('country', 'forms.labels.state', { from: nationalities, search: true }),
      text('otherCountry', 'forms.labels.otherCountry', { ...letters, hide: unless('country', OTHER_COUNTRY) }),
      text('city', 'forms.labels.city', letters),
      rule(),
      section('forms.labels.beneficiary'),
      pickList('distributor', 'forms.labels.distributor', { from: optionSet('Distributor'), multiple: true }),
      text('officialEntitiesName', 'forms.labels.officialEntitiesName', {
        ...letters,
        hide: unless('distributor', OFFICIAL_ENTITY),
      }),
      text('otherDistributor', 'forms.labels.otherDistributor', {
        ...letters,
        hide: unless('distributor', OTHER_DISTRIBUTOR),
      }),
      text('mosqueName', 'forms.labels.nameOfMosque', { ...letters, hide: unless('distributor', MOSQUE) }),
      text('centerName', 'forms.labels.centerName', { ...letters, hide: unless('distributor', CENTRE) }),
      rule(),
      section('forms.labels.requiredNumberOfCopies'),
    ],
    { disabled: inPreview },
  ),
];
