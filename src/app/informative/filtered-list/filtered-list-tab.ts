import { Directive, OnInit } from '@angular/core';
import { FilteredListPage } from './filtered-list-page';

/** Base class of filtered lists inside a tab. The list loads when the user opens the tab. */
@Directive()
export abstract class FilteredListTab<T> extends FilteredListPage<T> implements OnInit {
  protected override onLanguageChange() {
    const isOpened = !!this.rows.args();
    if (isOpened) this.loadPageData();
  }

  ngOnInit() {
    this.clearFilter();
  }
}
