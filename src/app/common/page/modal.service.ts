import { DOCUMENT, inject, Injectable, Type } from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import type { ModalOptions } from '@ionic/core';
import { filter, skipWhile } from 'rxjs';

/** Modal options for a page that the user can also close by swiping down. */
export const swipeToClose = { breakpoints: [0, 1], initialBreakpoint: 1, handle: false };

/** Modal option for modals that a tap outside does not close. */
export const closesOnlyByButton = { canDismiss: async (_: unknown, role?: string) => role !== 'backdrop' };

/** Dismiss role of a modal that closes because the user navigates, for example with the back button. */
const NAVIGATION = 'navigation';

/** Modal option for questions that stay open until the user answers or the session ends. */
export const needsAnswer = {
  canDismiss: async (_: unknown, role?: string) => role !== 'backdrop' && role !== NAVIGATION,
};

/** Opens all modals of the app. A modal closes when the user navigates to another page, or when the session ends. */
@Injectable({ providedIn: 'root' })
export class ModalService {
  private readonly document = inject(DOCUMENT);
  private readonly modals = inject(ModalController);
  private readonly router = inject(Router);
  /** Names of the modals that are visible or still opening, so that a double tap does not open the same modal twice. */
  private readonly openNames = new Set<string>();
  /** Resolves when no modal is closing. */
  private latestClosing: Promise<unknown> = Promise.resolve();

  /**
   * Opens a modal and resolves with its result when it closes, also because the user navigates to another page. `name`
   * is the accessible name. Does nothing if a modal with this name is already open.
   */
  async open<T>(
    component: Type<unknown>,
    name: string,
    options: Omit<ModalOptions, 'component'> = {},
  ): Promise<{ data?: T; role?: string }> {
    if (this.openNames.has(name)) return {};
    this.openNames.add(name);
    try {
      const modal = await this.modals.create({ component, htmlAttributes: { 'aria-label': name }, ...options });
      return await this.showUntilClosed<T>(modal);
    } finally {
      this.openNames.delete(name);
    }
  }

  /** Shows a modal and returns its result when the user closes it or navigates to another page. */
  private async showUntilClosed<T>(modal: HTMLIonModalElement) {
    // Listens before the modal is visible, because it can also close while it is still opening.
    const whenClosing = modal.onWillDismiss<T>();
    const whenHidden = modal.onDidDismiss();
    await modal.present();
    const closeOnNavigation = this.whenUserHasNavigated().subscribe(() => this.close(modal, NAVIGATION));
    const result = await whenClosing;
    closeOnNavigation.unsubscribe();
    this.latestClosing = Promise.all([this.latestClosing, whenHidden]);
    return result;
  }

  /**
   * Closes a modal, but only after the previous one has disappeared. If two modals close at the same time, Ionic does not
   * notice that none is left, and keeps the page hidden from screen readers.
   */
  private close(modal: HTMLIonModalElement, role?: string): Promise<unknown> {
    const dismiss = () => modal.dismiss(undefined, role);
    // Also closes the modal if the previous one has failed to close.
    this.latestClosing = this.latestClosing.then(dismiss, dismiss);
    return this.latestClosing;
  }

  /** Emits after each navigation that starts from now on. A running navigation may have opened the modal itself. */
  private whenUserHasNavigated() {
    return this.router.events.pipe(
      skipWhile((event) => !(event instanceof NavigationStart)),
      filter((event) => event instanceof NavigationEnd),
    );
  }

  /** Whether a modal is open. A modal that is already closing does not count. */
  get isAnyOpen(): boolean {
    return this.openNames.size > 0;
  }

  /**
   * Handles the back button, which closes the visible modal. Returns false if there is none. A modal that is already closing
   * counts, so that a second press of the button does not leave the page.
   */
  async closeTop(): Promise<boolean> {
    const modal = await this.modals.getTop();
    if (modal) await this.close(modal, NAVIGATION);
    return !!modal;
  }

  /** Closes all modals. Ionic closes a modal that is still opening as soon as it is visible. */
  async closeAll() {
    await Promise.all([...this.document.querySelectorAll('ion-modal')].map((modal) => this.close(modal)));
  }
}
