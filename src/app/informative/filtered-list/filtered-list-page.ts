import { Directive, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { Observable, of, tap } from 'rxjs';
import { Page } from '../../api/shared';
import { DataPage } from '../../common/page/data-page';
import { getOptionValue, OptionLists, OptionListService, withCurrentLabels } from '../../forms/option-lists.service';
import { FormDefinition, getOptionSources, Model } from '../../forms/form-definition';
import { preventsSearch } from '../../forms/filter.component';

export interface ListConfig<T> {
  createFilterFields: () => FormDefinition;
  /** One page of everything. */
  loadAll: (page: number, size: number) => Observable<Page<T> | null>;
  /** One page of what fits the filter, which names only what was filled in: the texts, and the values of the choices. */
  loadFiltered: (filter: Model, page: number, size: number | null) => Observable<Page<T> | null>;
  /** Whether a reset shows everything on the page that the list has come to, not from page 1 on. */
  keepPageOnReset?: boolean;
}

/**
 * A list that the back office filters and sends page by page.
 *
 *     @Component({
 *       template: `
 *         <app-list [page]="this">
 *           <app-facts *appRow="let mosque of this" [of]="mosque" [facts]="facts" />
 *         </app-list>
 *       `,
 *     })
 *     export class MosquesPage extends FilteredListPage<MosqueRecord> {
 *       readonly list: ListConfig<MosqueRecord> = { … };
 *     }
 *
 * It begins with everything, also after a reset, and stays as it was left, also in another language. Every search and
 * every turn of a page goes by what the filter holds at that moment, valid or not.
 */
@Directive()
export abstract class FilteredListPage<T> extends DataPage {
  protected readonly optionListService = inject(OptionListService);

  abstract readonly config: ListConfig<T>;

  readonly form = signal(new FormGroup({}));
  readonly fields = signal<FormDefinition>([]);
  readonly model = signal<Model>({});

  readonly rows = this.createPagedLoader(
    (page, size, filter?: Model) =>
      filter ? this.config.loadFiltered(getFilledValues(filter), page, size) : this.config.loadAll(page, size),
    this.getInitialPageSize(),
  );

  readonly optionLists = this.createLoader(() =>
    this.optionListService
      .loadOptions(getOptionSources(this.config.createFilterFields()))
      .pipe(tap((lists) => this.applyOptionLists(lists))),
  );

  override ionViewWillEnter() {
    if (!this.rows.latestArgs) this.clearFilter();
    super.ionViewWillEnter();
  }

  load() {
    this.optionLists.load();
    const [page, filter = {}] = this.rows.latestArgs ?? this.getInitialArgs();
    const hasFilter = Object.keys(getFilledValues(filter)).length > 0;
    this.rows.load(page, hasFilter ? filter : undefined);
  }

  /** How many entries are asked for until the back office has sent some. */
  protected getInitialPageSize() {
    return 10;
  }

  /** What is asked for first. */
  protected getInitialArgs(): [page: number, filter?: Model] {
    return [1];
  }

  submit() {
    this.loadPage(1);
  }

  onPaginationChange(page: number) {
    this.loadPage(page);
  }

  resetFilter() {
    this.clearFilter();
    this.rows.load(this.config.keepPageOnReset ? this.rows.pageIndex() : 1);
  }

  protected loadPage(page: number) {
    const isFilterInvalid = preventsSearch(this.form());
    const filterOfVisiblePage = this.rows.valueArgs()?.[1];
    // where a day is wrong, a turn of the page goes on with what is on show
    this.rows.load(page, isFilterInvalid ? filterOfVisiblePage : { ...this.model() });
  }

  /** Draws the filter as it was in the beginning. */
  clearFilter() {
    this.rows.resetArgs();
    this.form.set(new FormGroup({}));
    this.model.set({});
    this.fields.set(this.config.createFilterFields());
    this.applyOptionLists(this.optionLists.value() ?? {});
  }

  private applyOptionLists(lists: OptionLists) {
    this.optionListService.setOptions(this.fields(), getOptionSources(this.fields()), lists);
    this.setOptions(lists);
  }

  /** Fills the choice fields. What was chosen stays, in the words of the new lists. */
  protected setOptions(lists: OptionLists) {
    const model = { ...this.model() };
    for (const [key, options] of Object.entries(lists)) {
      this.optionListService.setFieldOptions(this.fields(), key, options, () => of(options));
      if (model[key]) model[key] = withCurrentLabels(model[key], options);
    }
    this.model.set(model);
  }
}

/** What was filled in, with the values of the choices. */
export function getFilledValues(filter: Model): Model {
  const values: Model = {};
  for (const [key, fieldValue] of Object.entries(filter)) {
    const value = getOptionValue(fieldValue);
    if (value !== undefined) values[key] = value;
  }
  return values;
}
