import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import {
  BehaviorSubject,
  catchError,
  defer,
  filter,
  finalize,
  firstValueFrom,
  fromEvent,
  merge,
  Observable,
  of,
  skip,
  Subject,
  take,
  takeUntil,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { AccountOrContactInfo, AuthClient, AuthUaePassTokenRequest, TokenResult } from '../../api/auth';
import { BrowserService } from '../../device/browser.service';
import { environment, settings } from '../../settings';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { HistoryService } from '../navigation/history.service';
import { UserRole } from './user-role';

export interface UserToken {
  accessToken: string;
  tokenType: string;
  expirationDate: Date;
}

const { root: providerRoot, clientId, portal, apiServer } = settings.identityProvider;
const MUST_LOGIN = 'forms.validations.mustLogin';
const LONGEST_TIMER = 2 ** 31 - 1;
/** How long the provider's page may take to end its sign-in. */
const PATIENCE = 8_000;
/** The pages on the way into an account. */
export const DOORS = /^\/(sign-in|sign-in-uaepass|authstate|register|forget-password)(?![\w-])/;

/** Who is signed in. */
@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly authClient = inject(AuthClient);
  private readonly commonService = inject(CommonService);
  private readonly browser = inject(BrowserService);
  private readonly dialogs = inject(DialogService);
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly history = inject(HistoryService);

  readonly user = new BehaviorSubject<UserToken | null>(null);
  readonly contact = new BehaviorSubject<AccountOrContactInfo | null>(null);
  readonly isAuth = new BehaviorSubject(false);
  readonly loggedInUserName = new BehaviorSubject<string | null>(null);
  isUaePass = false;

  /** The account record while it is on its way. */
  private reading?: Promise<AccountOrContactInfo | null>;
  private readonly readsAnew = new Subject<void>();
  /** True from the moment when the back office refuses the token until there is another one or none. */
  private lapsed = false;
  /** Somebody signs in before the last one has signed out. */
  private takesOver = false;

  constructor() {
    // a sign-in is behind whoever is signed in
    this.history.passes = (address) => !!this.token && address.startsWith('/sign-in');
    // another window of the app has signed out
    fromEvent<StorageEvent>(window, 'storage').subscribe(({ key, newValue }) => {
      if (this.user.value && newValue === null && (key === null || key === environment.velmoKey)) this.leave();
    });
  }

  /** The token that goes with every call. */
  get token(): UserToken | null {
    return this.lapsed ? null : this.user.value;
  }

  handleAuthentication(accessToken: string, tokenType: string, expiresIn: number | string, returnUrl?: string) {
    const lifetime = Number(expiresIn) * 1000;
    const token: UserToken = { accessToken, tokenType, expirationDate: new Date(Date.now() + lifetime) };
    this.takesOver ||= !!this.user.value;
    this.lapsed = false;
    this.user.next(token);
    this.isAuth.next(true);
    // whoever comes with his national identity says so himself
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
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

  /**
   * Signs out after a delay, unless somebody else has signed in or the back office has refused the token by then. A
   * delay longer than a timer can hold is waited for in steps.
   */
  autoLogout(delay: number) {
    const step = Math.min(Math.max(delay, 0), LONGEST_TIMER);
    timer(step)
      .pipe(takeUntil(this.user.pipe(skip(1))))
      .subscribe(() => {
        if (delay > step) this.autoLogout(delay - step);
        else if (this.token) this.logout();
      });
  }

  logout() {
    this.leave();
    this.UAEPassLogout();
  }

  /** Ends the sign-in and the session on this device, and leads home. */
  private async leave() {
    this.user.next(null);
    this.contact.next(null);
    this.isAuth.next(false);
    for (const key of [environment.velmoKey, environment.velmoUser, 'uaepassuserinfo', 'uaepassSource'])
      this.commonService.removeLocalStorageKey(key);
    this.lapsed = this.takesOver = false;
    this.commonService.endSession();
    this.history.restart();
    await Promise.all([this.dialogs.closeAll(), this.commonService.openNextPage('/home')]);
    const keys = ['SuccessfullyLoggedOutTitle', 'SuccessfullyLoggedOutDetails'].map(
      (name) => `forms.notifications.submit.${name}`,
    );
    const [title, message] = keys.map((key) => this.translate.instant(key) as string);
    if (title !== keys[0] && message !== keys[1]) this.showDialog({ title, message });
  }

  /**
   * The back office does not know the sign-in any more. The person hears of it and signs in again; then he finds the
   * page as he left it. Whoever steps back to it instead is asked once more; whoever goes elsewhere is signed out.
   */
  async renew() {
    if (this.lapsed) return;
    this.lapsed = true;
    this.commonService.endSends();
    const token = this.user.value;
    const elsewhere = this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd && !DOORS.test(event.url)),
    );
    const { depth } = this.history;
    await this.dialogs.explain(MUST_LOGIN);
    let goesOn: unknown;
    do {
      await this.leadToSignIn();
      await firstValueFrom(merge(this.user.pipe(skip(1)), elsewhere));
      if (this.user.value !== token) return;
      goesOn = this.history.depth <= depth && (await this.dialogs.explain(MUST_LOGIN, { confirm: true }));
    } while (goesOn);
    this.logout();
  }

  /** Tells a visitor that this needs an account, and leads him there and back. */
  async askToSignIn() {
    await this.dialogs.explain(MUST_LOGIN);
    await this.leadToSignIn();
  }

  private async leadToSignIn() {
    const url = String(this.router.getCurrentNavigation()?.initialUrl ?? this.router.url);
    if (!DOORS.test(url)) await this.commonService.openNextPage('/sign-in', { Source: url });
  }

  /** Ends the sign-in at the identity provider too, out of sight. */
  UAEPassLogout() {
    this.commonService.covered(this.endProviderSession(portal)).subscribe();
  }

  /** Ends a sign-in at the provider that was left half-way; the person stays on the sign-in page. */
  UAEPassLogoutSiginPage() {
    this.endProviderSession(apiServer).subscribe();
  }

  private endProviderSession(returnTo: string): Observable<unknown> {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    const address = `${providerRoot}/idshub/logout?redirect_uri=${encodeURIComponent(returnTo)}`;
    const page = this.browser.open(address, { hidden: true });
    return page.events.pipe(
      filter(({ type, url }) => type !== 'loadstart' || url.startsWith(returnTo)),
      take(1),
      takeUntil(timer(PATIENCE)),
      finalize(() => page.close()),
    );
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

  async setUserContactAndNavigate(returnUrl?: string, mode?: 'login') {
    const token = this.user.value;
    const former = this.contact.value;
    const read = () => (mode ? this.commonService.send(defer(() => this.readContact())) : this.readContact());
    let account = await read();
    if (mode !== 'login') return;
    // one lost answer makes nobody else of him
    if (this.takesOver && this.token) account ??= await read();
    if (!token || this.token !== token) return;
    const isAnother = this.takesOver && !(former && isSamePerson(former, account));
    this.takesOver = false;
    if (isAnother) {
      this.contact.next(account ?? null);
      this.history.restart();
    }
    await this.openAfterSignIn(returnUrl);
  }

  private readContact(): Promise<AccountOrContactInfo | null> {
    this.readsAnew.next();
    const answer = this.authClient.getAccountOrContactInfo().pipe(
      takeUntil(merge(this.readsAnew, this.user.pipe(skip(1)))),
      catchError(() => of(null)),
      tap((account) => account && this.contact.next(account)),
    );
    const reading: Promise<AccountOrContactInfo | null> = firstValueFrom(answer, { defaultValue: null }).then(
      (account) => {
        // whoever has waited for an older answer waits for the newest
        if (this.reading !== reading) return this.reading ?? this.contact.value;
        this.reading = undefined;
        return account;
      },
    );
    return (this.reading = reading);
  }

  /** Leads to where the person wanted to go; an address that the app does not know gives way to the dashboard. */
  private async openAfterSignIn(returnUrl?: string) {
    if (returnUrl) {
      const known = await this.history.returnTo(returnUrl).catch(() => false);
      if (known !== false && (this.router.url !== '/home' || returnUrl === '/home')) return;
    } else if (this.commonService.getLocalStorage('loggedInByUAEPASS') !== null) return;
    this.history.returnTo('/dashboard');
  }

  /** The account record; it is waited for while it is on its way, and asked for again when it could not be read. */
  async settledContact(): Promise<AccountOrContactInfo | null> {
    await this.reading;
    if (this.user.value && !this.contact.value) await (this.reading ?? this.readContact());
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
  }
}

const isSamePerson = (one: AccountOrContactInfo, other?: AccountOrContactInfo | null) =>
  !!one.emailAddress &&
  one.emailAddress === other?.emailAddress &&
  one.loggedInUser?.emailAddress === other?.loggedInUser?.emailAddress;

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
