import { Component, ContentChild, ContentChildren, QueryList, ViewChild } from '@angular/core';
import { IonTabs } from '@ionic/angular/common';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { KeptPagesDirective } from '../kept-pages.directive';

/** The kit's tab area. Its own entry would bring every part of the kit that any page uses into the first visit. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- the kit looks for this name
  selector: 'ion-tabs',
  imports: [IonRouterOutlet, KeptPagesDirective],
  template: `
    <div #tabsInner>
      <ion-router-outlet
        #outlet
        tabs="true"
        (stackWillChange)="onStackWillChange($event)"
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
    div {
      position: relative;
      flex: 1;
      contain: strict;
    }
  `,
})
export class TabsComponent extends IonTabs {
  @ViewChild('outlet', { read: IonRouterOutlet }) outlet!: IonRouterOutlet;
  @ContentChild(IonTabBar) tabBar!: IonTabBar;
  @ContentChildren(IonTabBar) tabBars!: QueryList<IonTabBar>;
  /** Pages stand in the outlet, none in the tab area itself. */
  readonly tabs = new QueryList<never>();

  /** The kit would take the address of a tab, which stands after "#", for a place within its page. */
  override select(tab: string | CustomEvent) {
    if (typeof tab === 'string') return super.select(tab);
    tab.stopPropagation();
    return super.select(tab.detail.tab);
  }
}
