/*
 * Offers a single button whose click passes the page address from the settings to the common
 * service, which has the task of opening it.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../../common/common.service';
import { settings } from '../../settings';

/** Tab with a button that opens the department's prayer times app. */
@Component({
  selector: 'app-download-hijri-calendar',
  imports: [IonButton, TranslatePipe],
  template: `
    <div class="velmo-empty">
      <ion-button (click)="openPrayerTimesPage()">{{ 'forms.buttons.previewZerimApp.label' | translate }}</ion-button>
    </div>
  `,
})
export class DownloadHijriCalendarComponent {
  private readonly commonService = inject(CommonService);

  /**
   * Runs only on a click. The tab itself loads no data and keeps no state.
   */
  openPrayerTimesPage() {
    this.commonService.openInAppBrowserInSystem(settings.prayerTimesPage);
  }
}
