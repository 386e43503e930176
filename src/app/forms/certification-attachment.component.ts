/*
 * Shows the first entry of an attachment list under a title, and passes that entry with its
 * download address to the common service when the user presses the button. With an empty list
 * nothing is rendered, not even the title.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../common/common.service';
import { AttachmentEntry } from './form.service';

/** Displays the certificate or permit that the department issued for a request, with a download button. */
@Component({
  selector: 'app-certification-attachment',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    @if (attachment()[0]; as file) {
      <h2 class="section-title">{{ title() || ('forms.labels.certification' | translate) }}</h2>
      <div class="velmo-file">
        <ion-icon name="ribbon-outline" aria-hidden="true" />
        <span class="velmo-grow"
          ><bdi>{{ file.name }}</bdi></span
        >
        <ion-button
          fill="clear"
          [attr.aria-label]="'forms.buttons.donwloadPdf.title' | translate"
          (click)="common.downloadFile(file, file.downloadUrl)"
        >
          <ion-icon slot="icon-only" name="download-outline" aria-hidden="true" />
        </ion-button>
      </div>
    }
  `,
})
export class CertificationAttachmentComponent {
  /**
   * Further entries after the first are ignored.
   */
  readonly attachment = input<AttachmentEntry[]>([]);
  /**
   * Shown as it is, so the parent must pass a translated text and not a key. An empty title falls
   * back to the translated default.
   */
  readonly title = input('');

  protected readonly common = inject(CommonService);
}
