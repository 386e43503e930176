import { optionSet } from '../../../forms/option-lists.service';
import {
  attachmentsHeader,
  button,
  checkbox,
  Condition,
  dropdown,
  email,
  FieldOptions,
  files,
  FormDefinition,
  FormField,
  growingText,
  isOptionSelected,
  isPreview,
  landline,
  longText,
  mobile,
  mustContainLetter,
  radios,
  row,
  section,
  subsection,
  text,
  timeField,
} from '../../../forms/form-definition';
import type { RowList } from '../../request-form/row-list';

/** Codes of the working periods (morning and evening) in the back office. */
export const MORNING = 266990000;
export const EVENING = 266990001;

/** Columns of the table of board members. Maps each field key to the translation key of the column header. */
export const boardMemberColumns = {
  boardOfDirectorsEmployeeName: 'forms.labels.name',
  jobTitleOfDirectors: 'forms.labels.jobTitle',
  phoneNumberOfDirectors: 'forms.labels.telNo',
  emailAddressOfDirectors: 'forms.labels.email',
};

const isPreviewOrRenewal: Condition = ({ viewForm, renew }) => viewForm || renew;

interface CharityFieldOptions {
  date: string;
  mobile: string;
  /** Validators for the name, website and description of the charity. Only new requests have them. */
  name?: FieldOptions;
  address: FieldOptions;
  email: Condition;
}

const charityFields = (options: CharityFieldOptions): FormField[] => [
  radios('charityType', 'forms.labels.newLicenseRegistration', {
    from: optionSet('Charity Type'),
    disabled: isPreviewOrRenewal,
  }),
  section('forms.labels.DataoftheCharity'),
  text('date', options.date, { disabled: true }),
  text('charityName', 'forms.labels.NameofCharity', { ...options.name, disabled: isPreviewOrRenewal }),
  dropdown('activityType', 'forms.labels.TypeofActivity', {
    from: optionSet('Activity Type'),
    disabled: isPreviewOrRenewal,
  }),
  landline('landLine', 'forms.labels.landLine', { disabled: isPreviewOrRenewal }),
  text('poBox', 'forms.labels.P-O-Box', { validators: ['enterAtLeastTwoLetter'], disabled: isPreviewOrRenewal }),
  text('address', 'forms.labels.address', { ...options.address, disabled: isPreviewOrRenewal }),
  email('email', 'forms.labels.email', { disabled: options.email }),
  text('website', 'forms.labels.Website', { ...options.name, disabled: isPreviewOrRenewal }),
  growingText('activityDescription', 'forms.labels.descriptionActivity', {
    ...options.name,
    disabled: isPreviewOrRenewal,
  }),
  dropdown('activityScope', 'forms.labels.DomainOfActivity', {
    from: optionSet('Activity Scope'),
    disabled: isPreviewOrRenewal,
  }),
  longText('modificationReason', 'forms.labels.modificationReason', {
    ...mustContainLetter,
    hide: ({ modify }) => !modify,
    disabled: isPreview,
  }),
  section('forms.labels.TheFinancialStatements'),
  text('bankName', 'forms.labels.bankName', { required: false, disabled: isPreviewOrRenewal }),
  text('accountNumber', 'forms.labels.accountNumber', { required: false, disabled: isPreviewOrRenewal }),
  section('forms.labels.AdministrativeData'),
  text('managerName', 'forms.labels.NameofManager', { ...mustContainLetter, disabled: isPreview }),
  mobile('mobileNumber', options.mobile, { disabled: isPreview }),
];

const signatoryRow = (title: string, name: string, jobTitle: string): FormField =>
  row([
    subsection(title),
    text(name, 'forms.labels.name', { ...mustContainLetter, disabled: isPreview }),
    text(jobTitle, 'forms.labels.jobTitle', { ...mustContainLetter, disabled: isPreview }),
  ]);

const signatoryFields = (): FormField =>
  row([
    section('forms.labels.authorizedToSign'),
    signatoryRow('forms.labels.Administration', 'administratorName', 'jobtitleOfAdministrator'),
    signatoryRow('forms.labels.Finance', 'financeEmployeeName', 'financeJobtitle'),
    signatoryRow(
      'forms.labels.ResidencyandForeignersAffairsGeneralDirectorateof',
      'generalDirectorateEmployeeName',
      'generalDirectorateJobtitle',
    ),
  ]);

