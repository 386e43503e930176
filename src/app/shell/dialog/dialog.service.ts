import { inject, Injectable, Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { DialogData, DialogResult } from './dialog-data';

/** Opens the app's small dialogs; each is loaded when it is first needed. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly modals = inject(ModalController);
  private readonly translate = inject(TranslateService);

  /** Shows a message or asks a question; answers "onConfirm" or nothing once the dialog is closed. */
  async open(data: DialogData): Promise<DialogResult> {
    const { DialogComponent } = await import('./dialog.component');
    return this.show<DialogResult>(DialogComponent, { data }, { name: data.title });
  }

  /** The same, with the keys of title and message instead of their texts. */
  message(title: string, message: string, more: Partial<DialogData> = {}, params?: object): Promise<DialogResult> {
    return this.open({
      title: this.translate.instant(title),
      message: this.translate.instant(message, params as never),
      ...more,
    });
  }

  /** Reports a failure under the title "Error". */
  error(message = 'forms.notifications.submit.errorMessageDetails'): Promise<DialogResult> {
    return this.message('forms.notifications.submit.errorMessageTitle', message, { error: true });
  }

  /** Asks for the one-time code that the back office has sent. */
  async askForCode(): Promise<string | undefined> {
    const { OptValidationComponent } = await import('./opt-validation.component');
    const result = await this.show<{ value: 'onConfirm'; data: string }>(
      OptValidationComponent,
      {},
      { name: this.translate.instant('otpValidation'), backdropDismiss: false },
    );
    return result?.data;
  }

  async isOpen(): Promise<boolean> {
    return !!(await this.modals.getTop());
  }

  private async show<T>(
    component: Type<unknown>,
    componentProps: Record<string, unknown>,
    { name, backdropDismiss = true }: { name: string; backdropDismiss?: boolean },
  ): Promise<T | undefined> {
    const modal = await this.modals.create({
      component,
      componentProps,
      backdropDismiss,
      cssClass: 'velmo-dialog',
      htmlAttributes: { 'aria-label': name.replace(/<[^>]*>/g, ' ') },
    });
    await modal.present();
    return (await modal.onDidDismiss<T>()).data;
  }
}
