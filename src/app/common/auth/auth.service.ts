import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import {
  BehaviorSubject,
  catchError,
  defer,
  filter,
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
  timer,
} from 'rxjs';
import { AccountOrContactInfo, AuthClient, AuthUaePassTokenRequest, TokenResult } from '../../api/auth';
import { environment, settings } from '../../settings';
import { CommonService } from '../common.service';
import { DialogData, DialogResult } from '../dialog/dialog-data';
import { DialogService } from '../dialog/dialog.service';
import { BegunForms } from '../navigation/begun-forms';
import { HistoryService } from '../navigation/history.service';
import { endActivity, isAbsent } from './inactivity';
import { ProviderSession } from './provider-session';
import { UserRole } from './user-role';

export interface UserToken {
  accessToken: string;
  tokenType: string;
  expirationDate: Date;
}

const { clientId, apiServer } = settings.identityProvider;
const MUST_LOGIN = 'forms.validations.mustLogin';
/** Where a sign-in that has run out leaves its end behind, by which the other windows know it. */
const RUN_OUT = 'runOut';
const LONGEST_TIMER = 2 ** 31 - 1;
/** The pages on the way into an account. */
export const DOORS = /^\/(sign-in|sign-in-uaepass|authstate|register|forget-password)(?![\w-])/;

