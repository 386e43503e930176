/*
 * Shows the title that the parent passes in and closes the surrounding modal through Ionic's
 * ModalController. The component holds no reference to the modal, so it works in any content that
 * the controller has presented.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { MiniLogoComponent } from './mini-logo.component';

/** Header of a modal, with its title and a close button. */
@Component({
  selector: 'app-model-header',
  imports: [IonButton, IonHeader, IonIcon, IonToolbar, MiniLogoComponent, TranslatePipe],
  template: `
    <ion-header>
      <ion-toolbar>
        <div class="velmo-bar">
          <ion-button fill="clear" [attr.aria-label]="'identity.close.title' | translate" (click)="closeModel()">
            <ion-icon slot="icon-only" name="close" aria-hidden="true" />
          </ion-button>
          <app-mini-logo />
          <h1 class="velmo-bar-title">{{ title() }}</h1>
        </div>
      </ion-toolbar>
    </ion-header>
  `,
})
export class ModelHeaderComponent {
  private readonly modals = inject(ModalController);

  readonly title = input('');

  closeModel() {
    // Without an ID, Ionic dismisses the topmost modal. No data or role is passed either, so the
    // code that opened the modal learns that it has closed, but receives no result.
    this.modals.dismiss();
  }
}
