import { Injectable } from '@angular/core';
import { firstValueFrom, merge, Observable, skip, take, tap } from 'rxjs';
import { AuthUaePassTokenRequest, TokenResult } from '../../api/auth';
import { environment, settings } from '../../settings';
import { SharedSession } from './shared-session';
import { UserToken } from './user-session';

const { clientId, apiServer } = settings.identityProvider;
const MUST_LOGIN = 'forms.validations.mustLogin';

/** Signs people in: anew, at the start of the app, and again where the back office does not know them any more. */
@Injectable({ providedIn: 'root' })
export class AuthService extends SharedSession {
  isUaePass = false;

  handleAuthentication(accessToken: string, tokenType: string, expiresIn: number | string, returnUrl?: string) {
    const lifetime = Number(expiresIn) * 1000;
    const token: UserToken = { accessToken, tokenType, expirationDate: new Date(Date.now() + lifetime) };
    this.startSession(token);
    // whoever comes with his national identity says so himself
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    if (!this.isUaePass) this.autoLogout(lifetime);
    this.commonService.setLocalStorage(environment.velmoKey, JSON.stringify(token));
    this.setUserContactAndNavigate(returnUrl, 'login');
  }

  /** Restores a stored sign-in; one that is outdated, or stored in another form, is removed without a word. */
  autoLogin() {
    const { storedToken } = this;
    const isValid = storedToken && storedToken.expirationDate.getTime() > Date.now();
    if (isValid) {
      this.restoreSession(storedToken);
      this.setUserContact();
      return;
    }
    if (storedToken && this.identityProvider.isStillSignedIn) this.identityProvider.signOut(false);
    // Waits for the first page, because its URL shows whether the identity provider has completed a sign-out.
    this.pageNavigations.pipe(take(1)).subscribe(() => {
      if (this.identityProvider.consumeUnfinishedSignOut()) this.showSignedOutMessage(true);
    });
    this.removeStoredToken(storedToken);
  }

  /** Whether the person comes back from a sign-out at the identity provider. He hears of it. */
  completeSignOut(): boolean {
    const isSignedOut = this.identityProvider.completeSignOut();
    if (isSignedOut) this.showSignedOutMessage(false);
    return isSignedOut;
  }

  /**
   * The back office does not know the sign-in any more. The person hears of it and signs in again; then he finds the
   * page as he left it. Whoever steps back to it instead is asked once more; whoever goes elsewhere is signed out.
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

  /** Tells a visitor that this needs an account, and leads him there and back. */
  async askToSignIn() {
    await this.dialogs.showErrorCause(MUST_LOGIN);
    // he may have done so in another window
    if (!this.token) await this.openSignInPage();
  }

  /** Ends a sign-in at the provider that was left half-way; the person stays on the sign-in page. */
  UAEPassLogoutSiginPage() {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    this.identityProvider.signOutInHiddenPage(apiServer).subscribe();
  }

  /** Asks the back office for the app's token of a person whom the identity provider has named. */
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
