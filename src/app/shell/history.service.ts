import { inject, Injectable } from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { type AnimationOptions, NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';

/** Marks a navigation that leads back to where the person was. */
export const RETURN = 'return';

/** Knows how the person came to the page on show, and how far it is back to the one with which the app was opened. */
@Injectable({ providedIn: 'root' })
export class HistoryService {
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);

  /** Whether the page on show has been returned to: by a step back, by its tab or after a sign-in. */
  isReturning = false;
  private depth = 0;
  /** The depth to which each navigation has led; a step back or forward returns to one of them. */
  private readonly depths = new Map<number, number>();
  private returnsTo?: number;
  /** Of each page from the first one to the one on show. */
  private readonly addresses: string[] = [];

  constructor() {
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) {
        const { animationDirection, info } = (this.router.getCurrentNavigation()?.extras ?? {}) as AnimationOptions & {
          info?: unknown;
        };
        this.returnsTo = event.restoredState?.navigationId;
        this.isReturning = this.returnsTo !== undefined || animationDirection === 'back' || info === RETURN;
      }
      if (!(event instanceof NavigationEnd)) return;
      this.depth = this.nextDepth;
      this.depths.set(event.id, this.depth);
      this.addresses.length = this.depth;
      this.addresses.push(event.urlAfterRedirects);
    });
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

  /** How far from the first page the navigation under way leads. */
  get nextDepth(): number {
    if (this.returnsTo !== undefined) return this.depths.get(this.returnsTo) ?? 0;
    const { trigger, extras, finalUrl } = this.router.getCurrentNavigation() ?? {};
    // a page that is opened over itself takes its own place; an address typed by hand is a step like any other
    const here = this.addresses.at(-1);
    const stays = finalUrl?.toString() === here || (trigger === 'imperative' && extras?.replaceUrl);
    return !here || stays ? this.depth : this.depth + 1;
  }
}
