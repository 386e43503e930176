import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { Model } from '../../../forms/definition';
import { MealsPermitPage, permitForm, permitFormParts } from '../meals-permit/meals-permit-page';
import { loads, tent } from './fasting-breaking-tent.definition';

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

  /** A tent without electricity has no loads, even if its stored request tells some. */
  protected override shape(body: Model): Model {
    const sent = super.shape(body);
    if (!sent['doYouNeedElectricityService']) for (const load of Object.keys(loads)) delete sent[load];
    return sent;
  }
}

export const FastingBreakingTentPageModule: Routes = [{ path: '', component: FastingBreakingTentPage }];
