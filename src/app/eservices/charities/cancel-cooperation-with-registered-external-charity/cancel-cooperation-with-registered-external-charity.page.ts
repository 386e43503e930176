import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { catchError, of, tap } from 'rxjs';
import { CancelCooperationWithExternalCharitiesClient } from '../../../api/cancel-cooperation-with-external-charities';
import {
  NewModifyCooperationWithExternalCharitiesClient,
  NewModifyCooperationWithExternalCharitiesRequestDetail,
} from '../../../api/new-modify-cooperation-with-external-charities';
import {
  RegisterModifyExternalCharitysClient,
  RegisterModifyExternalCharitysRequestDetail,
} from '../../../api/register-modify-external-charitys';
import { getOptionValue, hasValue } from '../../../forms/option-lists.service';
import { divider, FormDefinition, isPreview, longText, Model, row } from '../../../forms/form-definition';
import { CancellationPage, cancellationTitles } from '../../request-form/cancellation-page';
import { alreadyCancelled, RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { getCharityValues } from '../external-charity/charity-values';
import { cooperationFields, externalCharityFields } from '../external-charity/external-charity.definition';

type Cooperation = NewModifyCooperationWithExternalCharitiesRequestDetail;

const definition = (): FormDefinition => [
  row([...cooperationFields(), divider(), ...externalCharityFields()], { disabled: () => true }),
  row([
    longText('cancellationReason', 'forms.labels.cancellationReason', {
      validators: ['enterAtLeastTwoLetter'],
      disabled: isPreview,
    }),
  ]),
];

/** Page where a charity cancels its cooperation with an external charity. */
@Component({
  selector: 'app-cancel-cooperation-with-registered-external-charity',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelCooperationWithRegisteredExternalCharityPage extends CancellationPage<Cooperation> {
  protected override readonly cancellationClient = inject(CancelCooperationWithExternalCharitiesClient);
  private readonly charityClient = inject(RegisterModifyExternalCharitysClient);
  private charity: RegisterModifyExternalCharitysRequestDetail | null = null;

  protected override readonly subjectField = 'nameOfAssociationCenterOrFoundation';

  override readonly config: RequestConfig<Cooperation> = {
    service: 'CancelCooperationWithRegisteredExternalCharity',
    entityName: 'qz_nm_externalcooperation',
    client: inject(NewModifyCooperationWithExternalCharitiesClient),
    titles: cancellationTitles('forms.headers.cooperatingWithExternalCharitiesCancelCooperation'),
    accountMapping: {
      associationName: 'organization.name',
      addressCooperation: 'organization.addressInUae',
      telNo: 'organization.authorMobileNumber',
      mobileNo: 'loggedInUser.mobileNumber',
      pOBox: 'loggedInUser.postOfficeBox',
    },
    definitions: { new: definition },
    actionNeeded: 3,
    blockingErrors: [
      { ...alreadyCancelled, message: 'errorMessageWasLicenseCanceled', modes: ['cancel', 'correction'] },
    ],
  };

  /** Loads the external charity of the cooperation, because the form shows its data. */
  protected override loadRelatedData({ nameOfAssociationCenterOrFoundation }: Cooperation) {
    const charityId = getOptionValue(nameOfAssociationCenterOrFoundation);
    const charityCall = hasValue(charityId) ? this.charityClient.getRequestById(String(charityId)) : of(null);
    return charityCall.pipe(
      // The user can cancel the cooperation without this data, because the request body does not contain it.
      catchError(() => of(null)),
      tap((charity) => (this.charity = charity)),
    );
  }

  protected override getFormValuesFromStoredRequest(): Model {
    return this.charity ? getCharityValues(this.charity) : {};
  }
}

export const CancelCooperationWithRegisteredExternalCharityPageModule: Routes = [
  { path: '', component: CancelCooperationWithRegisteredExternalCharityPage },
];
