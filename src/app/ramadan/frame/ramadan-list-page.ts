import { Directive } from '@angular/core';
import { DataPage, PagedDataLoader } from '../../common/page/data-page';
import { createScrollToFirstEntry } from '../../common/page/scroll-to-first-entry';

/** Base class of the Ramadan pages with a paginated list. */
@Directive()
export abstract class RamadanListPage<T, Args extends unknown[] = []> extends DataPage {
  abstract readonly rows: PagedDataLoader<T, Args>;

  private readonly scrollToFirstEntry = createScrollToFirstEntry('.velmo-card:not(app-month-view)');

  protected abstract loadListPage(pageIndex: number): Promise<void>;

  protected loadPageData() {
    this.loadListPage(this.rows.pageIndex());
  }

  async onPaginationChange(pageIndex: number) {
    await this.loadListPage(pageIndex);
    this.scrollToFirstEntry();
  }
}
