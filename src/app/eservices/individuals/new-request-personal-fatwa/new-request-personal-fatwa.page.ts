import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountOrContactInfo } from '../../../api/auth';
import { PersonalFatwaClient, PersonalFatwaRequestDetail } from '../../../api/personal-fatwa';
import { applicantOf, fullName } from '../../request-form/applicant';
import { RequestDeclaration } from '../../request-form/request-declaration';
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
    titles: {
      new: 'forms.headers.requestPersonalFatwa',
      preview: 'forms.headers.requestPersonalFatwa',
      correction: 'forms.headers.requestPersonalFatwa',
    },
    definitions: { new: newDefinition, stored: storedDefinition },
  };

  protected override prefill(account: AccountOrContactInfo) {
    const person = applicantOf(account);
    return {
      email: account.emailAddress,
      questionerName: person && fullName(person),
      ...questionerDetails(person, this.commonService),
    };
  }
}

export const NewRequestPersonalFatwaPageModule: Routes = [{ path: '', component: NewRequestPersonalFatwaPage }];
