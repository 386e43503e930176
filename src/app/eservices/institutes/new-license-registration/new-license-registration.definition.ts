import {
  accountNumber,
  amount,
  attachmentsHeader,
  checkbox,
  documentsAndImages,
  dropdown,
  DropdownOptions,
  email,
  FieldOptions,
  files,
  FilesOptions,
  FormDefinition,
  FormField,
  isOptionSelected,
  isPreview,
  mobile,
  mobileOrLandline,
  numberWithHyphen,
  picker,
  prefilled,
  row,
  section,
  serializeUnchanged,
  text,
  timeField,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import { nationalities, optionSet } from '../../../forms/option-lists.service';
import { OTHER_COUNTRY } from '../../request-form/applicant';

const MORNING = 266990000;
const EVENING = 266990001;
const RENTED = 266990001;
const FACEBOOK = 266990001;

const optional = { required: false };
/** Shows a field only while `option` is selected in the dropdown with the key `listKey`. */
const visibleWhileSelected = (listKey: string, option: number): FieldOptions => ({
  hide: ({ cancelation }, model) => {
    // When the user cancels a licence, all fields are visible if the dropdown is empty.
    const showsAllFields = cancelation && model[listKey] === null;
    return !showsAllFields && !isOptionSelected(model[listKey], option);
  },
});
const multipleOptions = (name: string): DropdownOptions => ({ multiple: true, search: true, from: optionSet(name) });
const nationalityOptions: DropdownOptions = { search: true, from: nationalities };

/** Creates a time field for the start or end of work. The request contains the time as a full date. */
const workingTimeField = (key: string, period: number): FormField =>
  timeField(key, `forms.labels.${key}`, {
    serialize: serializeUnchanged,
    ...visibleWhileSelected('workingTime', period),
  });

const workingTimeFields = (): FormField[] => [
  section('forms.labels.workingTimes'),
  dropdown('workingDays', 'forms.labels.workingDays', multipleOptions('Working Days')),
  dropdown('workingTime', 'forms.labels.workingTimes', multipleOptions('Working Time')),
  workingTimeField('workingStartTimeMorning', MORNING),
  workingTimeField('workingEndTimeMorning', MORNING),
  workingTimeField('workingStartTimeEvening', EVENING),
  workingTimeField('workingEndTimeEvening', EVENING),
];

/** Creates a dropdown for the working periods, and fields for the number of employees in each period. */
const staffFields = (key: string, fields: [key: string, label: string, period: number][]): FormField[] => [
  dropdown(key, `forms.labels.${key}`, multipleOptions('Working Time')),
  ...fields.map(([field, label, period]) => amount(field, `forms.labels.${label}`, visibleWhileSelected(key, period))),
];

const peopleFields = (): FormField[] => [
  section('forms.labels.AdministrativeData'),
  ...staffFields('administratorWorkingTime', [
    ['femaleAdministratorNumberMorning', 'administratorFemaleEmployeeNumberMorning', MORNING],
    ['maleAdministratorNumberMorning', 'administratorMaleEmployeeNumberMorning', MORNING],
    ['femaleAdministratorNumberEvening', 'administratorFemaleEmployeeNumberEvening', EVENING],
    ['maleAdministratorNumberEvening', 'administratorMaleEmployeeNumberEvening', EVENING],
  ]),
  ...staffFields('associateWorkingTime', [
    ['femaleAffiliaterNumberMorning', 'associateFemaleEmployeeNumberMorning', MORNING],
    ['maleAffiliateNumberMorning', 'associateMaleEmployeeNumberMorning', MORNING],
    ['femaleAffiliaterNumberEvening', 'associateFemaleEmployeeNumberEvening', EVENING],
    ['maleAffiliateNumberEvening', 'associateMaleEmployeeNumberEvening', EVENING],
  ]),
  picker('organizationCategory', 'forms.labels.centerActivity', { from: optionSet('Organization Category') }),
  text('organizationOwner', 'forms.labels.founderOwner'),
  dropdown('ownerNationality', 'forms.labels.ownerNationality', nationalityOptions),
  text(
    'otherOwnerNationality',
    'forms.labels.otherOwnerNationality',
    visibleWhenSelected('ownerNationality', OTHER_COUNTRY),
  ),
  mobile('ownerMobileNumber', 'forms.labels.ownerMobileNumber'),
  email('ownerEmail', 'forms.labels.ownerEmail'),
  text('organizationManagerGuide', 'forms.labels.mangerInInstitutionSupervisor'),
  dropdown('managerGuideNationality', 'forms.labels.managerSupervisorNationality', nationalityOptions),
  text(
    'otherManagerGuideNationality',
    'forms.labels.otherManagerSupervisorNationality',
    visibleWhenSelected('managerGuideNationality', OTHER_COUNTRY),
  ),
  mobile('managerGuideMobileNumber', 'forms.labels.mangerSupervisorMobileNumber'),
  email('managerGuideEmail', 'forms.labels.mangerSupervisorEmail'),
];

const premisesFields = (): FormField[] => [
  section('forms.labels.location'),
  picker('buildingType', 'forms.labels.buildingType', { from: optionSet('Building Type') }),
  picker('buildingDescription', 'forms.labels.buildingDescription', { from: optionSet('Building Description') }),
  amount('rentAmount', 'forms.labels.rentAmount', visibleWhenSelected('buildingDescription', RENTED)),
  text('region', 'forms.labels.region'),
  text('addressFax', 'forms.labels.addressAndFax'),
  mobileOrLandline('organizationPhoneNumber', 'forms.labels.phoneNumberOfTheInstitutionCenter'),
  dropdown('websiteSocialMedia', 'forms.labels.websiteSocialMedia', multipleOptions('Website / Social Media')),
  text('url', 'forms.labels.fbUrlPage', {
    ...visibleWhileSelected('websiteSocialMedia', FACEBOOK),
    validators: ['checkIfUrlIsValid'],
  }),
];

const financeFields = (): FormField[] => [
  section('forms.labels.TheFinancialStatements'),
  text('bankName', 'forms.labels.bankName', { validators: ['checkIfContainLetter'] }),
  numberWithHyphen('locationNumber', 'forms.labels.locationNumber'),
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

/** Creates the fields for all data of a licence. */
export const licenceFields = (): FormField[] => [
  ...workingTimeFields(),
  ...peopleFields(),
  ...premisesFields(),
  ...financeFields(),
];

export const attachmentFields = (options?: FilesOptions): FormField[] => [
  files('passportcopy', 'forms.labels.passportCopy', { ...documentsAndImages, expiry: true, ...options }),
  files('cv', 'forms.labels.cv', options),
  files('idcardcopy', 'forms.labels.idCardCopy', { ...documentsAndImages, expiry: true, ...options }),
  files('letterfortheparty', 'forms.labels.letterfortheparty', options),
];

export const definition = (): FormDefinition => [
  row(
    [
      text('companyCenterName', 'forms.labels.companyCenterName', prefilled),
      email('email', 'forms.labels.email', prefilled),
      ...licenceFields(),
      ...attachmentsHeader('forms.labels.attachments'),
      ...attachmentFields(),
      checkbox('terms', 'forms.labels.licenseRegistrationTerms', { hide: ({ renew, modify }) => renew || modify }),
    ],
    {
      disabled: isPreview,
      validators: ['morningStartTimeShouldBeMoreThenStartTime', 'eveningStartTimeShouldBeMoreThenStartTime'],
    },
  ),
];
