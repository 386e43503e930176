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

  /** Where no tab is selected, the one with the focus is taken for it unless it says that it is not. */
  protected markUnselected({ target }: Event) {
    const tab = (target as Element).shadowRoot?.querySelector('a');
    if (tab) tab.ariaSelected ??= 'false';
  }
}

/**
 * The outlet in the tabs tells its pages when one takes the place of another, but not when the whole tab area is left
 * or entered again. This passes that on to the page on show, and keeps the outlet from telling it twice.
 */
function forwardViewEvents(tabArea: HTMLElement) {
  let activePage: Element | null = null;
  let pageLeftWithArea: Element | null = null;

  const onLeave = (event: Event) => {
    if (event.target === tabArea) {
      activePage?.dispatchEvent(new CustomEvent(event.type));
      pageLeftWithArea = activePage;
    } else if (event.target === pageLeftWithArea) {
      event.stopPropagation();
    }
  };
  const onEnter = (event: Event) => {
    if (event.target !== tabArea) {
      activePage = event.target as Element;
    } else {
      const isReturn = activePage === pageLeftWithArea && !activePage?.classList.contains('ion-page-hidden');
      if (isReturn) activePage?.dispatchEvent(new CustomEvent(event.type));
      pageLeftWithArea = null;
    }
  };
  tabArea.addEventListener('ionViewWillLeave', onLeave, { capture: true });
  tabArea.addEventListener('ionViewWillEnter', onEnter, { capture: true });
}
