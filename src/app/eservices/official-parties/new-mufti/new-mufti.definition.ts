import { optionSet } from '../../../forms/choice-lists.service';
import {
  dateField,
  Definition,
  given,
  inPreview,
  letters,
  localLandline,
  longText,
  map,
  picker,
  pickList,
  row,
  text,
  whole,
} from '../../../forms/definition';
import { eventDates, eventDays } from '../../request-form/event-fields';
import { applicant, attendance, hours } from '../new-muslim-lecturer-preacher/new-muslim-lecturer-preacher.definition';

/** What the department decides. */
const decided = { disabled: true, hide: ({ viewForm }: Record<string, boolean>) => !viewForm };

export const definition = (): Definition => [
  row(
    [
      ...applicant(
        text('date', 'forms.labels.date', given),
        { disabled: true },
        dateField('appointmentDate', 'forms.labels.appointmentDate', { ...decided, sent: whole }),
      ),
      localLandline('landLine', 'forms.labels.landlineNumber'),
      text('address', 'forms.labels.organizationAddress', { validators: ['checkIfContainLetter'] }),
      picker('sessionType', 'forms.labels.sessionType', { from: optionSet('Session Type') }),
      text('executiveMufti', 'forms.labels.executiveMufti', decided),
      text('sessionSubject', 'forms.labels.sessionSubject', letters),
      picker('target', 'forms.labels.targetCatagory', { from: optionSet('Target') }),
      text('proposedMufti', 'forms.labels.proposedMufti', { ...letters, required: false, hide: inPreview }),
      picker('targetGender', 'forms.labels.targetCatagoryGender', { from: optionSet('Target Gender') }),
      attendance(),
      ...eventDates(),
      eventDays(),
      ...hours(),
      pickList('materialNeeded', 'forms.labels.auxiliairesForPresentingTheActivity', {
        from: optionSet('Material Needed'),
        required: false,
        multiple: true,
        search: true,
      }),
      map('executionPlace', 'forms.labels.placeOfExecution', { validators: ['locationNotValid', 'required'] }),
      longText('remarks', 'forms.labels.remarks', { ...decided, required: false }),
    ],
    { disabled: inPreview, validators: ['checkStartEndDate', 'excutionTimeShouldBeMoreThenStartTime'] },
  ),
];
