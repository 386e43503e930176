import { computed, Directive, Signal, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { Page } from '../../api/shared';
import { answered, DataPage } from '../../common/page/data-page';

/** What the pager goes through. */
export interface Pages {
  readonly pageIndex: Signal<number>;
  readonly pageSize: number;
  readonly totalCount: Signal<number>;
  onPaginationChange(page: number): void;
}

/** A list of the Ramadan companion, which the back office sends page by page. It stays where it was left. */
@Directive()
export abstract class PagedList<T> extends DataPage implements Pages {
  readonly pageIndex = signal(1);
  readonly pageSize: number = 10;
  readonly rows = this.searches(
    () => this.read(this.pageIndex()).pipe(answered()),
    (found) => this.pageIndex.update((held) => found.pageIndex ?? held),
  );
  /** Nothing before the first answer. */
  readonly items = computed(() => {
    const answer = this.rows.answer();
    return answer && (answer.items ?? []);
  });
  readonly totalCount = computed(() => this.rows.answer()?.totalCountRecords ?? 0);

  protected abstract read(page: number): Observable<Page<T> | null>;

  protected load() {
    this.rows.ask();
  }

  onPaginationChange(page: number) {
    this.pageIndex.set(page);
    this.rows.ask();
  }
}
