import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { filter, map } from 'rxjs';
import { DataPage } from '../../common/page/data-page';
import { OptionListService, optionSet } from '../../forms/option-lists.service';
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
      [loader]="mediaTypes"
    >
      @for (type of mediaTypes.value(); track type.value) {
        <app-media-slider [type]="type" />
      }
    </app-ramadan-page>
  `,
})
export class MediaPage extends DataPage {
  private readonly optionListService = inject(OptionListService);

  /** The types "photos" and "videos". They follow news and weekly reports, which this page does not show. */
  readonly mediaTypes = this.createLoader(() =>
    this.optionListService.loadOptions({ types: optionSet('Type', 'qz_media') }).pipe(
      map((optionLists) => optionLists['types'].slice(2, 4)),
      filter((types) => types.length > 0),
    ),
  );

  protected loadPageData() {
    this.mediaTypes.load();
  }
}

export const MediaPageModule: Routes = [{ path: '', component: MediaPage }];
