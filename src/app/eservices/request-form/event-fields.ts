import { tomorrow } from '../../common/tomorrow';
import { optionSet, records } from '../../forms/choice-lists.service';
import {
  button,
  chosen,
  Condition,
  dateField,
  FieldOptions,
  FormField,
  inPreview,
  ListOptions,
  pickList,
  rule,
  shortTimeField,
} from '../../forms/definition';

export const MOSQUE = 266990000;
export const notInMosque: Condition = (_, { activityPlace }) => !chosen(activityPlace, MOSQUE);

export const mosques = records('qz_mosque');

export const eventPlace = (mosque: ListOptions = { hide: notInMosque }): FormField[] => [
  pickList('region', 'forms.labels.region', { search: true, from: records('qz_region') }),
  pickList('mosqueNameNumber', 'forms.labels.mosqueName', { search: true, ...mosque }),
];

export const eventDates = (start: FieldOptions = {}): FormField[] => [
  dateField('activityStartDate', 'forms.labels.activityStartDate', { minDate: tomorrow, ...start }),
  dateField('activityEndDate', 'forms.labels.activityEndDate', { minDate: tomorrow }),
];

export const eventDays = (): FormField =>
  pickList('activityDays', 'forms.labels.activityDays', {
    multiple: true,
    search: true,
    triggerDailyEvent: true,
    from: optionSet('Activity Days'),
  });

export const eventHours = (): FormField[] => [
  shortTimeField('activityStartTime', 'forms.labels.activityTimeFrom'),
  shortTimeField('activityEndTime', 'forms.labels.activityTimeTo'),
];

/** In a mosque an event needs one that is free, for which the button asks. */
export const availability = (isFree: () => void): FormField =>
  button('checkAvalabilty', 'forms.buttons.checkAvailability.label', {
    hide: (state, model) => inPreview(state, model) || notInMosque(state, model),
    onClick: isFree,
  });

/** Where and when an event takes place. */
export const placeAndTime = (isFree: () => void, start?: FieldOptions): FormField[] => [
  rule({ hide: notInMosque }),
  ...eventPlace(),
  ...eventDates(start),
  eventDays(),
  ...eventHours(),
  availability(isFree),
  rule({ hide: notInMosque }),
];

export const eventAnnouncement = (): FormField =>
  pickList('advertisementType', 'forms.labels.activityAnnouncement', {
    multiple: true,
    search: true,
    from: optionSet('Advertisement Type'),
  });

/** What `placeAndTime` says of an event, by which the back office tells whether its mosque is free. */
export const booking = [
  'mosqueNameNumber',
  'activityStartDate',
  'activityEndDate',
  'activityDays',
  'activityStartTime',
  'activityEndTime',
];
