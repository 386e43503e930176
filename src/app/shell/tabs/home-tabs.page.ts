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
        <ion-tab-bar slot="bottom" (focusin)="tellUnselected($event)">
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
  protected tellUnselected({ target }: Event) {
    const tab = (target as Element).shadowRoot?.querySelector('a');
    if (tab) tab.ariaSelected ??= 'false';
  }
}

/**
 * The outlet in the tabs tells its pages when one takes the place of another, but not when the whole tab area is left
 * or entered again. This passes that on to the page on show, and keeps the outlet from telling it twice.
 */
function forwardViewEvents(area: HTMLElement) {
  let shown: Element | null = null;
  let leftWithArea: Element | null = null;

  const onLeave = (event: Event) => {
    if (event.target === area) {
      shown?.dispatchEvent(new CustomEvent(event.type));
      leftWithArea = shown;
    } else if (event.target === leftWithArea) {
      event.stopPropagation();
    }
  };
  const onEnter = (event: Event) => {
    if (event.target !== area) {
      shown = event.target as Element;
    } else {
      const isBack = shown === leftWithArea && !shown?.classList.contains('ion-page-hidden');
      if (isBack) shown?.dispatchEvent(new CustomEvent(event.type));
      leftWithArea = null;
    }
  };
  area.addEventListener('ionViewWillLeave', onLeave, { capture: true });
  area.addEventListener('ionViewWillEnter', onEnter, { capture: true });
}
