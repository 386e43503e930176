import { ContactInfo } from '../../../api/auth';
import {
  Condition,
  count,
  Definition,
  digits,
  email,
  files,
  FormField,
  hint,
  inPreview,
  letters,
  longText,
  mobile,
  picker,
  pickList,
  row,
  rule,
  text,
  unless,
} from '../../../forms/definition';
import { CommonService } from '../../../shell/common.service';
import { birthOf, OTHER_COUNTRY } from '../../request-form/applicant';

/** What the account tells of the person who asks. */
export const questionerDetails = (person: ContactInfo | undefined, commonService: CommonService) => ({
  phoneNumber: person?.mobileNumber,
  nationality: person?.nationality,
  gender: person?.gender?.value,
  ...(person && birthOf(person, commonService)),
});

const OTHER_LANGUAGE = 2;

const whenSignedIn: Condition = ({ viewForm, anonymous }) => viewForm || !anonymous;

/** The question itself, as every request for a fatwa asks it. */
export const questionFields = (education: string): FormField[] => [
  picker(education, 'forms.labels.customEducationalLevel', { required: false, disabled: inPreview }),
  picker('language', 'forms.labels.language', { disabled: inPreview }),
  text('otherLanguage', 'forms.labels.otherLanguages', {
    ...letters,
    disabled: inPreview,
    hide: unless('language', OTHER_LANGUAGE),
  }),
  pickList('country', 'forms.labels.country', { search: true, disabled: inPreview }),
  text('otherCountry', 'forms.labels.otherNation', {
    ...letters,
    disabled: inPreview,
    hide: unless('country', OTHER_COUNTRY),
  }),
  text('city', 'forms.labels.city', { ...letters, disabled: inPreview }),
  longText('question', 'forms.labels.question', { ...letters, disabled: inPreview }),
];

export const questionFiles = (label: string): FormField =>
  row([
    rule(),
    hint('forms.labels.maxFileSize'),
    files('otherdocument', label, {
      required: false,
      disabled: inPreview,
      types: ['doc', 'docx', 'xls', 'xlsx', 'pdf', 'png', 'jpg'],
    }),
  ]);

export const newDefinition = (): Definition => [
  row([
    text('date', 'forms.labels.date', { disabled: true }),
    text('questionerName', 'forms.labels.questionerName', { ...letters, disabled: whenSignedIn }),
    count('age', 'forms.labels.personAge', {
      disabled: whenSignedIn,
      hide: (_, { age }) => !age,
    }),
    email('email', 'forms.labels.email', { disabled: whenSignedIn }),
    mobile('phoneNumber', 'forms.labels.mobileNumber', { disabled: whenSignedIn }),
    pickList('nationality', 'forms.labels.nationality', { search: true, disabled: whenSignedIn }),
    text('otherNationality', 'forms.labels.otherNationality', {
      ...letters,
      disabled: whenSignedIn,
      hide: unless('nationality', OTHER_COUNTRY),
    }),
    picker('gender', 'forms.labels.gender', { disabled: whenSignedIn }),
    ...questionFields('education'),
  ]),
  questionFiles('forms.labels.otherdocumentSingle'),
];

/** A stored request: the applicant is the one who is signed in, and cannot be changed. */
export const storedDefinition = (): Definition => [
  row([
    text('date', 'forms.labels.date', { disabled: true }),
    text('questionerName', 'forms.labels.questionerName', { required: false, disabled: true }),
    digits('age', 'forms.labels.age', { required: false, disabled: true }),
    email('email', 'forms.labels.email', { required: false, disabled: true }),
    mobile('phoneNumber', 'forms.labels.mobileNumber', { required: false, disabled: true }),
    pickList('nationality', 'forms.labels.nationality', { disabled: true }),
    picker('gender', 'forms.labels.gender', { disabled: whenSignedIn }),
    ...questionFields('education'),
  ]),
  questionFiles('forms.labels.otherdocumentSingle'),
];
