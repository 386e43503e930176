import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';

/** Button "Sign in with the national digital identity". The parent component handles the click. */
@Component({
  selector: 'app-identity-button',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <ion-button fill="outline" expand="block">
      <span>
        <ion-icon name="finger-print-outline" aria-hidden="true" />
        {{ 'buttons.login-with-uae-pass.title' | translate }}
      </span>
    </ion-button>
  `,
  styles: `
    ion-icon {
      font-size: 1.25em;
      vertical-align: -0.2em;
    }
  `,
})
export class IdentityButtonComponent {}
