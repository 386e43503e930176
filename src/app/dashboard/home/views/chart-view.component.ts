import { Component, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AuthClient } from '../../../api/auth';
import { Load } from '../../../common/page/data-page';
import { LoadedDirective } from '../../../common/page/loaded.directive';
import { Status, StatusChartComponent } from './status-chart.component';

/** The person's tickets by their status. */
@Component({
  selector: 'app-chart-view',
  imports: [LoadedDirective, StatusChartComponent, TranslatePipe],
  template: `
    <h2 class="velmo-heading">{{ heading | translate }}</h2>
    <app-status-chart
      *appLoaded="vdata; skeleton: 'chart'; let counts"
      [heading]="heading"
      [statuses]="statuses"
      [counts]="counts"
    />
  `,
})
export class ChartViewComponent {
  private readonly client = inject(AuthClient);

  readonly heading = 'dashboard.ticketsAndServices.tabs.tickets.label';
  readonly statuses: Status[] = ['new', 'inprogress', 'completed', 'closed'];
  readonly vdata = new Load(() => this.client.getProvidedServicesdashboardForCase());

  constructor() {
    this.vdata.ask();
    inject(TranslateService)
      .onLangChange.pipe(takeUntilDestroyed())
      .subscribe(() => this.vdata.ask());
    inject(DestroyRef).onDestroy(() => this.vdata.stop());
  }
}
