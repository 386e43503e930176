import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { past } from '../../../forms/dates';
import {
  aboveFiles,
  Condition,
  dateField,
  Definition,
  files,
  identityNumber,
  inPreview,
  isStored,
  letters,
  mobile,
  photos,
  pickList,
  radios,
  row,
  scans,
  text,
} from '../../../forms/definition';
import { byAccount, dateOfBirth, gender, maritalStatus } from '../person.definition';

const ofChild = { hide: byAccount };
const ofPerson: { hide: Condition } = { hide: (state, model) => !byAccount(state, model) };

/** The person who is signed in applies for himself, or for his child. */
export const definition = (): Definition => [
  row(
    [
      text('date', 'forms.labels.submissionDate', { disabled: true }),
      text('fullName', 'forms.labels.fullName', { ...letters, disabled: byAccount }),
      mobile('mobileNumber', 'forms.labels.mobileNumber', { disabled: byAccount }),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, search: true, disabled: byAccount }),
      gender(),
      dateOfBirth(),
      maritalStatus(),
      identityNumber('idNumber', 'forms.labels.idNumber'),
      text('passportNumber', 'forms.labels.passportNo', { validators: ['enterAtLeastTwoLetter'] }),
      text('address', 'forms.labels.address', { validators: ['checkIfContainLetter'] }),
      dateField('islamConversionDate', 'forms.labels.dateEmbracingIslam', past()),
      radios('requestType', 'forms.labels.actionNeeded', {
        from: optionSet('Certificate Type'),
        disabled: true,
        hide: (state, model) => !isStored(state, model),
      }),
      ...aboveFiles(),
      files('copyofthemotherorfatherspassportincludesresidency', 'forms.labels.passportCopyFatherOrMotherWithVisa', {
        ...scans,
        ...ofChild,
      }),
      files(
        'copyofthemotherandfathersislamdeclarationcertificateoriginal',
        'forms.labels.copyCertificationDeclaringIslamParents',
        { ...scans, ...ofChild },
      ),
      files('copyofthechildspassport', 'forms.labels.passportCopyForChild', { ...scans, ...ofChild }),
      files('personalphotoofthechild', 'forms.labels.onePersonalPhotoOfChild', { ...photos, ...ofChild }),
      files('passportcopy', 'forms.labels.passportCopy', { ...scans, ...ofPerson }),
    ],
    { disabled: inPreview },
  ),
];
