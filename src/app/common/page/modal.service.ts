import { inject, Injectable, Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type { ModalOptions } from '@ionic/core';
import { findCurrentInput } from '../../device/keyboard.service';
import { AppLocationStrategy } from '../navigation/app-location-strategy';
import { dispatchInputEvent } from '../navigation/unsaved-forms';
import { PageFocus } from '../navigation/page-focus';

/** A page that closes by a swipe down, too. */
export const swipeToClose = { breakpoints: [0, 1], initialBreakpoint: 1, handle: false };

/** Opens sheets and pages above the page on show, one at a time. */
@Injectable({ providedIn: 'root' })
export class ModalService {
  private readonly modals = inject(ModalController);
  private readonly location = inject(AppLocationStrategy);
  private readonly pageFocus = inject(PageFocus);
  private isOpen = false;

  /** Answers when it closes. A second tap that comes before the modal lies over the page opens no other. */
  async open<T>(
    component: Type<unknown>,
    name: string,
    { closeEvent = 'onWillDismiss', ...more }: OpenOptions,
  ): Promise<{ data?: T; role?: string }> {
    if (this.isOpen) return {};
    this.isOpen = true;
    const { visibleEntry } = this.location;
    const opener = document.activeElement;
    try {
      const modal = await this.modals.create({ component, htmlAttributes: { 'aria-label': name }, ...more });
      const whenClosed = modal[closeEvent]<T>();
      if (closeEvent === 'onWillDismiss') this.pageFocus.restoreFocusAfter(modal, opener);
      await modal.present();
      // a step back that came before it could be closed has led to another page
      if (this.location.visibleEntry !== visibleEntry) modal.dismiss();
      const result = await whenClosed;
      // what is chosen there is entered here, and so is what is cleared
      if (result.data !== undefined) dispatchInputEvent(findCurrentInput(opener));
      return result;
    } finally {
      this.isOpen = false;
    }
  }
}

interface OpenOptions extends Omit<ModalOptions, 'component'> {
  /** Whether the answer comes when it begins to close, or when it has gone. */
  closeEvent?: 'onWillDismiss' | 'onDidDismiss';
}
