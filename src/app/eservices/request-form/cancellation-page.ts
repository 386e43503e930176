import { Directive } from '@angular/core';
import { map, Observable, of } from 'rxjs';
import { CancelApproval } from '../../api/shared';
import { Mode, StoredRequest } from './request-declaration';
import { RequestPage } from './request-page';

const SUBMIT = 'forms.notifications.submit';

/**
 * A page that ends a permit: it asks for the permit's number, shows the permit locked, and sends the reason after a
 * last question.
 */
@Directive()
export abstract class CancellationPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  protected override readonly firstMode: Mode = 'cancel';
  protected override readonly successTitle: string = 'submitSuccessMessageTitle';
  protected readonly question: string = 'cancelConfirmationMessageDetails';

  /** The cancellation that is on file for a permit, where the back office tells. */
  protected onFile(_id: string): Observable<CancelApproval | null> {
    return of(null);
  }

  /** A permit whose cancellation still waits for its approval cannot be cancelled again. */
  protected override check({ id }: Stored) {
    return this.onFile(id!).pipe(
      map((answer) => (answer?.isFound && !answer.isCancelApproved ? 'errorMessageNotApproved' : undefined)),
    );
  }

  protected override async confirm() {
    const answer = await this.dialogs.message(
      `${SUBMIT}.cancelConfirmationMessageTitle`,
      `${SUBMIT}.${this.question}`,
      { confirm: true },
    );
    return answer === 'onConfirm';
  }
}
