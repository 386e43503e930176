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
import { getCellText } from './row-list';

const SUBMIT_MESSAGES = 'forms.notifications.submit';

/** Takes cancellations: as the end of a permit, or as requests of their own. Some tell whether one is on file. */
type CancellationClient = (SubmitClient | { cancelRequest(body: unknown): Observable<CreateResult | null> }) & {
  getIsCancelApproved?(id: string): Observable<CancelApproval | null>;
};

/** The titles of a page that has the same one in every mode. */
export const cancellationTitles = (title: string) => ({ cancel: title, ...submittedTitles(title) });

/** What the permit says, locked, and the reason for its end. */
export const cancellationForm = (permit: FormField[]): FormDefinition => [
  row(permit, { disabled: () => true }),
  row([divider(), longText('cancellationReason', 'forms.labels.cancellationReason', { disabled: isPreview })]),
];

/**
 * A page that ends a permit: it asks for the permit's number, shows the permit locked, and sends the reason after a
 * last question. Its `client` belongs to the controller that issued the permit, `cancellations` mostly to another one.
 */
@Directive()
export abstract class CancellationPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  protected abstract readonly cancellationClient: CancellationClient;

  protected override readonly defaultMode: RequestMode = 'cancel';
  protected override readonly successTitle: string = 'submitSuccessMessageTitle';
  protected readonly confirmMessage: string = 'cancelConfirmationMessageDetails';

  /** The member that names whom or what the permit is for. */
  protected readonly subjectField: string & keyof Stored = 'permitNumber';

  protected override hasNumberField() {
    return true;
  }

  /** A cancellation is read back with the permit that it ends: nothing tells its own state. */
  protected override getStatusLabel() {
    return undefined;
  }

  /** Nor does anything tell who has sent it. */
  protected override getSenderId() {
    return undefined;
  }

  /** What the permit says stays as it is. */
  protected override getAccountFields() {
    return [];
  }

  protected override loadStoredRequest(number: string, numberType: 'request' | 'permit') {
    const { client } = this.config;
    if (numberType === 'permit' && client.getRequestByRequestOrPermitNumberfoCancelForm)
      return client.getRequestByRequestOrPermitNumberfoCancelForm(number, numberType);
    return super.loadStoredRequest(number, numberType);
  }

  /** Whoever ends a permit reads first what that is. */
  protected override focusNextField() {
    if (this.phase() === 'form') this.pageFocus.focusHeading();
    else super.focusNextField();
  }

  /** Shows the permit search again, so that the user can retry. */
  protected override handleLoadError(error: RequestError) {
    this.showPermitSearch(this.requestNumber);
    return error;
  }

  /** Blocks a second cancellation while the first one waits for approval. Corrections of a cancellation are allowed. */
  protected override loadBlockingError({ id }: Stored): Observable<RequestError | undefined> {
    const { cancellationClient } = this;
    if (this.mode() !== 'cancel' || !cancellationClient.getIsCancelApproved) return of(undefined);
    return cancellationClient.getIsCancelApproved(id!).pipe(
      map((approval) => {
        const isPending = approval?.isFound && !approval.isCancelApproved;
        return isPending ? cancellationPending : undefined;
      }),
    );
  }

  protected override sendRequest(body: Model) {
    const { cancellationClient } = this;
    if ('cancelRequest' in cancellationClient) return cancellationClient.cancelRequest(body);
    return super.sendRequest(body, cancellationClient);
  }

  protected override async confirmSubmit() {
    const { [this.subjectField]: subject, permitNumber } = this.model();
    const result = await this.dialogs.showMessage(
      `${SUBMIT_MESSAGES}.cancelConfirmationMessageTitle`,
      `${SUBMIT_MESSAGES}.${this.confirmMessage}`,
      { confirm: true, subject: getCellText(subject) || permitNumber },
    );
    return result === 'onConfirm';
  }
}
