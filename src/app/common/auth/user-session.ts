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
import { Drafts } from '../navigation/drafts';
import { UnsavedForms } from '../navigation/unsaved-forms';
import { HistoryService, REUSE_PAGE, SIGN_IN_PAGES } from '../navigation/history.service';
import { UserRole } from './user-role';

/** Milliseconds after which the app stops waiting for a reload of the account and uses the known account. */
const RELOAD_TIMEOUT = 10_000;

export interface UserToken {
  accessToken: string;
  tokenType: string;
  expirationDate: Date;
}

/** Whether the user of a new session is the previous user. "cancelled" if the session has changed during the check. */
export type UserComparison = 'sameUser' | 'otherUser' | 'cancelled';

/** Base class of `AuthService` that stores the access token and the account of the user. */
export abstract class UserSession {
  protected readonly authClient = inject(AuthClient);
  protected readonly commonService = inject(CommonService);
  protected readonly dialogs = inject(DialogService);
  protected readonly history = inject(HistoryService);
  protected readonly unsavedForms = inject(UnsavedForms);
  private readonly drafts = inject(Drafts);
  protected readonly router = inject(Router);
  protected readonly pageNavigations = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
  protected readonly navigationsOutsideSignIn = this.pageNavigations.pipe(
    filter(({ url }) => !SIGN_IN_PAGES.test(url)),
  );

  readonly user = new BehaviorSubject<UserToken | null>(null);
  readonly contact = new BehaviorSubject<AccountOrContactInfo | null>(null);
  readonly isAuth = new BehaviorSubject(false);
  readonly loggedInUserName = new BehaviorSubject<string | null>(null);

  /** The running API call that loads the account, if any. */
  private contactRequest?: Promise<AccountOrContactInfo | null>;
  private readonly contactReloads = new Subject<void>();
  /** Whether the back office has rejected the access token of the current session. */
  protected isTokenRejected = false;
  /** Whether a new session has replaced an active session, so that the user may be another person. */
  private hasPreviousUser = false;
  /** Resolves when the app has loaded the account of a new session. */
  private identification?: Promise<unknown>;

  constructor() {
    // While the user is signed in, the back button skips the sign-in page.
    this.history.shouldSkip = (url) => !!this.token && url.startsWith('/sign-in');
    this.contact.subscribe((account) => {
      this.unsavedForms.setCurrentAccountId(getAccountId(account));
      this.drafts.accountId = getAccountId(account);
    });
  }

  /** The access token for API calls. Null for visitors, and after the back office has rejected the token. */
  get token(): UserToken | null {
    return this.isTokenRejected ? null : this.user.value;
  }

  /** Starts a session with an access token, but does not load the account. */
  protected startSession(token: UserToken) {
    if (this.user.value) this.hasPreviousUser = true;
    this.isTokenRejected = false;
    this.user.next(token);
    this.unsavedForms.switchCurrentUserToAccount();
    this.isAuth.next(true);
  }

  /** Removes the token and the account of the user. */
  protected clearSession() {
    this.unsavedForms.switchCurrentUserToVisitor();
    this.user.next(null);
    this.contact.next(null);
    this.isAuth.next(false);
    this.isTokenRejected = false;
    this.hasPreviousUser = false;
    this.identification = undefined;
  }

  /** Closes all dialogs, and removes all cached pages without an unsaved form. */
  protected closeDialogsAndDiscardCachedPages() {
    this.commonService.cancelApiCallsAndCloseMenu();
    this.history.discardCachedPages();
    return this.dialogs.closeAllDialogs();
  }

  getContactInfo(): Observable<AccountOrContactInfo | null> {
    return this.contact;
  }

  setUserContact() {
    if (this.token) this.setUserContactAndNavigate();
  }

  /** Loads the account. In the mode "login", also opens the next page after the sign-in. */
  async setUserContactAndNavigate(returnUrl?: string, mode?: 'login') {
    if (mode !== 'login') {
      await this.loadAccount();
      return;
    }
    const previousAccountId = getAccountId(this.contact.value);
    const userComparison = await this.identifyUserOfNewSession();
    if (userComparison === 'cancelled') return;
    // The app must not open the return URL of the previous user for another user.
    const isOtherUser = previousAccountId && previousAccountId !== getAccountId(this.contact.value);
    if (isOtherUser) this.commonService.removeLocalStorageKey('uaepassSource');
    await this.navigateAfterSignIn(isOtherUser ? '' : returnUrl);
  }

  /**
   * Loads the account of a new session and checks whether it belongs to the previous user. If not, closes the pages of
   * the previous user.
   */
  protected identifyUserOfNewSession(): Promise<UserComparison> {
    const identification = this.loadAccountAndDetectUserChange();
    this.identification = identification;
    return identification;
  }

