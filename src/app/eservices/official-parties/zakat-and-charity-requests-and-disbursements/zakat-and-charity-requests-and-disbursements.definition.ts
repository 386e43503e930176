/*
 * Builds one form for two stages: the request for funds, and the later report on how they were
 * spent. The selected `typeOfAssistance` controls which name fields appear and which personal data
 * is required. The flags `viewForm` and `completion` in the form state control what can be edited.
 * The first row is locked as a whole in a preview, but the second row leaves this to its fields,
 * because some of them must open again for the report.
 */
import { hasValue, nationalities, optionSet } from '../../../forms/option-lists.service';
import { addYearsToNow } from '../../../forms/dates';
import {
  amount,
  attachmentsHeader,
  Condition,
  dateField,
  divider,
  documentsAndImages,
  dropdown,
  FieldOptions,
  files,
  FilesOptions,
  FormDefinition,
  FormField,
  growingText,
  identityNumber,
  isOptionSelected,
  isPreview,
  longText,
  picker,
  row,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';

/** Codes of the types of financial help: for a person in need, and for a project. */
const CASE = '0';
/**
 * Used only as an excluded type: selecting it hides the name of the person in need and the gender.
 */
const PROJECT = '1';
/**
 * Selecting this purpose shows the `otherPurpose` text field.
 */
const OTHER_PURPOSE = 266990004;

const atLeastTwoCharacters: FieldOptions = { validators: ['enterAtLeastTwoLetter'] };
/**
 * Serves as a `required` condition, not as a `hide` condition. With type '0' the identity number,
 * nationality and number of beneficiaries are mandatory. With type '1', or before a selection,
 * they remain visible but optional.
 */
const isForPersonInNeed: Condition = (_, { typeOfAssistance }) => isOptionSelected(typeOfAssistance, CASE);
/**
 * Hides a field while no type of assistance is selected, or if `excludedType` is selected. For a type that the app does not
 * know, the form shows the fields of both types.
 */
const hiddenForType = (excludedType: string): { hide: Condition } => ({
  // For example, `hiddenForType(PROJECT)` hides its field for an empty selection and for '1', but
  // shows it for '0' and for an unknown code such as '2'.
  hide: (_, { typeOfAssistance }) => !hasValue(typeOfAssistance) || isOptionSelected(typeOfAssistance, excludedType),
});
/** Whether a submitted request is read-only. It is editable until the user has reported how the money was spent. */
const isPreviewWithoutCompletion: Condition = ({ viewForm, completion }) => viewForm && !completion;

/**
 * The two name fields exclude each other for the known types, because each one is hidden for the
 * type of the other. `requesterEntity` is locked because the page fills it from the account.
 */
const beneficiaryFields = (): FormField[] => [
  text('requesterEntity', 'forms.labels.requesterEntity', { disabled: true }),
  text('beneficiaryParty', 'forms.labels.theBeneficiary', atLeastTwoCharacters),
  picker('typeOfAssistance', 'forms.labels.assistanceType', { from: optionSet('Type of assistance') }),
  text('nameOfTheBeneficiary', 'forms.labels.beneficiaryCaseName', {
    ...atLeastTwoCharacters,
    ...hiddenForType(PROJECT),
  }),
  text('nameOfTheInitiativeProject', 'forms.labels.projectName', {
    ...atLeastTwoCharacters,
    ...hiddenForType(CASE),
  }),
  picker('gender', 'forms.labels.gender', {
    from: optionSet('Gender'),
    ...hiddenForType(PROJECT),
  }),
  identityNumber('idNumber', 'forms.labels.idNumber', {
    validators: ['invalidEmirateId'],
    required: isForPersonInNeed,
  }),
  dropdown('nationality', 'forms.labels.nationality', {
    from: nationalities,
    search: true,
    required: isForPersonInNeed,
  }),
  dropdown('purpose', 'forms.labels.purpose', { from: optionSet('Purpose'), search: true }),
  text('otherPurpose', 'forms.labels.otherPurpose', {
    ...atLeastTwoCharacters,
    ...visibleWhenSelected('purpose', OTHER_PURPOSE),
  }),
  growingText('description', 'forms.labels.requestDescription', atLeastTwoCharacters),
];

/**
 * The earliest publication date is calculated when the form is built, as 100 years before that
 * moment. The date is optional, and the page removes an empty one from the request body.
 */
const amountFields = (): FormField[] => [
  amount('totalAmountRequested', 'forms.labels.totalAmountRequired'),
  amount('totalNumberOfBeneficiaries', 'forms.labels.totalNumberOfBeneficiaries', { required: isForPersonInNeed }),
  amount('amountAllocatedToCitizens', 'forms.labels.amountAllocatedToCitizens'),
  amount('numberOfCitizenBeneficiaries', 'forms.labels.numberOfCitizenBeneficiaries'),
  amount('theAmountAllocatedToNonCitizens', 'forms.labels.amountAllocatedToNonCitizens'),
  amount('numberOfNonCitizenBeneficiaries', 'forms.labels.numberOfNonCitizenBeneficiaries'),
  dateField('publicationDate', 'forms.labels.publicationDate', { required: false, minDate: addYearsToNow(-100) }),
  longText('note', 'forms.labels.newRemark', { required: false, validators: ['enterAtLeastOneLetter'] }),
];

/**
 * `options` is spread last, so a caller can replace the defaults. The disbursement report uses
 * this to swap `isPreview` for a condition that leaves it editable during completion. Pass the
 * label without its prefix: 'disbursementReport' becomes 'forms.labels.disbursementReport'.
 */
const attachmentField = (key: string, label: string, options?: FilesOptions): FormField =>
  files(key, `forms.labels.${label}`, { ...documentsAndImages, disabled: isPreview, ...options });

/**
 * Do not lock the second row as a whole: the amount spent, the list of beneficiaries and the
 * disbursement report must stay editable while the user reports the spending.
 */
export const definition = (): FormDefinition => [
  row([...beneficiaryFields(), ...amountFields()], { disabled: isPreview }),
  row([
    amount('amountspent', 'forms.labels.amountSpent', {
      disabled: isPreviewWithoutCompletion,
      // During completion the field is always shown, so that the user can enter the amount.
      // Otherwise it needs a number other than zero: 500 shows it, while 0, '0' and a missing
      // value hide it, since `Number` gives 0 or NaN.
      hide: ({ completion }, { amountspent }) => !completion && !Number(amountspent),
    }),
    divider(),
    ...attachmentsHeader('forms.labels.documentTitleAndNote'),
    attachmentField('decreeofincorporationorcommerciallicense', 'incorporationOrCommercialLicense'),
    attachmentField('taxregistrationcertificate', 'taxRegistrationCertificate'),
    attachmentField('bankaccountinformationletter', 'bankAccountInformationLetter'),
    attachmentField('attachacopyoftheapplication', 'attachCopyOfTheApplication', { required: false }),
    attachmentField('attachthelistofbeneficiaries', 'attachTheBeneficiariesList', {
      required: false,
      disabled: isPreviewWithoutCompletion,
    }),
    attachmentField('amountdisbursementreport', 'disbursementReport', {
      disabled: isPreviewWithoutCompletion,
      // Follows the same pattern as the amount spent: always shown during completion, otherwise
      // only if at least one report is stored. The length check makes an empty list count as no
      // report.
      hide: ({ completion }, { documents }) => !completion && !documents?.amountdisbursementreport?.length,
    }),
    // This hidden field submits the issued permit again.
    attachmentField('permitdocument', 'certification', { hide: () => true, submitWhenHidden: true }),
  ]),
];
