import { Injectable } from '@angular/core';
import { firstValueFrom, merge, Observable, skip, take, tap } from 'rxjs';
import { AuthUaePassTokenRequest, TokenResult } from '../../api/auth';
import { environment, settings } from '../../settings';
import { SharedSession } from './shared-session';
import { UserToken } from './user-session';

const { clientId, apiServer } = settings.identityProvider;
const MUST_LOGIN = 'forms.validations.mustLogin';

/** Signs users in, and restores their session when the app starts. */
@Injectable({ providedIn: 'root' })
export class AuthService extends SharedSession {
  isUaePass = false;

  /** Starts a session with a new access token. `expiresIn` is the lifetime of the token in seconds. */
  handleAuthentication(accessToken: string, tokenType: string, expiresIn: number | string, returnUrl?: string) {
    const lifetime = Number(expiresIn) * 1000;
    const token: UserToken = { accessToken, tokenType, expirationDate: new Date(Date.now() + lifetime) };
    this.startSession(token);
    // The sign-in with the national digital identity sets this storage key after this method has returned.
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    if (!this.isUaePass) this.autoLogout(lifetime);
    this.commonService.setLocalStorage(environment.velmoKey, JSON.stringify(token));
    this.setUserContactAndNavigate(returnUrl, 'login');
  }

  /** Restores the stored session when the app starts, or removes it if it has expired or is invalid. */
  autoLogin() {
    const { storedToken } = this;
    const isValid = storedToken && storedToken.expirationDate.getTime() > Date.now();
    if (isValid) {
      this.restoreSession(storedToken);
      this.setUserContact();
      return;
    }
    if (storedToken && this.identityProvider.isStillSignedIn) this.identityProvider.signOut(false);
    // Waits for the first page, because this page may complete the sign-out at the identity provider.
    this.pageNavigations.pipe(take(1)).subscribe(() => {
      if (this.identityProvider.detectUnfinishedSignOut()) this.showSignedOutMessage(true);
    });
    this.removeStoredToken(storedToken);
  }

  /**
   * Shows a message after the user has signed out at the identity provider. Returns false if no sign-out was in
   * progress.
   */
  completeSignOutAtProvider(): boolean {
    const isSignedOut = this.identityProvider.completeSignOut();
    if (isSignedOut) this.showSignedOutMessage(false);
    return isSignedOut;
  }

  /** Asks the user to sign in again after the back office has rejected their access token. */
  async onTokenRejected() {
    if (this.isTokenRejected) return;
    this.isTokenRejected = true;
    this.commonService.cancelRunningSubmits();
    if (this.syncSessionWithOtherTabs()) return;
    const token = this.user.value;
    const { visiblePageDepth } = this.history;
    await this.dialogs.showErrorCause(MUST_LOGIN);
    let wantsToSignIn = true;
    while (wantsToSignIn) {
      await this.openSignInPage();
      const nextSession = this.user.pipe(skip(1));
      await firstValueFrom(merge(nextSession, this.navigationsOutsideSignIn));
      const hasSessionChanged = this.user.value !== token;
      if (hasSessionChanged) return;
      const hasGoneBack = this.history.visiblePageDepth <= visiblePageDepth;
      if (!hasGoneBack) break;
      const result = await this.dialogs.showErrorCause(MUST_LOGIN, { confirm: true });
      wantsToSignIn = result === 'onConfirm';
    }
    this.logoutInThisTab();
  }

  /** Shows visitors a message that they must sign in, and then opens the sign-in page. */
  async askToSignIn() {
    await this.dialogs.showErrorCause(MUST_LOGIN);
    // The user may have signed in in another browser tab while the dialog was open.
    if (!this.token) await this.openSignInPage();
  }

  /** Signs the user out at the identity provider after an unfinished sign-in to the app. */
  UAEPassLogoutSiginPage() {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    this.identityProvider.signOutInHiddenPage(apiServer).subscribe();
  }

  /** Signs a user in to the app after the identity provider has authenticated them. */
  loginUsingUAEPass(profile: { email?: string; uuid?: string }): Observable<TokenResult | null> {
    const request = new AuthUaePassTokenRequest({
      grantType: 'custom',
      clientId,
      scope: 'uaepass',
      userName: profile.email,
      uuid: profile.uuid,
    });
    return this.authClient.getTokenForUAEPASS(request).pipe(
      tap((response) => {
        this.isUaePass = true;
        if (response?.access_Token)
          this.handleAuthentication(response.access_Token, response.token_Type ?? '', response.expires_In ?? 0);
      }),
    );
  }
}
