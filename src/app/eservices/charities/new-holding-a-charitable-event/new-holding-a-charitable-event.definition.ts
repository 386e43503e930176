import { getTomorrow } from '../../../common/tomorrow';
import { optionSet } from '../../../forms/option-lists.service';
import {
  accountNumber,
  amount,
  attachmentsHeader,
  button,
  checkbox,
  Condition,
  dateField,
  documentsAndImages,
  dropdown,
  email,
  FieldOptions,
  files,
  FormDefinition,
  FormField,
  hint,
  images,
  isExistingRequest,
  isPreview,
  landline,
  longText,
  mobile,
  mustContainLetter,
  picker,
  row,
  section,
  text,
  timeField,
} from '../../../forms/form-definition';
import type { RowList } from '../../request-form/row-list';
import { AccountMapping } from '../../request-form/applicant';

/** Columns of the sponsor table. Maps each field key to the translation key of the column header. */
export const sponsorColumns = { name: 'forms.labels.name', type: 'forms.labels.type' };

const optional = { required: false };
const optionalWithTwoCharacters = { ...optional, validators: ['enterAtLeastTwoLetter' as const] };

const isPreviewOrModification: Condition = ({ viewForm, modify }) => viewForm || modify;

/** Makes a field read-only, because its value comes from the account. */
const readOnlyFromAccount: FieldOptions = { readonly: true, required: ({ modify }) => !modify };

/** Options of the report fields. The charity fills in these fields after the event. */
const reportOptions = {
  hide: ({ pendingReports }) => !pendingReports,
  disabled: ({ viewForm, completion }) => viewForm && !completion,
} satisfies Record<string, Condition>;

/** Maps the keys of the applicant fields to the account data that prefills them. */
export const applicantMapping: AccountMapping = {
  applicant: 'loggedInUser.fullName',
  poBox: 'loggedInUser.postOfficeBox',
  mobileNo: 'loggedInUser.mobileNumber',
  associationName: 'organization.name',
  address: 'organization.addressInUae',
  date: 'today',
};

export const applicantFields = (): FormField =>
  row(
    [
      text('applicant', 'forms.labels.applicant', { ...optional, readonly: true }),
      text('associationName', 'forms.labels.associationName', { ...optional, readonly: true }),
      text('address', 'forms.labels.address', readOnlyFromAccount),
      text('poBox', 'forms.labels.P-O-Box', readOnlyFromAccount),
      mobile('mobileNo', 'forms.labels.mobileNumber', { disabled: true }),
    ],
    { disabled: isExistingRequest },
  );

export const financeFields = (): FormField =>
  row([
    accountNumber('bankAccountNumber', 'forms.labels.accountNumberTransfer', { disabled: isPreviewOrModification }),
    text('bankName', 'forms.labels.bankName', { ...mustContainLetter, disabled: isPreviewOrModification }),
    longText('comment', 'forms.labels.comments', {
      ...mustContainLetter,
      ...optional,
      disabled: isPreviewOrModification,
    }),
    amount('revenues', 'forms.labels.revenues', { ...reportOptions, validators: [] }),
  ]);

export const organizerFields = (): FormField =>
  row(
    [
      section('forms.labels.companyOrganizingTheEvent'),
      text('companyName', 'forms.labels.Thenameofthecompanyorganizingtheevent', mustContainLetter),
      text('companyAddress', 'forms.labels.address', mustContainLetter),
      landline('companyTelNo', 'forms.labels.TelNoS'),
      email('companyEmail', 'forms.labels.email'),
      text('companyPOBox', 'forms.labels.P-O-Box', optionalWithTwoCharacters),
      mobile('companyMobileNo', 'forms.labels.mobileNumber'),
      text('rentRatio', 'forms.labels.rentRate'),
    ],
    { disabled: isPreviewOrModification },
  );

export const beneficiaryFields = (): FormField =>
  row([
    section('forms.labels.theBeneficiary'),
    text('beneficiaryName', 'forms.labels.beneficiary', { ...mustContainLetter, disabled: isPreviewOrModification }),
    text('beneficiaryAddress', 'forms.labels.eventLocation', { ...mustContainLetter, disabled: isPreview }),
    email('beneficiaryEmail', 'forms.labels.email', { disabled: isPreviewOrModification }),
    text('beneficiaryPOBox', 'forms.labels.P-O-Box', {
      ...optionalWithTwoCharacters,
      disabled: isPreviewOrModification,
    }),
    mobile('beneficiaryMobileNo', 'forms.labels.mobileNumber', { disabled: isPreviewOrModification }),
    files('commerciallicenseofthebeneficiary', 'forms.labels.Commerciallicenseofthebeneficiary', {
      disabled: isPreviewOrModification,
    }),
  ]);

