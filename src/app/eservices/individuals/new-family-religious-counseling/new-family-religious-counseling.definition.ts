/*
 * Builds the form in which a user describes a family matter and asks for religious counselling.
 * All fields sit in one row, which takes its disabled state from isPreview, so no field has to
 * handle the preview itself. Personal details take shared prefill options, and the user answers
 * the other questions. Some fields depend on an earlier choice: their hide option names the
 * controlling field and the option values that reveal them, so a renamed controlling field must be
 * renamed in those options too.
 */
import { nationalities, optionSet } from '../../../forms/option-lists.service';
import { formatCompactTime, formatShortDate } from '../../../forms/dates';
import {
  dropdown,
  email,
  FormDefinition,
  hiddenUnlessSelected,
  isPreview,
  longText,
  mustContainLetter,
  numberOrText,
  phone,
  picker,
  prefilled,
  prefilledHiddenInPreview,
  row,
  serializeUnchanged,
  text,
} from '../../../forms/form-definition';

/**
 * Compared with the maritalStatus field to decide which follow-up questions appear. With 266990001
 * selected, marriageDuration and numberOfTimesOfMarriage show. DIVORCED shows divorceDuration and
 * numberOfTimesOfMarriage, WIDOWED shows numberOfTimesOfMarriage alone, and another status shows
 * none of the three.
 */
const MARRIED = 266990001;
const DIVORCED = 266990002;
const WIDOWED = 266990003;
/**
 * Belongs to the choices of personConcernedInCounseling, not to the marital statuses, although the
 * numbers run on.
 */
const OTHER_PERSON = 266990004;
/**
 * The problemClassification field accepts several choices, so this value can be selected together
 * with others and still reveal otherProblemClassification.
 */
const OTHER_CLASSIFICATION = 266990005;
const OTHER_CAUSE = 266990006;

/**
 * Returns a new array on each call. Where a shared option set is spread, it comes first, so an
 * entry written after it, such as serialize or hide, wins over an entry of the same name in the
 * set.
 */
export const definition = (): FormDefinition => [
  row(
    [
      text('fullName', 'dashboard.profile.labels.name', prefilled),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        ...prefilled,
        serialize: serializeUnchanged,
      }),
      phone('mobileNumber', 'forms.labels.mobileNumber', prefilled),
      picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact'), ...prefilled }),
      text('dateOfInquiry', 'forms.labels.dateOfInquiry', {
        ...prefilledHiddenInPreview,
        formatSubmissionTime: formatShortDate,
      }),
      email('email', 'forms.labels.email', prefilled),
      text('timeOfInquiry', 'forms.labels.timeOfInquiry', {
        ...prefilledHiddenInPreview,
        formatSubmissionTime: formatCompactTime,
      }),
      text('address', 'forms.labels.address', { ...mustContainLetter, autocomplete: 'street-address' }),
      numberOrText('age', 'forms.labels.age'),
      text('educationLevel', 'forms.labels.educationLevel', mustContainLetter),
      picker('maritalStatus', 'forms.labels.maritalStatus', { from: optionSet('Marital Status') }),
      picker('language', 'forms.labels.language', { from: optionSet('Language') }),
      numberOrText('marriageDuration', 'forms.labels.marriageDuration', {
        hide: hiddenUnlessSelected('maritalStatus', MARRIED),
      }),
      text('divorceDuration', 'forms.labels.divorceDuration', {
        hide: hiddenUnlessSelected('maritalStatus', DIVORCED),
      }),
      numberOrText('numberOfTimesOfMarriage', 'forms.labels.numberOfTimesOfMarriage', {
        hide: hiddenUnlessSelected('maritalStatus', MARRIED, DIVORCED, WIDOWED),
      }),
      numberOrText('incomeLevel', 'forms.labels.incomeLevel', { required: false }),
      numberOrText('numberOfFamilyMembers', 'forms.labels.numberOfFamilyMembers'),
      text('familyArrangement', 'forms.labels.familyArrangement'),
      picker('personConcernedInCounseling', 'forms.labels.personConcernedInCounseling', {
        from: optionSet('Person Concerned in Counseling'),
      }),
      text('otherPersonConcerned', 'forms.labels.otherPersonConcerned', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('personConcernedInCounseling', OTHER_PERSON),
      }),
      dropdown('counselingType', 'forms.labels.counselingType', { from: optionSet('Counseling Type'), multiple: true }),
      picker('counselingPriority', 'forms.labels.counselingPriority', { from: optionSet('Counseling Priority') }),
      dropdown('problemClassification', 'forms.labels.problemClassification', {
        from: optionSet('Problem Classification'),
        multiple: true,
      }),
      dropdown('problemCausing', 'forms.labels.problemCausing', { from: optionSet('Problem Causing'), multiple: true }),
      longText('otherProblemClassification', 'forms.labels.otherClassification', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('problemClassification', OTHER_CLASSIFICATION),
      }),
      longText('requesterInquiry', 'forms.labels.requesterInquiry', mustContainLetter),
      longText('otherProblemCausing', 'forms.labels.otherProblemCausing', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('problemCausing', OTHER_CAUSE),
      }),
    ],
    { disabled: isPreview },
  ),
];
