import { tomorrow } from '../../forms/dates';
import {
  button,
  chosen,
  Condition,
  dateField,
  FieldOptions,
  FormField,
  inPreview,
  pickList,
  rule,
  timeField,
} from '../../forms/definition';

export const MOSQUE = 266990000;
export const notInMosque: Condition = (_, { activityPlace }) => !chosen(activityPlace, MOSQUE);

export const eventPlace = (hide?: Condition): FormField[] => [
  pickList('region', 'forms.labels.region', { search: true }),
  pickList('mosqueNameNumber', 'forms.labels.mosqueName', { search: true, hide }),
];

export const eventTime = (start: FieldOptions = {}): FormField[] => [
  dateField('activityStartDate', 'forms.labels.activityStartDate', { minDate: tomorrow(), ...start }),
  dateField('activityEndDate', 'forms.labels.activityEndDate', { minDate: tomorrow() }),
  pickList('activityDays', 'forms.labels.activityDays', { multiple: true, search: true, triggerDailyEvent: true }),
  timeField('activityStartTime', 'forms.labels.activityTimeFrom'),
  timeField('activityEndTime', 'forms.labels.activityTimeTo'),
];

/** Where and when an event takes place. In a mosque it needs one that is free, for which a button asks. */
export const placeAndTime = (isFree: () => void, start?: FieldOptions): FormField[] => [
  rule({ hide: notInMosque }),
  ...eventPlace(notInMosque),
  ...eventTime(start),
  button('checkAvalabilty', 'forms.buttons.checkAvailability.label', {
    hide: (state, model) => inPreview(state, model) || notInMosque(state, model),
    onClick: isFree,
  }),
  rule({ hide: notInMosque }),
];

/** What `placeAndTime` says of an event, and how it is sent. */
export const booking = [
  'mosqueNameNumber',
  'activityStartDate',
  'activityEndDate',
  'activityDays',
  'activityStartTime',
  'activityEndTime',
];
export const eventBody = {
  values: ['region', 'mosqueNameNumber', 'activityDays', 'advertisementType'],
  dates: ['activityStartDate', 'activityEndDate'],
  shortTimes: ['activityStartTime', 'activityEndTime'],
};
