/*
 * Describes the permit for a religious event in two forms. `definition` builds the complete
 * application with applicant, activity, place and time, attendance, attachments and terms; the
 * page hands it a callback for the availability check. `permitFields` returns just the event data,
 * for the page that cancels a permit. Both draw on the same activity and attendance groups, so an
 * edit to a group reaches both. The state flags `viewForm`, `renew` and `modify` decide which
 * parts are visible.
 */
import { optionSet } from '../../../forms/option-lists.service';
import {
  amount,
  attachmentsHeader,
  checkbox,
  Condition,
  divider,
  documentsAndImages,
  email,
  files,
  FilesOptions,
  FormDefinition,
  FormField,
  isExistingRequest,
  isPreview,
  longText,
  mustContainLetter,
  phone,
  picker,
  prefilled,
  row,
  section,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import {
  allMosques,
  eventAnnouncement,
  eventDateFields,
  eventDaysField,
  eventPlaceAndTime,
  eventPlaceFields,
  eventTimeFields,
} from '../../request-form/event-fields';

/**
 * Option numbers for the choice that opens a free text field, by subject. Numbers repeat between
 * option sets: 266990001 is the other place here, but also the fee and the private invitation
 * below, so compare each with its own field only.
 */
const OTHER = { type: 266990009, language: 266990002, place: 266990001, announcement: 266990002 };
const WITH_FEE = 266990001;
const PRIVATE = 266990001;
const SOCIAL_MEDIA = 266990000;

/**
 * The keys `email`, `phoneNumber` and `requestProvider` are also the keys of the account mapping
 * on the page and must match it.
 */
const applicantFields = (): FormField[] => [
  text('date', 'forms.labels.date', prefilled),
  text('requestProvider', 'forms.labels.requestProvider', {
    ...prefilled,
    // Without an organisation name the field would be an empty box that the user cannot use, so it
    // is left out.
    hide: (_, { requestProvider }) => !requestProvider,
  }),
  email('email', 'forms.labels.email', prefilled),
  phone('phoneNumber', 'forms.labels.mobileNumber', prefilled),
];

/**
 * Three pickers each open a text field for a choice outside the list, for example 266990009 for
 * the type of activity. The names of the lecturers are locked during a renewal, while the other
 * fields in this group set no such limit.
 */
const activityFields = (): FormField[] => [
  text('guideName', 'forms.labels.activityOwner', mustContainLetter),
  picker('activityType', 'forms.labels.activityType', { from: optionSet('Activity Type') }),
  text('otherActivityType', 'forms.labels.typeOfActivityOthers', {
    ...mustContainLetter,
    ...visibleWhenSelected('activityType', OTHER.type),
  }),
  text('activityTitle', 'forms.labels.activityTitle', mustContainLetter),
  picker('activityLanguage', 'forms.labels.activityLanguage', { from: optionSet('Activity Language') }),
  text('otherActivityLanguage', 'forms.labels.otherLanguage', {
    ...mustContainLetter,
    ...visibleWhenSelected('activityLanguage', OTHER.language),
  }),
  longText('aboutTheActivity', 'forms.labels.aboutActivity', mustContainLetter),
  longText('lecturersName', 'forms.labels.lecturersNames', { ...mustContainLetter, disabled: ({ renew }) => renew }),
  picker('activityPlace', 'forms.labels.activityPlace', { from: optionSet('Activity Place') }),
  text('otherPlace', 'forms.labels.otherPlace', {
    ...mustContainLetter,
    ...visibleWhenSelected('activityPlace', OTHER.place),
  }),
];

/**
 * The fee amount follows 266990001 in the fee picker. The last two fields depend on the key
 * `advertisementType`, which is not declared in this list: they rely on `eventAnnouncement()` to
 * create that field.
 */
const attendanceFields = (): FormField[] => [
  picker('activitySubscriptionFees', 'forms.labels.activitySubscriptionFees', {
    from: optionSet('Activity Subscription Fees'),
  }),
  amount('subscriptionFees', 'forms.labels.otherFees', visibleWhenSelected('activitySubscriptionFees', WITH_FEE)),
  picker('attendeesGender', 'forms.labels.attendanceType', { from: optionSet('Attendees Gender') }),
  picker('invitationType', 'forms.labels.invitationType', { from: optionSet('Invitation Type') }),
  text('invitationTo', 'forms.labels.privateInvitationType', {
    ...mustContainLetter,
    ...visibleWhenSelected('invitationType', PRIVATE),
  }),
  eventAnnouncement(),
  text('specifySocialMedia', 'forms.labels.socialMedia', {
    ...mustContainLetter,
    ...visibleWhenSelected('advertisementType', SOCIAL_MEDIA),
  }),
  text('otherAdvertisementType', 'forms.labels.otherAnnouncement', {
    ...mustContainLetter,
    ...visibleWhenSelected('advertisementType', OTHER.announcement),
  }),
];

/**
 * For attachments that the applicant may leave out. Document types without this option keep the
 * default of `files`.
 */
const optional: FilesOptions = { required: false };

/** Document type of the previous permit. Only a renewal needs this document. */
export const PREVIOUS_PERMIT = 'copyofthepreviouspermit';

/** Whether the form is for a renewal, or shows a submitted renewal. Other requests can have an empty list of this type. */
const isRenewal: Condition = (state, model) =>
  state['renew'] || (isExistingRequest(state, model) && !!model['documents']?.[PREVIOUS_PERMIT]?.length);

/** Labels and options of the file upload fields, by document type. */
const documentTypes: Record<string, [label: string, options?: FilesOptions]> = {
  coloredcopyofthepassportincludingresidencyorvisafornoncitizens: ['coloredPassportCopy', documentsAndImages],
  curriculumvitaeofthelecturerguide: ['supervisorOrLecturerCV'],
  copyoftheemiratesidcard: ['emirateIdCopy', documentsAndImages],
  copiesofthescientificcertificatesofthelecturer: ['copyOfScientificCertificates', documentsAndImages],
  copyofresidencyfornongulfnationals: ['copyOfResidencyForNonGulfNationals', documentsAndImages],
  coloredpersonalphotoofthelecturer: ['coloredPersonalPhotoOfTheLecturer', { types: ['png'] }],
  [PREVIOUS_PERMIT]: ['copyofthepreviouspermit', { hide: (state, model) => !isRenewal(state, model) }],
  thedepartmentswrittenconsent: ['copyOfApprovalFromPrivateAuthority', optional],
  copyoftheapprovalissuedbytheresearchdepartmentonthescientificmaterial: [
    'copyofApprovalIssuedByResearchDepartment',
    optional,
  ],
  copyoftheadvertisingmaterialifavailable: ['copyOfAdvertisingMaterial', optional],
  otherdocument: ['otherAttachments', optional],
};

/**
 * The upload fields come from `documentTypes` in the order of its entries. Each entry gives the
 * field key and the end of the label: `copyoftheemiratesidcard` becomes a field labelled
 * `forms.labels.emirateIdCopy`. The key doubles as the document type by which the page looks up
 * stored files, so it is not free to change.
 */
export const definition = (checkAvailability: () => void): FormDefinition => [
  row(
    [
      ...applicantFields(),
      ...activityFields(),
      ...eventPlaceAndTime(checkAvailability, {}, allMosques),
      ...attendanceFields(),
      longText('cancellationReason', 'forms.labels.cancellationReason', {
        // Needs both a view of a submitted request and a reason. A viewed request that was never
        // cancelled has no reason and shows no empty field.
        hide: ({ viewForm }, { cancellationReason }) => !viewForm || !cancellationReason,
      }),
      ...attachmentsHeader(),
      section('forms.labels.documentTitleAndNote'),
      ...Object.entries(documentTypes).map(([documentType, [label, options]]) =>
        files(documentType, `forms.labels.${label}`, options),
      ),
      divider({ hide: isPreview }),
      checkbox('terms', 'forms.labels.terms', {
        // The terms are asked for once, with a new request. Any one of the three flags is enough
        // to hide the checkbox.
        hide: ({ viewForm, renew, modify }) => viewForm || renew || modify,
      }),
    ],
    {
      disabled: isPreview,
      validators: ['checkStartEndDate', 'sixMonthValidation', 'endTimeShouldBeMoreThenStartTime'],
    },
  ),
];

/** Creates the fields with the data of the permit that the user cancels. */
export const permitFields = (): FormField[] => [
  ...activityFields(),
  ...eventPlaceFields(allMosques),
  ...eventDateFields(),
  eventDaysField(),
  ...eventTimeFields(),
  ...attendanceFields(),
];
