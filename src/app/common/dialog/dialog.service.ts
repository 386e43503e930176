import { inject, Injectable, Type } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { filter, merge, of, Subscription, take } from 'rxjs';
import { DialogData, DialogResult } from './dialog-data';
import { DialogComponent } from './dialog.component';
import { OptValidationComponent } from './opt-validation.component';

/** Ionic dismiss role of a modal that the app has closed, not the user. */
export const CLOSED_BY_APP = 'given-up';

/**
 * Opens message dialogs. The dialog components are not lazy-loaded, so that the app can show errors while it is
 * offline.
 */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly modals = inject(ModalController);
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);

  /** Identifies the open dialog of `showErrorCause()`, if any. */
  private errorCauseDialog?: object;
  /** Keys of the open dialogs. Prevents a double click from opening the same dialog twice. */
  private readonly openKeys = new Set<string>();
  /** Resolves when the user closes the dialog that shows the number of a submitted request. */
  private requestNumberClosed?: Promise<unknown>;
  /** Number of sessions that have ended since the app started. */
  private endedSessions = 0;

  /** Opens a message dialog. Returns "onConfirm" if the user clicks the button that confirms, otherwise undefined. */
  async open(data: DialogData): Promise<DialogResult> {
    const { code, isNarrow, closesOnNavigation } = data;
    const name = this.getAccessibleNameOfDialog(data);
    const ignoredRoles = getIgnoredRoles(data);
    const settings = { name, isNarrow, closesOnNavigation, ignoredRoles };
    const result = this.openModal<DialogResult>(DialogComponent, { data }, settings);
    if (!code) return result;
    // Error messages wait until this dialog closes, so that the user can read the request number in it.
    this.requestNumberClosed = result;
    await this.waitUntilRequestNumberIsClosed();
    return result;
  }

  /**
   * Returns all texts of a dialog as its accessible name, because screen readers only read the name when a dialog
   * opens.
   */
  private getAccessibleNameOfDialog({ title, message, subject, code }: DialogData): string {
    const requestNumber = code && `${this.translate.instant('forms.labels.orderNumber')}: ${code}`;
    const uniqueTexts = new Set([title, message, subject, requestNumber]);
    return [...uniqueTexts].filter(Boolean).join('. ');
  }

  /**
   * Waits until the user closes the dialog that shows the number of a submitted request. Never resolves if the session
   * ends first.
   */
  private async waitUntilRequestNumberIsClosed() {
    const { endedSessions } = this;
    await this.requestNumberClosed;
    const hasSessionEnded = endedSessions !== this.endedSessions;
    if (hasSessionEnded) await waitForever();
  }

  /** Translates a title and a message, and shows them in a dialog. */
  showMessage(
    titleKey: string,
    messageKey: string,
    options: Partial<DialogData> = {},
    textParams?: object,
  ): Promise<DialogResult> {
    return this.open({
      title: this.translate.instant(titleKey),
      message: this.translate.instant(messageKey, textParams as never),
      ...options,
    });
  }

  /** Shows an error message, unless an open dialog of `showErrorCause()` already explains the error. */
  async showError(messageKey = 'generic-error.text'): Promise<DialogResult> {
    return this.isShowingErrorCause ? undefined : this.openErrorDialog(messageKey);
  }

  /** Whether a dialog of `showErrorCause()` is open. */
  get isShowingErrorCause(): boolean {
    return !!this.errorCauseDialog;
  }

  private openErrorDialog(messageKey: string, options?: Partial<DialogData>) {
    return this.showMessage('forms.notifications.submit.errorMessageTitle', messageKey, { error: true, ...options });
  }

  /** Closes all other dialogs and shows why API calls fail, for example because the session has expired. */
  async showErrorCause(messageKey: string, options?: Partial<DialogData>): Promise<DialogResult> {
    const currentDialog = {};
    this.errorCauseDialog = currentDialog;
    try {
      await this.waitUntilRequestNumberIsClosed();
      await this.dismissAllModals();
      return await this.openErrorDialog(messageKey, options);
    } finally {
      const isLatestDialog = this.errorCauseDialog === currentDialog;
      if (isLatestDialog) this.errorCauseDialog = undefined;
    }
  }

  /**
   * Asks the user to enter the one-time code that the back office has sent to them. Returns undefined if they cancel.
   */
  async askForOneTimeCode(): Promise<string | undefined> {
    const result = await this.openModal<{ value: 'onConfirm'; data: string }>(
      OptValidationComponent,
      {},
      { name: this.translate.instant('otpValidation'), backdropDismiss: false },
    );
    return result?.data;
  }

  /**
   * Closes all dialogs when the session ends. Only the user can close a dialog that shows the number of a submitted
   * request.
   */
  async closeAllDialogs() {
    this.endedSessions++;
    this.errorCauseDialog = undefined;
    await this.dismissAllModals(CLOSED_BY_APP);
    await this.requestNumberClosed;
  }

  private async dismissAllModals(dismissRole?: string) {
    // Waits until all modals have opened, because Ionic cannot dismiss a modal before that.
    while (document.querySelector('ion-modal.overlay-hidden')) await new Promise(requestAnimationFrame);
    let isDismissed: boolean | undefined = true;
    while (isDismissed) {
      const modal = await this.modals.getTop();
      isDismissed = await modal?.dismiss(undefined, dismissRole);
    }
  }

  async isAnyDialogOpen(): Promise<boolean> {
    return !!(await this.modals.getTop());
  }

  /**
   * Opens a modal and returns its result. Never resolves if the app closes the modal, so that the caller does not
   * continue.
   */
  private async openModal<T>(
    component: Type<unknown>,
    componentProps: Record<string, unknown>,
    settings: ModalSettings,
  ): Promise<T | undefined> {
    const key = settings.name + JSON.stringify(componentProps);
    const isAlreadyOpen = this.openKeys.has(key);
    if (isAlreadyOpen) return undefined;
    this.openKeys.add(key);
    const { url } = this.router;
    let navigationSubscription = Subscription.EMPTY;
    try {
      const modal = await this.createModal(component, componentProps, settings);
      await modal.present();
      if (settings.closesOnNavigation) navigationSubscription = this.closeModalOnNavigation(modal, url);
      const { data, role } = await modal.onDidDismiss<T>();
      return role === CLOSED_BY_APP ? waitForever() : data;
    } finally {
      navigationSubscription.unsubscribe();
      this.openKeys.delete(key);
    }
  }

  private createModal(
    component: Type<unknown>,
    componentProps: Record<string, unknown>,
    { name, isNarrow, ignoredRoles = [], backdropDismiss = true }: ModalSettings,
  ): Promise<HTMLIonModalElement> {
    const nameWithoutHtmlTags = name.replace(/<[^>]*>/g, ' ');
    return this.modals.create({
      component,
      componentProps,
      backdropDismiss,
      canDismiss: async (_, role) => !ignoredRoles.includes(role!),
      cssClass: isNarrow ? 'velmo-dialog is-narrow' : 'velmo-dialog',
      htmlAttributes: { 'aria-label': nameWithoutHtmlTags },
    });
  }

  /** Closes a modal when the user leaves the page on which it has opened. */
  private closeModalOnNavigation(modal: HTMLIonModalElement, openerUrl: string): Subscription {
    // Also checks once at the start, because the user may have navigated while the modal was opening.
    return merge(of(undefined), this.router.events)
      .pipe(
        filter(() => this.router.url !== openerUrl),
        take(1),
      )
      .subscribe(() => modal.dismiss(undefined, CLOSED_BY_APP));
  }
}

/**
 * Returns the Ionic dismiss roles that must not close the dialog. Only the "Ok" button closes a dialog with a request
 * number.
 */
function getIgnoredRoles({ code, requiresButton }: DialogData): string[] {
  if (code) return ['backdrop', CLOSED_BY_APP];
  return requiresButton ? ['backdrop'] : [];
}

/** Returns a promise that never resolves, so that the caller does not continue. */
const waitForever = () => new Promise<never>(() => undefined);

interface ModalSettings {
  name: string;
  isNarrow?: boolean;
  closesOnNavigation?: boolean;
  /** Ionic dismiss roles that must not close the modal. */
  ignoredRoles?: string[];
  backdropDismiss?: boolean;
}
