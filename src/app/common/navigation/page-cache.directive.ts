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

/** Route reuse strategy that creates a new page for each history entry, even if two entries have the same URL. */
@Injectable()
export class PageReuseStrategy extends IonicRouteStrategy {
  private readonly location = inject(AppLocationStrategy);

  override shouldReuseRoute(future: ActivatedRouteSnapshot, current: ActivatedRouteSnapshot) {
    if (!super.shouldReuseRoute(future, current)) return false;
    const isLayout = !!future.firstChild || !!current.firstChild;
    if (isLayout) return true;
    const hasSameQuery = JSON.stringify(future.queryParams) === JSON.stringify(current.queryParams);
    return hasSameQuery && this.location.currentBrowserEntry === this.location.visibleEntry;
  }
}

/** A page and its DOM element, as Ionic's router outlet stores them. */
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

/** Key of a cached page: its history entry, or the component class for layouts such as the tab bar. */
type CacheKey = HistoryEntry | Type<unknown>;

const isLayoutKey = (key: CacheKey): key is Type<unknown> => typeof key === 'function';

/** Internal object of Ionic's router outlet that stores the pages and animates the transitions between them. */
interface StackController {
  views: View[];
  activeView?: View;
  createView(ref: unknown, route: ActivatedRoute): View;
  getExistingView(route: ActivatedRoute): View | undefined;
  setActive(view: View): Promise<unknown>;
  transition(entering: View, leaving: View | undefined, animation?: 'forward' | 'back'): Promise<unknown>;
}

