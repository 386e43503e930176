import { Location } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { Event, NavigationCancel, NavigationEnd, NavigationError, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';

const hasNavigationEnded = (event: Event) =>
  event instanceof NavigationEnd || event instanceof NavigationCancel || event instanceof NavigationError;

/** Navigates back, and replaces the visible page. Knows the URL of the previous page in the browser history. */
@Injectable({ providedIn: 'root' })
export class PageHistory {
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly navController = inject(NavController);

  private visibleUrl = '';
  /** URL of the previous page. Empty if the user has opened the app at the visible page. */
  private previousUrl = '';
  /** Whether `replaceVisiblePage()` is running. */
  isReplacingPage = false;

  constructor() {
    this.router.events
      .pipe(filter((event) => event instanceof NavigationEnd))
      .subscribe(() => this.updatePreviousUrl());
  }

  /**
   * Remembers which page the back arrow opens on the page that has just become visible. Stores this URL in the browser
   * history, so that the app still knows it after a reload, and when the user returns to the page.
   */
  private updatePreviousUrl() {
    const oldUrl = this.visibleUrl;
    this.visibleUrl = this.router.url;
    const historyState = this.location.getState() as { readonly previousUrl?: string } | null;
    const isNewPage = historyState?.previousUrl === undefined;
    if (!isNewPage) {
      // The user has returned to this page or reloaded the app.
      this.previousUrl = historyState.previousUrl;
      return;
    }
    // After a replacement, the back arrow opens the same page as before.
    if (!this.hasReplacedPage(oldUrl)) this.previousUrl = oldUrl;
    this.location.replaceState(this.location.path(), '', { ...historyState, previousUrl: this.previousUrl });
  }

  /** Whether the visible page has replaced the old page in the browser history, instead of being added to it. */
  private hasReplacedPage(oldUrl: string): boolean {
    const isSamePage = this.visibleUrl === oldUrl;
    if (isSamePage) return true;
    const { trigger, extras } = this.router.currentNavigation()!;
    // Angular also sets `replaceUrl` for a URL that the user types, although the browser adds it to the history.
    const hasUserTypedUrl = trigger !== 'imperative';
    return !!extras.replaceUrl && !hasUserTypedUrl;
  }

  /** Opens the previous page, or the home page if the user has opened the app at the visible page. */
  back() {
    if (this.previousUrl) this.navController.back();
    else this.navController.navigateBack('/home', { replaceUrl: true });
  }

  /**
   * Opens a page instead of the visible page, so that the back arrow does not lead to the visible page again. Returns
   * false if a route guard prevents it.
   */
  async replaceVisiblePage(url: string): Promise<boolean> {
    const isPreviousPage = this.previousUrl === this.router.parseUrl(url).toString();
    // While this is true, the user is not asked about unsaved input.
    this.isReplacingPage = true;
    try {
      // Otherwise, the history would contain this page twice, and the back arrow would seem to do nothing.
      if (isPreviousPage) return await this.returnToPreviousPage();
      return await this.navController.navigateForward(url, { replaceUrl: true });
    } finally {
      this.isReplacingPage = false;
    }
  }

  private async returnToPreviousPage(): Promise<boolean> {
    const navigationEnd = firstValueFrom(this.router.events.pipe(filter(hasNavigationEnded)));
    this.navController.back();
    return (await navigationEnd) instanceof NavigationEnd;
  }
}
