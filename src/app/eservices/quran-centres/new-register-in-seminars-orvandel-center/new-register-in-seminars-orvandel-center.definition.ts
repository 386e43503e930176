import { isMade, nationalities, optionSet, records } from '../../../forms/choice-lists.service';
import { past } from '../../../forms/dates';
import {
  aboveFiles,
  checkbox,
  dateField,
  Definition,
  email,
  files,
  given,
  inPreview,
  onlyNew,
  phone,
  picker,
  pickList,
  row,
  rule,
  scans,
  text,
  unless,
  when,
} from '../../../forms/definition';
import { dateOfBirth, gender } from '../person.definition';

const FOR_NEW_MUSLIMS = '382c14f5-7982-eb11-a2c7-00155d006f1c';
const RESIDENT = 266990000;
const VISITOR = 266990001;
const NEW_MUSLIM = 266990002;

export const definition = (): Definition => [
  row(
    [
      text('firstName', 'forms.labels.firstName', given),
      text('lastName', 'forms.labels.lastName', given),
      phone('mobileNumber', 'forms.labels.mobileNumber', given),
      email('email', 'forms.labels.email', given),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, ...given }),
      gender(onlyNew),
      dateOfBirth(onlyNew),
      text('address', 'forms.labels.address', { autocomplete: 'street-address', validators: ['checkIfContainLetter'] }),
      picker('educationLevel', 'forms.labels.educationLevel', { from: optionSet('Education Level') }),
      text('profession', 'forms.labels.profession', { required: false }),
      picker('registrationType', 'forms.labels.registrationType', { from: optionSet('Registration Type') }),
      picker('time', 'forms.labels.time', { from: optionSet('Time') }),
      picker('coursesList', 'forms.labels.listOfCourses', {
        from: records('qz_courseconfiguration'),
        // a returned request stays with its lesson, and with its course where the lesson is gone
        disabled: ({ lesson }) => isMade(lesson),
        required: ({ lesson }, { previousRegisteredCourses }) => isMade(lesson) || !previousRegisteredCourses?.length,
      }),
      dateField('islamConversionDate', 'forms.labels.dateOfAcceptingIslam', {
        ...past(),
        ...when('coursesList', FOR_NEW_MUSLIMS),
      }),
      picker('requesterType', 'forms.labels.userType', { from: optionSet('Requester Type') }),
    ],
    { disabled: inPreview },
  ),
  row(
    [
      ...aboveFiles(),
      files('validemiratesidcopyoravalidcopyofvisa', 'forms.labels.validIdCopyOrValidResidencyCopy', {
        ...scans,
        ...when('requesterType', RESIDENT),
      }),
      files('passportcopy', 'forms.labels.passportCopy', {
        ...scans,
        hide: unless('requesterType', VISITOR, NEW_MUSLIM),
      }),
      rule(),
    ],
    { disabled: inPreview, hide: (_, { requesterType }) => !isMade(requesterType) },
  ),
  row([checkbox('terms', 'forms.labels.registerInSeminersTerms', { hide: inPreview })]),
];
