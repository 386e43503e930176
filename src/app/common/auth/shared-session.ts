import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { delayWhen, filter, firstValueFrom, fromEvent, merge, of, skip, take, takeUntil, timer } from 'rxjs';
import { environment } from '../../settings';
import { DialogData, DialogResult } from '../dialog/dialog-data';
import { IdentityProviderSession } from './identity-provider-session';
import { UserSession, UserToken } from './user-session';

/** Storage key for the expiry time of an expired session, so that other tabs can tell the expiry from a sign-out. */
const EXPIRED_SESSION_KEY = 'runOut';
const MAX_TIMER_DELAY = 2 ** 31 - 1;

/** Synchronizes the session between all tabs of the app, and ends it in all tabs or in one. */
export abstract class SharedSession extends UserSession {
  protected readonly identityProvider = inject(IdentityProviderSession);
  private readonly translate = inject(TranslateService);
  /** Whether the user had an unsaved form when the session ended. The message about the sign-out then mentions it. */
  private hasUnsavedForm = false;

  constructor() {
    super();
    const sessionChanges = fromEvent<StorageEvent>(window, 'storage').pipe(
      filter(({ key }) => key === null || key === environment.velmoKey || key === EXPIRED_SESSION_KEY),
    );
    // Storage events are not enough, because a suspended tab receives none.
    merge(this.pageNavigations, sessionChanges, fromEvent(document, 'visibilitychange'))
      .pipe(delayWhen(() => this.commonService.whenSendingEnds))
      .subscribe(() => this.syncWithOtherTabs());
  }

  protected get storedToken(): UserToken | null {
    return parseToken(this.commonService.getLocalStorage(environment.velmoKey) ?? '');
  }

  /** Whether this tab has the same session as the browser storage, which all tabs share. */
  private get isInSyncWithOtherTabs(): boolean {
    return this.storedToken?.accessToken === this.user.value?.accessToken;
  }

  /**
   * Removes the session from the browser storage. After an expiry, the other tabs keep their pages and can renew the
   * session.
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
   * Updates the session of this tab after a change in another tab. Returns whether the session of this tab has changed.
   *
   * - Sign-in in another tab: this tab signs in, too. Its pages stay open if the user is the same. If a visitor has an
   *   unsaved form in this tab, they stay a visitor until they submit or leave it.
   * - Sign-out in another tab: this tab signs out and closes its pages.
   * - Expired session in another tab: this tab keeps its pages, and the user can renew the session here.
   */
  syncWithOtherTabs(): boolean {
    const { storedToken, user } = this;
    const isVisitorWithForm = !user.value && this.unsavedForms.formOnVisiblePage;
    if (this.isInSyncWithOtherTabs || isVisitorWithForm) return false;
    if (storedToken) {
      this.adoptSessionOfOtherTab(storedToken);
      return true;
    }
    const hasExpired = this.commonService.getLocalStorage(EXPIRED_SESSION_KEY) === getExpirationTime(user.value);
    if (hasExpired) return false;
    this.endTabSession().then(() => this.showSignedOutMessage(this.identityProvider.isStillSignedIn));
    return true;
  }

  /** Signs this tab in with the token of another tab, and opens the page with which the user continues. */
  private async adoptSessionOfOtherTab(token: UserToken) {
    const { isTokenRejected, user, hasUnsavedForm } = this;
    const wasVisitor = !user.value;
    this.restoreSession(token);
    const isFirstPageOpen = this.router.navigated;
    if (!isFirstPageOpen) await firstValueFrom(this.pageNavigations);

    const isAskedToSignIn = isTokenRejected && this.dialogs.isShowingErrorCause;
    if (this.isOnSignInPage || isAskedToSignIn) {
      this.commonService.onSessionEnd();
      await this.dialogs.closeAll();
    }
    // The page repeats its rejected API calls when the user returns to it from the sign-in page.
    if (isTokenRejected) await this.openSignInPage();
    if (this.isOnSignInPage) {
      const { Source } = this.router.parseUrl(this.router.url).queryParams;
      await this.setUserContactAndNavigate(Source ?? '', 'login');
      return;
    }

    const userComparison = await this.identifyUser();
    const { latestFormUrl } = this.unsavedForms;
    if (userComparison === 'otherUser') {
      await this.commonService.openNextPage(latestFormUrl ?? '/home');
    } else if (userComparison === 'sameUser' && wasVisitor) {
      // Runs the guards of the visible page again, because it may be open to visitors but not to this account.
      const formUrl = hasUnsavedForm ? latestFormUrl : undefined;
      await this.router.navigateByUrl(formUrl || this.router.url);
    }
  }

  private get isOnSignInPage(): boolean {
    return /^\/sign-in(\?|$)/.test(this.router.url);
  }

