import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  ProvideAnAlternativeMasjidWorkerClient,
  ProvideAnAlternativeMasjidWorkerRequestDetail,
} from '../../../api/provide-an-alternative-masjid-worker';
import { filterMosquesByRegion } from '../../request-form/filter-mosques-by-region';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { newDefinition, storedDefinition } from './new-provide-an-alternative-masjid-worker.definition';

/** Page where a donor or a governmental entity requests a substitute for a mosque worker. */
@Component({
  selector: 'app-new-provide-an-alternative-masjid-worker',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewProvideAnAlternativeMasjidWorkerPage extends RequestPage<ProvideAnAlternativeMasjidWorkerRequestDetail> {
  override readonly config: RequestConfig<ProvideAnAlternativeMasjidWorkerRequestDetail> = {
    service: 'NewProvideAnAlternativeMasjidWorker',
    entityName: 'qz_providealternativemasjidworker',
    client: inject(ProvideAnAlternativeMasjidWorkerClient),
    termsAndConditions: { audience: '7', group: '22', card: '58' },
    titles: {
      new: 'forms.headers.provideAnAlternativeMasjidWorker',
      ...submittedTitles('forms.headers.provideAnAlternativeMasjidWorkerModify'),
    },
    accountMapping: {
      requesterName: 'organization.fullName',
      coordinatorName: 'person.fullName',
      requesterMobileNumber: 'person.mobileNumber',
      mobileNumber: 'person.mobileNumber',
      requesterEmail: 'emailAddress',
    },
    definitions: { new: newDefinition, stored: storedDefinition },
  };

  constructor() {
    super();
    filterMosquesByRegion(this, { region: 'region', mosque: 'mosqueName' });
  }
}

export const NewProvideAnAlternativeMasjidWorkerPageModule: Routes = [
  { path: '', component: NewProvideAnAlternativeMasjidWorkerPage },
];
