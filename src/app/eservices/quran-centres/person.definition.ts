import { optionSet } from '../../forms/choice-lists.service';
import { past } from '../../forms/dates';
import { Condition, dateField, DateOptions, FieldOptions, given, picker, text, whole } from '../../forms/definition';

/** What the account tells of the person who is signed in. Pages set `forOther` where the form is about somebody else. */
export const byAccount: Condition = ({ forOther }) => !forOther;

/** It follows from the day of birth. */
export const age = () => text('age', 'forms.labels.age', { ...given, hide: (_, { age }) => !age });
export const gender = (options?: FieldOptions) =>
  picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact'), disabled: byAccount, ...options });
/** What the account tells goes out as it was told. */
export const dateOfBirth = (options?: DateOptions) =>
  dateField('dateOfBirth', 'forms.labels.dateOfBirth', { disabled: byAccount, ...past(), sent: whole, ...options });
export const maritalStatus = () =>
  picker('maritalStatus', 'forms.labels.maritalStatus', {
    from: optionSet('Marital Status', 'contact'),
    disabled: byAccount,
  });
