import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  IslamicInstitutionEventEstablishmentClient,
  IslamicInstitutionEventEstablishmentRequestDetail,
} from '../../../api/islamic-institution-event-establishment';
import { EventPage } from '../../request-form/event-page';
import {
  alreadyCancelled,
  alreadyRenewed,
  notApproved,
  RequestConfig,
  submittedTitles,
} from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import {
  newDefinition,
  storedDefinition,
} from './new-islamic-foundation-holding-an-religious-event-memorization-center.definition';

const title = 'forms.headers.islamicFoundationHoldingReligiousEvent';

/**
 * Page where an Islamic institute or memorization centre requests, renews or modifies the permit for a religious event.
 */
@Component({
  selector: 'app-new-islamic-foundation-holding-an-religious-event-memorization-center',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPage extends EventPage<IslamicInstitutionEventEstablishmentRequestDetail> {
  override readonly config: RequestConfig<IslamicInstitutionEventEstablishmentRequestDetail> = {
    service: 'NewIslamicInstituteHoldingAnReligiousEventMemorizationCenter',
    followUpServices: {
      renew: 'RenewIslamicInstituteHoldingAnReligiousEventMemorizationCenter',
      modify: 'ModifyIslamicInstituteHoldingAnReligiousEventMemorizationCenter',
    },
    entityName: 'qz_rip_event_islamicinstitute',
    isBooking: true,
    client: inject(IslamicInstitutionEventEstablishmentClient),
    termsAndConditions: { audience: '4', group: '15', card: '0' },
    titles: { new: `${title}New`, renew: `${title}Renew`, modify: `${title}Modify`, ...submittedTitles(title) },
    // The service catalogue links to this URL with the typo "infomration".
    slugs: { renew: 'renew-event', modify: 'modify-event-infomration' },
    accountMapping: { requestProvider: 'organization.name' },
    definitions: {
      new: () => newDefinition(() => this.checkMosqueAvailability()),
      stored: () => storedDefinition(() => this.checkMosqueAvailability()),
    },
    actionNeeded: { new: '1', renew: '2', modify: '4', correction: '2' },
    blockingErrors: [notApproved, { ...alreadyRenewed, modes: ['renew'] }, alreadyCancelled],
  };
}

export const NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: Routes = [
  { path: '', component: NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPage },
];
