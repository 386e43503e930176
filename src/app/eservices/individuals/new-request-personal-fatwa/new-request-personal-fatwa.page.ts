import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { PersonalFatwaClient, PersonalFatwaRequestDetail } from '../../../api/personal-fatwa';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { newDefinition, questionerMapping, storedDefinition } from './new-request-personal-fatwa.definition';

/** Page where a user asks the department for a fatwa. Visitors can use it without signing in. */
@Component({
  selector: 'app-new-request-personal-fatwa',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRequestPersonalFatwaPage extends RequestPage<PersonalFatwaRequestDetail> {
  override readonly config: RequestConfig<PersonalFatwaRequestDetail> = {
    service: 'NewRequestPersonalFatwa',
    entityName: 'qz_ri_advisoryopinion_internet',
    client: inject(PersonalFatwaClient),
    termsAndConditions: { audience: '1', group: '1', card: '1' },
    titles: { new: 'forms.headers.requestPersonalFatwa', ...submittedTitles('forms.headers.requestPersonalFatwa') },
    accountMapping: { email: 'emailAddress', questionerName: 'person.fullName', ...questionerMapping },
    correctsAccountData: true,
    definitions: { new: newDefinition, stored: storedDefinition },
  };
}

export const NewRequestPersonalFatwaPageModule: Routes = [{ path: '', component: NewRequestPersonalFatwaPage }];
