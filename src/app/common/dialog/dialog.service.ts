import { inject, Injectable, Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { DialogData, DialogResult } from './dialog-data';
import { DialogComponent } from './dialog.component';
import { OptValidationComponent } from './opt-validation.component';

/** Why a dialog has closed that nobody has answered. */
export const SESSION_END = 'session-end';

/** Opens the app's small dialogs. They come with the app: a message about a lost connection cannot be fetched. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly modals = inject(ModalController);
  private readonly translate = inject(TranslateService);

  /** The newest explanation, while it is on show. */
  private explanation?: object;
  private readonly shown = new Set<string>();

  /** Shows a message or asks a question; answers "onConfirm" or nothing once the dialog is closed. */
  async open(data: DialogData): Promise<DialogResult> {
    const { title, message, subject, code, narrow } = data;
    const number = code && `${this.translate.instant('forms.labels.orderNumber')}: ${code}`;
    // a screen reader says the name of a dialog that opens, and nothing else of it
    const name = [...new Set([title, message, subject, number])].filter(Boolean).join('. ');
    return this.show<DialogResult>(DialogComponent, { data }, { name, narrow });
  }

  /** The same, with the keys of title and message instead of their texts. */
  message(title: string, message: string, more: Partial<DialogData> = {}, params?: object): Promise<DialogResult> {
    return this.open({
      title: this.translate.instant(title),
      message: this.translate.instant(message, params as never),
      ...more,
    });
  }

  /** Reports a failure under the title "Error", unless its reason is being told already. */
  async error(message = 'generic-error.text'): Promise<DialogResult> {
    return this.explains ? undefined : this.fail(message);
  }

  /** Whether somebody is being told a reason that `explain` has given. */
  get explains(): boolean {
    return !!this.explanation;
  }

  private fail(message: string, more?: Partial<DialogData>) {
    return this.message('forms.notifications.submit.errorMessageTitle', message, { error: true, ...more });
  }

  /** Tells the reason of a failure in place of whatever the page would report, or has open. */
  async explain(message: string, more?: Partial<DialogData>): Promise<DialogResult> {
    const own = (this.explanation = {});
    try {
      await this.dismissAll();
      return await this.fail(message, more);
    } finally {
      if (this.explanation === own) this.explanation = undefined;
    }
  }

  /** Asks for the one-time code that the back office has sent. */
  async askForCode(): Promise<string | undefined> {
    const result = await this.show<{ value: 'onConfirm'; data: string }>(
      OptValidationComponent,
      {},
      { name: this.translate.instant('otpValidation'), backdropDismiss: false },
    );
    return result?.data;
  }

  /** With the end of a session nobody goes on with what he was told or asked. */
  async closeAll() {
    this.explanation = undefined;
    await this.dismissAll(SESSION_END);
  }

  private async dismissAll(role?: string) {
    while (await (await this.modals.getTop())?.dismiss(undefined, role));
  }

  async isOpen(): Promise<boolean> {
    return !!(await this.modals.getTop());
  }

  private async show<T>(
    component: Type<unknown>,
    componentProps: Record<string, unknown>,
    { name, narrow, backdropDismiss = true }: { name: string; narrow?: boolean; backdropDismiss?: boolean },
  ): Promise<T | undefined> {
    // a second press opens no second dialog
    const key = name + JSON.stringify(componentProps);
    if (this.shown.has(key)) return undefined;
    this.shown.add(key);
    try {
      const modal = await this.modals.create({
        component,
        componentProps,
        backdropDismiss,
        cssClass: narrow ? 'velmo-dialog is-narrow' : 'velmo-dialog',
        htmlAttributes: { 'aria-label': name.replace(/<[^>]*>/g, ' ') },
      });
      await modal.present();
      const { data, role } = await modal.onDidDismiss<T>();
      return role === SESSION_END ? new Promise(() => undefined) : data;
    } finally {
      this.shown.delete(key);
    }
  }
}
