import { inject, Injectable, Type } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { filter, merge, of, Subscription, take } from 'rxjs';
import { AppLocationStrategy, HistoryEntry } from '../navigation/app-location-strategy';
import { PageFocus } from '../navigation/page-focus';
import { DialogData, DialogResult } from './dialog-data';
import { DialogComponent } from './dialog.component';
import { OptValidationComponent } from './opt-validation.component';

/** Dismiss role of a dialog that the app has closed, because the session has ended or another page has opened. */
export const CLOSED_BY_APP = 'given-up';

/** Opens message dialogs. Their components are not lazy-loaded, so that the app can show errors while it is offline. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly modals = inject(ModalController);
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly location = inject(AppLocationStrategy);
  private readonly pageFocus = inject(PageFocus);

  /** Identifies the latest dialog of `showErrorCause()` while it is open. */
  private errorCause?: object;
  /** Identifies the open modals by name and input, so that a double click does not open one twice. */
  private readonly openKeys = new Set<string>();
  /** Resolves when the user closes the dialog with the latest request number. */
  private requestNumberClosed?: Promise<unknown>;
  /** Number of sessions that have ended since the start of the app. */
  private endedSessions = 0;

  /**
   * Opens a message dialog. Returns "onConfirm" if the user confirms it, and undefined if they close it in another way.
   */
  async open(data: DialogData): Promise<DialogResult> {
    const { code, isNarrow, closesOnNavigation } = data;
    const name = this.getAccessibleName(data);
    const ignoredRoles = getIgnoredRoles(data);
    const settings = { name, isNarrow, closesOnNavigation, ignoredRoles };
    const result = this.openModal<DialogResult>(DialogComponent, { data }, settings);
    if (!code) return result;
    this.requestNumberClosed = result;
    await this.waitForRequestNumber();
    return result;
  }

  /** Returns the whole text of a dialog, because a screen reader only reads its name when it opens. */
  private getAccessibleName({ title, message, subject, code }: DialogData): string {
    const requestNumber = code && `${this.translate.instant('forms.labels.orderNumber')}: ${code}`;
    const uniqueTexts = new Set([title, message, subject, requestNumber]);
    return [...uniqueTexts].filter(Boolean).join('. ');
  }

  /**
   * Waits until the user has closed the dialog with the latest request number. Never resolves if the session ends
   * meanwhile.
   */
  private async waitForRequestNumber() {
    const { endedSessions } = this;
    await this.requestNumberClosed;
    const hasSessionEnded = endedSessions !== this.endedSessions;
    if (hasSessionEnded) await waitForever();
  }

  /** Opens a message dialog with the texts of two translation keys. */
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

  /** Shows an error message, unless `showErrorCause()` already shows the cause of the error. */
  async showError(messageKey = 'generic-error.text'): Promise<DialogResult> {
    return this.isShowingErrorCause ? undefined : this.openError(messageKey);
  }

  /** Whether a dialog of `showErrorCause()` is open. */
  get isShowingErrorCause(): boolean {
    return !!this.errorCause;
  }

  private openError(messageKey: string, options?: Partial<DialogData>) {
    return this.showMessage('forms.notifications.submit.errorMessageTitle', messageKey, { error: true, ...options });
  }

  /**
   * Closes all other dialogs and shows the cause of an error. Waits first until the user has closed an open request
   * number.
   */
  async showErrorCause(messageKey: string, options?: Partial<DialogData>): Promise<DialogResult> {
    const cause = {};
    this.errorCause = cause;
    try {
      await this.waitForRequestNumber();
      await this.dismissAll();
      return await this.openError(messageKey, options);
    } finally {
      if (this.errorCause === cause) this.errorCause = undefined;
    }
  }

  /** Asks the user for the one-time code that the back office has sent to them. Returns undefined if they cancel. */
  async askForOneTimeCode(): Promise<string | undefined> {
    const result = await this.openModal<{ value: 'onConfirm'; data: string }>(
      OptValidationComponent,
      {},
      { name: this.translate.instant('otpValidation'), backdropDismiss: false },
    );
    return result?.data;
  }

  /** Closes all dialogs when the session ends. Waits until the user has closed an open request number. */
  async closeAll() {
    this.endedSessions++;
    this.errorCause = undefined;
    await this.dismissAll(CLOSED_BY_APP);
    await this.requestNumberClosed;
  }

  /** Closes all open modals, from top to bottom. */
  private async dismissAll(role?: string) {
    // Ionic cannot dismiss a modal that is still opening.
    while (document.querySelector('ion-modal.overlay-hidden')) await new Promise(requestAnimationFrame);
    let isDismissed: boolean | undefined = true;
    while (isDismissed) {
      const modal = await this.modals.getTop();
      isDismissed = await modal?.dismiss(undefined, role);
    }
  }

  async isOpen(): Promise<boolean> {
    return !!(await this.modals.getTop());
  }

  /**
   * Opens a modal and returns its result. Returns undefined if the same modal is already open, as after a double click.
   * Never resolves if the app closes the modal, so that the caller does not continue.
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
    const { visibleEntry } = this.location;
    let navigationSubscription = Subscription.EMPTY;
    try {
      const modal = await this.createModal(component, componentProps, settings);
      this.pageFocus.restoreFocusAfter(modal);
      await modal.present();
      if (settings.closesOnNavigation) navigationSubscription = this.closeOnNavigation(modal, visibleEntry);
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
    return this.modals.create({
      component,
      componentProps,
      backdropDismiss,
      canDismiss: async (_, role) => !ignoredRoles.includes(role!),
      cssClass: isNarrow ? 'velmo-dialog is-narrow' : 'velmo-dialog',
      htmlAttributes: { 'aria-label': name.replace(/<[^>]*>/g, ' ') },
    });
  }

  /** Closes a modal as soon as another page than the one that has opened it is visible. */
  private closeOnNavigation(modal: HTMLIonModalElement, openerEntry: HistoryEntry): Subscription {
    return merge(of(undefined), this.router.events)
      .pipe(
        filter(() => this.location.visibleEntry !== openerEntry),
        take(1),
      )
      .subscribe(() => modal.dismiss(undefined, CLOSED_BY_APP));
  }
}

/** Returns the dismiss roles that cannot close the dialog. */
function getIgnoredRoles({ code, requiresButton }: DialogData): string[] {
  if (code) return ['backdrop', CLOSED_BY_APP];
  return requiresButton ? ['backdrop'] : [];
}

/** Returns a promise that never resolves, for callers that must not continue. */
const waitForever = () => new Promise<never>(() => undefined);

interface ModalSettings {
  name: string;
  isNarrow?: boolean;
  closesOnNavigation?: boolean;
  /** Dismiss roles that cannot close the modal. */
  ignoredRoles?: string[];
  backdropDismiss?: boolean;
}
