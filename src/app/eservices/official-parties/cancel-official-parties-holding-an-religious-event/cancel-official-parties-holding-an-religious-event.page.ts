/*
 * Lets a governmental entity withdraw an event permit through the shared request form. Two clients
 * take part: the one in `config` belongs to the permit, the other to the cancellation. The form
 * wraps the permit's own fields, taken from the definition of the permit page, so a change to
 * those fields shows up here too.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { CancelReligiousActivityClient } from '../../../api/cancel-religious-activity';
import {
  EstablishReligiousActivityClient,
  EstablishReligiousActivityRequestDetail,
} from '../../../api/establish-religious-activity';
import { cancellationForm, CancellationPage, cancellationTitles } from '../../request-form/cancellation-page';
import { alreadyCancelled, alreadyRenewed, RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { permitFields } from '../new-official-parties-holding-an-religious-event/new-official-parties-holding-an-religious-event.definition';

/** Page where a governmental entity cancels the permit for a religious event. */
@Component({
  selector: 'app-cancel-official-parties-holding-an-religious-event',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelOfficialPartiesHoldingAnReligiousEventPage extends CancellationPage<EstablishReligiousActivityRequestDetail> {
  protected override readonly cancellationClient = inject(CancelReligiousActivityClient);

  /**
   * Must match a field key from `permitFields`, where the activity title has this name.
   */
  protected override readonly subjectField = 'activityTitle';

  /**
   * Typed with the permit's detail, since the permit is the record being shown. The arrow function
   * in `definitions` creates the fields when the form asks for them.
   */
  override readonly config: RequestConfig<EstablishReligiousActivityRequestDetail> = {
    service: 'CnacelOfficialPartiesHoldingAnReligiousEvent',
    entityName: 'qz_rip_religiousactivity',
    client: inject(EstablishReligiousActivityClient),
    titles: cancellationTitles('forms.headers.officialPartiesCancelHoldingAnReligiousEvent'),
    definitions: { new: () => cancellationForm(permitFields()) },
    actionNeeded: 3,
    blockingErrors: [alreadyCancelled, alreadyRenewed],
  };
}

export const CancelOfficialPartiesHoldingAnReligiousEventPageModule: Routes = [
  { path: '', component: CancelOfficialPartiesHoldingAnReligiousEventPage },
];
