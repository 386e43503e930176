import { count, FormDefinition, map, text } from '../../../forms/form-definition';
import {
  applicantFields,
  createPermitDefinition,
  disabledField,
  idNumberField,
  periodFields,
} from '../meals-permit/meals-permit.definition';

const atLeastTwoCharacters = { validators: ['enterAtLeastTwoLetter' as const] };

export const mealsDefinition = (): FormDefinition =>
  createPermitDefinition(
    [
      ...applicantFields(),
      text('customerEmail', 'forms.labels.customerEmail', disabledField),
      idNumberField(),
      ...periodFields(),
      text('eventName', 'forms.labels.eventName', atLeastTwoCharacters),
      text('donorName', 'forms.labels.donorName', atLeastTwoCharacters),
      count('numberOfDailyMeals', 'forms.labels.numberOfDailyMeals'),
      map('location', 'forms.labels.mealDistributionLocation'),
    ],
    ['emiratesid', 'therestaurantscommerciallicense', 'otherdocument'],
  );
