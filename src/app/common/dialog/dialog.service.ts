import { inject, Injectable, Type } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { filter, merge, of, Subscription, take } from 'rxjs';
import { AppLocation } from '../navigation/app-location';
import { PageAnnouncer } from '../navigation/page-announcer';
import { DialogData, DialogResult } from './dialog-data';
import { DialogComponent } from './dialog.component';
import { OptValidationComponent } from './opt-validation.component';

/** Why a dialog has closed that nobody will answer: the session has ended, or the page that asked is left. */
export const GIVEN_UP = 'given-up';

/** Opens the app's small dialogs. They come with the app: a message about a lost connection cannot be fetched. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly modals = inject(ModalController);
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly location = inject(AppLocation);
  private readonly announcer = inject(PageAnnouncer);

  /** The newest explanation, while it is on show. */
  private explanation?: object;
  private readonly shown = new Set<string>();
  /** The newest number of a request, until it has been read. */
  private number?: Promise<unknown>;
  /** How many sessions have ended. */
  private ends = 0;

  /** Shows a message or asks a question; answers "onConfirm" or nothing once the dialog is closed. */
  async open(data: DialogData): Promise<DialogResult> {
    const { title, message, subject, code, narrow, ofPage, byButton } = data;
    const number = code && `${this.translate.instant('forms.labels.orderNumber')}: ${code}`;
    // a screen reader says the name of a dialog that opens, and nothing else of it
    const name = [...new Set([title, message, subject, number])].filter(Boolean).join('. ');
    const stays = code ? ['backdrop', GIVEN_UP] : byButton ? ['backdrop'] : [];
    const answer = this.show<DialogResult>(DialogComponent, { data }, { name, narrow, ofPage, stays });
    if (!code) return answer;
    this.number = answer;
    await this.numberIsRead();
    return answer;
  }

  /** Never ends for whoever waits for a number during which the session has ended. */
  private async numberIsRead() {
    const { ends } = this;
    await this.number;
    if (ends !== this.ends) await new Promise(() => undefined);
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

  /** Tells the reason of a failure in place of whatever the page would report, or has open, but for a request's number. */
  async explain(message: string, more?: Partial<DialogData>): Promise<DialogResult> {
    const own = (this.explanation = {});
    try {
      await this.numberIsRead();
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

  /** With the end of a session nobody goes on with what he was told or asked. A request's number stays until it is read. */
  async closeAll() {
    this.ends++;
    this.explanation = undefined;
    await this.dismissAll(GIVEN_UP);
    await this.number;
  }

  private async dismissAll(role?: string) {
    // the kit does not know yet what is only just opening
    while (document.querySelector('ion-modal.overlay-hidden')) await new Promise(requestAnimationFrame);
    while (await (await this.modals.getTop())?.dismiss(undefined, role));
  }

  async isOpen(): Promise<boolean> {
    return !!(await this.modals.getTop());
  }

  private async show<T>(
    component: Type<unknown>,
    componentProps: Record<string, unknown>,
    { name, narrow, ofPage, stays = [], backdropDismiss = true }: Look,
  ): Promise<T | undefined> {
    // a second press opens no second dialog
    const key = name + JSON.stringify(componentProps);
    if (this.shown.has(key)) return undefined;
    this.shown.add(key);
    const { shown } = this.location;
    let page = Subscription.EMPTY;
    try {
      const modal = await this.modals.create({
        component,
        componentProps,
        backdropDismiss,
        // a tap beside it, Escape and a step back end here, and lead to no other page
        canDismiss: async (_, role) => !stays.includes(role!),
        cssClass: narrow ? 'velmo-dialog is-narrow' : 'velmo-dialog',
        htmlAttributes: { 'aria-label': name.replace(/<[^>]*>/g, ' ') },
      });
      this.announcer.returnFrom(modal);
      await modal.present();
      const isLeft = () => this.location.shown !== shown;
      if (ofPage)
        page = merge(of(undefined), this.router.events)
          .pipe(filter(isLeft), take(1))
          .subscribe(() => modal.dismiss(undefined, GIVEN_UP));
      const { data, role } = await modal.onDidDismiss<T>();
      return role === GIVEN_UP ? new Promise(() => undefined) : data;
    } finally {
      page.unsubscribe();
      this.shown.delete(key);
    }
  }
}

interface Look {
  name: string;
  narrow?: boolean;
  ofPage?: boolean;
  /** What does not close it. */
  stays?: string[];
  backdropDismiss?: boolean;
}
