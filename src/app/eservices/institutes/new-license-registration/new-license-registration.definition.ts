import {
  checkbox,
  Definition,
  digits,
  email,
  FieldOptions,
  files,
  FormField,
  hint,
  inPreview,
  mobile,
  picker,
  pickList,
  row,
  section,
  text,
  timeField,
  when,
} from '../../../forms/definition';
import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { OTHER_COUNTRY } from '../../request-form/applicant';

const MORNING = 266990000;
const EVENING = 266990001;
const RENTED = 266990001;
const FACEBOOK = 266990001;

const optional = { required: false };
const severalOf = { multiple: true, search: true };

const number = (key: string, label: string, options?: FieldOptions): FormField =>
  digits(key, label, {
    validators: ['arabicNumebrsValidations', 'checkIfNumberIsNegative', 'numberAndDotOnlyValidation'],
    ...options,
  });

const workingTimes = (): FormField[] => [
  section('forms.labels.workingTimes'),
  pickList('workingDays', 'forms.labels.workingDays', severalOf),
  pickList('workingTime', 'forms.labels.workingTimes', severalOf),
  timeField('workingStartTimeMorning', 'forms.labels.workingStartTimeMorning', when('workingTime', MORNING)),
  timeField('workingEndTimeMorning', 'forms.labels.workingEndTimeMorning', when('workingTime', MORNING)),
  timeField('workingStartTimeEvening', 'forms.labels.workingStartTimeEvening', when('workingTime', EVENING)),
  timeField('workingEndTimeEvening', 'forms.labels.workingEndTimeEvening', when('workingTime', EVENING)),
];

/** How many women and men work in each period. */
const staff = (key: string, fields: [key: string, label: string, period: number][]): FormField[] => [
  pickList(key, `forms.labels.${key}`, severalOf),
  ...fields.map(([field, label, period]) => number(field, `forms.labels.${label}`, when(key, period))),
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
  picker('organizationCategory', 'forms.labels.centerActivity'),
  text('organizationOwner', 'forms.labels.founderOwner'),
  pickList('ownerNationality', 'forms.labels.ownerNationality', { search: true }),
  text('otherOwnerNationality', 'forms.labels.otherOwnerNationality', when('ownerNationality', OTHER_COUNTRY)),
  mobile('ownerMobileNumber', 'forms.labels.ownerMobileNumber'),
  email('ownerEmail', 'forms.labels.ownerEmail'),
  text('organizationManagerGuide', 'forms.labels.mangerInInstitutionSupervisor'),
  pickList('managerGuideNationality', 'forms.labels.managerSupervisorNationality', { search: true }),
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
  picker('buildingType', 'forms.labels.buildingType'),
  picker('buildingDescription', 'forms.labels.buildingDescription'),
  number('rentAmount', 'forms.labels.rentAmount', when('buildingDescription', RENTED)),
  text('region', 'forms.labels.region'),
  text('addressFax', 'forms.labels.addressAndFax'),
  digits('organizationPhoneNumber', 'forms.labels.phoneNumberOfTheInstitutionCenter'),
  pickList('websiteSocialMedia', 'forms.labels.websiteSocialMedia', severalOf),
  text('url', 'forms.labels.fbUrlPage', {
    ...when('websiteSocialMedia', FACEBOOK),
    validators: ['checkIfUrlIsValid'],
  }),
];

const finances = (): FormField[] => [
  section('forms.labels.TheFinancialStatements'),
  text('bankName', 'forms.labels.bankName', { validators: ['checkIfContainLetter'] }),
  number('locationNumber', 'forms.labels.locationNumber'),
  digits('accountNumber', 'forms.labels.accountNumber'),
  number('annualBudget', 'forms.labels.annualBudget'),
  number('employeesTotalSalaries', 'forms.labels.employeesTotalSalaries'),
  text('supportingCharities', 'forms.labels.supportingCharities', optional),
  number('busesNumber', 'forms.labels.busesNumber', optional),
  text('supportiveMerchantsAndPhilanthropists', 'forms.labels.supportiveMerchantsAndPhilanthropists', optional),
  text('supportingGovernmentAgencies', 'forms.labels.supportingGovernmentAgencies', optional),
  number('otherExpenses', 'forms.labels.otherExpenses', optional),
  text('supportingCompaniesOrInstitutionsOther', 'forms.labels.otherSupportingCompaniesOrInstitutions', optional),
];

/** What a licence says of an institute or centre. */
export const licence = (): FormField[] => [...workingTimes(), ...people(), ...premises(), ...finances()];

export const licenceLists = {
  workingDays: optionSet('Working Days'),
  workingTime: optionSet('Working Time'),
  administratorWorkingTime: optionSet('Working Time'),
  associateWorkingTime: optionSet('Working Time'),
  organizationCategory: optionSet('Organization Category'),
  buildingType: optionSet('Building Type'),
  buildingDescription: optionSet('Building Description'),
  websiteSocialMedia: optionSet('Website / Social Media'),
  ownerNationality: nationalities,
  managerGuideNationality: nationalities,
};

/** The choices of which only the values are sent. */
export const licenceValues = [
  'workingDays',
  'workingTime',
  'administratorWorkingTime',
  'associateWorkingTime',
  'websiteSocialMedia',
  'ownerNationality',
  'managerGuideNationality',
];

export const licenceFiles = ['passportcopy', 'cv', 'idcardcopy', 'letterfortheparty'];

const imagesToo = ['doc', 'docx', 'xls', 'xlsx', 'pdf', 'png', 'jpg'];

const attachments = (): FormField[] => [
  section('forms.labels.attachments'),
  hint('forms.labels.maxFileSize'),
  files('passportcopy', 'forms.labels.passportCopy', { types: imagesToo, expiry: true }),
  files('cv', 'forms.labels.cv'),
  files('idcardcopy', 'forms.labels.idCardCopy', { types: imagesToo, expiry: true }),
  files('letterfortheparty', 'forms.labels.letterfortheparty'),
];

export const definition = (): Definition => [
  row(
    [
      text('companyCenterName', 'forms.labels.companyCenterName', { required: false, disabled: true }),
      email('email', 'forms.labels.email', { required: false, disabled: true }),
      ...licence(),
      ...attachments(),
      checkbox('terms', 'forms.labels.licenseRegistrationTerms', { hide: ({ renew, modify }) => renew || modify }),
    ],
    {
      disabled: inPreview,
      validators: ['morningStartTimeShouldBeMoreThenStartTime', 'eveningStartTimeShouldBeMoreThenStartTime'],
    },
  ),
];
