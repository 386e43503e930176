import { hasValue, nationalities, optionSet, records } from '../../../forms/option-lists.service';
import {
  attachmentsHeader,
  Condition,
  documentsAndImages,
  dropdown,
  email,
  files,
  FormDefinition,
  hiddenUnlessSelected,
  isPreview,
  longText,
  mobile,
  mustContainLetter,
  optionalCheckbox,
  picker,
  row,
  SelectOptions,
  text,
} from '../../../forms/form-definition';

const OTHER_DONATION = 266990006;

/** Whether the signed-in user is the donor. If not, `applyRequest` is true. */
const isForSignedInUser: Condition = (_, { applyRequest }) => !applyRequest;
const isDonorNameDisabled: Condition = (_, { applyRequest, benefactor }) => !applyRequest || benefactor;
const isForAnyMosque: Condition = (_, { checkIsDonor }) => checkIsDonor;

export const definition = (donorOptions: SelectOptions, benefactorOptions: SelectOptions): FormDefinition => [
  row(
    [
      optionalCheckbox('applyRequest', 'forms.labels.submittingAnApplicationCheckbox', donorOptions),
      optionalCheckbox('benefactor', 'forms.labels.benefactor', { ...benefactorOptions, hide: isForSignedInUser }),
      text('donor', 'forms.labels.mosqueDonor', {
        ...mustContainLetter,
        required: (_, { benefactor }) => !benefactor,
        disabled: isDonorNameDisabled,
      }),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        disabled: isForSignedInUser,
      }),
      mobile('mobileNumber', 'forms.labels.mobileNumber', { disabled: isForSignedInUser }),
      email('email', 'forms.labels.email', { disabled: isForSignedInUser }),
      optionalCheckbox('checkIsDonor', 'forms.labels.donorCheckBox'),
      picker('region', 'forms.labels.region', { from: records('qz_region'), disabled: isForAnyMosque }),
      dropdown('mosqueName', 'forms.labels.mosqueName', {
        search: true,
        disabled: (state, model) => isForAnyMosque(state, model) || !hasValue(model['region']),
      }),
      picker('donationType', 'forms.labels.donationType', { from: optionSet('Donation Type') }),
      text('otherDonation', 'forms.labels.otherDonation', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('donationType', OTHER_DONATION),
      }),
      longText('notes', 'forms.labels.otherNotes', { required: false }),
      ...attachmentsHeader(),
      files('qualityofthedonationspecifications', 'forms.labels.qualityOfTheDonationSpecifications', {
        required: false,
        ...documentsAndImages,
      }),
    ],
    { disabled: isPreview },
  ),
];
