import { optionSet } from '../../../forms/choice-lists.service';
import {
  chosen,
  Condition,
  Definition,
  digits,
  FormField,
  inPreview,
  letters,
  longText,
  pickList,
  radios,
  row,
  section,
  subsection,
  text,
  timeField,
} from '../../../forms/definition';
import { EVENING, MORNING } from '../new-licensing-charities/new-licensing-charities.definition';

/** A licence without periods shows all four times. */
const without =
  (period: number): Condition =>
  (_, { workingPeriod }) =>
    workingPeriod && !chosen(workingPeriod, period);

const signatory = (title: string, name: string, jobTitle: string): FormField =>
  row([subsection(title), text(name, 'forms.labels.fullName'), text(jobTitle, 'forms.labels.jobTitle')]);

const licence = (): FormField[] => [
  radios('charityType', 'forms.labels.newLicenseRegistration', { from: optionSet('Charity Type') }),
  section('forms.labels.DataoftheCharity'),
  text('charityName', 'forms.labels.NameofCharity'),
  pickList('activityType', 'forms.labels.TypeofActivity', { from: optionSet('Activity Type') }),
  text('date', 'forms.labels.submissionDate'),
  text('landLine', 'forms.labels.phoneNumber'),
  text('poBox', 'forms.labels.P-O-Box'),
  text('address', 'forms.labels.address'),
  text('email', 'forms.labels.email'),
  text('website', 'forms.labels.Website'),
  text('activityDescription', 'forms.labels.descriptionActivity'),
  pickList('activityScope', 'forms.labels.DomainOfActivity', { from: optionSet('Activity Scope') }),
  section('forms.labels.TheFinancialStatements'),
  text('bankName', 'forms.labels.bankName'),
  text('accountNumber', 'forms.labels.accountNumber'),
  section('forms.labels.AdministrativeData'),
  text('managerName', 'forms.labels.NameofManager'),
  digits('mobileNumber', 'forms.labels.mobileNumber'),
  signatory('forms.labels.Administration', 'administratorName', 'jobtitleOfAdministrator'),
  signatory('forms.labels.Finance', 'financeEmployeeName', 'financeJobtitle'),
  signatory(
    'forms.labels.ResidencyandForeignersAffairsGeneralDirectorateof',
    'generalDirectorateEmployeeName',
    'generalDirectorateJobtitle',
  ),
  section('forms.labels.workingTimes'),
  pickList('workingDays', 'forms.labels.workingDays', { from: optionSet('Working Days'), multiple: true }),
  pickList('workingPeriod', 'forms.labels.time', { from: optionSet('Working Period'), multiple: true }),
  timeField('workingStartTimeMorning', 'forms.labels.workingStartTimeMorning', { hide: without(MORNING) }),
  timeField('workingEndTimeMorning', 'forms.labels.workingEndTimeMorning', { hide: without(MORNING) }),
  timeField('workingStartTimeEvening', 'forms.labels.workingStartTimeEvening', { hide: without(EVENING) }),
  timeField('workingEndTimeEvening', 'forms.labels.workingEndTimeEvening', { hide: without(EVENING) }),
];

export const definition = (): Definition => [
  row(licence(), { disabled: () => true }),
  row([
    longText('licenseWithdrawReason', 'forms.labels.cancellationReason', {
      validators: letters.validators,
      disabled: inPreview,
    }),
  ]),
];
