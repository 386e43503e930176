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

  constructor() {
    forwardViewEvents(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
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

/**
 * Forwards `ionViewWillEnter` and `ionViewWillLeave` to the visible tab page when the user enters or leaves the tab
 * area. Ionic fires these events on a tab page only when the user selects another tab.
 */
function forwardViewEvents(tabArea: HTMLElement) {
  let activePage: Element | null = null;
  /** The page that was visible when the user left the tab area. */
  let pageLeftWithArea: Element | null = null;

  const onLeave = (event: Event) => {
    const isTabArea = event.target === tabArea;
    // The page has already received this event when the user left the tab area.
    const isDuplicate = event.target === pageLeftWithArea;
    if (isTabArea) {
      activePage?.dispatchEvent(new CustomEvent(event.type));
      pageLeftWithArea = activePage;
    } else if (isDuplicate) {
      event.stopPropagation();
    }
  };
  const onEnter = (event: Event) => {
    const isTabArea = event.target === tabArea;
    if (!isTabArea) {
      activePage = event.target as Element;
      return;
    }
    const isReturn = activePage === pageLeftWithArea && !activePage?.classList.contains('ion-page-hidden');
    if (isReturn) activePage?.dispatchEvent(new CustomEvent(event.type));
    pageLeftWithArea = null;
  };
  tabArea.addEventListener('ionViewWillLeave', onLeave, { capture: true });
  tabArea.addEventListener('ionViewWillEnter', onEnter, { capture: true });
}
