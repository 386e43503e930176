import { Component, inject, input } from '@angular/core';
import { CasesPage, CaseSummary } from '../../../api/auth';
import { CommonService } from '../../../common/common.service';
import { ticketAddress } from '../../shared/submission';
import { SubmissionListComponent } from '../../shared/submission-list.component';

/** The latest tickets on the dashboard. */
@Component({
  selector: 'app-ticket-view',
  imports: [SubmissionListComponent],
  template: `
    <app-submission-list
      all="/auth/dashboard/tickets"
      [items]="submittedCaseMangmentServices()?.items"
      (opened)="onClickNavigation($event)"
    />
  `,
})
export class TicketViewComponent {
  private readonly commonService = inject(CommonService);

  readonly submittedCaseMangmentServices = input<CasesPage | null>();

  onClickNavigation(ticket: CaseSummary) {
    this.commonService.openNextPage(ticketAddress(ticket));
  }
}
