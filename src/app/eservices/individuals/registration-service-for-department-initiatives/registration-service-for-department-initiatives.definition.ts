import { ListSource, nationalities, optionSet } from '../../../forms/choice-lists.service';
import { past } from '../../../forms/dates';
import {
  aboveFiles,
  checkbox,
  Condition,
  dateField,
  Definition,
  email,
  FieldOptions,
  files,
  FilesOptions,
  identityNumber,
  inPreview,
  map,
  mobile,
  picker,
  pickList,
  row,
  rule,
  section,
  text,
  unless,
  whenSignedIn,
} from '../../../forms/definition';

export const HIMSELF = 0;
export const STUDENT = 1;
const YES = 1;

const twoLetters: FieldOptions = { validators: ['enterAtLeastTwoLetter'] };
const forStudent = { hide: unless('theApplicantWishesToRegister', STUDENT) };

/** A document of the applicant, or of the student whom he registers. */
const documentOf =
  (applicant: string, student: string): Condition<string> =>
  (state, model) =>
    forStudent.hide(state, model) ? applicant : student;

const attached: FilesOptions = { types: ['doc', 'docx', 'xls', 'xlsx', 'pdf', 'png', 'jpg', 'jpeg'] };

export const definition = (choices: Record<'initiatives' | 'applicantTypes', ListSource>): Definition => [
  row(
    [
      text('fullName', 'forms.labels.parentFullName', { ...twoLetters, autocomplete: 'name', disabled: whenSignedIn }),
      pickList('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        disabled: whenSignedIn,
      }),
      dateField('dateOfBirth', 'forms.labels.parentDateOfBirth', { ...past(18), disabled: whenSignedIn }),
      picker('gender', 'forms.labels.gender', { from: optionSet('Gender'), disabled: whenSignedIn }),
      email('emailAddress', 'forms.labels.email', { autocomplete: 'email', disabled: whenSignedIn }),
      mobile('mobileNumber', 'forms.labels.requestorMobileNumber', { autocomplete: 'tel' }),
      map('location', 'forms.labels.address', { hideMap: true }),
      pickList('initiatives', 'forms.labels.listOfInitiatives', { from: choices.initiatives, search: true }),
      picker('theApplicantWishesToRegister', 'forms.labels.requestorType', { from: choices.applicantTypes }),
      picker('educationLevel', 'forms.labels.educationLevel', {
        from: optionSet('Education level'),
        hide: unless('theApplicantWishesToRegister', HIMSELF),
      }),
      text('typeOfRelationship', 'forms.labels.TypeOfRelationship', { ...twoLetters, ...forStudent }),
    ],
    { disabled: inPreview },
  ),
  row(
    [
      rule(),
      section('forms.labels.studentInfo'),
      text('studentRequesterFullName', 'forms.labels.fullName', twoLetters),
      picker('studentGender', 'forms.labels.gender', { from: optionSet('Gender') }),
      dateField('studentDateOfBirth', 'forms.labels.dateOfBirth', past()),
      pickList('studentNationality', 'forms.labels.nationality', { from: nationalities, search: true }),
      identityNumber('idNumber', 'forms.labels.idNumber'),
      text('schoolName', 'forms.labels.schoolName', {
        ...twoLetters,
        // what is read back tells it, also once the initiative has closed
        hide: ({ viewForm }, { initiatives, schoolName }) =>
          viewForm ? !schoolName?.trim() : !initiatives?.needSchoolName,
      }),
      rule(),
    ],
    { ...forStudent, disabled: inPreview },
  ),
  row(
    [
      picker('doesParticipantSufferFromAnyOfDisability', 'forms.labels.participantSuffer', {
        from: optionSet('Does participant suffer from any of disability?'),
      }),
      text('indicateTheTypeOfDisability', 'forms.labels.typeOfDisability', {
        ...twoLetters,
        hide: unless('doesParticipantSufferFromAnyOfDisability', YES),
      }),
      picker('doesTheParticipantSufferFromAnyDiseases', 'forms.labels.participantSufferFromAnyDiseases', {
        from: optionSet('Does the participant suffer from any diseases?'),
      }),
      text('indicateTheTypeOfDisease', 'forms.labels.typeOfDisease', {
        ...twoLetters,
        hide: unless('doesTheParticipantSufferFromAnyDiseases', YES),
      }),
      rule(),
      ...aboveFiles('forms.labels.attachments'),
      files('identityphoto', documentOf('forms.labels.identityPhoto', 'forms.labels.identityPhotoStudent'), attached),
      files('passport', documentOf('forms.labels.passport', 'forms.labels.passportStudent'), {
        ...attached,
        required: false,
        place: 1,
      }),
      files('otherattachments', 'forms.labels.otherAttachments', { ...attached, required: false }),
      rule(),
      checkbox('terms', 'forms.labels.certificateDeclaringIslamterms'),
    ],
    { disabled: inPreview },
  ),
];
