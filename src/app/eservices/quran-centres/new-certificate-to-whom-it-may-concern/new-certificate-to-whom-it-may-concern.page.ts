/*
 * Handles several kinds of certificate with one form and one API client. The URL selects the type
 * and title of a new request, but once a stored request is available, its own type takes
 * precedence. `getCertificateType` makes this decision for the whole class: the form state, the
 * account values, the stored files and the request body all depend on it.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  CertificateToWhomItConcernClient,
  CertificateToWhomItConcernRequestDetail,
} from '../../../api/certificate-to-whom-it-concern';
import { Model } from '../../../forms/form-definition';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-certificate-to-whom-it-may-concern.definition';

/**
 * Must be a string, because it is compared strictly with the result of `getCertificateType`, which
 * is always a string.
 */
const FOR_CHILD = '2';

/** Type and title of the requested certificate, by the last segment of the URL. */
const certificatesByUrl: Record<string, { type: string; title: string }> = {
  'true-copy-certificate': { type: '1', title: 'forms.headers.trueCopyCertificate' },
  'to-whom-it-may-concern-for-muslim-children': {
    type: FOR_CHILD,
    title: 'forms.headers.toWhomItMayConcernForMuslimChildren',
  },
};
/** Default certificate: the replacement for a lost certificate. */
const replacementCertificate = { type: '3', title: 'forms.headers.lostOfReplacementRequest' };

/**
 * Page where a convert to Islam requests a copy or replacement of their certificate, or a certificate for their child.
 */
@Component({
  selector: 'app-new-certificate-to-whom-it-may-concern',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewCertificateToWhomItMayConcernPage extends RequestPage<CertificateToWhomItConcernRequestDetail> {
  /**
   * Must stay above `config`, which reads the title from it: field initializers run in the order
   * of declaration. An unknown or missing URL segment gives type '3', the replacement.
   */
  private readonly requestedCertificate =
    certificatesByUrl[this.route.snapshot.params['type']] ?? replacementCertificate;

  /**
   * The account mapping has no effect on a certificate for a child, because
   * `getFormValuesFromAccount` then returns no values.
   */
  override readonly config: RequestConfig<CertificateToWhomItConcernRequestDetail> = {
    service: 'CertificateToWhomItMayConcernRequest',
    entityName: 'qz_ric_tc_rl_twc_update',
    client: inject(CertificateToWhomItConcernClient),
    termsAndConditions: { audience: '1', group: '9', card: '0' },
    hasDisclaimer: true,
    titles: { new: this.requestedCertificate.title, ...submittedTitles('forms.headers.toWhomItMayConcernCertificate') },
    omitsPreviousDocuments: true,
    accountMapping: {
      email: 'contact.emailAddress',
      fullName: 'contact.fullName',
      mobileNumber: 'contact.mobileNumber',
      gender: 'contact.gender.value',
      dateOfBirth: 'contact.dateOfBirth',
      maritalStatus: 'contact.maritalStatus.value',
      nationality: 'contact.nationality',
    },
    correctsAccountData: true,
    definitions: { new: definition },
  };

  /**
   * The API value may be a number, so it is converted: a stored 2 becomes '2' and matches
   * `FOR_CHILD`. Without a stored type, the type from the URL is used.
   */
  private getCertificateType(): string {
    return String(this.storedRequest()?.requestType?.value ?? this.requestedCertificate.type);
  }

  /**
   * The flag is calculated when the form state is requested. For an existing request, the stored
   * request must be loaded by then, or the type from the URL decides.
   */
  protected override getFormlyFormState() {
    return { ...super.getFormlyFormState(), forOther: this.getCertificateType() === FOR_CHILD };
  }

  /**
   * The account describes the parent, so its name, birth date and other details must not end up in
   * the fields for the child.
   */
  protected override getFormValuesFromAccount(account: AccountOrContactInfo) {
    return this.getCertificateType() === FOR_CHILD ? {} : super.getFormValuesFromAccount(account);
  }

  /** Returns the files of the issued certificate as form values, because a correction submits them again. */
  protected override getFormValuesFromStoredRequest(storedRequest: CertificateToWhomItConcernRequestDetail): Model {
    // Certificates of the other types add no stored values to the form here.
    return this.getCertificateType() === FOR_CHILD
      ? { permitdocument: this.getStoredFiles(storedRequest, 'permitdocument') }
      : {};
  }

  /** Adds the type of the certificate to the request body. */
  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    // Only a new request names an action. In the other modes the explicit undefined also replaces
    // an `actionNeeded` value that the body may already contain.
    const actionNeeded = this.mode() === 'new' ? this.formService.actionNeeded.New : undefined;
    // The body is spread first, so the calculated type replaces a `requestType` that comes from
    // the form.
    return { ...requestBody, actionNeeded, requestType: this.getCertificateType() };
  }
}

/**
 * The `type` parameter that the page reads is not declared here. It has to come from a parent
 * route, whose parameters Angular passes on to a child with an empty path.
 */
export const NewCertificateToWhomItMayConcernPageModule: Routes = [
  { path: '', component: NewCertificateToWhomItMayConcernPage },
];
