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

/**
 * Creates a new page for each history entry and each change of the query parameters. Ionic would reuse the visible
 * page.
 */
@Injectable()
export class PageReuseStrategy extends IonicRouteStrategy {
  private readonly location = inject(AppLocationStrategy);

  override shouldReuseRoute(future: ActivatedRouteSnapshot, current: ActivatedRouteSnapshot) {
    if (!super.shouldReuseRoute(future, current)) return false;
    const isLayout = !!future.firstChild || !!current.firstChild;
    if (isLayout) return true;
    const hasSameQuery = JSON.stringify(future.queryParams) === JSON.stringify(current.queryParams);
    return hasSameQuery && this.location.browserEntry === this.location.visibleEntry;
  }
}

/** A page as Ionic's router outlet stores it. */
interface View {
  ref: {
    destroy(): void;
    changeDetectorRef: { detach(): void; reattach(): void; detectChanges(): void };
  };
  element: HTMLElement;
  /** Name of the Ionic tab that contains the page. */
  stackId?: string;
  url: string;
  unlistenEvents(): void;
}

/** Key of a cached page: its history entry, or the component class of a layout, which belongs to no single entry. */
type CacheKey = HistoryEntry | Type<unknown>;

const isLayoutKey = (key: CacheKey): key is Type<unknown> => typeof key === 'function';

/** The internal part of Ionic's router outlet that stores pages and runs the transitions between them. */
interface StackController {
  views: View[];
  activeView?: View;
  createView(ref: unknown, route: ActivatedRoute): View;
  getExistingView(route: ActivatedRoute): View | undefined;
  setActive(view: View): Promise<unknown>;
  transition(entering: View, leaving: View | undefined, animation?: 'forward' | 'back'): Promise<unknown>;
}

