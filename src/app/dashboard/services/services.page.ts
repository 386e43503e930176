import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { RequestSummary } from '../../api/shared';
import { createOpenHandler, getListedRequestUrl } from '../shared/submission';
import { SubmissionsPage, SubmissionsPageImports } from '../shared/submissions.page';

/** Page that lists all service requests of the signed-in user. */
@Component({
  selector: 'app-services',
  imports: SubmissionsPageImports,
  templateUrl: '../shared/submissions.page.html',
  styleUrl: '../shared/submissions.page.css',
})
export class ServicesPage extends SubmissionsPage<RequestSummary> {
  readonly title = 'dashboard.services.title';
  readonly onClickNavigation = createOpenHandler(getListedRequestUrl);

  protected override getInitialPageSize() {
    return 8;
  }

  protected loadAllSubmissions(pageIndex: number, pageSize: number) {
    return this.client.getProvidedServices(pageIndex, pageSize);
  }

  protected loadFilteredSubmissions(filter: object, pageIndex: number, pageSize: number) {
    return this.client.getFilterSubmittedServices(filter, pageIndex, pageSize);
  }
}

export const ServicesPageModule: Routes = [{ path: '', component: ServicesPage }];
