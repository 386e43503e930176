import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { CertificationAttachmentComponent } from '../../../forms/certification-attachment.component';
import { Model } from '../../../forms/definition';
import { RequestFormBlockComponent } from '../../request-form/request-form-block.component';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { MealsPermitPage } from '../meals-permit/meals-permit-page';
import { meals } from './meals-distribution.definition';

/** The type of request that asks for a distribution; all others ask for a tent. */
export const MEALS = '266990001';

/** A permit to distribute meals. */
@Component({
  selector: 'app-meals-distribution',
  imports: [CertificationAttachmentComponent, RequestFormBlockComponent, RequestFormComponent],
  template: `
    @if (requestTypes()) {
      <app-request-form-block [page]="this" />
    } @else {
      <app-request-form [page]="this"><app-certification-attachment [attachment]="issued()" /></app-request-form>
    }
  `,
})
export class MealsDistributionPage extends MealsPermitPage {
  override readonly request = this.declare({
    title: 'forms.headers.mealsDistribution',
    fields: meals,
    files: ['emiratesid', 'therestaurantscommerciallicense', 'otherdocument'],
  });

  protected override firstValues(): Model {
    return { requestTypes: MEALS };
  }
}

export const MealsDistributionPageModule: Routes = [{ path: '', component: MealsDistributionPage }];
