import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { from } from 'rxjs';
import { DocumentsClient } from '../../../api/documents';
import {
  NewMasjidWorkerContractAttachmentsRequest,
  NewMasjidWorkerContractClient,
  NewMasjidWorkerContractRequestDetail,
} from '../../../api/new-masjid-worker-contract';
import { CreateResult, UpdateResult } from '../../../api/shared';
import { chosen, Model } from '../../../forms/definition';
import { AttachmentEntry, isCarriedOver } from '../../../forms/form.service';
import { donor } from '../worker-contract/parties.definition';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { WorkerContractPage } from '../worker-contract/worker-contract-page';
import { CONTRACT, definition } from './new-masjid-worker-contracts.definition';

const AWAITS_SIGNATURE = 266990005;
const NOTES = 'forms.notifications.get';

/**
 * A donor asks for a contract with a worker of his mosque. Once the department has prepared it, he opens the request
 * again, signs the contract and puts it in the place of the unsigned one.
 */
@Component({
  selector: 'app-new-masjid-worker-contracts',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewMasjidWorkerContractsPage extends WorkerContractPage<NewMasjidWorkerContractRequestDetail> {
  private readonly contracts = inject(NewMasjidWorkerContractClient);
  private readonly attachments = inject(DocumentsClient);

  override readonly request: RequestDeclaration<NewMasjidWorkerContractRequestDetail> = {
    service: 'NewMasjidWorkerContracts',
    entityName: 'qz_newmasjidworkercontract',
    client: this.contracts,
    titles: { new: 'forms.headers.newMasjidWorkerContract', ...sent('forms.headers.newMasjidWorkerContract') },
    onlyNewFiles: true,
    account: donor,
    definitions: { new: definition },
    awaits: ({ statusReason, documents }) => chosen(statusReason, AWAITS_SIGNATURE) && !!documents,
  };

  private isSigning(): boolean {
    return this.mode() === 'completion';
  }

  private get contract(): AttachmentEntry[] {
    return this.model()[CONTRACT];
  }

  /** The donor is told how to sign before he sees the contract. */
  protected override async open(request: NewMasjidWorkerContractRequestDetail) {
    const isOver = this.mode() === 'preview' || this.isReturned(request) === false;
    if (isOver && this.request.awaits!(request))
      await this.ask(from(this.dialogs.message(`${NOTES}.noteMessageTitle`, `${NOTES}.noteMessageDetails`)));
    super.open(request);
  }

  /** The one open field tells itself what it lacks. */
  protected override tellsMissing() {
    return !this.isSigning();
  }

  protected override objection() {
    return this.isSigning() && this.contract.length > 1 ? 'forms.validations.enterOneAttachmentOnly' : undefined;
  }

  protected override async confirm() {
    const isUnsigned = this.isSigning() && isCarriedOver(this.contract[0]);
    if (isUnsigned) this.dialogs.message(`${NOTES}.errorMessageTitle`, `${NOTES}.noteMessageDetails`, { error: true });
    return !isUnsigned;
  }

  protected override send(body: Model) {
    return this.isSigning()
      ? this.contracts.updateAttachement(this.number, new NewMasjidWorkerContractAttachmentsRequest(body))
      : super.send(body);
  }

  /** The signed contract replaces the unsigned one, whether or not the page is still open. */
  protected override finish(answer: CreateResult | UpdateResult) {
    const unsigned = this.isSigning() && this.stored()?.documents?.[CONTRACT]?.[0]?.id;
    if (unsigned) this.attachments.deleteAttachment(unsigned).subscribe({ error: () => undefined });
    return super.finish(answer);
  }
}

export const NewMasjidWorkerContractsPageModule: Routes = [{ path: '', component: NewMasjidWorkerContractsPage }];
