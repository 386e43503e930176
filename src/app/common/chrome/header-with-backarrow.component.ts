/*
 * Lays out the toolbar from a back button, the logo link, a heading and the shared action buttons.
 * The title comes from the parent, and a tap on the arrow goes through navigateBack() to
 * CommonService. A title of 36 or more characters gets the class is-long, while one of exactly 35
 * does not.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../common.service';
import { HeaderActionsComponent } from './header-actions.component';
import { MiniLogoComponent } from './mini-logo.component';

/** Page toolbar with a back button, the page title, and the search and menu buttons. */
@Component({
  selector: 'app-header-with-backarrow',
  imports: [HeaderActionsComponent, IonButton, IonIcon, IonToolbar, MiniLogoComponent, TranslatePipe],
  template: `
    <ion-toolbar>
      <div class="velmo-bar">
        <ion-button fill="clear" [attr.aria-label]="'identity.backButton.title' | translate" (click)="navigateBack()">
          <ion-icon slot="icon-only" name="arrow-back" aria-hidden="true" />
        </ion-button>
        <app-mini-logo />
        <h1 class="velmo-bar-title" [class.is-long]="title().length > 35">{{ title() }}</h1>
        <app-header-actions />
      </div>
    </ion-toolbar>
  `,
})
export class HeaderWithBackarrowComponent {
  private readonly commonService = inject(CommonService);

  readonly title = input('');

  /**
   * Leaves the decision to the page history behind CommonService, which may first ask the user
   * about unsaved input, so a tap does not guarantee that the page changes.
   */
  navigateBack() {
    this.commonService.goBackPage();
  }
}
