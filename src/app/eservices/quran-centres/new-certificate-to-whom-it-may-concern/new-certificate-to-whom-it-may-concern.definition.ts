/*
 * Builds one form for two kinds of applicant: the signed-in user and a child of that user.
 * `isForSignedInUser` makes the difference in both directions: it locks the name, mobile number
 * and nationality, and it selects which passport and certificate files are requested. The page
 * supplies the `forOther` flag in the form state, and the whole row is locked in a preview.
 */
import { nationalities, optionSet } from '../../../forms/option-lists.service';
import { pastDateBounds } from '../../../forms/dates';
import {
  attachmentsHeader,
  Condition,
  dateField,
  documentsAndImages,
  dropdown,
  files,
  FormDefinition,
  identityNumber,
  images,
  isExistingRequest,
  isPreview,
  mobile,
  mustContainLetter,
  radios,
  row,
  text,
} from '../../../forms/form-definition';
import { dateOfBirthField, genderField, isForSignedInUser, maritalStatusField } from '../person.definition';

/**
 * Applies to four files: the passport and the declaration of the parents, and the passport and
 * photo of the child.
 */
const visibleForChild = { hide: isForSignedInUser };
/**
 * Exact opposite of `visibleForChild`, so a file with one of these options is never shown together
 * with a file that has the other. Both arguments must be passed on to the condition.
 */
const visibleForSignedInUser: { hide: Condition } = { hide: (state, model) => !isForSignedInUser(state, model) };

/** Creates the form. The user requests the certificate for themselves or for their child. */
export const definition = (): FormDefinition => [
  row(
    [
      text('date', 'forms.labels.submissionDate', { disabled: true }),
      text('fullName', 'forms.labels.fullName', { ...mustContainLetter, disabled: isForSignedInUser }),
      mobile('mobileNumber', 'forms.labels.mobileNumber', { disabled: isForSignedInUser }),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        disabled: isForSignedInUser,
      }),
      genderField(),
      dateOfBirthField(),
      maritalStatusField(),
      identityNumber('idNumber', 'forms.labels.idNumber'),
      text('passportNumber', 'forms.labels.passportNo', { validators: ['enterAtLeastTwoLetter'] }),
      text('address', 'forms.labels.address', { validators: ['checkIfContainLetter'] }),
      dateField('islamConversionDate', 'forms.labels.dateEmbracingIslam', pastDateBounds()),
      radios('requestType', 'forms.labels.actionNeeded', {
        from: optionSet('Certificate Type'),
        disabled: true,
        // On a new request the URL determines the type, so there is nothing to show. On an
        // existing request the field is for information only: it is disabled, and the page sets
        // the submitted type itself.
        hide: (state, model) => !isExistingRequest(state, model),
      }),
      ...attachmentsHeader(),
      files('copyofthemotherorfatherspassportincludesresidency', 'forms.labels.passportCopyFatherOrMotherWithVisa', {
        ...documentsAndImages,
        ...visibleForChild,
      }),
      files(
        'copyofthemotherandfathersislamdeclarationcertificateoriginal',
        'forms.labels.copyCertificationDeclaringIslamParents',
        { ...documentsAndImages, ...visibleForChild },
      ),
      files('copyofthechildspassport', 'forms.labels.passportCopyForChild', {
        ...documentsAndImages,
        ...visibleForChild,
      }),
      files('personalphotoofthechild', 'forms.labels.onePersonalPhotoOfChild', { ...images, ...visibleForChild }),
      files('passportcopy', 'forms.labels.passportCopy', { ...documentsAndImages, ...visibleForSignedInUser }),
    ],
    { disabled: isPreview },
  ),
];
