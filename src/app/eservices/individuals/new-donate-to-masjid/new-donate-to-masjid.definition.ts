import { isMade, nationalities, optionSet, records } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  ChoiceOptions,
  Condition,
  Definition,
  email,
  files,
  inPreview,
  letters,
  longText,
  mobile,
  optionalCheckbox,
  picker,
  pickList,
  row,
  scans,
  text,
  unless,
} from '../../../forms/definition';

const OTHER_DONATION = 266990006;

/** The donor is the person who is signed in. */
const forOneself: Condition = (_, { applyRequest }) => !applyRequest;
const named: Condition = (_, { applyRequest, benefactor }) => !applyRequest || benefactor;
const anyMosque: Condition = (_, { checkIsDonor }) => checkIsDonor;

export const definition = (onDonor: ChoiceOptions, onBenefactor: ChoiceOptions): Definition => [
  row(
    [
      optionalCheckbox('applyRequest', 'forms.labels.submittingAnApplicationCheckbox', onDonor),
      optionalCheckbox('benefactor', 'forms.labels.benefactor', { ...onBenefactor, hide: forOneself }),
      text('donor', 'forms.labels.mosqueDonor', {
        ...letters,
        required: (_, { benefactor }) => !benefactor,
        disabled: named,
      }),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, search: true, disabled: forOneself }),
      mobile('mobileNumber', 'forms.labels.mobileNumber', { disabled: forOneself }),
      email('email', 'forms.labels.email', { disabled: forOneself }),
      optionalCheckbox('checkIsDonor', 'forms.labels.donorCheckBox'),
      picker('region', 'forms.labels.region', { from: records('qz_region'), disabled: anyMosque }),
      pickList('mosqueName', 'forms.labels.mosqueName', {
        search: true,
        disabled: (state, model) => anyMosque(state, model) || !isMade(model['region']),
      }),
      picker('donationType', 'forms.labels.donationType', { from: optionSet('Donation Type') }),
      text('otherDonation', 'forms.labels.otherDonation', { ...letters, hide: unless('donationType', OTHER_DONATION) }),
      longText('notes', 'forms.labels.otherNotes', { required: false }),
      ...aboveFiles(),
      files('qualityofthedonationspecifications', 'forms.labels.qualityOfTheDonationSpecifications', {
        required: false,
        ...scans,
      }),
    ],
    { disabled: inPreview },
  ),
];
