import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map } from 'rxjs';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  EstablishReligiousActivityClient,
  EstablishReligiousActivityRequestDetail,
} from '../../../api/establish-religious-activity';
import { mosques } from '../../request-form/event-fields';
import { EventPage } from '../../request-form/event-page';
import { cancelled, renewed, RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { definition, PREVIOUS_PERMIT } from './new-official-parties-holding-an-religious-event.definition';

/** An official party asks for the permit to hold a religious activity, and renews or changes it. */
@Component({
  selector: 'app-new-official-parties-holding-an-religious-event',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewOfficialPartiesHoldingAnReligiousEventPage extends EventPage<EstablishReligiousActivityRequestDetail> {
  override readonly request: RequestDeclaration<EstablishReligiousActivityRequestDetail> = {
    service: 'NewOfficialPartiesHoldingAnReligiousEvent',
    followUps: {
      renew: 'RenewOfficialPartiesHoldingAnReligiousEvent',
      modify: 'ModifyOfficialPartiesHoldingAnReligiousEvent',
    },
    entityName: 'qz_rip_religiousactivity',
    books: true,
    client: inject(EstablishReligiousActivityClient),
    termsAndConditions: { audience: '2', group: '13', card: '0' },
    titles: {
      new: 'forms.headers.officialPartiesNewHoldingAnReligiousEvent',
      renew: 'forms.headers.officialPartiesRenewHoldingAnReligiousEvent',
      modify: 'forms.headers.officialPartiesModifyHoldingAnReligiousEvent',
      ...sent('forms.headers.officialPartiesHoldingAnReligiousEvent'),
    },
    slugs: { renew: 'renew-event', modify: 'modify-event-information' },
    account: {
      email: 'emailAddress',
      phoneNumber: 'loggedInUser.mobileNumber',
      requestProvider: 'organization.fullName',
    },
    definitions: { new: () => definition(() => this.checkMosque()) },
    actionNeeded: { new: '1', renew: '2', modify: '4', correction: '2' },
    refusals: [renewed, cancelled],
  };

  protected override everyMosque() {
    return this.choiceLists.load({ mosques }).pipe(map((lists) => lists['mosques']));
  }

  /** A stored activity names its own applicant. */
  protected override prefill(account: AccountOrContactInfo) {
    return account.loggedInUser && !this.stored() ? super.prefill(account) : {};
  }

  /**
   * The files of a returned request stay with it: its correction sends only new ones. The copy of the permit before the
   * one that is renewed serves nobody any more.
   */
  protected override filesOf(stored: EstablishReligiousActivityRequestDetail | undefined, kind: string) {
    if (kind === PREVIOUS_PERMIT) return [];
    return super.filesOf(stored, kind).map((entry) => ({ ...entry, uploaded: true }));
  }
}

export const NewOfficialPartiesHoldingAnReligiousEventPageModule: Routes = [
  { path: '', component: NewOfficialPartiesHoldingAnReligiousEventPage },
];
