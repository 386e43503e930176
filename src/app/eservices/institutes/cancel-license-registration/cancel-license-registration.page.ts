import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  LicensingIslamicInstitutionClient,
  LicensingIslamicInstitutionRequestDetail,
} from '../../../api/licensing-islamic-institution';
import { cancellationForm, CancellationPage } from '../../request-form/cancellation-page';
import { alreadyCancelled, alreadyRenewed, RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { attachmentFields, licenceFields } from '../new-license-registration/new-license-registration.definition';

/** Page where an Islamic institute or memorization centre cancels its licence. */
@Component({
  selector: 'app-cancel-license-registration',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelLicenseRegistrationPage extends CancellationPage<LicensingIslamicInstitutionRequestDetail> {
  protected override readonly cancellationClient = inject(LicensingIslamicInstitutionClient);

  override readonly searchLabel = 'forms.buttons.submit.label';
  protected override readonly successTitle = 'successMessageTitle';

  override readonly config: RequestConfig<LicensingIslamicInstitutionRequestDetail> = {
    service: 'CancelLicenseRegistration',
    entityName: 'qz_r_ircmu_islamicinstitute',
    client: inject(LicensingIslamicInstitutionClient),
    titles: { cancel: 'forms.headers.licensingIislamicInstitutionsAndMemorizationCentersCancelLicenseRegistration' },
    definitions: {
      new: () =>
        cancellationForm([...licenceFields(), ...attachmentFields({ hide: () => true, submitWhenHidden: true })]),
    },
    actionNeeded: { cancel: '3' },
    blockingErrors: [alreadyCancelled, alreadyRenewed],
  };
}

export const CancelLicenseRegistrationPageModule: Routes = [{ path: '', component: CancelLicenseRegistrationPage }];
