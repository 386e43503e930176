import { optionSet } from '../../forms/option-lists.service';
import { pastDateBounds } from '../../forms/dates';
import {
  asIs,
  Condition,
  dateField,
  DateOptions,
  FieldOptions,
  picker,
  prefilled,
  text,
} from '../../forms/form-definition';

/** What the account tells of the person who is signed in. Pages set `forOther` where the form is about somebody else. */
export const isForSignedInUser: Condition = ({ forOther }) => !forOther;

/** It follows from the day of birth. */
export const ageField = () => text('age', 'forms.labels.age', { ...prefilled, hide: (_, { age }) => !age });
export const genderField = (options?: FieldOptions) =>
  picker('gender', 'forms.labels.gender', {
    from: optionSet('Gender', 'contact'),
    disabled: isForSignedInUser,
    ...options,
  });
/** What the account tells goes out as it was told. */
export const dateOfBirthField = (options?: DateOptions) =>
  dateField('dateOfBirth', 'forms.labels.dateOfBirth', {
    disabled: isForSignedInUser,
    ...pastDateBounds(),
    serialize: asIs,
    ...options,
  });
export const maritalStatusField = () =>
  picker('maritalStatus', 'forms.labels.maritalStatus', {
    from: optionSet('Marital Status', 'contact'),
    disabled: isForSignedInUser,
  });
