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

  /** Stores the URL of the previous page in the history entry, so that it is known again after "back" or a reload. */
  private updatePreviousUrl() {
    const historyState = this.location.getState() as { previousUrl?: string } | null;
    const isNewEntry = historyState?.previousUrl === undefined;
    if (!isNewEntry) this.previousUrl = historyState.previousUrl!;
    else if (!this.hasReplacedPage()) this.previousUrl = this.visibleUrl;
    this.visibleUrl = this.router.url;
    this.location.replaceState(this.location.path(), '', { ...historyState, previousUrl: this.previousUrl });
  }

  /** Whether the page has opened in the history entry of the page before, so that both have the same previous page. */
  private hasReplacedPage(): boolean {
    const { trigger, extras } = this.router.currentNavigation()!;
    const isReload = this.router.url === this.visibleUrl;
    // Angular also sets `replaceUrl` when the user navigates in the browser history.
    return isReload || (trigger === 'imperative' && !!extras.replaceUrl);
  }

  /** Opens the previous page, or the home page if the user has opened the app at the visible page. */
  back() {
    if (this.previousUrl) this.navController.back();
    else this.navController.navigateBack('/home', { replaceUrl: true });
  }

  /** Opens a page instead of the visible page. Returns false if a route guard prevents it. */
  async replaceVisiblePage(url: string): Promise<boolean> {
    const isPreviousPage = this.previousUrl === this.router.parseUrl(url).toString();
    this.isReplacingPage = true;
    try {
      // Opening the previous page again would add it to the history twice.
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
