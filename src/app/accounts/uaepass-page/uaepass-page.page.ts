import { Location } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { ActivatedRouteSnapshot, Router, Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { map, Observable, Subscription, switchMap } from 'rxjs';
import { AuthClient } from '../../api/auth';
import { ApiException } from '../../api/core';
import { AuthService } from '../../common/auth/auth.service';
import { IdentityProviderSession } from '../../common/auth/identity-provider-session';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { IdentityProfile, pendingProfile } from '../identity-profile';
import { oauthState } from '../oauth-state';
import { getSignInUrl } from '../sign-in-url';

/**
 * Page that completes the sign-in after the redirect from the identity provider. Users without a linked account can
 * link an existing account or register.
 */
@Component({
  selector: 'app-uaepass-page',
  imports: [IonContent, IonSpinner, TranslatePipe],
  template: `
    <ion-content>
      <div class="velmo-empty" role="status">
        @if (isLoading()) {
          <ion-spinner aria-hidden="true" />
        }
        <p>{{ 'uaepass.text' | translate }}</p>
      </div>
    </ion-content>
  `,
  styles: '.velmo-empty { align-content: center; min-height: 80vh; padding-inline: var(--velmo-side); }',
})
export class UaepassPagePage {
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly authClient = inject(AuthClient);
  private readonly authService = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);

  readonly isLoading = signal(true);
  private subscription = Subscription.EMPTY;

  ionViewWillEnter() {
    const { code, error } = this.router.parseUrl(this.location.path()).queryParams;
    // Removes the authorization code from the URL, because it is valid only once and this page may open again.
    this.location.replaceState('/authstate', '', this.location.getState());
    if (code) {
      this.obtainingAccessToken(code);
    } else if (error) {
      this.commonService.removeLocalStorageKey('uaepassSource');
      this.commonService.removeLocalStorageKey('uaepassLoading');
      this.showErrorAndLeavePage('generic-error.title', 'generic-error.uaepasscanceled');
    }
  }

  ionViewWillLeave() {
    this.subscription.unsubscribe();
  }

  private obtainingAccessToken(authorizationCode: string) {
    this.isLoading.set(true);
    this.subscription = this.loadIdentityProfile(authorizationCode).subscribe({
      next: (profile) => this.obtainAccessTokenFromVELMO(profile),
      error: () => this.showErrorAndLeavePage('generic-error.title', 'generic-error.text'),
    });
  }

  /** Exchanges the authorization code for the profile of the user. */
  private loadIdentityProfile(authorizationCode: string): Observable<IdentityProfile> {
    return this.authClient.loginByUaePass({ code: authorizationCode }).pipe(
      switchMap((token) => this.authClient.obtainAuthenticatedUserInfo(token?.access_Token)),
      map((person) => {
        if (!person?.uuid) throw new Error('The identity provider has returned a profile without an ID.');
        return IdentityProfile.fromJS({ ...person, nationality: person.nationalityEN });
      }),
    );
  }

  private obtainAccessTokenFromVELMO(profile: IdentityProfile) {
    const userInfo = this.commonService.getLoginUserInfoObject(profile);
    this.subscription = this.authService.loginUsingUAEPass(userInfo).subscribe({
      next: (response) => {
        this.hideLoadingIndicator();
        if (!response?.access_Token) return this.showDialogConfirmation(profile);
        pendingProfile.remove();
        return this.commonService.setLocalStorage('loggedInByUAEPASS', 'true');
      },
      error: ({ status }: ApiException) => {
        this.hideLoadingIndicator();
        // Only 4xx status codes mean that the account is invalid. Others are technical errors.
        const isRejected = status >= 400 && status < 500;
        const message = isRejected ? 'error.invalid-token-or-expired-or-not-verified' : 'generic-error.text';
        this.showErrorAndLeavePage('error.label', message);
      },
    });
  }

  private hideLoadingIndicator() {
    this.isLoading.set(false);
    this.commonService.removeLocalStorageKey('uaepassLoading');
  }

  /** Asks a user without a linked account whether they want to link an existing account or register. */
  private async showDialogConfirmation(profile: IdentityProfile) {
    pendingProfile.store(profile);
    const hasAccount = await this.showMessage('uaepass.message.header', 'uaepass.message.message-body', {
      confirm: true,
    });
    const hasProfileExpired = !pendingProfile.restore();
    if (hasProfileExpired) {
      await this.showMessage('error.label', 'uaepass.message.forgotten', { error: true });
      return this.commonService.replacePage(getSignInUrl());
    }
    return this.commonService.replacePage(hasAccount ? '/sign-in-uaepass' : '/register/uaepass');
  }

  private async showErrorAndLeavePage(titleKey: string, messageKey: string) {
    await this.showMessage(titleKey, messageKey, { error: true });
    this.commonService.replacePage('/home');
  }

  private async showMessage(
    titleKey: string,
    messageKey: string,
    dialogOptions: { confirm?: boolean; error?: boolean },
  ) {
    this.isLoading.set(false);
    const result = await this.dialogs.showMessage(titleKey, messageKey, dialogOptions);
    this.commonService.removeLocalStorageKey('uaepassType');
    return result;
  }
}

/**
 * Allows only sign-ins that this app has started, because anyone can create a link with an authorization code.
 *
 * The identity provider also redirects to this page after a sign-out, but without a state.
 */
const oauthStateGuard = ({ queryParams: { state } }: ActivatedRouteSnapshot) => {
  if (oauthState.verify(state)) return true;
  const auth = inject(AuthService);
  const router = inject(Router);
  if (auth.token) return router.parseUrl('/dashboard');
  if (inject(IdentityProviderSession).completeSignOut()) {
    auth.showSignedOutMessage();
    return router.parseUrl('/home');
  }
  inject(DialogService).showError('generic-error.uaepassagain');
  return router.parseUrl(getSignInUrl());
};

export const UaepassPagePageModule: Routes = [{ path: '', component: UaepassPagePage, canActivate: [oauthStateGuard] }];
