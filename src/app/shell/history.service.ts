import { inject, Injectable } from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { type AnimationOptions, NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { AppLocation } from './app-location';

/** Marks a navigation that leads back to where the person was. */
export const RETURN = 'return';

/** Knows how the person came to the page on show, and how far it is back to the one with which the app was opened. */
@Injectable({ providedIn: 'root' })
export class HistoryService {
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly location = inject(AppLocation);

  /** Whether the page on show has been returned to: by a step back, by its tab or after a sign-in. */
  isReturning = false;
  /** Of each page from the first one to the one on show; those from before a reload are not known. */
  private readonly addresses: string[] = [];

  constructor() {
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) {
        const { animationDirection, info } = (this.router.getCurrentNavigation()?.extras ?? {}) as AnimationOptions & {
          info?: unknown;
        };
        this.isReturning = !!event.restoredState || animationDirection === 'back' || info === RETURN;
      }
      if (!(event instanceof NavigationEnd)) return;
      this.addresses.length = this.depth;
      this.addresses.push(event.urlAfterRedirects);
    });
  }

  /** How far the page on show, or the one that is about to be, lies from the first one. */
  get depth(): number {
    return this.location.depth;
  }

  get isAtStart(): boolean {
    return this.depth === 0;
  }

  /** The address of the page to which a step back leads. */
  get previous(): string | undefined {
    return this.addresses[this.depth - 1];
  }

  /** Ends when the page before this one is open. */
  async stepBack(): Promise<boolean> {
    const arrived = firstValueFrom(this.router.events.pipe(filter((event) => event instanceof NavigationEnd)));
    this.navigation.back();
    return !!(await arrived);
  }
}
