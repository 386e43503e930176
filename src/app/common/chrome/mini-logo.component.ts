import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';

/** Small logo of the department, with a link to the home page. */
@Component({
  selector: 'app-mini-logo',
  imports: [IonIcon, IonRouterLinkWithHref, RouterLink, TranslatePipe],
  template: `
    <a routerLink="/home" [attr.aria-label]="'identity.logo.title' | translate">
      <ion-icon src="assets/images/header/mini-logo.svg" aria-hidden="true" />
    </a>
  `,
  styles: `
    a {
      display: grid;
      place-items: center;
      width: var(--velmo-touch);
      height: var(--velmo-touch);
    }
    ion-icon {
      font-size: 36px;
    }
  `,
})
export class MiniLogoComponent {}
