import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SubmittedRequestsPage } from '../../../api/shared';
import { SkeletonLoaderComponent } from '../../../shell/skeleton-loader.component';
import { Status, StatusChartComponent } from './status-chart.component';

/** The person's requests by their status. */
@Component({
  selector: 'app-chart-services',
  imports: [SkeletonLoaderComponent, StatusChartComponent, TranslatePipe],
  template: `
    <h2 class="velmo-heading">{{ heading | translate }}</h2>
    @if (isLoading()) {
      <app-skeleton-loader type="chart" />
    } @else {
      <app-status-chart [heading]="heading" [statuses]="statuses" [counts]="vdata()" />
    }
  `,
})
export class ChartServicesComponent {
  readonly heading = 'dashboard.ticketsAndServices.tabs.services.label';
  readonly statuses: Status[] = ['new', 'update', 'inprogress', 'completed', 'closed'];

  readonly vdata = input<SubmittedRequestsPage | null>();
  readonly isLoading = input(false);
}
