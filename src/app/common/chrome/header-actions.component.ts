/*
 * Navigates to the search page with a plain router link in the template, while a tap on the menu
 * button runs openMenu(). That method combines the current language with the shared CommonService,
 * which picks and opens the side menu.
 */
import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../common.service';
import { LanguageService } from '../language.service';

/** The search and menu buttons in the header of every page. */
@Component({
  selector: 'app-header-actions',
  imports: [IonButton, IonIcon, IonRouterLink, RouterLink, TranslatePipe],
  template: `
    <ion-button fill="clear" routerLink="/search" [attr.aria-label]="'identity.search.title' | translate">
      <ion-icon slot="icon-only" name="search" aria-hidden="true" />
    </ion-button>
    <ion-button fill="clear" [attr.aria-label]="'identity.menu.title' | translate" (click)="openMenu()">
      <ion-icon slot="icon-only" name="menu" aria-hidden="true" />
    </ion-button>
  `,
  styles: ':host { display: flex; }',
})
export class HeaderActionsComponent {
  private readonly commonService = inject(CommonService);
  private readonly language = inject(LanguageService);

  openMenu() {
    // Reads the language at each tap, so a language change needs no update here. 'ar' opens the
    // Arabic menu, and any other value, including null, opens the menu 'eng'.
    this.commonService.openMenu(this.language.getCurrentLang());
  }
}
