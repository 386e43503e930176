import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  IssuanceOfCertificateDeclaringIslamClient,
  IssuanceOfCertificateDeclaringIslamRequestDetail,
} from '../../../api/issuance-of-certificate-declaring-islam';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-issuance-of-a-certificate-declaring-islam.definition';

/**
 * Page where a convert to Islam requests a certificate of the conversion. An institute can request it for the convert.
 */
@Component({
  selector: 'app-new-issuance-of-a-certificate-declaring-islam',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewIssuanceOfACertificateDeclaringIslamPage extends RequestPage<IssuanceOfCertificateDeclaringIslamRequestDetail> {
  /** Target group and service group from the URL. Both are missing if the user comes from an external website. */
  private readonly routeParams = this.route.snapshot.params;

  override readonly config: RequestConfig<IssuanceOfCertificateDeclaringIslamRequestDetail> = {
    service: 'NewIssuanceOfACertificateDeclaringIslam',
    entityName: 'qz_ric_convertingtoislam',
    client: inject(IssuanceOfCertificateDeclaringIslamClient),
    termsAndConditions: this.routeParams['idRequest'] && {
      audience: this.routeParams['idRequestTarget'],
      group: this.routeParams['idRequest'],
      card: '0',
    },
    hasDisclaimer: true,
    titles: {
      new: 'forms.headers.requestCertificateDeclaringIslam',
      ...submittedTitles('forms.headers.certificateDeclaringIslam'),
    },
    omitsPreviousDocuments: true,
    accountMapping: {
      email: 'contact.emailAddress',
      fullName: 'contact.fullName',
      tel: 'contact.mobileNumber',
      gender: 'contact.gender.value',
      maritalStatus: 'contact.maritalStatus.value',
      dateOfBirth: 'contact.dateOfBirth',
      nationality: 'contact.nationality',
    },
    correctsAccountData: true,
    definitions: { new: definition },
    actionNeeded: { new: '1' },
  };

  /** Makes the personal data editable for institutes, because they request the certificate for another person. */
  protected override getFormlyFormState() {
    return { ...super.getFormlyFormState(), forOther: !!this.auth.contact.value?.organization };
  }

  protected override getFormValuesFromStoredRequest() {
    return { terms: true };
  }
}

export const NewIssuanceOfACertificateDeclaringIslamPageModule: Routes = [
  { path: '', component: NewIssuanceOfACertificateDeclaringIslamPage },
];
