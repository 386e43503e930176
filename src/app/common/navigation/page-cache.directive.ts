import { Directive, ElementRef, inject, Injectable, Type } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, ActivatedRouteSnapshot, Router } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { AppLocationStrategy, HistoryEntry } from './app-location-strategy';
import { UnsavedForms } from './unsaved-forms';
import { BROWSER_NAVIGATION, REUSE_PAGE } from './history.service';
import { ScrollPositions } from './scroll-positions';

/** Opens a page anew in another place, and when its address asks for something else, be it only in the query. */
@Injectable()
export class PageReuseStrategy extends IonicRouteStrategy {
  private readonly location = inject(AppLocationStrategy);

  override shouldReuseRoute(future: ActivatedRouteSnapshot, current: ActivatedRouteSnapshot) {
    if (!super.shouldReuseRoute(future, current)) return false;
    // what stands around the page stays, whatever the page does
    if (future.firstChild || current.firstChild) return true;
    const [next, shown] = [future, current].map(({ queryParams }) => JSON.stringify(queryParams));
    return next === shown && this.location.browserEntry === this.location.visibleEntry;
  }
}

/** A page as the kit keeps it. */
interface View {
  ref: {
    destroy(): void;
    changeDetectorRef: { detach(): void; reattach(): void; detectChanges(): void };
  };
  element: HTMLElement;
  /** The tab to which it belongs. */
  stackId?: string;
  url: string;
  unlistenEvents(): void;
}

/** The part of the kit that keeps pages and lets one take the place of another. */
interface StackController {
  views: View[];
  activeView?: View;
  createView(ref: unknown, route: ActivatedRoute): View;
  getExistingView(route: ActivatedRoute): View | undefined;
  setActive(view: View): Promise<unknown>;
  transition(entering: View, leaving: View | undefined, animation?: 'forward' | 'back'): Promise<unknown>;
}

/**
 * Keeps each page at its place on the person's way, for as long as a step can lead there. The kit goes by addresses:
 * it would take two forms of one kind for one page, and drop a page when another opens whose address begins alike.
 */
// eslint-disable-next-line @angular-eslint/directive-selector -- it belongs to every outlet
@Directive({ selector: 'ion-router-outlet' })
export class PageCacheDirective {
  private readonly router = inject(Router);
  private readonly location = inject(AppLocationStrategy);
  private readonly navController = inject(NavController);
  private readonly unsavedForms = inject(UnsavedForms);
  private readonly scrollPositions = inject(ScrollPositions);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** The outlet of the area in which this one stands. */
  private readonly parentOutlet = inject(PageCacheDirective, { optional: true, skipSelf: true });
  private readonly stackController = (inject(IonRouterOutlet) as unknown as { stackCtrl: StackController }).stackCtrl;

  /** What stands around pages, such as the tab bar, belongs to no place. */
  private readonly cache = new Map<HistoryEntry | Type<unknown>, View>();
  private activeKey!: HistoryEntry | Type<unknown>;
  /** What the person sees; further steps may have been taken already. */
  private visibleView?: View;
  private transition: Promise<unknown> = Promise.resolve();

  constructor() {
    const { stackController } = this;
    const createView = stackController.createView.bind(stackController);
    stackController.createView = (ref, route) =>
      Object.assign(createView(ref, route), { url: this.location.visibleEntry.url });
    stackController.getExistingView = (route) => this.findView(route);
    stackController.setActive = (view) => this.showView(view);
    this.location.entriesReplaced.pipe(takeUntilDestroyed()).subscribe((copies) => this.onEntriesReplaced(copies));
  }

  private getFormOwner({ element }: View) {
    return this.unsavedForms.getOwner(element);
  }

  /** No step leads to a former page any more, but to what a visitor has left. */
  private onEntriesReplaced(copies: Map<HistoryEntry, HistoryEntry>) {
    for (const [key, view] of [...this.cache]) {
      const formOwner = this.getFormOwner(view);
      if (!formOwner) this.cache.delete(key);
      if (!formOwner || typeof key === 'function') continue;
      // whatever becomes of the account now, what waits is to stay as it is
      if (view === this.visibleView) view.element.dispatchEvent(new CustomEvent('ionViewWillLeave'));
      const copy = copies.get(key);
      if (formOwner !== 'visitor' || !copy) continue;
      this.cache.delete(key);
      this.cache.set(copy, view);
    }
    this.removeUnusedViews();
  }

