import { Component, computed } from '@angular/core';
import { Routes } from '@angular/router';
import { CaseSummary } from '../../api/auth';
import { opensAt, ticketAddress } from '../shared/submission';
import { SubmissionsPage, SubmissionsPageImports } from '../shared/submissions.page';

const PAGER_ABOVE = 10;

/** Every ticket that the signed-in person has opened. */
@Component({
  selector: 'app-tickets',
  imports: SubmissionsPageImports,
  templateUrl: '../shared/submissions.page.html',
  styleUrl: '../shared/submissions.page.css',
})
export class TicketsPage extends SubmissionsPage<CaseSummary> {
  readonly title = 'dashboard.ticketsAndServices.tabs.tickets.label';
  readonly onClickNavigation = opensAt(ticketAddress);
  override readonly hasPager = computed(() => this.submissions.totalCount() > PAGER_ABOVE);

  protected all(pageIndex: number, pageSize: number) {
    return this.client.getProvidedCases(pageIndex, pageSize);
  }

  protected filtered(filter: object, pageIndex: number, pageSize: number) {
    return this.client.getFilterSubmittedCase(filter, pageIndex, pageSize);
  }
}

export const TicketsPageModule: Routes = [{ path: '', component: TicketsPage }];
