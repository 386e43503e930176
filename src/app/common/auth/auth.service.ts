import { Injectable } from '@angular/core';
import { firstValueFrom, merge, Observable, skip, take, tap } from 'rxjs';
import { AuthUaePassTokenRequest, TokenResult } from '../../api/auth';
import { environment, settings } from '../../settings';
import { SharedSession } from './shared-session';
import { UserToken } from './user-session';

const { clientId, apiServer } = settings.identityProvider;
const MUST_LOGIN = 'forms.validations.mustLogin';

/** Signs users in, restores their session when the app starts, and renews it when the back office rejects the token. */
@Injectable({ providedIn: 'root' })
export class AuthService extends SharedSession {
  isUaePass = false;

  /** Starts a session with a new access token, which expires after the given number of seconds. */
  handleAuthentication(accessToken: string, tokenType: string, expiresIn: number | string, returnUrl?: string) {
    const lifetime = Number(expiresIn) * 1000;
    const token: UserToken = { accessToken, tokenType, expirationDate: new Date(Date.now() + lifetime) };
    this.startSession(token);
    // The sign-in with the national digital identity sets this flag again afterwards.
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    if (!this.isUaePass) this.autoLogout(lifetime);
    this.commonService.setLocalStorage(environment.velmoKey, JSON.stringify(token));
    this.setUserContactAndNavigate(returnUrl, 'login');
  }

  /** Restores the stored session when the app starts. Removes it if it has expired or is invalid. */
  autoLogin() {
    const { storedToken } = this;
    const isValid = storedToken && storedToken.expirationDate.getTime() > Date.now();
    if (isValid) {
      this.restoreSession(storedToken);
      this.setUserContact();
      return;
    }
    if (storedToken && this.identityProvider.isStillSignedIn) this.identityProvider.signOut(false);
    // Waits for the first page, because the return page of the identity provider completes the sign-out.
    this.pageNavigations.pipe(take(1)).subscribe(() => {
      if (this.identityProvider.consumeUnfinishedSignOut()) this.showSignedOutMessage(true);
    });
    this.removeStoredToken(storedToken);
  }

  /** Whether the user returns from a completed sign-out at the identity provider. Shows a message if so. */
  completeSignOut(): boolean {
    const isSignedOut = this.identityProvider.completeSignOut();
    if (isSignedOut) this.showSignedOutMessage(false);
    return isSignedOut;
  }

  /**
   * Asks the user to sign in again after the back office has rejected the token. The open page keeps its content. If
   * the user goes back to it without a sign-in, the app asks once more. If they open another page, it signs them out.
   */
  async onTokenRejected() {
    if (this.isTokenRejected) return;
    this.isTokenRejected = true;
    this.commonService.cancelSending();
    if (this.syncWithOtherTabs()) return;
    const token = this.user.value;
    const { depth } = this.history;
    await this.dialogs.showErrorCause(MUST_LOGIN);
    let wantsToSignIn = true;
    while (wantsToSignIn) {
      await this.openSignInPage();
      await firstValueFrom(merge(this.user.pipe(skip(1)), this.navigationsOutsideSignIn));
      const hasSessionChanged = this.user.value !== token;
      if (hasSessionChanged) return;
      const hasGoneBack = this.history.depth <= depth;
      const result = hasGoneBack && (await this.dialogs.showErrorCause(MUST_LOGIN, { confirm: true }));
      wantsToSignIn = result === 'onConfirm';
    }
    this.logoutThisTab();
  }

  /** Shows a visitor that they need an account and opens the sign-in page, which then returns to the visible page. */
  async askToSignIn() {
    await this.dialogs.showErrorCause(MUST_LOGIN);
    // Meanwhile, the user may have signed in with another tab.
    if (!this.token) await this.openSignInPage();
  }

  /** Ends an incomplete sign-in at the identity provider. The user stays on the sign-in page. */
  UAEPassLogoutSiginPage() {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    this.identityProvider.signOutInHiddenPage(apiServer).subscribe();
  }

  /** Signs in a user whom the identity provider has confirmed, with a token from the back office. */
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
