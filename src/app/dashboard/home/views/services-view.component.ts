import { Component, input } from '@angular/core';
import { RequestSummary, SubmittedRequestsPage } from '../../../api/shared';
import { addressBelow, opensAt, requestAddress } from '../../shared/submission';
import { SubmissionListComponent } from '../../shared/submission-list.component';

/** The back office keeps tents and distributed meals as one service, whose requests have a form for each kind. */
const TENT_AND_MEALS = '378c3b99-a18a-ec11-b811-00155d01957a';
const MEALS = '266990001';

/** The latest requests on the dashboard. */
@Component({
  selector: 'app-services-view',
  imports: [SubmissionListComponent],
  template: `
    <app-submission-list
      all="/auth/dashboard/services"
      [items]="submittedServices()?.items"
      (opened)="onClickNavigation($event)"
    />
  `,
})
export class ServicesViewComponent {
  readonly submittedServices = input<SubmittedRequestsPage | null>();
  readonly onClickNavigation = opensAt((request: RequestSummary) => {
    if (request.requestType?.value !== TENT_AND_MEALS) return requestAddress(request);
    const form = String(request.requestTypes) === MEALS ? 'meals-distribution' : 'request-to-issue-a-tent-permit';
    return addressBelow(`/auth/dashboard/${form}`, request);
  });
}
