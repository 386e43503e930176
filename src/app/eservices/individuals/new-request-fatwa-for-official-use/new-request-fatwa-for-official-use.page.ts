import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { FatwaForOfficialUseClient, FatwaForOfficialUseRequestDetail } from '../../../api/fatwa-for-official-use';
import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import { Definition, digits, email, mobile, picker, pickList, row, text } from '../../../forms/definition';
import { RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { question, questionerDetails } from '../new-request-personal-fatwa/new-request-personal-fatwa.definition';

/** The applicant is whoever is signed in, and cannot be changed. */
const definition = (): Definition => [
  row([
    text('date', 'forms.labels.date', { disabled: true }),
    text('requester', 'forms.labels.questionerName', { disabled: true }),
    digits('age', 'forms.labels.age', { disabled: true, hide: (_, { age }) => !age }),
    email('email', 'forms.labels.email', { disabled: true }),
    mobile('phoneNumber', 'forms.labels.mobileNumber', { disabled: true }),
    pickList('nationality', 'forms.labels.nationality', { from: nationalities, disabled: true }),
    picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact'), disabled: true }),
  ]),
  question('educationLevel', 'forms.labels.otherdocument'),
];

@Component({
  selector: 'app-new-request-fatwa-for-official-use',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRequestFatwaForOfficialUsePage extends RequestPage<FatwaForOfficialUseRequestDetail> {
  override readonly request: RequestDeclaration<FatwaForOfficialUseRequestDetail> = {
    service: 'NewRequestFatwaForOfficialUse',
    entityName: 'qz_ri_advisoryopinion_official',
    client: inject(FatwaForOfficialUseClient),
    titles: {
      new: 'forms.headers.requestFatwaForOfficialUse',
      preview: 'forms.headers.requestFatwaForOfficialUse',
    },
    account: { email: 'person.emailAddress', requester: 'person.fullName', ...questionerDetails },
    definitions: { new: definition },
  };
}

export const NewRequestFatwaForOfficialUsePageModule: Routes = [
  { path: '', component: NewRequestFatwaForOfficialUsePage },
];
