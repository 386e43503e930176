import { Directive } from '@angular/core';
import { map, Observable, of } from 'rxjs';
import { CancelApproval, CreateResult } from '../../api/shared';
import { Definition, FormField, inPreview, longText, Model, row, rule } from '../../forms/definition';
import { cancelling, Mode, SendingClient, sent, StoredRequest } from './request-declaration';
import { RequestPage } from './request-page';
import { cellText } from './row-list';

const SUBMIT = 'forms.notifications.submit';

/** Takes cancellations: as the end of a permit, or as requests of their own. Some tell whether one is on file. */
type CancellingClient = (SendingClient | { cancelRequest(body: unknown): Observable<CreateResult | null> }) & {
  getIsCancelApproved?(id: string): Observable<CancelApproval | null>;
};

/** The titles of a page that has the same one in every mode. */
export const titled = (title: string) => ({ cancel: title, ...sent(title) });

/** What the permit says, locked, and the reason for its end. */
export const cancellationForm = (permit: FormField[]): Definition => [
  row(permit, { disabled: () => true }),
  row([rule(), longText('cancellationReason', 'forms.labels.cancellationReason', { disabled: inPreview })]),
];

/**
 * A page that ends a permit: it asks for the permit's number, shows the permit locked, and sends the reason after a
 * last question. Its `client` belongs to the controller that issued the permit, `cancellations` mostly to another one.
 */
@Directive()
export abstract class CancellationPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  protected abstract readonly cancellations: CancellingClient;

  protected override readonly firstMode: Mode = 'cancel';
  protected override readonly successTitle: string = 'submitSuccessMessageTitle';
  protected readonly question: string = 'cancelConfirmationMessageDetails';

  /** The member that names whom or what the permit is for. */
  protected readonly subject: string & keyof Stored = 'permitNumber';

  protected override showsNumber() {
    return true;
  }

  /** A cancellation is read back with the permit that it ends: nothing tells its own state. */
  protected override progressOf() {
    return undefined;
  }

  /** Nor does anything tell who has sent it. */
  protected override senderIn() {
    return undefined;
  }

  /** What the permit says stays as it is. */
  protected override accountFields() {
    return [];
  }

  protected override read(number: string, kind: 'request' | 'permit') {
    const { client } = this.request;
    return kind === 'permit' && client.getRequestByRequestOrPermitNumberfoCancelForm
      ? client.getRequestByRequestOrPermitNumberfoCancelForm(number, kind)
      : super.read(number, kind);
  }

  /** Whoever ends a permit reads first what that is. */
  protected override leadOn() {
    if (this.phase() === 'form') this.heading.speak();
    else super.leadOn();
  }

  /** The permit can be looked for again. */
  protected override drawUnread() {
    this.drawSearch(this.number);
  }

  /** A permit whose cancellation still waits for its approval cannot be cancelled again. Who corrects that one may. */
  protected override check({ id }: Stored) {
    const onFile = this.mode() === 'cancel' && this.cancellations.getIsCancelApproved?.(id!);
    return onFile
      ? onFile.pipe(map((answer) => (answer?.isFound && !answer.isCancelApproved ? cancelling : undefined)))
      : of(undefined);
  }

  protected override send(body: Model) {
    const { cancellations } = this;
    return 'cancelRequest' in cancellations ? cancellations.cancelRequest(body) : super.send(body, cancellations);
  }

  protected override async confirm() {
    const { [this.subject]: subject, permitNumber } = this.model();
    const answer = await this.dialogs.message(
      `${SUBMIT}.cancelConfirmationMessageTitle`,
      `${SUBMIT}.${this.question}`,
      { confirm: true, subject: cellText(subject) || permitNumber },
    );
    return answer === 'onConfirm';
  }
}
