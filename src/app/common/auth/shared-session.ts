import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { delayWhen, filter, firstValueFrom, fromEvent, merge, of, skip, take, takeUntil, timer } from 'rxjs';
import { environment } from '../../settings';
import { DialogData, DialogResult } from '../dialog/dialog-data';
import { IdentityProviderSession } from './identity-provider-session';
import { UserSession, UserToken } from './user-session';

/**
 * Storage key for the expiry time of an expired session. Shows other browser tabs that the session has expired and the
 * user has not signed out.
 */
const EXPIRED_SESSION_KEY = 'runOut';
const MAX_TIMER_DELAY = 2 ** 31 - 1;

/** Base class of `AuthService` that synchronizes sign-ins and sign-outs between the browser tabs of the app. */
export abstract class SharedSession extends UserSession {
  protected readonly identityProvider = inject(IdentityProviderSession);
  private readonly translate = inject(TranslateService);
  /** Whether the user had an unsaved form when the session ended. */
  private hasUnsavedForm = false;

  constructor() {
    super();
    const sessionChanges = fromEvent<StorageEvent>(window, 'storage').pipe(
      filter(({ key }) => key === null || key === environment.velmoKey || key === EXPIRED_SESSION_KEY),
    );
    // Also checks the session on navigation and when the tab becomes visible, because suspended tabs receive no storage
    // events.
    merge(this.pageNavigations, sessionChanges, fromEvent(document, 'visibilitychange'))
      .pipe(delayWhen(() => this.commonService.whenSubmitsHaveEnded))
      .subscribe(() => this.syncSessionWithOtherTabs());
  }

  protected get storedToken(): UserToken | null {
    return parseToken(this.commonService.getLocalStorage(environment.velmoKey) ?? '');
  }

  /** Whether this browser tab and the other tabs use the same session. */
  private get hasSameSessionAsOtherTabs(): boolean {
    return this.storedToken?.accessToken === this.user.value?.accessToken;
  }

  /**
   * Removes the access token from the browser storage. If the token has expired, stores its expiry time for the other
   * browser tabs.
   */
  protected removeStoredToken(expiredToken: UserToken | null) {
    if (expiredToken) this.commonService.setLocalStorage(EXPIRED_SESSION_KEY, getExpirationTime(expiredToken));
    this.commonService.removeLocalStorageKey(environment.velmoKey);
  }

  protected restoreSession(token: UserToken) {
    this.startSession(token);
    this.autoLogout(token.expirationDate.getTime() - Date.now());
  }

  /**
   * Updates the session of this browser tab after a sign-in or sign-out in another tab. Returns whether the session of
   * this tab has changed.
   */
  syncSessionWithOtherTabs(): boolean {
    const { storedToken, user } = this;
    // A visitor with an unsaved form stays a visitor until they submit or leave the form.
    const isVisitorWithForm = !user.value && this.unsavedForms.unsavedFormOnVisiblePage;
    if (this.hasSameSessionAsOtherTabs || isVisitorWithForm) return false;
    if (storedToken) {
      this.signInWithTokenOfOtherTab(storedToken);
      return true;
    }
    // After an expired session, this browser tab keeps its pages, so that the user can sign in again here.
    const hasExpired = this.commonService.getLocalStorage(EXPIRED_SESSION_KEY) === getExpirationTime(user.value);
    if (hasExpired) return false;
    this.endSessionInThisTab().then(() => this.showSignedOutMessage(this.identityProvider.isStillSignedIn));
    return true;
  }

  /** Signs the user in to this browser tab with the access token of another tab. */
  private async signInWithTokenOfOtherTab(token: UserToken) {
    const { isTokenRejected, user, hasUnsavedForm } = this;
    const wasVisitor = !user.value;
    this.restoreSession(token);
    const isFirstPageOpen = this.router.navigated;
    if (!isFirstPageOpen) await firstValueFrom(this.pageNavigations);

    const isAskedToSignIn = isTokenRejected && this.dialogs.isShowingErrorCause;
    if (this.isOnSignInPage || isAskedToSignIn) {
      this.commonService.cancelApiCallsAndCloseMenu();
      await this.dialogs.closeAllDialogs();
    }
    // Opens the sign-in page and navigates back, because the visible page then repeats the API calls that the back
    // office has rejected.
    if (isTokenRejected) await this.openSignInPage();
    if (this.isOnSignInPage) {
      const { Source } = this.router.parseUrl(this.router.url).queryParams;
      await this.setUserContactAndNavigate(Source ?? '', 'login');
      return;
    }

    const userComparison = await this.identifyUserOfNewSession();
    const { latestUnsavedFormUrl } = this.unsavedForms;
    if (userComparison === 'otherUser') {
      await this.commonService.openNextPage(latestUnsavedFormUrl ?? '/home');
    } else if (userComparison === 'sameUser' && wasVisitor) {
      // Opens the visible page again to run its route guards, because some pages are open to visitors but not to this
      // account.
      const formUrl = hasUnsavedForm ? latestUnsavedFormUrl : undefined;
      await this.router.navigateByUrl(formUrl || this.router.url);
    }
  }

  private get isOnSignInPage(): boolean {
    return /^\/sign-in(\?|$)/.test(this.router.url);
  }

  /** Signs the user out after a delay in milliseconds. */
  autoLogout(delay: number) {
    const timerDelay = Math.min(Math.max(delay, 0), MAX_TIMER_DELAY);
    const needsAnotherTimer = delay > timerDelay;
    timer(timerDelay)
      .pipe(
        delayWhen(() => (needsAnotherTimer ? of(undefined) : this.commonService.whenSubmitsHaveEnded)),
        takeUntil(this.user.pipe(skip(1))),
      )
      .subscribe(() => {
        if (needsAnotherTimer) this.autoLogout(delay - timerDelay);
        else this.onSessionExpired();
      });
  }

