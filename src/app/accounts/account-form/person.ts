import { toUaeNoon } from '../../api/core/uae-time';
import { nationalities, optionSet, OptionSource } from '../../forms/option-lists.service';
import { pastDateBounds } from '../../forms/dates';
import { Model } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';

/**
 * Maps the path of each select field of a person to the source of its options. `path` is the prefix of these paths,
 * such as "contact.".
 */
export const personOptionSources = (path = ''): Record<string, OptionSource> => ({
  [`${path}nationality`]: nationalities,
  [`${path}gender`]: optionSet('Gender'),
  [`${path}maritalStatus`]: optionSet('Marital Status'),
  [`${path}preferredLanguage`]: optionSet('Preferred Language'),
});

/** Returns the earliest and the latest allowed date of birth. Users must be between 18 and 100 years old. */
export const getBirthDateBounds = () => pastDateBounds(18);

/**
 * Converts the form values of a person to a request body. Selected options become their IDs, and the date of birth
 * becomes noon in the time zone of the Emirates.
 */
export const toPersonBody = (person: Model, formService: FormService): Model => ({
  ...formService.getIdsFromParentObject({ ...person }),
  dateOfBirth: person['dateOfBirth'] && toUaeNoon(person['dateOfBirth']),
});
