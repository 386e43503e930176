import { optionSet } from '../../../forms/option-lists.service';
import {
  Condition,
  digits,
  dropdown,
  FormDefinition,
  FormField,
  isOptionSelected,
  isPreview,
  longText,
  mustContainLetter,
  radios,
  row,
  section,
  subsection,
  text,
  timeField,
} from '../../../forms/form-definition';
import { EVENING, MORNING } from '../new-licensing-charities/new-licensing-charities.definition';

/** Returns a condition that hides a field if the charity does not work in `period` (morning or evening). */
const unlessWorkingPeriod =
  (period: number): Condition =>
  (_, { workingPeriod }) =>
    workingPeriod && !isOptionSelected(workingPeriod, period);

const signatoryFields = (title: string, name: string, jobTitle: string): FormField =>
  row([subsection(title), text(name, 'forms.labels.fullName'), text(jobTitle, 'forms.labels.jobTitle')]);

const licenceFields = (): FormField[] => [
  radios('charityType', 'forms.labels.newLicenseRegistration', { from: optionSet('Charity Type') }),
  section('forms.labels.DataoftheCharity'),
  text('charityName', 'forms.labels.NameofCharity'),
  dropdown('activityType', 'forms.labels.TypeofActivity', { from: optionSet('Activity Type') }),
  // The API returns the date of the licence, and not of its cancellation.
  text('date', 'forms.labels.submissionDate', { hide: isPreview }),
  text('landLine', 'forms.labels.phoneNumber'),
  text('poBox', 'forms.labels.P-O-Box'),
  text('address', 'forms.labels.address'),
  text('email', 'forms.labels.email'),
  text('website', 'forms.labels.Website'),
  text('activityDescription', 'forms.labels.descriptionActivity'),
  dropdown('activityScope', 'forms.labels.DomainOfActivity', { from: optionSet('Activity Scope') }),
  section('forms.labels.TheFinancialStatements'),
  text('bankName', 'forms.labels.bankName'),
  text('accountNumber', 'forms.labels.accountNumber'),
  section('forms.labels.AdministrativeData'),
  text('managerName', 'forms.labels.NameofManager'),
  digits('mobileNumber', 'forms.labels.mobileNumber'),
  signatoryFields('forms.labels.Administration', 'administratorName', 'jobtitleOfAdministrator'),
  signatoryFields('forms.labels.Finance', 'financeEmployeeName', 'financeJobtitle'),
  signatoryFields(
    'forms.labels.ResidencyandForeignersAffairsGeneralDirectorateof',
    'generalDirectorateEmployeeName',
    'generalDirectorateJobtitle',
  ),
  section('forms.labels.workingTimes'),
  dropdown('workingDays', 'forms.labels.workingDays', { from: optionSet('Working Days'), multiple: true }),
  dropdown('workingPeriod', 'forms.labels.time', { from: optionSet('Working Period'), multiple: true }),
  timeField('workingStartTimeMorning', 'forms.labels.workingStartTimeMorning', { hide: unlessWorkingPeriod(MORNING) }),
  timeField('workingEndTimeMorning', 'forms.labels.workingEndTimeMorning', { hide: unlessWorkingPeriod(MORNING) }),
  timeField('workingStartTimeEvening', 'forms.labels.workingStartTimeEvening', { hide: unlessWorkingPeriod(EVENING) }),
  timeField('workingEndTimeEvening', 'forms.labels.workingEndTimeEvening', { hide: unlessWorkingPeriod(EVENING) }),
];

export const definition = (): FormDefinition => [
  row(licenceFields(), { disabled: () => true }),
  row([
    longText('licenseWithdrawReason', 'forms.labels.cancellationReason', {
      validators: mustContainLetter.validators,
      disabled: isPreview,
    }),
  ]),
];
