import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { RequestToCancelAPermitToHoldACharitableClient } from '../../../api/request-to-cancel-a-permit-to-hold-a-charitable';
import {
  RequestToIssueNewPermitHoldCharityEventClient,
  RequestToIssueNewPermitHoldCharityEventRequestDetail,
} from '../../../api/request-to-issue-new-permit-hold-charity-event';
import { FormDefinition, isPreview, longText, Model, mustContainLetter, row } from '../../../forms/form-definition';
import { markAsNewAttachments } from '../../attachment-status';
import { CancellationPage, cancellationTitles } from '../../request-form/cancellation-page';
import { alreadyCancelled, RequestConfig } from '../../request-form/request-config';
import { getFileFields } from '../../request-form/request-data';
import { RequestFormComponent } from '../../request-form/request-form.component';
import {
  applicantFields,
  applicantMapping,
  attachmentFields,
  beneficiaryFields,
  eventFields,
  financeFields,
  organizerFields,
} from '../new-holding-a-charitable-event/new-holding-a-charitable-event.definition';

type CharityEvent = RequestToIssueNewPermitHoldCharityEventRequestDetail;

const definition = (): FormDefinition => [
  row([applicantFields(), financeFields(), organizerFields(), beneficiaryFields(), eventFields(), attachmentFields()], {
    disabled: () => true,
  }),
  row([
    longText('reasonForCancellation', 'forms.labels.cancellationReason', { ...mustContainLetter, disabled: isPreview }),
  ]),
];

/** Page where a charity cancels the permit for a charity event. */
@Component({
  selector: 'app-cancel-charitable-event',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelCharitableEventPage extends CancellationPage<CharityEvent> {
  protected override readonly cancellationClient = inject(RequestToCancelAPermitToHoldACharitableClient);

  protected override readonly subjectField = 'eventName';

  override readonly config: RequestConfig<CharityEvent> = {
    service: 'CancelCharitableEvent',
    entityName: 'qz_requesttoholdacharitableevent',
    client: inject(RequestToIssueNewPermitHoldCharityEventClient),
    titles: cancellationTitles('forms.headers.cancelEvent'),
    accountMapping: applicantMapping,
    definitions: { new: definition },
    actionNeeded: 3,
    blockingErrors: [
      { appliesTo: ({ canUpdate }) => canUpdate === false, message: 'errorLicenseExpired' },
      { ...alreadyCancelled, modes: ['cancel', 'correction'] },
    ],
  };

  /**
   * Creates the request body from all data of the event. Marks the event's files as new, so that the request submits
   * them.
   */
  protected override createRequestBody(charityEvent: Model): Model {
    const requestBody = { ...charityEvent };
    for (const { key } of getFileFields(this.fields())) requestBody[key] = markAsNewAttachments(charityEvent[key]);
    return requestBody;
  }

  /** Submits every cancellation as a new request, also a corrected cancellation. */
  protected override submitRequestBody(requestBody: Model) {
    return this.cancellationClient.createOrModifyOrRenewRequest(requestBody);
  }
}

export const CancelCharitableEventPageModule: Routes = [{ path: '', component: CancelCharitableEventPage }];
