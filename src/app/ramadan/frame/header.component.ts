import { Component, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonIcon, IonRouterLinkWithHref, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../../common/common.service';
import { injectTone } from './tone';

/**
 * Header of the Ramadan pages, with a back button and optional links to the event calendar and to the Ramadan start
 * page.
 */
@Component({
  selector: 'app-header',
  imports: [IonIcon, IonRouterLinkWithHref, IonToolbar, RouterLink, TranslatePipe],
  template: `
    <ion-toolbar [style.--tone]="tone">
      <div class="velmo-bar">
        <h1 class="velmo-bar-title">
          <button type="button" (click)="navigateBack()">
            <ion-icon name="arrow-back" aria-hidden="true" />
            {{ title() }}
          </button>
        </h1>
        @if (hasEventIcon()) {
          <a class="pill" routerLink="/ramadan/events-calendar">
            <ion-icon name="calendar-outline" aria-hidden="true" />
            {{ 'identity.Calendar.title' | translate }}
          </a>
        }
        @if (hasHomeIcon()) {
          <a
            class="home"
            routerLink="/ramadan/landing-page"
            [title]="'header.home.label' | translate"
            [attr.aria-label]="'header.home.label' | translate"
          >
            <ion-icon name="home-outline" aria-hidden="true" />
          </a>
        }
      </div>
    </ion-toolbar>
  `,
  styleUrl: './header.component.css',
})
export class HeaderComponent {
  private readonly commonService = inject(CommonService);

  readonly title = input('');
  readonly hasHomeIcon = input(false);
  readonly hasEventIcon = input(false);

  protected readonly tone = injectTone();

  navigateBack() {
    this.commonService.goBackPage();
  }
}
