import { Component, ElementRef, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { TranslatePipe } from '@ngx-translate/core';
import { TabsComponent } from './tabs.component';

/** Page with a tab bar at the bottom and the page of the selected tab above. */
@Component({
  selector: 'app-home-page',
  imports: [IonIcon, IonLabel, IonTabBar, IonTabButton, TabsComponent, TranslatePipe],
  template: `
    <ion-tabs>
      <nav>
        <ion-tab-bar slot="bottom" (focusin)="addMissingAriaSelected($event)">
          @for (tab of tabs; track tab.path) {
            <ion-tab-button [tab]="tab.path" [href]="'#/' + tab.path">
              <ion-icon [name]="tab.icon" aria-hidden="true" />
              <ion-label>{{ tab.label | translate }}</ion-label>
            </ion-tab-button>
          }
        </ion-tab-bar>
      </nav>
    </ion-tabs>
  `,
})
export class HomeTabsPage {
  readonly tabs = [
    { path: 'home', label: 'header.home.label', icon: 'home-outline' },
    { path: 'e-services', label: 'header.eServices.label', icon: 'moon-outline' },
    { path: 'dashboard', label: 'header.dashboard.label', icon: 'person-outline' },
  ];

  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  private hasLeft = false;

  /**
   * Tells the visible tab page that the user has returned to the tabs, so that it loads its data again. Ionic does this
   * only when the user selects another tab.
   */
  ionViewWillEnter() {
    if (this.hasLeft) this.forwardToVisiblePage('ionViewWillEnter');
    this.hasLeft = false;
  }

  ionViewWillLeave() {
    this.hasLeft = true;
    this.forwardToVisiblePage('ionViewWillLeave');
  }

  private forwardToVisiblePage(eventName: string) {
    const visiblePage = this.element.querySelector('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
    visiblePage?.dispatchEvent(new CustomEvent(eventName));
  }

  /**
   * Adds a missing `aria-selected="false"` to the focused tab, because screen readers would otherwise announce the tab
   * as selected.
   */
  protected addMissingAriaSelected({ target }: Event) {
    const tab = (target as Element).shadowRoot?.querySelector('a');
    if (tab) tab.ariaSelected ??= 'false';
  }
}
