import { optionSet } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  amount,
  checkbox,
  Definition,
  email,
  FieldOptions,
  files,
  FormField,
  given,
  givenOnce,
  identityNumber,
  inPreview,
  letters,
  ListOptions,
  longText,
  mobile,
  picker,
  row,
  rule,
  scans,
  text,
  when,
} from '../../../forms/definition';
import {
  availability,
  eventAnnouncement,
  eventDates,
  eventDays,
  eventHours,
  eventPlace,
  mosques,
  placeAndTime,
} from '../../request-form/event-fields';

const OTHER = { type: 266990010, language: 266990002, place: 266990001, target: 266990005, advertisement: 266990007 };

/** A text that says what "other" stands for in another field. */
const other = (key: string, label: string, of: string, choice: number): FormField =>
  text(key, label, { ...letters, ...when(of, choice) });

const subject = (): FormField[] => [
  picker('activityType', 'forms.labels.activityType', { from: optionSet('Activity Type') }),
  other('otherActivityType', 'forms.labels.typeOfActivityOthers', 'activityType', OTHER.type),
  text('lecturerName', 'forms.labels.lecturerName', letters),
  identityNumber('lecturerIdNumber', 'forms.labels.lecturerIdNumber', { validators: ['invalidEmirateId'] }),
  text('activitySubject', 'forms.labels.activitySubject', letters),
  picker('lectureLanguage', 'forms.labels.activityLanguage', { from: optionSet('Lecture Language') }),
  other('otherLectureLanguage', 'forms.labels.otherLanguage', 'lectureLanguage', OTHER.language),
];

const place = (): FormField[] => [
  picker('activityPlace', 'forms.labels.activityPlace', { from: optionSet('Activity Place') }),
  other('otherActivityPlace', 'forms.labels.otherActivityPlace', 'activityPlace', OTHER.place),
];

const site = (): FormField => longText('activityLocation', 'forms.labels.activitySite', letters);

const audience = (): FormField[] => [
  picker('target', 'forms.labels.targetAudience', { from: optionSet('Target') }),
  other('otherTarget', 'forms.labels.targetAudienceOthers', 'target', OTHER.target),
  eventAnnouncement(),
  other('otherAdvertisementType', 'forms.labels.otherAnnouncement', 'advertisementType', OTHER.advertisement),
];

const supervisor = (): FormField[] => [
  text('guideName', 'forms.labels.supervisorName', letters),
  email('email', 'forms.labels.email'),
  mobile('mobileNumber', 'forms.labels.mobileNumber'),
];

const optional: FieldOptions = { required: false };

const attachments = (): FormField[] => [
  ...aboveFiles(),
  files('cvofthelecturersandguide', 'forms.labels.supervisorAndLecturerCV'),
  files('picturesofthelecturersandtheguidespassports', 'forms.labels.passportCopyForSuppervisorAndLecturer', scans),
  files('copyofthescientificmaterial', 'forms.labels.copyOfScientificMaterial', optional),
  files('sampleoftheadvertisingmaterialifavailable', 'forms.labels.copyOfAdvertisingMaterial', optional),
  rule(),
];

const tenDaysAhead: FieldOptions = { validators: ['checkIfDateTenDaysIsValid'] };

const form = (event: FormField[]): Definition => [
  row(
    [
      text('date', 'forms.labels.date', givenOnce),
      text('requestProvider', 'forms.labels.requestProvider', given),
      ...event,
      ...supervisor(),
      ...attachments(),
      checkbox('terms', 'forms.labels.licenseRegistrationTerms', {
        hide: ({ viewForm, renew, modify }) => viewForm || renew || modify,
      }),
    ],
    { disabled: inPreview, validators: ['checkStartEndDate', 'endTimeShouldBeMoreThenStartTime'] },
  ),
];

export const newDefinition = (isFree: () => void): Definition =>
  form([...subject(), ...place(), ...placeAndTime(isFree, tenDaysAhead), site(), ...audience()]);

/** An event as its request or permit tells it: its dates stand before its place. */
const stored = (mosque?: ListOptions): FormField[] => [
  ...subject(),
  ...eventDates(tenDaysAhead),
  ...place(),
  ...eventPlace(mosque),
  site(),
  eventDays(),
  amount('totalActivityDays', 'forms.labels.activityTotalNumberOfDays', {
    hide: ({ returnForCorrection }) => returnForCorrection,
  }),
  ...eventHours(),
];

export const storedDefinition = (isFree: () => void): Definition =>
  form([...stored(), availability(isFree), ...audience()]);

/** What the permit of an event says to those who cancel it. */
export const permit = (): FormField[] => [...stored({ from: mosques }), ...audience()];
