import { ApplicationRef, inject, Injectable, signal } from '@angular/core';
import { ChildrenOutletContexts, PRIMARY_OUTLET, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import {
  BehaviorSubject,
  concatMap,
  defer,
  delayWhen,
  filter,
  firstValueFrom,
  fromEvent,
  merge,
  Observable,
  skip,
  takeUntil,
  tap,
  timeout,
  timer,
} from 'rxjs';
import { AccountOrContactInfo, AuthClient, AuthUaePassTokenRequest, TokenResult } from '../../api/auth';
import { environment, settings } from '../../settings';
import { CommonService } from '../common.service';
import { DialogData } from '../dialog/dialog-data';
import { DialogService } from '../dialog/dialog.service';
import { Drafts } from '../navigation/drafts';
import { UnsavedChangesDialog } from '../navigation/leave-page.guard';
import { IdentityProviderSession } from './identity-provider-session';
import { UserRole } from './user-role';

const SUBMIT_MESSAGES = 'forms.notifications.submit';
/** Storage key that is set while the user is signed in with the national digital identity. */
export const SIGNED_IN_WITH_IDENTITY_KEY = 'loggedInByUAEPASS';
/** Storage key for the URL of the page that has required the sign-in. */
export const RETURN_URL_KEY = 'uaepassSource';
/** Milliseconds after which the app stops waiting for the account. */
const ACCOUNT_TIMEOUT = 30_000;
/** Longest delay of a browser timer, in milliseconds. */
const MAX_TIMER_DELAY = 2 ** 31 - 1;

export interface UserToken {
  accessToken: string;
  tokenType: string;
  expirationDate: Date;
}

/**
 * Signs users in and out. Each sign-in and each sign-out destroys all pages, so that no page contains data of an earlier
 * user. Unsaved forms become drafts of the user who has changed them.
 */
@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly app = inject(ApplicationRef);
  private readonly authClient = inject(AuthClient);
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  private readonly drafts = inject(Drafts);
  private readonly identityProvider = inject(IdentityProviderSession);
  private readonly outletContexts = inject(ChildrenOutletContexts);
  private readonly router = inject(Router);
  private readonly translate = inject(TranslateService);
  private readonly unsavedChanges = inject(UnsavedChangesDialog);

  readonly user = new BehaviorSubject<UserToken | null>(null);
  readonly contact = new BehaviorSubject<AccountOrContactInfo | null>(null);
  readonly isAuth = new BehaviorSubject(false);
  readonly loggedInUserName = new BehaviorSubject<string | null>(null);
  /**
   * Whether the root component renders the router outlet. A sign-in or sign-out removes it for a moment, which destroys all
   * pages.
   */
  readonly hasRouterOutlet = signal(true);

  /** Whether the user has signed in with the national digital identity since the start of the app. */
  isUaePass = false;
  /** The running API call that loads the account, if any. */
  private accountRequest?: Promise<AccountOrContactInfo | null>;
  private readonly sessionChanges = this.user.pipe(skip(1));
  /** Whether the user whose session has ended can continue with unsaved input after the next sign-in. */
  private hasWaitingDraft = false;

  constructor() {
    this.contact.subscribe((account) => {
      this.drafts.accountId = getAccountId(account) ?? this.token?.accessToken;
    });
    const sessionChangesInOtherTabs = fromEvent<StorageEvent>(window, 'storage').pipe(
      filter(({ key }) => key === null || key === environment.velmoKey),
    );
    // Phones suspend hidden tabs, which then receive no storage events.
    merge(sessionChangesInOtherTabs, fromEvent(document, 'visibilitychange'))
      .pipe(concatMap(() => this.commonService.whenSubmitsHaveEnded))
      .subscribe(() => this.followOtherTabs());
  }

  /** The access token for API calls. Null for visitors. */
  get token(): UserToken | null {
    return this.user.value;
  }

  // --- Sign-in

  /**
   * Starts the session of a user who has signed in, and opens their first page. `expiresIn` is the lifetime of the access
   * token in seconds.
   */
  async handleAuthentication(
    accessToken: string,
    tokenType: string,
    expiresIn: number | string,
    returnUrl?: string,
  ): Promise<void> {
    const lifetime = Number(expiresIn) * 1000;
    const token: UserToken = { accessToken, tokenType, expirationDate: new Date(Date.now() + lifetime) };
    this.destroyPages();
    this.storeSession(token);
    this.startSession(token);
    // After a sign-in with the national digital identity, the session only expires when the app starts again.
    const hasTimeLimit = !this.isUaePass;
    if (hasTimeLimit) this.autoLogout(lifetime);
    await this.setUserContactAndNavigate(returnUrl, 'login');
  }

  /** Stores the session in the browser, so that the user is still signed in when the app starts again. */
  private storeSession(token: UserToken) {
    this.commonService.setLocalStorage(environment.velmoKey, JSON.stringify(token));
    // A sign-in with the national digital identity stores this key again immediately afterwards.
    this.commonService.removeLocalStorageKey(SIGNED_IN_WITH_IDENTITY_KEY);
  }

  /**
   * Signs a user in to the app after they have signed in with the national digital identity. The response contains no
   * access token if no account is linked to their identity.
   */
  loginUsingUAEPass(profile: { email?: string; uuid?: string }): Observable<TokenResult | null> {
    const request = new AuthUaePassTokenRequest({
      grantType: 'custom',
      clientId: settings.identityProvider.clientId,
      scope: 'uaepass',
      userName: profile.email,
      uuid: profile.uuid,
    });
    return this.authClient.getTokenForUAEPASS(request).pipe(
      tap((response) => {
        this.isUaePass = true;
        const { access_Token: accessToken, token_Type: tokenType, expires_In: expiresIn } = response ?? {};
        if (accessToken) this.handleAuthentication(accessToken, tokenType ?? '', expiresIn ?? 0);
      }),
    );
  }

  /** Continues the stored session when the app starts, so that the user need not sign in again until it expires. */
  autoLogin() {
    const token = this.storedToken;
    const remainingTime = token ? token.expirationDate.getTime() - Date.now() : 0;
    const isValid = remainingTime > 0;
    if (!token || !isValid) {
      this.commonService.removeLocalStorageKey(environment.velmoKey);
      return;
    }
    this.startSession(token);
    this.autoLogout(remainingTime);
    this.setUserContact();
  }

  private startSession(token: UserToken) {
    this.accountRequest = undefined;
    this.user.next(token);
    this.contact.next(null);
    this.isAuth.next(true);
  }

  /** Shows visitors a message that they must sign in, and then opens the sign-in page. */
  async askToSignIn() {
    await this.dialogs.showError('forms.validations.mustLogin');
    await this.commonService.openNextPage('/sign-in', { Source: this.router.url });
  }

  // --- Sign-out

  /** Signs the user out after a delay in milliseconds. A running submit ends first. */
  autoLogout(delay: number) {
    timer(Math.min(delay, MAX_TIMER_DELAY))
      .pipe(
        delayWhen(() => this.commonService.whenSubmitsHaveEnded),
        takeUntil(this.sessionChanges),
      )
      .subscribe(() => this.logout({ isUserAction: false }));
  }

  /**
   * Signs the user out in all browser tabs. If the user has clicked "Logout" (`isUserAction`), the app asks before it
   * deletes their unsaved input. If the session has expired, they can sign in again and continue with their input.
   */
  async logout({ isUserAction = true } = {}) {
    if (isUserAction) {
      const losesInput = this.drafts.hasInputOfCurrentUser;
      if (losesInput && !(await this.unsavedChanges.confirm())) return;
      this.drafts.deleteInputOfCurrentUser();
    }
    // The sign-out page replaces the app, so an expired session must not open it: it would delete the drafts.
    const needsSignOutPage = isUserAction && this.identityProvider.needsSignOutPage;
    this.removeStoredSession();
    await this.endSession();
    if (needsSignOutPage) {
      this.identityProvider.openSignOutPage();
      return;
    }
    await this.UAEPassLogout();
    await this.showSignedOutMessage();
  }

  /** Removes the session from the browser storage, unless another browser tab has stored the one of the next user. */
  private removeStoredSession() {
    if (this.hasStoredSession) this.commonService.removeLocalStorageKey(environment.velmoKey);
  }

  /** Whether the browser storage contains the session of this browser tab, or no session if the user is a visitor. */
  private get hasStoredSession(): boolean {
    return this.storedToken?.accessToken === this.token?.accessToken;
  }

  /** Makes the user a visitor in this browser tab: removes their pages and their data, and opens the home page. */
  private async endSession() {
    this.commonService.cancelApiCallsAndCloseMenu();
    this.destroyPages();
    // Must run before the app forgets the user, because each draft belongs to an account.
    this.hasWaitingDraft = !!this.drafts.latestDraftUrl;
    this.removeUserData();
    await this.commonService.openNextPage('/home');
    // Creates the router outlet again, which shows the home page.
    this.hasRouterOutlet.set(true);
    // Closes the dialogs last, because a destroyed page may have shown an error after its API call was cancelled.
    await this.dialogs.closeAllDialogs();
  }

  private removeUserData() {
    for (const key of [environment.velmoUser, 'uaepassuserinfo', RETURN_URL_KEY])
      this.commonService.removeLocalStorageKey(key);
    this.user.next(null);
    this.contact.next(null);
    this.isAuth.next(false);
  }

  /** Signs the user out at the identity provider. */
  async UAEPassLogout(): Promise<void> {
    this.commonService.removeLocalStorageKey(SIGNED_IN_WITH_IDENTITY_KEY);
    await this.identityProvider.signOut();
  }

  /** Signs the user out at the identity provider after an unfinished sign-in to the app. */
  UAEPassLogoutSiginPage() {
    this.commonService.removeLocalStorageKey(SIGNED_IN_WITH_IDENTITY_KEY);
    this.identityProvider.signOut(settings.identityProvider.apiServer);
  }

  /** Shows that the user is signed out, and that a draft waits for them, if there is one. */
  async showSignedOutMessage() {
    const messageKey = this.hasWaitingDraft ? 'formWaits' : 'SuccessfullyLoggedOutDetails';
    // Waits for the translations, because this may be the first page of the app.
    const title = await firstValueFrom(this.translate.get(`${SUBMIT_MESSAGES}.SuccessfullyLoggedOutTitle`));
    const message = this.translate.instant(`${SUBMIT_MESSAGES}.${messageKey}`);
    await this.showDialog({ title, message });
  }

  /** Shows a dialog to a signed-out user, unless another dialog is open. Then opens the home page or the sign-in page. */
  async showDialog(data: DialogData) {
    if (this.dialogs.isAnyDialogOpen) return;
    await this.dialogs.open(data);
    await this.commonService.openNextPage(this.hasWaitingDraft ? '/sign-in' : '/home');
  }

  /**
   * Removes the data of the user from this browser tab after a sign-in or sign-out in another tab. A reload is enough,
   * but it would also delete unsaved input. To keep the input, the app only signs the user out in this tab.
   */
  private async followOtherTabs() {
    const isSameSession = this.hasStoredSession;
    if (isSameSession) return;
    const losesInput = this.drafts.hasInput;
    if (!losesInput) {
      location.reload();
      return;
    }
    const isSignedIn = !!this.token;
    if (!isSignedIn) return;
    await this.endSession();
    await this.showSignedOutMessage();
  }

  private get storedToken(): UserToken | null {
    return parseToken(this.commonService.getLocalStorage(environment.velmoKey) ?? '');
  }

  /**
   * Destroys all pages before the session changes. Unsaved forms become drafts of the current user, so this must happen
   * while the app still knows the user.
   */
  private destroyPages() {
    this.hasRouterOutlet.set(false);
    this.app.tick();
    detachDestroyedOutlets(this.outletContexts);
  }

  // --- Account

  /** Loads the account. After a sign-in (mode "login"), also opens the page that has required the sign-in. */
  async setUserContactAndNavigate(returnUrl?: string, mode?: 'login') {
    const hasJustSignedIn = mode === 'login';
    if (!hasJustSignedIn) {
      await this.loadAccount();
      return;
    }
    // Shows the loading overlay, because the app has no page during a sign-in.
    await this.commonService.send(defer(() => this.loadAccount()));
    await this.openFirstPage(returnUrl || this.commonService.getLocalStorage(RETURN_URL_KEY) || '');
  }

  /**
   * Opens the first page after a sign-in: the page that has required it (`returnUrl`), the latest unsaved form of the
   * user, or the dashboard.
   */
  private async openFirstPage(returnUrl: string) {
    this.commonService.removeLocalStorageKey(RETURN_URL_KEY);
    // The user may have filled in a form on that page before the sign-in.
    this.drafts.adoptVisitorDraft(returnUrl);
    const url = returnUrl || this.drafts.latestDraftUrl || '/dashboard';
    const isOpen = await this.commonService.replacePage(url).catch(() => false);
    if (!isOpen) await this.commonService.replacePage('/dashboard');
    this.hasRouterOutlet.set(true);
  }

  setUserContact() {
    if (this.token) this.setUserContactAndNavigate();
  }

  /** Loads the account, or waits for the running API call. Resolves with `null` if the call fails. */
  private loadAccount(): Promise<AccountOrContactInfo | null> {
    this.accountRequest ??= this.requestAccount().finally(() => (this.accountRequest = undefined));
    return this.accountRequest;
  }

  private async requestAccount(): Promise<AccountOrContactInfo | null> {
    const response = this.authClient
      .getAccountOrContactInfo()
      .pipe(timeout(ACCOUNT_TIMEOUT), takeUntil(this.sessionChanges));
    const account = await firstValueFrom(response).catch(() => null);
    if (account) this.contact.next(account);
    return account;
  }

  /** Returns the account of the signed-in user. Waits until the account is loaded. */
  async waitForAccount(): Promise<AccountOrContactInfo | null> {
    return this.contact.value ?? (this.token ? this.loadAccount() : null);
  }

  /** Loads the account again. Returns the known account if this fails. */
  async reloadAccount(): Promise<AccountOrContactInfo | null> {
    await this.loadAccount();
    return this.contact.value;
  }

  getContactInfo(): Observable<AccountOrContactInfo | null> {
    return this.contact;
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

/** Tells the router that its outlets no longer exist, because Ionic does not do this. */
function detachDestroyedOutlets(contexts: ChildrenOutletContexts) {
  contexts.onChildOutletDestroyed(PRIMARY_OUTLET);
  const children = contexts.getContext(PRIMARY_OUTLET)?.children;
  if (children) detachDestroyedOutlets(children);
}

/**
 * Returns an ID that consists of two e-mail addresses, because several people can sign in to the account of an
 * organization.
 */
function getAccountId(account: AccountOrContactInfo | null): string | undefined {
  if (!account?.emailAddress) return undefined;
  return `${account.emailAddress} ${account.loggedInUser?.emailAddress}`;
}

/** Parses a stored access token. Returns null if the stored text has another format. */
function parseToken(text: string): UserToken | null {
  try {
    const { accessToken, tokenType, expirationDate } = JSON.parse(text);
    if (!accessToken || !expirationDate) return null;
    return { accessToken, tokenType, expirationDate: new Date(expirationDate) };
  } catch {
    return null;
  }
}
