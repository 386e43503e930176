import { count, FormDefinition, map, optionalCheckbox, row, text } from '../../../forms/form-definition';
import {
  applicantFields,
  createPermitDefinition,
  idNumberField,
  periodFields,
} from '../meals-permit/meals-permit.definition';

/** Labels of the fields for the electricity supply of the tent, by field key. */
const electricityLabels = {
  numberOfAcs: 'forms.labels.noOfACs',
  acCapacity: 'forms.labels.acCapacity',
  numberOfLights: 'forms.labels.numberOfLights',
  loadOfEachLight: 'forms.labels.loadOfEachLight',
  otherLoads: 'forms.labels.otherLoads',
  numberOfWorkingHours: 'forms.labels.numberOfWorkingHours',
};

export const tentDefinition = (): FormDefinition =>
  createPermitDefinition(
    [
      ...applicantFields(),
      idNumberField(),
      count('numberOfDailyMeals', 'forms.labels.numberOfDailyMeals'),
      text('landNumber', 'forms.labels.landNumber', { validators: ['enterAtLeastTwoLetter'] }),
      ...periodFields(),
      map('location', 'forms.labels.distributionSiteOrTent'),
      optionalCheckbox('doYouNeedElectricityService', 'forms.labels.electricityService'),
      row(
        Object.entries(electricityLabels).map(([key, label]) => count(key, label, { required: key !== 'otherLoads' })),
        { hide: (_, { doYouNeedElectricityService }) => !doYouNeedElectricityService },
      ),
    ],
    ['emiratesid', 'sitemap', 'therestaurantscommerciallicense', 'otherdocument'],
  );
