import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { delayWhen, filter, firstValueFrom, fromEvent, merge, of, skip, take, takeUntil, timer } from 'rxjs';
import { environment } from '../../settings';
import { DialogData, DialogResult } from '../dialog/dialog-data';
import { ProviderSession } from './provider-session';
import { SignedInPerson, UserToken } from './signed-in-person';

/** Where a sign-in that has run out leaves its end behind, by which the other windows know it. */
const RUN_OUT = 'runOut';
const LONGEST_TIMER = 2 ** 31 - 1;

/** The sign-in that all windows of the app share, and its ends: in all of them, in this one, and at the identity provider. */
export abstract class SharedSignIn extends SignedInPerson {
  protected readonly provider = inject(ProviderSession);
  private readonly translate = inject(TranslateService);
  /** He is being told that he is signed out, and finds then what he has begun. */
  private waits = false;

  constructor() {
    super();
    // a window that sleeps hears nothing of the others, and one in which a visitor is busy follows them on its next page
    merge(
      this.pages,
      fromEvent<StorageEvent>(window, 'storage').pipe(
        filter(({ key }) => !key || [environment.velmoKey, RUN_OUT].includes(key)),
      ),
      fromEvent(document, 'visibilitychange'),
    )
      .pipe(delayWhen(() => this.commonService.whenSent))
      .subscribe(() => this.follow());
  }

  protected get stored(): UserToken | null {
    return readToken(this.commonService.getLocalStorage(environment.velmoKey) ?? '');
  }

  /** Whether all windows have the sign-in of this one, or none. */
  private get isShared(): boolean {
    return this.stored?.accessToken === this.user.value?.accessToken;
  }

  /** Removes the sign-in of all windows. What they have open stays where it has only run out. */
  protected removeStored(outdated: UserToken | null) {
    if (outdated) this.commonService.setLocalStorage(RUN_OUT, endOf(outdated));
    this.commonService.removeLocalStorageKey(environment.velmoKey);
  }

  protected restore(token: UserToken) {
    this.begin(token);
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
  follow(): boolean {
    const { stored, user } = this;
    if (this.isShared || (!user.value && this.begunForms.onShow)) return false;
    if (stored) this.adopt(stored);
    else if (this.commonService.getLocalStorage(RUN_OUT) === endOf(user.value)) return false;
    else this.leaveWindow().then(() => this.tellSignedOut(this.provider.isLeft));
    return true;
  }

  private async adopt(token: UserToken) {
    const { lapsed, user, waits } = this;
    const isVisitor = !user.value;
    this.restore(token);
    // a window that has just opened may hear of the sign-in before its first page is there
    if (!this.router.navigated) await firstValueFrom(this.pages);
    // whoever was asked to sign in, or has begun to, need not go on
    if (this.isAtSignIn || (lapsed && this.dialogs.explains)) {
      this.commonService.endSession();
      await this.dialogs.closeAll();
    }
    // on return from the sign-in a page asks again for what it was refused
    if (lapsed) await this.leadToSignIn();
    if (this.isAtSignIn) {
      const { Source } = this.router.parseUrl(this.router.url).queryParams;
      return this.setUserContactAndNavigate(Source ?? '', 'login');
    }
    const whose = await this.identify();
    const { newest } = this.begunForms;
    if (whose === 'another') await this.commonService.openNextPage(newest ?? '/home');
    // what is open to visitors may be closed to him
    else if (whose && isVisitor) await this.router.navigateByUrl((waits && newest) || this.router.url);
  }

  private get isAtSignIn(): boolean {
    return /^\/sign-in(\?|$)/.test(this.router.url);
  }

  /**
   * Signs out after a delay, unless somebody else has signed in or the back office has refused the token by then. A
   * delay longer than a timer can hold is waited for in steps.
   */
  autoLogout(delay: number) {
    const step = Math.min(Math.max(delay, 0), LONGEST_TIMER);
    timer(step)
      .pipe(
        delayWhen(() => (delay > step ? of(undefined) : this.commonService.whenSent)),
        takeUntil(this.user.pipe(skip(1))),
      )
      .subscribe(() => {
        if (delay > step) this.autoLogout(delay - step);
        else if (this.token && !this.follow()) this.logoutHere();
      });
  }

  /** Signs out in all windows. Only "Logout" ends what the person has begun, once he has said so, and only in this one. */
  async logout({ isPressed = true } = {}) {
    const mayEnd = !isPressed || this.begunForms.giveUp();
    if (mayEnd !== true && !(await mayEnd)) return;
    if (this.user.value) this.commonService.removeLocalStorageKey(RUN_OUT);
    this.leaveWindowAndProvider(isPressed);
  }

  /** Signs out in this window; in the others he can still renew his sign-in. */
  protected logoutHere() {
    if (this.isShared) this.removeStored(this.user.value);
    this.leaveWindowAndProvider(false);
  }

  private async leaveWindowAndProvider(isPressed: boolean) {
    const { isShared } = this;
    const leaving = this.leaveWindow();
    // a window opens in the press itself
    const isLeft = this.UAEPassLogout(isPressed);
    // with this the other windows ask whether the provider still knows him
    if (isShared) this.removeStored(null);
    await leaving;
    this.tellSignedOut(await isLeft);
  }

  private async leaveWindow() {
    this.waits = !!this.begunForms.newest;
    const closed = this.closePages();
    for (const key of [environment.velmoUser, 'uaepassuserinfo', 'uaepassSource'])
      this.commonService.removeLocalStorageKey(key);
    this.forget();
    await Promise.all([closed, this.commonService.openNextPage('/home')]);
  }

  /** Ends the sign-in at the identity provider. Answers whether it may have been left. */
  UAEPassLogout(isPressed = false): Promise<boolean> {
    this.commonService.removeLocalStorageKey('loggedInByUAEPASS');
    return this.provider.end(isPressed);
  }

  /** Where the identity provider may still know the person, he can end that too. */
  protected async tellSignedOut(isLeft: boolean) {
    if (this.user.value) return;
    const keys = ['forms.notifications.submit.SuccessfullyLoggedOutTitle'];
    if (isLeft) keys.push('uaepass.message.may-be-left');
    if (this.waits) keys.push('forms.notifications.submit.formWaits');
    if (!isLeft && !this.waits) keys.push('forms.notifications.submit.SuccessfullyLoggedOutDetails');
    const [title, ...lines] = keys.map((key) => this.translate.instant(key) as string);
    if (title === keys[0] || lines[0] === keys[1]) return;
    // he may sign in again in another window
    const returns = this.user.pipe(skip(1), take(1)).subscribe(() => this.dialogs.closeAll());
    const answer = await this.showDialog({ title, message: lines.join('<br>'), confirm: isLeft });
    returns.unsubscribe();
    if (isLeft && answer) this.tellSignedOut(await this.provider.endInSight());
    else this.waits = false;
  }

  async showDialog(data: DialogData): Promise<DialogResult> {
    if (await this.dialogs.isOpen()) return undefined;
    const answer = await this.dialogs.open(data);
    // whoever signs in next may be somebody else
    this.commonService.openNextPage(this.waits ? '/sign-in' : '/home');
    return answer;
  }
}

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
