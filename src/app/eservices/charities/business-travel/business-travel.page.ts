import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RequestToIssueATravelPermitClient,
  RequestToIssueATravelPermitRequestDetail,
} from '../../../api/request-to-issue-a-travel-permit';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowListComponent } from '../../request-form/row-list.component';
import { definition } from './business-travel.definition';

/** Page where a charity requests a travel permit for up to four employees. */
@Component({
  selector: 'app-business-travel',
  imports: [RequestFormComponent, RowListComponent],
  template: `<app-request-form [page]="this"><app-row-list [list]="delegation" /></app-request-form>`,
})
export class BusinessTravelPage extends RequestPage<RequestToIssueATravelPermitRequestDetail> {
  private readonly travelPermitClient = inject(RequestToIssueATravelPermitClient);

  protected readonly delegation = new RowList(this, {
    key: 'employee',
    columns: { fullName: 'forms.labels.fullName' },
    minRows: 1,
    maxRows: 4,
    messages: {
      incomplete: 'forms.validations.fillNessacryVisitor',
      duplicate: 'forms.notifications.submit.visitorAlreadyAdded',
      full: 'forms.notifications.submit.visitorLimit',
      count: 'forms.validations.fillAtLeastOneVisitor',
      remove: 'forms.notifications.submit.removeVisitor',
    },
    hasNarrowDialog: true,
    marksAllAddedRowsAsNew: true,
    deleteStoredRow: (id) => this.travelPermitClient.deletBoardOfEmployee(id),
  });

  override readonly config: RequestConfig<RequestToIssueATravelPermitRequestDetail> = {
    service: 'BusinessTravel',
    entityName: 'qz_requesttoissueatravelpermit',
    client: this.travelPermitClient,
    titles: { new: 'forms.headers.businessTravel', ...submittedTitles('forms.headers.businessTravelUpdateRequest') },
    accountMapping: {
      association: 'organization.name',
      email: 'contact.emailAddress',
      applicantName: 'contact.fullName',
      mobileNumber: 'contact.mobileNumber',
      date: 'today',
      time: 'now',
    },
    definitions: { new: () => definition(this.delegation) },
  };
}

export const BusinessTravelPageModule: Routes = [{ path: '', component: BusinessTravelPage }];
