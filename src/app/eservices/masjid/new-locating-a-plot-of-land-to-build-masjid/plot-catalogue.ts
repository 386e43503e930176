import { computed, inject } from '@angular/core';
import { defer, filter, Observable } from 'rxjs';
import {
  LocatingAPlotOfLandToBuildMasjidClient,
  LocatingAPlotOfLandToBuildMasjidRecord,
} from '../../../api/locating-a-plot-of-land-to-build-masjid';
import { Page } from '../../../api/shared';
import { CommonService } from '../../../common/common.service';
import { DataLoader, PagedDataLoader } from '../../../common/page/data-page';
import type { Model } from '../../../forms/form-definition';
import type { RequestPage } from '../../request-form/request-page';

export type Plot = LocatingAPlotOfLandToBuildMasjidRecord;
type LoadPlotPage = (page: number, size: number) => Observable<Page<Plot> | null>;

/** The plots of land on offer, filtered and sent page by page by the back office. A request names one of them. */
export class PlotCatalogue {
  private readonly client = inject(LocatingAPlotOfLandToBuildMasjidClient);
  private readonly commonService = inject(CommonService);

  readonly listLoader: PagedDataLoader<Plot, [loadPage: LoadPlotPage]>;
  /** The plot that was chosen last, here or in the request. */
  readonly selectedPlotLoader: DataLoader<Plot | null, [id: string]>;

  readonly isReadOnly = computed(() => this.page.mode() === 'preview');
  readonly selectedPlotId = computed<string | undefined>(() => this.page.model()['landnumberId']);
  /** It stays in sight, whatever the list shows. Of a plot that is not on offer any more the request still knows the number. */
  readonly selectedPlot = computed<Plot | undefined>(() => {
    const id = this.selectedPlotId();
    const loadedPlot = this.selectedPlotLoader.value();
    if (!id) return undefined;
    if (loadedPlot?.id === id) return loadedPlot;
    const storedRequest = this.page.storedRequest() as Model | undefined;
    const landNumber = storedRequest?.['landnumberId']?.label;
    return landNumber ? ({ landNumber } as Plot) : undefined;
  });
  readonly unselectedPlots = computed(() => this.listLoader.items()?.filter(({ id }) => id !== this.selectedPlotId()));

  constructor(private readonly page: RequestPage) {
    this.listLoader = page.createPagedLoader((page, size, loadPage) => loadPage(page, size));
    page.requireBeforeSubmit('landnumberId', this);
    this.selectedPlotLoader = page.createLoader((id) =>
      this.client.getLocationOfPlotEntityById(id).pipe(filter((plot) => !!plot?.id)),
    );
  }

  /** Whether the list is on its way, or could not be read. */
  get isPending(): boolean {
    return this.listLoader.isPending;
  }

  /** Ends with the list. Where it fails, or has failed, what fits the form by now is asked for. */
  async settleWithRetry() {
    await this.listLoader.whenSettled();
    if (!this.isPending) return;
    this.applyFilter();
    await this.listLoader.whenSettled();
  }

  /** A new form has no filter yet. */
  resetFilter() {
    const [page, loadPage] = this.listLoader.latestArgs ?? [];
    const showsFirstPageUnfiltered = page === 1 && loadPage === this.loadAllPlots;
    if (!showsFirstPageUnfiltered) {
      this.listLoader.value.set(undefined);
      this.listLoader.load(1, this.loadAllPlots);
    }
    this.loadSelectedPlot();
  }

  /** The list as the page was left with it, also in another language. */
  reload() {
    const isFiltered = Object.values(this.getFilter()).some((value) => value !== undefined);
    this.listLoader.load(this.listLoader.pageIndex(), isFiltered ? this.loadFilteredPlots : this.loadAllPlots);
    this.loadSelectedPlot();
  }

  private loadSelectedPlot() {
    const id = this.selectedPlotId();
    if (id) this.selectedPlotLoader.load(id);
  }

  applyFilter(page = this.listLoader.pageIndex()) {
    this.listLoader.load(page, (page, size) =>
      this.commonService.withLoadingOverlay(this.loadFilteredPlots(page, size)),
    );
  }

  private readonly loadAllPlots: LoadPlotPage = (page, size) => this.client.getRequest2(page, size);

  /** What fits the form's criteria. */
  private readonly loadFilteredPlots: LoadPlotPage = (page, size) => {
    const { type, cost, region } = this.getFilter();
    return this.client.filterLocationOfPlotEntity(type, cost, region, '0', '', page, size);
  };

  private getFilter() {
    const { mosqueConstruction, expectedCost, region } = this.page.model();
    return { type: mosqueConstruction ?? undefined, cost: expectedCost ?? undefined, region: region ?? undefined };
  }

  /** Chooses a plot that is still on offer, or takes the choice back. */
  async toggleSelection(plot: Plot) {
    if (plot === this.selectedPlot()) {
      this.page.patchModel({ landnumberId: undefined });
      return;
    }
    const currentPlot = await this.loadPlot(plot.id);
    if (!currentPlot) return;
    this.selectedPlotLoader.cancel();
    this.selectedPlotLoader.value.set(currentPlot);
    this.page.patchModel({ landnumberId: currentPlot.id });
  }

  async loadPlot(id?: string): Promise<Plot | undefined> {
    const plotCall = defer(() => this.client.getLocationOfPlotEntityById(id));
    const plot = await this.page.firstValueUntilLeave(this.commonService.withLoadingOverlay(plotCall));
    if (plot?.id) return plot;
    this.commonService.showGenericError();
    return undefined;
  }
}
