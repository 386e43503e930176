import { nationalities, optionSet, records } from '../../../forms/option-lists.service';
import { pastDateBounds } from '../../../forms/dates';
import {
  attachmentsHeader,
  checkbox,
  dateField,
  DateOptions,
  disabledUntilSelected,
  documentsAndImages,
  dropdown,
  email,
  FieldOptions,
  files,
  FormDefinition,
  hiddenUnlessSelected,
  images,
  isPreview,
  longText,
  mobile,
  picker,
  prefilledFromAccount,
  radios,
  row,
  section,
  SelectOptions,
  serializeUnchanged,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import { ageField, genderField } from '../person.definition';

const CHILD = 2;
const YES = 1;

const disabledField: FieldOptions = { disabled: true };
const atLeastTwoCharacters: FieldOptions = { validators: ['enterAtLeastTwoLetter'] };
const visibleForChild = visibleWhenSelected('requestorType', CHILD);
/** Shows a field only if the selected type of workshop takes place in a mosque. */
const visibleForMosqueWorkshop = {
  hide: hiddenUnlessSelected('workshopType', 266990000, 266990003, 266990004, 266990005),
};

export const definition = (birthDateOptions: DateOptions, termsOptions: SelectOptions): FormDefinition => [
  row(
    [
      text('fullName', 'forms.labels.fullName', disabledField),
      dropdown('nationality', 'forms.labels.nationality', { from: nationalities, search: true, ...disabledField }),
      mobile('parentMobileNumber', 'forms.labels.studentMobileNumber', prefilledFromAccount),
      email('parentEmail', 'forms.labels.studentEmail', prefilledFromAccount),
      genderField(),
      dateField('dateOfBirth', 'forms.labels.dateOfBirth', {
        ...birthDateOptions,
        ...disabledField,
        ...pastDateBounds(),
        yearsBack: 30,
        serialize: serializeUnchanged,
      }),
      ageField(),
      picker('requestorType', 'forms.labels.requestorType', { from: optionSet('The applicant wishes to register') }),
      text('studentName', 'forms.labels.studentName', {
        validators: ['enterLettersOnly', 'enterAtLeastTwoLetter'],
        ...visibleForChild,
      }),
      mobile('studentMobileNumber', 'forms.labels.personalMobileNumber', { required: false, ...visibleForChild }),
      email('studentEmail', 'forms.labels.personalEmail', visibleForChild),
      dropdown('workshopType', 'forms.labels.workshopType', { from: optionSet('Workshop Type') }),
      picker('address', 'forms.labels.address', { from: records('qz_region'), ...visibleForMosqueWorkshop }),
      dropdown('mosque', 'forms.labels.mosqueName', {
        search: true,
        ...disabledUntilSelected('address'),
        ...visibleForMosqueWorkshop,
      }),
      text('holyQuranMemorizedPart', 'forms.labels.HolyQuranMemorizedPart', atLeastTwoCharacters),
      text('memorizationAffirmation', 'forms.labels.memorizationAffirmation', atLeastTwoCharacters),
      picker('transportation', 'forms.labels.transportation', { from: optionSet('Transportation') }),
      section('forms.labels.healthCondition'),
      radios('areYouAPersonOfDetermination', 'forms.labels.determinationPerson', {
        from: optionSet('Are you a person of determination?'),
      }),
      longText('stateTheSituation', 'forms.labels.stateTheCase', {
        ...atLeastTwoCharacters,
        ...visibleWhenSelected('areYouAPersonOfDetermination', YES),
      }),
      radios('doYouSufferFromaChronicdisease', 'forms.labels.chronicDisease', {
        from: optionSet('Do you suffer from a chronic disease?'),
      }),
      longText('mentionYourIllness', 'forms.labels.mentionYourDisease', {
        ...atLeastTwoCharacters,
        ...visibleWhenSelected('doYouSufferFromaChronicdisease', YES),
      }),
      radios('wearEveryInterestedToknowIfYouwantnurse', 'forms.labels.needHelp', {
        from: optionSet('We are very interested to know if you want nurse'),
      }),
      ...attachmentsHeader(),
      files('personalphoto', 'forms.labels.personalPhoto', images),
      files('passportcopy', 'forms.labels.passportCopy', documentsAndImages),
      files('emiratesidcopy', 'forms.labels.copyOfTheEmiratesIDCard', documentsAndImages),
      checkbox('terms', 'forms.labels.termsRegisterInQuran', { ...termsOptions, hide: isPreview }),
    ],
    { disabled: isPreview },
  ),
];
