import { Location } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { Navigation, NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';

/**
 * Whether the app has opened a page in place of the visible one. Angular also sets `replaceUrl` if the user types a URL or
 * navigates back.
 */
export const isReplacement = ({ trigger, extras }: Navigation): boolean =>
  trigger === 'imperative' && !!extras.replaceUrl;

/** Navigates back, and replaces the visible page. Knows the URL of the previous page in the browser history. */
@Injectable({ providedIn: 'root' })
export class PageHistory {
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly navController = inject(NavController);

  private visibleUrl = '';
  /** URL of the previous page. Empty if the user has opened the app at the visible page. */
  previousUrl = '';
  /** Whether the app itself is closing the visible page. The user is then not asked about unsaved input. */
  isClosingPage = false;

  private readonly whenPageOpened = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));

  constructor() {
    this.whenPageOpened.subscribe(() => this.onPageOpened());
  }

  private onPageOpened() {
    const leftUrl = this.visibleUrl;
    this.visibleUrl = this.router.url;
    const storedPreviousUrl = this.historyState?.previousUrl;
    if (storedPreviousUrl !== undefined) {
      // The user has returned to this page, for example with the back arrow. Its previous page is the same as before.
      this.previousUrl = storedPreviousUrl;
      return;
    }
    // A page that replaces another one has the same previous page, so `previousUrl` stays.
    if (!this.hasReplacedPage(leftUrl)) this.previousUrl = leftUrl;
    this.storePreviousUrl();
  }

  /** Whether the new page has replaced the page with `leftUrl` in the browser history, instead of being added to it. */
  private hasReplacedPage(leftUrl: string): boolean {
    const hasReloadedPage = this.router.url === leftUrl;
    return hasReloadedPage || isReplacement(this.router.currentNavigation()!);
  }

  /** Stores the previous URL in the browser history, because the app needs it after a reload or a navigation back. */
  private storePreviousUrl() {
    const state = { ...this.historyState, previousUrl: this.previousUrl };
    this.location.replaceState(this.location.path(), '', state);
  }

  /** Data that the browser stores with the visible page. Contains no `previousUrl` if the page is new. */
  private get historyState(): { readonly previousUrl?: string } | null {
    return this.location.getState() as { readonly previousUrl?: string } | null;
  }

  /** Adds a page to the browser history without opening it. It opens when the app is reloaded. */
  addPage(url: string) {
    this.location.go(url, '', { previousUrl: this.visibleUrl });
  }

  /** Opens the previous page, or the home page if the user has opened the app at the visible page. */
  back() {
    if (this.previousUrl) this.navController.back();
    else this.navController.navigateBack('/home', { replaceUrl: true });
  }

  /**
   * Opens a page instead of the visible page, so that the back arrow does not lead to the visible page again. For example,
   * a form opens the list of requests after the submit. Returns false if a route guard prevents the navigation.
   */
  async replaceVisiblePage(url: string): Promise<boolean> {
    this.isClosingPage = true;
    try {
      return await this.navController.navigateForward(url, { replaceUrl: true });
    } finally {
      this.isClosingPage = false;
    }
  }

  /**
   * Closes the visible page and opens `nextUrl`. Navigates back if this is the previous page, because it would otherwise be
   * in the history twice. Returns false if the page does not open.
   */
  async closeVisiblePage(nextUrl: string): Promise<boolean> {
    // If the user has closed a message with the back button, the browser is already at the previous page. Navigating back
    // once more could leave the app.
    const isNavigatingBack = !!this.router.currentNavigation();
    const canReturn = nextUrl === this.previousUrl && !isNavigatingBack;
    if (!canReturn) return this.replaceVisiblePage(nextUrl);
    this.isClosingPage = true;
    this.navController.back();
    // If the previous page does not open, the router navigates to the visible page again.
    await firstValueFrom(this.whenPageOpened);
    this.isClosingPage = false;
    return this.router.url === nextUrl;
  }
}
