import { count, Definition, map, optionalCheckbox, row, text } from '../../../forms/definition';
import { applicant, identity, period, permit } from '../meals-permit/meals-permit.definition';

/** What the tent takes from the grid. */
const loads = {
  numberOfAcs: 'forms.labels.noOfACs',
  acCapacity: 'forms.labels.acCapacity',
  numberOfLights: 'forms.labels.numberOfLights',
  loadOfEachLight: 'forms.labels.loadOfEachLight',
  otherLoads: 'forms.labels.otherLoads',
  numberOfWorkingHours: 'forms.labels.numberOfWorkingHours',
};

export const tent = (): Definition =>
  permit(
    [
      ...applicant(),
      identity(),
      count('numberOfDailyMeals', 'forms.labels.numberOfDailyMeals'),
      text('landNumber', 'forms.labels.landNumber', { validators: ['enterAtLeastTwoLetter'] }),
      ...period(),
      map('location', 'forms.labels.distributionSiteOrTent'),
      optionalCheckbox('doYouNeedElectricityService', 'forms.labels.electricityService'),
      row(
        Object.entries(loads).map(([key, label]) => count(key, label, { required: key !== 'otherLoads' })),
        { hide: (_, { doYouNeedElectricityService }) => !doYouNeedElectricityService },
      ),
    ],
    ['emiratesid', 'sitemap', 'therestaurantscommerciallicense', 'otherdocument'],
  );
