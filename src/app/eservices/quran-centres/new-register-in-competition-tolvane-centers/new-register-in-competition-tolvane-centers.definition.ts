import { nationalities, optionSet, records } from '../../../forms/choice-lists.service';
import { past } from '../../../forms/dates';
import {
  aboveFiles,
  dateField,
  Definition,
  email,
  FieldOptions,
  files,
  fromAccount,
  given,
  inPreview,
  mobile,
  phone,
  picker,
  pickList,
  row,
  scans,
  text,
  when,
  whole,
} from '../../../forms/definition';

const TOOK_PART = 266990001;

export const names = { ar: 'new_arabicname', en: 'new_englishname' };

/** The categories of the competition that are not divided any further. */
export const undivided = [
  'aeb84e64-246d-eb11-a2c6-00155d006f1c',
  '93f3f570-296d-eb11-a2c6-00155d006f1c',
  'aaa1a595-296d-eb11-a2c6-00155d006f1c',
  'b6aadcee-296d-eb11-a2c6-00155d006f1c',
];

/** `words` are the rules for what is typed in. */
export const definition = (words: FieldOptions): Definition => [
  row(
    [
      email('email', 'forms.labels.email', given),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, ...given, sent: whole }),
      phone('parentMobileNumber', 'forms.labels.parentMobileNumber', fromAccount),
      text('requester', 'forms.labels.fullNameTriple', words),
      dateField('dateOfBirth', 'forms.labels.dateOfBirth', past(18)),
      mobile('mobileNumber', 'forms.labels.mobileNumber'),
      text('region', 'forms.labels.region', words),
      picker('previousCandidate', 'forms.labels.previousCandidate', { from: optionSet('Previous Candidate') }),
      pickList('branchParticipatedIn', 'forms.labels.branchParticipatedIn', {
        from: optionSet('Branch Participated In'),
        search: true,
        multiple: true,
        ...when('previousCandidate', TOOK_PART),
      }),
      picker('centerName', 'forms.labels.centerName', { from: records('account', 'name', 'getEntityNameAndId') }),
      picker('competitionCategories', 'forms.labels.competitionCategories', {
        from: records('qz_competitioncategoriesregisterintolvane', names, 'getEntityNameAndId'),
      }),
      picker('competitionSubCategories', 'forms.labels.competitionSubCategories', {
        hide: (_, { competitionCategories }) => undivided.includes(competitionCategories),
      }),
      ...aboveFiles(),
      files('copyofpassportoridcard', 'forms.labels.copyOfThePassportOrNationalIdentity', scans),
    ],
    { disabled: inPreview },
  ),
];
