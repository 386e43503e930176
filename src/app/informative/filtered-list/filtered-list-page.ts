import { computed, Directive, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { Observable, tap } from 'rxjs';
import { Page } from '../../api/shared';
import { DataPage } from '../../common/page/data-page';
import { Filter } from '../../forms/filter.component';
import { FormDefinition, getOptionSources, Model } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
import { getOptionValue, hasValue, OptionListService } from '../../forms/option-lists.service';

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
 * The list first shows all entries. The filter form decides what each call loads, also when the user opens another page
 * of the list, returns, or changes the language.
 */
@Directive()
export abstract class FilteredListPage<T> extends DataPage implements Filter {
  private readonly optionListService = inject(OptionListService);
  private readonly formService = inject(FormService);

  abstract readonly config: ListConfig<T>;

  readonly form = signal(new FormGroup({}));
  readonly model = signal<Model>({});
  /** Options of all select fields in the filter. */
  readonly options = this.createLoader(() => {
    const sources = getOptionSources(this.config.createFilterFields());
    return this.optionListService.loadOptions(sources).pipe(
      tap((optionLists) => {
        const hasLoadedAll = Object.keys(sources).every((key) => optionLists[key]);
        if (!hasLoadedAll) throw new Error('The options of the filter have not loaded.');
      }),
    );
  });
  readonly fields = computed(() => {
    const fields = this.config.createFilterFields();
    for (const [key, options] of Object.entries(this.options.value() ?? {})) {
      this.formService.setDropdownValue(fields, key, options);
    }
    return fields;
  });

  readonly rows = this.createPagedLoader((page, size, filter: Model) => {
    const filledValues = getFilledValues(filter);
    const hasFilter = Object.keys(filledValues).length > 0;
    return hasFilter ? this.config.loadFiltered(filledValues, page, size) : this.config.loadAll(page, size);
  }, this.getInitialPageSize());
  readonly appliedFilter = computed(() => this.rows.args()?.[1]);

  loadPageData() {
    this.options.load();
    this.loadListPage(this.rows.pageIndex());
  }

  /** Reloads only the list, because new options would interrupt the user while they fill in the filter. */
  protected override refreshPageData() {
    this.rows.reload();
  }

  /**
   * Returns the number of entries per page for the first API call. Later calls use the page size of the last response.
   */
  protected getInitialPageSize() {
    return 10;
  }

  /** Loads one page of the list with the values of the filter form. */
  loadListPage(pageNumber: number) {
    return this.rows.load(pageNumber, { ...this.model() });
  }

  submit() {
    this.loadListPage(1);
  }

  resetFilter() {
    this.model.set({});
    this.loadListPage(this.config.keepPageOnReset ? this.rows.pageIndex() : 1);
  }
}

/** Returns the filter values without empty fields. Selected options become their IDs. */
export function getFilledValues(filter: Model): Model {
  const values: Model = {};
  for (const [key, fieldValue] of Object.entries(filter)) {
    if (hasValue(fieldValue)) values[key] = getOptionValue(fieldValue);
  }
  return values;
}
