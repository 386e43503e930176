import { inject, Injectable, Type } from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import type { ModalOptions } from '@ionic/core';
import { filter, skipWhile } from 'rxjs';

/** Modal options for a page that the user can also close by swiping down. */
export const swipeToClose = { breakpoints: [0, 1], initialBreakpoint: 1, handle: false };

/**
 * Modal option for modals that only a button can close. `backdropDismiss: false` would let the back button leave the
 * page behind the modal.
 */
export const closesOnlyByButton = { canDismiss: async (_: unknown, role?: string) => role !== 'backdrop' };

/** Ionic dismiss role of a modal that the app has closed, not the user. */
export const CLOSED_BY_APP = 'closed-by-app';

/** Opens all modals of the app. A modal closes when the user navigates to another page, or when the session ends. */
@Injectable({ providedIn: 'root' })
export class ModalService {
  private readonly modals = inject(ModalController);
  private readonly router = inject(Router);
  /** Accessible names of the open modals, so that a double tap does not open the same modal twice. */
  private readonly openNames = new Set<string>();

  /** Opens a modal and resolves with its result when it closes. `name` is the accessible name. */
  async open<T>(
    component: Type<unknown>,
    name: string,
    options: Omit<ModalOptions, 'component'> = {},
  ): Promise<{ data?: T; role?: string }> {
    const isAlreadyOpen = this.openNames.has(name);
    if (isAlreadyOpen) return {};
    this.openNames.add(name);
    try {
      const modal = await this.modals.create({ component, htmlAttributes: { 'aria-label': name }, ...options });
      return await this.showUntilClosed<T>(modal);
    } finally {
      this.openNames.delete(name);
    }
  }

  private async showUntilClosed<T>(modal: HTMLIonModalElement) {
    // Listens before the modal is visible, because the user can close it during its animation.
    const whenClosed = modal.onWillDismiss<T>();
    await modal.present();
    const navigation = this.whenUserHasNavigated().subscribe(() => modal.dismiss(undefined, CLOSED_BY_APP));
    const result = await whenClosed;
    navigation.unsubscribe();
    return result;
  }

  /** Emits after each navigation that starts from now on. A running navigation may have opened the modal itself. */
  private whenUserHasNavigated() {
    return this.router.events.pipe(
      skipWhile((event) => !(event instanceof NavigationStart)),
      filter((event) => event instanceof NavigationEnd),
    );
  }

  async isAnyOpen(): Promise<boolean> {
    return !!(await this.modals.getTop());
  }

  /** Closes all modals, starting with the top one. */
  async closeAll() {
    let modal = await this.modals.getTop();
    while (await modal?.dismiss(undefined, CLOSED_BY_APP)) modal = await this.modals.getTop();
  }
}
