import { hasValue, nationalities, optionSet } from '../../../forms/option-lists.service';
import {
  Condition,
  dropdown,
  email,
  FormDefinition,
  hiddenUnlessSelected,
  isExistingRequest,
  isPreview,
  mobile,
  mustContainLetter,
  phone,
  picker,
  prefilledFromAccount,
  radios,
  row,
  serializeUnchanged,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import { ageField } from '../person.definition';

const CIRCLE = 266990000;
const COURSE = 266990001;
const FROM_OUTSIDE = 2;

/** Whether the workshop fields are hidden. This depends on the option that the user selects in `submittedFrom`. */
const isWorkshopHidden: Condition = (state, model) =>
  isExistingRequest(state, model)
    ? hiddenUnlessSelected('submittedFrom', CIRCLE, COURSE)(state, model)
    : !hasValue(model['submittedFrom']);
const visibleForOutsideCentre = visibleWhenSelected('submittedFromOutsideIslamicKnowledgeProgram', FROM_OUTSIDE);

export const definition = (): FormDefinition => [
  row(
    [
      text('requester', 'forms.labels.fullName', prefilledFromAccount),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        ...prefilledFromAccount,
        serialize: serializeUnchanged,
      }),
      phone('mobileNumber', 'forms.labels.mobileNumber', prefilledFromAccount),
      email('email', 'forms.labels.email', prefilledFromAccount),
      ageField(),
      text('address', 'forms.labels.address', { ...mustContainLetter, autocomplete: 'street-address' }),
      text('jobTitle', 'forms.labels.profession', { required: false }),
      text('education', 'forms.labels.educationalLevel', mustContainLetter),
      picker('competitionType', 'forms.labels.competitionType', { from: optionSet('Competition Type') }),
      picker('participationType', 'forms.labels.participationType', { from: optionSet('Participation Type') }),
      picker('submittedFrom', 'forms.labels.submittedFrom', { from: optionSet('Submitted From'), required: false }),
      text('workshopTeacher', 'forms.labels.workshopTeacher', { ...mustContainLetter, hide: isWorkshopHidden }),
      text('workshopNumber', 'forms.labels.workshopNumber', {
        hide: isWorkshopHidden,
        validators: ['checkIfNumberIsNegative'],
      }),
      radios(
        'submittedFromOutsideIslamicKnowledgeProgram',
        'forms.labels.submittedFromOutsideIslamicKnowledgeProgram',
        { from: optionSet('Submitted From outside Islamic Knowledge Program'), required: false },
      ),
      text('centerName', 'forms.labels.centerName', { ...mustContainLetter, ...visibleForOutsideCentre }),
      text('centerArea', 'forms.labels.centerArea', { ...mustContainLetter, ...visibleForOutsideCentre }),
      mobile('centerMobileNumber', 'forms.labels.mobileNumberOfBoardMembers', visibleForOutsideCentre),
      text('participationResponsible', 'forms.labels.participationResponsible', {
        ...mustContainLetter,
        ...visibleForOutsideCentre,
      }),
      mobile('responsibleMobileNumber', 'forms.labels.responsibleMobileNumber', visibleForOutsideCentre),
    ],
    { disabled: isPreview },
  ),
];
