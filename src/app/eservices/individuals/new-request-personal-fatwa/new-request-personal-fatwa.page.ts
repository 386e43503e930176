import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { PersonalFatwaClient, PersonalFatwaRequestDetail } from '../../../api/personal-fatwa';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { newDefinition, questionerDetails, storedDefinition } from './new-request-personal-fatwa.definition';

/** Anyone may put a religious question to the department. */
@Component({
  selector: 'app-new-request-personal-fatwa',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRequestPersonalFatwaPage extends RequestPage<PersonalFatwaRequestDetail> {
  override readonly request: RequestDeclaration<PersonalFatwaRequestDetail> = {
    service: 'NewRequestPersonalFatwa',
    entityName: 'qz_ri_advisoryopinion_internet',
    client: inject(PersonalFatwaClient),
    termsAndConditions: { audience: '1', group: '1', card: '1' },
    titles: { new: 'forms.headers.requestPersonalFatwa', ...sent('forms.headers.requestPersonalFatwa') },
    account: { email: 'emailAddress', questionerName: 'person.fullName', ...questionerDetails },
    definitions: { new: newDefinition, stored: storedDefinition },
  };
}

export const NewRequestPersonalFatwaPageModule: Routes = [{ path: '', component: NewRequestPersonalFatwaPage }];
