import { count, Definition, map, text } from '../../../forms/definition';
import { applicant, identity, period, permit, told } from '../meals-permit/meals-permit.definition';

const name = { validators: ['enterAtLeastTwoLetter' as const] };

export const meals = (): Definition =>
  permit(
    [
      ...applicant(),
      text('customerEmail', 'forms.labels.customerEmail', told),
      identity(),
      ...period(),
      text('eventName', 'forms.labels.eventName', name),
      text('donorName', 'forms.labels.donorName', name),
      count('numberOfDailyMeals', 'forms.labels.numberOfDailyMeals'),
      map('location', 'forms.labels.mealDistributionLocation'),
    ],
    ['emiratesid', 'therestaurantscommerciallicense', 'otherdocument'],
  );
