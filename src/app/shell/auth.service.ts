import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, catchError, filter, firstValueFrom, Observable, tap, throwError } from 'rxjs';
import { AccountOrContactInfo, AuthClient, AuthUaePassTokenRequest, TokenResult } from '../api/auth';
import { BrowserService } from '../device/browser.service';
import { environment, settings } from '../settings';
import { CommonService } from './common.service';
import { DialogService } from './dialog/dialog.service';
import { TranslateService } from '@ngx-translate/core';
import { UserRole } from './user-role';

export interface UserToken {
  accessToken: string;
  tokenType: string;
  expirationDate: Date;
}

const { root: providerRoot, clientId, portal, apiServer } = settings.identityProvider;
const LONGEST_TIMER = 2 ** 31 - 1;

/** Who is signed in. */
@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly authClient = inject(AuthClient);
  private readonly commonService = inject(CommonService);
  private readonly browser = inject(BrowserService);
  private readonly dialogs = inject(DialogService);
  private readonly translate = inject(TranslateService);

  readonly user = new BehaviorSubject<UserToken | null>(null);
  readonly contact = new BehaviorSubject<AccountOrContactInfo | null>(null);
  readonly isAuth = new BehaviorSubject(false);
  readonly loggedInUserName = new BehaviorSubject<string | null>(null);
  isUaePass = false;

  private expiryTimer?: ReturnType<typeof setTimeout>;
  /** True while the account record of the signed-in user is on its way. */
  private readonly loadingContact = new BehaviorSubject(false);

  handleAuthentication(accessToken: string, tokenType: string, expiresIn: number | string, returnUrl?: string) {
    const lifetime = Number(expiresIn) * 1000;
    const token: UserToken = { accessToken, tokenType, expirationDate: new Date(Date.now() + lifetime) };
    this.user.next(token);
    this.isAuth.next(true);
    if (!this.isUaePass) this.autoLogout(lifetime);
    this.commonService.setLocalStorage(environment.velmoKey, JSON.stringify(token));
    this.setUserContactAndNavigate(returnUrl, 'login');
  }

  /** Restores a stored sign-in; what is stored in another form is removed. */
  autoLogin() {
    const stored = this.commonService.getLocalStorage(environment.velmoKey);
    if (stored === null) return;
    const token = readToken(stored);
    if (!token) return this.commonService.removeLocalStorageKey(environment.velmoKey);
    this.user.next(token);
    this.isAuth.next(true);
    this.setUserContact();
    this.autoLogout(token.expirationDate.getTime() - Date.now());
  }

  /** Signs out after a delay; a delay longer than a timer can hold is waited for in steps. */
  autoLogout(delay: number) {
    clearTimeout(this.expiryTimer);
    const step = Math.min(Math.max(delay, 0), LONGEST_TIMER);
    this.expiryTimer = setTimeout(() => (delay > step ? this.autoLogout(delay - step) : this.logout()), step);
  }

  logout() {
    this.user.next(null);
    this.contact.next(null);
    this.isAuth.next(false);
    this.commonService.removeLocalStorageKey(environment.velmoKey);
    this.commonService.removeLocalStorageKey(environment.velmoUser);
    clearTimeout(this.expiryTimer);
    this.UAEPassLogout();
    const keys = ['SuccessfullyLoggedOutTitle', 'SuccessfullyLoggedOutDetails'].map(
      (name) => `forms.notifications.submit.${name}`,
    );
    const [title, message] = keys.map((key) => this.translate.instant(key) as string);
    if (title !== keys[0] && message !== keys[1]) this.showDialog({ title, message });
  }

  /** Ends the sign-in at the identity provider too, out of sight, and returns to the home page. */
  UAEPassLogout() {
    this.endProviderSession(portal, () => {
      this.commonService.openNextPage('/home');
      this.endLoading();
    });
  }

  /** Ends a sign-in at the provider that was left half-way; the person stays on the sign-in page. */
  UAEPassLogoutSiginPage() {
    this.endProviderSession(apiServer);
  }

  private endProviderSession(returnTo: string, whenReturned?: () => void) {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    this.commonService.loadingChange.next(true);
    this.commonService.showLoader = true;
    const address = `${providerRoot}/idshub/logout?redirect_uri=${encodeURIComponent(returnTo)}`;
    const page = this.browser.open(address, { hidden: true });
    page.events.subscribe(({ type, url }) => {
      if (type === 'exit') this.endLoading();
      else if (type === 'loaderror') page.close();
      else if (url.startsWith(returnTo)) {
        page.close();
        whenReturned?.();
      }
    });
  }

  private endLoading() {
    this.commonService.showLoader = false;
    this.commonService.loadingChange.next(false);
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
      catchError(() => throwError(() => 'An unknown error occurred!')),
      tap((answer) => {
        this.isUaePass = true;
        if (answer?.access_Token)
          this.handleAuthentication(answer.access_Token, answer.token_Type ?? '', answer.expires_In ?? 0);
      }),
    );
  }

  getContactInfo(): Observable<AccountOrContactInfo | null> {
    return this.contact;
  }

  setUserContact() {
    this.setUserContactAndNavigate();
  }

  setUserContactAndNavigate(returnUrl?: string, mode?: 'login') {
    const token = this.user.value;
    this.loadingContact.next(true);
    this.authClient.getAccountOrContactInfo().subscribe({
      next: (account) => {
        // the answer belongs to whoever was signed in when it was asked for
        if (this.user.value !== token) return;
        if (account) {
          this.contact.next(account);
          if (mode === 'login') this.openAfterSignIn(returnUrl);
        }
        this.loadingContact.next(false);
      },
      error: () => this.loadingContact.next(false),
    });
  }

  private openAfterSignIn(returnUrl?: string) {
    if (returnUrl) this.commonService.openNextPage(returnUrl);
    else if (this.commonService.getLocalStorage('loggedInByUAEPASS') === null)
      this.commonService.openNextPage('/dashboard');
  }

  /** The account record, once it is no longer on its way. */
  async settledContact(): Promise<AccountOrContactInfo | null> {
    await firstValueFrom(this.loadingContact.pipe(filter((loading) => !loading)));
    return this.contact.value;
  }

  isAuthanticatedObservable(): Observable<boolean> {
    return this.isAuth.asObservable();
  }

  setLoggedInUser(name: string) {
    this.loggedInUserName.next(name);
  }

  /** Whether the account's role is among the given ones; an account without a role fits everywhere. */
  isRoleMatch(roles: readonly UserRole[] | undefined, account: AccountOrContactInfo | null): boolean {
    const role = account?.role?.value;
    return !role || !!roles?.some((code) => String(code) === String(role));
  }

  async showDialog(data: { title: string; message: string }) {
    if (await this.dialogs.isOpen()) return;
    await this.dialogs.open(data);
    this.commonService.openNextPage('/home');
    this.commonService.showLoader = false;
  }
}

function readToken(text: string): UserToken | null {
  try {
    const { accessToken, tokenType, expirationDate } = JSON.parse(text);
    const token = { accessToken, tokenType, expirationDate: new Date(expirationDate) };
    const complete = typeof accessToken === 'string' && accessToken && typeof tokenType === 'string';
    return complete && !Number.isNaN(token.expirationDate.getTime()) ? token : null;
  } catch {
    return null;
  }
}
