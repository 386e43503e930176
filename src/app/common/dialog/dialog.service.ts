import { inject, Injectable } from '@angular/core';
import { InterpolationParameters, TranslateService } from '@ngx-translate/core';
import { closesOnlyByButton, needsAnswer, ModalService } from '../page/modal.service';
import { DialogData, DialogResult } from './dialog-data';
import { DialogComponent } from './dialog.component';
import { OptValidationComponent } from './opt-validation.component';

/**
 * Opens message dialogs. The dialog components are not lazy-loaded, so that the app can show errors while it is
 * offline.
 */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly modals = inject(ModalService);
  private readonly translate = inject(TranslateService);

  /** Opens a message dialog. Returns "onConfirm" if the user clicks the button that confirms, otherwise undefined. */
  async open(data: DialogData): Promise<DialogResult> {
    const hasRequestNumber = !!data.code;
    const result = await this.modals.open<DialogResult>(DialogComponent, this.getAccessibleName(data), {
      componentProps: { data },
      cssClass: data.isNarrow ? 'velmo-dialog is-narrow' : 'velmo-dialog',
      // The user must read the number of their request, so a tap outside the dialog does not close it.
      ...(hasRequestNumber ? closesOnlyByButton : undefined),
      ...(data.needsAnswer ? needsAnswer : undefined),
    });
    return result.data;
  }

  /** Returns all texts of a dialog, because screen readers only read its name when it opens. */
  private getAccessibleName({ title, message, subject, code }: DialogData): string {
    const requestNumber = code && `${this.translate.instant('forms.labels.orderNumber')}: ${code}`;
    const uniqueTexts = new Set([title, message, subject, requestNumber]);
    const name = [...uniqueTexts].filter(Boolean).join('. ');
    const HTML_TAGS = /<[^>]*>/g;
    return name.replace(HTML_TAGS, ' ');
  }

  /** Translates a title and a message, and shows them in a dialog. */
  showMessage(
    titleKey: string,
    messageKey: string,
    options: Partial<DialogData> = {},
    textParams?: InterpolationParameters,
  ): Promise<DialogResult> {
    return this.open({
      title: this.translate.instant(titleKey),
      message: this.translate.instant(messageKey, textParams),
      ...options,
    });
  }

  showError(messageKey = 'generic-error.text', options: Partial<DialogData> = {}): Promise<DialogResult> {
    return this.showMessage('forms.notifications.submit.errorMessageTitle', messageKey, { error: true, ...options });
  }

  /**
   * Asks the user to enter the one-time code that the back office has sent to them. Returns undefined if they cancel.
   */
  async askForOneTimeCode(): Promise<string | undefined> {
    const name: string = this.translate.instant('otpValidation');
    const result = await this.modals.open<string>(OptValidationComponent, name, {
      cssClass: 'velmo-dialog',
      ...closesOnlyByButton,
    });
    return result.data;
  }

  closeAllDialogs(): Promise<void> {
    return this.modals.closeAll();
  }

  get isAnyDialogOpen(): boolean {
    return this.modals.isAnyOpen;
  }
}
