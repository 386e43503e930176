import { computed, inject, signal } from '@angular/core';
import { Observable } from 'rxjs';
import {
  LocatingAPlotOfLandToBuildMasjidClient,
  LocatingAPlotOfLandToBuildMasjidPagedList,
  LocatingAPlotOfLandToBuildMasjidRecord,
} from '../../../api/locating-a-plot-of-land-to-build-masjid';
import { CommonService } from '../../../common/common.service';
import { Load, pageOf } from '../../../common/page/data-page';
import type { Awaited } from '../../../common/page/loaded.directive';
import type { RequestPage } from '../../request-form/request-page';

export type Plot = LocatingAPlotOfLandToBuildMasjidRecord;
type PlotPage = LocatingAPlotOfLandToBuildMasjidPagedList | null;

/** The plots of land on offer, filtered and sent page by page by the back office. A request names one of them. */
export class PlotCatalogue {
  private readonly client = inject(LocatingAPlotOfLandToBuildMasjidClient);
  private readonly commonService = inject(CommonService);

  readonly pageIndex = signal(1);
  readonly pageSize = signal(10);
  private readonly list: Load<PlotPage, [Observable<PlotPage>]>;
  /** The one plot that a submitted request shows. */
  private readonly own: Load<Plot | null, [string]>;

  readonly locked = computed(() => this.page.mode() === 'preview');
  readonly shown = computed<Awaited<unknown>>(() => (this.locked() ? this.own : this.list));
  readonly plots = computed<Plot[]>(() => {
    const own = this.own.answer();
    return (this.locked() ? own && [own] : this.list.answer()?.items) ?? [];
  });
  readonly totalCount = computed(() => this.list.answer()?.totalCountRecords ?? 0);
  readonly chosen = computed<string | undefined>(() => this.page.model()['landnumberId']);

  constructor(private readonly page: RequestPage) {
    this.list = page.searches(
      (question) => question,
      (found) => this.turn(found),
    );
    this.own = page.loads((id) => this.client.getLocationOfPlotEntityById(id));
  }

  /** The list as the page was left with it. */
  show() {
    if (this.criteria().some((value) => value !== undefined)) this.list.ask(this.fitting());
    else this.showAll();
  }

  /** Everything, on the page that the list has come to. */
  showAll() {
    this.list.ask(this.client.getRequest2(this.pageIndex(), this.pageSize()));
  }

  showOnly(id: string) {
    this.own.ask(id);
  }

  filter(page?: number) {
    this.list.ask(this.commonService.covered(this.fitting(page)));
  }

  /** What fits the form's criteria. */
  private fitting(page = this.pageIndex()): Observable<PlotPage> {
    const [type, cost, region] = this.criteria();
    return pageOf(page, (page) =>
      this.client.filterLocationOfPlotEntity(type, cost, region, '0', '', page, this.pageSize()),
    );
  }

  private criteria() {
    const model = this.page.model();
    return ['mosqueConstruction', 'expectedCost', 'region'].map((key) => model[key] ?? undefined);
  }

  private turn(found: PlotPage) {
    this.pageIndex.update((held) => found?.pageIndex ?? held);
    this.pageSize.update((held) => found?.pageSize ?? held);
  }

  /** Chooses a plot that is still on offer, or takes the choice back. */
  async toggle({ id }: Plot) {
    if (id === this.chosen()) return this.page.fill({ landnumberId: undefined });
    const plot = await this.read(id);
    if (plot?.id) this.page.fill({ landnumberId: plot.id });
  }

  read(id?: string): Promise<Plot | null | undefined> {
    return this.page.ask(this.commonService.covered(this.client.getLocationOfPlotEntityById(id)));
  }
}