/**
 * Caches one page for each history entry. Ionic caches only one page for each URL and would mix up two forms with the
 * same URL.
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
  /** The router outlet that contains this router outlet, if any. */
  private readonly parentOutlet = inject(PageCacheDirective, { optional: true, skipSelf: true });
  private readonly stackController = (inject(IonRouterOutlet) as unknown as { stackCtrl: StackController }).stackCtrl;

  /** Cached pages by history entry, and layouts such as the tab bar by component class. */
  private readonly cache = new Map<CacheKey, View>();
  private activeKey!: CacheKey;
  /** The page that the user sees. During a transition, Ionic's `activeView` is already the next page. */
  private visibleView?: View;
  private transition: Promise<unknown> = Promise.resolve();

  constructor() {
    const { stackController } = this;
    const createView = stackController.createView.bind(stackController);
    stackController.createView = (ref, route) =>
      Object.assign(createView(ref, route), { url: this.location.visibleEntry.url });
    stackController.getExistingView = (route) => this.findCachedPage(route);
    stackController.setActive = (view) => this.showPage(view);
    this.location.entriesReplaced
      .pipe(takeUntilDestroyed())
      .subscribe((copies) => this.removeCachedPagesWithoutUnsavedForm(copies));
  }

  private getOwnerOfUnsavedForm({ element }: View) {
    return this.unsavedForms.getOwnerOfUnsavedForm(element);
  }

  /** Removes all cached pages without an unsaved form. */
  private removeCachedPagesWithoutUnsavedForm(newEntries: Map<HistoryEntry, HistoryEntry>) {
    for (const [key, page] of [...this.cache]) {
      const formOwner = this.getOwnerOfUnsavedForm(page);
      if (!formOwner) {
        this.cache.delete(key);
        continue;
      }
      if (isLayoutKey(key)) continue;
      // Without this event, the page would change its form when the account changes.
      if (page === this.visibleView) page.element.dispatchEvent(new CustomEvent('ionViewWillLeave'));
      // Only the back button opens the unsaved form of a visitor, so the page of the form needs the new history entry.
      const newEntry = newEntries.get(key);
      if (newEntry && formOwner === 'otherVisitor') {
        this.cache.delete(key);
        this.cache.set(newEntry, page);
      }
    }
    this.destroyUncachedPages();
  }

  /** Returns the cached page for the current history entry. Undefined if Ionic must create a new page. */
  private findCachedPage(route: ActivatedRoute): View | undefined {
    this.removeUnreachablePagesFromCache();
    const isLayout = !!route.firstChild;
    if (isLayout) {
      this.activeKey = route.component as Type<unknown>;
      return this.cache.get(this.activeKey);
    }
    const { visibleEntry } = this.location;
    this.activeKey = visibleEntry;
    return this.findCachedPageForHistoryEntry(visibleEntry);
  }

  /** Returns the cached page for a history entry. Undefined if the cache contains no suitable page. */
  private findCachedPageForHistoryEntry(entry: HistoryEntry): View | undefined {
    const pageOfEntry = this.cache.get(entry);
    if (pageOfEntry && this.getOwnerOfUnsavedForm(pageOfEntry)) return pageOfEntry;

    const newestPages = [...this.cache.values()].reverse();
    const pagesWithSameUrl = newestPages.filter(({ url }) => url === entry.url);
    const pageWithOwnForm = pagesWithSameUrl.find((page) => this.getOwnerOfUnsavedForm(page) === 'currentUser');
    // The user continues with their unsaved form, even if it belongs to another history entry.
    if (pageWithOwnForm) return pageWithOwnForm;
    if (pageOfEntry) return pageOfEntry;

    // After `returnToPage()`, the app may show any cached page with the same URL.
    const canReusePage = this.router.getCurrentNavigation()?.extras.info === REUSE_PAGE;
    if (!canReusePage) return undefined;
    return pagesWithSameUrl.find((page) => !this.getOwnerOfUnsavedForm(page));
  }

  /**
   * Removes cached pages that the user can no longer open with the back button. Keeps unsaved forms that their owners
   * can open again by URL.
   */
  private removeUnreachablePagesFromCache() {
    for (const [key, page] of this.cache) {
      if (isLayoutKey(key) || this.location.isEntryInHistory(key)) continue;
      const formOwner = this.getOwnerOfUnsavedForm(page);
      const canReopenForm = formOwner === 'currentUser' || formOwner === 'otherAccount';
      if (!canReopenForm) this.cache.delete(key);
    }
  }

  /** Shows a page after a navigation. Replaces the method `setActive()` of Ionic's router outlet. */
  private async showPage(page: View) {
    const { direction, animation } = this.navController.consumeTransition();
    this.prepareUnsavedFormOfPage(page);
    this.cache.set(this.activeKey, page);
    this.activatePage(page);

    const { isInHiddenPage } = this;
    let tabSwitch = false;
    const runTransition = () => {
      // If the user has navigated again meanwhile, Ionic's active view is already a later page.
      const { stackController, visibleView: leavingView } = this;
      const { activeView: enteringView } = stackController;
      if (!enteringView || enteringView === leavingView) return undefined;
      this.visibleView = enteringView;
      tabSwitch = enteringView.stackId !== leavingView?.stackId;
      if (isInHiddenPage) {
        // The user does not see this router outlet, so the previous page needs no animation.
        this.destroyUncachedPages();
        return stackController.transition(enteringView, undefined);
      }
      return stackController.transition(enteringView, leavingView, tabSwitch ? undefined : animation);
    };
    // Waits for the previous transition if the user navigates several times in a row.
    this.transition = this.transition.then(runTransition);
    await this.transition;
    await new Promise(requestAnimationFrame);
    this.destroyUncachedPages();
    return { enteringView: this.visibleView, direction, animation, tabSwitch };
  }

  /** Whether this router outlet belongs to a hidden page of its parent outlet. */
  private get isInHiddenPage(): boolean {
    return !!this.parentOutlet && !this.parentOutlet.visibleView?.element.contains(this.element);
  }

  /** Prepares the unsaved form of a cached page before the page opens again. */
  private prepareUnsavedFormOfPage(page: View) {
    const formOwner = this.getOwnerOfUnsavedForm(page);
    const info = this.router.getCurrentNavigation()?.extras.info;
    const isBackNavigation = info === BROWSER_NAVIGATION || info === REUSE_PAGE;
    this.unsavedForms.updateResumeConfirmation(page.element, isBackNavigation);
    if (!formOwner) return;
    // Scrolls the form of another visitor to the top, where the current user sees the name of the applicant.
    if (formOwner === 'otherVisitor') this.scrollPositions.resetScrollPosition(page.element);
    // The page now belongs to a new history entry, so the cache must not contain it under the old entry, too.
    for (const [key, cachedPage] of this.cache) {
      if (cachedPage === page) this.cache.delete(key);
    }
  }

  /**
   * Makes a page the active page of the router outlet. Makes all other pages inert, so that a second tap on them has no
   * effect.
   */
  private activatePage(page: View) {
    const { stackController } = this;
    stackController.activeView = page;
    page.ref.changeDetectorRef.reattach();
    if (!stackController.views.includes(page)) {
      stackController.views.push(page);
      page.element.classList.add('ion-page', 'ion-page-invisible');
      page.ref.changeDetectorRef.detectChanges();
    }
    for (const { element } of stackController.views) element.inert = element !== page.element;
  }

  /** Destroys the pages that are not in the cache, and hides the cached pages that the user does not see. */
  private destroyUncachedPages() {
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
