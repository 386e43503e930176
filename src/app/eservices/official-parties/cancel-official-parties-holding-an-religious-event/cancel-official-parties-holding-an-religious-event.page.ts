import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { CancelReligiousActivityClient } from '../../../api/cancel-religious-activity';
import {
  EstablishReligiousActivityClient,
  EstablishReligiousActivityRequestDetail,
} from '../../../api/establish-religious-activity';
import { CancellationPage, cancellationForm, titled } from '../../request-form/cancellation-page';
import { cancelled, renewed, RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { permit } from '../new-official-parties-holding-an-religious-event/new-official-parties-holding-an-religious-event.definition';

/** An official party cancels a religious activity. */
@Component({
  selector: 'app-cancel-official-parties-holding-an-religious-event',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelOfficialPartiesHoldingAnReligiousEventPage extends CancellationPage<EstablishReligiousActivityRequestDetail> {
  protected override readonly cancellations = inject(CancelReligiousActivityClient);

  protected override readonly subject = 'activityTitle';

  override readonly request: RequestDeclaration<EstablishReligiousActivityRequestDetail> = {
    service: 'CnacelOfficialPartiesHoldingAnReligiousEvent',
    entityName: 'qz_rip_religiousactivity',
    client: inject(EstablishReligiousActivityClient),
    titles: titled('forms.headers.officialPartiesCancelHoldingAnReligiousEvent'),
    definitions: { new: () => cancellationForm(permit()) },
    actionNeeded: 3,
    refusals: [cancelled, renewed],
  };
}

export const CancelOfficialPartiesHoldingAnReligiousEventPageModule: Routes = [
  { path: '', component: CancelOfficialPartiesHoldingAnReligiousEventPage },
];