  /**
   * Loads the account of a new session and compares it with the previous account. If the API call keeps failing, the
   * user can try again or sign out.
   */
  private async loadAccountAndDetectUserChange(): Promise<UserComparison> {
    const token = this.user.value;
    const previousAccount = this.hasPreviousUser ? this.contact.value : null;
    const loadNewAccount = () => this.commonService.send(defer(() => this.loadAccount()));
    let account = await loadNewAccount();
    // Without the new account, the app does not know whether the pages of the previous user may stay open.
    const mustLoadAgain = () => !account && !!previousAccount && this.token === token;
    if (mustLoadAgain()) account = await loadNewAccount();
    while (mustLoadAgain()) {
      const shouldRetry = await this.dialogs.showErrorCause('generic-error.text', { confirm: true });
      if (shouldRetry) account = await loadNewAccount();
      else if (this.token === token) this.logout({ isUserAction: false });
    }

    const isCancelled = !token || this.token !== token;
    if (isCancelled) return 'cancelled';
    const isOtherUser = this.hasPreviousUser && !isSameAccount(previousAccount, account);
    this.hasPreviousUser = false;
    if (!isOtherUser) return 'sameUser';
    this.contact.next(account ?? null);
    await this.closeDialogsAndDiscardCachedPages();
    return 'otherUser';
  }

  abstract logout(options: { isUserAction: boolean }): void;

  /**
   * Loads the account of the user. If an earlier API call is still running, cancels it and returns the new response to
   * its caller, too.
   */
  private loadAccount(): Promise<AccountOrContactInfo | null> {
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

  /** Opens the next page after the sign-in: an unsaved form, the return URL or the dashboard. */
  private async navigateAfterSignIn(returnUrl?: string) {
    const requestedUrl = returnUrl ?? this.commonService.getLocalStorage('uaepassSource');
    const formUrl = await this.unsavedForms.resumeFormAfterSignIn(requestedUrl);
    // If only the browser storage contains the return URL, the dashboard opens this URL.
    const fallbackUrl = requestedUrl ? returnUrl : this.unsavedForms.latestUnsavedFormUrl;
    const targetUrl = formUrl ?? fallbackUrl;
    const isOnSignInPage = SIGN_IN_PAGES.test(this.router.url);
    // The sign-in after a registration takes a moment, so the user may already have opened another page.
    if (!targetUrl && !isOnSignInPage) {
      this.commonService.openNextPage('/dashboard');
      return;
    }
    // Removes the stored return URL, because the dashboard would open it later.
    if (formUrl) this.commonService.removeLocalStorageKey('uaepassSource');
    const isTargetOpen = !!targetUrl && (await this.openPageAfterSignIn(targetUrl));
    if (!isTargetOpen) this.history.returnToPage('/dashboard');
  }

  /** Opens a page after the sign-in. Returns false if a route guard rejects the page or if the URL is unknown. */
  private async openPageAfterSignIn(url: string): Promise<boolean> {
    // The previous page may contain the unsaved form of another user, so the app must not navigate back to that page.
    const navigation = this.unsavedForms.hasUnsavedFormOfOtherUser(url)
      ? this.history.replaceVisiblePage(url, REUSE_PAGE)
      : this.history.returnToPage(url);
    const isOpened = await navigation.catch(() => false);
    // The router redirects unknown URLs to "/home".
    const isUnknownUrl = this.router.url === '/home' && url !== '/home';
    return isOpened !== false && !isUnknownUrl;
  }

  /** Opens the sign-in page. After the sign-in, the app returns to the visible page. */
  protected async openSignInPage() {
    const url = String(this.router.getCurrentNavigation()?.initialUrl ?? this.router.url);
    if (!SIGN_IN_PAGES.test(url)) await this.commonService.openNextPage('/sign-in', { Source: url });
  }

  /** Returns the account of the signed-in user. Waits until the account is loaded. */
  async waitForAccount(): Promise<AccountOrContactInfo | null> {
    await this.identification;
    if (!this.contact.value) await this.contactRequest;
    if (this.user.value && !this.contact.value) await (this.contactRequest ?? this.loadAccount());
    return this.contact.value;
  }

  /** Reloads the account of the user. Returns the account from the last load if the API call fails or times out. */
  async reloadAccount(): Promise<AccountOrContactInfo | null> {
    await this.identification;
    const { token } = this;
    if (!token) return null;
    const reload = this.loadAccount();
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

  /** Whether the account has one of the given roles. Always true if the account has no role. */
  isRoleMatch(roles: readonly UserRole[] | undefined, account: AccountOrContactInfo | null): boolean {
    const accountRole = String(account?.role?.value ?? '');
    if (!accountRole) return true;
    return !!roles?.some((role) => String(role) === accountRole);
  }
}

/**
 * Returns an ID that consists of two e-mail addresses, because several people can sign in to the account of an
 * organization.
 */
function getAccountId(account?: AccountOrContactInfo | null): string | undefined {
  if (!account?.emailAddress) return undefined;
  return `${account.emailAddress} ${account.loggedInUser?.emailAddress}`;
}

function isSameAccount(account?: AccountOrContactInfo | null, other?: AccountOrContactInfo | null): boolean {
  const accountId = getAccountId(account);
  return !!accountId && accountId === getAccountId(other);
}
