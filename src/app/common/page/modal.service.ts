import { inject, Injectable, Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';

/** Opens sheets and pages above the page on show, one at a time. */
@Injectable({ providedIn: 'root' })
export class ModalService {
  private readonly modals = inject(ModalController);
  private isOpen = false;

  /** Answers when it closes. A second tap that comes before the modal lies over the page opens no other. */
  async open<T>(
    component: Type<unknown>,
    name: string,
    { closed = 'onWillDismiss', ...more }: Options,
  ): Promise<{ data?: T; role?: string }> {
    if (this.isOpen) return {};
    this.isOpen = true;
    try {
      const modal = await this.modals.create({ component, htmlAttributes: { 'aria-label': name }, ...more });
      const end = modal[closed]<T>();
      await modal.present();
      return await end;
    } finally {
      this.isOpen = false;
    }
  }
}

interface Options {
  componentProps: Record<string, unknown>;
  cssClass?: string;
  /** Whether the answer comes when it begins to close, or when it has gone. */
  closed?: 'onWillDismiss' | 'onDidDismiss';
}
