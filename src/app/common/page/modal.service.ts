import { inject, Injectable, Type } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import type { ModalOptions } from '@ionic/core';
import { findRerenderedInput } from '../../device/keyboard.service';
import { dispatchInputEvent } from '../navigation/drafts';

/** Modal options for a page that the user can also close by swiping down. */
export const swipeToClose = { breakpoints: [0, 1], initialBreakpoint: 1, handle: false };

interface OpenOptions extends Omit<ModalOptions, 'component'> {
  /** Whether `open` resolves when the modal starts to close, or after the closing animation. */
  closeEvent?: 'onWillDismiss' | 'onDidDismiss';
}

/** Opens modals above the visible page, one at a time. */
@Injectable({ providedIn: 'root' })
export class ModalService {
  private readonly modals = inject(ModalController);
  private readonly router = inject(Router);
  private isOpen = false;

  /**
   * Opens a modal and resolves with its result when it closes. Does nothing if another modal is open. `name` is the
   * accessible name.
   */
  async open<T>(
    component: Type<unknown>,
    name: string,
    { closeEvent = 'onWillDismiss', ...modalOptions }: OpenOptions,
  ): Promise<{ data?: T; role?: string }> {
    if (this.isOpen) return {};
    this.isOpen = true;
    const { url } = this.router;
    const opener = document.activeElement;
    try {
      const modal = await this.modals.create({ component, htmlAttributes: { 'aria-label': name }, ...modalOptions });
      const whenClosed = modal[closeEvent]<T>();
      await modal.present();
      // The user may have left the page while the modal was opening.
      const hasUserLeftPage = this.router.url !== url;
      if (hasUserLeftPage) modal.dismiss();
      const result = await whenClosed;
      // Fires an input event on the field that opened the modal, because the modal has changed the value of the field.
      if (result.data !== undefined) dispatchInputEvent(findRerenderedInput(opener));
      return result;
    } finally {
      this.isOpen = false;
    }
  }
}
