import { inject, Injectable } from '@angular/core';
import { filter, finalize, firstValueFrom, fromEvent, merge, Observable, take, takeUntil, timer } from 'rxjs';
import { BrowserService, ExternalPageEvent } from '../../device/browser.service';
import { environment, settings } from '../../settings';
import { CommonService } from '../common.service';
import { storage } from '../storage';

/** URL of the web app to which the identity provider redirects the user after a sign-in or sign-out. */
export const REDIRECT_URI = new URL(environment.UAEPassURL).searchParams.get('redirect_uri') ?? '';

const { root, portal } = settings.identityProvider;
/**
 * Storage key for the session at the identity provider. The value is `SIGNED_IN`, `SIGNING_OUT`, or the URL to open
 * after the sign-out.
 */
const SESSION_KEY = 'uaepassSession';
const SIGNED_IN = 'open';
const SIGNING_OUT = 'ending';
/** Storage key that marks the browser tab in which the user has started to sign out at the identity provider. */
const SIGN_OUT_STARTED_KEY = 'uaepassSessionEnds';
/** Milliseconds after which the app closes a hidden sign-out page that has not responded. */
const SIGN_OUT_TIMEOUT = 8_000;

/**
 * Manages the session of the user at the identity provider. This session must end when the user signs out of the app,
 * because the next user of the device could otherwise continue it.
 */
@Injectable({ providedIn: 'root' })
export class IdentityProviderSession {
  private readonly browser = inject(BrowserService);
  private readonly commonService = inject(CommonService);

  private signOutInProgress?: Promise<boolean>;

  storeSignedInState() {
    storage.set(SESSION_KEY, SIGNED_IN);
  }

  /**
   * Whether the user may still be signed in at the identity provider. Always false in the installed app, because it
   * signs the user out automatically.
   */
  get isStillSignedIn(): boolean {
    return this.browser.needsUserActivation && storage.get(SESSION_KEY) === SIGNED_IN;
  }

  /** Signs the user out at the identity provider. Returns true if the user may still be signed in there. */
  async signOut(isUserAction: boolean): Promise<boolean> {
    if (!this.browser.needsUserActivation) {
      this.signOutWithLoadingOverlay();
      return false;
    }
    if (!storage.get(SESSION_KEY)) return false;
    // Browsers block the cookies of the identity provider in hidden pages, so the sign-out needs a visible page.
    if (isUserAction) return this.signOutInNewTab();
    this.signOutInHiddenPage(portal).subscribe();
    return true;
  }

  private signOutWithLoadingOverlay(): Promise<unknown> {
    storage.remove(SESSION_KEY);
    const hiddenSignOut = this.commonService.withLoadingOverlay(this.signOutInHiddenPage(portal));
    return firstValueFrom(hiddenSignOut, { defaultValue: undefined });
  }

  /**
   * Signs the previous user out at the identity provider before a new sign-in. Returns the URL that the app must open
   * next.
   */
  async prepareSignIn(signInUrl: string): Promise<string> {
    if (!storage.get(SESSION_KEY)) return signInUrl;
    if (!this.browser.needsUserActivation) {
      await this.signOutWithLoadingOverlay();
      return signInUrl;
    }
    // After the sign-out, `assets/authstate.js` opens this URL.
    storage.set(SESSION_KEY, signInUrl);
    return storage.isUnavailable ? signInUrl : getSignOutUrl(REDIRECT_URI);
  }

  /**
   * Signs the user out at the identity provider in a new browser tab. Returns true if the user closes this tab before
   * the sign-out is complete.
   */
  signOutInNewTab(): Promise<boolean> {
    this.signOutInProgress ??= this.openSignOutPage().finally(() => {
      this.signOutInProgress = undefined;
    });
    return this.signOutInProgress;
  }

  private async openSignOutPage(): Promise<boolean> {
    storage.set(SESSION_KEY, SIGNING_OUT);
    storage.set(SIGN_OUT_STARTED_KEY, true, { isTabOnly: true });
    const page = this.browser.open(getSignOutUrl(REDIRECT_URI));
    const redirectToApp = page.events.pipe(filter(({ type }) => type === 'loadstart'));
    // Stays subscribed, because the identity provider may redirect the tab after this method has returned.
    redirectToApp.subscribe(() => {
      this.completeSignOut();
      page.close();
    });
    // Some browsers report the new tab as closed while it is still open. So the app also waits until the user returns
    // to the app.
    const appBecomesVisible = merge(page.events, fromEvent(document, 'visibilitychange')).pipe(
      filter(() => !document.hidden),
    );
    await firstValueFrom(merge(redirectToApp, appBecomesVisible));
    return this.detectUnfinishedSignOut();
  }

  /**
   * Whether the user has started but not finished the sign-out at the identity provider. Returns true only once for
   * each sign-out.
   */
  detectUnfinishedSignOut(): boolean {
    const isUnfinished = !!storage.get(SIGN_OUT_STARTED_KEY) && storage.get(SESSION_KEY) === SIGNING_OUT;
    storage.remove(SIGN_OUT_STARTED_KEY);
    return isUnfinished;
  }

  /**
   * Removes the stored session state after the identity provider has signed the user out. Returns false if no sign-out
   * was in progress.
   */
  completeSignOut(): boolean {
    const isSignedOut = storage.get(SESSION_KEY) === SIGNING_OUT || storage.isUnavailable;
    if (isSignedOut) storage.remove(SESSION_KEY);
    return isSignedOut;
  }

  /**
   * Signs the user out at the identity provider in a hidden browser page. Closes this page after the redirect to
   * `returnUrl` or after a timeout.
   */
  signOutInHiddenPage(returnUrl: string): Observable<unknown> {
    const page = this.browser.open(getSignOutUrl(returnUrl), { hidden: true });
    const isOnOtherPage = ({ type, url }: ExternalPageEvent) => type === 'loadstart' && !url.startsWith(returnUrl);
    return page.events.pipe(
      filter((event) => !isOnOtherPage(event)),
      take(1),
      takeUntil(timer(SIGN_OUT_TIMEOUT)),
      finalize(() => page.close()),
    );
  }
}

const getSignOutUrl = (returnUrl: string) => `${root}/idshub/logout?redirect_uri=${encodeURIComponent(returnUrl)}`;
