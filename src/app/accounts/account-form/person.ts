import { noonOf } from '../../api/core/clock';
import { ListSource, nationalities, optionSet } from '../../forms/choice-lists.service';
import { past } from '../../forms/dates';
import { Model } from '../../forms/definition';
import { FormService } from '../../forms/form.service';

/** Where the choices about a person come from; `path` leads to the person in the model. */
export const personLists = (path = ''): Record<string, ListSource> => ({
  [`${path}nationality`]: nationalities,
  [`${path}gender`]: optionSet('Gender'),
  [`${path}maritalStatus`]: optionSet('Marital Status'),
  [`${path}preferredLanguage`]: optionSet('Preferred Language'),
});

/** Whoever has an account, or acts for one, is between 18 and 100 years old. */
export const birthdays = () => past(18);

/** A person as he is sent: his choices by their values, and the day of his birth that the form shows as its noon. */
export const sentPerson = (person: Model, forms: FormService): Model => ({
  ...forms.getIdsFromParentObject({ ...person }),
  dateOfBirth: person['dateOfBirth'] && noonOf(person['dateOfBirth']),
});
