import { inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import {
  BehaviorSubject,
  catchError,
  defer,
  filter,
  firstValueFrom,
  merge,
  Observable,
  of,
  skip,
  Subject,
  takeUntil,
  tap,
} from 'rxjs';
import { AccountOrContactInfo, AuthClient } from '../../api/auth';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { UnsavedForms } from '../navigation/unsaved-forms';
import { HistoryService, REUSE_PAGE, SIGN_IN_PAGES } from '../navigation/history.service';
import { UserRole } from './user-role';

/** Nobody waits longer to hear what he mostly knows. */
const RELOAD_TIMEOUT = 10_000;

export interface UserToken {
  accessToken: string;
  tokenType: string;
  expirationDate: Date;
}

/** Who is signed in, as far as the back office tells, and where he goes on. */
export abstract class UserSession {
  protected readonly authClient = inject(AuthClient);
  protected readonly commonService = inject(CommonService);
  protected readonly dialogs = inject(DialogService);
  protected readonly history = inject(HistoryService);
  protected readonly unsavedForms = inject(UnsavedForms);
  protected readonly router = inject(Router);
  protected readonly pageNavigations = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
  protected readonly navigationsOutsideSignIn = this.pageNavigations.pipe(
    filter(({ url }) => !SIGN_IN_PAGES.test(url)),
  );

  readonly user = new BehaviorSubject<UserToken | null>(null);
  readonly contact = new BehaviorSubject<AccountOrContactInfo | null>(null);
  readonly isAuth = new BehaviorSubject(false);
  readonly loggedInUserName = new BehaviorSubject<string | null>(null);

  /** The account record while it is on its way. */
  private contactRequest?: Promise<AccountOrContactInfo | null>;
  private readonly contactReloads = new Subject<void>();
  /** True from the moment when the back office refuses the token until there is another one or none. */
  protected isTokenRejected = false;
  /** Somebody has signed in before the last one has signed out, and may be somebody else. */
  private hasPreviousUser = false;
  /** Until this ends, the account record may be that of somebody else. */
  private identification?: Promise<unknown>;

  constructor() {
    // a sign-in is behind whoever is signed in
    this.history.shouldSkip = (address) => !!this.token && address.startsWith('/sign-in');
    this.contact.subscribe((account) => this.unsavedForms.setAccountId(getAccountId(account)));
  }

  /** The token that goes with every call. */
  get token(): UserToken | null {
    return this.isTokenRejected ? null : this.user.value;
  }

  protected startSession(token: UserToken) {
    this.hasPreviousUser ||= !!this.user.value;
    this.isTokenRejected = false;
    this.user.next(token);
    this.unsavedForms.onSignIn();
    this.isAuth.next(true);
  }

  /** Forgets who was signed in. */
  protected clearSession() {
    this.unsavedForms.onSignOut();
    this.user.next(null);
    this.contact.next(null);
    this.isAuth.next(false);
    this.isTokenRejected = this.hasPreviousUser = false;
    this.identification = undefined;
  }

  /** Gives up everything that the person has opened in this window. What he has begun waits there for him. */
  protected discardOpenPages() {
    this.commonService.onSessionEnd();
    this.history.discardCachedPages();
    return this.dialogs.closeAll();
  }

  getContactInfo(): Observable<AccountOrContactInfo | null> {
    return this.contact;
  }

  /** Reads the account anew; a visitor has none. */
  setUserContact() {
    if (this.token) this.setUserContactAndNavigate();
  }

  async setUserContactAndNavigate(returnUrl?: string, mode?: 'login') {
    if (mode !== 'login') return void (await this.loadContact());
    const previousId = getAccountId(this.contact.value);
    if (!(await this.identifyUser())) return;
    // where the last one was asked to sign in is his page
    const isOtherUser = previousId && previousId !== getAccountId(this.contact.value);
    if (isOtherUser) this.commonService.removeLocalStorageKey('uaepassSource');
    await this.navigateAfterSignIn(isOtherUser ? '' : returnUrl);
  }

  /** Whose sign-in is this? Until that is known nobody goes on; what somebody else has left ends. */
  protected identifyUser() {
    return (this.identification = this.compareUsers());
  }

  private async compareUsers(): Promise<'the same' | 'another' | undefined> {
    const token = this.user.value;
    const previousAccount = this.hasPreviousUser ? this.contact.value : null;
    const loadAccount = () => this.commonService.send(defer(() => this.loadContact()));
    let account = await loadAccount();
    // lost answers make nobody else of him; only the first one is no matter
    for (let shouldShowError = false; !account && previousAccount && this.token === token; shouldShowError = true) {
      const shouldRetry =
        !shouldShowError || (await this.dialogs.showErrorCause('generic-error.text', { confirm: true }));
      if (shouldRetry) account = await loadAccount();
      else if (this.token === token) this.logout({ isUserAction: false });
    }
    if (!token || this.token !== token) return undefined;
    const isOtherUser =
      this.hasPreviousUser &&
      !(getAccountId(previousAccount) && getAccountId(previousAccount) === getAccountId(account));
    this.hasPreviousUser = false;
    if (!isOtherUser) return 'the same';
    this.contact.next(account ?? null);
    await this.discardOpenPages();
    return 'another';
  }

  abstract logout(how: { isUserAction: boolean }): void;

  private loadContact(): Promise<AccountOrContactInfo | null> {
    this.contactReloads.next();
    const response = this.authClient.getAccountOrContactInfo().pipe(
      takeUntil(merge(this.contactReloads, this.user.pipe(skip(1)))),
      catchError(() => of(null)),
      tap((account) => account && this.contact.next(account)),
    );
    const request: Promise<AccountOrContactInfo | null> = firstValueFrom(response, { defaultValue: null }).then(
      (account) => {
        // whoever has waited for an older answer waits for the newest
        if (this.contactRequest !== request) return this.contactRequest ?? this.contact.value;
        this.contactRequest = undefined;
        return account;
      },
    );
    return (this.contactRequest = request);
  }

  /**
   * Leads to where the person wanted to go, else to what waits for him; an address that the app does not know gives way to the
   * dashboard. That leads on to what he wanted before the national identity has taken over.
   */
  private async navigateAfterSignIn(returnUrl?: string) {
    const requestedUrl = returnUrl ?? this.commonService.getLocalStorage('uaepassSource');
    const formUrl = await this.unsavedForms.resumeAfterSignIn(requestedUrl);
    const targetUrl = formUrl ?? (requestedUrl ? returnUrl : this.unsavedForms.latestUrl);
    // whoever has just registered looks around until he is signed in
    if (!targetUrl && !SIGN_IN_PAGES.test(this.router.url)) return void this.commonService.openNextPage('/dashboard');
    // where he goes on in his form, the dashboard leads nowhere else; another window may still want to know
    if (formUrl) this.commonService.removeLocalStorageKey('uaepassSource');
    if (targetUrl) {
      // what somebody else has left there stays one step back
      const navigation = this.unsavedForms.hasFormOfOtherUser(targetUrl)
        ? this.history.replacePage(targetUrl, REUSE_PAGE)
        : this.history.returnTo(targetUrl);
      const isOpened = await navigation.catch(() => false);
      if (isOpened !== false && (this.router.url !== '/home' || targetUrl === '/home')) return;
    }
    this.history.returnTo('/dashboard');
  }

  /** Leads to the sign-in, and from there back to the page on show. */
  protected async openSignInPage() {
    const url = String(this.router.getCurrentNavigation()?.initialUrl ?? this.router.url);
    if (!SIGN_IN_PAGES.test(url)) await this.commonService.openNextPage('/sign-in', { Source: url });
  }

  /** The account record. The first one is waited for while it is on its way, and asked for again when it could not be read. */
  async waitForContact(): Promise<AccountOrContactInfo | null> {
    await this.identification;
    if (!this.contact.value) await this.contactRequest;
    if (this.user.value && !this.contact.value) await (this.contactRequest ?? this.loadContact());
    return this.contact.value;
  }

  /**
   * The account record as it is now. Where that does not come, or not soon, the last one serves; there is none for whoever has
   * to sign in again.
   */
  async reloadContact(): Promise<AccountOrContactInfo | null> {
    await this.identification;
    const { token } = this;
    const reload = token && this.loadContact();
    const hasContact = !!this.contact.value;
    await (hasContact ? Promise.race([reload, new Promise((end) => setTimeout(end, RELOAD_TIMEOUT))]) : reload);
    return token && token === this.token ? this.contact.value : null;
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
}

/** What tells a person from others; nothing for an account that does not name one. */
const getAccountId = (account?: AccountOrContactInfo | null) =>
  (account?.emailAddress && `${account.emailAddress} ${account.loggedInUser?.emailAddress}`) || undefined;
