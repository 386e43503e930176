import { optionSet, records } from '../../../forms/choice-lists.service';
import {
  amount,
  checkbox,
  Definition,
  email,
  FieldOptions,
  files,
  FormField,
  hint,
  identityNumber,
  inPreview,
  letters,
  longText,
  mobile,
  picker,
  pickList,
  row,
  rule,
  text,
  when,
} from '../../../forms/definition';
import { eventPlace, eventTime, placeAndTime } from '../../request-form/event-fields';

const OTHER = { type: 266990010, language: 266990002, place: 266990001, target: 266990005, advertisement: 266990007 };

/** A text that says what "other" stands for in another field. */
const other = (key: string, label: string, of: string, choice: number): FormField =>
  text(key, label, { ...letters, ...when(of, choice) });

const activity = (): FormField[] => [
  picker('activityType', 'forms.labels.activityType'),
  other('otherActivityType', 'forms.labels.typeOfActivityOthers', 'activityType', OTHER.type),
  text('lecturerName', 'forms.labels.lecturerName', letters),
  identityNumber('lecturerIdNumber', 'forms.labels.lecturerIdNumber', { validators: ['invalidEmirateId'] }),
  text('activitySubject', 'forms.labels.activitySubject', letters),
  picker('lectureLanguage', 'forms.labels.activityLanguage'),
  other('otherLectureLanguage', 'forms.labels.otherLanguage', 'lectureLanguage', OTHER.language),
  picker('activityPlace', 'forms.labels.activityPlace'),
  other('otherActivityPlace', 'forms.labels.otherActivityPlace', 'activityPlace', OTHER.place),
];

const audience = (): FormField[] => [
  amount('totalActivityDays', 'forms.labels.activityTotalNumberOfDays', {
    hide: ({ viewForm, cancelation }) => !viewForm && !cancelation,
  }),
  longText('activityLocation', 'forms.labels.activitySite', letters),
  picker('target', 'forms.labels.targetAudience'),
  other('otherTarget', 'forms.labels.targetAudienceOthers', 'target', OTHER.target),
  pickList('advertisementType', 'forms.labels.activityAnnouncement', { multiple: true, search: true }),
  other('otherAdvertisementType', 'forms.labels.otherAnnouncement', 'advertisementType', OTHER.advertisement),
];

const supervisor = (): FormField[] => [
  text('guideName', 'forms.labels.supervisorName', letters),
  email('email', 'forms.labels.email'),
  mobile('mobileNumber', 'forms.labels.mobileNumber'),
];

const optional: FieldOptions = { required: false };

const attachments = (): FormField[] => [
  rule(),
  hint('forms.labels.maxFileSize'),
  files('cvofthelecturersandguide', 'forms.labels.supervisorAndLecturerCV'),
  files('picturesofthelecturersandtheguidespassports', 'forms.labels.passportCopyForSuppervisorAndLecturer', {
    types: ['doc', 'docx', 'xls', 'xlsx', 'pdf', 'png', 'jpg'],
  }),
  files('copyofthescientificmaterial', 'forms.labels.copyOfScientificMaterial', optional),
  files('sampleoftheadvertisingmaterialifavailable', 'forms.labels.copyOfAdvertisingMaterial', optional),
  rule(),
];

export const definition = (isFree: () => void): Definition => [
  row(
    [
      text('date', 'forms.labels.date', { disabled: true }),
      text('requestProvider', 'forms.labels.requestProvider', { disabled: true }),
      ...activity(),
      ...placeAndTime(isFree, { validators: ['checkIfDateTenDaysIsValid'] }),
      ...audience(),
      ...supervisor(),
      ...attachments(),
      checkbox('terms', 'forms.labels.licenseRegistrationTerms', {
        hide: ({ viewForm, renew, modify }) => viewForm || renew || modify,
      }),
    ],
    { disabled: inPreview, validators: ['checkStartEndDate', 'endTimeShouldBeMoreThenStartTime'] },
  ),
];

/** What the permit of an event says to those who cancel it. */
export const permit = (): FormField[] => [...activity(), ...eventPlace(), ...eventTime(), ...audience()];

export const eventLists = {
  activityType: optionSet('Activity Type'),
  lectureLanguage: optionSet('Lecture Language'),
  activityPlace: optionSet('Activity Place'),
  activityDays: optionSet('Activity Days'),
  target: optionSet('Target'),
  advertisementType: optionSet('Advertisement Type'),
  region: records('qz_region'),
};
