import { Component, ContentChild, ContentChildren, ElementRef, inject, QueryList, ViewChild } from '@angular/core';
import { IonTabs } from '@ionic/angular/common';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { NavController } from '@ionic/angular/nav-controller';

/**
 * Replaces the `ion-tabs` component of Ionic, whose import would add many other Ionic components to the first download.
 */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- Ionic looks for this name
  selector: 'ion-tabs',
  imports: [IonRouterOutlet],
  template: `
    <div #tabsInner>
      <ion-router-outlet
        #outlet
        tabs="true"
        (stackWillChange)="onStackWillChange($event); element.scrollTop = 0"
        (stackDidChange)="onStackDidChange($event)"
      />
    </div>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      position: absolute;
      inset: 0;
      flex-direction: column;
      contain: strict;
    }
    /* The tab bar keeps the distance to the navigation bar of the phone, so pages need none. */
    div {
      --velmo-bar-below: 0px;
      position: relative;
      flex: 1;
      contain: strict;
    }
    /* In a very low window, the user scrolls down to the tab bar. */
    @media (max-height: 300px) {
      :host {
        overflow-y: auto;
      }
      div {
        flex: none;
        height: 100%;
      }
    }
  `,
})
export class TabsComponent extends IonTabs {
  @ViewChild('outlet', { read: IonRouterOutlet }) outlet!: IonRouterOutlet;
  @ContentChild(IonTabBar) tabBar!: IonTabBar;
  @ContentChildren(IonTabBar) tabBars!: QueryList<IonTabBar>;
  /** Always empty, because the tabs have no `ion-tab` elements: the router outlet renders the pages. */
  readonly tabs = new QueryList<never>();
  private readonly navigation = inject(NavController);
  /** The host element. The template scrolls it to the top when the user opens another page. */
  protected readonly element: HTMLElement = inject(ElementRef).nativeElement;

  /** Opens the page of a tab and restores its previous state. Accepts the tab name or the event of the tab bar. */
  override select(tabOrEvent: string | CustomEvent<{ tab: string }>) {
    if (typeof tabOrEvent === 'string') return this.openTab(tabOrEvent);
    tabOrEvent.stopPropagation();
    return this.openTab(tabOrEvent.detail.tab);
  }

  private openTab(tabName: string) {
    return this.navigation.navigateRoot(`/${tabName}`, { animationDirection: 'back' });
  }
}
