import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  count,
  Definition,
  digits,
  email,
  files,
  FormField,
  given,
  inPreview,
  letters,
  longText,
  mobile,
  picker,
  pickList,
  row,
  scans,
  text,
  unless,
  whenSignedIn,
} from '../../../forms/definition';
import { FilledIn, OTHER_COUNTRY } from '../../request-form/applicant';

/** What the account tells of the person who asks. */
export const questionerDetails: FilledIn = {
  phoneNumber: 'person.mobileNumber',
  nationality: 'person.nationality',
  gender: 'person.gender.value',
  dateOfBirth: 'person.dateOfBirth',
  age: 'person.age',
};

const OTHER_LANGUAGE = 2;

/** The question itself, as every request for a fatwa asks it. */
export const question = (education: string, documents: string): FormField =>
  row(
    [
      picker(education, 'forms.labels.customEducationalLevel', {
        from: optionSet('Educational Level'),
        required: false,
      }),
      picker('language', 'forms.labels.language', { from: optionSet('Language') }),
      text('otherLanguage', 'forms.labels.otherLanguages', { ...letters, hide: unless('language', OTHER_LANGUAGE) }),
      pickList('country', 'forms.labels.country', { from: nationalities, search: true }),
      text('otherCountry', 'forms.labels.otherNation', { ...letters, hide: unless('country', OTHER_COUNTRY) }),
      text('city', 'forms.labels.city', letters),
      longText('question', 'forms.labels.question', letters),
      ...aboveFiles(),
      files('otherdocument', documents, { required: false, ...scans }),
    ],
    { disabled: inPreview },
  );

export const newDefinition = (): Definition => [
  row(
    [
      text('date', 'forms.labels.date', { disabled: true }),
      text('questionerName', 'forms.labels.questionerName', { ...letters, autocomplete: 'name' }),
      count('age', 'forms.labels.personAge', { hide: (_, { age }) => !age }),
      email('email', 'forms.labels.email', { autocomplete: 'email' }),
      mobile('phoneNumber', 'forms.labels.mobileNumber', { autocomplete: 'tel' }),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, search: true }),
      text('otherNationality', 'forms.labels.otherNationality', {
        ...letters,
        hide: unless('nationality', OTHER_COUNTRY),
      }),
      picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact') }),
    ],
    { disabled: whenSignedIn },
  ),
  question('education', 'forms.labels.otherdocumentSingle'),
];

/** A stored request: the applicant is the one who is signed in, and cannot be changed. */
export const storedDefinition = (): Definition => [
  row([
    text('date', 'forms.labels.date', { disabled: true }),
    text('questionerName', 'forms.labels.questionerName', given),
    digits('age', 'forms.labels.age', given),
    email('email', 'forms.labels.email', given),
    mobile('phoneNumber', 'forms.labels.mobileNumber', { disabled: true }),
    pickList('nationality', 'forms.labels.nationality', { from: nationalities, disabled: true }),
    picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact'), disabled: true }),
  ]),
  question('education', 'forms.labels.otherdocumentSingle'),
];
