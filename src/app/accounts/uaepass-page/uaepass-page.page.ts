import { Location } from '@angular/common';
import { Component, inject } from '@angular/core';
import { ActivatedRouteSnapshot, Router, Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { ApiException } from '../../api/core';
import { AuthService } from '../../common/auth/auth.service';
import { IdentityProviderSession } from '../../common/auth/identity-provider-session';
import { SignInOrigin } from '../../common/auth/sign-in-origin';
import { CommonService } from '../../common/common.service';
import { DialogData } from '../../common/dialog/dialog-data';
import { DialogService } from '../../common/dialog/dialog.service';
import { PageHistory } from '../../common/navigation/page-history';
import { IdentityService } from '../identity.service';
import { oauthState } from '../oauth-state';

/**
 * Page that completes the sign-in after the redirect from the identity provider. Users without a linked account can
 * link an existing account or register.
 */
@Component({
  selector: 'app-uaepass-page',
  imports: [IonContent, TranslatePipe],
  template: `
    <ion-content>
      <p class="velmo-empty" role="status">{{ 'uaepass.text' | translate }}</p>
    </ion-content>
  `,
  styles: '.velmo-empty { align-content: center; min-height: 80vh; padding-inline: var(--velmo-side); }',
})
export class UaepassPagePage {
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly auth = inject(AuthService);
  private readonly identity = inject(IdentityService);
  private readonly identityProvider = inject(IdentityProviderSession);
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  private readonly history = inject(PageHistory);
  private readonly signInOrigin = inject(SignInOrigin);

  /** URL of the unsaved form from which the visitor has opened the sign-in. Without such a form, that of the home page. */
  private get urlBeforeSignIn(): string {
    return this.signInOrigin.formUrl ?? '/home';
  }

  /** Completes the sign-in. The identity provider has redirected to this page with either a `code` or an `error`. */
  async ionViewWillEnter() {
    const { code, state, error } = this.router.parseUrl(this.location.path()).queryParams;
    // The page may open again during the sign-in.
    const hasResult = code || error;
    if (!hasResult) return;
    // Removes the authorization code from the URL, because it is valid only once.
    this.location.replaceState('/authstate', '', this.location.getState());
    // The user is signed in there even if this app rejects the result, or has no account for them.
    if (code) this.identityProvider.markAsOpen();
    // Anyone can create a link with the authorization code of another person, also as the return URL of a sign-in.
    const isStartedByThisApp = oauthState.verify(state);
    // Otherwise the visitor, or the next person, could still complete a cancelled sign-in in another tab.
    if (error) oauthState.remove();
    if (code && isStartedByThisApp) await this.signIn(code);
    else if (this.auth.token) await this.commonService.replacePage('/dashboard');
    else if (code) await this.showErrorAndOpenPage('generic-error.uaepassagain', '/sign-in');
    else if (error) await this.showErrorAndOpenPage('generic-error.uaepasscanceled', this.urlBeforeSignIn);
  }

  /** Signs the user in to the account that is linked to their identity. If there is none, asks them to link one. */
  private async signIn(authorizationCode: string) {
    const profile = await this.identity.loadProfile(authorizationCode).catch(() => undefined);
    if (!profile) return this.showErrorAndOpenPage('generic-error.text', this.urlBeforeSignIn);
    try {
      const hasLinkedAccount = await this.identity.signInToAccount(profile);
      // `AuthService` has signed the user in, and opens the next page.
      if (hasLinkedAccount) return;
      // The sign-in page and the registration read this profile.
      this.identity.profile.set(profile);
      await this.askToLinkAccount();
    } catch (error) {
      await this.showErrorAndOpenPage(getErrorMessage(error), this.urlBeforeSignIn);
    }
  }

  /** Asks a user without a linked account whether they want to link an existing account or register. */
  private async askToLinkAccount() {
    const result = await this.showMessage('uaepass.message.header', 'uaepass.message.message-body', { confirm: true });
    const hasAccount = result === 'onConfirm';
    if (hasAccount) {
      await this.commonService.replacePage('/sign-in-uaepass');
    } else {
      // Keeps this page in the history. When the user navigates back to it, it redirects them to the sign-in page.
      await this.commonService.openNextPage('/register/uaepass');
    }
  }

  private async showErrorAndOpenPage(messageKey: string, url: string) {
    await this.showMessage('error.label', messageKey, { error: true });
    await this.history.closeVisiblePage(url);
  }

  private async showMessage(titleKey: string, messageKey: string, options: Partial<DialogData>) {
    const result = await this.dialogs.showMessage(titleKey, messageKey, options);
    // The sign-in has ended, so API calls no longer contain its type.
    this.commonService.removeLocalStorageKey('uaepassType');
    return result;
  }
}

/**
 * Returns the translation key of the error message when the sign-in to the account fails. Only a rejection by the back
 * office says that the account is locked.
 */
function getErrorMessage(error: unknown): string {
  const { status } = error as Partial<ApiException>;
  const isRejected = !!status && status >= 400 && status < 500;
  return isRejected ? 'error.invalid-token-or-expired-or-not-verified' : 'generic-error.text';
}

/**
 * Redirects users who open this page without the result of a sign-in: after a sign-out at the identity provider, after a
 * reload, and when they navigate back.
 */
const redirectWithoutResult = ({ queryParams: { code, error } }: ActivatedRouteSnapshot) => {
  if (code || error) return true;
  const auth = inject(AuthService);
  const router = inject(Router);
  if (auth.token) return router.parseUrl('/dashboard');
  const hasNavigatedBack = router.navigated;
  if (hasNavigatedBack) return router.parseUrl('/sign-in');
  if (inject(IdentityProviderSession).completeSignOut()) {
    auth.showSignedOutMessage();
    return router.parseUrl('/home');
  }
  inject(DialogService).showError('generic-error.uaepassagain');
  return router.parseUrl('/sign-in');
};

export const UaepassPagePageModule: Routes = [
  { path: '', component: UaepassPagePage, canActivate: [redirectWithoutResult] },
];
