/*
 * Sets up the shared request form for ending a worker contract. The template passes the page
 * itself to the form, and `config` brings together the client, the titles, the donor prefill and
 * the field definition. The base class links region, mosque and mosque type in its constructor.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  TerminateMasjidWorkerContractClient,
  TerminateMasjidWorkerContractRequestDetail,
} from '../../../api/terminate-masjid-worker-contract';
import { donorMapping } from '../worker-contract/parties.definition';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { WorkerContractPage } from '../worker-contract/worker-contract-page';
import { definition } from './new-terminate-masjid-worker-contract.definition';

/** Page where a donor terminates the contract with a mosque worker. */
@Component({
  selector: 'app-new-terminate-masjid-worker-contract',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewTerminateMasjidWorkerContractPage extends WorkerContractPage<TerminateMasjidWorkerContractRequestDetail> {
  /**
   * Assigned after the base constructor has run, so code that runs directly in that constructor
   * cannot read it yet. `inject` works here because field initializers run in the injection
   * context.
   */
  override readonly config: RequestConfig<TerminateMasjidWorkerContractRequestDetail> = {
    service: 'NewTerminateMasjidWorkerContract',
    entityName: 'qz_t_masjidworkercontract',
    client: inject(TerminateMasjidWorkerContractClient),
    titles: { new: 'forms.headers.newTerminateContract', ...submittedTitles('forms.headers.newTerminateContract') },
    accountMapping: donorMapping,
    definitions: { new: definition },
  };
}

export const NewTerminateMasjidWorkerContractPageModule: Routes = [
  { path: '', component: NewTerminateMasjidWorkerContractPage },
];
