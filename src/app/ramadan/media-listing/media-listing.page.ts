/*
 * Shows one media type page by page, with the type's option value taken from the route. That value
 * serves three purposes: it filters the request, selects the title and marks the cards as videos.
 * The pager reports a page change to the base class, and loadListPage passes the page number on to
 * the rows loader.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { MediaClient, MediaRecord } from '../../api/media';
import { RamadanListPage } from '../frame/ramadan-list-page';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { RamadanPagerComponent } from '../frame/ramadan-pager.component';
import { VIDEO } from '../media-types';
import { MediaCardComponent } from './media-card.component';

/** Page that lists all media of one type, such as videos. */
@Component({
  selector: 'app-media-listing',
  imports: [MediaCardComponent, RamadanPageComponent, RamadanPagerComponent, TranslatePipe],
  template: `
    <app-ramadan-page [title]="'ramdan.labels.media-' + id.at(-1)" [hasHomeIcon]="true" [loader]="rows">
      @for (item of rows.items(); track item) {
        <app-media-card [item]="item" [isVideo]="id === VIDEO" />
      } @empty {
        <p class="velmo-card velmo-empty">{{ 'not-found.noItemsFound' | translate }}</p>
      }
      <app-ramadan-pager [loader]="rows" (pageChange)="onPaginationChange($event)" />
    </app-ramadan-page>
  `,
})
export class MediaListingPage extends RamadanListPage<MediaRecord> {
  private readonly client = inject(MediaClient);

  protected readonly VIDEO = VIDEO;
  /**
   * The last character selects the translation of the title: '266990003' gives
   * 'ramdan.labels.media-3'. Types whose values end in the same digit would therefore share a
   * title.
   */
  readonly id: string = inject(ActivatedRoute).snapshot.params['id'];

  /**
   * The loader supplies the page number and size, and the callback adds the type. Each request
   * therefore stays within the type for which the page was opened.
   */
  readonly rows = this.createPagedLoader((pageIndex, pageSize) =>
    this.client.getMediaByType({ type: this.id, pageIndex, pageSize }),
  );

  /**
   * Returns the loader's result, so that the caller receives what load gives back.
   */
  protected loadListPage(pageIndex: number) {
    return this.rows.load(pageIndex);
  }
}

export const MediaListingPageModule: Routes = [{ path: '', component: MediaListingPage }];
