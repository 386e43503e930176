import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { inYears } from '../../../forms/dates';
import {
  aboveFiles,
  amount,
  chosen,
  Condition,
  dateField,
  Definition,
  FieldOptions,
  files,
  FilesOptions,
  FormField,
  identityNumber,
  inPreview,
  longText,
  picker,
  pickList,
  row,
  rule,
  scans,
  sentences,
  text,
  when,
} from '../../../forms/definition';

/** What the assistance is for; the back office sends these two as texts. */
const CASE = '0';
const PROJECT = '1';
const OTHER_PURPOSE = 266990004;

const twoSigns: FieldOptions = { validators: ['enterAtLeastTwoLetter'] };
const forCase: Condition = (_, { typeOfAssistance }) => chosen(typeOfAssistance, CASE);
/** What can be filled in when the money has been spent. */
const untilReport: Condition = ({ viewForm, completion }) => viewForm && !completion;

const beneficiary = (): FormField[] => [
  text('requesterEntity', 'forms.labels.requesterEntity', { disabled: true }),
  text('beneficiaryParty', 'forms.labels.theBeneficiary', twoSigns),
  picker('typeOfAssistance', 'forms.labels.assistanceType', { from: optionSet('Type of assistance') }),
  text('nameOfTheBeneficiary', 'forms.labels.beneficiaryCaseName', { ...twoSigns, ...when('typeOfAssistance', CASE) }),
  text('nameOfTheInitiativeProject', 'forms.labels.projectName', { ...twoSigns, ...when('typeOfAssistance', PROJECT) }),
  picker('gender', 'forms.labels.gender', { from: optionSet('Gender'), ...when('typeOfAssistance', CASE) }),
  identityNumber('idNumber', 'forms.labels.idNumber', { validators: ['invalidEmirateId'], required: forCase }),
  pickList('nationality', 'forms.labels.nationality', { from: nationalities, search: true, required: forCase }),
  pickList('purpose', 'forms.labels.purpose', { from: optionSet('Purpose'), search: true }),
  text('otherPurpose', 'forms.labels.otherPurpose', { ...twoSigns, ...when('purpose', OTHER_PURPOSE) }),
  sentences('description', 'forms.labels.requestDescription', twoSigns),
];

const amounts = (): FormField[] => [
  amount('totalAmountRequested', 'forms.labels.totalAmountRequired'),
  amount('totalNumberOfBeneficiaries', 'forms.labels.totalNumberOfBeneficiaries', { required: forCase }),
  amount('amountAllocatedToCitizens', 'forms.labels.amountAllocatedToCitizens'),
  amount('numberOfCitizenBeneficiaries', 'forms.labels.numberOfCitizenBeneficiaries'),
  amount('theAmountAllocatedToNonCitizens', 'forms.labels.amountAllocatedToNonCitizens'),
  amount('numberOfNonCitizenBeneficiaries', 'forms.labels.numberOfNonCitizenBeneficiaries'),
  dateField('publicationDate', 'forms.labels.publicationDate', { required: false, minDate: inYears(-100) }),
  longText('note', 'forms.labels.newRemark', { required: false, validators: ['enterAtLeastOneLetter'] }),
];

const attachment = (key: string, label: string, options?: FilesOptions): FormField =>
  files(key, `forms.labels.${label}`, { ...scans, disabled: inPreview, ...options });

export const definition = (): Definition => [
  row([...beneficiary(), ...amounts()], { disabled: inPreview }),
  row([
    amount('amountspent', 'forms.labels.amountSpent', {
      disabled: untilReport,
      hide: ({ completion }, { amountspent }) => !completion && !amountspent,
    }),
    rule(),
    ...aboveFiles('forms.labels.documentTitleAndNote'),
    attachment('decreeofincorporationorcommerciallicense', 'incorporationOrCommercialLicense'),
    attachment('taxregistrationcertificate', 'taxRegistrationCertificate'),
    attachment('bankaccountinformationletter', 'bankAccountInformationLetter'),
    attachment('attachacopyoftheapplication', 'attachCopyOfTheApplication', { required: false }),
    attachment('attachthelistofbeneficiaries', 'attachTheBeneficiariesList', {
      required: false,
      disabled: untilReport,
    }),
    attachment('amountdisbursementreport', 'disbursementReport', {
      disabled: untilReport,
      hide: ({ completion }, { documents }) => !completion && !documents?.amountdisbursementreport?.length,
    }),
    // what was issued for the request goes back with it
    attachment('permitdocument', 'certification', { hide: () => true, sentHidden: true }),
  ]),
];
