import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RenewVisaResidenceMasjidWorkerClient,
  RenewVisaResidenceMasjidWorkerRequestDetail,
} from '../../../api/renew-visa-residence-masjid-worker';
import { RequestConfig, RequestMode, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { donorMapping } from '../worker-contract/parties.definition';
import { WorkerContractPage } from '../worker-contract/worker-contract-page';
import { definition } from './new-renew-visa-residence-masjid-worker.definition';

const WORKER = '266990000';
const FAMILY = '266990001';

/** Page where a donor renews the visa of a mosque worker or of the worker's family, depending on the URL. */
@Component({
  selector: 'app-new-renew-visa-residence-masjid-worker',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRenewVisaResidenceMasjidWorkerPage extends WorkerContractPage<RenewVisaResidenceMasjidWorkerRequestDetail> {
  override readonly config: RequestConfig<RenewVisaResidenceMasjidWorkerRequestDetail> = {
    service: 'NewRenewVisaResidenceMasjidWorker',
    entityName: 'qz_renewresidencemasjidworker',
    client: inject(RenewVisaResidenceMasjidWorkerClient),
    titles: {
      new: 'forms.headers.renewVisaResidenceMasjidWorker',
      ...submittedTitles('forms.headers.renewVisaResidenceMasjidWorkerModify'),
    },
    omitsPreviousDocuments: true,
    accountMapping: donorMapping,
    definitions: { new: definition },
  };

  private isVisaForFamilyMember(): boolean {
    return this.route.snapshot.params['type'] === 'renew-visa-residence-masjid-worker-family';
  }

  protected override getDefaultFormValues() {
    return { residenceRenewalfor: this.isVisaForFamilyMember() ? FAMILY : WORKER };
  }

  /** Allows a preview even if the URL contains no request number. */
  protected override getModeFromUrl(actionInUrl?: string, requestNumber?: string): RequestMode {
    return actionInUrl === 'preview' ? 'preview' : super.getModeFromUrl(actionInUrl, requestNumber);
  }

  protected override getSurveyedService() {
    return this.isVisaForFamilyMember()
      ? 'NewRenewVisaResidenceMasjidWorkerFamily'
      : 'NewRenewVisaResidenceMasjidWorker';
  }
}

export const NewRenewVisaResidenceMasjidWorkerPageModule: Routes = [
  { path: '', component: NewRenewVisaResidenceMasjidWorkerPage },
];
