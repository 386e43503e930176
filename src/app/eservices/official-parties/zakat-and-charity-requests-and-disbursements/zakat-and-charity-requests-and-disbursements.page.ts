import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map, of } from 'rxjs';
import {
  DisbursementOfZakatAndCharityFundsClient,
  DisbursementOfZakatAndCharityFundsRequestDetail,
} from '../../../api/disbursement-of-zakat-and-charity-funds';
import { getOptionValue } from '../../../forms/option-lists.service';
import { isOptionSelected, Model } from '../../../forms/form-definition';
import { RequestConfig, RequestError, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './zakat-and-charity-requests-and-disbursements.definition';

const title = 'forms.headers.zakatAndCharityRequestsAndDisbursementsComponent';
const UNDER_EXECUTION = 266990005;
const requestPending: RequestError = {
  message: 'zakatAccessServiceError',
  redirectTo: '/services/2/28/requesting-the-disbursement-zakat',
};

/** Page where an organisation requests zakat and charity funds, and later reports how it has spent the money. */
@Component({
  selector: 'app-zakat-and-charity-requests-and-disbursements',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class ZakatAndCharityRequestsAndDisbursementsPage extends RequestPage<DisbursementOfZakatAndCharityFundsRequestDetail> {
  private readonly disbursementClient = inject(DisbursementOfZakatAndCharityFundsClient);

  override readonly config: RequestConfig<DisbursementOfZakatAndCharityFundsRequestDetail> = {
    service: 'NewLicensingCharities',
    entityName: 'qz_requestingthedisbursementofzakatandalms',
    client: this.disbursementClient,
    titles: { new: title, ...submittedTitles(title) },
    accountMapping: { requesterEntity: 'organization.name' },
    definitions: { new: definition },
    needsCompletion: ({ status }) => isOptionSelected(status, UNDER_EXECUTION),
  };

  /** Emits an error if the organisation already has a request in progress. */
  protected override checkEligibility() {
    if (this.mode() !== 'new') return of(undefined);
    return this.disbursementClient
      .getIfCanCreateAnewRequestOrNo()
      .pipe(map((canCreate) => (canCreate ? undefined : requestPending)));
  }

  protected override getFormValuesFromStoredRequest({
    status,
    amountspent,
  }: DisbursementOfZakatAndCharityFundsRequestDetail): Model {
    // Until the user has reported the amount, the back office may store 0. A correction submits this 0 again.
    const mustEnterAmount = this.mode() === 'completion' && !Number(amountspent);
    return { status: getOptionValue(status), ...(mustEnterAmount && { amountspent: undefined }) };
  }

  /** Omits an empty publication date, because the API does not expect null. */
  protected override adaptRequestBodyToApi(requestBody: Model) {
    if (!requestBody['publicationDate']) delete requestBody['publicationDate'];
    return requestBody;
  }

  /** Whether the user submits a corrected request. False if they only report how the money was spent. */
  protected override isResubmission() {
    return this.mode() === 'correction';
  }

  protected override submitRequestBody(requestBody: Model) {
    return this.mode() === 'new'
      ? super.submitRequestBody(requestBody)
      : this.disbursementClient.review(this.requestNumber, requestBody);
  }
}

export const ZakatAndCharityRequestsAndDisbursementsPageModule: Routes = [
  { path: '', component: ZakatAndCharityRequestsAndDisbursementsPage },
];
