import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { CancelCharitiesLicenseRegistrationClient } from '../../../api/cancel-charities-license-registration';
import {
  NewCharitiesLicenseRegistrationClient,
  NewCharitiesLicenseRegistrationRequestDetail,
} from '../../../api/new-charities-license-registration';
import { getOptionValue } from '../../../forms/option-lists.service';
import { Model } from '../../../forms/form-definition';
import { CancellationPage, cancellationTitles } from '../../request-form/cancellation-page';
import { alreadyCancelled, RequestConfig } from '../../request-form/request-config';
import { getFileFields } from '../../request-form/request-data';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RowsComponent } from '../../request-form/rows.component';
import { attachmentFields, boardMemberColumns } from '../new-licensing-charities/new-licensing-charities.definition';
import { definition } from './cancel-licensing-charities.definition';

/** Page where a charity cancels its licence. */
@Component({
  selector: 'app-cancel-licensing-charities',
  imports: [RequestFormComponent, RowsComponent],
  template: `
    <app-request-form [page]="this">
      <app-rows
        titleKey="forms.labels.BoardofDirectors"
        [rows]="model()['boardOfDirectorsList']"
        [columns]="boardMemberColumns"
      />
    </app-request-form>
  `,
})
export class CancelLicensingCharitiesPage extends CancellationPage<NewCharitiesLicenseRegistrationRequestDetail> {
  protected override readonly cancellationClient = inject(CancelCharitiesLicenseRegistrationClient);
  protected readonly boardMemberColumns = boardMemberColumns;

  protected override readonly subjectField = 'charityName';

  override readonly config: RequestConfig<NewCharitiesLicenseRegistrationRequestDetail> = {
    service: 'CancelLicensingCharities',
    entityName: 'qz_charities_newlicense',
    client: inject(NewCharitiesLicenseRegistrationClient),
    titles: cancellationTitles(
      'forms.headers.licensingIislamicInstitutionsAndMemorizationCentersCancelLicenseRegistration',
    ),
    accountMapping: { email: 'loggedInUser.emailAddress', companyCenterName: 'organization.name' },
    definitions: { new: definition },
    actionNeeded: 3,
    blockingErrors: [alreadyCancelled, { appliesTo: ({ canRenew }) => canRenew, message: 'canModifyExternalCharity' }],
  };

  protected override getFormValuesFromStoredRequest(licence: NewCharitiesLicenseRegistrationRequestDetail): Model {
    // The form does not show the files of the licence, but the request body contains them.
    const files = getFileFields([attachmentFields()]).map(({ key }) => [key, this.getStoredFiles(licence, key)]);
    // The account fills in the e-mail address only in a new cancellation. A correction would keep that of the licence.
    const userEmail = this.mode() === 'correction' && this.auth.contact.value?.loggedInUser?.emailAddress;
    return { ...Object.fromEntries(files), email: userEmail || licence.email };
  }

  /**
   * Creates the request body from all data of the licence, with the codes of its options. The user cannot attach
   * documents to a cancellation.
   */
  protected override createRequestBody(licence: Model): Model {
    const { workingDays, workingPeriod } = licence;
    return {
      ...licence,
      workingDays: workingDays?.map(getOptionValue),
      workingPeriod: workingPeriod?.map(getOptionValue),
      documents: [],
      previousDocuments: [],
    };
  }
}

export const CancelLicensingCharitiesPageModule: Routes = [{ path: '', component: CancelLicensingCharitiesPage }];
