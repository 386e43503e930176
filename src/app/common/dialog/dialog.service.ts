import { inject, Injectable, Type } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { filter, merge, of, Subscription, take } from 'rxjs';
import { AppLocationStrategy } from '../navigation/app-location-strategy';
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
    const { title, message, subject, code, isNarrow, closesOnNavigation, requiresButton } = data;
    const labelledNumber = code && `${this.translate.instant('forms.labels.orderNumber')}: ${code}`;
    // a screen reader says the name of a dialog that opens, and nothing else of it
    const name = [...new Set([title, message, subject, labelledNumber])].filter(Boolean).join('. ');
    const ignoredRoles = code ? ['backdrop', CLOSED_BY_APP] : requiresButton ? ['backdrop'] : [];
    const result = this.openModal<DialogResult>(
      DialogComponent,
      { data },
      { name, isNarrow, closesOnNavigation, ignoredRoles },
    );
    if (!code) return result;
    this.requestNumber = result;
    await this.waitForRequestNumber();
    return result;
  }

  /** Never ends for whoever waits for a number during which the session has ended. */
  private async waitForRequestNumber() {
    const { endedSessions } = this;
    await this.requestNumber;
    if (endedSessions !== this.endedSessions) await new Promise(() => undefined);
  }

  /** The same, with the keys of title and message instead of their texts. */
  showMessage(title: string, message: string, more: Partial<DialogData> = {}, params?: object): Promise<DialogResult> {
    return this.open({
      title: this.translate.instant(title),
      message: this.translate.instant(message, params as never),
      ...more,
    });
  }

  /** Reports a failure under the title "Error", unless its reason is being told already. */
  async showError(message = 'generic-error.text'): Promise<DialogResult> {
    return this.isShowingErrorCause ? undefined : this.openError(message);
  }

  /** Whether somebody is being told a reason that `explain` has given. */
  get isShowingErrorCause(): boolean {
    return !!this.errorCause;
  }

  private openError(message: string, more?: Partial<DialogData>) {
    return this.showMessage('forms.notifications.submit.errorMessageTitle', message, { error: true, ...more });
  }

  /** Tells the reason of a failure in place of whatever the page would report, or has open, but for a request's number. */
  async showErrorCause(message: string, more?: Partial<DialogData>): Promise<DialogResult> {
    const cause = (this.errorCause = {});
    try {
      await this.waitForRequestNumber();
      await this.dismissAll();
      return await this.openError(message, more);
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
    // the kit does not know yet what is only just opening
    while (document.querySelector('ion-modal.overlay-hidden')) await new Promise(requestAnimationFrame);
    while (await (await this.modals.getTop())?.dismiss(undefined, role));
  }

  async isOpen(): Promise<boolean> {
    return !!(await this.modals.getTop());
  }

  private async openModal<T>(
    component: Type<unknown>,
    componentProps: Record<string, unknown>,
    { name, isNarrow, closesOnNavigation, ignoredRoles = [], backdropDismiss = true }: ModalSettings,
  ): Promise<T | undefined> {
    // a second press opens no second dialog
    const key = name + JSON.stringify(componentProps);
    if (this.openKeys.has(key)) return undefined;
    this.openKeys.add(key);
    const { visibleEntry } = this.location;
    let navigationSubscription = Subscription.EMPTY;
    try {
      const modal = await this.modals.create({
        component,
        componentProps,
        backdropDismiss,
        // a tap beside it, Escape and a step back end here, and lead to no other page
        canDismiss: async (_, role) => !ignoredRoles.includes(role!),
        cssClass: isNarrow ? 'velmo-dialog is-narrow' : 'velmo-dialog',
        htmlAttributes: { 'aria-label': name.replace(/<[^>]*>/g, ' ') },
      });
      this.pageFocus.restoreFocusAfter(modal);
      await modal.present();
      const hasNavigated = () => this.location.visibleEntry !== visibleEntry;
      if (closesOnNavigation)
        navigationSubscription = merge(of(undefined), this.router.events)
          .pipe(filter(hasNavigated), take(1))
          .subscribe(() => modal.dismiss(undefined, CLOSED_BY_APP));
      const { data, role } = await modal.onDidDismiss<T>();
      return role === CLOSED_BY_APP ? new Promise(() => undefined) : data;
    } finally {
      navigationSubscription.unsubscribe();
      this.openKeys.delete(key);
    }
  }
}

interface ModalSettings {
  name: string;
  isNarrow?: boolean;
  closesOnNavigation?: boolean;
  /** What does not close it. */
  ignoredRoles?: string[];
  backdropDismiss?: boolean;
}
