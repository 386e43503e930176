import { ListSource, nationalities, optionSet } from '../../forms/choice-lists.service';
import { inYears } from '../../forms/dates';

/** Where the choices about a person come from; `path` leads to the person in the model. */
export const personLists = (path = ''): Record<string, ListSource> => ({
  [`${path}nationality`]: nationalities,
  [`${path}gender`]: optionSet('Gender'),
  [`${path}maritalStatus`]: optionSet('Marital Status'),
  [`${path}preferredLanguage`]: optionSet('Preferred Language'),
});

/** Whoever has an account, or acts for one, is between 18 and 100 years old. */
export const birthdays = () => ({ minDate: inYears(-100), maxDate: inYears(-18) });
