/*
 * Connects the qibla direction form to its API client and adds a date to the starting values.
 * Drawing the form and handling the request are left to RequestPage and the shared component.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { QiblaDirectionClient, QiblaDirectionRequestDetail } from '../../../api/qibla-direction';
import { formatShortDate } from '../../../forms/dates';
import { RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-qibla-direction.definition';

/** Page to request the prayer direction (qibla) for a mosque or another building. */
@Component({
  selector: 'app-new-qibla-direction',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewQiblaDirectionPage extends RequestPage<QiblaDirectionRequestDetail> {
  /**
   * Has no accountMapping, because the people named in the form are the donor, consultant and
   * contractor, not the user.
   */
  override readonly config: RequestConfig<QiblaDirectionRequestDetail> = {
    service: 'NewQiblaDirection',
    entityName: 'qz_qibladirection',
    client: inject(QiblaDirectionClient),
    titles: { new: 'forms.headers.qiblaDirection', preview: 'forms.headers.qiblaDirection' },
    omitsPreviousDocuments: true,
    definitions: { new: definition },
  };

  /**
   * The definition has no field named dateOfInquiry, so the date enters the form model here and
   * the user does not see an input for it.
   */
  protected override getDefaultFormValues() {
    // Formatted when the method runs, not when the module loads.
    return { dateOfInquiry: formatShortDate() };
  }
}

export const NewQiblaDirectionPageModule: Routes = [{ path: '', component: NewQiblaDirectionPage }];
