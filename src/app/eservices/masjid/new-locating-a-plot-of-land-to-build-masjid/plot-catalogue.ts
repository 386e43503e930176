import { computed, inject } from '@angular/core';
import { filter, map, Observable } from 'rxjs';
import { isEmptyJson } from '../../../api/core';
import {
  LocatingAPlotOfLandToBuildMasjidClient,
  LocatingAPlotOfLandToBuildMasjidRecord,
} from '../../../api/locating-a-plot-of-land-to-build-masjid';
import { Page } from '../../../api/shared';
import { CommonService } from '../../../common/common.service';
import { DataLoader, PagedDataLoader, withRequestedPage } from '../../../common/page/data-page';
import { isOptionSelected, Model } from '../../../forms/form-definition';
import type { RequestPage } from '../../request-form/request-page';

export type Plot = LocatingAPlotOfLandToBuildMasjidRecord;
/** Values of the filter fields in the form. */
type PlotFilters = { type?: string; cost?: string; region?: string };

/** Paged list of the plots of land that users can request. The user filters the list and selects one plot. */
export class PlotCatalogue {
  private readonly client = inject(LocatingAPlotOfLandToBuildMasjidClient);
  private readonly commonService = inject(CommonService);

  readonly listLoader: PagedDataLoader<Plot, [filters?: PlotFilters]>;
  /**
   * Loads the selected plot of land separately, because the visible page of the list may not contain it. The ID is no
   * argument of `load()`, so that a new call does not clear the plot that the page shows.
   */
  readonly selectedPlotLoader: DataLoader<Plot | null>;

  readonly isReadOnly = computed(() => this.page.mode() === 'preview');
  readonly selectedPlotId = computed<string | undefined>(() => this.page.model()['landnumberId']);
  /** Selected plot of land. If the plot is no longer available, this object contains only the plot number. */
  readonly selectedPlot = computed<Plot | undefined>(() => {
    const id = this.selectedPlotId();
    const loadedPlot = this.selectedPlotLoader.value();
    if (!id) return undefined;
    if (loadedPlot?.id === id) return loadedPlot;
    const storedPlot = (this.page.storedRequest() as Model | undefined)?.['landnumberId'];
    const isStoredPlot = isOptionSelected(storedPlot, id);
    return isStoredPlot && storedPlot.label ? ({ landNumber: storedPlot.label } as Plot) : undefined;
  });
  readonly unselectedPlots = computed(() => this.listLoader.items()?.filter(({ id }) => id !== this.selectedPlotId()));

  constructor(private readonly page: RequestPage) {
    this.listLoader = page.createPagedLoader((page, size, filters?: PlotFilters) =>
      this.loadPlots(page, size, filters),
    );
    this.selectedPlotLoader = page.createLoader(() =>
      this.loadPlot(this.selectedPlotId()!).pipe(filter((plot) => plot !== null)),
    );
  }

  /**
   * Loads a page of the list with the filters in the form, and the selected plot. By default, loads the visible page again,
   * for example after the user has changed the language.
   */
  reloadPlots(pageIndex = this.listLoader.pageIndex()) {
    const filters = this.getSelectedPlotFilters();
    const isFiltered = Object.values(filters).some((value) => value !== undefined);
    this.listLoader.load(pageIndex, isFiltered ? filters : undefined);
    this.loadSelectedPlot();
  }

  /** Loads the data of the selected plot of land, if there is one. */
  private loadSelectedPlot() {
    if (this.selectedPlotId()) this.selectedPlotLoader.load();
  }

  loadFilteredPlotPage(pageIndex = this.listLoader.pageIndex()) {
    this.listLoader.load(pageIndex, this.getSelectedPlotFilters());
  }

  private loadPlots(pageIndex: number, size: number, filters?: PlotFilters): Observable<Page<Plot> | null> {
    if (!filters) return this.client.getRequest2(pageIndex, size).pipe(withRequestedPage({ pageIndex }));
    const { type, cost, region } = filters;
    return this.client.filterLocationOfPlotEntity(type, cost, region, '0', '', pageIndex, size);
  }

  private getSelectedPlotFilters(): PlotFilters {
    const { mosqueConstruction, expectedCost, region } = this.page.model();
    return { type: mosqueConstruction ?? undefined, cost: expectedCost ?? undefined, region: region ?? undefined };
  }

  async togglePlotSelection(plot: Plot) {
    const isSelected = plot === this.selectedPlot();
    if (isSelected) this.page.patchModel({ landnumberId: undefined });
    else await this.selectPlot(plot);
  }

  /** Selects a plot of land. If it fails to load, shows an error and keeps the previous selection. */
  private async selectPlot({ id }: Plot) {
    const plot = await this.loadPlotOrShowError(id!);
    if (!plot) return;
    this.page.patchModel({ landnumberId: id });
    // Cancels the call for the previously selected plot, whose response would replace the new one.
    this.selectedPlotLoader.clear();
    this.selectedPlotLoader.value.set(plot);
  }

  /** Loads the latest data of a plot of land. Emits null if the plot is no longer available. */
  private loadPlot(id: string): Observable<Plot | null> {
    // The response may lack the ID of the plot.
    const withId = (plot: Plot | null) => (plot && !isEmptyJson(plot) ? Object.assign(plot, { id }) : null);
    return this.client.getLocationOfPlotEntityById(id).pipe(map(withId));
  }

  /** Loads the latest data of a plot of land. Shows an error message if the plot is no longer available. */
  async loadPlotOrShowError(plotId: string): Promise<Plot | undefined> {
    const plot = await this.commonService.send(this.loadPlot(plotId));
    if (plot) return plot;
    this.commonService.showGenericError();
    return undefined;
  }
}
