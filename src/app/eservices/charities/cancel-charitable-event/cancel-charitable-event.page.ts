import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { RequestToCancelAPermitToHoldACharitableClient } from '../../../api/request-to-cancel-a-permit-to-hold-a-charitable';
import {
  RequestToIssueNewPermitHoldCharityEventClient,
  RequestToIssueNewPermitHoldCharityEventRequestDetail,
} from '../../../api/request-to-issue-new-permit-hold-charity-event';
import { Definition, inPreview, letters, longText, Model, row } from '../../../forms/definition';
import { AttachmentEntry } from '../../../forms/form.service';
import { CancellationPage, titled } from '../../request-form/cancellation-page';
import { cancelled, RequestDeclaration } from '../../request-form/request-declaration';
import { fileFieldsOf } from '../../request-form/request-data';
import { RequestFormComponent } from '../../request-form/request-form.component';
import {
  applicant,
  applicantData,
  attachments,
  beneficiary,
  event,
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
  protected override readonly cancellations = inject(RequestToCancelAPermitToHoldACharitableClient);

  protected override readonly subject = 'eventName';

  override readonly request: RequestDeclaration<CharityEvent> = {
    service: 'CancelCharitableEvent',
    entityName: 'qz_requesttoholdacharitableevent',
    client: inject(RequestToIssueNewPermitHoldCharityEventClient),
    titles: titled('forms.headers.cancelEvent'),
    account: applicantData,
    definitions: { new: definition },
    actionNeeded: 3,
    refusals: [
      { when: ({ canUpdate }) => canUpdate === false, message: 'errorLicenseExpired' },
      { ...cancelled, modes: ['cancel', 'correction'] },
    ],
  };

  /** The event goes along as it is shown, with its files. */
  protected override bodyOf(event: Model): Model {
    const files = (kind: string) => event[kind].map((file: AttachmentEntry) => ({ ...file, uploaded: false }));
    return { ...event, ...Object.fromEntries(fileFieldsOf(this.fields()).map(({ key }) => [key, files(key)])) };
  }

  /** A corrected cancellation is a new one. */
  protected override send(body: Model) {
    return this.cancellations.createOrModifyOrRenewRequest(body);
  }
}

export const CancelCharitableEventPageModule: Routes = [{ path: '', component: CancelCharitableEventPage }];