  private findView(route: ActivatedRoute): View | undefined {
    for (const [key, view] of this.cache)
      if (
        typeof key !== 'function' &&
        !this.location.hasEntry(key) &&
        [undefined, 'visitor'].includes(this.getFormOwner(view))
      )
        this.cache.delete(key);
    const { visibleEntry } = this.location;
    this.activeKey = route.firstChild ? (route.component as Type<unknown>) : visibleEntry;
    const cachedView = this.cache.get(this.activeKey);
    // a step leads to whatever has been begun at its place
    if (this.activeKey !== visibleEntry || (cachedView && this.getFormOwner(cachedView))) return cachedView;
    const viewsOfUrl = [...this.cache.values()].reverse().filter(({ url }) => url === visibleEntry.url);
    const canReusePage = this.router.getCurrentNavigation()?.extras.info === REUSE_PAGE;
    const viewWithoutForm = canReusePage && viewsOfUrl.find((view) => !this.getFormOwner(view));
    return viewsOfUrl.find((view) => this.getFormOwner(view) === 'own') ?? cachedView ?? (viewWithoutForm || undefined);
  }

  private async showView(view: View) {
    const { stackController } = this;
    const { direction, animation } = this.navController.consumeTransition();
    const formOwner = this.getFormOwner(view);
    const { info } = { ...this.router.getCurrentNavigation()?.extras };
    this.unsavedForms.onPageOpened(view.element, info === BROWSER_NAVIGATION || info === REUSE_PAGE);
    // whoever comes upon what somebody else has left sees first whose name it bears now
    if (formOwner === 'visitor') this.scrollPositions.reset(view.element);
    // what somebody has begun stands in one place only
    if (formOwner) for (const [key, cachedView] of this.cache) if (cachedView === view) this.cache.delete(key);
    this.cache.set(this.activeKey, view);
    stackController.activeView = view;
    view.ref.changeDetectorRef.reattach();
    if (!stackController.views.includes(view)) {
      stackController.views.push(view);
      view.element.classList.add('ion-page', 'ion-page-invisible');
      view.ref.changeDetectorRef.detectChanges();
    }
    // a second tap on the page that is leaving is no step of its own
    for (const { element } of stackController.views) element.inert = element !== view.element;

    // in an area that comes back with another page, the last one has been left already
    const isOutletHidden = !!this.parentOutlet && !this.parentOutlet.visibleView?.element.contains(this.element);
    let tabSwitch = false;
    await (this.transition = this.transition.then(() => {
      const { visibleView, stackController } = this;
      const { activeView } = stackController;
      if (!activeView || activeView === visibleView) return undefined;
      this.visibleView = activeView;
      tabSwitch = activeView.stackId !== visibleView?.stackId;
      if (isOutletHidden) this.removeUnusedViews();
      return stackController.transition(
        activeView,
        isOutletHidden ? undefined : visibleView,
        tabSwitch || isOutletHidden ? undefined : animation,
      );
    }));
    await new Promise(requestAnimationFrame);
    this.removeUnusedViews();
    return { enteringView: this.visibleView, direction, animation, tabSwitch };
  }

  /** Hides the pages that are not on show, and ends those to which no step leads any more. */
  private removeUnusedViews() {
    const { stackController, visibleView } = this;
    const activeViews = [visibleView, stackController.activeView];
    const usedViews = new Set([...this.cache.values(), ...activeViews]);
    for (const { ref, unlistenEvents } of stackController.views.filter((view) => !usedViews.has(view))) {
      ref.destroy();
      unlistenEvents();
    }
    stackController.views = stackController.views.filter((view) => usedViews.has(view));
    for (const { ref, element } of stackController.views.filter((view) => !activeViews.includes(view))) {
      element.setAttribute('aria-hidden', 'true');
      element.classList.add('ion-page-hidden');
      ref.changeDetectorRef.detach();
    }
  }
}
