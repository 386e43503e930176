import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { filter, forkJoin, map, Observable, switchMap } from 'rxjs';
import { LookupsClient } from '../../api/lookups';
import { MediaClient, MediaRecord } from '../../api/media';
import { OptionItem } from '../../api/shared';
import { DataPage } from '../../common/page/data-page';
import { findOptionSet } from '../../forms/option-lists.service';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { MediaSliderComponent } from './media-slider.component';

/** Page with the latest photos and videos of the Ramadan section. */
@Component({
  selector: 'app-media',
  imports: [MediaSliderComponent, RamadanPageComponent],
  template: `
    <app-ramadan-page
      title="ramdan.labels.media"
      logo="assets/images/ramdan-app/media.svg"
      skeleton="media-center"
      [loader]="media"
    >
      @for (slider of media.value(); track slider) {
        <app-media-slider [type]="slider.type" [data]="slider.items" [isVideo]="$last" />
      }
    </app-ramadan-page>
  `,
})
export class MediaPage extends DataPage {
  private readonly lookups = inject(LookupsClient);
  private readonly client = inject(MediaClient);

  /**
   * Latest photos and videos. The first two media types in the response are news and weekly reports, which this page
   * does not show.
   */
  readonly media = this.createLoader(() =>
    this.lookups.getAllTranslatedOptionSetByEntityName('qz_media').pipe(
      map((sets) => findOptionSet('Type', sets)?.dropdownValues ?? []),
      filter((types) => types.length > 0),
      switchMap(([, , photos, videos]) => forkJoin([this.loadNewest(photos), this.loadNewest(videos)])),
    ),
  );

  protected loadPageData() {
    this.media.load();
  }

  /** Loads the latest media of one type. */
  private loadNewest(type?: OptionItem): Observable<{ type?: OptionItem; items: MediaRecord[] }> {
    return this.client
      .getMediaByType({ type: type?.value, pageIndex: 1, pageSize: 7 })
      .pipe(map((response) => ({ type, items: response?.items ?? [] })));
  }
}

export const MediaPageModule: Routes = [{ path: '', component: MediaPage }];
