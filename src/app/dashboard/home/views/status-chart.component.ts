import { Component, computed, effect, ElementRef, inject, input, resource, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { BarController, BarElement, CategoryScale, Chart, ChartOptions, LinearScale } from 'chart.js';
import { SubmittedRequestsPage } from '../../../api/shared';
import { LoadedDirective, LoadState } from '../../../common/page/loaded.directive';
import { SettingsService } from '../../../common/settings.service';
import { prefersReducedMotion } from '../../../device/reduced-motion';

/** Maps each status to its bar in the chart. `count` is the API field with the number of submissions. */
const STATUS_BARS = {
  new: { count: 'newStatusCount', color: '#428737' },
  update: { count: 'awaitingCustomerUpdatesStatusCount', color: '#001E7B' },
  inprogress: { count: 'inProgressStatusCount', color: '#1EA3B2' },
  completed: { count: 'completedStatusCount', color: '#D6B65C' },
  closed: { count: 'rejectedStatusCount', color: '#601313' },
} as const;

export type Status = keyof typeof STATUS_BARS;

Chart.register(BarController, BarElement, CategoryScale, LinearScale);

/** Bar chart that shows the number of submissions in each status. */
@Component({
  selector: 'app-status-chart',
  imports: [LoadedDirective, TranslatePipe],
  template: `
    <h2 class="velmo-heading">{{ heading() | translate }}</h2>
    <div *appLoaded="loader(); skeleton: 'chart'" class="velmo-card">
      @if (font.hasValue()) {
        <canvas #canvas role="img" tabindex="0" [attr.aria-label]="ariaLabel()"></canvas>
      }
    </div>
  `,
  styles: `
    .velmo-card {
      position: relative;
      height: 282px;
      padding: var(--velmo-space-4) var(--velmo-space-2);
      background: var(--velmo-chart-plate);
    }
    @media (max-width: 340px) {
      .velmo-card {
        padding-inline: var(--velmo-space-1);
      }
    }
  `,
})
export class StatusChartComponent {
  private readonly translate = inject(TranslateService);
  private readonly language = toSignal(this.translate.onLangChange);
  private readonly theme = toSignal(inject(SettingsService).themeColor);
  /**
   * Font of the chart's labels. It must load before the chart, because a canvas does not update its text when a font
   * loads.
   */
  readonly font = resource({ loader: () => document.fonts.load("12px 'Velmo Sans'") });

  readonly heading = input.required<string>();
  readonly statuses = input.required<readonly Status[]>();
  readonly loader = input.required<LoadState<SubmittedRequestsPage | null>>();

  private readonly canvas = viewChild<ElementRef<HTMLCanvasElement>>('canvas');
  private readonly isDark = computed(() => this.theme() === 'blackTheme');

  /**
   * Number of submissions in each status. Equal numbers do not trigger an update, because this would repeat the chart's
   * animation.
   */
  private readonly counts = computed(
    () => this.statuses().map((status): number => this.loader().value()?.[STATUS_BARS[status].count] ?? 0),
    { equal: (counts, others) => String(counts) === String(others) },
  );

  readonly data = computed(() => {
    this.language();
    const statuses = this.statuses();
    return {
      // An array makes Chart.js show each word on its own line, because the bars are narrower than the labels.
      labels: statuses.map((status) =>
        this.translate.instant(`dashboard.ticketsAndServices.tabs.services.tags.${status}`).split(' '),
      ),
      datasets: [
        {
          data: this.counts(),
          backgroundColor: statuses.map((status) => (this.isDark() ? '#000000' : STATUS_BARS[status].color)),
          maxBarThickness: 38,
          borderRadius: 3,
        },
      ],
    };
  });

  /** Text for screen readers with all numbers of the chart. */
  readonly ariaLabel = computed(() => {
    const { labels, datasets } = this.data();
    const counts = labels.map((words, index) => `${words.join(' ')}: ${datasets[0].data[index]}`);
    return [this.translate.instant(this.heading()), ...counts].join('. ');
  });

  readonly options = computed((): ChartOptions<'bar'> => {
    this.language();
    const isArabic = document.dir === 'rtl';
    const ticks = { color: this.isDark() ? 'white' : 'black', font: { family: 'Velmo Sans', size: 12 } };
    const grid = { drawTicks: false, color: this.isDark() ? 'rgb(255 255 255 / 25%)' : 'rgb(0 0 0 / 10%)' };
    return {
      // Shows Western digits (0–9) in Arabic, too, like the rest of the app.
      locale: 'en',
      responsive: true,
      maintainAspectRatio: false,
      ...(prefersReducedMotion() && { animation: false }),
      scales: {
        x: { reverse: isArabic, ticks: { ...ticks, maxRotation: 0, autoSkip: false }, grid: { display: false } },
        y: { position: isArabic ? 'right' : 'left', beginAtZero: true, ticks: { ...ticks, precision: 0 }, grid },
      },
    };
  });

  constructor() {
    effect((onCleanup) => {
      const canvas = this.canvas()?.nativeElement;
      if (!canvas) return;
      const chart = new Chart(canvas, { type: 'bar', data: this.data(), options: this.options() });
      onCleanup(() => chart.destroy());
    });
  }
}
