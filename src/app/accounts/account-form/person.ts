import { toUaeNoon } from '../../api/core/uae-time';
import { getOptionValue, nationalities, optionSet, OptionSource } from '../../forms/option-lists.service';
import { pastDateBounds } from '../../forms/dates';
import { Model } from '../../forms/form-definition';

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

/** Returns a copy of a record with the IDs of the selected options, because the API expects only the IDs. */
export const replaceOptionsByIds = (record: Model): Model =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, getOptionValue(value)]));

/** Converts a stored person to form values. The nationality stays an option, because a dropdown needs it. */
export const toPersonFormValues = (person: Model): Model => ({
  ...replaceOptionsByIds(person),
  nationality: person['nationality'],
});

/** Converts the form values of a person to a request body. The API expects noon as the time of the date of birth. */
export const toPersonRequestBody = (person: Model): Model => ({
  ...replaceOptionsByIds(person),
  dateOfBirth: person['dateOfBirth'] && toUaeNoon(person['dateOfBirth']),
});
