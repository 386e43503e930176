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
import { tentDefinition } from './fasting-breaking-tent.definition';

/** Page to request a permit for a tent where people break their fast in Ramadan. */
@Component({
  selector: 'app-fasting-breaking-tent',
  imports: mealsPermitImports,
  template: mealsPermitTemplate,
})
export class FastingBreakingTentPage extends MealsPermitPage {
  override readonly config: RequestConfig<MealsPermit> = {
    ...this.sharedConfig,
    titles: { new: 'forms.headers.fastingBreakingTent', ...submittedTitles('forms.headers.fastingBreakingTent') },
    definitions: { new: tentDefinition },
  };

  protected override getDefaultFormValues(): Model {
    return { doYouNeedElectricityService: false };
  }
}

export const FastingBreakingTentPageModule: Routes = [{ path: '', component: FastingBreakingTentPage }];
