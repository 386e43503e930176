import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom, mergeAll, Subject } from 'rxjs';
import { AppLocationStrategy, BrowserNavigation } from './app-location-strategy';

/** Value of the router option `info` for navigations that may reuse a cached page with the same URL. */
export const REUSE_PAGE = 'return';
/** Value of the router option `info` for navigations with the back or forward button of the browser. */
export const BROWSER_NAVIGATION = 'step';
/** Value of the router option `info` for navigations to a URL that the user has typed. */
const TYPED_URL = 'typed';
/** Matches the URLs of all pages for sign-in and registration. */
export const SIGN_IN_PAGES = /^\/(sign-in|sign-in-uaepass|authstate|register|forget-password)(?![\w-])/;

/** Navigates back to earlier pages, and replaces the visible page in the browser history. */
@Injectable({ providedIn: 'root' })
export class HistoryService {
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly location = inject(AppLocationStrategy);

  /** Whether the back button skips the page with this URL. `UserSession` sets this function. */
  shouldSkip = (_url: string): boolean => false;
  private readonly backNavigations = new Subject<Promise<boolean>>();
  /** URLs of pages that the account may not open. The back button skips these pages. */
  private readonly forbiddenUrls = new Set<string>();
  /** Whether `returnToPage()` has started the current back navigation. */
  private isReturningToPage = false;
  /** Whether the latest browser navigation was a back navigation that `returnToPage()` has not started. */
  private isLeaving = false;

  constructor() {
    this.location.browserNavigations.subscribe((navigation) => this.onBrowserNavigation(navigation));
    this.location.historyStartReached.subscribe(() =>
      this.backNavigations.next(this.navController.navigateBack('/home', { replaceUrl: true })),
    );
  }

  /** Position of the visible page in the browser history. The first page of the app has the position 0. */
  get visiblePageDepth(): number {
    return this.location.visibleEntry.depth;
  }

  /** Whether the app has started the current navigation, not the user with a browser button or a typed URL. */
  get isNavigationStartedByApp(): boolean {
    const info = this.router.getCurrentNavigation()?.extras.info;
    return this.router.navigated && info !== BROWSER_NAVIGATION && info !== TYPED_URL;
  }

  /** Navigates back to the previous page, or from the first page to the home page. Resolves when that page is open. */
  back(): Promise<boolean> {
    const pageOpened = firstValueFrom(this.backNavigations.pipe(mergeAll()));
    this.location.back();
    return pageOpened;
  }

  /** Navigates back to the previous page, unless a back navigation is already running. */
  leavePage() {
    if (!this.location.isGoingBack) this.back();
  }

  /** Removes all cached pages without an unsaved form, so that the next user does not see them. */
  discardCachedPages() {
    this.forbiddenUrls.clear();
    this.location.replaceHistoryEntries();
  }

  /** Makes the back button skip a page that the account may not open. Returns true if the user is navigating back. */
  skipForbiddenPage(url: string): boolean {
    this.forbiddenUrls.add(url);
    return this.isLeaving && this.router.getCurrentNavigation()?.extras.info === BROWSER_NAVIGATION;
  }

  /**
   * Opens a page that replaces the visible page in the history. Returns false if the user has opened another page
   * meanwhile.
   */
  async replaceVisiblePage(url: string, routerInfo?: unknown): Promise<boolean> {
    // After the back button has closed a dialog, the browser needs a moment to restore the URL of the visible page.
    if (this.location.isBrowserUrlOfOtherPage) {
      const isSamePage = await this.location.waitForReturnToVisiblePage();
      if (!isSamePage) return false;
    }
    return this.navController.navigateForward(url, { replaceUrl: true, info: routerInfo } as object);
  }

  /** Opens a page instead of the visible page. If the page is the previous page, navigates back. */
  async returnToPage(url: string): Promise<boolean> {
    if (this.location.isBrowserUrlOfOtherPage) {
      const isSamePage = await this.location.waitForReturnToVisiblePage();
      if (!isSamePage) return false;
    }
    const isPreviousPage = this.location.previousUrl === this.router.parseUrl(url).toString();
    this.isReturningToPage = isPreviousPage;
    if (isPreviousPage) return this.back();
    return this.replaceVisiblePage(url, REUSE_PAGE);
  }

  /** Opens the page that belongs to the new browser URL after a browser navigation. */
  private onBrowserNavigation(navigation: BrowserNavigation) {
    const url = this.router.parseUrl(this.location.path()).toString();
    const isBack = navigation === 'back';
    const shouldSkipPage = isBack && (this.forbiddenUrls.has(url) || this.shouldSkip(url));
    if (shouldSkipPage) {
      this.location.back();
      return;
    }
    const routerInfo = this.getRouterInfo(navigation);
    this.isLeaving = isBack && !this.isReturningToPage;
    // Resets the flag, because the user may start the next browser navigation.
    this.isReturningToPage = false;
    this.navController.setDirection(isBack ? 'back' : 'forward');
    this.backNavigations.next(this.openPageOrGoBack(url, routerInfo, this.isLeaving));
  }

  private getRouterInfo(navigation: BrowserNavigation) {
    if (this.isReturningToPage) return REUSE_PAGE;
    return navigation === 'typedUrl' ? TYPED_URL : BROWSER_NAVIGATION;
  }

  /** Opens a page after a browser navigation. If the account may not open this page, navigates back once more. */
  private async openPageOrGoBack(url: string, routerInfo: string, canGoBack: boolean): Promise<boolean> {
    const isOpen = await this.router.navigateByUrl(url, { info: routerInfo, replaceUrl: true });
    if (isOpen) return true;
    const shouldGoBack = canGoBack && this.forbiddenUrls.has(url);
    if (!shouldGoBack) return false;
    return this.back();
  }
}
