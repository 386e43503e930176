/*
 * Hands the items of a loaded page of tickets to the shared list and opens the ticket that the
 * user selects there.
 */
import { Component, input } from '@angular/core';
import { CasesPage } from '../../../api/auth';
import { createOpenHandler, getTicketUrl } from '../../shared/submission';
import { SubmissionListComponent } from '../../shared/submission-list.component';

/** List of the user's latest tickets. */
@Component({
  selector: 'app-ticket-view',
  imports: [SubmissionListComponent],
  template: `
    <app-submission-list
      allUrl="/auth/dashboard/tickets"
      [items]="submittedCaseMangmentServices()?.items"
      (opened)="onClickNavigation($event)"
    />
  `,
})
export class TicketViewComponent {
  /**
   * While this is null or undefined, the list gets undefined instead of an empty array.
   */
  readonly submittedCaseMangmentServices = input<CasesPage | null>();
  /**
   * `getTicketUrl` makes this handler open tickets, not requests.
   */
  readonly onClickNavigation = createOpenHandler(getTicketUrl);
}
