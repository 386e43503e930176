import { inject, Injectable, Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type { ModalOptions } from '@ionic/core';
import { newest } from '../../device/keyboard.service';
import { AppLocation } from '../navigation/app-location';
import { tellEntry } from '../navigation/begun-forms';
import { PageAnnouncer } from '../navigation/page-announcer';

/** A page that closes by a swipe down, too. */
export const swipeable = { breakpoints: [0, 1], initialBreakpoint: 1, handle: false };

/** Opens sheets and pages above the page on show, one at a time. */
@Injectable({ providedIn: 'root' })
export class ModalService {
  private readonly modals = inject(ModalController);
  private readonly location = inject(AppLocation);
  private readonly announcer = inject(PageAnnouncer);
  private isOpen = false;

  /** Answers when it closes. A second tap that comes before the modal lies over the page opens no other. */
  async open<T>(
    component: Type<unknown>,
    name: string,
    { closed = 'onWillDismiss', ...more }: Options,
  ): Promise<{ data?: T; role?: string }> {
    if (this.isOpen) return {};
    this.isOpen = true;
    const { shown } = this.location;
    const opener = document.activeElement;
    try {
      const modal = await this.modals.create({ component, htmlAttributes: { 'aria-label': name }, ...more });
      const end = modal[closed]<T>();
      if (closed === 'onWillDismiss') this.announcer.returnFrom(modal, opener);
      await modal.present();
      // a step back that came before it could be closed has led to another page
      if (this.location.shown !== shown) modal.dismiss();
      const answer = await end;
      // what is chosen there is entered here, and so is what is cleared
      if (answer.data !== undefined) tellEntry(newest(opener));
      return answer;
    } finally {
      this.isOpen = false;
    }
  }
}

interface Options extends Omit<ModalOptions, 'component'> {
  /** Whether the answer comes when it begins to close, or when it has gone. */
  closed?: 'onWillDismiss' | 'onDidDismiss';
}
