/*
 * Hands the items of a loaded page of requests to the shared list and opens the request that the
 * user selects there.
 */
import { Component, input } from '@angular/core';
import { SubmittedRequestsPage } from '../../../api/shared';
import { createOpenHandler, getRequestUrl } from '../../shared/submission';
import { SubmissionListComponent } from '../../shared/submission-list.component';

/** List of the user's latest service requests. */
@Component({
  selector: 'app-services-view',
  imports: [SubmissionListComponent],
  template: `
    <app-submission-list
      allUrl="/auth/dashboard/services"
      [items]="submittedServices()?.items"
      (opened)="onClickNavigation($event)"
    />
  `,
})
export class ServicesViewComponent {
  /**
   * While this is null or undefined, the list gets undefined instead of an empty array.
   */
  readonly submittedServices = input<SubmittedRequestsPage | null>();
  /**
   * `getRequestUrl` makes this handler open requests, not tickets.
   */
  readonly onClickNavigation = createOpenHandler(getRequestUrl);
}
