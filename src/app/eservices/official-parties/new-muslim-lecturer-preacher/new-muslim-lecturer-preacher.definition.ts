/*
 * Describes the request form for a lecturer or preacher, built from groups of fields that
 * `definition` joins into one row. The applicant and time groups are exported because the mufti
 * form uses them as well. Many fields are follow-ups: they appear only when an earlier dropdown or
 * picker holds a certain option, which the constants below identify. Follow-ups refer to the
 * earlier field by its key, so the keys have to stay in step.
 */
import { hasValue, nationalities, optionSet, records } from '../../../forms/option-lists.service';
import {
  Condition,
  count,
  dropdown,
  email,
  FieldOptions,
  FormDefinition,
  FormField,
  isExistingRequest,
  isPreview,
  localLandline,
  mustContainLetter,
  numberWithHyphen,
  phone,
  picker,
  prefilled,
  prefilledHiddenInPreview,
  row,
  text,
  timeField,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import { AccountMapping, OTHER_COUNTRY } from '../../request-form/applicant';
import { eventDateFields, eventDaysField } from '../../request-form/event-fields';

/**
 * These numbers have a meaning only within the option set of their own field. For example,
 * 266990003 is the other language in one set and the other program in another.
 */
const OTHER_ACTIVITY = 266990009;
/**
 * Lecturers are records and not options of a set, hence an ID in place of a number.
 */
const OTHER_LECTURER = 'a6da158c-773c-ec11-a975-00505697235d';
const OTHER_TARGET = 266990004;
const SCHOOL_STUDENTS = 266990005;
const OTHER_LANGUAGE = 266990003;
const ONLINE = 266990001;
const OTHER_PROGRAM = 266990003;

/**
 * Shared by the lecturer fields and the landline, none of which the user has to fill in.
 */
const optional: FieldOptions = { required: false };

/** Creates the fields for the applicant. The name of the organisation is hidden if the applicant is an individual. */
export const applicantFields = (
  date: FormField,
  contactOptions: FieldOptions,
  ...appointmentFields: FormField[]
): FormField[] => [
  date,
  text('requestProvider', 'forms.labels.requestProvider', {
    ...prefilled,
    hide: (_, { requestProvider }) => !requestProvider,
  }),
  ...appointmentFields,
  text('applicantName', 'forms.labels.applicantName', contactOptions),
  phone('mobileNumber', 'forms.labels.mobileNumber', contactOptions),
  email('email', 'forms.labels.email', contactOptions),
];

/** Maps the keys of the applicant fields to the account data that prefills them. */
export const applicantMapping: AccountMapping = {
  email: 'emailAddress',
  applicantName: 'person.fullName',
  mobileNumber: 'person.mobileNumber',
};

/**
 * The row validators of both forms check start and end together, so include the two fields as a
 * pair.
 */
export const timeFields = (): FormField[] => [
  timeField('executionStartTime', 'forms.labels.activityTimeFrom'),
  timeField('executionEndTime', 'forms.labels.activityTimeTo'),
];

/** Whether the user has not selected a lecturer yet. False after the user has cleared the dropdown. */
const isLecturerUntouched: Condition = (state, model) =>
  !isExistingRequest(state, model) && model['lecturerName'] === undefined;

/**
 * Forms a chain: the lecturer can open a field for another name, and the nationality can open a
 * field for another nationality. All four are optional, so a request can be sent without a
 * lecturer.
 */
const lecturerFields = (): FormField[] => [
  dropdown('lecturerName', 'forms.labels.nameOfLecturer', {
    ...optional,
    search: true,
    from: records('qz_lecturer', 'qz_name', 'getEntityNameAndId'),
  }),
  text('otherLecturerName', 'forms.labels.otherLecturer', {
    ...optional,
    ...visibleWhenSelected('lecturerName', OTHER_LECTURER),
  }),
  dropdown('lecturerNationality', 'forms.labels.nationalityOfLecturer', {
    ...optional,
    search: true,
    from: nationalities,
    // Tells `undefined` from a cleared value. In a new form, `lecturerName` is undefined and the
    // nationality is hidden; choosing a lecturer keeps it hidden; clearing the choice leaves a
    // value such as null, and the nationality appears. An existing request without a lecturer
    // shows it straight away, because it never counts as untouched.
    hide: (state, model) => hasValue(model['lecturerName']) || isLecturerUntouched(state, model),
  }),
  text('otherLecturerNationality', 'forms.labels.otherNationalityOfLecturer', {
    ...optional,
    ...visibleWhenSelected('lecturerNationality', OTHER_COUNTRY),
  }),
];

/**
 * `target` accepts several options, so both follow-ups can be visible at once: 266990005 opens the
 * age range of the students and 266990004 the text for another target.
 */
const audienceFields = (): FormField[] => [
  dropdown('target', 'forms.labels.otherTargets', { from: optionSet('Target'), multiple: true, search: true }),
  count('targetAgeGroup', 'forms.labels.targetAgeGroup'),
  count('studentsAgeRange', 'forms.labels.schoolStudentCatagoryAge', visibleWhenSelected('target', SCHOOL_STUDENTS)),
  text('otherTarget', 'forms.labels.otherTargets', {
    ...mustContainLetter,
    ...visibleWhenSelected('target', OTHER_TARGET),
  }),
  picker('targetGender', 'forms.labels.targetCatagoryGender', { from: optionSet('Target Gender') }),
  numberWithHyphen('estimatedAttendeesNumber', 'forms.labels.estimatedAttendance'),
];

/**
 * The online method, 266990001, opens the list of programs, and 266990003 in that list opens the
 * text for another program. `executionPlace` is an option here, whereas the mufti form uses the
 * same key for a place on a map.
 */
const presentationFields = (): FormField[] => [
  picker('executionPlace', 'forms.labels.emirate', { from: optionSet('Execution Place') }),
  text('location', 'forms.labels.place', mustContainLetter),
  picker('activityLanguage', 'forms.labels.activityLanguage', { from: optionSet('Activity Language') }),
  text('otherActivityLanguage', 'forms.labels.otherLanguage', {
    ...mustContainLetter,
    ...visibleWhenSelected('activityLanguage', OTHER_LANGUAGE),
  }),
  picker('presentingActivityMethod', 'forms.labels.auxiliariesForPresentingActivity', {
    from: optionSet('Presenting Activity Method'),
  }),
  picker('programName', 'forms.labels.presentingProgramName', {
    from: optionSet('Program Name'),
    ...visibleWhenSelected('presentingActivityMethod', ONLINE),
  }),
  text('otherProgramName', 'forms.labels.otherPresentingProgramName', {
    ...mustContainLetter,
    ...visibleWhenSelected('programName', OTHER_PROGRAM),
  }),
];

/**
 * Passes no appointment fields, so the applicant's details directly follow the organisation. In
 * contrast to the mufti form, the contact fields get the `prefilled` options.
 */
export const definition = (): FormDefinition => [
  row(
    [
      ...applicantFields(text('date', 'forms.labels.submissionDate', prefilledHiddenInPreview), prefilled),
      localLandline('landLine', 'forms.labels.landline', optional),
      text('address', 'forms.labels.organizationAddress', { validators: ['checkIfContainLetter'] }),
      picker('activityType', 'forms.labels.typeOfActivityOthers', { from: optionSet('Activity Type') }),
      text('otherActivityType', 'forms.labels.otherActivities', {
        ...mustContainLetter,
        ...visibleWhenSelected('activityType', OTHER_ACTIVITY),
      }),
      ...lecturerFields(),
      text('activitySuggestedTitle', 'forms.labels.typeOfActivityTitle', mustContainLetter),
      ...audienceFields(),
      ...eventDateFields(),
      ...timeFields(),
      eventDaysField(),
      ...presentationFields(),
    ],
    { disabled: isPreview, validators: ['checkStartEndDate', 'excutionTimeShouldBeMoreThenStartTime'] },
  ),
];
