import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom, mergeAll, Subject } from 'rxjs';
import { AppLocationStrategy, BrowserNavigation } from './app-location-strategy';

/** Marks a navigation in which the app leads somebody to a page that he may know. It takes along what lives there. */
export const REUSE_PAGE = 'return';
/** Mark a navigation that follows the browser, which has gone to another address: by a step, or as it was typed. */
export const BROWSER_NAVIGATION = 'step';
const TYPED_URL = 'typed';
/** The pages on the way into an account. */
export const SIGN_IN_PAGES = /^\/(sign-in|sign-in-uaepass|authstate|register|forget-password)(?![\w-])/;

/** The ways through the app. */
@Injectable({ providedIn: 'root' })
export class HistoryService {
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly location = inject(AppLocationStrategy);

  /** Whether a step back leads past an address. */
  shouldSkip = (_url: string): boolean => false;
  private readonly backNavigations = new Subject<Promise<boolean>>();
  /** The addresses of pages that are closed to the person. */
  private readonly forbiddenUrls = new Set<string>();
  /** The next step back is to lead to a certain page. */
  private isReturning = false;
  /** The last step was to lead away from a page, and to no certain one. */
  private isLeaving = false;

  constructor() {
    this.location.browserNavigations.subscribe((navigation) => this.onBrowserNavigation(navigation));
    this.location.historyStartReached.subscribe(() =>
      this.backNavigations.next(this.navController.navigateBack('/home', { replaceUrl: true })),
    );
  }

  /** How many steps back lead from the page on show to the first one. */
  get depth(): number {
    return this.location.visibleEntry.depth;
  }

  /** Whether the navigation under way began in the app: not with its start, a step, or an address that was typed. */
  get isInAppNavigation(): boolean {
    const info = this.router.getCurrentNavigation()?.extras.info;
    return this.router.navigated && info !== BROWSER_NAVIGATION && info !== TYPED_URL;
  }

  /** One step back; from the first page the way leads home. Ends when the page before this one is open. */
  back(): Promise<boolean> {
    const pageOpened = firstValueFrom(this.backNavigations.pipe(mergeAll()));
    this.location.back();
    return pageOpened;
  }

  /** One step back from the page on show, however often it is asked for. */
  leavePage() {
    if (!this.location.isGoingBack) this.back();
  }

  /** Lets the phone pass to somebody else: nothing that was opened so far is found again, but by whoever has begun it. */
  discardCachedPages() {
    this.forbiddenUrls.clear();
    this.location.replaceEntries();
  }

  /** Steps back lead past a page that is closed to the person. Answers whether he is taking one, and need not be told. */
  skipForbiddenPage(url: string): boolean {
    this.forbiddenUrls.add(url);
    return this.isLeaving && this.router.getCurrentNavigation()?.extras.info === BROWSER_NAVIGATION;
  }

  /** Opens a page in the place of one that has done its work: no step back leads to that one. */
  async replacePage(url: string, info?: unknown): Promise<boolean> {
    // After the back button has closed a dialog, the browser may still be on its way back to the visible page.
    if (this.location.isOutOfSync) {
      const isSamePage = await this.location.waitForSync();
      if (!isSamePage) return false;
    }
    return this.navController.navigateForward(url, { replaceUrl: true, info } as object);
  }

  /** Leaves a page that has done its work for one that the person may know already. */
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

  /** Opens the page of the URL to which the browser has navigated. The back button skips pages that the user may not see. */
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
