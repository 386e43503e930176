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
    // a window that sleeps hears nothing of the others, and one in which a visitor is busy follows them on its next page
    merge(
      this.pageNavigations,
      fromEvent<StorageEvent>(window, 'storage').pipe(
        filter(({ key }) => !key || [environment.velmoKey, EXPIRED_SESSION_KEY].includes(key)),
      ),
      fromEvent(document, 'visibilitychange'),
    )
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
    if (this.isInSync || (!user.value && this.unsavedForms.activeForm)) return false;
    if (storedToken) this.adoptSession(storedToken);
    else if (this.commonService.getLocalStorage(EXPIRED_SESSION_KEY) === getExpirationTime(user.value)) return false;
    else this.endTabSession().then(() => this.showSignedOutMessage(this.identityProvider.isStillSignedIn));
    return true;
  }

  private async adoptSession(token: UserToken) {
    const { isTokenRejected, user, hasUnsavedForm } = this;
    const wasVisitor = !user.value;
    this.restoreSession(token);
    // a window that has just opened may hear of the sign-in before its first page is there
    if (!this.router.navigated) await firstValueFrom(this.pageNavigations);
    // whoever was asked to sign in, or has begun to, need not go on
    if (this.isOnSignInPage || (isTokenRejected && this.dialogs.isShowingErrorCause)) {
      this.commonService.onSessionEnd();
      await this.dialogs.closeAll();
    }
    // on return from the sign-in a page asks again for what it was refused
    if (isTokenRejected) await this.openSignInPage();
    if (this.isOnSignInPage) {
      const { Source } = this.router.parseUrl(this.router.url).queryParams;
      return this.setUserContactAndNavigate(Source ?? '', 'login');
    }
    const userComparison = await this.identifyUser();
    const { latestUrl } = this.unsavedForms;
    if (userComparison === 'another') await this.commonService.openNextPage(latestUrl ?? '/home');
    // what is open to visitors may be closed to him
    else if (userComparison && wasVisitor)
      await this.router.navigateByUrl((hasUnsavedForm && latestUrl) || this.router.url);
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
    timer(timerDelay)
      .pipe(
        delayWhen(() => (delay > timerDelay ? of(undefined) : this.commonService.whenSendingEnds)),
        takeUntil(this.user.pipe(skip(1))),
      )
      .subscribe(() => {
        if (delay > timerDelay) this.autoLogout(delay - timerDelay);
        else if (this.token && !this.syncWithOtherTabs()) this.logoutThisTab();
      });
  }

  /** Signs out in all windows. Only "Logout" ends what the person has begun, once he has said so, and only in this one. */
  async logout({ isUserAction = true } = {}) {
    const isConfirmed = !isUserAction || this.unsavedForms.confirmDiscard();
    if (isConfirmed !== true && !(await isConfirmed)) return;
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
    const keys = ['forms.notifications.submit.SuccessfullyLoggedOutTitle'];
    if (isStillSignedIn) keys.push('uaepass.message.may-be-left');
    if (this.hasUnsavedForm) keys.push('forms.notifications.submit.formWaits');
    if (!isStillSignedIn && !this.hasUnsavedForm) keys.push('forms.notifications.submit.SuccessfullyLoggedOutDetails');
    const [title, ...lines] = keys.map((key) => this.translate.instant(key) as string);
    if (title === keys[0] || lines[0] === keys[1]) return;
    // he may sign in again in another window
    const nextSignIn = this.user.pipe(skip(1), take(1)).subscribe(() => this.dialogs.closeAll());
    const result = await this.showDialog({ title, message: lines.join('<br>'), confirm: isStillSignedIn });
    nextSignIn.unsubscribe();
    if (isStillSignedIn && result) this.showSignedOutMessage(await this.identityProvider.signOutInNewTab());
    else this.hasUnsavedForm = false;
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
    const isComplete = typeof accessToken === 'string' && accessToken && typeof tokenType === 'string';
    return isComplete && !Number.isNaN(token.expirationDate.getTime()) ? token : null;
  } catch {
    return null;
  }
}
