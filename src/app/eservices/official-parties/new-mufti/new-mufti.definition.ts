/*
 * Describes the request form for a mufti as a single row. It reuses the applicant and time fields
 * of the lecturer form and adds the session, the audience, the event dates and a place on a map.
 * Some fields belong to the department and stay hidden until the request is viewed, while the
 * proposed mufti is hidden in the preview.
 */
import { optionSet } from '../../../forms/option-lists.service';
import {
  count,
  dateField,
  dropdown,
  FormDefinition,
  isPreview,
  localLandline,
  longText,
  map,
  mustContainLetter,
  picker,
  prefilled,
  row,
  serializeUnchanged,
  text,
} from '../../../forms/form-definition';
import { eventDateFields, eventDaysField } from '../../request-form/event-fields';
import { applicantFields, timeFields } from '../new-muslim-lecturer-preacher/new-muslim-lecturer-preacher.definition';

/** Options of fields that only the department fills in. The user sees them only in a submitted request. */
const filledByDepartment = { disabled: true, hide: ({ viewForm }: Record<string, boolean>) => !viewForm };

/**
 * The third argument of `applicantFields` places the appointment date between the organisation and
 * the applicant's name. Where options are spread, the later key wins, so `required: false` after
 * `mustContainLetter` keeps the proposed mufti optional. The two row validators sit on the row
 * because they concern several fields. `executionPlace` holds an object with address and
 * coordinates, which the page checks again before the submit.
 */
export const definition = (): FormDefinition => [
  row(
    [
      ...applicantFields(
        text('date', 'forms.labels.date', prefilled),
        { disabled: true },
        dateField('appointmentDate', 'forms.labels.appointmentDate', {
          ...filledByDepartment,
          serialize: serializeUnchanged,
        }),
      ),
      localLandline('landLine', 'forms.labels.landlineNumber'),
      text('address', 'forms.labels.organizationAddress', { validators: ['checkIfContainLetter'] }),
      picker('sessionType', 'forms.labels.sessionType', { from: optionSet('Session Type') }),
      text('executiveMufti', 'forms.labels.executiveMufti', filledByDepartment),
      text('sessionSubject', 'forms.labels.sessionSubject', mustContainLetter),
      picker('target', 'forms.labels.targetCatagory', { from: optionSet('Target') }),
      text('proposedMufti', 'forms.labels.proposedMufti', { ...mustContainLetter, required: false, hide: isPreview }),
      picker('targetGender', 'forms.labels.targetCatagoryGender', { from: optionSet('Target Gender') }),
      count('estimatedAttendeesNumber', 'forms.labels.estimatedAttendance'),
      ...eventDateFields(),
      eventDaysField(),
      ...timeFields(),
      dropdown('materialNeeded', 'forms.labels.auxiliairesForPresentingTheActivity', {
        from: optionSet('Material Needed'),
        required: false,
        multiple: true,
        search: true,
      }),
      map('executionPlace', 'forms.labels.placeOfExecution', { validators: ['locationNotValid', 'required'] }),
      longText('remarks', 'forms.labels.remarks', { ...filledByDepartment, required: false }),
    ],
    { disabled: isPreview, validators: ['checkStartEndDate', 'excutionTimeShouldBeMoreThenStartTime'] },
  ),
];
