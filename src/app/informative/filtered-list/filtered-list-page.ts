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
  /** Loads one page of the unfiltered list. */
  loadAll: (page: number, size: number) => Observable<Page<T> | null>;
  /** Loads one page of the filtered list. `filter` contains only the fields that the user has filled in. */
  loadFiltered: (filter: Model, page: number, size: number | null) => Observable<Page<T> | null>;
  /** Whether resetting the filter keeps the current page number of the list. By default, the first page opens. */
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
      .pipe(tap((lists) => this.setFilterFieldOptions(lists))),
  );

  override ionViewWillEnter() {
    if (!this.rows.args()) this.clearFilter();
    super.ionViewWillEnter();
  }

  loadPageData() {
    this.optionLists.load();
    const [page, filter = {}] = this.rows.args() ?? this.getInitialPageAndFilter();
    const hasFilter = Object.keys(getFilledValues(filter)).length > 0;
    this.rows.load(page, hasFilter ? filter : undefined);
  }

  /**
   * Returns the number of entries per page for the first API call. Later calls use the page size of the last response.
   */
  protected getInitialPageSize() {
    return 10;
  }

  /** Returns the page number and the filter with which the list first loads. */
  protected getInitialPageAndFilter(): [page: number, filter?: Model] {
    return [1];
  }

  submit() {
    this.loadListPage(1);
  }

  onPaginationChange(pageNumber: number) {
    this.loadListPage(pageNumber);
  }

  resetFilter() {
    this.clearFilter();
    this.rows.load(this.config.keepPageOnReset ? this.rows.pageIndex() : 1);
  }

  protected loadListPage(pageNumber: number) {
    const isFilterInvalid = preventsSearch(this.form());
    const filterOfVisiblePage = this.rows.args()?.[1];
    // If the entered filter is invalid, loads the new page with the filter of the visible page.
    this.rows.load(pageNumber, isFilterInvalid ? filterOfVisiblePage : { ...this.model() });
  }

  /** Resets the filter fields, but does not load the list again. */
  clearFilter() {
    this.form.set(new FormGroup({}));
    this.model.set({});
    this.fields.set(this.config.createFilterFields());
    this.setFilterFieldOptions(this.optionLists.value() ?? {});
  }

  private setFilterFieldOptions(optionLists: OptionLists) {
    this.optionListService.setOptionsOfFields(this.fields(), getOptionSources(this.fields()), optionLists);
    this.setLoadedOptions(optionLists);
  }

  /** Sets the options of the select fields, and updates the labels of selected options after a language change. */
  protected setLoadedOptions(optionLists: OptionLists) {
    const model = { ...this.model() };
    for (const [key, options] of Object.entries(optionLists)) {
      this.optionListService.setFieldOptions(this.fields(), key, options, () => of(options));
      if (model[key]) model[key] = withCurrentLabels(model[key], options);
    }
    this.model.set(model);
  }
}

/** Returns the filter values without empty fields. Selected options become their IDs. */
export function getFilledValues(filter: Model): Model {
  const values: Model = {};
  for (const [key, fieldValue] of Object.entries(filter)) {
    const value = getOptionValue(fieldValue);
    if (value !== undefined) values[key] = value;
  }
  return values;
}