/** Who is signed in. */
@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly authClient = inject(AuthClient);
  private readonly commonService = inject(CommonService);
  private readonly provider = inject(ProviderSession);
  private readonly dialogs = inject(DialogService);
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly history = inject(HistoryService);
  private readonly begunForms = inject(BegunForms);
  private readonly pages = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));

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
  /** Somebody has signed in before the last one has signed out, and may be somebody else. */
  private hasFormer = false;

  constructor() {
    // a sign-in is behind whoever is signed in
    this.history.passes = (address) => !!this.token && address.startsWith('/sign-in');
    this.history.person = () => personOf(this.contact.value);
    // a window that sleeps hears nothing of the others
    merge(
      fromEvent<StorageEvent>(window, 'storage').pipe(
        filter(({ key }) => !key || [environment.velmoKey, RUN_OUT].includes(key)),
      ),
      fromEvent(document, 'visibilitychange'),
    ).subscribe(() => this.follow());
  }

  /** The token that goes with every call. */
  get token(): UserToken | null {
    return this.lapsed ? null : this.user.value;
  }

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

  private begin(token: UserToken) {
    this.hasFormer ||= !!this.user.value;
    this.lapsed = false;
    this.user.next(token);
    this.isAuth.next(true);
  }

  /** Restores a stored sign-in; one that is outdated, or stored in another form, is removed without a word. */
  autoLogin() {
    const { stored } = this;
    if (!stored || stored.expirationDate.getTime() <= Date.now()) {
      if (stored && this.provider.isLeft) this.provider.end(false);
      // the first page tells whether the person comes from a sign-out at the identity provider
      this.pages.pipe(take(1)).subscribe(() => this.provider.takeFailure() && this.tellEnd(true));
      return this.discard(stored);
    }
    this.restore(stored);
    this.setUserContact();
  }

  /** Removes the sign-in that all windows share. What they have open stays where it has only run out. */
  private discard(outdated: UserToken | null) {
    if (outdated) this.commonService.setLocalStorage(RUN_OUT, endOf(outdated));
    this.commonService.removeLocalStorageKey(environment.velmoKey);
  }

  private restore(token: UserToken) {
    this.begin(token);
    this.autoLogout(token.expirationDate.getTime() - Date.now());
  }

  /** The sign-in that all windows of the app share. */
  private get stored(): UserToken | null {
    return readToken(this.commonService.getLocalStorage(environment.velmoKey) ?? '');
  }

  /** Whether all windows have the sign-in of this one, or none. */
  private get isShared(): boolean {
    return this.stored?.accessToken === this.user.value?.accessToken;
  }

  /**
   * What another window has done holds here too, be it that this one has slept meanwhile:
   *
   * - Somebody has signed in there: he is signed in here. What is open stays his, and ends for anybody else.
   * - The person has signed out, or emptied the storage: he is signed out here, and what is open ends.
   * - The sign-in has run out, or was refused, and he has let it go: here he can still renew it, and what is open stays.
   *
   * Answers whether the sign-in of this window is another one now, or none.
   */
  private follow(): boolean {
    const { stored, user } = this;
    if (this.isShared) return false;
    if (stored) this.adopt(stored);
    else if (this.commonService.getLocalStorage(RUN_OUT) === endOf(user.value)) return false;
    else this.leave().then(() => this.tellEnd(this.provider.isLeft));
    return true;
  }

  private async adopt(token: UserToken) {
    const { lapsed, user } = this;
    const isVisitor = !user.value;
    this.restore(token);
    // a window that has just opened may hear of the sign-in before its first page is there
    if (!this.router.navigated) await firstValueFrom(this.pages);
    if (this.isAtSignIn || (lapsed && this.dialogs.explains)) await this.endSignIn();
    // on return from the sign-in a page asks again for what it was refused
    if (lapsed) await this.leadToSignIn();
    if (this.isAtSignIn) {
      const { Source } = this.router.parseUrl(this.router.url).queryParams;
      return this.setUserContactAndNavigate(Source || '/dashboard', 'login');
    }
    const whose = await this.identify();
    if (whose === 'another') await this.commonService.openNextPage('/home');
    // what is open to visitors may be closed to him
    else if (whose && isVisitor) await this.router.navigateByUrl(this.router.url);
  }

  private get isAtSignIn(): boolean {
    return /^\/sign-in(\?|$)/.test(this.router.url);
  }

  /** Whoever was asked to sign in, or has begun to, need not go on. */
  private endSignIn() {
    this.commonService.endSession();
    return this.dialogs.closeAll();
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
        else if (this.token && !this.follow()) this.giveUp();
      });
  }

  /** Ends what the person has open, in every window; without a sign-in, only in this one. */
  logout({ isPressed = true } = {}) {
    if (this.user.value) {
      if (isPressed && this.isShared) endActivity();
      this.commonService.removeLocalStorageKey(RUN_OUT);
    }
    this.end(isPressed);
  }

  /** Ends what he has open in this window only. */
  private giveUp() {
    if (this.isShared) this.discard(this.user.value);
    this.end(false);
  }

  private async end(isPressed: boolean) {
    const { isShared } = this;
    const home = this.leave();
    // a window opens in the press itself
    const isLeft = this.UAEPassLogout(isPressed);
    // with this the other windows ask whether the provider still knows him
    if (isShared) this.commonService.removeLocalStorageKey(environment.velmoKey);
    await home;
    this.tellEnd(await isLeft);
  }

  /** Ends the sign-in and the session of this window, and leads home. */
  private async leave() {
    const ended = this.endSession();
    for (const key of [environment.velmoUser, 'uaepassuserinfo', 'uaepassSource'])
      this.commonService.removeLocalStorageKey(key);
    this.user.next(null);
    this.contact.next(null);
    this.isAuth.next(false);
    this.lapsed = this.hasFormer = false;
    await Promise.all([ended, this.commonService.openNextPage('/home')]);
  }

  /** Tells that the person is signed out. Where the identity provider may still know him, he can end that too. */
  private async tellEnd(isLeft: boolean) {
    if (this.user.value) return;
    const keys = [
      'forms.notifications.submit.SuccessfullyLoggedOutTitle',
      isLeft ? 'uaepass.message.may-be-left' : 'forms.notifications.submit.SuccessfullyLoggedOutDetails',
    ];
    const [title, message] = keys.map((key) => this.translate.instant(key) as string);
    if (title === keys[0] || message === keys[1]) return;
    // he may sign in again in another window
    const returns = this.user.pipe(skip(1), take(1)).subscribe(() => this.dialogs.closeAll());
    const answer = await this.showDialog({ title, message, confirm: isLeft });
    returns.unsubscribe();
    if (isLeft && answer) this.tellEnd(await this.provider.endInSight());
  }

  /** Whether the person comes back from a sign-out at the identity provider. He hears of it. */
  isBackFromSignOut(): boolean {
    const isBack = this.provider.comeBack();
    if (isBack) this.tellEnd(false);
    return isBack;
  }

  /**
   * Gives up everything that the person has opened or begun. Whoever was only called away, or whose sign-in has run out,
   * finds his entries again.
   */
  private endSession() {
    const { value } = this.user;
    const hasRunOut = !!value && value.expirationDate.getTime() <= Date.now();
    this.commonService.endSession();
    this.history.restart(hasRunOut || isAbsent());
    return this.dialogs.closeAll();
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
    const elsewhere = this.pages.pipe(filter(({ url }) => !DOORS.test(url)));
    const { depth } = this.history;
    await this.dialogs.explain(MUST_LOGIN);
    let goesOn: unknown;
    do {
      await this.leadToSignIn();
      await firstValueFrom(merge(this.user.pipe(skip(1)), elsewhere));
      if (this.user.value !== token) return;
      goesOn = this.history.depth <= depth && (await this.dialogs.explain(MUST_LOGIN, { confirm: true }));
    } while (goesOn);
    this.giveUp();
  }

  /** Tells a visitor that this needs an account, and leads him there and back. */
  async askToSignIn() {
    await this.dialogs.explain(MUST_LOGIN);
    // he may have done so in another window
    if (!this.token) await this.leadToSignIn();
  }

  private async leadToSignIn() {
    const url = String(this.router.getCurrentNavigation()?.initialUrl ?? this.router.url);
    if (!DOORS.test(url)) await this.commonService.openNextPage('/sign-in', { Source: url });
  }

  /** Ends the sign-in at the identity provider too. Answers whether it may have been left. */
  UAEPassLogout(isPressed = false): Promise<boolean> {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    return this.provider.end(isPressed);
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

  getContactInfo(): Observable<AccountOrContactInfo | null> {
    return this.contact;
  }

  /** Reads the account anew; a visitor has none. */
  setUserContact() {
    if (this.token) this.setUserContactAndNavigate();
  }

  async setUserContactAndNavigate(returnUrl?: string, mode?: 'login') {
    if (mode !== 'login') await this.readContact();
    else if (await this.identify()) await this.openAfterSignIn(returnUrl);
  }

  /** Whose sign-in is this? Until that is known nobody goes on; what somebody else has left ends. */
  private async identify(): Promise<'the same' | 'another' | undefined> {
    const token = this.user.value;
    const former = this.hasFormer ? this.contact.value : null;
    const read = () => this.commonService.send(defer(() => this.readContact()));
    let account = await read();
    // lost answers make nobody else of him; only the first one is no matter
    for (let tells = false; !account && former && this.token === token; tells = true) {
      const goesOn = !tells || (await this.dialogs.explain('generic-error.text', { confirm: true }));
      if (goesOn) account = await read();
      else if (this.token === token) this.logout();
    }
    if (!token || this.token !== token) return undefined;
    const isAnother = this.hasFormer && !(personOf(former) && personOf(former) === personOf(account));
    this.hasFormer = false;
    if (!isAnother) return 'the same';
    this.contact.next(account ?? null);
    await this.endSession();
    return 'another';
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
    const role = String(account?.role?.value ?? '');
    return !role || !!roles?.some((code) => String(code) === role);
  }

  async showDialog(data: DialogData): Promise<DialogResult> {
    if (await this.dialogs.isOpen()) return undefined;
    const answer = await this.dialogs.open(data);
    const waiting = !this.user.value && this.begunForms.newest;
    if (waiting) this.commonService.openNextPage('/sign-in', { Source: waiting });
    else this.commonService.openNextPage('/home');
    return answer;
  }
}

/** What tells a person from others; nothing for an account that does not name one. */
const personOf = (account?: AccountOrContactInfo | null) =>
  (account?.emailAddress && `${account.emailAddress} ${account.loggedInUser?.emailAddress}`) || undefined;

const endOf = (token: UserToken | null) => String(Number(token?.expirationDate));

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