/**
 * Caches one page for each history entry, for as long as the user can go back to it. Ionic caches pages by URL. It
 * would show the same page for two forms with the same URL, and destroy pages whose URLs start alike.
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
  /** The router outlet that contains this one, if any. */
  private readonly parentOutlet = inject(PageCacheDirective, { optional: true, skipSelf: true });
  private readonly stackController = (inject(IonRouterOutlet) as unknown as { stackCtrl: StackController }).stackCtrl;

  /** Cached pages by history entry. Layouts, such as the tab bar, have their component class as key. */
  private readonly cache = new Map<CacheKey, View>();
  private activeKey!: CacheKey;
  /** The page that the user sees. Ionic's `activeView` may already be the next page. */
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
    return this.unsavedForms.getFormOwner(element);
  }

  /**
   * Removes the cached pages of all old history entries, except pages with an unsaved form. The forms of visitors move
   * to the new entries, because only the back button leads to them.
   */
  private onEntriesReplaced(copies: Map<HistoryEntry, HistoryEntry>) {
    for (const [key, view] of [...this.cache]) {
      const formOwner = this.getFormOwner(view);
      if (!formOwner) {
        this.cache.delete(key);
        continue;
      }
      if (isLayoutKey(key)) continue;
      // Pauses the page, so that a change of the account does not change the unsaved form.
      if (view === this.visibleView) view.element.dispatchEvent(new CustomEvent('ionViewWillLeave'));
      const newEntry = copies.get(key);
      if (newEntry && formOwner === 'otherVisitor') {
        this.cache.delete(key);
        this.cache.set(newEntry, view);
      }
    }
    this.removeUnusedViews();
  }

  /**
   * Returns the cached page for the current history entry, or undefined if a new one must be created. Another page with
   * the same URL is only reused for an unsaved form of the user, or if the app returns to a known page.
   */
  private findView(route: ActivatedRoute): View | undefined {
    this.removeUnreachableViews();
    const { visibleEntry } = this.location;
    const isLayout = !!route.firstChild;
    this.activeKey = isLayout ? (route.component as Type<unknown>) : visibleEntry;
    const cachedView = this.cache.get(this.activeKey);
    if (isLayout) return cachedView;
    if (cachedView && this.getFormOwner(cachedView)) return cachedView;

    const newestViews = [...this.cache.values()].reverse();
    const viewsOfUrl = newestViews.filter(({ url }) => url === visibleEntry.url);
    const viewWithOwnForm = viewsOfUrl.find((view) => this.getFormOwner(view) === 'currentUser');
    if (viewWithOwnForm) return viewWithOwnForm;
    if (cachedView) return cachedView;
    const canReusePage = this.router.getCurrentNavigation()?.extras.info === REUSE_PAGE;
    return canReusePage ? viewsOfUrl.find((view) => !this.getFormOwner(view)) : undefined;
  }

  /**
   * Removes pages from the cache whose history entry is gone. Keeps unsaved forms of the current user and of other
   * accounts, because these users can open them again by URL. Forms of other visitors can only be reached through the
   * history.
   */
  private removeUnreachableViews() {
    for (const [key, view] of this.cache) {
      if (isLayoutKey(key) || this.location.hasEntry(key)) continue;
      const formOwner = this.getFormOwner(view);
      const canReopenForm = formOwner === 'currentUser' || formOwner === 'otherAccount';
      if (!canReopenForm) this.cache.delete(key);
    }
  }

  /** Shows a page and returns what Ionic needs to know about the transition. Ionic calls this after each navigation. */
  private async showView(view: View) {
    const { direction, animation } = this.navController.consumeTransition();
    this.updateUnsavedForm(view);
    this.cache.set(this.activeKey, view);
    this.activateView(view);

    // An outlet inside a hidden page has no visible page that could leave with an animation.
    const isOutletHidden = !!this.parentOutlet && !this.parentOutlet.visibleView?.element.contains(this.element);
    let tabSwitch = false;
    const runTransition = () => {
      const { stackController, visibleView: leavingView } = this;
      const { activeView: enteringView } = stackController;
      if (!enteringView || enteringView === leavingView) return undefined;
      this.visibleView = enteringView;
      tabSwitch = enteringView.stackId !== leavingView?.stackId;
      if (isOutletHidden) {
        this.removeUnusedViews();
        return stackController.transition(enteringView, undefined);
      }
      return stackController.transition(enteringView, leavingView, tabSwitch ? undefined : animation);
    };
    // Transitions run one after another, even if the user navigates several times in a row.
    this.transition = this.transition.then(runTransition);
    await this.transition;
    await new Promise(requestAnimationFrame);
    this.removeUnusedViews();
    return { enteringView: this.visibleView, direction, animation, tabSwitch };
  }

  /** Prepares the unsaved form of a page that opens again, if the page has one. */
  private updateUnsavedForm(view: View) {
    const formOwner = this.getFormOwner(view);
    const info = this.router.getCurrentNavigation()?.extras.info;
    const isBackNavigation = info === BROWSER_NAVIGATION || info === REUSE_PAGE;
    this.unsavedForms.onPageOpened(view.element, isBackNavigation);
    if (!formOwner) return;
    // The form of another visitor starts at the top, where the user sees the name of the applicant.
    if (formOwner === 'otherVisitor') this.scrollPositions.reset(view.element);
    // A page with an unsaved form moves to the new history entry, so that no other entry opens the same form.
    for (const [key, cachedView] of this.cache) {
      if (cachedView === view) this.cache.delete(key);
    }
  }

  /** Attaches a page to the outlet and makes all other pages inert, so that a second tap on them does nothing. */
  private activateView(view: View) {
    const { stackController } = this;
    stackController.activeView = view;
    view.ref.changeDetectorRef.reattach();
    if (!stackController.views.includes(view)) {
      stackController.views.push(view);
      view.element.classList.add('ion-page', 'ion-page-invisible');
      view.ref.changeDetectorRef.detectChanges();
    }
    for (const { element } of stackController.views) element.inert = element !== view.element;
  }

  /** Destroys the pages that are no longer in the cache, and hides all others except the active and the visible one. */
  private removeUnusedViews() {
    const { stackController, visibleView } = this;
    const activeViews = [visibleView, stackController.activeView];
    const usedViews = new Set([...this.cache.values(), ...activeViews]);
    const unusedViews = stackController.views.filter((view) => !usedViews.has(view));
    for (const { ref, unlistenEvents } of unusedViews) {
      ref.destroy();
      unlistenEvents();
    }
    stackController.views = stackController.views.filter((view) => usedViews.has(view));
    for (const view of stackController.views) {
      if (!activeViews.includes(view)) hideView(view);
    }
  }
}

function hideView({ element, ref }: View) {
  element.setAttribute('aria-hidden', 'true');
  element.classList.add('ion-page-hidden');
  ref.changeDetectorRef.detach();
}
