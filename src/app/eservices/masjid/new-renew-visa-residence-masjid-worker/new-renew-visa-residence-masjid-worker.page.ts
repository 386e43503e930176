import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RenewVisaResidenceMasjidWorkerClient,
  RenewVisaResidenceMasjidWorkerRequestDetail,
} from '../../../api/renew-visa-residence-masjid-worker';
import { Mode, RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { donor } from '../worker-contract/parties.definition';
import { WorkerContractPage } from '../worker-contract/worker-contract-page';
import { definition } from './new-renew-visa-residence-masjid-worker.definition';

const WORKER = '266990000';
const FAMILY = '266990001';

/** A donor renews the visa and residence of a worker of his mosque, or of the worker's family; the address says which. */
@Component({
  selector: 'app-new-renew-visa-residence-masjid-worker',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRenewVisaResidenceMasjidWorkerPage extends WorkerContractPage<RenewVisaResidenceMasjidWorkerRequestDetail> {
  override readonly request: RequestDeclaration<RenewVisaResidenceMasjidWorkerRequestDetail> = {
    service: 'NewRenewVisaResidenceMasjidWorker',
    entityName: 'qz_renewresidencemasjidworker',
    client: inject(RenewVisaResidenceMasjidWorkerClient),
    titles: {
      new: 'forms.headers.renewVisaResidenceMasjidWorker',
      ...sent('forms.headers.renewVisaResidenceMasjidWorkerModify'),
    },
    onlyNewFiles: true,
    account: donor,
    definitions: { new: definition },
  };

  private isForFamily(): boolean {
    return this.route.snapshot.params['type'] === 'renew-visa-residence-masjid-worker-family';
  }

  protected override firstValues() {
    return { residenceRenewalfor: this.isForFamily() ? FAMILY : WORKER };
  }

  /** A preview that names no request shows the donor alone. */
  protected override modeOf(type?: string, number?: string): Mode {
    return type === 'preview' ? 'preview' : super.modeOf(type, number);
  }

  protected override surveyed() {
    return this.isForFamily() ? 'NewRenewVisaResidenceMasjidWorkerFamily' : 'NewRenewVisaResidenceMasjidWorker';
  }
}

export const NewRenewVisaResidenceMasjidWorkerPageModule: Routes = [
  { path: '', component: NewRenewVisaResidenceMasjidWorkerPage },
];
