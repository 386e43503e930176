import { tomorrow } from '../../../common/tomorrow';
import { optionSet } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  accountNumber,
  amount,
  button,
  checkbox,
  Condition,
  dateField,
  Definition,
  email,
  FieldOptions,
  files,
  FormField,
  hint,
  inPreview,
  isStored,
  landline,
  letters,
  longText,
  mobile,
  photos,
  picker,
  pickList,
  row,
  scans,
  section,
  text,
  timeField,
} from '../../../forms/definition';
import { FilledIn } from '../../request-form/applicant';

/** What is said of a sponsor, with the captions. */
export const sponsor = { name: 'forms.labels.name', type: 'forms.labels.type' };

const optional = { required: false };
const twoLetters = { ...optional, validators: ['enterAtLeastTwoLetter' as const] };

/** What stays as it is while a permit is changed. */
const fixed: Condition = ({ viewForm, modify }) => viewForm || modify;

/** What the account tells. Only a new request cannot do without. */
const told: FieldOptions = { readonly: true, required: ({ modify }) => !modify };

/** The reports follow when the event has been held. */
const report = {
  hide: ({ pendingReports }) => !pendingReports,
  disabled: ({ viewForm, completion }) => viewForm && !completion,
} satisfies Record<string, Condition>;

/** What the account tells of the applicant. */
export const applicantData: FilledIn = {
  applicant: 'loggedInUser.fullName',
  poBox: 'loggedInUser.postOfficeBox',
  mobileNo: 'loggedInUser.mobileNumber',
  associationName: 'organization.name',
  address: 'organization.addressInUae',
  date: 'today',
};

export const applicant = (): FormField =>
  row(
    [
      text('applicant', 'forms.labels.applicant', { ...optional, readonly: true }),
      text('associationName', 'forms.labels.associationName', { ...optional, readonly: true }),
      text('address', 'forms.labels.address', told),
      text('poBox', 'forms.labels.P-O-Box', told),
      mobile('mobileNo', 'forms.labels.mobileNumber', { disabled: true }),
    ],
    { disabled: isStored },
  );

export const money = (): FormField =>
  row([
    accountNumber('bankAccountNumber', 'forms.labels.accountNumberTransfer', { disabled: fixed }),
    text('bankName', 'forms.labels.bankName', { ...letters, disabled: fixed }),
    longText('comment', 'forms.labels.comments', { ...letters, ...optional, disabled: fixed }),
    amount('revenues', 'forms.labels.revenues', { ...report, validators: [] }),
  ]);

export const organizer = (): FormField =>
  row(
    [
      section('forms.labels.companyOrganizingTheEvent'),
      text('companyName', 'forms.labels.Thenameofthecompanyorganizingtheevent', letters),
      text('companyAddress', 'forms.labels.address', letters),
      landline('companyTelNo', 'forms.labels.TelNoS'),
      email('companyEmail', 'forms.labels.email'),
      text('companyPOBox', 'forms.labels.P-O-Box', twoLetters),
      mobile('companyMobileNo', 'forms.labels.mobileNumber'),
      text('rentRatio', 'forms.labels.rentRate'),
    ],
    { disabled: fixed },
  );

export const beneficiary = (): FormField =>
  row([
    section('forms.labels.theBeneficiary'),
    text('beneficiaryName', 'forms.labels.beneficiary', { ...letters, disabled: fixed }),
    text('beneficiaryAddress', 'forms.labels.eventLocation', { ...letters, disabled: inPreview }),
    email('beneficiaryEmail', 'forms.labels.email', { disabled: fixed }),
    text('beneficiaryPOBox', 'forms.labels.P-O-Box', { ...twoLetters, disabled: fixed }),
    mobile('beneficiaryMobileNo', 'forms.labels.mobileNumber', { disabled: fixed }),
    files('commerciallicenseofthebeneficiary', 'forms.labels.Commerciallicenseofthebeneficiary', { disabled: fixed }),
  ]);

export const attachments = (): FormField =>
  row(
    [
      ...aboveFiles('forms.labels.attachments'),
      files(
        'anofficialletterprovidedbythecharitylicensedbythedepartment',
        'forms.labels.Anofficialletterprovidedbythecharitylicensedbythedepartment',
      ),
      files('acopyofthepassport', 'forms.labels.passporteCopy', scans),
      files('emiratesid', 'forms.labels.emiratesIdCard', scans),
      files('personalphoto', 'forms.labels.personalPhoto', photos),
      files('copyofresidencyfornoncitizens', 'forms.labels.copyOfTheResidencePermitForNonNational'),
      files('thebusinesslicenseoftheorganizerthecompany', 'forms.labels.Thebusinesslicenseoftheorganizer'),
      files('sampleadvertisingmaterial', 'forms.labels.Sampleadvertisingmaterial'),
      files(
        'charitableeventstobeheldinanopenorpublicplaceorahotelthroughitmustbepresented',
        'forms.labels.PermitsmustbesubmittedtotheDepartmentofTourism',
        optional,
      ),
    ],
    { disabled: fixed },
  );

export const event = (): FormField =>
  row(
    [
      section('forms.labels.eventOrganizerData'),
      text('eventOfficialName', 'forms.labels.Thenameoftheofficialinchargeoftheevent', letters),
      mobile('eventOfficialMobileNo', 'forms.labels.Themobilephonenumberoftheeventofficial'),
      email('eventOfficialEmail', 'forms.labels.email', { disabled: fixed }),
      section('forms.labels.eventType'),
      pickList('eventType', 'forms.labels.activityType', { from: optionSet('Event Type'), disabled: fixed }),
      pickList('advertisingBy', 'forms.labels.Adtype', {
        from: optionSet('Advertising by'),
        multiple: true,
        search: true,
        disabled: fixed,
      }),
      dateField('eventStartDate', 'forms.labels.EventStartDate', { minDate: ({ minDate }) => minDate ?? tomorrow() }),
      dateField('eventEndDate', 'forms.labels.EventEndDate', { minDate: (_, { eventStartDate }) => eventStartDate }),
      timeField('eventTimeFrom', 'forms.labels.Effectivetimefrom'),
      timeField('eventTimeTo', 'forms.labels.Effectivetimeto'),
      text('eventName', 'forms.labels.effectivename', { ...letters, disabled: fixed }),
      longText('eventDetails', 'forms.labels.Eventdetails', letters),
    ],
    { disabled: inPreview, validators: ['checkEventStartEndDate', 'eventEndTimeShouldBeMoreThenStartTime'] },
  );

const sponsors = (add: () => void): FormField =>
  row(
    [
      section('forms.labels.Sponsorsdata'),
      text('name', sponsor.name, letters),
      picker('type', sponsor.type, { from: optionSet('Type', 'qz_sponsor') }),
      button('addSponser', 'forms.buttons.addSponser.label', { onClick: add }),
    ],
    { hide: fixed },
  );

export const definition = (addSponsor: () => void): Definition => [
  applicant(),
  landline('homeNumber', 'forms.labels.TelNoS', { disabled: fixed }),
  money(),
  organizer(),
  beneficiary(),
  attachments(),
  row([
    hint('forms.labels.maxFileSize', { hide: ({ completion }) => !completion }),
    files('financialreport', 'forms.labels.financialReport', report),
  ]),
  event(),
  row([checkbox('terms', 'forms.labels.fastingTerms', { disabled: fixed })]),
  sponsors(addSponsor),
];
