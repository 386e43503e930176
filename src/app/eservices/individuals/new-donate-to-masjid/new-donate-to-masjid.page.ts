import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountOrContactInfo } from '../../../api/auth';
import { DonateToMasjidClient, DonateToMasjidRequestDetail } from '../../../api/donate-to-masjid';
import { Model } from '../../../forms/form-definition';
import { getApplicant } from '../../request-form/applicant';
import { filterMosquesByRegion } from '../../request-form/filter-mosques-by-region';
import { RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-donate-to-masjid.definition';

/** Returns the name that the form shows for an anonymous donor. */
const getAnonymousDonorName = (language: string | null) => (language === 'ar' ? 'فاعل خير' : 'philanthropist');

/** Page where a user offers a donation in kind to a mosque, for themselves or for another person. */
@Component({
  selector: 'app-new-donate-to-masjid',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewDonateToMasjidPage extends RequestPage<DonateToMasjidRequestDetail> {
  override readonly config: RequestConfig<DonateToMasjidRequestDetail> = {
    service: 'NewDonateToMasjid',
    entityName: 'qz_donatetomasjid',
    client: inject(DonateToMasjidClient),
    titles: { new: 'forms.headers.donateToMasjid', preview: 'forms.headers.donateToMasjid' },
    omitsPreviousDocuments: true,
    accountMapping: {
      donor: 'person.fullName',
      email: 'emailAddress',
      mobileNumber: 'person.mobileNumber',
      nationality: 'person.nationality',
    },
    definitions: {
      new: () =>
        definition(
          { onChange: () => this.resetDonorFields() },
          {
            onChange: ({ value }) =>
              this.patchModel({ donor: value ? getAnonymousDonorName(this.translate.getCurrentLang()) : null }),
          },
        ),
    },
  };

  constructor() {
    super();
    filterMosquesByRegion(this, { region: 'region', mosque: 'mosqueName' });
  }

  /** Returns the account data that prefills the form. Returns no data if the donor is another person or anonymous. */
  protected override getFormValuesFromAccount(account: AccountOrContactInfo) {
    const { applyRequest, benefactor } = this.model();
    const isForSignedInUser = !applyRequest && !benefactor;
    return isForSignedInUser && getApplicant(account) ? super.getFormValuesFromAccount(account) : {};
  }

  /** Clears the fields of the donor. If the signed-in user is the donor, also prefills them again. */
  private resetDonorFields() {
    this.patchModel({ benefactor: false, donor: null, email: null, mobileNumber: null, nationality: null });
    this.addPrefilledValues();
  }

  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    const { applyRequest, benefactor, checkIsDonor } = requestBody;
    return { ...requestBody, applyRequest: !!applyRequest, benefactor: !!benefactor, checkIsDonor: !!checkIsDonor };
  }
}

export const NewDonateToMasjidPageModule: Routes = [{ path: '', component: NewDonateToMasjidPage }];
