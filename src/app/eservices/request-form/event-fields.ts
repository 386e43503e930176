import { getTomorrow } from '../../common/tomorrow';
import { optionSet, records } from '../../forms/option-lists.service';
import {
  button,
  Condition,
  dateField,
  DateOptions,
  divider,
  dropdown,
  DropdownOptions,
  FieldOptions,
  FormField,
  isOptionSelected,
  isPreview,
  shortTimeField,
} from '../../forms/form-definition';

const MOSQUE_OPTION = 266990000;
export const isOutsideMosque: Condition = (_, { activityPlace }) => !isOptionSelected(activityPlace, MOSQUE_OPTION);

export const mosques = records('qz_mosque');
/** Lets the user select any mosque before they select a region. */
export const allMosques: DropdownOptions = { hide: isOutsideMosque, from: mosques };

export const eventPlaceFields = (mosque: DropdownOptions = { hide: isOutsideMosque }): FormField[] => [
  dropdown('region', 'forms.labels.region', { search: true, from: records('qz_region') }),
  dropdown('mosqueNameNumber', 'forms.labels.mosqueName', { search: true, ...mosque }),
];

const eventDate: DateOptions = { minDate: getTomorrow, mustBeRenewed: true };

export const eventDateFields = (start: FieldOptions = {}): FormField[] => [
  dateField('activityStartDate', 'forms.labels.activityStartDate', { ...eventDate, ...start }),
  dateField('activityEndDate', 'forms.labels.activityEndDate', eventDate),
];

export const eventDaysField = (): FormField =>
  dropdown('activityDays', 'forms.labels.activityDays', {
    multiple: true,
    search: true,
    triggerDailyEvent: true,
    from: optionSet('Activity Days'),
  });

export const eventTimeFields = (): FormField[] => [
  shortTimeField('activityStartTime', 'forms.labels.activityTimeFrom'),
  shortTimeField('activityEndTime', 'forms.labels.activityTimeTo'),
];

/** Creates the button that checks whether the selected mosque is available at the time of the event. */
export const availabilityButton = (checkAvailability: () => void): FormField =>
  button('checkAvalabilty', 'forms.buttons.checkAvailability.label', {
    hide: (state, model) => isPreview(state, model) || isOutsideMosque(state, model),
    onClick: checkAvailability,
  });

/** Creates the fields for the place, dates and times of an event. */
export const eventPlaceAndTime = (
  checkAvailability: () => void,
  start?: FieldOptions,
  mosque?: DropdownOptions,
): FormField[] => [
  divider({ hide: isOutsideMosque }),
  ...eventPlaceFields(mosque),
  ...eventDateFields(start),
  eventDaysField(),
  ...eventTimeFields(),
  availabilityButton(checkAvailability),
  divider({ hide: isOutsideMosque }),
];

export const eventAnnouncement = (): FormField =>
  dropdown('advertisementType', 'forms.labels.activityAnnouncement', {
    multiple: true,
    search: true,
    from: optionSet('Advertisement Type'),
  });

/** Keys of the form fields that the API needs to check whether a mosque is available. */
export const availabilityFields = [
  'mosqueNameNumber',
  'activityStartDate',
  'activityEndDate',
  'activityDays',
  'activityStartTime',
  'activityEndTime',
];
