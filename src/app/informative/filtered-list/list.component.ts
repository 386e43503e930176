import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, input, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { PagerComponent } from '../../common/page/pager.component';
import { FilterComponent } from '../../forms/filter.component';
import type { FilteredListPage } from './filtered-list-page';
import { RowDirective } from './row.directive';

/** List with a search filter and pagination buttons. Projected buttons appear below the search button. */
@Component({
  selector: 'app-list',
  imports: [FilterComponent, LoadedDirective, NgTemplateOutlet, PagerComponent, TranslatePipe],
  template: `
    @let page = this.page();
    <app-filter
      #filter
      [filterState]="page"
      [expanded]="filterOpen()"
      [searchLabel]="searchLabel()"
      [resetLabel]="resetLabel()"
      (searched)="page.submit()"
      (cleared)="page.resetFilter()"
    >
      <ng-content />
    </app-filter>
    @let items = page.rows.items();
    <section [class.long]="!items || (items.length && filter.criteria().length)">
      <ng-container *appLoaded="page.rows">
        @if (items) {
          @if (items.length) {
            <ul [class]="cards() ? 'cards' : 'velmo-card'">
              @for (item of items; track $index) {
                <li [class]="cards() ? 'velmo-card velmo-card-row' : 'velmo-request'">
                  <ng-container [ngTemplateOutlet]="row().template" [ngTemplateOutletContext]="{ $implicit: item }" />
                </li>
              }
            </ul>
          } @else {
            <p class="velmo-card velmo-empty">{{ 'not-found.noItemsFound' | translate }}</p>
          }
          <app-pager [loader]="page.rows" (pageChange)="openListPage($event)" />
        }
      </ng-container>
    </section>
  `,
  styles: `
    :host {
      display: block;
    }
    ul {
      padding: 0;
      list-style: none;
    }
    li {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--velmo-space-2);
      justify-items: start;
    }
    .cards {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(20rem, 1fr));
      gap: var(--velmo-space-3);
    }
    .cards > li {
      position: relative;
      align-content: start;
      margin: 0;
    }
    /*
     * Keeps the page long enough to scroll the list to the top of the screen, while it loads or if it is short. An empty list
     * stays below the filter, so that the user can correct their search.
     */
    .long {
      min-height: 100vh;
    }
  `,
})
export class ListComponent<T> {
  readonly page = input.required<FilteredListPage<T>>();
  readonly searchLabel = input('forms.buttons.search.label');
  readonly resetLabel = input('forms.buttons.reset.label');
  readonly filterOpen = input(false);
  /** Whether to show each entry as a separate card. */
  readonly cards = input(false);

  protected readonly row = contentChild.required<RowDirective<T>>(RowDirective);
  private readonly filter = viewChild.required(FilterComponent);

  /** Opens another page of the list. Then focuses its start, because the clicked button has disappeared meanwhile. */
  protected async openListPage(pageNumber: number) {
    await this.page().loadListPage(pageNumber);
    this.filter().focusResults();
  }
}
