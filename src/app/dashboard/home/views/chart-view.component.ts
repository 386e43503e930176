/*
 * Passes the shared status chart a heading, four ticket statuses in the order of the bars, and the
 * loader. Tickets have no `update` bar here.
 */
import { Component, input } from '@angular/core';
import { SubmittedRequestsPage } from '../../../api/shared';
import { LoadState } from '../../../common/page/loaded.directive';
import { StatusChartComponent } from './status-chart.component';

/** Chart of the user's tickets by status. */
@Component({
  selector: 'app-chart-view',
  imports: [StatusChartComponent],
  template: `
    <app-status-chart
      heading="dashboard.ticketsAndServices.tabs.tickets.label"
      [statuses]="['new', 'inprogress', 'completed', 'closed']"
      [loader]="vdata()"
    />
  `,
})
export class ChartViewComponent {
  /**
   * Passed on unread: the chart waits for this loader and takes the counts from its value.
   */
  readonly vdata = input.required<LoadState<SubmittedRequestsPage | null>>();
}
