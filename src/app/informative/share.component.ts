import { Component, inject, input } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../common/common.service';
import { environment } from '../settings';

/**
 * Button that shares the URL of a page on the department's website. It is visible only on phones, because other devices
 * have no share sheet.
 */
@Component({
  selector: 'app-share',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    @if (commonService.isPhone()) {
      <ion-button fill="clear" [attr.aria-label]="'header.shareAppLink.title' | translate" (click)="share()">
        <ion-icon slot="icon-only" name="share-social-outline" aria-hidden="true" />
      </ion-button>
    }
  `,
})
export class ShareComponent {
  protected readonly commonService = inject(CommonService);

  readonly title = input.required<string | undefined>();
  /** Path of the page on the department's website, without a leading slash. */
  readonly path = input.required<string>();

  share() {
    this.commonService.socialShare(this.title() ?? '', environment.sharePages + this.path());
  }
}