  private onSessionExpired() {
    if (!this.token) return;
    const hasSessionChanged = this.syncSessionWithOtherTabs();
    if (!hasSessionChanged) this.logoutInThisTab();
  }

  /**
   * Signs the user out in all browser tabs. If the user has clicked "Sign out", first asks whether to discard their
   * unsaved forms.
   */
  async logout({ isUserAction = true } = {}) {
    if (isUserAction) {
      const confirmation = this.unsavedForms.confirmDiscardForms();
      // Browsers open a new tab only during the click, so this method must not use `await` if no dialog is open.
      const isConfirmed = typeof confirmation === 'boolean' ? confirmation : await confirmation;
      if (!isConfirmed) return;
    }
    if (this.user.value) this.commonService.removeLocalStorageKey(EXPIRED_SESSION_KEY);
    this.endSession(isUserAction);
  }

  /** Signs the user out in this browser tab, but not in the other tabs. */
  protected logoutInThisTab() {
    if (this.hasSameSessionAsOtherTabs) this.removeStoredToken(this.user.value);
    this.endSession(false);
  }

  /** Ends the session at the identity provider and in all browser tabs that use it. */
  private async endSession(isUserAction: boolean) {
    const { hasSameSessionAsOtherTabs } = this;
    const tabSessionEnd = this.endSessionInThisTab();
    // Must run before the first `await`, because browsers open a new tab only during a click.
    const isStillSignedIn = this.UAEPassLogout(isUserAction);
    // Must run after `UAEPassLogout()`, because the other browser tabs then read the session state that
    // `UAEPassLogout()` has stored.
    if (hasSameSessionAsOtherTabs) this.removeStoredToken(null);
    await tabSessionEnd;
    this.showSignedOutMessage(await isStillSignedIn);
  }

  /** Closes the pages of this browser tab, removes the data of the user and opens the home page. */
  private async endSessionInThisTab() {
    this.hasUnsavedForm = !!this.unsavedForms.latestUnsavedFormUrl;
    const pagesDiscarded = this.closeDialogsAndDiscardCachedPages();
    for (const key of [environment.velmoUser, 'uaepassuserinfo', 'uaepassSource'])
      this.commonService.removeLocalStorageKey(key);
    this.clearSession();
    await Promise.all([pagesDiscarded, this.commonService.openNextPage('/home')]);
  }

  /** Signs the user out at the identity provider. Returns true if the user may still be signed in there. */
  UAEPassLogout(isUserAction = false): Promise<boolean> {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    return this.identityProvider.signOut(isUserAction);
  }

  /**
   * Shows a message that the user is signed out. If the user may still be signed in at the identity provider, offers to
   * sign out there.
   */
  protected async showSignedOutMessage(isStillSignedIn: boolean) {
    if (this.user.value) return;
    const texts = this.getSignedOutTexts(isStillSignedIn);
    if (!texts) return;

    // Closes the message if the user signs in again, for example in another browser tab.
    const nextSignIn = this.user.pipe(skip(1), take(1)).subscribe(() => this.dialogs.closeAllDialogs());
    const result = await this.showDialog({ ...texts, confirm: isStillSignedIn });
    nextSignIn.unsubscribe();
    const shouldSignOutAtProvider = isStillSignedIn && result === 'onConfirm';
    if (shouldSignOutAtProvider) this.showSignedOutMessage(await this.identityProvider.signOutInNewTab());
    else this.hasUnsavedForm = false;
  }

  /** Returns the translated title and message after a sign-out. Undefined if the translations are not loaded yet. */
  private getSignedOutTexts(isStillSignedIn: boolean): { title: string; message: string } | undefined {
    const titleKey = 'forms.notifications.submit.SuccessfullyLoggedOutTitle';
    const messageKeys = this.getSignedOutMessageKeys(isStillSignedIn);
    const title: string = this.translate.instant(titleKey);
    const messages = messageKeys.map((key): string => this.translate.instant(key));
    // `instant()` returns the key if the translation is missing.
    const areTextsLoaded = title !== titleKey && messages[0] !== messageKeys[0];
    return areTextsLoaded ? { title, message: messages.join('<br>') } : undefined;
  }

  private getSignedOutMessageKeys(isStillSignedIn: boolean): string[] {
    const keys: string[] = [];
    if (isStillSignedIn) keys.push('uaepass.message.may-be-left');
    if (this.hasUnsavedForm) keys.push('forms.notifications.submit.formWaits');
    return keys.length ? keys : ['forms.notifications.submit.SuccessfullyLoggedOutDetails'];
  }

  /**
   * Shows a dialog to a signed-out user, and then opens the home page or the sign-in page. Does nothing if another
   * dialog is open.
   */
  async showDialog(data: DialogData): Promise<DialogResult> {
    if (await this.dialogs.isAnyDialogOpen()) return undefined;
    const result = await this.dialogs.open(data);
    // Opens the sign-in page without a return URL, because another user may sign in next.
    this.commonService.openNextPage(this.hasUnsavedForm ? '/sign-in' : '/home');
    return result;
  }
}

const getExpirationTime = (token: UserToken | null) => String(Number(token?.expirationDate));

function parseToken(text: string): UserToken | null {
  try {
    const { accessToken, tokenType, expirationDate } = JSON.parse(text);
    const token = { accessToken, tokenType, expirationDate: new Date(expirationDate) };
    const hasTexts = typeof accessToken === 'string' && accessToken !== '' && typeof tokenType === 'string';
    const hasValidDate = !Number.isNaN(token.expirationDate.getTime());
    return hasTexts && hasValidDate ? token : null;
  } catch {
    return null;
  }
}