export const attachmentFields = (): FormField =>
  row(
    [
      ...attachmentsHeader('forms.labels.attachments'),
      files(
        'anofficialletterprovidedbythecharitylicensedbythedepartment',
        'forms.labels.Anofficialletterprovidedbythecharitylicensedbythedepartment',
      ),
      files('acopyofthepassport', 'forms.labels.passporteCopy', documentsAndImages),
      files('emiratesid', 'forms.labels.emiratesIdCard', documentsAndImages),
      files('personalphoto', 'forms.labels.personalPhoto', images),
      files('copyofresidencyfornoncitizens', 'forms.labels.copyOfTheResidencePermitForNonNational'),
      files('thebusinesslicenseoftheorganizerthecompany', 'forms.labels.Thebusinesslicenseoftheorganizer'),
      files('sampleadvertisingmaterial', 'forms.labels.Sampleadvertisingmaterial'),
      files(
        'charitableeventstobeheldinanopenorpublicplaceorahotelthroughitmustbepresented',
        'forms.labels.PermitsmustbesubmittedtotheDepartmentofTourism',
        optional,
      ),
    ],
    { disabled: isPreviewOrModification },
  );

export const eventFields = (): FormField =>
  row(
    [
      section('forms.labels.eventOrganizerData'),
      text('eventOfficialName', 'forms.labels.Thenameoftheofficialinchargeoftheevent', mustContainLetter),
      mobile('eventOfficialMobileNo', 'forms.labels.Themobilephonenumberoftheeventofficial'),
      email('eventOfficialEmail', 'forms.labels.email', { disabled: isPreviewOrModification }),
      section('forms.labels.eventType'),
      dropdown('eventType', 'forms.labels.activityType', {
        from: optionSet('Event Type'),
        disabled: isPreviewOrModification,
      }),
      dropdown('advertisingBy', 'forms.labels.Adtype', {
        from: optionSet('Advertising by'),
        multiple: true,
        search: true,
        disabled: isPreviewOrModification,
      }),
      dateField('eventStartDate', 'forms.labels.EventStartDate', {
        minDate: ({ minDate }) => minDate ?? getTomorrow(),
      }),
      dateField('eventEndDate', 'forms.labels.EventEndDate', { minDate: (_, { eventStartDate }) => eventStartDate }),
      timeField('eventTimeFrom', 'forms.labels.Effectivetimefrom'),
      timeField('eventTimeTo', 'forms.labels.Effectivetimeto'),
      text('eventName', 'forms.labels.effectivename', { ...mustContainLetter, disabled: isPreviewOrModification }),
      longText('eventDetails', 'forms.labels.Eventdetails', mustContainLetter),
    ],
    { disabled: isPreview, validators: ['checkEventStartEndDate', 'eventEndTimeShouldBeMoreThenStartTime'] },
  );

const sponsorFields = (sponsors: RowList): FormField =>
  row(
    [
      section('forms.labels.Sponsorsdata'),
      ...sponsors.createInputFields([
        text('name', sponsorColumns.name, mustContainLetter),
        picker('type', sponsorColumns.type, { from: optionSet('Type', 'qz_sponsor') }),
        button('addSponser', 'forms.buttons.addSponser.label', { onClick: () => sponsors.addEnteredRow() }),
      ]),
    ],
    { hide: isPreviewOrModification },
  );

export const definition = (sponsors: RowList): FormDefinition => [
  applicantFields(),
  landline('homeNumber', 'forms.labels.TelNoS', {
    required: ({ modify }) => !modify,
    disabled: isPreviewOrModification,
  }),
  financeFields(),
  organizerFields(),
  beneficiaryFields(),
  attachmentFields(),
  row([
    hint('forms.labels.maxFileSize', { hide: ({ completion }) => !completion }),
    files('financialreport', 'forms.labels.financialReport', reportOptions),
  ]),
  eventFields(),
  row([checkbox('terms', 'forms.labels.fastingTerms', { disabled: isPreviewOrModification })]),
  sponsorFields(sponsors),
];
