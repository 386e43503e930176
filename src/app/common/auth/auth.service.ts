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
import { PageHistory } from '../navigation/page-history';
import { IdentityProviderSession, SIGNED_IN_WITH_IDENTITY_KEY } from './identity-provider-session';
import { SignInOrigin } from './sign-in-origin';
import { UserRole } from './user-role';

const SUBMIT_MESSAGES = 'forms.notifications.submit';
/**
 * Storage key for the return URL of the latest sign-in with the national digital identity. Other sign-ins have it in the
 * query parameter `Source`.
 */
export const RETURN_URL_KEY = 'uaepassSource';
/** Storage key of the access token. */
const TOKEN_KEY = environment.velmoKey;
/** Storage keys of the session. */
const SESSION_KEYS = [TOKEN_KEY, environment.velmoUser, SIGNED_IN_WITH_IDENTITY_KEY];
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
 * user. Unsaved forms become drafts of the user who has changed them, but a click on "Logout" deletes them.
 */
@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly app = inject(ApplicationRef);
  private readonly authClient = inject(AuthClient);
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  private readonly drafts = inject(Drafts);
  private readonly history = inject(PageHistory);
  private readonly identityProvider = inject(IdentityProviderSession);
  private readonly outletContexts = inject(ChildrenOutletContexts);
  private readonly router = inject(Router);
  private readonly signInOrigin = inject(SignInOrigin);
  private readonly translate = inject(TranslateService);
  private readonly unsavedChanges = inject(UnsavedChangesDialog);

  readonly user = new BehaviorSubject<UserToken | null>(null);
  readonly contact = new BehaviorSubject<AccountOrContactInfo | null>(null);
  readonly isAuth = new BehaviorSubject(false);
  readonly loggedInUserName = new BehaviorSubject<string | null>(null);
  /**
   * Whether the root component renders the router outlet. A sign-in or sign-out removes it for a moment to destroy all
   * pages.
   */
  readonly hasRouterOutlet = signal(true);

  /**
   * Whether the national digital identity was used since the start of the app, with or without a linked account. Then
   * sessions have no time limit until the app starts again.
   */
  isUaePass = false;
  /** The running API call that loads the account, if any. */
  private accountRequest?: Promise<AccountOrContactInfo | null>;
  private readonly sessionChanges = this.user.pipe(skip(1));

  constructor() {
    this.contact.subscribe((account) => {
      const accessToken = this.token?.accessToken;
      this.drafts.accountId = getAccountId(account) ?? accessToken;
      // Until the account has loaded, the access token is the ID of its drafts.
      if (accessToken) this.drafts.adoptDraftsOfId(accessToken);
    });
    const sessionChangesInOtherTabs = fromEvent<StorageEvent>(window, 'storage').pipe(
      filter(({ key }) => key === null || key === TOKEN_KEY),
    );
    // Phones suspend hidden tabs, which then receive no storage events.
    merge(sessionChangesInOtherTabs, fromEvent(document, 'visibilitychange'))
      .pipe(
        concatMap(() => this.commonService.whenSubmitsHaveEnded),
        filter(() => this.hasSessionChangedInOtherTab),
      )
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
    await this.replaceAllPages(async () => {
      this.storeSession(token);
      this.startSession(token);
      // Sessions of the national digital identity have no time limit while the app is open.
      const hasTimeLimit = !this.isUaePass;
      if (hasTimeLimit) this.autoLogout(lifetime);
      // `send()` shows the loading overlay, because no page is visible now.
      await this.commonService.send(defer(() => this.loadAccount()));
      await this.openFirstPage(returnUrl);
    });
  }

  /** Stores the session in the browser, so that the user is still signed in when the app starts again. */
  private storeSession(token: UserToken) {
    this.commonService.setLocalStorage(TOKEN_KEY, JSON.stringify(token));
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
        // Removes the time limit of the session, also if the user first has to link their account with a password.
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
      this.commonService.removeLocalStorageKey(TOKEN_KEY);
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
    const formUrl = this.router.url;
    await this.dialogs.showError('forms.validations.mustLogin');
    // After a double tap, this method runs twice, and the other call may have opened the sign-in page already.
    const isFormOpen = this.router.url === formUrl;
    if (!isFormOpen) return;
    this.signInOrigin.hasRequiredSignIn = true;
    await this.commonService.openNextPage('/sign-in', { Source: formUrl });
  }

  // --- Sign-out

  /** Signs the user out after a delay in milliseconds. A running submit ends first. */
  autoLogout(delay: number) {
    // Browsers run a timer with a longer delay at once.
    const timerDelay = Math.min(delay, MAX_TIMER_DELAY);
    timer(timerDelay)
      .pipe(
        delayWhen(() => this.commonService.whenSubmitsHaveEnded),
        takeUntil(this.sessionChanges),
      )
      .subscribe(() => this.expireSession());
  }

  /** Signs the user out after a click on "Logout". Asks first if this deletes unsaved input. */
  async logout() {
    const losesInput = this.drafts.hasInputOfCurrentUser;
    if (losesInput && !(await this.unsavedChanges.confirm())) return;
    this.drafts.deleteInputOfCurrentUser();
    await this.signOut(true);
  }

  /**
   * Signs the user out because their session has expired. Keeps their unsaved input, so that they can continue with it
   * after the next sign-in.
   */
  async expireSession() {
    // The sign-out page of the identity provider replaces the app, which deletes all drafts.
    const canReplaceApp = !this.drafts.hasInput;
    await this.signOut(canReplaceApp);
  }

  /** Signs the user out of the app and at the identity provider, whose sign-out page may replace the app. */
  private async signOut(canReplaceApp: boolean) {
    const hasUnsavedInput = this.drafts.hasInputOfCurrentUser;
    await this.endSession();
    const isAppReplaced = await this.UAEPassLogout(canReplaceApp);
    // The sign-out page opens the app again, which then shows the message.
    if (!isAppReplaced) await this.showSignedOutMessage(hasUnsavedInput);
  }

  /** Makes the user a visitor: destroys all pages, removes the session and shows the home page. */
  private async endSession() {
    this.commonService.cancelApiCallsAndCloseMenu();
    await this.replaceAllPages(async () => {
      this.removeSession();
      await this.commonService.openNextPage('/home');
    });
    await this.dialogs.closeAllDialogs();
  }

  /** Removes the session from the browser storage and from this browser tab. */
  private removeSession() {
    // After a sign-in in another browser tab, the stored session belongs to the next user.
    const isStoredSessionOfThisUser = !this.hasSessionChangedInOtherTab;
    if (isStoredSessionOfThisUser) this.removeStoredSession();
    this.user.next(null);
    this.contact.next(null);
    this.isAuth.next(false);
  }

  /** Removes the session from the browser storage. The other browser tabs then sign the user out. */
  removeStoredSession() {
    SESSION_KEYS.forEach((key) => this.commonService.removeLocalStorageKey(key));
  }

  /** Whether the stored session is not the one of this browser tab, because the user has signed in or out in another. */
  private get hasSessionChangedInOtherTab(): boolean {
    return this.storedToken?.accessToken !== this.token?.accessToken;
  }

  /** Signs the user out at the identity provider. Returns whether its sign-out page replaces the app. */
  UAEPassLogout(canReplaceApp = false): Promise<boolean> {
    return this.identityProvider.signOut(canReplaceApp);
  }

  /** Signs the user out at the identity provider after an unfinished sign-in to the app. */
  UAEPassLogoutSiginPage() {
    this.identityProvider.signOutInBackground(settings.identityProvider.apiServer);
  }

  /**
   * Shows that the user is signed out. Then opens the home page, or the sign-in page if the user can continue with
   * unsaved input after the next sign-in.
   */
  async showSignedOutMessage(hasUnsavedInput = false) {
    const messageKey = hasUnsavedInput ? 'formWaits' : 'SuccessfullyLoggedOutDetails';
    // Waits for the translations, because this may be the first page of the app.
    const title = await firstValueFrom(this.translate.get(`${SUBMIT_MESSAGES}.SuccessfullyLoggedOutTitle`));
    const message = this.translate.instant(`${SUBMIT_MESSAGES}.${messageKey}`);
    await this.showDialog({ title, message }, hasUnsavedInput ? '/sign-in' : '/home');
  }

  /** Shows a dialog to a signed-out user, and then opens a page. Does nothing if another dialog is open. */
  async showDialog(data: DialogData, nextUrl = '/home') {
    if (this.dialogs.isAnyDialogOpen) return;
    await this.dialogs.open(data);
    await this.commonService.openNextPage(nextUrl);
  }

  /**
   * Updates this browser tab after the user has signed in or out in another tab. Reloads the app, unless this deletes
   * unsaved input. Then visitors continue with their form, and users can do so after they have signed in again.
   */
  private followOtherTabs() {
    const canReload = !this.drafts.hasInput;
    if (canReload) this.reloadApp();
    else if (this.token) this.expireSession();
  }

  /** Reloads the app. Removes all pages first, because the reload can take long, and they may show data of another user. */
  private reloadApp() {
    this.commonService.showLoadingScreen();
    this.commonService.cancelApiCallsAndCloseMenu();
    this.dialogs.closeAllDialogs();
    this.removeAllPages();
    location.reload();
  }

  private get storedToken(): UserToken | null {
    return parseToken(this.commonService.getLocalStorage(TOKEN_KEY) ?? '');
  }

  /**
   * Changes the user while no page exists, so that the next user sees nothing of the previous one. Unsaved forms become
   * drafts of the previous user. `changeUser` also navigates to the page that the next user sees first.
   */
  private async replaceAllPages(changeUser: () => Promise<void>) {
    this.removeAllPages();
    await changeUser();
    // The new router outlet creates the page of the current URL.
    this.hasRouterOutlet.set(true);
  }

  private removeAllPages() {
    // The root component removes the router outlet, which contains the pages.
    this.hasRouterOutlet.set(false);
    // Updates the root component now, and not only after the session has changed.
    this.app.tick();
    detachDestroyedOutlets(this.outletContexts);
  }

  // --- Account

  /** Loads the account. Navigates only in the mode "login", which opens the first page after a sign-in. */
  async setUserContactAndNavigate(returnUrl?: string, mode?: 'login') {
    await this.loadAccount();
    if (mode === 'login') await this.openFirstPage(returnUrl);
  }

  /**
   * Opens the first page after a sign-in: the form that the user has filled in before, the page that has required the
   * sign-in (`returnUrl`), the latest unsaved form of the account, or the dashboard.
   */
  private async openFirstPage(returnUrl?: string) {
    // The sign-in page stores the return URL before it opens the identity provider, because the app may start again.
    const requestedUrl = returnUrl ?? this.commonService.getLocalStorage(RETURN_URL_KEY);
    this.commonService.removeLocalStorageKey(RETURN_URL_KEY);
    const formUrl = await this.findFormOfVisitor();
    // Gives this form to the account, and deletes all other forms of visitors.
    this.drafts.adoptVisitorDraft(formUrl);
    // The session may have expired while the app was waiting for the user.
    if (!this.token) return;
    await this.openPageOrDashboard(formUrl || requestedUrl || this.drafts.latestDraftUrl || '/dashboard');
  }

  /**
   * Returns the URL of the form that the user has filled in before the sign-in. Undefined if there is none, or if it
   * belongs to another person.
   */
  private async findFormOfVisitor(): Promise<string | undefined> {
    const { formUrl, hasRequiredSignIn } = this.signInOrigin;
    // If `hasRequiredSignIn` is true, the visitor has signed in to submit this form.
    if (!formUrl || hasRequiredSignIn) return formUrl;
    // The user has opened the sign-in from the menu. The form may belong to a person who has used the device before.
    return (await this.askToContinueForm()) ? formUrl : undefined;
  }

  private async askToContinueForm(): Promise<boolean> {
    const title = 'forms.notifications.get.noteMessageTitle';
    const message = `${SUBMIT_MESSAGES}.goOnWithForm`;
    return (await this.dialogs.showMessage(title, message, { confirm: 'yes', needsAnswer: true })) === 'onConfirm';
  }

  /** Opens a page. If it does not open, opens the dashboard or, if this also fails, the home page. */
  private async openPageOrDashboard(pageUrl: string) {
    for (const url of [pageUrl, '/dashboard', '/home']) {
      // The chunk of a page may fail to load. The home page is already loaded.
      const isOpen = await this.history.closeVisiblePage(url).catch(() => false);
      if (isOpen) return;
    }
  }

  /** Loads the account again, for example after the user has changed their data or the language. */
  async setUserContact() {
    // The response to a running API call may still contain the old data, or texts in the old language.
    await this.accountRequest;
    this.loadAccount();
  }

  /** Loads the account, or waits for the running API call. Returns `null` for visitors, and if the call fails. */
  private async loadAccount(): Promise<AccountOrContactInfo | null> {
    const isVisitor = !this.token;
    if (isVisitor) return null;
    this.accountRequest ??= this.requestAccount().finally(() => (this.accountRequest = undefined));
    return this.accountRequest;
  }

  /**
   * Loads the account and publishes it in `contact`. Returns `null` if the API call fails or takes too long, or if the
   * session ends meanwhile.
   */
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
    return this.contact.value ?? this.loadAccount();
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
