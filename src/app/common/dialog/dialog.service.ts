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

/** Why a dialog has closed that nobody will answer: the session has ended, or the page that asked is left. */
export const CLOSED_BY_APP = 'given-up';

/** Opens the app's small dialogs. They come with the app: a message about a lost connection cannot be fetched. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly modals = inject(ModalController);
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly location = inject(AppLocationStrategy);
  private readonly pageFocus = inject(PageFocus);

  /** The newest explanation, while it is on show. */
  private errorCause?: object;
  private readonly openKeys = new Set<string>();
  /** The newest number of a request, until it has been read. */
  private requestNumber?: Promise<unknown>;
  /** How many sessions have ended. */
  private endedSessions = 0;

  /** Shows a message or asks a question; answers "onConfirm" or nothing once the dialog is closed. */
  async open(data: DialogData): Promise<DialogResult> {
    const { code, isNarrow, closesOnNavigation } = data;
    const name = this.getAccessibleName(data);
    const ignoredRoles = getIgnoredRoles(data);
    const settings = { name, isNarrow, closesOnNavigation, ignoredRoles };
    const result = this.openModal<DialogResult>(DialogComponent, { data }, settings);
    if (!code) return result;
    this.requestNumber = result;
    await this.waitForRequestNumber();
    return result;
  }

  /** Returns the whole text of a dialog, because a screen reader only reads its name when it opens. */
  private getAccessibleName({ title, message, subject, code }: DialogData): string {
    const requestNumber = code && `${this.translate.instant('forms.labels.orderNumber')}: ${code}`;
    const uniqueTexts = new Set([title, message, subject, requestNumber]);
    return [...uniqueTexts].filter(Boolean).join('. ');
  }

  /** Waits until the user has closed the dialog with the latest request number. Never resolves if the session ends meanwhile. */
  private async waitForRequestNumber() {
    const { endedSessions } = this;
    await this.requestNumber;
    const hasSessionEnded = endedSessions !== this.endedSessions;
    if (hasSessionEnded) await waitForever();
  }

  /** The same, with the keys of title and message instead of their texts. */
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

  /** Reports a failure under the title "Error", unless its reason is being told already. */
  async showError(messageKey = 'generic-error.text'): Promise<DialogResult> {
    return this.isShowingErrorCause ? undefined : this.openError(messageKey);
  }

  /** Whether somebody is being told a reason that `explain` has given. */
  get isShowingErrorCause(): boolean {
    return !!this.errorCause;
  }

  private openError(messageKey: string, options?: Partial<DialogData>) {
    return this.showMessage('forms.notifications.submit.errorMessageTitle', messageKey, { error: true, ...options });
  }

  /** Tells the reason of a failure in place of whatever the page would report, or has open, but for a request's number. */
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

  /** Asks for the one-time code that the back office has sent. */
  async askForOneTimeCode(): Promise<string | undefined> {
    const result = await this.openModal<{ value: 'onConfirm'; data: string }>(
      OptValidationComponent,
      {},
      { name: this.translate.instant('otpValidation'), backdropDismiss: false },
    );
    return result?.data;
  }

  /** With the end of a session nobody goes on with what he was told or asked. A request's number stays until it is read. */
  async closeAll() {
    this.endedSessions++;
    this.errorCause = undefined;
    await this.dismissAll(CLOSED_BY_APP);
    await this.requestNumber;
  }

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
   * Opens a modal and returns its result. Returns undefined if the same modal is already open, as after a double click. Never
   * resolves if the app closes the modal, so that the caller does not continue.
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

/** Returns the ways of closing a dialog that it ignores, as Ionic's dismiss roles. */
function getIgnoredRoles({ code, requiresButton }: DialogData): string[] {
  if (code) return ['backdrop', CLOSED_BY_APP];
  return requiresButton ? ['backdrop'] : [];
}

/** Returns a promise that never resolves. It stops a caller that must not continue. */
const waitForever = () => new Promise<never>(() => undefined);

interface ModalSettings {
  name: string;
  isNarrow?: boolean;
  closesOnNavigation?: boolean;
  /** What does not close it. */
  ignoredRoles?: string[];
  backdropDismiss?: boolean;
}