const workingTimeField = (key: string, period: number): FormField =>
  timeField(key, `forms.labels.${key}`, {
    hide: (_, { workingPeriod }) => !isOptionSelected(workingPeriod, period),
    disabled: isPreview,
  });

const workingTimeFields = (): FormField =>
  row(
    [
      section('forms.labels.workingTimes'),
      dropdown('workingDays', 'forms.labels.workingDays', {
        from: optionSet('Working Days'),
        multiple: true,
        search: true,
        disabled: isPreview,
      }),
      dropdown('workingPeriod', 'forms.labels.workingPeriod', {
        from: optionSet('Working Period'),
        multiple: true,
        search: true,
        disabled: isPreview,
      }),
      workingTimeField('workingStartTimeMorning', MORNING),
      workingTimeField('workingEndTimeMorning', MORNING),
      workingTimeField('workingStartTimeEvening', EVENING),
      workingTimeField('workingEndTimeEvening', EVENING),
    ],
    { validators: ['morningStartTimeShouldBeMoreThenStartTime', 'eveningStartTimeShouldBeMoreThenStartTime'] },
  );

export const attachmentFields = (hide?: Condition): FormField => {
  const singleFile = { multiple: false, disabled: isPreview };
  return row(
    [
      ...attachmentsHeader('forms.labels.attachments'),
      files('statuteoftheassociation', 'forms.labels.ArticlesofAssociation', singleFile),
      files('employeeslist', 'forms.labels.StaffList', singleFile),
      files('reportofprogramsandactivities', 'forms.labels.ProgramAndActivitiesReport', singleFile),
      files(
        'amountoftheprimemoneyandsourcesoffinancing',
        'forms.labels.AmountOfHeadOfMoneyAndSourcesOfFunding',
        singleFile,
      ),
    ],
    { hide },
  );
};

const boardMemberFields = (board: RowList): FormField =>
  row(
    [
      section('forms.labels.BoardofDirectors'),
      ...board.createInputFields([
        text('boardOfDirectorsEmployeeName', 'forms.labels.name', mustContainLetter),
        text('jobTitleOfDirectors', 'forms.labels.jobTitle', mustContainLetter),
        mobile('phoneNumberOfDirectors', 'forms.labels.telNo', {
          validators: ['arabicNumebrsValidations', 'mobileValidation'],
        }),
        email('emailAddressOfDirectors', 'forms.labels.email'),
        button('addMemberoftheBoardofDirectors', 'forms.buttons.addMemberoftheBoardofDirectors.label', {
          onClick: () => board.addEnteredRow(),
        }),
      ]),
    ],
    { hide: isPreview },
  );

const termsField = (): FormField =>
  row([checkbox('terms', 'forms.labels.licenseRegistrationTerms', { disabled: isPreview })]);

export const newDefinition = (board: RowList): FormDefinition => [
  row(
    charityFields({
      date: 'forms.labels.submissionDate',
      mobile: 'forms.labels.mobileNumberName',
      name: mustContainLetter,
      address: { validators: ['checkIfContainLetter', 'enterAtLeastTwoLetter'] },
      email: ({ renew, modify }) => renew || modify,
    }),
  ),
  signatoryFields(),
  workingTimeFields(),
  attachmentFields(),
  boardMemberFields(board),
  termsField(),
];

export const storedDefinition = (board: RowList): FormDefinition => [
  row(
    charityFields({
      date: 'forms.labels.date',
      mobile: 'forms.labels.telNo',
      address: mustContainLetter,
      email: isPreviewOrRenewal,
    }),
  ),
  signatoryFields(),
  workingTimeFields(),
  row([
    longText('licenseWithdrawReason', 'forms.labels.cancellationReason', {
      hide: ({ viewForm }, { licenseWithdrawReason }) => !viewForm || !licenseWithdrawReason,
      disabled: true,
    }),
  ]),
  attachmentFields(({ viewForm }, { licenseWithdrawReason }) => viewForm && !!licenseWithdrawReason),
  boardMemberFields(board),
  termsField(),
];
