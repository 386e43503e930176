import { nationalities, optionSet, records } from '../../../forms/choice-lists.service';
import { inYears } from '../../../forms/dates';
import {
  aboveFiles,
  after,
  checkbox,
  ChoiceOptions,
  dateField,
  DateOptions,
  Definition,
  email,
  FieldOptions,
  files,
  fromAccount,
  inPreview,
  longText,
  mobile,
  photos,
  picker,
  pickList,
  radios,
  row,
  scans,
  section,
  text,
  unless,
  when,
  whole,
} from '../../../forms/definition';
import { age, gender } from '../person.definition';

const CHILD = 2;
const YES = 1;

const locked: FieldOptions = { disabled: true };
const words: FieldOptions = { validators: ['enterAtLeastTwoLetter'] };
const ofChild = when('requestorType', CHILD);
/** The kinds of workshop that are held in mosques. */
const inMosque = { hide: unless('workshopType', 266990000, 266990003, 266990004, 266990005) };

/** Whoever was born later is under 18, as the app counts years. */
const lastBirth = () => new Date(Date.now() - 18 * 365.25 * 24 * 60 * 60 * 1000);

export const definition = (onBirth: DateOptions, onTerms: ChoiceOptions): Definition => [
  row(
    [
      text('fullName', 'forms.labels.fullName', locked),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, ...locked }),
      mobile('parentMobileNumber', 'forms.labels.studentMobileNumber', fromAccount),
      email('parentEmail', 'forms.labels.studentEmail', fromAccount),
      gender(),
      dateField('dateOfBirth', 'forms.labels.dateOfBirth', {
        ...onBirth,
        ...locked,
        minDate: inYears(-100),
        maxDate: lastBirth,
        sent: whole,
      }),
      age(),
      picker('requestorType', 'forms.labels.requestorType', { from: optionSet('The applicant wishes to register') }),
      text('studentName', 'forms.labels.studentName', {
        validators: ['enterLettersOnly', 'enterAtLeastTwoLetter'],
        ...ofChild,
      }),
      mobile('studentMobileNumber', 'forms.labels.personalMobileNumber', { required: false, ...ofChild }),
      email('studentEmail', 'forms.labels.personalEmail', ofChild),
      pickList('workshopType', 'forms.labels.workshopType', { from: optionSet('Workshop Type') }),
      picker('address', 'forms.labels.address', { from: records('qz_region'), ...inMosque }),
      pickList('mosque', 'forms.labels.mosqueName', {
        search: true,
        ...after('address'),
        ...inMosque,
      }),
      text('holyQuranMemorizedPart', 'forms.labels.HolyQuranMemorizedPart', words),
      text('memorizationAffirmation', 'forms.labels.memorizationAffirmation', words),
      picker('transportation', 'forms.labels.transportation', { from: optionSet('Transportation') }),
      section('forms.labels.healthCondition'),
      radios('areYouAPersonOfDetermination', 'forms.labels.determinationPerson', {
        from: optionSet('Are you a person of determination?'),
      }),
      longText('stateTheSituation', 'forms.labels.stateTheCase', {
        ...words,
        ...when('areYouAPersonOfDetermination', YES),
      }),
      radios('doYouSufferFromaChronicdisease', 'forms.labels.chronicDisease', {
        from: optionSet('Do you suffer from a chronic disease?'),
      }),
      longText('mentionYourIllness', 'forms.labels.mentionYourDisease', {
        ...words,
        ...when('doYouSufferFromaChronicdisease', YES),
      }),
      radios('wearEveryInterestedToknowIfYouwantnurse', 'forms.labels.needHelp', {
        from: optionSet('We are very interested to know if you want nurse'),
      }),
      ...aboveFiles(),
      files('personalphoto', 'forms.labels.personalPhoto', photos),
      files('passportcopy', 'forms.labels.passportCopy', scans),
      files('emiratesidcopy', 'forms.labels.copyOfTheEmiratesIDCard', scans),
      checkbox('terms', 'forms.labels.termsRegisterInQuran', { ...onTerms, hide: inPreview }),
    ],
    { disabled: inPreview },
  ),
];
