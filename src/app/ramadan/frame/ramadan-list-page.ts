import { Directive } from '@angular/core';
import { Observable, tap } from 'rxjs';
import { Page } from '../../api/shared';
import { DataPage, skipEmptyResponse } from '../../common/page/data-page';
import { createScrollToFirstEntry } from '../../common/page/scroll-to-first-entry';

/** Base class of the Ramadan pages with a paginated list. */
@Directive()
export abstract class RamadanListPage<T> extends DataPage {
  readonly pageSize: number = 10;
  /**
   * Entries on the current page of the list. The API response lacks the page number and the page size, so they are
   * added here.
   */
  readonly rows = this.createPagedLoader((pageIndex) =>
    this.loadListEntries(pageIndex).pipe(
      skipEmptyResponse(),
      tap((result) => Object.assign(result, { pageIndex, pageSize: this.pageSize })),
    ),
  );

  private readonly scrollToFirstEntry = createScrollToFirstEntry('.velmo-card:not(app-month-view)');

  protected abstract loadListEntries(pageIndex: number): Observable<Page<T> | null>;

  protected loadPageData() {
    const [page] = this.rows.args() ?? [1];
    this.rows.load(page);
  }

  async onPaginationChange(pageIndex: number) {
    await this.rows.load(pageIndex);
    this.scrollToFirstEntry();
  }
}
