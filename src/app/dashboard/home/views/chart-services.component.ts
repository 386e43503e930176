/*
 * Passes the shared status chart a heading, the five request statuses in the order of the bars,
 * and the loader with the counts.
 */
import { Component, input } from '@angular/core';
import { SubmittedRequestsPage } from '../../../api/shared';
import { LoadState } from '../../../common/page/loaded.directive';
import { StatusChartComponent } from './status-chart.component';

/** Chart of the user's service requests by status. */
@Component({
  selector: 'app-chart-services',
  imports: [StatusChartComponent],
  template: `
    <app-status-chart
      heading="dashboard.ticketsAndServices.tabs.services.label"
      [statuses]="['new', 'update', 'inprogress', 'completed', 'closed']"
      [loader]="vdata()"
    />
  `,
})
export class ChartServicesComponent {
  /**
   * The loader itself, not its value, so that the chart can show a skeleton before the counts
   * arrive.
   */
  readonly vdata = input.required<LoadState<SubmittedRequestsPage | null>>();
}
