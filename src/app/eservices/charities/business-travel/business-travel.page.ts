import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RequestToIssueATravelPermitClient,
  RequestToIssueATravelPermitRequestDetail,
} from '../../../api/request-to-issue-a-travel-permit';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowListComponent } from '../../request-form/row-list.component';
import { definition } from './business-travel.definition';

/** A charity sends up to four of its employees abroad. */
@Component({
  selector: 'app-business-travel',
  imports: [RequestFormComponent, RowListComponent],
  template: `<app-request-form [page]="this"><app-row-list [list]="delegation" /></app-request-form>`,
})
export class BusinessTravelPage extends RequestPage<RequestToIssueATravelPermitRequestDetail> {
  private readonly travels = inject(RequestToIssueATravelPermitClient);

  protected readonly delegation = new RowList(this, {
    key: 'employee',
    cells: { fullName: 'forms.labels.fullName' },
    least: 1,
    most: 4,
    texts: {
      incomplete: 'forms.validations.fillNessacryVisitor',
      repeated: 'forms.notifications.submit.visitorAlreadyAdded',
      full: 'forms.notifications.submit.visitorLimit',
      count: 'forms.validations.fillAtLeastOneVisitor',
      remove: 'forms.notifications.submit.removeVisitor',
    },
    narrow: true,
    delete: (id) => this.travels.deletBoardOfEmployee(id),
  });

  override readonly request: RequestDeclaration<RequestToIssueATravelPermitRequestDetail> = {
    service: 'BusinessTravel',
    entityName: 'qz_requesttoissueatravelpermit',
    client: this.travels,
    titles: { new: 'forms.headers.businessTravel', ...sent('forms.headers.businessTravelUpdateRequest') },
    account: {
      association: 'organization.name',
      email: 'contact.emailAddress',
      applicantName: 'contact.fullName',
      mobileNumber: 'contact.mobileNumber',
      date: 'today',
      time: 'now',
    },
    definitions: { new: () => definition(() => this.delegation.add()) },
  };
}

export const BusinessTravelPageModule: Routes = [{ path: '', component: BusinessTravelPage }];
