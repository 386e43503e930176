/*
 * Loads one media record by the id in the route and shows it in a single template for all media
 * types. The template reads the record from the mediaDetails loader, and the type of the record
 * decides about the extras: a video marks its cover as such, and a weekly report with an
 * attachment gets a download button. The type check and the report are derived from the loader's
 * value, so they follow the record without being set separately.
 */
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { MediaClient } from '../../api/media';
import { toWebUrl } from '../../common/web-urls';
import { CommonService } from '../../common/common.service';
import { DataPage, skipEmptyResponse } from '../../common/page/data-page';
import { WebLinkDirective } from '../../common/page/site.directive';
import { CoverComponent } from '../frame/cover.component';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { DateAndTimeComponent } from '../frame/date-and-time.component';
import { VIDEO, WEEKLY_REPORT } from '../media-types';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page with the details of a news item, weekly report, photo or video. */
@Component({
  selector: 'app-media-details',
  imports: [
    CoverComponent,
    IonButton,
    IonIcon,
    RamadanPageComponent,
    WebLinkDirective,
    TranslatePipe,
    DateAndTimeComponent,
    HtmlTextDirective,
  ],
  template: `
    <app-ramadan-page title="ramdan.labels.mediaDetails" [hasHomeIcon]="true" [loader]="mediaDetails">
      @if (mediaDetails.value(); as media) {
        <article class="velmo-card">
          @if (media.documents?.['photo']; as photos) {
            <app-cover
              class="full-size"
              [files]="photos"
              [isVideo]="hasMediaType(VIDEO)"
              (click)="commonService.openInAppBrowser(toWebUrl(media.url))"
            />
          }
          <div>
            <h2>{{ media.name }}</h2>
            <app-when [date]="media.date" [time]="media.date && media.time" />
            <p [appOutsideText]="media.details"></p>
            @if (report(); as report) {
              <ion-button expand="block" (click)="commonService.downloadFile(report, report.downloadUrl!)">
                <ion-icon slot="start" name="download-outline" aria-hidden="true" />
                {{ 'ramdan.labels.downloadReport' | translate }}
              </ion-button>
            }
            @if (toWebUrl(media.url); as url) {
              <a [appSite]="url">{{ 'ramdan.labels.readMore' | translate }}</a>
            }
          </div>
        </article>
      }
    </app-ramadan-page>
  `,
  styles: `
    div {
      display: grid;
      gap: var(--velmo-space-3);
      padding: var(--velmo-space-4);
    }
    a {
      justify-self: start;
      padding-block: var(--velmo-space-3);
    }
  `,
})
export class MediaDetailsPage extends DataPage {
  private readonly client = inject(MediaClient);
  protected readonly commonService = inject(CommonService);
  /**
   * Templates can only reach members of the class, so the imported function and the VIDEO constant
   * are exposed as fields. The template shows the "read more" link only if toWebUrl returns a
   * non-empty result for the record's URL.
   */
  protected readonly toWebUrl = toWebUrl;
  /**
   * Taken from the route snapshot once, when the page is created. A later change of the parameter
   * does not reach an existing instance.
   */
  private readonly id: string = inject(ActivatedRoute).snapshot.params['id'];

  protected readonly VIDEO = VIDEO;
  readonly mediaDetails = this.createLoader(() => this.client.getMediaById(this.id).pipe(skipEmptyResponse()));
  /**
   * First attachment of a weekly report. It is undefined for other media types, before the record
   * has loaded, and when the record has no documents or no attachment; the download button is
   * hidden in all these cases. Further attachments are ignored.
   */
  readonly report = computed(() => {
    if (!this.hasMediaType(WEEKLY_REPORT)) return undefined;
    return this.mediaDetails.value()?.documents?.['attachment']?.[0];
  });

  protected loadPageData() {
    this.mediaDetails.load();
  }

  /**
   * Compares as text, because the constants are strings while the type value may be a number:
   * 266990001 becomes '266990001' and matches WEEKLY_REPORT. Without a record or a type, the text
   * is 'undefined', which matches neither constant.
   */
  hasMediaType(mediaType: string) {
    return String(this.mediaDetails.value()?.type?.value) === mediaType;
  }
}

/**
 * The empty path adds no segment to the address. The id parameter comes from the path
 * 'media-details/:id' in ramadan.routes.ts.
 */
export const MediaDetailsPageModule: Routes = [{ path: '', component: MediaDetailsPage }];
