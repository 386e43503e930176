import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { Model } from '../../../forms/form-definition';
import { mealsPermitImports, MealsPermitPage, mealsPermitTemplate } from '../meals-permit/meals-permit-page';
import { tentDefinition } from './fasting-breaking-tent.definition';

/** A permit to put up a tent in which people break their fast. */
@Component({
  selector: 'app-fasting-breaking-tent',
  imports: mealsPermitImports,
  template: mealsPermitTemplate,
})
export class FastingBreakingTentPage extends MealsPermitPage {
  override readonly config = this.createConfig({
    title: 'forms.headers.fastingBreakingTent',
    definition: tentDefinition,
  });

  protected override getDefaultValues(): Model {
    return { doYouNeedElectricityService: false };
  }
}

export const FastingBreakingTentPageModule: Routes = [{ path: '', component: FastingBreakingTentPage }];
