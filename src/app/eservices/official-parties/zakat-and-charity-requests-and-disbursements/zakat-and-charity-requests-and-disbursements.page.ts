import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map, of } from 'rxjs';
import {
  DisbursementOfZakatAndCharityFundsClient,
  DisbursementOfZakatAndCharityFundsRequestDetail,
} from '../../../api/disbursement-of-zakat-and-charity-funds';
import { valueOf } from '../../../forms/choice-lists.service';
import { chosen, Model } from '../../../forms/definition';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './zakat-and-charity-requests-and-disbursements.definition';

const title = 'forms.headers.zakatAndCharityRequestsAndDisbursementsComponent';
const UNDER_EXECUTION = 266990005;

/**
 * A party asks the department for zakat and charity funds. While the request is under execution, it is opened again to
 * report what was spent.
 */
@Component({
  selector: 'app-zakat-and-charity-requests-and-disbursements',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class ZakatAndCharityRequestsAndDisbursementsPage extends RequestPage<DisbursementOfZakatAndCharityFundsRequestDetail> {
  private readonly disbursements = inject(DisbursementOfZakatAndCharityFundsClient);

  override readonly request: RequestDeclaration<DisbursementOfZakatAndCharityFundsRequestDetail> = {
    service: 'NewLicensingCharities',
    entityName: 'qz_requestingthedisbursementofzakatandalms',
    client: this.disbursements,
    titles: { new: title, ...sent(title) },
    account: { requesterEntity: 'organization.name' },
    definitions: { new: definition },
    awaits: ({ status }) => chosen(status, UNDER_EXECUTION),
  };

  /** Nobody has two requests under way. */
  protected override admission() {
    if (this.mode() !== 'new') return of(undefined);
    const reason = {
      message: 'zakatAccessServiceError',
      leadsTo: '/services/2/28/requesting-the-disbursement-zakat',
    };
    return this.disbursements.getIfCanCreateAnewRequestOrNo().pipe(map((can) => (can ? undefined : reason)));
  }

  protected override fromStored({ status }: DisbursementOfZakatAndCharityFundsRequestDetail): Model {
    return { status: valueOf(status) };
  }

  /** A report is sent for the first time. */
  protected override resends() {
    return this.mode() === 'correction';
  }

  protected override send(body: Model) {
    return this.mode() === 'new' ? super.send(body) : this.disbursements.review(this.number, body);
  }
}

export const ZakatAndCharityRequestsAndDisbursementsPageModule: Routes = [
  { path: '', component: ZakatAndCharityRequestsAndDisbursementsPage },
];
