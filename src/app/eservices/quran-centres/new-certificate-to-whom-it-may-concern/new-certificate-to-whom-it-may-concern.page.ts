import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  CertificateToWhomItConcernClient,
  CertificateToWhomItConcernRequestDetail,
} from '../../../api/certificate-to-whom-it-concern';
import { Model } from '../../../forms/definition';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-certificate-to-whom-it-may-concern.definition';

const FOR_CHILD = '2';

/** The certificates by the last word of their address. */
const certificates: Record<string, { type: string; title: string }> = {
  'true-copy-certificate': { type: '1', title: 'forms.headers.trueCopyCertificate' },
  'to-whom-it-may-concern-for-muslim-children': {
    type: FOR_CHILD,
    title: 'forms.headers.toWhomItMayConcernForMuslimChildren',
  },
};
/** Every other address asks for the replacement of a lost one. */
const replacement = { type: '3', title: 'forms.headers.lostOfReplacementRequest' };

/** Somebody who has embraced Islam asks for a further certificate, for himself or for his child. */
@Component({
  selector: 'app-new-certificate-to-whom-it-may-concern',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewCertificateToWhomItMayConcernPage extends RequestPage<CertificateToWhomItConcernRequestDetail> {
  private readonly asked = certificates[this.route.snapshot.params['type']] ?? replacement;

  override readonly request: RequestDeclaration<CertificateToWhomItConcernRequestDetail> = {
    service: 'CertificateToWhomItMayConcernRequest',
    entityName: 'qz_ric_tc_rl_twc_update',
    client: inject(CertificateToWhomItConcernClient),
    termsAndConditions: { audience: '1', group: '9', card: '0' },
    disclaims: true,
    titles: { new: this.asked.title, ...sent('forms.headers.toWhomItMayConcernCertificate') },
    onlyNewFiles: true,
    account: {
      email: 'contact.emailAddress',
      fullName: 'contact.fullName',
      mobileNumber: 'contact.mobileNumber',
      gender: 'contact.gender.value',
      dateOfBirth: 'contact.dateOfBirth',
      maritalStatus: 'contact.maritalStatus.value',
      nationality: 'contact.nationality',
    },
    definitions: { new: definition },
  };

  private type(): string {
    return String(this.stored()?.requestType?.value ?? this.asked.type);
  }

  protected override stateOf() {
    return { ...super.stateOf(), forOther: this.type() === FOR_CHILD };
  }

  protected override prefill(account: AccountOrContactInfo) {
    return this.type() === FOR_CHILD ? {} : super.prefill(account);
  }

  /** The correction of a child's certificate also names the one that was issued. */
  protected override fromStored(stored: CertificateToWhomItConcernRequestDetail): Model {
    return this.type() === FOR_CHILD ? { permitdocument: this.filesOf(stored, 'permitdocument') } : {};
  }

  /** A new request says what is asked for; a correction says neither that nor what it acts on. */
  protected override shape(body: Model): Model {
    const actionNeeded = this.mode() === 'new' ? this.formService.actionNeeded.New : undefined;
    return { ...body, actionNeeded, requestType: this.type() };
  }
}

export const NewCertificateToWhomItMayConcernPageModule: Routes = [
  { path: '', component: NewCertificateToWhomItMayConcernPage },
];
