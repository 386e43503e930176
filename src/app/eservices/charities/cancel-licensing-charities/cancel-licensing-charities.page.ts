import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { CancelCharitiesLicenseRegistrationClient } from '../../../api/cancel-charities-license-registration';
import {
  NewCharitiesLicenseRegistrationClient,
  NewCharitiesLicenseRegistrationRequestDetail,
} from '../../../api/new-charities-license-registration';
import { valueOf } from '../../../forms/choice-lists.service';
import { Model } from '../../../forms/definition';
import { CancellationPage, titled } from '../../request-form/cancellation-page';
import { cancelled, RequestDeclaration } from '../../request-form/request-declaration';
import { fileFieldsOf } from '../../request-form/request-data';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RowsComponent } from '../../request-form/rows.component';
import { attachments, boardMember } from '../new-licensing-charities/new-licensing-charities.definition';
import { definition } from './cancel-licensing-charities.definition';

/** A charity gives its licence back. */
@Component({
  selector: 'app-cancel-licensing-charities',
  imports: [RequestFormComponent, RowsComponent],
  template: `
    <app-request-form [page]="this">
      <app-rows
        caption="forms.labels.BoardofDirectors"
        [rows]="model()['boardOfDirectorsList']"
        [cells]="boardMember"
      />
    </app-request-form>
  `,
})
export class CancelLicensingCharitiesPage extends CancellationPage<NewCharitiesLicenseRegistrationRequestDetail> {
  protected override readonly cancellations = inject(CancelCharitiesLicenseRegistrationClient);
  protected readonly boardMember = boardMember;

  protected override readonly subject = 'charityName';

  override readonly request: RequestDeclaration<NewCharitiesLicenseRegistrationRequestDetail> = {
    service: 'CancelLicensingCharities',
    entityName: 'qz_charities_newlicense',
    client: inject(NewCharitiesLicenseRegistrationClient),
    titles: titled('forms.headers.licensingIislamicInstitutionsAndMemorizationCentersCancelLicenseRegistration'),
    account: { email: 'loggedInUser.emailAddress', companyCenterName: 'organization.name' },
    definitions: { new: definition },
    actionNeeded: 3,
    refusals: [cancelled, { when: ({ canRenew }) => canRenew, message: 'canModifyExternalCharity' }],
  };

  protected override fromStored(licence: NewCharitiesLicenseRegistrationRequestDetail): Model {
    return Object.fromEntries(fileFieldsOf([attachments()]).map(({ key }) => [key, this.filesOf(licence, key)]));
  }

  /** The licence goes along as it is shown. It keeps its documents: the cancellation brings none. */
  protected override bodyOf(licence: Model): Model {
    const { workingDays, workingPeriod } = licence;
    return {
      ...licence,
      workingDays: workingDays?.map(valueOf),
      workingPeriod: workingPeriod?.map(valueOf),
      documents: [],
      previousDocuments: [],
    };
  }
}

export const CancelLicensingCharitiesPageModule: Routes = [{ path: '', component: CancelLicensingCharitiesPage }];
