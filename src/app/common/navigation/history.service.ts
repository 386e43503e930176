import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom, mergeAll, Subject } from 'rxjs';
import { AppLocationStrategy, BrowserNavigation } from './app-location-strategy';

/** The router's `info` for a navigation that may open a cached page with the same URL instead of a new one. */
export const REUSE_PAGE = 'return';
/** The router's `info` for a navigation with the back or forward button of the browser. */
export const BROWSER_NAVIGATION = 'step';
/** The router's `info` for a navigation to a URL that the user has typed. */
const TYPED_URL = 'typed';
/** Matches the URLs of the pages for sign-in and registration. */
export const SIGN_IN_PAGES = /^\/(sign-in|sign-in-uaepass|authstate|register|forget-password)(?![\w-])/;

/** Navigates through the history of the app. */
@Injectable({ providedIn: 'root' })
export class HistoryService {
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly location = inject(AppLocationStrategy);

  /** Whether the back button skips the page with this URL. The session replaces this function. */
  shouldSkip = (_url: string): boolean => false;
  private readonly backNavigations = new Subject<Promise<boolean>>();
  /** URLs that the account may not open. The back button skips them. */
  private readonly forbiddenUrls = new Set<string>();
  /** Whether the next back navigation was started by `returnTo()`. */
  private isReturning = false;
  /**
   * Whether the last browser navigation was a back navigation without a requested page. It may skip forbidden pages.
   */
  private isLeaving = false;

  constructor() {
    this.location.browserNavigations.subscribe((navigation) => this.onBrowserNavigation(navigation));
    this.location.historyStartReached.subscribe(() =>
      this.backNavigations.next(this.navController.navigateBack('/home', { replaceUrl: true })),
    );
  }

  /** Depth of the visible page in the history. The first page has the depth 0. */
  get depth(): number {
    return this.location.visibleEntry.depth;
  }

  /**
   * Whether the app has started the current navigation. False for the first page, the browser buttons and a typed URL.
   */
  get isInAppNavigation(): boolean {
    const info = this.router.getCurrentNavigation()?.extras.info;
    return this.router.navigated && info !== BROWSER_NAVIGATION && info !== TYPED_URL;
  }

  /** Goes back by one page, or from the first page to the home page. Resolves when the page is open. */
  back(): Promise<boolean> {
    const pageOpened = firstValueFrom(this.backNavigations.pipe(mergeAll()));
    this.location.back();
    return pageOpened;
  }

  /** Goes back by one page. Ignores further calls until the page is open. */
  leavePage() {
    if (!this.location.isGoingBack) this.back();
  }

  /**
   * Discards the cached pages, so that the next user does not see them. Unsaved forms stay available to their owners.
   */
  discardCachedPages() {
    this.forbiddenUrls.clear();
    this.location.replaceEntries();
  }

  /**
   * Makes the back button skip a page that the account may not open. Returns true if the user is going back right now,
   * so that the app goes on to the page before it without an error message.
   */
  skipForbiddenPage(url: string): boolean {
    this.forbiddenUrls.add(url);
    return this.isLeaving && this.router.getCurrentNavigation()?.extras.info === BROWSER_NAVIGATION;
  }

  /**
   * Opens a page in place of the visible one, so that the back button does not lead to that one again. Returns false if
   * the user has opened another page meanwhile.
   */
  async replacePage(url: string, info?: unknown): Promise<boolean> {
    // After the back button has closed a dialog, the browser may still be on its way back to the visible page.
    if (this.location.isOutOfSync) {
      const isSamePage = await this.location.waitForSync();
      if (!isSamePage) return false;
    }
    return this.navController.navigateForward(url, { replaceUrl: true, info } as object);
  }

  /** Opens a page in place of the visible one, and reuses a cached page. Goes back if the page is the previous one. */
  async returnTo(url: string): Promise<boolean> {
    if (this.location.isOutOfSync) {
      const isSamePage = await this.location.waitForSync();
      if (!isSamePage) return false;
    }
    const isPreviousPage = this.location.previousUrl === this.router.parseUrl(url).toString();
    this.isReturning = isPreviousPage;
    if (isPreviousPage) return this.back();
    return this.replacePage(url, REUSE_PAGE);
  }

  /**
   * Opens the page of the URL to which the browser has navigated. The back button skips pages that the user may not
   * see.
   */
  private onBrowserNavigation(navigation: BrowserNavigation) {
    const url = this.router.parseUrl(this.location.path()).toString();
    const isBack = navigation === 'back';
    if (isBack && (this.forbiddenUrls.has(url) || this.shouldSkip(url))) {
      this.location.back();
      return;
    }
    const info = this.getNavigationInfo(navigation);
    this.isLeaving = isBack && !this.isReturning;
    this.isReturning = false;
    this.navController.setDirection(isBack ? 'back' : 'forward');
    this.backNavigations.next(this.openPage(url, info, this.isLeaving));
  }

  private getNavigationInfo(navigation: BrowserNavigation) {
    if (this.isReturning) return REUSE_PAGE;
    return navigation === 'typedUrl' ? TYPED_URL : BROWSER_NAVIGATION;
  }

  /** Opens a page. If a guard rejects it during a back navigation, goes back to the page before it instead. */
  private async openPage(url: string, info: string, canGoBack: boolean): Promise<boolean> {
    const isOpen = await this.router.navigateByUrl(url, { info, replaceUrl: true });
    if (isOpen) return true;
    const shouldGoBack = canGoBack && this.forbiddenUrls.has(url);
    return shouldGoBack && this.back();
  }
}
