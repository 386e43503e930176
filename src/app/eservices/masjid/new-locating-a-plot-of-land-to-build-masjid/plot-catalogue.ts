import { computed, inject } from '@angular/core';
import { defer, Observable, of } from 'rxjs';
import {
  LocatingAPlotOfLandToBuildMasjidClient,
  LocatingAPlotOfLandToBuildMasjidRecord,
} from '../../../api/locating-a-plot-of-land-to-build-masjid';
import { Page } from '../../../api/shared';
import { CommonService } from '../../../common/common.service';
import { Load, PagedLoad } from '../../../common/page/data-page';
import type { Awaited } from '../../../common/page/loaded.directive';
import type { Model } from '../../../forms/definition';
import type { RequestPage } from '../../request-form/request-page';

export type Plot = LocatingAPlotOfLandToBuildMasjidRecord;
type PageQuestion = (page: number, size: number) => Observable<Page<Plot> | null>;

/** The plots of land on offer, filtered and sent page by page by the back office. A request names one of them. */
export class PlotCatalogue {
  private readonly client = inject(LocatingAPlotOfLandToBuildMasjidClient);
  private readonly commonService = inject(CommonService);

  readonly list: PagedLoad<Plot, [ask: PageQuestion]>;
  /** The one plot that a submitted request shows. */
  private readonly own: Load<Plot | null, [id?: string]>;

  readonly locked = computed(() => this.page.mode() === 'preview');
  readonly shown = computed<Awaited<unknown>>(() => (this.locked() ? this.own : this.list));
  readonly plots = computed<Plot[]>(() => {
    const own = this.own.answer();
    if (!this.locked()) return this.list.items() ?? [];
    if (own?.id) return [own];
    // of a plot that is not on offer any more the request still knows the number
    const { label } = Object((this.page.stored() as Model | undefined)?.['landnumberId']);
    return label ? [{ landNumber: label } as Plot] : [];
  });
  readonly chosen = computed<string | undefined>(() => this.page.model()['landnumberId']);

  constructor(private readonly page: RequestPage) {
    this.list = page.loadsPages((page, size, ask) => ask(page, size));
    this.own = page.loads((id) => (id ? this.client.getLocationOfPlotEntityById(id) : of(null)));
  }

  /** The list as the page was left with it, also in another language. */
  show() {
    const everything: PageQuestion = (page, size) => this.client.getRequest2(page, size);
    const isFiltered = this.criteria().some((value) => value !== undefined);
    this.list.ask(this.list.pageIndex(), isFiltered ? this.fitting : everything);
  }

  showOnly(id?: string) {
    this.own.ask(id);
  }

  filter(page = this.list.pageIndex()) {
    this.list.ask(page, (page, size) => this.commonService.covered(this.fitting(page, size)));
  }

  /** What fits the form's criteria. */
  private readonly fitting: PageQuestion = (page, size) => {
    const [type, cost, region] = this.criteria();
    return this.client.filterLocationOfPlotEntity(type, cost, region, '0', '', page, size);
  };

  private criteria() {
    const model = this.page.model();
    return ['mosqueConstruction', 'expectedCost', 'region'].map((key) => model[key] ?? undefined);
  }

  /** Chooses a plot that is still on offer, or takes the choice back. */
  async toggle({ id }: Plot) {
    if (id === this.chosen()) return this.page.fill({ landnumberId: undefined });
    const plot = await this.read(id);
    if (plot) this.page.fill({ landnumberId: plot.id });
  }

  async read(id?: string): Promise<Plot | undefined> {
    const question = defer(() => this.client.getLocationOfPlotEntityById(id));
    const plot = await this.page.ask(this.commonService.covered(question));
    if (plot?.id) return plot;
    this.commonService.tellFailure();
    return undefined;
  }
}
