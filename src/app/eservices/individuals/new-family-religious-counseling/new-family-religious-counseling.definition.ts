import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { nowText, todayText } from '../../../forms/dates';
import {
  Definition,
  email,
  figure,
  given,
  givenOnce,
  inPreview,
  letters,
  longText,
  phone,
  picker,
  pickList,
  row,
  text,
  unless,
  whole,
} from '../../../forms/definition';

const MARRIED = 266990001;
const DIVORCED = 266990002;
const WIDOWED = 266990003;
const OTHER_PERSON = 266990004;
const OTHER_CLASSIFICATION = 266990005;
const OTHER_CAUSE = 266990006;

export const definition = (): Definition => [
  row(
    [
      text('fullName', 'dashboard.profile.labels.name', given),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, ...given, sent: whole }),
      phone('mobileNumber', 'forms.labels.mobileNumber', given),
      picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact'), ...given }),
      text('dateOfInquiry', 'forms.labels.dateOfInquiry', { ...givenOnce, now: todayText }),
      email('email', 'forms.labels.email', given),
      text('timeOfInquiry', 'forms.labels.timeOfInquiry', { ...givenOnce, now: nowText }),
      text('address', 'forms.labels.address', { ...letters, autocomplete: 'street-address' }),
      figure('age', 'forms.labels.age'),
      text('educationLevel', 'forms.labels.educationLevel', letters),
      picker('maritalStatus', 'forms.labels.maritalStatus', { from: optionSet('Marital Status') }),
      picker('language', 'forms.labels.language', { from: optionSet('Language') }),
      figure('marriageDuration', 'forms.labels.marriageDuration', { hide: unless('maritalStatus', MARRIED) }),
      text('divorceDuration', 'forms.labels.divorceDuration', { hide: unless('maritalStatus', DIVORCED) }),
      figure('numberOfTimesOfMarriage', 'forms.labels.numberOfTimesOfMarriage', {
        hide: unless('maritalStatus', MARRIED, DIVORCED, WIDOWED),
      }),
      figure('incomeLevel', 'forms.labels.incomeLevel', { required: false }),
      figure('numberOfFamilyMembers', 'forms.labels.numberOfFamilyMembers'),
      text('familyArrangement', 'forms.labels.familyArrangement'),
      picker('personConcernedInCounseling', 'forms.labels.personConcernedInCounseling', {
        from: optionSet('Person Concerned in Counseling'),
      }),
      text('otherPersonConcerned', 'forms.labels.otherPersonConcerned', {
        ...letters,
        hide: unless('personConcernedInCounseling', OTHER_PERSON),
      }),
      pickList('counselingType', 'forms.labels.counselingType', { from: optionSet('Counseling Type'), multiple: true }),
      picker('counselingPriority', 'forms.labels.counselingPriority', { from: optionSet('Counseling Priority') }),
      pickList('problemClassification', 'forms.labels.problemClassification', {
        from: optionSet('Problem Classification'),
        multiple: true,
      }),
      pickList('problemCausing', 'forms.labels.problemCausing', { from: optionSet('Problem Causing'), multiple: true }),
      longText('otherProblemClassification', 'forms.labels.otherClassification', {
        ...letters,
        hide: unless('problemClassification', OTHER_CLASSIFICATION),
      }),
      longText('requesterInquiry', 'forms.labels.requesterInquiry', letters),
      longText('otherProblemCausing', 'forms.labels.otherProblemCausing', {
        ...letters,
        hide: unless('problemCausing', OTHER_CAUSE),
      }),
    ],
    { disabled: inPreview },
  ),
];
