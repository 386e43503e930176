import { optionSet } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  button,
  checkbox,
  chosen,
  Condition,
  Definition,
  email,
  FieldOptions,
  files,
  FormField,
  inPreview,
  landline,
  letters,
  longText,
  mobile,
  pickList,
  radios,
  row,
  section,
  sentences,
  subsection,
  text,
  timeField,
} from '../../../forms/definition';

/** The choices of a working period. */
export const MORNING = 266990000;
export const EVENING = 266990001;

/** What is said of a member of the board, with the captions. */
export const boardMember = {
  boardOfDirectorsEmployeeName: 'forms.labels.name',
  jobTitleOfDirectors: 'forms.labels.jobTitle',
  phoneNumberOfDirectors: 'forms.labels.telNo',
  emailAddressOfDirectors: 'forms.labels.email',
};

/** What a renewal takes over from the licence; `renew` is also set while a returned renewal is corrected. */
const renewing: Condition = ({ viewForm, renew }) => viewForm || renew;

interface Differences {
  date: string;
  mobile: string;
  /** Checks that only new requests make. */
  name?: FieldOptions;
  address: FieldOptions;
  email: Condition;
  modificationReason: Condition;
}

const charity = (its: Differences): FormField[] => [
  radios('charityType', 'forms.labels.newLicenseRegistration', {
    from: optionSet('Charity Type'),
    disabled: renewing,
  }),
  section('forms.labels.DataoftheCharity'),
  text('date', its.date, { disabled: true }),
  text('charityName', 'forms.labels.NameofCharity', { ...its.name, disabled: renewing }),
  pickList('activityType', 'forms.labels.TypeofActivity', { from: optionSet('Activity Type'), disabled: renewing }),
  landline('landLine', 'forms.labels.landLine', { disabled: renewing }),
  text('poBox', 'forms.labels.P-O-Box', { validators: ['enterAtLeastTwoLetter'], disabled: renewing }),
  text('address', 'forms.labels.address', { ...its.address, disabled: renewing }),
  email('email', 'forms.labels.email', { disabled: its.email }),
  text('website', 'forms.labels.Website', { ...its.name, disabled: renewing }),
  sentences('activityDescription', 'forms.labels.descriptionActivity', { ...its.name, disabled: renewing }),
  pickList('activityScope', 'forms.labels.DomainOfActivity', { from: optionSet('Activity Scope'), disabled: renewing }),
  longText('modificationReason', 'forms.labels.modificationReason', {
    ...letters,
    hide: (state, model) => !its.modificationReason(state, model),
    disabled: inPreview,
  }),
  section('forms.labels.TheFinancialStatements'),
  text('bankName', 'forms.labels.bankName', { required: false, disabled: renewing }),
  text('accountNumber', 'forms.labels.accountNumber', { required: false, disabled: renewing }),
  section('forms.labels.AdministrativeData'),
  text('managerName', 'forms.labels.NameofManager', { ...letters, disabled: inPreview }),
  mobile('mobileNumber', its.mobile, { disabled: inPreview }),
];

const signatory = (title: string, name: string, jobTitle: string): FormField =>
  row([
    subsection(title),
    text(name, 'forms.labels.name', { ...letters, disabled: inPreview }),
    text(jobTitle, 'forms.labels.jobTitle', { ...letters, disabled: inPreview }),
  ]);

const signatories = (): FormField =>
  row([
    section('forms.labels.authorizedToSign'),
    signatory('forms.labels.Administration', 'administratorName', 'jobtitleOfAdministrator'),
    signatory('forms.labels.Finance', 'financeEmployeeName', 'financeJobtitle'),
    signatory(
      'forms.labels.ResidencyandForeignersAffairsGeneralDirectorateof',
      'generalDirectorateEmployeeName',
      'generalDirectorateJobtitle',
    ),
  ]);

const workingTime = (key: string, period: number): FormField =>
  timeField(key, `forms.labels.${key}`, {
    hide: (_, { workingPeriod }) => !chosen(workingPeriod, period),
    disabled: inPreview,
  });

const workingTimes = (): FormField =>
  row(
    [
      section('forms.labels.workingTimes'),
      pickList('workingDays', 'forms.labels.workingDays', {
        from: optionSet('Working Days'),
        multiple: true,
        search: true,
        disabled: inPreview,
      }),
      pickList('workingPeriod', 'forms.labels.workingPeriod', {
        from: optionSet('Working Period'),
        multiple: true,
        search: true,
        disabled: inPreview,
      }),
      workingTime('workingStartTimeMorning', MORNING),
      workingTime('workingEndTimeMorning', MORNING),
      workingTime('workingStartTimeEvening', EVENING),
      workingTime('workingEndTimeEvening', EVENING),
    ],
    { validators: ['morningStartTimeShouldBeMoreThenStartTime', 'eveningStartTimeShouldBeMoreThenStartTime'] },
  );

export const attachments = (hide?: Condition): FormField => {
  const one = { multiple: false, disabled: inPreview };
  return row(
    [
      ...aboveFiles('forms.labels.attachments'),
      files('statuteoftheassociation', 'forms.labels.ArticlesofAssociation', one),
      files('employeeslist', 'forms.labels.StaffList', one),
      files('reportofprogramsandactivities', 'forms.labels.ProgramAndActivitiesReport', one),
      files('amountoftheprimemoneyandsourcesoffinancing', 'forms.labels.AmountOfHeadOfMoneyAndSourcesOfFunding', one),
    ],
    { hide },
  );
};

const board = (add: () => void): FormField =>
  row(
    [
      section('forms.labels.BoardofDirectors'),
      text('boardOfDirectorsEmployeeName', 'forms.labels.name', letters),
      text('jobTitleOfDirectors', 'forms.labels.jobTitle', letters),
      mobile('phoneNumberOfDirectors', 'forms.labels.telNo', {
        validators: ['arabicNumebrsValidations', 'mobileValidation'],
      }),
      email('emailAddressOfDirectors', 'forms.labels.email'),
      button('addMemberoftheBoardofDirectors', 'forms.buttons.addMemberoftheBoardofDirectors.label', { onClick: add }),
    ],
    { hide: inPreview },
  );

const declaration = (): FormField =>
  row([checkbox('terms', 'forms.labels.licenseRegistrationTerms', { disabled: inPreview })]);

export const newDefinition = (addMember: () => void): Definition => [
  row(
    charity({
      date: 'forms.labels.submissionDate',
      mobile: 'forms.labels.mobileNumberName',
      name: letters,
      address: { validators: ['checkIfContainLetter', 'enterAtLeastTwoLetter'] },
      email: ({ renew, modify }) => renew || modify,
      modificationReason: ({ modify }) => modify,
    }),
  ),
  signatories(),
  workingTimes(),
  attachments(),
  board(addMember),
  declaration(),
];

export const storedDefinition = (addMember: () => void): Definition => [
  row(
    charity({
      date: 'forms.labels.date',
      mobile: 'forms.labels.telNo',
      address: letters,
      email: renewing,
      modificationReason: ({ modified }) => modified,
    }),
  ),
  signatories(),
  workingTimes(),
  row([
    longText('licenseWithdrawReason', 'forms.labels.cancellationReason', {
      hide: ({ viewForm }, { licenseWithdrawReason }) => !viewForm || !licenseWithdrawReason,
      disabled: true,
    }),
  ]),
  attachments(({ viewForm }, { licenseWithdrawReason }) => viewForm && !!licenseWithdrawReason),
  board(addMember),
  declaration(),
];
