/*
 * Combines an introductory text from the back office with a button that opens an app store. The
 * text comes from the second entry of the Ramadan pages and has its own loading state, while the
 * button stands outside of it and needs no loaded data. On a click, the platform decides which of
 * the two store addresses from the settings is opened.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { DynamicClient } from '../../api/dynamic';
import { CommonService } from '../../common/common.service';
import { DataPage } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { BrowserService } from '../../device/browser.service';
import { settings } from '../../settings';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page that introduces the department's prayer times app and links to it in the app store. */
@Component({
  selector: 'app-prayer-time',
  imports: [IonButton, IonIcon, LoadedDirective, RamadanPageComponent, TranslatePipe, HtmlTextDirective],
  template: `
    <app-ramadan-page title="ramdan.labels.prayer" logo="assets/images/ramdan-app/prayer-time.svg">
      <div class="velmo-card">
        <h2>{{ 'ramdan.labels.prayer' | translate }}</h2>
        <p *appLoaded="pages; skeleton: 'ramdan-information'; let pages" [appOutsideText]="pages?.[1]?.pageDetails"></p>
        <ion-button expand="block" (click)="openStoreUrl()">
          <ion-icon slot="start" name="download-outline" aria-hidden="true" />
          {{ 'ramdan.labels.downloadApp' | translate }}
        </ion-button>
      </div>
    </app-ramadan-page>
  `,
  styles: `
    .velmo-card {
      padding: var(--velmo-space-4);
    }
    p {
      margin-block: var(--velmo-space-3);
    }
  `,
})
export class RamadanPrayerTimePage extends DataPage {
  private readonly client = inject(DynamicClient);
  private readonly browser = inject(BrowserService);
  private readonly commonService = inject(CommonService);

  /**
   * The template takes the entry at index 1, so the text depends on the order in which the back
   * office returns the pages. A missing response becomes an empty array; the entry is then
   * undefined, and the optional access in the template avoids an error.
   */
  readonly pages = this.createLoader(() => this.client.getRamadanPages().pipe(map((pages) => pages ?? [])));

  protected loadPageData() {
    this.pages.load();
  }

  /**
   * Works independently of the pages loader, so the button can be used even if the text fails to
   * load.
   */
  openStoreUrl() {
    const { ios, android } = settings.stores.prayerTimes;
    // Every platform that does not count as iOS gets the Android address, including a desktop
    // browser if isIOSPlatform returns false there.
    const storeUrl = this.commonService.isIOSPlatform() ? ios : android;
    // If the settings contain no address for the platform, the click has no effect.
    if (storeUrl) this.browser.openInDefaultApp(storeUrl);
  }
}

export const PrayerTimePageModule: Routes = [{ path: '', component: RamadanPrayerTimePage }];
