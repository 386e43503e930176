import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { Model } from '../../../forms/definition';
import { MealsPermitPage, permitForm, permitFormParts } from '../meals-permit/meals-permit-page';
import { meals } from './meals-distribution.definition';

/** The type of request that asks for a distribution; all others ask for a tent. */
export const MEALS = '266990001';

/** A permit to distribute meals. */
@Component({
  selector: 'app-meals-distribution',
  imports: permitFormParts,
  template: permitForm,
})
export class MealsDistributionPage extends MealsPermitPage {
  override readonly request = this.declare({
    title: 'forms.headers.mealsDistribution',
    definition: meals,
  });

  protected override firstValues(): Model {
    return { requestTypes: MEALS };
  }
}

export const MealsDistributionPageModule: Routes = [{ path: '', component: MealsDistributionPage }];
