import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { CancelIslamicInstitutionEventClient } from '../../../api/cancel-islamic-institution-event';
import {
  IslamicInstitutionEventEstablishmentClient,
  IslamicInstitutionEventEstablishmentRequestDetail,
} from '../../../api/islamic-institution-event-establishment';
import { cancellationForm, CancellationPage, cancellationTitles } from '../../request-form/cancellation-page';
import { alreadyCancelled, alreadyRenewed, notApproved, RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { permitFields } from '../new-islamic-foundation-holding-an-religious-event-memorization-center/new-islamic-foundation-holding-an-religious-event-memorization-center.definition';

/** Page where an Islamic institute or memorization centre cancels the permit for a religious event. */
@Component({
  selector: 'app-cancel-islamic-foundation-holding-an-religious-event-memorization-center',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPage extends CancellationPage<IslamicInstitutionEventEstablishmentRequestDetail> {
  protected override readonly cancellationClient = inject(CancelIslamicInstitutionEventClient);

  override readonly searchLabel = 'forms.buttons.submit.label';
  protected override readonly subjectField = 'activitySubject';

  override readonly config: RequestConfig<IslamicInstitutionEventEstablishmentRequestDetail> = {
    service: 'CancelIslamicInstituteHoldingAnReligiousEventMemorizationCenter',
    entityName: 'qz_rip_event_islamicinstitute',
    client: inject(IslamicInstitutionEventEstablishmentClient),
    termsAndConditions: { audience: '4', group: '15', card: '0' },
    titles: cancellationTitles('forms.headers.islamicFoundationHoldingReligiousEventCancel'),
    definitions: { new: () => cancellationForm(permitFields()) },
    actionNeeded: 3,
    blockingErrors: [notApproved, alreadyCancelled, alreadyRenewed],
  };

  protected override shouldShowMissingFieldsMessage() {
    return false;
  }
}

export const CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: Routes = [
  { path: '', component: CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPage },
];
