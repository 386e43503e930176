import {
  aboveFiles,
  accountNumber,
  amount,
  checkbox,
  chosen,
  Definition,
  digits,
  email,
  FieldOptions,
  files,
  FilesOptions,
  FormField,
  given,
  inPreview,
  ListOptions,
  mobile,
  mobileOrLandline,
  picker,
  pickList,
  row,
  scans,
  section,
  text,
  timeField,
  when,
  whole,
} from '../../../forms/definition';
import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { OTHER_COUNTRY } from '../../request-form/applicant';

const MORNING = 266990000;
const EVENING = 266990001;
const RENTED = 266990001;
const FACEBOOK = 266990001;

const optional = { required: false };
/** Shows a field while a list holds this choice. A licence without the list is given back with all that it says. */
const whileIn = (list: string, choice: number): FieldOptions => ({
  hide: ({ cancelation }, model) => !(cancelation && model[list] === null) && !chosen(model[list], choice),
});
const severalOf = (name: string): ListOptions => ({ multiple: true, search: true, from: optionSet(name) });
const nationality: ListOptions = { search: true, from: nationalities };

/** An hour of work, which is sent with its day. */
const hour = (key: string, period: number): FormField =>
  timeField(key, `forms.labels.${key}`, { sent: whole, ...whileIn('workingTime', period) });

const workingTimes = (): FormField[] => [
  section('forms.labels.workingTimes'),
  pickList('workingDays', 'forms.labels.workingDays', severalOf('Working Days')),
  pickList('workingTime', 'forms.labels.workingTimes', severalOf('Working Time')),
  hour('workingStartTimeMorning', MORNING),
  hour('workingEndTimeMorning', MORNING),
  hour('workingStartTimeEvening', EVENING),
  hour('workingEndTimeEvening', EVENING),
];

/** How many women and men work in each period. */
const staff = (key: string, fields: [key: string, label: string, period: number][]): FormField[] => [
  pickList(key, `forms.labels.${key}`, severalOf('Working Time')),
  ...fields.map(([field, label, period]) => amount(field, `forms.labels.${label}`, whileIn(key, period))),
];

const people = (): FormField[] => [
  section('forms.labels.AdministrativeData'),
  ...staff('administratorWorkingTime', [
    ['femaleAdministratorNumberMorning', 'administratorFemaleEmployeeNumberMorning', MORNING],
    ['maleAdministratorNumberMorning', 'administratorMaleEmployeeNumberMorning', MORNING],
    ['femaleAdministratorNumberEvening', 'administratorFemaleEmployeeNumberEvening', EVENING],
    ['maleAdministratorNumberEvening', 'administratorMaleEmployeeNumberEvening', EVENING],
  ]),
  ...staff('associateWorkingTime', [
    ['femaleAffiliaterNumberMorning', 'associateFemaleEmployeeNumberMorning', MORNING],
    ['maleAffiliateNumberMorning', 'associateMaleEmployeeNumberMorning', MORNING],
    ['femaleAffiliaterNumberEvening', 'associateFemaleEmployeeNumberEvening', EVENING],
    ['maleAffiliateNumberEvening', 'associateMaleEmployeeNumberEvening', EVENING],
  ]),
  picker('organizationCategory', 'forms.labels.centerActivity', { from: optionSet('Organization Category') }),
  text('organizationOwner', 'forms.labels.founderOwner'),
  pickList('ownerNationality', 'forms.labels.ownerNationality', nationality),
  text('otherOwnerNationality', 'forms.labels.otherOwnerNationality', when('ownerNationality', OTHER_COUNTRY)),
  mobile('ownerMobileNumber', 'forms.labels.ownerMobileNumber'),
  email('ownerEmail', 'forms.labels.ownerEmail'),
  text('organizationManagerGuide', 'forms.labels.mangerInInstitutionSupervisor'),
  pickList('managerGuideNationality', 'forms.labels.managerSupervisorNationality', nationality),
  text(
    'otherManagerGuideNationality',
    'forms.labels.otherManagerSupervisorNationality',
    when('managerGuideNationality', OTHER_COUNTRY),
  ),
  mobile('managerGuideMobileNumber', 'forms.labels.mangerSupervisorMobileNumber'),
  email('managerGuideEmail', 'forms.labels.mangerSupervisorEmail'),
];

const premises = (): FormField[] => [
  section('forms.labels.location'),
  picker('buildingType', 'forms.labels.buildingType', { from: optionSet('Building Type') }),
  picker('buildingDescription', 'forms.labels.buildingDescription', { from: optionSet('Building Description') }),
  amount('rentAmount', 'forms.labels.rentAmount', when('buildingDescription', RENTED)),
  text('region', 'forms.labels.region'),
  text('addressFax', 'forms.labels.addressAndFax'),
  mobileOrLandline('organizationPhoneNumber', 'forms.labels.phoneNumberOfTheInstitutionCenter'),
  pickList('websiteSocialMedia', 'forms.labels.websiteSocialMedia', severalOf('Website / Social Media')),
  text('url', 'forms.labels.fbUrlPage', {
    ...whileIn('websiteSocialMedia', FACEBOOK),
    validators: ['checkIfUrlIsValid'],
  }),
];

const finances = (): FormField[] => [
  section('forms.labels.TheFinancialStatements'),
  text('bankName', 'forms.labels.bankName', { validators: ['checkIfContainLetter'] }),
  digits('locationNumber', 'forms.labels.locationNumber'),
  accountNumber('accountNumber', 'forms.labels.accountNumber'),
  amount('annualBudget', 'forms.labels.annualBudget'),
  amount('employeesTotalSalaries', 'forms.labels.employeesTotalSalaries'),
  text('supportingCharities', 'forms.labels.supportingCharities', optional),
  amount('busesNumber', 'forms.labels.busesNumber', optional),
  text('supportiveMerchantsAndPhilanthropists', 'forms.labels.supportiveMerchantsAndPhilanthropists', optional),
  text('supportingGovernmentAgencies', 'forms.labels.supportingGovernmentAgencies', optional),
  amount('otherExpenses', 'forms.labels.otherExpenses', optional),
  text('supportingCompaniesOrInstitutionsOther', 'forms.labels.otherSupportingCompaniesOrInstitutions', optional),
];

/** What a licence says of an institute or centre. */
export const licence = (): FormField[] => [...workingTimes(), ...people(), ...premises(), ...finances()];

export const attachments = (options?: FilesOptions): FormField[] => [
  files('passportcopy', 'forms.labels.passportCopy', { ...scans, expiry: true, ...options }),
  files('cv', 'forms.labels.cv', options),
  files('idcardcopy', 'forms.labels.idCardCopy', { ...scans, expiry: true, ...options }),
  files('letterfortheparty', 'forms.labels.letterfortheparty', options),
];

export const definition = (): Definition => [
  row(
    [
      text('companyCenterName', 'forms.labels.companyCenterName', given),
      email('email', 'forms.labels.email', given),
      ...licence(),
      ...aboveFiles('forms.labels.attachments'),
      ...attachments(),
      checkbox('terms', 'forms.labels.licenseRegistrationTerms', { hide: ({ renew, modify }) => renew || modify }),
    ],
    {
      disabled: inPreview,
      validators: ['morningStartTimeShouldBeMoreThenStartTime', 'eveningStartTimeShouldBeMoreThenStartTime'],
    },
  ),
];
