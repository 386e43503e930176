import { Component, ElementRef, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { TranslatePipe } from '@ngx-translate/core';
import { TabsComponent } from './tabs.component';

/** Shows the pages of the tab area above the tab bar. */
@Component({
  selector: 'app-home-page',
  imports: [IonIcon, IonLabel, IonTabBar, IonTabButton, TabsComponent, TranslatePipe],
  template: `
    <ion-tabs>
      <nav>
        <ion-tab-bar slot="bottom" (focusin)="markUnselected($event)">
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
   * Marks the focused tab as not selected if it has no `aria-selected` attribute. Otherwise screen readers announce it
   * as selected while no tab is selected.
   */
  protected markUnselected({ target }: Event) {
    const tab = (target as Element).shadowRoot?.querySelector('a');
    if (tab) tab.ariaSelected ??= 'false';
  }
}

/**
 * Sends the lifecycle events of the tab area to the visible page as well. The router outlet in the tab area sends them
 * only when the page changes, not when the user leaves the whole tab area and returns to it.
 */
function forwardViewEvents(tabArea: HTMLElement) {
  let activePage: Element | null = null;
  /** The page that was visible when the user left the tab area. */
  let pageLeftWithArea: Element | null = null;

  const onLeave = (event: Event) => {
    const isTabArea = event.target === tabArea;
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
