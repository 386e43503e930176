import { inject, Injectable } from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import type { AnimationOptions } from '@ionic/angular/nav-controller';

/** Marks a navigation that leads back to where the person was. */
export const RETURN = 'return';

/** Knows how the person came to the page on show, and how far it is back to the one with which the app was opened. */
@Injectable({ providedIn: 'root' })
export class HistoryService {
  /** Whether the page on show has been returned to: by a step back, by its tab or after a sign-in. */
  isReturning = false;
  private depth = 0;
  private address?: string;
  /** The depth to which each navigation has led; a step back or forward returns to one of them. */
  private readonly depths = new Map<number, number>();

  constructor() {
    const router = inject(Router);
    let returnsTo: number | undefined;
    router.events.subscribe((event) => {
      if (event instanceof NavigationStart) {
        const { animationDirection, info } = (router.getCurrentNavigation()?.extras ?? {}) as AnimationOptions & {
          info?: unknown;
        };
        returnsTo = event.restoredState?.navigationId;
        this.isReturning = returnsTo !== undefined || animationDirection === 'back' || info === RETURN;
      }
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
