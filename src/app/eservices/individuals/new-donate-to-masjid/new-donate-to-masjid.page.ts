import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountOrContactInfo } from '../../../api/auth';
import { DonateToMasjidClient, DonateToMasjidRequestDetail } from '../../../api/donate-to-masjid';
import { Model } from '../../../forms/definition';
import { applicantOf } from '../../request-form/applicant';
import { followRegion } from '../../request-form/follow-region';
import { RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-donate-to-masjid.definition';

/** What a donor is called who does not want to be named. */
const benefactor = (language: string | null) => (language === 'ar' ? 'فاعل خير' : 'philanthropist');

/** A person offers a mosque something that it needs, in his own name or for somebody else. */
@Component({
  selector: 'app-new-donate-to-masjid',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewDonateToMasjidPage extends RequestPage<DonateToMasjidRequestDetail> {
  override readonly request: RequestDeclaration<DonateToMasjidRequestDetail> = {
    service: 'NewDonateToMasjid',
    entityName: 'qz_donatetomasjid',
    client: inject(DonateToMasjidClient),
    titles: { new: 'forms.headers.donateToMasjid', preview: 'forms.headers.donateToMasjid' },
    hidesComment: true,
    onlyNewFiles: true,
    account: {
      donor: 'person.fullName',
      email: 'emailAddress',
      mobileNumber: 'person.mobileNumber',
      nationality: 'person.nationality',
    },
    definitions: {
      new: () =>
        definition(
          { onChange: () => this.changeDonor() },
          { onChange: ({ value }) => this.fill({ donor: value ? benefactor(this.translate.getCurrentLang()) : null }) },
        ),
    },
  };

  constructor() {
    super();
    followRegion(this, { region: 'region', mosque: 'mosqueName' });
  }

  /** The account knows only the person himself, not the one for whom he applies. */
  protected override prefill(account: AccountOrContactInfo) {
    const { applyRequest, benefactor } = this.model();
    return applyRequest || benefactor || !applicantOf(account) ? {} : super.prefill(account);
  }

  private changeDonor() {
    this.fill({ benefactor: false, donor: null, email: null, mobileNumber: null, nationality: null });
    this.prefillForm();
  }

  protected override shape(body: Model): Model {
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
