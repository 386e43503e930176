import { toUaeNoon } from '../../api/core/uae-time';
import { nationalities, optionSet, OptionSource } from '../../forms/option-lists.service';
import { pastDateBounds } from '../../forms/dates';
import { Model } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';

/**
 * Returns the sources of the select options for a person. `path` is the prefix of the person's fields, such as
 * "contact.".
 */
export const personOptionSources = (path = ''): Record<string, OptionSource> => ({
  [`${path}nationality`]: nationalities,
  [`${path}gender`]: optionSet('Gender'),
  [`${path}maritalStatus`]: optionSet('Marital Status'),
  [`${path}preferredLanguage`]: optionSet('Preferred Language'),
});

/** Returns the earliest and latest date of birth, because users must be between 18 and 100 years old. */
export const getBirthDateBounds = () => pastDateBounds(18);

/**
 * Converts a person from form values to a request body: options become IDs, and the date of birth becomes noon in the
 * Emirates.
 */
export const toPersonBody = (person: Model, formService: FormService): Model => ({
  ...formService.getIdsFromParentObject({ ...person }),
  dateOfBirth: person['dateOfBirth'] && toUaeNoon(person['dateOfBirth']),
});
