import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  EstablishReligiousActivityClient,
  EstablishReligiousActivityRequestDetail,
} from '../../../api/establish-religious-activity';
import { markAsStoredAttachments } from '../../attachment-status';
import { EventPage } from '../../request-form/event-page';
import { alreadyCancelled, alreadyRenewed, RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { definition, PREVIOUS_PERMIT } from './new-official-parties-holding-an-religious-event.definition';

/** Page where a governmental entity requests, renews or modifies the permit for a religious event. */
@Component({
  selector: 'app-new-official-parties-holding-an-religious-event',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewOfficialPartiesHoldingAnReligiousEventPage extends EventPage<EstablishReligiousActivityRequestDetail> {
  override readonly config: RequestConfig<EstablishReligiousActivityRequestDetail> = {
    service: 'NewOfficialPartiesHoldingAnReligiousEvent',
    followUpServices: {
      renew: 'RenewOfficialPartiesHoldingAnReligiousEvent',
      modify: 'ModifyOfficialPartiesHoldingAnReligiousEvent',
    },
    entityName: 'qz_rip_religiousactivity',
    isBooking: true,
    client: inject(EstablishReligiousActivityClient),
    termsAndConditions: { audience: '2', group: '13', card: '0' },
    titles: {
      new: 'forms.headers.officialPartiesNewHoldingAnReligiousEvent',
      renew: 'forms.headers.officialPartiesRenewHoldingAnReligiousEvent',
      modify: 'forms.headers.officialPartiesModifyHoldingAnReligiousEvent',
      ...submittedTitles('forms.headers.officialPartiesHoldingAnReligiousEvent'),
    },
    slugs: { renew: 'renew-event', modify: 'modify-event-information' },
    accountMapping: {
      email: 'emailAddress',
      phoneNumber: 'loggedInUser.mobileNumber',
      requestProvider: 'organization.fullName',
    },
    definitions: { new: () => definition(() => this.checkMosqueAvailability()) },
    actionNeeded: { new: '1', renew: '2', modify: '4', correction: '2' },
    blockingErrors: [alreadyRenewed, alreadyCancelled],
  };

  /** Returns the account data that prefills a new request. */
  protected override getFormValuesFromAccount(account: AccountOrContactInfo) {
    return account.loggedInUser && !this.storedRequest() ? super.getFormValuesFromAccount(account) : {};
  }

  /** Returns the files of a stored request. Marks them as stored, so that the request does not submit them as new. */
  protected override getStoredFiles(
    storedRequest: EstablishReligiousActivityRequestDetail | undefined,
    documentType: string,
  ) {
    // In a new renewal, the user uploads the permit that they renew now. The stored file is an older permit.
    if (documentType === PREVIOUS_PERMIT && !this.isSubmittedRequest()) return [];
    return markAsStoredAttachments(super.getStoredFiles(storedRequest, documentType));
  }
}

export const NewOfficialPartiesHoldingAnReligiousEventPageModule: Routes = [
  { path: '', component: NewOfficialPartiesHoldingAnReligiousEventPage },
];
