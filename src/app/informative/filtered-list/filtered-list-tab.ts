import { Directive, OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FilteredListPage } from './filtered-list-page';

/** A list in a tab, which its page loads when the tab comes in sight. */
@Directive()
export abstract class FilteredListTab<T> extends FilteredListPage<T> implements OnInit {
  constructor() {
    super();
    this.translate.onLangChange.pipe(takeUntilDestroyed()).subscribe(() => {
      const hasStarted = !!this.rows.latestArgs;
      if (hasStarted) this.load();
    });
  }

  ngOnInit() {
    this.clearFilter();
  }
}
