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
  /** Loads one page of all entries. */
  loadAll: (page: number, size: number) => Observable<Page<T> | null>;
  /**
   * Loads one page of the entries that match the filter. The filter contains only the fields that the user has filled.
   */
  loadFiltered: (filter: Model, page: number, size: number | null) => Observable<Page<T> | null>;
  /** Whether the list stays on its current page number when the user resets the filter. */
  keepPageOnReset?: boolean;
}

/**
 * Base class of pages with a list that the back office filters and returns page by page.
 *
 *     @Component({
 *       template: `
 *         <app-list [page]="this">
 *           <app-facts *appRow="let mosque of this" [record]="mosque" [facts]="facts" />
 *         </app-list>
 *       `,
 *     })
 *     export class MosquesPage extends FilteredListPage<MosqueRecord> {
 *       readonly config: ListConfig<MosqueRecord> = { … };
 *     }
 *
 * The list first shows all entries. It keeps the filter and the page number when the user returns or changes the
 * language.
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

  /** Returns the number of entries per page. Later requests use the page size of the last response. */
  protected getInitialPageSize() {
    return 10;
  }

  /** Returns the page number and the filter of the first request. */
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
    // If the filter is invalid, the next page uses the filter of the visible page.
    this.rows.load(page, isFilterInvalid ? filterOfVisiblePage : { ...this.model() });
  }

  /** Resets the filter fields without loading the list again. */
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

  /** Sets the options of the select fields and updates the labels of the selected options. */
  protected setOptions(lists: OptionLists) {
    const model = { ...this.model() };
    for (const [key, options] of Object.entries(lists)) {
      this.optionListService.setFieldOptions(this.fields(), key, options, () => of(options));
      if (model[key]) model[key] = withCurrentLabels(model[key], options);
    }
    this.model.set(model);
  }
}

/** Returns the values of the filled filter fields. Selected options are converted to their IDs. */
export function getFilledValues(filter: Model): Model {
  const values: Model = {};
  for (const [key, fieldValue] of Object.entries(filter)) {
    const value = getOptionValue(fieldValue);
    if (value !== undefined) values[key] = value;
  }
  return values;
}
