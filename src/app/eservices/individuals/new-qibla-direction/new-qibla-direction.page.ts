import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { QiblaDirectionClient, QiblaDirectionRequestDetail } from '../../../api/qibla-direction';
import { todayText } from '../../../forms/dates';
import { RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-qibla-direction.definition';

/** The department determines the direction of prayer for a mosque or another building. */
@Component({
  selector: 'app-new-qibla-direction',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewQiblaDirectionPage extends RequestPage<QiblaDirectionRequestDetail> {
  override readonly request: RequestDeclaration<QiblaDirectionRequestDetail> = {
    service: 'NewQiblaDirection',
    entityName: 'qz_qibladirection',
    client: inject(QiblaDirectionClient),
    titles: { new: 'forms.headers.qiblaDirection', preview: 'forms.headers.qiblaDirection' },
    hidesComment: true,
    onlyNewFiles: true,
    definitions: { new: definition },
  };

  protected override firstValues() {
    return { dateOfInquiry: todayText() };
  }
}

export const NewQiblaDirectionPageModule: Routes = [{ path: '', component: NewQiblaDirectionPage }];
