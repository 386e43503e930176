import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { Model } from '../../../forms/form-definition';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import {
  MealsPermit,
  mealsPermitImports,
  MealsPermitPage,
  mealsPermitTemplate,
} from '../meals-permit/meals-permit-page';
import { mealsDefinition } from './meals-distribution.definition';

/** Code of the permit type "meals distribution". */
export const MEALS_DISTRIBUTION = '266990001';

/** Page to request a permit for meals distribution. */
@Component({
  selector: 'app-meals-distribution',
  imports: mealsPermitImports,
  template: mealsPermitTemplate,
})
export class MealsDistributionPage extends MealsPermitPage {
  override readonly config: RequestConfig<MealsPermit> = {
    ...this.sharedConfig,
    titles: { new: 'forms.headers.mealsDistribution', ...submittedTitles('forms.headers.mealsDistribution') },
    definitions: { new: mealsDefinition },
  };

  protected override getDefaultFormValues(): Model {
    return { requestTypes: MEALS_DISTRIBUTION };
  }
}

export const MealsDistributionPageModule: Routes = [{ path: '', component: MealsDistributionPage }];