  /** Signs out after a delay in milliseconds. Uses several timers in a row if the delay is too long for one. */
  autoLogout(delay: number) {
    const timerDelay = Math.min(Math.max(delay, 0), MAX_TIMER_DELAY);
    const needsAnotherTimer = delay > timerDelay;
    timer(timerDelay)
      .pipe(
        delayWhen(() => (needsAnotherTimer ? of(undefined) : this.commonService.whenSendingEnds)),
        takeUntil(this.user.pipe(skip(1))),
      )
      .subscribe(() => {
        if (needsAnotherTimer) this.autoLogout(delay - timerDelay);
        else this.onSessionExpired();
      });
  }

  private onSessionExpired() {
    if (!this.token) return;
    const hasSessionChanged = this.syncWithOtherTabs();
    if (!hasSessionChanged) this.logoutThisTab();
  }

  /** Signs out in all tabs. After a user action, first asks whether to discard the unsaved forms in this tab. */
  async logout({ isUserAction = true } = {}) {
    if (isUserAction) {
      const confirmation = this.unsavedForms.confirmDiscardForms();
      // Without a dialog, there must be no `await`, because browsers open the sign-out tab only during the click.
      const isConfirmed = typeof confirmation === 'boolean' ? confirmation : await confirmation;
      if (!isConfirmed) return;
    }
    if (this.user.value) this.commonService.removeLocalStorageKey(EXPIRED_SESSION_KEY);
    this.endSession(isUserAction);
  }

  /** Signs out in this tab. In the other tabs, the user can still renew the session. */
  protected logoutThisTab() {
    if (this.isInSyncWithOtherTabs) this.removeStoredToken(this.user.value);
    this.endSession(false);
  }

  /** Ends the session in this tab and at the identity provider, and in the other tabs if they share it. */
  private async endSession(isUserAction: boolean) {
    const { isInSyncWithOtherTabs } = this;
    const tabSessionEnd = this.endTabSession();
    // Must run before the first `await`, because browsers open a new tab only during a click.
    const isStillSignedIn = this.UAEPassLogout(isUserAction);
    // Must run after the sign-out at the identity provider has started, because other tabs then check its state.
    if (isInSyncWithOtherTabs) this.removeStoredToken(null);
    await tabSessionEnd;
    this.showSignedOutMessage(await isStillSignedIn);
  }

  /** Signs out in this tab: closes its pages, removes the data of the user and opens the home page. */
  private async endTabSession() {
    this.hasUnsavedForm = !!this.unsavedForms.latestFormUrl;
    const pagesDiscarded = this.discardOpenPages();
    for (const key of [environment.velmoUser, 'uaepassuserinfo', 'uaepassSource'])
      this.commonService.removeLocalStorageKey(key);
    this.clearSession();
    await Promise.all([pagesDiscarded, this.commonService.openNextPage('/home')]);
  }

  /** Ends the session at the identity provider. Returns whether it may still exist. */
  UAEPassLogout(isUserAction = false): Promise<boolean> {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    return this.identityProvider.signOut(isUserAction);
  }

  /** Shows that the user is signed out. Offers to end the session at the identity provider if it may still exist. */
  protected async showSignedOutMessage(isStillSignedIn: boolean) {
    if (this.user.value) return;
    const titleKey = 'forms.notifications.submit.SuccessfullyLoggedOutTitle';
    const messageKeys = this.getSignedOutMessageKeys(isStillSignedIn);
    const title: string = this.translate.instant(titleKey);
    const messages = messageKeys.map((key): string => this.translate.instant(key));
    const areTextsLoaded = title !== titleKey && messages[0] !== messageKeys[0];
    if (!areTextsLoaded) return;

    // Closes the dialog when the user signs in again in another tab.
    const nextSignIn = this.user.pipe(skip(1), take(1)).subscribe(() => this.dialogs.closeAll());
    const result = await this.showDialog({ title, message: messages.join('<br>'), confirm: isStillSignedIn });
    nextSignIn.unsubscribe();
    const shouldSignOutAtProvider = isStillSignedIn && result === 'onConfirm';
    if (shouldSignOutAtProvider) this.showSignedOutMessage(await this.identityProvider.signOutInNewTab());
    else this.hasUnsavedForm = false;
  }

  private getSignedOutMessageKeys(isStillSignedIn: boolean): string[] {
    const keys: string[] = [];
    if (isStillSignedIn) keys.push('uaepass.message.may-be-left');
    if (this.hasUnsavedForm) keys.push('forms.notifications.submit.formWaits');
    return keys.length ? keys : ['forms.notifications.submit.SuccessfullyLoggedOutDetails'];
  }

  /** Shows a dialog, unless another one is open, and then opens the page for a signed-out user. */
  async showDialog(data: DialogData): Promise<DialogResult> {
    if (await this.dialogs.isOpen()) return undefined;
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
