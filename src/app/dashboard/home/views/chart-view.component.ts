import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SubmittedRequestsPage } from '../../../api/shared';
import { Awaited, LoadedDirective } from '../../../common/page/loaded.directive';
import { Status, StatusChartComponent } from './status-chart.component';

/** The person's tickets by their status. */
@Component({
  selector: 'app-chart-view',
  imports: [LoadedDirective, StatusChartComponent, TranslatePipe],
  template: `
    <h2 class="velmo-heading">{{ heading | translate }}</h2>
    <app-status-chart
      *appLoaded="vdata(); skeleton: 'chart'; let counts"
      [heading]="heading"
      [statuses]="statuses"
      [counts]="counts"
    />
  `,
})
export class ChartViewComponent {
  readonly heading = 'dashboard.ticketsAndServices.tabs.tickets.label';
  readonly statuses: Status[] = ['new', 'inprogress', 'completed', 'closed'];

  readonly vdata = input.required<Awaited<SubmittedRequestsPage | null>>();
}
