/*
 * Lists the events of one category page by page, optionally narrowed to a subcategory. The route
 * id selects the category for the title, the subcategories and the events. The selected chip is
 * the shared state: each list request reads it, so a reload or another page keeps the current
 * filter.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of } from 'rxjs';
import {
  RamadanEventsClient,
  RamadanEventsRecord,
  RamadanEventsSubCategoryDetailsRecord,
} from '../../api/ramadan-events';
import { DataLoader } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { PageLayoutComponent } from '../frame/page-layout.component';
import { RamadanListPage } from '../frame/ramadan-list-page';
import { RamadanPagerComponent } from '../frame/ramadan-pager.component';
import { ListingCardComponent } from './listing-card.component';

/**
 * Stands for no filter and is sent as null, so no real subcategory may have this id.
 */
const ALL = '0';

/** Page that lists the events of a category. Users can filter them by subcategory. */
@Component({
  selector: 'app-catagory-listing',
  imports: [
    IonContent,
    ListingCardComponent,
    LoadedDirective,
    PageLayoutComponent,
    RamadanPagerComponent,
    TranslatePipe,
  ],
  templateUrl: './catagory-listing.page.html',
  styleUrl: './catagory-listing.page.css',
})
export class CatagoryListingPage extends RamadanListPage<RamadanEventsRecord, [subCategoryId: string | null]> {
  private readonly client = inject(RamadanEventsClient);
  /**
   * Read once from the snapshot, so a later change of the route parameter does not reach an
   * existing page.
   */
  private readonly id: string = inject(ActivatedRoute).snapshot.params['id'];

  private readonly categories = this.createLoader(() => this.client.getEventCategory());
  /**
   * Searches the entries of all categories for the route id. The title is undefined until the
   * categories have loaded, or if no entry matches.
   */
  readonly pageTitle = computed(() => {
    const subCategories = this.categories.value()?.flatMap(({ categoryDetails }) => categoryDetails ?? []);
    return subCategories?.find(({ categoryDetailsId }) => categoryDetailsId === this.id)?.categoryDetails;
  });
  readonly selectedChip = signal(ALL);
  readonly isScrolled = signal(false);

  /** If the subcategories fail to load, this value is null or the previous one, so that the page still shows the events. */
  readonly subCategories: DataLoader<RamadanEventsSubCategoryDetailsRecord | null> = this.createLoader(() =>
    this.client
      .getSubEventCategoryDetailsByCategoryDetailsId(this.id)
      .pipe(catchError(() => of(this.subCategories.value() ?? null))),
  );
  /**
   * `load` gets the page index and the subcategory; the paged loader puts the page size between
   * them.
   */
  readonly rows = this.createPagedLoader((pageIndex, pageSize, subCategoryDetailsId: string | null) =>
    this.client.getEventBySubDetailsCategoryAndDetailsCategory({
      subCategoryDetailsId,
      categoryDetailsId: this.id,
      pageIndex,
      pageSize,
    }),
  );

  /**
   * The super call starts the event list. Without it, only the title and the subcategories would
   * load.
   */
  protected override loadPageData() {
    this.categories.load();
    this.subCategories.load();
    super.loadPageData();
  }

  protected loadListPage(pageIndex: number) {
    const selectedChip = this.selectedChip();
    return this.rows.load(pageIndex, selectedChip === ALL ? null : selectedChip);
  }

  /**
   * The chip must be set first, because the list request reads it. The list restarts at page 1, as
   * the new filter may have fewer pages: page 4 of all events may not exist in one subcategory.
   */
  onChipSelect(subCategoryId: string) {
    this.selectedChip.set(subCategoryId);
    this.loadListPage(1);
  }
}

export const CatagoryListingPageModule: Routes = [{ path: '', component: CatagoryListingPage }];
