import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { CaseSummary } from '../../api/auth';
import { createOpenHandler, getTicketUrl } from '../shared/submission';
import { SubmissionsPage, SubmissionsPageImports } from '../shared/submissions.page';

/** Page that lists all tickets of the signed-in user. */
@Component({
  selector: 'app-tickets',
  imports: SubmissionsPageImports,
  templateUrl: '../shared/submissions.page.html',
  styleUrl: '../shared/submissions.page.css',
})
export class TicketsPage extends SubmissionsPage<CaseSummary> {
  readonly title = 'dashboard.ticketsAndServices.tabs.tickets.label';
  readonly onClickNavigation = createOpenHandler(getTicketUrl);

  protected loadAllSubmissions(pageIndex: number, pageSize: number) {
    return this.client.getProvidedCases(pageIndex, pageSize);
  }

  protected loadFilteredSubmissions(filter: object, pageIndex: number, pageSize: number) {
    return this.client.getFilterSubmittedCase(filter, pageIndex, pageSize);
  }
}

export const TicketsPageModule: Routes = [{ path: '', component: TicketsPage }];
