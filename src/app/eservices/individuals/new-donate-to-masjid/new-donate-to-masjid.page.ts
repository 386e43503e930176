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

/** What a donor is called who does not want to be named. */
const getAnonymousDonorName = (language: string | null) => (language === 'ar' ? 'فاعل خير' : 'philanthropist');

/** A person offers a mosque something that it needs, in his own name or for somebody else. */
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
    hidesComment: true,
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
          { onChange: () => this.resetDonor() },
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

  /** The account knows only the person himself, not the one for whom he applies. */
  protected override getAccountValues(account: AccountOrContactInfo) {
    const { applyRequest, benefactor } = this.model();
    return applyRequest || benefactor || !getApplicant(account) ? {} : super.getAccountValues(account);
  }

  private resetDonor() {
    this.patchModel({ benefactor: false, donor: null, email: null, mobileNumber: null, nationality: null });
    this.prefillForm();
  }

  protected override prepareBody(body: Model): Model {
    const { applyRequest, benefactor, checkIsDonor } = body;
    return {
      ...body,
      applyRequest: !!applyRequest,
      benefactor: !!benefactor,
      checkIsDonor: !!checkIsDonor,
    };
  }
}

export const NewDonateToMasjidPageModule: Routes = [{ path: '', component: NewDonateToMasjidPage }];
