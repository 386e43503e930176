import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  LicensingIslamicInstitutionClient,
  LicensingIslamicInstitutionRequestDetail,
} from '../../../api/licensing-islamic-institution';
import { CertificationAttachmentComponent } from '../../../forms/certification-attachment.component';
import { cancelled, renewed, RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-license-registration.definition';

const title = 'forms.headers.licensingIislamicInstitutionsAndMemorizationCenters';

/** An Islamic institute or memorization centre applies for its licence, and renews or changes it. */
@Component({
  selector: 'app-new-license-registration',
  imports: [CertificationAttachmentComponent, RequestFormComponent],
  template: `
    <app-request-form [page]="this"><app-certification-attachment [attachment]="issued()" /></app-request-form>
  `,
})
export class NewLicenseRegistrationPage extends RequestPage<LicensingIslamicInstitutionRequestDetail> {
  override readonly request: RequestDeclaration<LicensingIslamicInstitutionRequestDetail> = {
    service: 'NewLicenseRegistration',
    followUps: { renew: 'RenewLicenseRegistration', modify: 'ModifyLicenseRegistration' },
    entityName: 'qz_r_ircmu_islamicinstitute',
    client: inject(LicensingIslamicInstitutionClient),
    termsAndConditions: { audience: '4', group: '14', card: '0' },
    titles: {
      new: `${title}NewLicenseRegistration`,
      renew: `${title}RenewLicenseRegistration`,
      modify: `${title}ModifyLicenseRegistration`,
      ...sent(`${title}LicenseRegistration`),
    },
    slugs: { renew: 'renew-license-registration', modify: 'modify-license-registration-information' },
    account: { email: 'loggedInUser.emailAddress', companyCenterName: 'organization.name' },
    definitions: { new: definition },
    actionNeeded: { new: '1', renew: '2', modify: '4', correction: '2' },
    refusals: [renewed, cancelled],
  };
}

export const NewLicenseRegistrationPageModule: Routes = [{ path: '', component: NewLicenseRegistrationPage }];
