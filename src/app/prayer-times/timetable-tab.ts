import { afterNextRender, Directive, inject, Injector } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { first, Observable } from 'rxjs';
import { CommonService } from '../common/common.service';
import { Model } from '../forms/form-definition';
import { TimesTab } from './times-tab';

/** One value of a day: the key of its caption, and what stands beside it. */
export interface TimetableCell {
  label: string;
  text?: string;
  isMarked?: boolean;
}

/** The prayer times of many days, which can be printed. */
@Directive()
export abstract class TimetableTab<T> extends TimesTab<T[]> {
  private readonly commonService = inject(CommonService);
  private readonly injector = inject(Injector);

  readonly rows = this.createSearchLoader((city: string, filter: Model) => this.loadTimes(city, filter));
  private readonly loadingChanges = toObservable(this.rows.isLoading);

  protected abstract loadTimes(city: string, filter: Model): Observable<T[] | null>;

  /** The day that a row tells of. */
  abstract getRowDate(row: Partial<T>): Date | string | undefined;

  /** Prints what the filter says, also what has been chosen there since the last search. */
  print() {
    return this.runExclusive(async () => {
      const visibleFilter = this.rows.valueArgs()?.[1];
      const hasFilterChanged = JSON.stringify(visibleFilter) !== JSON.stringify(this.model());
      if (hasFilterChanged) {
        await this.searchWithOverlay();
        if (this.rows.hasFailed()) return;
      }
      afterNextRender(() => this.commonService.printData(), { injector: this.injector });
    });
  }

  /** Resolves when the search has succeeded or failed. */
  private searchWithOverlay(): Promise<unknown> {
    this.search();
    this.rows.showErrorOnFailure();
    const whenLoaded = this.loadingChanges.pipe(first(() => !this.rows.isLoading()));
    return this.firstValueUntilLeave(this.commonService.withLoadingOverlay(whenLoaded));
  }

  /** What a day tells; a cell without a text is left out. `day` counts from 1. */
  abstract getCells(row: Partial<T>, day: number): TimetableCell[];
}
