import { nationalities, optionSet, OptionSource } from '../../../forms/option-lists.service';
import { pastDateBounds } from '../../../forms/dates';
import {
  attachmentsHeader,
  checkbox,
  Condition,
  dateField,
  divider,
  dropdown,
  email,
  FieldOptions,
  files,
  FilesOptions,
  FormDefinition,
  hiddenUnlessSelected,
  identityNumber,
  isPreview,
  isSignedIn,
  map,
  mobile,
  picker,
  row,
  section,
  text,
} from '../../../forms/form-definition';

export const APPLICANT = 0;
export const STUDENT = 1;
const YES = 1;

const atLeastTwoCharacters: FieldOptions = { validators: ['enterAtLeastTwoLetter'] };
const visibleForStudent = { hide: hiddenUnlessSelected('theApplicantWishesToRegister', STUDENT) };

/** Returns the label of a file upload field. It is different if the user registers a student. */
const attachmentLabel =
  (applicant: string, student: string): Condition<string> =>
  (state, model) =>
    visibleForStudent.hide(state, model) ? applicant : student;

const attachmentOptions: FilesOptions = { types: ['doc', 'docx', 'xls', 'xlsx', 'pdf', 'png', 'jpg', 'jpeg'] };

export const definition = (optionSources: Record<'initiatives' | 'applicantTypes', OptionSource>): FormDefinition => [
  row(
    [
      text('fullName', 'forms.labels.parentFullName', {
        ...atLeastTwoCharacters,
        autocomplete: 'name',
        disabled: isSignedIn,
      }),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        disabled: isSignedIn,
      }),
      dateField('dateOfBirth', 'forms.labels.parentDateOfBirth', { ...pastDateBounds(18), disabled: isSignedIn }),
      picker('gender', 'forms.labels.gender', { from: optionSet('Gender'), disabled: isSignedIn }),
      email('emailAddress', 'forms.labels.email', { autocomplete: 'email', disabled: isSignedIn }),
      mobile('mobileNumber', 'forms.labels.requestorMobileNumber', { autocomplete: 'tel' }),
      map('location', 'forms.labels.address', { hideMap: true }),
      dropdown('initiatives', 'forms.labels.listOfInitiatives', { from: optionSources.initiatives, search: true }),
      picker('theApplicantWishesToRegister', 'forms.labels.requestorType', { from: optionSources.applicantTypes }),
      picker('educationLevel', 'forms.labels.educationLevel', {
        from: optionSet('Education level'),
        hide: hiddenUnlessSelected('theApplicantWishesToRegister', APPLICANT),
      }),
      text('typeOfRelationship', 'forms.labels.TypeOfRelationship', { ...atLeastTwoCharacters, ...visibleForStudent }),
    ],
    { disabled: isPreview },
  ),
  row(
    [
      divider(),
      section('forms.labels.studentInfo'),
      text('studentRequesterFullName', 'forms.labels.fullName', atLeastTwoCharacters),
      picker('studentGender', 'forms.labels.gender', { from: optionSet('Gender') }),
      dateField('studentDateOfBirth', 'forms.labels.dateOfBirth', pastDateBounds()),
      dropdown('studentNationality', 'forms.labels.nationality', { from: nationalities, search: true }),
      identityNumber('idNumber', 'forms.labels.idNumber'),
      text('schoolName', 'forms.labels.schoolName', {
        ...atLeastTwoCharacters,
        // In a new request, only some initiatives need the school name.
        hide: ({ viewForm }, { initiatives, schoolName }) =>
          viewForm ? !schoolName?.trim() : !initiatives?.needSchoolName,
      }),
      divider(),
    ],
    { ...visibleForStudent, disabled: isPreview },
  ),
  row(
    [
      picker('doesParticipantSufferFromAnyOfDisability', 'forms.labels.participantSuffer', {
        from: optionSet('Does participant suffer from any of disability?'),
      }),
      text('indicateTheTypeOfDisability', 'forms.labels.typeOfDisability', {
        ...atLeastTwoCharacters,
        hide: hiddenUnlessSelected('doesParticipantSufferFromAnyOfDisability', YES),
      }),
      picker('doesTheParticipantSufferFromAnyDiseases', 'forms.labels.participantSufferFromAnyDiseases', {
        from: optionSet('Does the participant suffer from any diseases?'),
      }),
      text('indicateTheTypeOfDisease', 'forms.labels.typeOfDisease', {
        ...atLeastTwoCharacters,
        hide: hiddenUnlessSelected('doesTheParticipantSufferFromAnyDiseases', YES),
      }),
      divider(),
      ...attachmentsHeader('forms.labels.attachments'),
      files(
        'identityphoto',
        attachmentLabel('forms.labels.identityPhoto', 'forms.labels.identityPhotoStudent'),
        attachmentOptions,
      ),
      files('passport', attachmentLabel('forms.labels.passport', 'forms.labels.passportStudent'), {
        ...attachmentOptions,
        required: false,
        submitOrder: 1,
      }),
      files('otherattachments', 'forms.labels.otherAttachments', { ...attachmentOptions, required: false }),
      divider(),
      checkbox('terms', 'forms.labels.certificateDeclaringIslamterms'),
    ],
    { disabled: isPreview },
  ),
];
