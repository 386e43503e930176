import { isMade, nationalities, optionSet } from '../../../forms/choice-lists.service';
import {
  Condition,
  Definition,
  email,
  fromAccount,
  inPreview,
  isStored,
  letters,
  mobile,
  phone,
  picker,
  pickList,
  radios,
  row,
  text,
  unless,
  when,
  whole,
} from '../../../forms/definition';
import { age } from '../person.definition';

const CIRCLE = 266990000;
const COURSE = 266990001;
const FROM_OUTSIDE = 2;

/** A new request names the workshop for whatever has been chosen, a stored one only for a circle or a course. */
const withoutWorkshop: Condition = (state, model) =>
  isStored(state, model) ? unless('submittedFrom', CIRCLE, COURSE)(state, model) : !isMade(model['submittedFrom']);
const ofCentre = when('submittedFromOutsideIslamicKnowledgeProgram', FROM_OUTSIDE);

export const definition = (): Definition => [
  row(
    [
      text('requester', 'forms.labels.fullName', fromAccount),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, ...fromAccount, sent: whole }),
      phone('mobileNumber', 'forms.labels.mobileNumber', fromAccount),
      email('email', 'forms.labels.email', fromAccount),
      age(),
      text('address', 'forms.labels.address', { ...letters, autocomplete: 'street-address' }),
      text('jobTitle', 'forms.labels.profession', { required: false }),
      text('education', 'forms.labels.educationalLevel', letters),
      picker('competitionType', 'forms.labels.competitionType', { from: optionSet('Competition Type') }),
      picker('participationType', 'forms.labels.participationType', { from: optionSet('Participation Type') }),
      picker('submittedFrom', 'forms.labels.submittedFrom', { from: optionSet('Submitted From'), required: false }),
      text('workshopTeacher', 'forms.labels.workshopTeacher', { ...letters, hide: withoutWorkshop }),
      text('workshopNumber', 'forms.labels.workshopNumber', {
        hide: withoutWorkshop,
        validators: ['checkIfNumberIsNegative'],
      }),
      radios(
        'submittedFromOutsideIslamicKnowledgeProgram',
        'forms.labels.submittedFromOutsideIslamicKnowledgeProgram',
        { from: optionSet('Submitted From outside Islamic Knowledge Program'), required: false },
      ),
      text('centerName', 'forms.labels.centerName', { ...letters, ...ofCentre }),
      text('centerArea', 'forms.labels.centerArea', { ...letters, ...ofCentre }),
      mobile('centerMobileNumber', 'forms.labels.mobileNumberOfBoardMembers', ofCentre),
      text('participationResponsible', 'forms.labels.participationResponsible', { ...letters, ...ofCentre }),
      mobile('responsibleMobileNumber', 'forms.labels.responsibleMobileNumber', ofCentre),
    ],
    { disabled: inPreview },
  ),
];
