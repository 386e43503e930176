/*
 * Provides the form for a fatwa for official use, which combines locked personal data with the
 * question fields of the personal fatwa form. Since the user cannot type into the personal fields,
 * their values must come from the account mapping or other prefilled data. Both questionFields and
 * questionerMapping are imported from the personal fatwa definition, so a change there also
 * affects this page. The age field disappears when the model has no age or an age of 0, so that no
 * empty locked input remains.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { FatwaForOfficialUseClient, FatwaForOfficialUseRequestDetail } from '../../../api/fatwa-for-official-use';
import { nationalities, optionSet } from '../../../forms/option-lists.service';
import { digits, dropdown, email, FormDefinition, mobile, picker, row, text } from '../../../forms/form-definition';
import { RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { questionerMapping, questionFields } from '../new-request-personal-fatwa/new-request-personal-fatwa.definition';

/** Creates the form. The personal data is read-only, because the applicant is always the signed-in user. */
const definition = (): FormDefinition => [
  row([
    text('date', 'forms.labels.date', { disabled: true }),
    text('requester', 'forms.labels.questionerName', { disabled: true }),
    digits('age', 'forms.labels.age', { disabled: true, hide: (_, { age }) => !age }),
    email('email', 'forms.labels.email', { disabled: true }),
    mobile('phoneNumber', 'forms.labels.mobileNumber', { disabled: true }),
    dropdown('nationality', 'forms.labels.nationality', { from: nationalities, search: true, disabled: true }),
    picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact'), disabled: true }),
  ]),
  questionFields('educationLevel', 'forms.labels.otherdocument'),
];

/** Page where a user requests a fatwa for official use. */
@Component({
  selector: 'app-new-request-fatwa-for-official-use',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRequestFatwaForOfficialUsePage extends RequestPage<FatwaForOfficialUseRequestDetail> {
  /**
   * The shared questionerMapping is spread last, so if it contains email or requester, its path
   * replaces the one written here. Put a path that must differ for this page after the spread.
   */
  override readonly config: RequestConfig<FatwaForOfficialUseRequestDetail> = {
    service: 'NewRequestFatwaForOfficialUse',
    entityName: 'qz_ri_advisoryopinion_official',
    client: inject(FatwaForOfficialUseClient),
    titles: {
      new: 'forms.headers.requestFatwaForOfficialUse',
      preview: 'forms.headers.requestFatwaForOfficialUse',
    },
    accountMapping: { email: 'person.emailAddress', requester: 'person.fullName', ...questionerMapping },
    definitions: { new: definition },
  };
}

/**
 * Contains one route with an empty path, so the parent route alone determines the address of the
 * page.
 */
export const NewRequestFatwaForOfficialUsePageModule: Routes = [
  { path: '', component: NewRequestFatwaForOfficialUsePage },
];
