import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { delayWhen, filter, firstValueFrom, fromEvent, merge, of, skip, take, takeUntil, timer } from 'rxjs';
import { environment } from '../../settings';
import { DialogData, DialogResult } from '../dialog/dialog-data';
import { IdentityProviderSession } from './identity-provider-session';
import { UserSession, UserToken } from './user-session';

/** Where a sign-in that has run out leaves its end behind, by which the other windows know it. */
const EXPIRED_SESSION_KEY = 'runOut';
const MAX_TIMER_DELAY = 2 ** 31 - 1;

/** The sign-in that all windows of the app share, and its ends: in all of them, in this one, and at the identity provider. */
export abstract class SharedSession extends UserSession {
  protected readonly identityProvider = inject(IdentityProviderSession);
  private readonly translate = inject(TranslateService);
  /** He is being told that he is signed out, and finds then what he has begun. */
  private hasUnsavedForm = false;

  constructor() {
    super();
    const sessionChanges = fromEvent<StorageEvent>(window, 'storage').pipe(
      filter(({ key }) => key === null || key === environment.velmoKey || key === EXPIRED_SESSION_KEY),
    );
    // A suspended tab receives no storage events, and a visitor with an unsaved form is only signed in on the next page.
    merge(this.pageNavigations, sessionChanges, fromEvent(document, 'visibilitychange'))
      .pipe(delayWhen(() => this.commonService.whenSendingEnds))
      .subscribe(() => this.syncWithOtherTabs());
  }

  protected get storedToken(): UserToken | null {
    return parseToken(this.commonService.getLocalStorage(environment.velmoKey) ?? '');
  }

  /** Whether all windows have the sign-in of this one, or none. */
  private get isInSync(): boolean {
    return this.storedToken?.accessToken === this.user.value?.accessToken;
  }

  /** Removes the sign-in of all windows. What they have open stays where it has only run out. */
  protected removeStoredToken(expiredToken: UserToken | null) {
    if (expiredToken) this.commonService.setLocalStorage(EXPIRED_SESSION_KEY, getExpirationTime(expiredToken));
    this.commonService.removeLocalStorageKey(environment.velmoKey);
  }

  protected restoreSession(token: UserToken) {
    this.startSession(token);
    this.autoLogout(token.expirationDate.getTime() - Date.now());
  }

  /**
   * What another window has done holds here too, be it that this one has slept meanwhile:
   *
   * - Somebody has signed in there: he is signed in here. What is open stays his, and ends for anybody else. A visitor who
   *   has a begun form before him stays a visitor until he has sent or left it.
   * - The person has signed out, or emptied the storage: he is signed out here, and what is open ends.
   * - The sign-in has run out, or was refused, and he has let it go: here he can still renew it, and what is open stays.
   *
   * Answers whether the sign-in of this window is another one now, or none.
   */
  syncWithOtherTabs(): boolean {
    const { storedToken, user } = this;
    const isVisitorWithForm = !user.value && this.unsavedForms.activeForm;
    if (this.isInSync || isVisitorWithForm) return false;
    if (storedToken) {
      this.adoptSession(storedToken);
      return true;
    }
    const hasExpired = this.commonService.getLocalStorage(EXPIRED_SESSION_KEY) === getExpirationTime(user.value);
    if (hasExpired) return false;
    this.endTabSession().then(() => this.showSignedOutMessage(this.identityProvider.isStillSignedIn));
    return true;
  }

  /** Signs this tab in with the token of another tab, and opens the page with which the user continues. */
  private async adoptSession(token: UserToken) {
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
    const { latestUrl } = this.unsavedForms;
    if (userComparison === 'otherUser') {
      await this.commonService.openNextPage(latestUrl ?? '/home');
    } else if (userComparison === 'sameUser' && wasVisitor) {
      // Runs the guards of the visible page again, because it may be open to visitors but not to this account.
      const formUrl = hasUnsavedForm ? latestUrl : undefined;
      await this.router.navigateByUrl(formUrl || this.router.url);
    }
  }

  private get isOnSignInPage(): boolean {
    return /^\/sign-in(\?|$)/.test(this.router.url);
  }

  /**
   * Signs out after a delay, unless somebody else has signed in or the back office has refused the token by then. A
   * delay longer than a timer can hold is waited for in steps.
   */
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

  /** Signs out in all windows. Only "Logout" ends what the person has begun, once he has said so, and only in this one. */
  async logout({ isUserAction = true } = {}) {
    if (isUserAction) {
      const confirmation = this.unsavedForms.confirmDiscard();
      // Awaits nothing without a dialog, because the sign-out opens a browser tab, which must happen during the click.
      const isConfirmed = typeof confirmation === 'boolean' ? confirmation : await confirmation;
      if (!isConfirmed) return;
    }
    if (this.user.value) this.commonService.removeLocalStorageKey(EXPIRED_SESSION_KEY);
    this.endSession(isUserAction);
  }

  /** Signs out in this window; in the others he can still renew his sign-in. */
  protected logoutThisTab() {
    if (this.isInSync) this.removeStoredToken(this.user.value);
    this.endSession(false);
  }

  private async endSession(isUserAction: boolean) {
    const { isInSync } = this;
    const tabSessionEnd = this.endTabSession();
    // a window opens in the press itself
    const isStillSignedIn = this.UAEPassLogout(isUserAction);
    // with this the other windows ask whether the provider still knows him
    if (isInSync) this.removeStoredToken(null);
    await tabSessionEnd;
    this.showSignedOutMessage(await isStillSignedIn);
  }

  private async endTabSession() {
    this.hasUnsavedForm = !!this.unsavedForms.latestUrl;
    const pagesDiscarded = this.discardOpenPages();
    for (const key of [environment.velmoUser, 'uaepassuserinfo', 'uaepassSource'])
      this.commonService.removeLocalStorageKey(key);
    this.clearSession();
    await Promise.all([pagesDiscarded, this.commonService.openNextPage('/home')]);
  }

  /** Ends the sign-in at the identity provider. Answers whether it may have been left. */
  UAEPassLogout(isUserAction = false): Promise<boolean> {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    return this.identityProvider.signOut(isUserAction);
  }

  /** Where the identity provider may still know the person, he can end that too. */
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

  async showDialog(data: DialogData): Promise<DialogResult> {
    if (await this.dialogs.isOpen()) return undefined;
    const result = await this.dialogs.open(data);
    // whoever signs in next may be somebody else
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
