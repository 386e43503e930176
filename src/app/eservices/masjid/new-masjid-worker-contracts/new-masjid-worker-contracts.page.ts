import { Component, computed, effect, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { from } from 'rxjs';
import { DocumentsClient } from '../../../api/documents';
import {
  NewMasjidWorkerContractAttachmentsRequest,
  NewMasjidWorkerContractClient,
  NewMasjidWorkerContractRequestDetail,
} from '../../../api/new-masjid-worker-contract';
import { CreateResult, UpdateResult } from '../../../api/shared';
import { optionSet } from '../../../forms/choice-lists.service';
import { chosen, Model } from '../../../forms/definition';
import { AttachmentEntry } from '../../../forms/form.service';
import { RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { partyLists, partyValues, WorkerContractPage } from '../worker-contract/worker-contract-page';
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
    titles: {
      new: 'forms.headers.newMasjidWorkerContract',
      preview: 'forms.headers.newMasjidWorkerContract',
      correction: 'forms.headers.newMasjidWorkerContract',
    },
    definitions: { new: definition },
    lists: { ...partyLists, requestType: optionSet('Request type') },
    files: ['mosquesponsorshipdocument', 'testresult', 'administrativeinterviewsform'],
    body: { values: partyValues, dates: ['mosqueJoiningDate'], newFilesOnly: true },
  };

  private readonly isSigning = computed(() => this.awaitsSignature(this.stored()));

  constructor() {
    super();
    effect(() => {
      if (this.phase() === 'form' && this.isSigning()) this.leadTo(CONTRACT);
    });
  }

  protected override shape(body: Model) {
    const documents = this.isSigning() ? this.contract.map(({ guid }) => guid) : body['documents'];
    return { ...body, documents };
  }

  // --- signing

  private awaitsSignature(request?: NewMasjidWorkerContractRequestDetail): boolean {
    return this.mode() === 'preview' && chosen(request?.statusReason, AWAITS_SIGNATURE) && !!request?.documents;
  }

  private get contract(): AttachmentEntry[] {
    return this.model()[CONTRACT];
  }

  /** The donor is told how to sign before he sees the contract. */
  protected override async open(request: NewMasjidWorkerContractRequestDetail) {
    if (this.awaitsSignature(request))
      await this.ask(from(this.dialogs.message(`${NOTES}.noteMessageTitle`, `${NOTES}.noteMessageDetails`)));
    super.open(request);
  }

  protected override stateOf() {
    return { ...super.stateOf(), resignNewContract: this.isSigning() };
  }

  protected override fromStored(request: NewMasjidWorkerContractRequestDetail): Model {
    return this.isSigning() ? { [CONTRACT]: this.filesOf(request, CONTRACT) } : {};
  }

  override canSend() {
    return super.canSend() || this.isSigning();
  }

  /** The one open field tells itself what it lacks. */
  override async submit() {
    await super.submit();
    if (this.isSigning()) this.submitted.set(false);
  }

  protected override objection() {
    if (!this.isSigning()) return undefined;
    if (this.contract.some(({ guid }) => !guid)) return 'forms.notifications.attachment.errorMessageTitle';
    return this.contract.length > 1 ? 'forms.validations.enterOneAttachmentOnly' : undefined;
  }

  protected override async confirm() {
    const isUnsigned = this.isSigning() && this.contract[0].uploaded;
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
