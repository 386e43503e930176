import { inject, Injectable } from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';

/** Knows how many steps lead back to the page with which the app was opened. */
@Injectable({ providedIn: 'root' })
export class HistoryService {
  private depth = 0;
  private address?: string;
  /** The depth to which each navigation has led; a step back or forward returns to one of them. */
  private readonly depths = new Map<number, number>();

  constructor() {
    const router = inject(Router);
    let returnsTo: number | undefined;
    router.events.subscribe((event) => {
      if (event instanceof NavigationStart) returnsTo = event.restoredState?.navigationId;
      if (!(event instanceof NavigationEnd)) return;
      // a page that is opened over itself takes its own place
      const stays = event.urlAfterRedirects === this.address || router.getCurrentNavigation()?.extras.replaceUrl;
      if (returnsTo !== undefined) this.depth = this.depths.get(returnsTo) ?? 0;
      else if (this.address && !stays) this.depth++;
      this.address = event.urlAfterRedirects;
      this.depths.set(event.id, this.depth);
    });
  }

  get isAtStart(): boolean {
    return this.depth === 0;
  }
}
