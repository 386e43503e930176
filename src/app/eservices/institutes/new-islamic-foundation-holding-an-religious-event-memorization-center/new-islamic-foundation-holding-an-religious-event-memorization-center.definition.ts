import { optionSet } from '../../../forms/option-lists.service';
import {
  amount,
  attachmentsHeader,
  checkbox,
  divider,
  documentsAndImages,
  DropdownOptions,
  email,
  FieldOptions,
  files,
  FormDefinition,
  FormField,
  identityNumber,
  isPreview,
  longText,
  mobile,
  mustContainLetter,
  picker,
  prefilled,
  prefilledHiddenInPreview,
  row,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import {
  availabilityButton,
  eventAnnouncement,
  eventDateFields,
  eventDaysField,
  eventPlaceAndTime,
  eventPlaceFields,
  eventTimeFields,
  mosques,
} from '../../request-form/event-fields';

const OTHER = { type: 266990010, language: 266990002, place: 266990001, target: 266990005, advertisement: 266990007 };

/** Creates a text field that appears when the user selects the option "other" in another field. */
const otherField = (key: string, label: string, parentKey: string, otherOption: number): FormField =>
  text(key, label, { ...mustContainLetter, ...visibleWhenSelected(parentKey, otherOption) });

const subjectFields = (): FormField[] => [
  picker('activityType', 'forms.labels.activityType', { from: optionSet('Activity Type') }),
  otherField('otherActivityType', 'forms.labels.typeOfActivityOthers', 'activityType', OTHER.type),
  text('lecturerName', 'forms.labels.lecturerName', mustContainLetter),
  identityNumber('lecturerIdNumber', 'forms.labels.lecturerIdNumber', { validators: ['invalidEmirateId'] }),
  text('activitySubject', 'forms.labels.activitySubject', mustContainLetter),
  picker('lectureLanguage', 'forms.labels.activityLanguage', { from: optionSet('Lecture Language') }),
  otherField('otherLectureLanguage', 'forms.labels.otherLanguage', 'lectureLanguage', OTHER.language),
];

const placeFields = (): FormField[] => [
  picker('activityPlace', 'forms.labels.activityPlace', { from: optionSet('Activity Place') }),
  otherField('otherActivityPlace', 'forms.labels.otherActivityPlace', 'activityPlace', OTHER.place),
];

const locationField = (): FormField => longText('activityLocation', 'forms.labels.activitySite', mustContainLetter);

const audienceFields = (): FormField[] => [
  picker('target', 'forms.labels.targetAudience', { from: optionSet('Target') }),
  otherField('otherTarget', 'forms.labels.targetAudienceOthers', 'target', OTHER.target),
  eventAnnouncement(),
  otherField('otherAdvertisementType', 'forms.labels.otherAnnouncement', 'advertisementType', OTHER.advertisement),
];

const supervisorFields = (): FormField[] => [
  text('guideName', 'forms.labels.supervisorName', mustContainLetter),
  email('email', 'forms.labels.email'),
  mobile('mobileNumber', 'forms.labels.mobileNumber'),
];

const optional: FieldOptions = { required: false };

const attachmentFields = (): FormField[] => [
  ...attachmentsHeader(),
  files('cvofthelecturersandguide', 'forms.labels.supervisorAndLecturerCV'),
  files(
    'picturesofthelecturersandtheguidespassports',
    'forms.labels.passportCopyForSuppervisorAndLecturer',
    documentsAndImages,
  ),
  files('copyofthescientificmaterial', 'forms.labels.copyOfScientificMaterial', optional),
  files('sampleoftheadvertisingmaterialifavailable', 'forms.labels.copyOfAdvertisingMaterial', optional),
  divider(),
];

const tenDaysAhead: FieldOptions = { validators: ['checkIfDateTenDaysIsValid'] };

const createDefinition = (event: FormField[]): FormDefinition => [
  row(
    [
      text('date', 'forms.labels.date', prefilledHiddenInPreview),
      text('requestProvider', 'forms.labels.requestProvider', prefilled),
      ...event,
      ...supervisorFields(),
      ...attachmentFields(),
      checkbox('terms', 'forms.labels.licenseRegistrationTerms', {
        hide: ({ viewForm, renew, modify }) => viewForm || renew || modify,
      }),
    ],
    { disabled: isPreview, validators: ['checkStartEndDate', 'endTimeShouldBeMoreThenStartTime'] },
  ),
];

export const newDefinition = (checkAvailability: () => void): FormDefinition =>
  createDefinition([
    ...subjectFields(),
    ...placeFields(),
    ...eventPlaceAndTime(checkAvailability, tenDaysAhead),
    locationField(),
    ...audienceFields(),
  ]);

/** Creates the fields that show the event of a stored request. */
const storedEventFields = (mosque?: DropdownOptions): FormField[] => [
  ...subjectFields(),
  ...eventDateFields(tenDaysAhead),
  ...placeFields(),
  ...eventPlaceFields(mosque),
  locationField(),
  eventDaysField(),
  amount('totalActivityDays', 'forms.labels.activityTotalNumberOfDays', {
    hide: ({ returnForCorrection }) => returnForCorrection,
  }),
  ...eventTimeFields(),
];

export const storedDefinition = (checkAvailability: () => void): FormDefinition =>
  createDefinition([...storedEventFields(), availabilityButton(checkAvailability), ...audienceFields()]);

/** Creates the fields with the data of the permit that the user cancels. */
export const permitFields = (): FormField[] => [...storedEventFields({ from: mosques }), ...audienceFields()];
