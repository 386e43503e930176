import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { Model } from '../../../forms/definition';
import { MealsPermitPage, permitForm, permitFormParts } from '../meals-permit/meals-permit-page';
import { tent } from './fasting-breaking-tent.definition';

/** A permit to put up a tent in which people break their fast. */
@Component({
  selector: 'app-fasting-breaking-tent',
  imports: permitFormParts,
  template: permitForm,
})
export class FastingBreakingTentPage extends MealsPermitPage {
  override readonly request = this.declare({
    title: 'forms.headers.fastingBreakingTent',
    definition: tent,
  });

  protected override firstValues(): Model {
    return { doYouNeedElectricityService: false };
  }
}

export const FastingBreakingTentPageModule: Routes = [{ path: '', component: FastingBreakingTentPage }];
