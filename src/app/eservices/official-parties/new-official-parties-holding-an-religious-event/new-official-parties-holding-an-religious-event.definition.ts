import { optionSet } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  amount,
  checkbox,
  Definition,
  email,
  files,
  FilesOptions,
  FormField,
  given,
  inPreview,
  letters,
  longText,
  phone,
  picker,
  row,
  rule,
  scans,
  section,
  text,
  when,
} from '../../../forms/definition';
import {
  eventAnnouncement,
  eventDates,
  eventDays,
  eventHours,
  eventPlace,
  mosques,
  notInMosque,
  placeAndTime,
} from '../../request-form/event-fields';

const OTHER = { type: 266990009, language: 266990002, place: 266990001, announcement: 266990002 };
const WITH_FEE = 266990001;
const PRIVATE = 266990001;
const SOCIAL_MEDIA = 266990000;

const applicant = (): FormField[] => [
  text('date', 'forms.labels.date', given),
  text('requestProvider', 'forms.labels.requestProvider', {
    ...given,
    hide: (_, { requestProvider }) => !requestProvider,
  }),
  email('email', 'forms.labels.email', given),
  phone('phoneNumber', 'forms.labels.mobileNumber', given),
];

const activity = (): FormField[] => [
  text('guideName', 'forms.labels.activityOwner', letters),
  picker('activityType', 'forms.labels.activityType', { from: optionSet('Activity Type') }),
  text('otherActivityType', 'forms.labels.typeOfActivityOthers', { ...letters, ...when('activityType', OTHER.type) }),
  text('activityTitle', 'forms.labels.activityTitle', letters),
  picker('activityLanguage', 'forms.labels.activityLanguage', { from: optionSet('Activity Language') }),
  text('otherActivityLanguage', 'forms.labels.otherLanguage', {
    ...letters,
    ...when('activityLanguage', OTHER.language),
  }),
  longText('aboutTheActivity', 'forms.labels.aboutActivity', letters),
  longText('lecturersName', 'forms.labels.lecturersNames', { ...letters, disabled: ({ renew }) => renew }),
  picker('activityPlace', 'forms.labels.activityPlace', { from: optionSet('Activity Place') }),
  text('otherPlace', 'forms.labels.otherPlace', { ...letters, ...when('activityPlace', OTHER.place) }),
];

const attendance = (): FormField[] => [
  picker('activitySubscriptionFees', 'forms.labels.activitySubscriptionFees', {
    from: optionSet('Activity Subscription Fees'),
  }),
  amount('subscriptionFees', 'forms.labels.otherFees', when('activitySubscriptionFees', WITH_FEE)),
  picker('attendeesGender', 'forms.labels.attendanceType', { from: optionSet('Attendees Gender') }),
  picker('invitationType', 'forms.labels.invitationType', { from: optionSet('Invitation Type') }),
  text('invitationTo', 'forms.labels.privateInvitationType', { ...letters, ...when('invitationType', PRIVATE) }),
  eventAnnouncement(),
  text('specifySocialMedia', 'forms.labels.socialMedia', { ...letters, ...when('advertisementType', SOCIAL_MEDIA) }),
  text('otherAdvertisementType', 'forms.labels.otherAnnouncement', {
    ...letters,
    ...when('advertisementType', OTHER.announcement),
  }),
];

const optional: FilesOptions = { required: false };

/** The permit that is renewed; only a renewal asks for it. */
export const PREVIOUS_PERMIT = 'copyofthepreviouspermit';

/** The kinds of attachments in the order in which they are asked for and sent. */
const attachments: Record<string, [label: string, options?: FilesOptions]> = {
  coloredcopyofthepassportincludingresidencyorvisafornoncitizens: ['coloredPassportCopy', scans],
  curriculumvitaeofthelecturerguide: ['supervisorOrLecturerCV'],
  copyoftheemiratesidcard: ['emirateIdCopy', scans],
  copiesofthescientificcertificatesofthelecturer: ['copyOfScientificCertificates', scans],
  copyofresidencyfornongulfnationals: ['copyOfResidencyForNonGulfNationals', scans],
  coloredpersonalphotoofthelecturer: ['coloredPersonalPhotoOfTheLecturer', { types: ['png'] }],
  [PREVIOUS_PERMIT]: ['copyofthepreviouspermit', { hide: ({ renew }) => !renew }],
  thedepartmentswrittenconsent: ['copyOfApprovalFromPrivateAuthority', optional],
  copyoftheapprovalissuedbytheresearchdepartmentonthescientificmaterial: [
    'copyofApprovalIssuedByResearchDepartment',
    optional,
  ],
  copyoftheadvertisingmaterialifavailable: ['copyOfAdvertisingMaterial', optional],
  otherdocument: ['otherAttachments', optional],
};

export const definition = (isFree: () => void): Definition => [
  row(
    [
      ...applicant(),
      ...activity(),
      ...placeAndTime(isFree),
      ...attendance(),
      longText('cancellationReason', 'forms.labels.cancellationReason', {
        hide: ({ viewForm }, { cancellationReason }) => !viewForm || !cancellationReason,
      }),
      ...aboveFiles(),
      section('forms.labels.documentTitleAndNote'),
      ...Object.entries(attachments).map(([kind, [label, options]]) => files(kind, `forms.labels.${label}`, options)),
      rule({ hide: inPreview }),
      checkbox('terms', 'forms.labels.terms', {
        hide: ({ viewForm, renew, modify }) => viewForm || renew || modify,
      }),
    ],
    {
      disabled: inPreview,
      validators: ['checkStartEndDate', 'sixMonthValidation', 'endTimeShouldBeMoreThenStartTime'],
    },
  ),
];

/** What the permit of an activity says to those who cancel it. */
export const permit = (): FormField[] => [
  ...activity(),
  ...eventPlace({ hide: notInMosque, from: mosques }),
  ...eventDates(),
  eventDays(),
  ...eventHours(),
  ...attendance(),
];
