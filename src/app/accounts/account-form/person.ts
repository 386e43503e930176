import { toUaeNoon } from '../../api/core/uae-time';
import { nationalities, optionSet, OptionSource } from '../../forms/option-lists.service';
import { pastDateBounds } from '../../forms/dates';
import { Model } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';

/** Where the choices about a person come from; `path` leads to the person in the model. */
export const personOptionSources = (path = ''): Record<string, OptionSource> => ({
  [`${path}nationality`]: nationalities,
  [`${path}gender`]: optionSet('Gender'),
  [`${path}maritalStatus`]: optionSet('Marital Status'),
  [`${path}preferredLanguage`]: optionSet('Preferred Language'),
});

/** Whoever has an account, or acts for one, is between 18 and 100 years old. */
export const getBirthDateBounds = () => pastDateBounds(18);

/** A person as he is sent: his choices by their values, and the day of his birth that the form shows as its noon. */
export const toPersonBody = (person: Model, formService: FormService): Model => ({
  ...formService.getIdsFromParentObject({ ...person }),
  dateOfBirth: person['dateOfBirth'] && toUaeNoon(person['dateOfBirth']),
});
