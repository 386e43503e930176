/*
 * Connects the certificate form to its API client and to the shared request page. The class holds
 * only configuration: loading, filling and submitting are left to `RequestPage`, which reads
 * `config`.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  CertificateForAnAuthorityClient,
  CertificateForAnAuthorityRequestDetail,
} from '../../../api/certificate-for-an-authority';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-certificate-for-an-authority.definition';

/**
 * Base key for the titles. A new request adds 'New' to it, while `submittedTitles` receives it
 * unchanged.
 */
const title = 'forms.headers.toWhomItMayConcernCertificateForTheNewMuslimcertificateForAnAuthority';

/** Page where a convert to Islam requests a certificate for an authority, for example a bank. */
@Component({
  selector: 'app-new-certificate-for-an-authority',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewCertificateForAnAuthorityPage extends RequestPage<CertificateForAnAuthorityRequestDetail> {
  /**
   * `inject` works here because field initializers run while Angular creates the component. In
   * `accountMapping`, the left side is a form key and the right side is a path in the account
   * data, so renaming a field in the definition means changing its key here too. `gender` reads
   * the inner `value`, whereas `nationality` takes the whole entry.
   */
  override readonly config: RequestConfig<CertificateForAnAuthorityRequestDetail> = {
    service: 'CertificateToWhomItMayConcernRequest',
    entityName: 'qz_newmuslimsponsorshiprequest',
    client: inject(CertificateForAnAuthorityClient),
    termsAndConditions: { audience: '1', group: '9', card: '0' },
    hasDisclaimer: true,
    titles: { new: `${title}New`, ...submittedTitles(title) },
    accountMapping: {
      email: 'contact.emailAddress',
      fullName: 'contact.fullName',
      mobileNumber: 'contact.mobileNumber',
      gender: 'contact.gender.value',
      dateOfBirth: 'contact.dateOfBirth',
      nationality: 'contact.nationality',
    },
    definitions: { new: definition },
  };
}

/**
 * The empty path shows the page directly at the URL of the parent route.
 */
export const NewCertificateForAnAuthorityPageModule: Routes = [
  { path: '', component: NewCertificateForAnAuthorityPage },
];
