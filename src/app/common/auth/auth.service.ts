import { Injectable } from '@angular/core';
import { firstValueFrom, merge, Observable, skip, take, tap } from 'rxjs';
import { AuthUaePassTokenRequest, TokenResult } from '../../api/auth';
import { environment, settings } from '../../settings';
import { SharedSignIn } from './shared-sign-in';
import { UserToken } from './signed-in-person';

const { clientId, apiServer } = settings.identityProvider;
const MUST_LOGIN = 'forms.validations.mustLogin';

/** Signs people in: anew, at the start of the app, and again where the back office does not know them any more. */
@Injectable({ providedIn: 'root' })
export class AuthService extends SharedSignIn {
  isUaePass = false;

  handleAuthentication(accessToken: string, tokenType: string, expiresIn: number | string, returnUrl?: string) {
    const lifetime = Number(expiresIn) * 1000;
    const token: UserToken = { accessToken, tokenType, expirationDate: new Date(Date.now() + lifetime) };
    this.begin(token);
    // whoever comes with his national identity says so himself
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    if (!this.isUaePass) this.autoLogout(lifetime);
    this.commonService.setLocalStorage(environment.velmoKey, JSON.stringify(token));
    this.setUserContactAndNavigate(returnUrl, 'login');
  }

  /** Restores a stored sign-in; one that is outdated, or stored in another form, is removed without a word. */
  autoLogin() {
    const { stored } = this;
    if (!stored || stored.expirationDate.getTime() <= Date.now()) {
      if (stored && this.provider.isLeft) this.provider.end(false);
      // the first page tells whether the person comes from a sign-out at the identity provider
      this.pages.pipe(take(1)).subscribe(() => this.provider.takeFailure() && this.tellSignedOut(true));
      return this.removeStored(stored);
    }
    this.restore(stored);
    this.setUserContact();
  }

  /** Whether the person comes back from a sign-out at the identity provider. He hears of it. */
  isBackFromSignOut(): boolean {
    const isBack = this.provider.comeBack();
    if (isBack) this.tellSignedOut(false);
    return isBack;
  }

  /**
   * The back office does not know the sign-in any more. The person hears of it and signs in again; then he finds the
   * page as he left it. Whoever steps back to it instead is asked once more; whoever goes elsewhere is signed out.
   */
  async renew() {
    if (this.lapsed) return;
    this.lapsed = true;
    this.commonService.endSends();
    if (this.follow()) return;
    const token = this.user.value;
    const { depth } = this.history;
    await this.dialogs.explain(MUST_LOGIN);
    let goesOn: unknown;
    do {
      await this.leadToSignIn();
      await firstValueFrom(merge(this.user.pipe(skip(1)), this.pagesElsewhere));
      if (this.user.value !== token) return;
      goesOn = this.history.depth <= depth && (await this.dialogs.explain(MUST_LOGIN, { confirm: true }));
    } while (goesOn);
    this.logoutHere();
  }

  /** Tells a visitor that this needs an account, and leads him there and back. */
  async askToSignIn() {
    await this.dialogs.explain(MUST_LOGIN);
    // he may have done so in another window
    if (!this.token) await this.leadToSignIn();
  }

  /** Ends a sign-in at the provider that was left half-way; the person stays on the sign-in page. */
  UAEPassLogoutSiginPage() {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    this.provider.endHidden(apiServer).subscribe();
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
      tap((answer) => {
        this.isUaePass = true;
        if (answer?.access_Token)
          this.handleAuthentication(answer.access_Token, answer.token_Type ?? '', answer.expires_In ?? 0);
      }),
    );
  }
}
