import { Directive } from '@angular/core';
import { Observable } from 'rxjs';
import { Page } from '../../api/shared';
import { DataPage, PagedDataLoader, withRequestedPage } from '../../common/page/data-page';
import { createScrollToFirstEntry } from '../../common/page/scroll-to-first-entry';

/** Base class of the Ramadan pages with a paginated list. */
@Directive()
export abstract class RamadanListPage<T, Args extends unknown[] = []> extends DataPage {
  abstract readonly rows: PagedDataLoader<T, Args>;

  private readonly scrollToFirstEntry = createScrollToFirstEntry('.velmo-card:not(app-month-view)');

  /** Creates a loader that uses the requested page number and page size, because the responses can contain wrong ones. */
  override createPagedLoader<U, CallArgs extends unknown[]>(
    createCall: (page: number, size: number, ...args: CallArgs) => Observable<Page<U> | null>,
    initialPageSize?: number,
  ) {
    return super.createPagedLoader(
      (pageIndex, pageSize, ...args: CallArgs) =>
        createCall(pageIndex, pageSize, ...args).pipe(withRequestedPage({ pageIndex, pageSize })),
      initialPageSize,
    );
  }

  protected abstract loadListPage(pageIndex: number): Promise<void>;

  protected loadPageData() {
    this.loadListPage(this.rows.pageIndex());
  }

  async onPaginationChange(pageIndex: number) {
    await this.loadListPage(pageIndex);
    this.scrollToFirstEntry();
  }
}
