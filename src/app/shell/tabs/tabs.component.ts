import { Component, ContentChild, ContentChildren, ElementRef, inject, QueryList, ViewChild } from '@angular/core';
import { IonTabs } from '@ionic/angular/common';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { NavController } from '@ionic/angular/nav-controller';
import { REUSE_PAGE } from '../../common/navigation/history.service';
import { PageCacheDirective } from '../../common/navigation/page-cache.directive';

/** The kit's tab area. Its own entry would bring every part of the kit that any page uses into the first visit. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- the kit looks for this name
  selector: 'ion-tabs',
  imports: [IonRouterOutlet, PageCacheDirective],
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
    /* the bar of tabs stands on that of the phone */
    div {
      --velmo-bar-below: 0px;
      position: relative;
      flex: 1;
      contain: strict;
    }
    /* in a very low window the bar of tabs lies below the page */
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
  /** Pages stand in the outlet, none in the tab area itself. */
  readonly tabs = new QueryList<never>();
  private readonly navigation = inject(NavController);
  /** In a very low window it scrolls; a page begins with its header. */
  protected readonly element: HTMLElement = inject(ElementRef).nativeElement;

  /** Whoever returns to a tab finds its page as he left it. */
  override select(tab: string | CustomEvent<{ tab: string }>) {
    if (typeof tab !== 'string') tab.stopPropagation();
    const name = typeof tab === 'string' ? tab : tab.detail.tab;
    return this.navigation.navigateRoot(`/${name}`, { animationDirection: 'back', info: REUSE_PAGE } as object);
  }
}
