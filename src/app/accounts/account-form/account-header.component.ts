/*
 * Draws the top part of an account page and keeps no state of its own. The page passes in the
 * heading, which is shown as it is, so it must already be translated. A click on the back arrow is
 * only passed on as an event, and the page decides where to go.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { MiniLogoComponent } from '../../common/chrome/mini-logo.component';

/** Header of the sign-in, registration and password pages: back button, logo and heading. */
@Component({
  selector: 'app-account-top',
  imports: [IonButton, IonIcon, MiniLogoComponent, TranslatePipe],
  template: `
    <div class="velmo-bar">
      <ion-button fill="clear" [attr.aria-label]="'identity.backButton.title' | translate" (click)="back.emit()">
        <ion-icon slot="icon-only" name="arrow-back" aria-hidden="true" />
      </ion-button>
      <app-mini-logo />
    </div>
    <h1>{{ heading() }}</h1>
  `,
  styles: `
    .velmo-bar {
      margin-inline: calc(-1 * var(--velmo-space-3));
      padding-inline: var(--velmo-space-1);
    }
    h1 {
      margin-block: var(--velmo-space-3) var(--velmo-space-5);
      font-size: var(--velmo-text-xl);
    }
  `,
})
export class AccountHeaderComponent {
  readonly heading = input.required<string>();
  /**
   * Emits no value. Without a listener in the page, the back button has no effect.
   */
  readonly back = output();
}
