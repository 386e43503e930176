import { Directive } from '@angular/core';
import { map, Observable, of } from 'rxjs';
import { CancelApproval, CreateResult } from '../../api/shared';
import { divider, FormDefinition, FormField, isPreview, longText, Model, row } from '../../forms/form-definition';
import {
  cancellationPending,
  RequestError,
  RequestMode,
  StoredRequest,
  SubmitClient,
  submittedTitles,
} from './request-config';
import { RequestPage } from './request-page';
import { getDisplayText } from './row-list';

const SUBMIT_MESSAGES = 'forms.notifications.submit';

/**
 * API client that submits the cancellation of a permit. Some clients can also check whether a cancellation already
 * waits for approval.
 */
type CancellationClient = (SubmitClient | { cancelRequest(body: unknown): Observable<CreateResult | null> }) & {
  getIsCancelApproved?(id: string): Observable<CancelApproval | null>;
};

/** Returns the same page title for submitting, viewing and correcting a cancellation. */
export const cancellationTitles = (title: string) => ({ cancel: title, ...submittedTitles(title) });

/** Creates the form that cancels a permit. It shows the permit in disabled fields and asks for a reason. */
export const cancellationForm = (permit: FormField[]): FormDefinition => [
  row(permit, { disabled: () => true }),
  row([divider(), longText('cancellationReason', 'forms.labels.cancellationReason', { disabled: isPreview })]),
];

/**
 * Base class of pages that cancel a permit. The user searches for the permit, enters a reason and confirms the
 * cancellation.
 *
 * `config.client` loads the permit, and `cancellationClient` submits the cancellation.
 */
@Directive()
export abstract class CancellationPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  protected abstract readonly cancellationClient: CancellationClient;

  protected override readonly defaultMode: RequestMode = 'cancel';
  protected override readonly successTitle: string = 'submitSuccessMessageTitle';
  protected readonly confirmMessage: string = 'cancelConfirmationMessageDetails';

  /** Property of the permit that the confirmation dialog shows, such as the permit number or the owner's name. */
  protected readonly subjectField: string & keyof Stored = 'permitNumber';

  /** Returns false, because the user selects no options, and the permit contains the names of its own. */
  protected override needsOptionLists() {
    return false;
  }

  protected override hasPermitNumberField() {
    return true;
  }

  /** Returns no status, because the record contains the status of the permit, not of its cancellation. */
  protected override getStatusInRecord() {
    return undefined;
  }

  /** Returns no fields, because the form shows the data of the permit and not of the account. */
  protected override getAccountFieldKeys() {
    return [];
  }

  protected override loadStoredRequest(requestOrPermitNumber: string, numberType: 'request' | 'permit') {
    const { client } = this.config;
    if (numberType === 'permit' && client.getRequestByRequestOrPermitNumberfoCancelForm)
      return client.getRequestByRequestOrPermitNumberfoCancelForm(requestOrPermitNumber, numberType);
    return super.loadStoredRequest(requestOrPermitNumber, numberType);
  }

  /** Emits `cancellationPending` if a cancellation of the permit already waits for approval, and otherwise undefined. */
  protected override checkIfChangeIsAllowed(permit: Stored): Observable<RequestError | undefined> {
    const { cancellationClient } = this;
    // In a correction, the cancellation that waits for approval is the returned request itself.
    if (this.mode() === 'correction') return of(undefined);
    // Not every service has this API operation.
    if (!cancellationClient.getIsCancelApproved) return of(undefined);
    return cancellationClient.getIsCancelApproved(permit.id!).pipe(
      map((approval) => {
        const hasCancellation = approval?.isFound;
        const isPending = hasCancellation && !approval.isCancelApproved;
        return isPending ? cancellationPending : undefined;
      }),
    );
  }

  protected override submitRequestBody(requestBody: Model) {
    const { cancellationClient } = this;
    if ('cancelRequest' in cancellationClient) return cancellationClient.cancelRequest(requestBody);
    return super.submitRequestBody(requestBody, cancellationClient);
  }

  /** Asks the user to confirm the cancellation. The dialog shows which permit they cancel. */
  protected override async confirmSubmit() {
    const permit = this.model();
    // The subject can be an option, such as the external charity whose cooperation ends.
    const subject = getDisplayText(permit[this.subjectField]) || permit['permitNumber'];
    const result = await this.dialogs.showMessage(
      `${SUBMIT_MESSAGES}.cancelConfirmationMessageTitle`,
      `${SUBMIT_MESSAGES}.${this.confirmMessage}`,
      { confirm: true, subject },
    );
    return result === 'onConfirm';
  }
}
