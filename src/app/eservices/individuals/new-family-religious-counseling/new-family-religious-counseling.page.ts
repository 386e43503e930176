/*
 * Connects the family counselling form to its API client and lets the shared request form
 * component draw it. The class holds configuration only: the behaviour comes from RequestPage, and
 * the template passes the page itself to the component.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  FamilyReligiousCounselingClient,
  FamilyReligiousCounselingRequestDetail,
} from '../../../api/family-religious-counseling';
import { RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-family-religious-counseling.definition';

/** Page where a user requests religious counselling in family matters. */
@Component({
  selector: 'app-new-family-religious-counseling',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewFamilyReligiousCounselingPage extends RequestPage<FamilyReligiousCounselingRequestDetail> {
  /**
   * The keys of accountMapping are names in the form model and the values are paths into the
   * account, here all below contact. The gender path ends in value and the education path in
   * label, so they pick one part of an option.
   */
  override readonly config: RequestConfig<FamilyReligiousCounselingRequestDetail> = {
    service: 'NewFamilyReligiousCounseling',
    entityName: 'qz_requestreligiouscouncil',
    client: inject(FamilyReligiousCounselingClient),
    titles: { new: 'forms.headers.familyReligiousCounseling', preview: 'forms.headers.familyReligiousCounseling' },
    accountMapping: {
      fullName: 'contact.fullName',
      email: 'contact.emailAddress',
      mobileNumber: 'contact.mobileNumber',
      gender: 'contact.gender.value',
      dateOfBirth: 'contact.dateOfBirth',
      nationality: 'contact.nationality',
      education: 'contact.education.label',
    },
    definitions: { new: definition },
  };
}

export const NewFamilyReligiousCounselingPageModule: Routes = [
  { path: '', component: NewFamilyReligiousCounselingPage },
];
