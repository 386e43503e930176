import { isMade, nationalities, optionSet, records } from '../../../forms/choice-lists.service';
import {
  count,
  Definition,
  email,
  FieldOptions,
  FormField,
  given,
  givenOnce,
  inPreview,
  isStored,
  letters,
  localLandline,
  phone,
  picker,
  pickList,
  row,
  text,
  timeField,
  when,
} from '../../../forms/definition';
import { FilledIn, OTHER_COUNTRY } from '../../request-form/applicant';
import { eventDates, eventDays } from '../../request-form/event-fields';

const OTHER_ACTIVITY = 266990009;
const OTHER_LECTURER = 'a6da158c-773c-ec11-a975-00505697235d';
const OTHER_TARGET = 266990004;
const SCHOOL_STUDENTS = 266990005;
const OTHER_LANGUAGE = 266990003;
const ONLINE = 266990001;
const OTHER_PROGRAM = 266990003;

const optional: FieldOptions = { required: false };

/** Who asks; an individual has no organisation to name. `told` says whether the request names him. */
export const applicant = (day: FormField, told: FieldOptions, ...appointment: FormField[]): FormField[] => [
  day,
  text('requestProvider', 'forms.labels.requestProvider', {
    ...given,
    hide: (_, { requestProvider }) => !requestProvider,
  }),
  ...appointment,
  text('applicantName', 'forms.labels.applicantName', told),
  phone('mobileNumber', 'forms.labels.mobileNumber', told),
  email('email', 'forms.labels.email', told),
];

/** What the account tells about whoever asks. */
export const asApplicant: FilledIn = {
  email: 'emailAddress',
  applicantName: 'person.fullName',
  mobileNumber: 'person.mobileNumber',
};

export const attendance = (): FormField => count('estimatedAttendeesNumber', 'forms.labels.estimatedAttendance');

export const hours = (): FormField[] => [
  timeField('executionStartTime', 'forms.labels.activityTimeFrom'),
  timeField('executionEndTime', 'forms.labels.activityTimeTo'),
];

const lecturer = (): FormField[] => [
  pickList('lecturerName', 'forms.labels.nameOfLecturer', {
    ...optional,
    search: true,
    from: records('qz_lecturer', 'qz_name', 'getEntityNameAndId'),
  }),
  text('otherLecturerName', 'forms.labels.otherLecturer', { ...optional, ...when('lecturerName', OTHER_LECTURER) }),
  pickList('lecturerNationality', 'forms.labels.nationalityOfLecturer', {
    ...optional,
    search: true,
    from: nationalities,
    // a new request asks for it once the choice of a lecturer has been taken back
    hide: (state, model) =>
      isMade(model['lecturerName']) || (!isStored(state, model) && model['lecturerName'] === undefined),
  }),
  text('otherLecturerNationality', 'forms.labels.otherNationalityOfLecturer', {
    ...optional,
    ...when('lecturerNationality', OTHER_COUNTRY),
  }),
];

const audience = (): FormField[] => [
  pickList('target', 'forms.labels.otherTargets', { from: optionSet('Target'), multiple: true, search: true }),
  count('targetAgeGroup', 'forms.labels.targetAgeGroup'),
  count('studentsAgeRange', 'forms.labels.schoolStudentCatagoryAge', when('target', SCHOOL_STUDENTS)),
  text('otherTarget', 'forms.labels.otherTargets', { ...letters, ...when('target', OTHER_TARGET) }),
  picker('targetGender', 'forms.labels.targetCatagoryGender', { from: optionSet('Target Gender') }),
  attendance(),
];

const presentation = (): FormField[] => [
  picker('executionPlace', 'forms.labels.emirate', { from: optionSet('Execution Place') }),
  text('location', 'forms.labels.place', letters),
  picker('activityLanguage', 'forms.labels.activityLanguage', { from: optionSet('Activity Language') }),
  text('otherActivityLanguage', 'forms.labels.otherLanguage', {
    ...letters,
    ...when('activityLanguage', OTHER_LANGUAGE),
  }),
  picker('presentingActivityMethod', 'forms.labels.auxiliariesForPresentingActivity', {
    from: optionSet('Presenting Activity Method'),
  }),
  picker('programName', 'forms.labels.presentingProgramName', {
    from: optionSet('Program Name'),
    ...when('presentingActivityMethod', ONLINE),
  }),
  text('otherProgramName', 'forms.labels.otherPresentingProgramName', {
    ...letters,
    ...when('programName', OTHER_PROGRAM),
  }),
];

export const definition = (): Definition => [
  row(
    [
      ...applicant(text('date', 'forms.labels.submissionDate', givenOnce), given),
      localLandline('landLine', 'forms.labels.landline', optional),
      text('address', 'forms.labels.organizationAddress', { validators: ['checkIfContainLetter'] }),
      picker('activityType', 'forms.labels.typeOfActivityOthers', { from: optionSet('Activity Type') }),
      text('otherActivityType', 'forms.labels.otherActivities', {
        ...letters,
        ...when('activityType', OTHER_ACTIVITY),
      }),
      ...lecturer(),
      text('activitySuggestedTitle', 'forms.labels.typeOfActivityTitle', letters),
      ...audience(),
      ...eventDates(),
      ...hours(),
      eventDays(),
      ...presentation(),
    ],
    { disabled: inPreview, validators: ['checkStartEndDate', 'excutionTimeShouldBeMoreThenStartTime'] },
  ),
];
