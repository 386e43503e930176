import { hasValue, nationalities, optionSet, records } from '../../../forms/option-lists.service';
import { pastDateBounds } from '../../../forms/dates';
import {
  attachmentsHeader,
  checkbox,
  dateField,
  divider,
  documentsAndImages,
  dropdown,
  email,
  files,
  FormDefinition,
  hiddenUnlessSelected,
  isPreview,
  phone,
  picker,
  prefilled,
  requiredOnNewRequest,
  row,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import { dateOfBirthField, genderField } from '../person.definition';

const FOR_NEW_MUSLIMS = '382c14f5-7982-eb11-a2c7-00155d006f1c';
const RESIDENT = 266990000;
const VISITOR = 266990001;
const NEW_MUSLIM = 266990002;

export const definition = (): FormDefinition => [
  row(
    [
      text('firstName', 'forms.labels.firstName', prefilled),
      text('lastName', 'forms.labels.lastName', prefilled),
      phone('mobileNumber', 'forms.labels.mobileNumber', prefilled),
      email('email', 'forms.labels.email', prefilled),
      dropdown('nationality', 'forms.labels.nationality', { from: nationalities, ...prefilled }),
      genderField(requiredOnNewRequest),
      dateOfBirthField(requiredOnNewRequest),
      text('address', 'forms.labels.address', { autocomplete: 'street-address', validators: ['checkIfContainLetter'] }),
      picker('educationLevel', 'forms.labels.educationLevel', { from: optionSet('Education Level') }),
      text('profession', 'forms.labels.profession', { required: false }),
      picker('registrationType', 'forms.labels.registrationType', { from: optionSet('Registration Type') }),
      picker('time', 'forms.labels.time', { from: optionSet('Time') }),
      picker('coursesList', 'forms.labels.listOfCourses', {
        from: records('qz_courseconfiguration'),
        // If the department returns the request for a correction, the user cannot change the lesson unless it was
        // deleted.
        disabled: ({ lesson }) => hasValue(lesson),
        required: ({ lesson }, { previousRegisteredCourses }) => hasValue(lesson) || !previousRegisteredCourses?.length,
      }),
      dateField('islamConversionDate', 'forms.labels.dateOfAcceptingIslam', {
        ...pastDateBounds(),
        ...visibleWhenSelected('coursesList', FOR_NEW_MUSLIMS),
      }),
      picker('requesterType', 'forms.labels.userType', { from: optionSet('Requester Type') }),
    ],
    { disabled: isPreview },
  ),
  row(
    [
      ...attachmentsHeader(),
      files('validemiratesidcopyoravalidcopyofvisa', 'forms.labels.validIdCopyOrValidResidencyCopy', {
        ...documentsAndImages,
        ...visibleWhenSelected('requesterType', RESIDENT),
      }),
      files('passportcopy', 'forms.labels.passportCopy', {
        ...documentsAndImages,
        hide: hiddenUnlessSelected('requesterType', VISITOR, NEW_MUSLIM),
      }),
      divider(),
    ],
    { disabled: isPreview, hide: (_, { requesterType }) => !hasValue(requesterType) },
  ),
  row([checkbox('terms', 'forms.labels.registerInSeminersTerms', { hide: isPreview })]),
];
