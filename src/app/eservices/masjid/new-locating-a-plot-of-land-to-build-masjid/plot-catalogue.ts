import { computed, inject } from '@angular/core';
import { defer, filter, Observable } from 'rxjs';
import {
  LocatingAPlotOfLandToBuildMasjidClient,
  LocatingAPlotOfLandToBuildMasjidRecord,
} from '../../../api/locating-a-plot-of-land-to-build-masjid';
import { Page } from '../../../api/shared';
import { CommonService } from '../../../common/common.service';
import { Load, PagedLoad } from '../../../common/page/data-page';
import type { Model } from '../../../forms/definition';
import type { RequestPage } from '../../request-form/request-page';

export type Plot = LocatingAPlotOfLandToBuildMasjidRecord;
type PageQuestion = (page: number, size: number) => Observable<Page<Plot> | null>;

/** The plots of land on offer, filtered and sent page by page by the back office. A request names one of them. */
export class PlotCatalogue {
  private readonly client = inject(LocatingAPlotOfLandToBuildMasjidClient);
  private readonly commonService = inject(CommonService);

  readonly list: PagedLoad<Plot, [ask: PageQuestion]>;
  /** The plot that was chosen last, here or in the request. */
  readonly known: Load<Plot | null, [id: string]>;

  readonly locked = computed(() => this.page.mode() === 'preview');
  readonly chosenId = computed<string | undefined>(() => this.page.model()['landnumberId']);
  /** It stays in sight, whatever the list shows. Of a plot that is not on offer any more the request still knows the number. */
  readonly chosen = computed<Plot | undefined>(() => {
    const id = this.chosenId();
    const known = this.known.answer();
    if (!id) return undefined;
    if (known?.id === id) return known;
    const { label } = Object((this.page.stored() as Model | undefined)?.['landnumberId']);
    return label && ({ landNumber: label } as Plot);
  });
  readonly others = computed(() => this.list.items()?.filter(({ id }) => id !== this.chosenId()));

  constructor(private readonly page: RequestPage) {
    this.list = page.loadsPages((page, size, ask) => ask(page, size));
    page.needs('landnumberId', this);
    this.known = page.loads((id) => this.client.getLocationOfPlotEntityById(id).pipe(filter((plot) => !!plot?.id)));
  }

  /** Whether the list is on its way, or could not be read. */
  get isOpen(): boolean {
    return this.list.isOpen;
  }

  /** Ends with the list. Where it fails, or has failed, what fits the form by now is asked for. */
  async complete() {
    await this.list.ended();
    if (!this.isOpen) return;
    this.filter();
    await this.list.ended();
  }

  /** A new form has no filter yet. */
  begin() {
    const [page, ask] = this.list.newest ?? [];
    if (page !== 1 || ask !== this.everything) {
      this.list.answer.set(undefined);
      this.list.ask(1, this.everything);
    }
    this.showChosen();
  }

  /** The list as the page was left with it, also in another language. */
  show() {
    const isFiltered = this.criteria().some((value) => value !== undefined);
    this.list.ask(this.list.pageIndex(), isFiltered ? this.fitting : this.everything);
    this.showChosen();
  }

  private showChosen() {
    const id = this.chosenId();
    if (id) this.known.ask(id);
  }

  filter(page = this.list.pageIndex()) {
    this.list.ask(page, (page, size) => this.commonService.covered(this.fitting(page, size)));
  }

  private readonly everything: PageQuestion = (page, size) => this.client.getRequest2(page, size);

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
  async toggle(plot: Plot) {
    if (plot === this.chosen()) return this.page.fill({ landnumberId: undefined });
    const found = await this.read(plot.id);
    if (!found) return;
    this.known.stop();
    this.known.answer.set(found);
    this.page.fill({ landnumberId: found.id });
  }

  async read(id?: string): Promise<Plot | undefined> {
    const question = defer(() => this.client.getLocationOfPlotEntityById(id));
    const plot = await this.page.ask(this.commonService.covered(question));
    if (plot?.id) return plot;
    this.commonService.tellFailure();
    return undefined;
  }
}
