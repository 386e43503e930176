import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  NewMasjidWorkerContractAttachmentsRequest,
  NewMasjidWorkerContractClient,
  NewMasjidWorkerContractRequestDetail,
} from '../../../api/new-masjid-worker-contract';
import { CreateResult, UpdateResult } from '../../../api/shared';
import { isOptionSelected, Model } from '../../../forms/form-definition';
import { AttachmentEntry, isPreviousAttachment } from '../../../forms/form.service';
import { donorMapping } from '../worker-contract/parties.definition';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { WorkerContractPage } from '../worker-contract/worker-contract-page';
import { CONTRACT, definition } from './new-masjid-worker-contracts.definition';

const AWAITS_SIGNATURE = 266990005;
const MESSAGES = 'forms.notifications.get';

/**
 * Page where a donor requests a contract with a mosque worker. When the department has prepared the contract, the donor
 * uploads the signed contract here.
 */
@Component({
  selector: 'app-new-masjid-worker-contracts',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewMasjidWorkerContractsPage extends WorkerContractPage<NewMasjidWorkerContractRequestDetail> {
  private readonly contractClient = inject(NewMasjidWorkerContractClient);

  override readonly config: RequestConfig<NewMasjidWorkerContractRequestDetail> = {
    service: 'NewMasjidWorkerContracts',
    entityName: 'qz_newmasjidworkercontract',
    client: this.contractClient,
    titles: {
      new: 'forms.headers.newMasjidWorkerContract',
      ...submittedTitles('forms.headers.newMasjidWorkerContract'),
    },
    omitsPreviousDocuments: true,
    accountMapping: donorMapping,
    definitions: { new: definition },
    needsCompletion: ({ statusReason, documents }) => isOptionSelected(statusReason, AWAITS_SIGNATURE) && !!documents,
  };

  /** Whether the user still has to upload the signed contract. */
  private mustUploadSignedContract(): boolean {
    return this.mode() === 'completion';
  }

  private get contractFiles(): AttachmentEntry[] {
    return this.model()[CONTRACT];
  }

  /** Shows the form. If the contract is not signed yet, first explains to the user how to sign it. */
  protected override async showForm() {
    if (this.mustUploadSignedContract())
      await this.dialogs.showMessage(`${MESSAGES}.noteMessageTitle`, `${MESSAGES}.noteMessageDetails`);
    super.showForm();
  }

  /** Hides the message about missing fields if the user only has to upload the signed contract. */
  protected override shouldShowMissingFieldsMessage() {
    return !this.mustUploadSignedContract();
  }

  /** Returns an error if the user has added the signed contract without removing the unsigned one. */
  protected override findSubmitError() {
    const hasSeveralContracts = this.mustUploadSignedContract() && this.contractFiles.length > 1;
    return hasSeveralContracts ? { messageKey: 'forms.validations.enterOneAttachmentOnly' } : undefined;
  }

  /** Prevents the submit if the user has not uploaded the signed contract. */
  protected override async confirmSubmit() {
    const isContractUnsigned = this.mustUploadSignedContract() && isPreviousAttachment(this.contractFiles[0]);
    if (!isContractUnsigned) return true;
    this.dialogs.showMessage(`${MESSAGES}.errorMessageTitle`, `${MESSAGES}.noteMessageDetails`, { error: true });
    return false;
  }

  protected override submitRequestBody(requestBody: Model) {
    if (!this.mustUploadSignedContract()) return super.submitRequestBody(requestBody);
    const attachments = new NewMasjidWorkerContractAttachmentsRequest(requestBody);
    return this.contractClient.updateAttachement(this.requestNumber, attachments);
  }

  protected override showSubmitSuccess(result: CreateResult | UpdateResult) {
    if (this.mustUploadSignedContract()) this.deleteUnsignedContract();
    return super.showSubmitSuccess(result);
  }

  /**
   * Deletes the unsigned contract after the user has uploaded the signed one. The API call continues even if the user
   * leaves the page.
   */
  private deleteUnsignedContract() {
    const fileId = this.storedRequest()?.documents?.[CONTRACT]?.[0]?.id;
    if (!fileId) return;
    this.documentsClient.deleteAttachment(fileId).subscribe({ error: () => undefined });
  }
}

export const NewMasjidWorkerContractsPageModule: Routes = [{ path: '', component: NewMasjidWorkerContractsPage }];
