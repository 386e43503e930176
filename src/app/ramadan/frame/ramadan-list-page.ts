import { Directive } from '@angular/core';
import { Observable, tap } from 'rxjs';
import { Page } from '../../api/shared';
import { answered, DataPage } from '../../common/page/data-page';
import { followTurns } from '../../common/page/turned-pages';

/** A list of the Ramadan companion, which the back office sends page by page. It stays where it was left. */
@Directive()
export abstract class RamadanListPage<T> extends DataPage {
  readonly pageSize: number = 10;
  /** The answers do not tell which page they are. */
  readonly rows = this.loadsPages((pageIndex) =>
    this.read(pageIndex).pipe(
      answered(),
      tap((found) => Object.assign(found, { pageIndex, pageSize: this.pageSize })),
    ),
  );

  constructor() {
    super();
    followTurns(this.rows, '.velmo-card:not(app-month-view)');
  }

  protected abstract read(page: number): Observable<Page<T> | null>;

  protected load() {
    this.rows.ask(...(this.rows.newest ?? [1]));
  }

  onPaginationChange(page: number) {
    this.rows.ask(page);
  }
}
