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

/** Milliseconds after which a reload uses the known account if the back office does not respond. */
const RELOAD_TIMEOUT = 10_000;

export interface UserToken {
  accessToken: string;
  tokenType: string;
  expirationDate: Date;
}

/** Whether a new session belongs to the previous user. "cancelled" if the session has changed again meanwhile. */
export type UserComparison = 'sameUser' | 'otherUser' | 'cancelled';

/** Base class of the session: the token and account of the user, and the page that opens after the sign-in. */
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

  /** The latest API call for the account, until it responds. */
  private contactRequest?: Promise<AccountOrContactInfo | null>;
  private readonly contactReloads = new Subject<void>();
  /** Whether the back office has rejected the token. Reset by the next sign-in or sign-out. */
  protected isTokenRejected = false;
  /** Whether this session has replaced another one without a sign-out, so that the user may have changed. */
  private hasPreviousUser = false;
  /** Resolves when the app knows the user of a new session. Until then, `contact` may belong to the previous user. */
  private identification?: Promise<unknown>;

  constructor() {
    // The back button skips the sign-in page while the user is signed in.
    this.history.shouldSkip = (url) => !!this.token && url.startsWith('/sign-in');
    this.contact.subscribe((account) => this.unsavedForms.setAccountId(getAccountId(account)));
  }

  /** The access token for API calls. Null for visitors, and after the back office has rejected the token. */
  get token(): UserToken | null {
    return this.isTokenRejected ? null : this.user.value;
  }

  /** Sets the token of a new session. The account is loaded afterwards. */
  protected startSession(token: UserToken) {
    if (this.user.value) this.hasPreviousUser = true;
    this.isTokenRejected = false;
    this.user.next(token);
    this.unsavedForms.onSignIn();
    this.isAuth.next(true);
  }

  /** Removes the token and the account, so that the user is a visitor again. */
  protected clearSession() {
    this.unsavedForms.onSignOut();
    this.user.next(null);
    this.contact.next(null);
    this.isAuth.next(false);
    this.isTokenRejected = false;
    this.hasPreviousUser = false;
    this.identification = undefined;
  }

  /** Closes all dialogs and discards the cached pages of this tab. Unsaved forms stay available to their owners. */
  protected discardOpenPages() {
    this.commonService.onSessionEnd();
    this.history.discardCachedPages();
    return this.dialogs.closeAll();
  }

  getContactInfo(): Observable<AccountOrContactInfo | null> {
    return this.contact;
  }

  /** Reloads the account of a signed-in user. */
  setUserContact() {
    if (this.token) this.setUserContactAndNavigate();
  }

  /** Loads the account. After a sign-in (mode "login"), also opens the page with which the user continues. */
  async setUserContactAndNavigate(returnUrl?: string, mode?: 'login') {
    if (mode !== 'login') {
      await this.loadContact();
      return;
    }
    const previousId = getAccountId(this.contact.value);
    const userComparison = await this.identifyUser();
    if (userComparison === 'cancelled') return;
    // The return URL belongs to the previous user, so another user must not open it.
    const isOtherUser = previousId && previousId !== getAccountId(this.contact.value);
    if (isOtherUser) this.commonService.removeLocalStorageKey('uaepassSource');
    await this.navigateAfterSignIn(isOtherUser ? '' : returnUrl);
  }

  /**
   * Loads the account of a new session and compares it with the previous user. Discards the open pages of another user.
   */
  protected identifyUser(): Promise<UserComparison> {
    const identification = this.compareWithPreviousUser();
    this.identification = identification;
    return identification;
  }

  /** Loads the new account and compares it. If the API call fails, tries again until the user signs out instead. */
  private async compareWithPreviousUser(): Promise<UserComparison> {
    const token = this.user.value;
    const previousAccount = this.hasPreviousUser ? this.contact.value : null;
    const loadAccount = () => this.commonService.send(defer(() => this.loadContact()));
    let account = await loadAccount();
    let hasRetried = false;
    // Without the new account, the app cannot know whether the pages of the previous user may stay open.
    while (!account && previousAccount && this.token === token) {
      const shouldRetry = !hasRetried || (await this.dialogs.showErrorCause('generic-error.text', { confirm: true }));
      hasRetried = true;
      if (shouldRetry) account = await loadAccount();
      else if (this.token === token) this.logout({ isUserAction: false });
    }

    const isCancelled = !token || this.token !== token;
    if (isCancelled) return 'cancelled';
    const isOtherUser = this.hasPreviousUser && !isSameAccount(previousAccount, account);
    this.hasPreviousUser = false;
    if (!isOtherUser) return 'sameUser';
    this.contact.next(account ?? null);
    await this.discardOpenPages();
    return 'otherUser';
  }

  abstract logout(options: { isUserAction: boolean }): void;

  /** Loads the account. Cancels earlier calls, whose promises then resolve with the response of the latest call. */
  private loadContact(): Promise<AccountOrContactInfo | null> {
    this.contactReloads.next();
    const response = this.authClient.getAccountOrContactInfo().pipe(
      takeUntil(merge(this.contactReloads, this.user.pipe(skip(1)))),
      catchError(() => of(null)),
      tap((account) => {
        if (account) this.contact.next(account);
      }),
    );
    const request: Promise<AccountOrContactInfo | null> = firstValueFrom(response, { defaultValue: null }).then(
      (account) => {
        const isLatestRequest = this.contactRequest === request;
        if (!isLatestRequest) return this.contactRequest ?? this.contact.value;
        this.contactRequest = undefined;
        return account;
      },
    );
    this.contactRequest = request;
    return request;
  }

  /**
   * Opens the page with which the user continues: the form from which they have signed in, the requested page, their
   * latest unsaved form, or else the dashboard. The dashboard follows the return URL that is stored for the national
   * digital identity.
   */
  private async navigateAfterSignIn(returnUrl?: string) {
    const requestedUrl = returnUrl ?? this.commonService.getLocalStorage('uaepassSource');
    const formUrl = await this.unsavedForms.resumeFormAfterSignIn(requestedUrl);
    const fallbackUrl = requestedUrl ? returnUrl : this.unsavedForms.latestFormUrl;
    const targetUrl = formUrl ?? fallbackUrl;
    const isOnSignInPage = SIGN_IN_PAGES.test(this.router.url);
    // After a registration, the user may have opened another page before the sign-in is complete.
    if (!targetUrl && !isOnSignInPage) {
      this.commonService.openNextPage('/dashboard');
      return;
    }
    // The user continues with the form, so the dashboard must not open the requested page later.
    if (formUrl) this.commonService.removeLocalStorageKey('uaepassSource');
    const isTargetOpen = !!targetUrl && (await this.openTargetPage(targetUrl));
    if (!isTargetOpen) this.history.returnTo('/dashboard');
  }

  /**
   * Opens a page after the sign-in. Returns false if a guard rejects it, or if the URL is unknown and has led to
   * "/home".
   */
  private async openTargetPage(url: string): Promise<boolean> {
    // Does not go back if another user has an unsaved form with this URL, because the previous page may be that form.
    const navigation = this.unsavedForms.hasFormOfOtherUser(url)
      ? this.history.replacePage(url, REUSE_PAGE)
      : this.history.returnTo(url);
    const isOpened = await navigation.catch(() => false);
    const isUnknownUrl = this.router.url === '/home' && url !== '/home';
    return isOpened !== false && !isUnknownUrl;
  }

  /** Opens the sign-in page, which then returns to the visible page. */
  protected async openSignInPage() {
    const url = String(this.router.getCurrentNavigation()?.initialUrl ?? this.router.url);
    if (!SIGN_IN_PAGES.test(url)) await this.commonService.openNextPage('/sign-in', { Source: url });
  }

  /** Returns the account. Waits for a running API call, and loads the account again if that call has failed. */
  async waitForContact(): Promise<AccountOrContactInfo | null> {
    await this.identification;
    if (!this.contact.value) await this.contactRequest;
    if (this.user.value && !this.contact.value) await (this.contactRequest ?? this.loadContact());
    return this.contact.value;
  }

  /**
   * Reloads the account and returns it. Returns the known account after an error or a timeout, and null if the user has
   * to sign in again.
   */
  async reloadContact(): Promise<AccountOrContactInfo | null> {
    await this.identification;
    const { token } = this;
    if (!token) return null;
    const reload = this.loadContact();
    const hasLastContact = !!this.contact.value;
    if (hasLastContact) {
      const timeout = new Promise((resolve) => setTimeout(resolve, RELOAD_TIMEOUT));
      await Promise.race([reload, timeout]);
    } else {
      await reload;
    }
    const isSameSession = token === this.token;
    return isSameSession ? this.contact.value : null;
  }

  isAuthanticatedObservable(): Observable<boolean> {
    return this.isAuth.asObservable();
  }

  setLoggedInUser(name: string) {
    this.loggedInUserName.next(name);
  }

  /** Whether the account has one of the given roles. Always true for an account without a role. */
  isRoleMatch(roles: readonly UserRole[] | undefined, account: AccountOrContactInfo | null): boolean {
    const accountRole = String(account?.role?.value ?? '');
    if (!accountRole) return true;
    return !!roles?.some((role) => String(role) === accountRole);
  }
}

/** Returns an ID from the e-mail addresses of the account and of the person who has signed in. */
function getAccountId(account?: AccountOrContactInfo | null): string | undefined {
  if (!account?.emailAddress) return undefined;
  return `${account.emailAddress} ${account.loggedInUser?.emailAddress}`;
}

function isSameAccount(account?: AccountOrContactInfo | null, other?: AccountOrContactInfo | null): boolean {
  const accountId = getAccountId(account);
  return !!accountId && accountId === getAccountId(other);
}
