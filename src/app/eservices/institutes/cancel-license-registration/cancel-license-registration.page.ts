import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  LicensingIslamicInstitutionClient,
  LicensingIslamicInstitutionRequestDetail,
} from '../../../api/licensing-islamic-institution';
import { CancellationPage, cancellationForm } from '../../request-form/cancellation-page';
import { cancelled, renewed, RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { attachments, licence } from '../new-license-registration/new-license-registration.definition';

/** An institute or centre gives its licence back. */
@Component({
  selector: 'app-cancel-license-registration',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelLicenseRegistrationPage extends CancellationPage<LicensingIslamicInstitutionRequestDetail> {
  protected override readonly cancellations = inject(LicensingIslamicInstitutionClient);

  override readonly searchButton = 'forms.buttons.submit.label';
  protected override readonly successTitle = 'successMessageTitle';

  override readonly request: RequestDeclaration<LicensingIslamicInstitutionRequestDetail> = {
    service: 'CancelLicenseRegistration',
    entityName: 'qz_r_ircmu_islamicinstitute',
    client: inject(LicensingIslamicInstitutionClient),
    titles: { cancel: 'forms.headers.licensingIislamicInstitutionsAndMemorizationCentersCancelLicenseRegistration' },
    definitions: {
      new: () => cancellationForm([...licence(), ...attachments({ hide: () => true, sentHidden: true })]),
    },
    actionNeeded: { cancel: '3' },
    refusals: [cancelled, renewed],
  };
}

export const CancelLicenseRegistrationPageModule: Routes = [{ path: '', component: CancelLicenseRegistrationPage }];
