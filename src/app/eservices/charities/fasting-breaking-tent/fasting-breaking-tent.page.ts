import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { CertificationAttachmentComponent } from '../../../forms/certification-attachment.component';
import { Model } from '../../../forms/definition';
import { RequestFormBlockComponent } from '../../request-form/request-form-block.component';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { MealsPermitPage } from '../meals-permit/meals-permit-page';
import { loads, tent } from './fasting-breaking-tent.definition';

/** A permit to put up a tent in which people break their fast. */
@Component({
  selector: 'app-fasting-breaking-tent',
  imports: [CertificationAttachmentComponent, RequestFormBlockComponent, RequestFormComponent],
  template: `
    @if (requestTypes()) {
      <app-request-form-block [page]="this" />
    } @else {
      <app-request-form [page]="this"><app-certification-attachment [attachment]="issued()" /></app-request-form>
    }
  `,
})
export class FastingBreakingTentPage extends MealsPermitPage {
  override readonly request = this.declare({
    title: 'forms.headers.fastingBreakingTent',
    fields: tent,
    files: ['emiratesid', 'sitemap', 'therestaurantscommerciallicense', 'otherdocument'],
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
