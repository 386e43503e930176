import { nationalities, optionSet } from '../../../forms/option-lists.service';
import {
  attachmentsHeader,
  count,
  digits,
  documentsAndImages,
  dropdown,
  email,
  files,
  FormDefinition,
  FormField,
  hiddenUnlessSelected,
  isPreview,
  isSignedIn,
  longText,
  mobile,
  mustContainLetter,
  picker,
  prefilled,
  row,
  text,
} from '../../../forms/form-definition';
import { AccountMapping, OTHER_COUNTRY } from '../../request-form/applicant';

/** Maps the keys of the applicant fields to the account data that prefills them. */
export const questionerMapping: AccountMapping = {
  phoneNumber: 'person.mobileNumber',
  nationality: 'person.nationality',
  gender: 'person.gender.value',
  dateOfBirth: 'person.dateOfBirth',
  age: 'person.age',
};

const OTHER_LANGUAGE = 2;

/** Creates the fields for the question and its attachments. All fatwa forms contain them. */
export const questionFields = (educationKey: string, attachmentLabel: string): FormField =>
  row(
    [
      picker(educationKey, 'forms.labels.customEducationalLevel', {
        from: optionSet('Educational Level'),
        required: false,
      }),
      picker('language', 'forms.labels.language', { from: optionSet('Language') }),
      text('otherLanguage', 'forms.labels.otherLanguages', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('language', OTHER_LANGUAGE),
      }),
      dropdown('country', 'forms.labels.country', { from: nationalities, search: true }),
      text('otherCountry', 'forms.labels.otherNation', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('country', OTHER_COUNTRY),
      }),
      text('city', 'forms.labels.city', mustContainLetter),
      longText('question', 'forms.labels.question', mustContainLetter),
      ...attachmentsHeader(),
      files('otherdocument', attachmentLabel, { required: false, ...documentsAndImages }),
    ],
    { disabled: isPreview },
  );

export const newDefinition = (): FormDefinition => [
  row(
    [
      text('date', 'forms.labels.date', { disabled: true }),
      text('questionerName', 'forms.labels.questionerName', { ...mustContainLetter, autocomplete: 'name' }),
      count('age', 'forms.labels.personAge', { hide: (_, { age }) => !age }),
      email('email', 'forms.labels.email', { autocomplete: 'email' }),
      mobile('phoneNumber', 'forms.labels.mobileNumber', { autocomplete: 'tel' }),
      dropdown('nationality', 'forms.labels.nationality', { from: nationalities, search: true }),
    ],
    { disabled: isSignedIn },
  ),
  row([
    // Signed-in users enter it, too, because an account contains only the option "Other".
    text('otherNationality', 'forms.labels.otherNationality', {
      ...mustContainLetter,
      hide: hiddenUnlessSelected('nationality', OTHER_COUNTRY),
    }),
    picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact'), disabled: isSignedIn }),
  ]),
  questionFields('education', 'forms.labels.otherdocumentSingle'),
];

/** Creates the form of a stored request. */
export const storedDefinition = (): FormDefinition => [
  row([
    text('date', 'forms.labels.date', { disabled: true }),
    text('questionerName', 'forms.labels.questionerName', prefilled),
    digits('age', 'forms.labels.age', prefilled),
    email('email', 'forms.labels.email', prefilled),
    mobile('phoneNumber', 'forms.labels.mobileNumber', { disabled: true }),
    dropdown('nationality', 'forms.labels.nationality', { from: nationalities, search: true, disabled: true }),
    picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact'), disabled: true }),
  ]),
  questionFields('education', 'forms.labels.otherdocumentSingle'),
];
