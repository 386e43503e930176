import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  LicensingIslamicInstitutionClient,
  LicensingIslamicInstitutionRequestDetail,
} from '../../../api/licensing-islamic-institution';
import { CertificationAttachmentComponent } from '../../../forms/certification-attachment.component';
import { alreadyCancelled, alreadyRenewed, RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-license-registration.definition';

const title = 'forms.headers.licensingIislamicInstitutionsAndMemorizationCenters';

/** Page where an Islamic institute or memorization centre requests, renews or modifies its licence. */
@Component({
  selector: 'app-new-license-registration',
  imports: [CertificationAttachmentComponent, RequestFormComponent],
  template: `
    <app-request-form [page]="this"><app-certification-attachment [attachment]="issuedDocuments()" /></app-request-form>
  `,
})
export class NewLicenseRegistrationPage extends RequestPage<LicensingIslamicInstitutionRequestDetail> {
  override readonly config: RequestConfig<LicensingIslamicInstitutionRequestDetail> = {
    service: 'NewLicenseRegistration',
    followUpServices: { renew: 'RenewLicenseRegistration', modify: 'ModifyLicenseRegistration' },
    entityName: 'qz_r_ircmu_islamicinstitute',
    client: inject(LicensingIslamicInstitutionClient),
    termsAndConditions: { audience: '4', group: '14', card: '0' },
    titles: {
      new: `${title}NewLicenseRegistration`,
      renew: `${title}RenewLicenseRegistration`,
      modify: `${title}ModifyLicenseRegistration`,
      ...submittedTitles(`${title}LicenseRegistration`),
    },
    slugs: { renew: 'renew-license-registration', modify: 'modify-license-registration-information' },
    accountMapping: { email: 'loggedInUser.emailAddress', companyCenterName: 'organization.name' },
    definitions: { new: definition },
    actionNeeded: { new: '1', renew: '2', modify: '4', correction: '2' },
    blockingErrors: [alreadyRenewed, alreadyCancelled],
  };
}

export const NewLicenseRegistrationPageModule: Routes = [{ path: '', component: NewLicenseRegistrationPage }];
