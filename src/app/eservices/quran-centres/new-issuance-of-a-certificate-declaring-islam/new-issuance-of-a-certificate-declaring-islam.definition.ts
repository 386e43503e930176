import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { noonOf } from '../../../api/core/clock';
import {
  aboveFiles,
  checkbox,
  Definition,
  email,
  FieldOptions,
  files,
  identityNumber,
  inPreview,
  letters,
  longText,
  mobile,
  photos,
  picker,
  pickList,
  radios,
  row,
  rule,
  scans,
  text,
  when,
} from '../../../forms/definition';
import { OTHER_COUNTRY } from '../../request-form/applicant';
import { byAccount, dateOfBirth, gender, maritalStatus } from '../person.definition';

const OTHER_LANGUAGE = 266990002;
const RESIDENT = 266990000;
const OTHER_SOURCE = 266990005;

const optional: FieldOptions = { required: false };
const lettersOnly: FieldOptions = { validators: ['enterLettersOnly'] };

export const definition = (): Definition => [
  row(
    [
      text('date', 'forms.labels.date', { disabled: true }),
      text('fullName', 'forms.labels.fullName', { ...lettersOnly, disabled: byAccount }),
      text('nameAfterIslam', 'forms.labels.nameAfterIslam', lettersOnly),
      email('email', 'forms.labels.email', { disabled: byAccount }),
      mobile('tel', 'forms.labels.tel', { disabled: byAccount }),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, search: true, disabled: byAccount }),
      text('otherNationality', 'forms.labels.otherNationality', {
        disabled: true,
        ...when('nationality', OTHER_COUNTRY),
      }),
      gender(),
      dateOfBirth({ yearsBack: 30, sent: noonOf }),
      maritalStatus(),
      picker('previousReligion', 'forms.labels.previousReligion', { from: optionSet('Previous Religion') }),
      text('passportNumber', 'forms.labels.passportNo', { validators: ['enterAtLeastTwoLetter'] }),
      picker('language', 'forms.labels.language', { from: optionSet('Language') }),
      text('otherLanguage', 'forms.labels.otherLanguages', when('language', OTHER_LANGUAGE)),
      picker('requesterType', 'forms.labels.requesterType', { from: optionSet('Requester Type') }),
      identityNumber('idCardNumber', 'forms.labels.idCardNo', when('requesterType', RESIDENT)),
      text('profession', 'forms.labels.profession', { ...lettersOnly, ...optional }),
      text('addressInUae', 'forms.labels.addressInsideUAE', letters),
      text('city', 'forms.labels.city', letters),
      text('educationalQualifications', 'forms.labels.educationalQualifications', optional),
      longText('reasonOfIslamConversion', 'forms.labels.whatIsTheReasonForConvertingIntoIslam', letters),
      rule(),
      radios('source', 'forms.labels.howDidYouKnowAboutIslam', { from: optionSet('Source of Knowing Islam') }),
      text('otherSourceOfKnowingIslam', 'forms.labels.otherSourceOfKnowingIslam', when('source', OTHER_SOURCE)),
      radios('enrollingInReligiousProgram', 'forms.labels.doYouWantToEnrollInReligiousPrograms', {
        from: optionSet('Enrolling in Religious Program'),
        ...optional,
      }),
      radios(
        'sharingYourIslamConversionInMedia',
        'forms.labels.doYouWantTheStoryOfYourConversionIntoIslamBePublishdInMedia',
        { from: optionSet('Sharing your Islam Conversion in Media') },
      ),
      ...aboveFiles(),
      files('passportvisacopy', 'forms.labels.passportAndVisaCopy', scans),
      files('onepersonalphoto', 'forms.labels.onePersonalPhoto', photos),
      files('idcardcopy', 'forms.labels.idCardCopy', scans),
      rule(),
      checkbox('terms', 'forms.labels.licenseRegistrationTerms', { hide: inPreview }),
    ],
    { disabled: inPreview },
  ),
];
