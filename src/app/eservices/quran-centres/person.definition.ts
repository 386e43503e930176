import { optionSet } from '../../forms/option-lists.service';
import { pastDateBounds } from '../../forms/dates';
import {
  Condition,
  dateField,
  DateOptions,
  FieldOptions,
  picker,
  prefilled,
  serializeUnchanged,
  text,
} from '../../forms/form-definition';

/** Whether the user fills in the form for themselves. `forOther` is true if they fill it in for another person. */
export const isForSignedInUser: Condition = ({ forOther }) => !forOther;

/** Creates the field for the age, which is hidden if the age is unknown. */
export const ageField = () => text('age', 'forms.labels.age', { ...prefilled, hide: (_, { age }) => !age });
export const genderField = (options?: FieldOptions) =>
  picker('gender', 'forms.labels.gender', {
    from: optionSet('Gender', 'contact'),
    disabled: isForSignedInUser,
    ...options,
  });
/** Creates the field for the date of birth. The request contains the date exactly as the account returns it. */
export const dateOfBirthField = (options?: DateOptions) =>
  dateField('dateOfBirth', 'forms.labels.dateOfBirth', {
    disabled: isForSignedInUser,
    ...pastDateBounds(),
    serialize: serializeUnchanged,
    ...options,
  });
export const maritalStatusField = () =>
  picker('maritalStatus', 'forms.labels.maritalStatus', {
    from: optionSet('Marital Status', 'contact'),
    disabled: isForSignedInUser,
  });
