import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { CancelIslamicInstitutionEventClient } from '../../../api/cancel-islamic-institution-event';
import {
  IslamicInstitutionEventEstablishmentClient,
  IslamicInstitutionEventEstablishmentRequestDetail,
} from '../../../api/islamic-institution-event-establishment';
import { CancellationPage, cancellationForm, titled } from '../../request-form/cancellation-page';
import { cancelled, notApproved, renewed, RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { permit } from '../new-islamic-foundation-holding-an-religious-event-memorization-center/new-islamic-foundation-holding-an-religious-event-memorization-center.definition';

/** An institute or centre cancels a religious event. */
@Component({
  selector: 'app-cancel-islamic-foundation-holding-an-religious-event-memorization-center',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPage extends CancellationPage<IslamicInstitutionEventEstablishmentRequestDetail> {
  protected override readonly cancellations = inject(CancelIslamicInstitutionEventClient);

  override readonly searchButton = 'forms.buttons.submit.label';
  protected override readonly subject = 'activitySubject';

  override readonly request: RequestDeclaration<IslamicInstitutionEventEstablishmentRequestDetail> = {
    service: 'CancelIslamicInstituteHoldingAnReligiousEventMemorizationCenter',
    entityName: 'qz_rip_event_islamicinstitute',
    client: inject(IslamicInstitutionEventEstablishmentClient),
    termsAndConditions: { audience: '4', group: '15', card: '0' },
    titles: titled('forms.headers.islamicFoundationHoldingReligiousEventCancel'),
    definitions: { new: () => cancellationForm(permit()) },
    actionNeeded: 3,
    refusals: [notApproved, cancelled, renewed],
  };

  protected override tellsMissing() {
    return false;
  }
}

export const CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: Routes = [
  { path: '', component: CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPage },
];
