/*
 * Describes the form for the certificate of conversion to Islam: personal data, background,
 * questions about the conversion, attachments and the acceptance of the terms. The page passes
 * `definition` to its configuration as the form for new requests. Some fields depend on the value
 * of another field, which they name by its key, so renaming a key means changing the dependent
 * fields and the account mapping of the page too.
 */
import { nationalities, optionSet } from '../../../forms/option-lists.service';
import { toUaeNoon } from '../../../api/core/uae-time';
import {
  attachmentsHeader,
  checkbox,
  divider,
  documentsAndImages,
  dropdown,
  email,
  FieldOptions,
  files,
  FormDefinition,
  identityNumber,
  images,
  isPreview,
  longText,
  mobile,
  mustContainLetter,
  picker,
  radios,
  requiredOnNewRequest,
  row,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import { OTHER_COUNTRY } from '../../request-form/applicant';
import { dateOfBirthField, genderField, isForSignedInUser, maritalStatusField } from '../person.definition';

/**
 * The field `otherLanguage` depends on this value of `language`. Like the two values below, it
 * must match what the option set delivers.
 */
const OTHER_LANGUAGE = 266990002;
/**
 * Value of `requesterType` on which the field for the ID card number depends.
 */
const RESIDENT = 266990000;
/**
 * Value of `source` on which the text field for another source depends.
 */
const OTHER_SOURCE = 266990005;

/**
 * For fields that the user may leave empty. It is spread after other options, so that its
 * `required` wins.
 */
const optional: FieldOptions = { required: false };
/**
 * Unlike the constant of the same name in the form about the Muslim faith, this one does not
 * include the validator `enterAtLeastOneLetter`.
 */
const lettersOnly: FieldOptions = { validators: ['enterLettersOnly'] };

/**
 * The fields with `isForSignedInUser` share the form state `forOther`, which the page sets for
 * institutes, because their own account data does not describe the convert. `otherNationality` is
 * disabled in any case, so the user can see its value but not type one. The checkbox `terms` is
 * hidden in the preview, and the page sets it to true for stored requests, so these do not open
 * with the terms unaccepted.
 */
export const definition = (): FormDefinition => [
  row(
    [
      text('date', 'forms.labels.date', { disabled: true }),
      text('fullName', 'forms.labels.fullName', { ...lettersOnly, disabled: isForSignedInUser }),
      // Required only in a new request, because the API does not return this name.
      text('nameAfterIslam', 'forms.labels.nameAfterIslam', { ...lettersOnly, ...requiredOnNewRequest }),
      email('email', 'forms.labels.email', { disabled: isForSignedInUser }),
      mobile('tel', 'forms.labels.tel', { disabled: isForSignedInUser }),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        disabled: isForSignedInUser,
      }),
      text('otherNationality', 'forms.labels.otherNationality', {
        disabled: true,
        ...visibleWhenSelected('nationality', OTHER_COUNTRY),
      }),
      genderField(),
      dateOfBirthField({ yearsBack: 30, serialize: toUaeNoon }),
      maritalStatusField(),
      picker('previousReligion', 'forms.labels.previousReligion', { from: optionSet('Previous Religion') }),
      text('passportNumber', 'forms.labels.passportNo', { validators: ['enterAtLeastTwoLetter'] }),
      picker('language', 'forms.labels.language', { from: optionSet('Language') }),
      text('otherLanguage', 'forms.labels.otherLanguages', visibleWhenSelected('language', OTHER_LANGUAGE)),
      picker('requesterType', 'forms.labels.requesterType', { from: optionSet('Requester Type') }),
      identityNumber('idCardNumber', 'forms.labels.idCardNo', visibleWhenSelected('requesterType', RESIDENT)),
      text('profession', 'forms.labels.profession', { ...lettersOnly, ...optional }),
      text('addressInUae', 'forms.labels.addressInsideUAE', mustContainLetter),
      text('city', 'forms.labels.city', mustContainLetter),
      text('educationalQualifications', 'forms.labels.educationalQualifications', optional),
      longText('reasonOfIslamConversion', 'forms.labels.whatIsTheReasonForConvertingIntoIslam', mustContainLetter),
      divider(),
      radios('source', 'forms.labels.howDidYouKnowAboutIslam', { from: optionSet('Source of Knowing Islam') }),
      text(
        'otherSourceOfKnowingIslam',
        'forms.labels.otherSourceOfKnowingIslam',
        visibleWhenSelected('source', OTHER_SOURCE),
      ),
      radios('enrollingInReligiousProgram', 'forms.labels.doYouWantToEnrollInReligiousPrograms', {
        from: optionSet('Enrolling in Religious Program'),
        ...optional,
      }),
      radios(
        'sharingYourIslamConversionInMedia',
        'forms.labels.doYouWantTheStoryOfYourConversionIntoIslamBePublishdInMedia',
        { from: optionSet('Sharing your Islam Conversion in Media') },
      ),
      ...attachmentsHeader(),
      files('passportvisacopy', 'forms.labels.passportAndVisaCopy', documentsAndImages),
      files('onepersonalphoto', 'forms.labels.onePersonalPhoto', images),
      files('idcardcopy', 'forms.labels.idCardCopy', documentsAndImages),
      divider(),
      checkbox('terms', 'forms.labels.licenseRegistrationTerms', { hide: isPreview }),
    ],
    { disabled: isPreview },
  ),
];
