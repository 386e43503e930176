import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { EMPTY, tap } from 'rxjs';
import { CancelCooperationWithExternalCharitiesClient } from '../../../api/cancel-cooperation-with-external-charities';
import {
  NewModifyCooperationWithExternalCharitiesClient,
  NewModifyCooperationWithExternalCharitiesRequestDetail,
} from '../../../api/new-modify-cooperation-with-external-charities';
import { RegisterModifyExternalCharitysClient } from '../../../api/register-modify-external-charitys';
import { isMade, valueOf } from '../../../forms/choice-lists.service';
import { Definition, inPreview, longText, row, rule } from '../../../forms/definition';
import { CancellationPage, titled } from '../../request-form/cancellation-page';
import { cancelled, RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { fromCharity } from '../external-charity/from-charity';
import { cooperation, partner } from '../external-charity/external-charity.definition';

type Cooperation = NewModifyCooperationWithExternalCharitiesRequestDetail;

const definition = (): Definition => [
  row([...cooperation(), rule(), ...partner()], { disabled: () => true }),
  row([
    longText('cancellationReason', 'forms.labels.cancellationReason', {
      validators: ['enterAtLeastTwoLetter'],
      disabled: inPreview,
    }),
  ]),
];

/** A charity ends its cooperation with a charity abroad. */
@Component({
  selector: 'app-cancel-cooperation-with-registered-external-charity',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelCooperationWithRegisteredExternalCharityPage extends CancellationPage<Cooperation> {
  protected override readonly cancellations = inject(CancelCooperationWithExternalCharitiesClient);
  private readonly charities = inject(RegisterModifyExternalCharitysClient);
  /** The charity abroad, which the form also shows. */
  private readonly charity = this.loads((id: unknown) => (isMade(id) ? this.showCharity(String(id)) : EMPTY));

  protected override readonly subject = 'nameOfAssociationCenterOrFoundation';

  override readonly request: RequestDeclaration<Cooperation> = {
    service: 'CancelCooperationWithRegisteredExternalCharity',
    entityName: 'qz_nm_externalcooperation',
    client: inject(NewModifyCooperationWithExternalCharitiesClient),
    titles: titled('forms.headers.cooperatingWithExternalCharitiesCancelCooperation'),
    account: {
      associationName: 'organization.name',
      addressCooperation: 'organization.addressInUae',
      telNo: 'organization.authorMobileNumber',
      mobileNo: 'loggedInUser.mobileNumber',
      pOBox: 'loggedInUser.postOfficeBox',
    },
    definitions: { new: definition },
    actionNeeded: 3,
    refusals: [{ ...cancelled, message: 'errorMessageWasLicenseCanceled', modes: ['cancel', 'correction'] }],
  };

  protected override open(cooperation: Cooperation) {
    super.open(cooperation);
    this.charity.ask(valueOf(cooperation.nameOfAssociationCenterOrFoundation));
  }

  private showCharity(id: string) {
    const question = this.commonService.covered(this.charities.getRequestById(id));
    return question.pipe(tap((charity) => charity && this.fill(fromCharity(charity, this.stored()))));
  }
}

export const CancelCooperationWithRegisteredExternalCharityPageModule: Routes = [
  { path: '', component: CancelCooperationWithRegisteredExternalCharityPage },
];
