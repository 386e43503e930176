import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountOrContactInfo } from '../../../api/auth';
import { RequestToCancelAPermitToHoldACharitableClient } from '../../../api/request-to-cancel-a-permit-to-hold-a-charitable';
import {
  RequestToIssueNewPermitHoldCharityEventClient,
  RequestToIssueNewPermitHoldCharityEventRequestDetail,
} from '../../../api/request-to-issue-new-permit-hold-charity-event';
import { Definition, inPreview, letters, longText, Model, row } from '../../../forms/definition';
import { CancellationPage, titled } from '../../request-form/cancellation-page';
import { cancelled, RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import {
  applicant,
  applicantData,
  attachments,
  beneficiary,
  event,
  eventFiles,
  eventLists,
  money,
  organizer,
} from '../new-holding-a-charitable-event/new-holding-a-charitable-event.definition';

type CharityEvent = RequestToIssueNewPermitHoldCharityEventRequestDetail;

const definition = (): Definition => [
  row([applicant(), money(), organizer(), beneficiary(), event(), attachments()], { disabled: () => true }),
  row([longText('reasonForCancellation', 'forms.labels.cancellationReason', { ...letters, disabled: inPreview })]),
];

/** A charity calls off an event for which it holds a permit. */
@Component({
  selector: 'app-cancel-charitable-event',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelCharitableEventPage extends CancellationPage<CharityEvent> {
  private readonly cancellations = inject(RequestToCancelAPermitToHoldACharitableClient);

  override readonly request: RequestDeclaration<CharityEvent> = {
    service: 'CancelCharitableEvent',
    entityName: 'qz_requesttoholdacharitableevent',
    client: inject(RequestToIssueNewPermitHoldCharityEventClient),
    titles: titled('forms.headers.cancelEvent'),
    definitions: { new: definition },
    lists: eventLists,
    actionNeeded: 3,
    refusals: [
      { when: ({ canUpdate }) => canUpdate === false, message: 'errorLicenseExpired', modes: ['cancel'] },
      { ...cancelled, modes: undefined },
    ],
  };

  protected override prefill(account: AccountOrContactInfo): Model {
    return account.loggedInUser ? applicantData(account) : {};
  }

  /** The files of the event are shown, and go along as they are. */
  protected override fromStored(stored: CharityEvent): Model {
    const files = (kind: string) => this.filesOf(stored, kind).map((file) => ({ ...file, uploaded: false }));
    return Object.fromEntries(eventFiles.slice(0, -1).map((kind) => [kind, files(kind)]));
  }

  protected override onFile(id: string) {
    return this.cancellations.getIsCancelApproved(id);
  }

  /** A corrected cancellation is a new one. */
  protected override send(body: Model) {
    return this.cancellations.createOrModifyOrRenewRequest(body);
  }
}

export const CancelCharitableEventPageModule: Routes = [{ path: '', component: CancelCharitableEventPage }];
