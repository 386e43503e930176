import { Directive, OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FilteredListPage } from './filtered-list-page';

/** Base class of filtered lists inside a tab. The list loads when the user opens the tab. */
@Directive()
export abstract class FilteredListTab<T> extends FilteredListPage<T> implements OnInit {
  constructor() {
    super();
    this.translate.onLangChange.pipe(takeUntilDestroyed()).subscribe(() => {
      const hasStarted = !!this.rows.latestArgs;
      if (hasStarted) this.loadPageData();
    });
  }

  ngOnInit() {
    this.clearFilter();
  }
}
