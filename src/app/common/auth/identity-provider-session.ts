import { inject, Injectable } from '@angular/core';
import { filter, finalize, firstValueFrom, fromEvent, merge, Observable, take, takeUntil, timer } from 'rxjs';
import { BrowserService } from '../../device/browser.service';
import { environment, settings } from '../../settings';
import { CommonService } from '../common.service';
import { storage } from '../storage';

/** URL of the web app to which the identity provider redirects after a sign-in or sign-out. */
export const REDIRECT_URI = new URL(environment.UAEPassURL).searchParams.get('redirect_uri') ?? '';

const { root, portal } = settings.identityProvider;
/**
 * Storage key for the state of the session at the identity provider: `SIGNED_IN`, `SIGNING_OUT`, or the URL of the next
 * sign-in, which `assets/authstate.js` opens after the sign-out.
 */
const SESSION_KEY = 'uaepassSession';
const SIGNED_IN = 'open';
const SIGNING_OUT = 'ending';
/** Storage key that marks this tab while it waits for a sign-out at the identity provider. */
const SIGN_OUT_STARTED_KEY = 'uaepassSessionEnds';
/** Milliseconds after which the app closes a hidden page of the identity provider. */
const SIGN_OUT_TIMEOUT = 8_000;

/**
 * The user's session at the identity provider. It must end with the session of the app, because otherwise the provider
 * would sign in the next person as the same user.
 *
 * The installed app ends it in a hidden page. Browsers block the cookies of the provider in hidden pages, so there the
 * sign-out needs a visible page, which only a click can open.
 */
@Injectable({ providedIn: 'root' })
export class IdentityProviderSession {
  private readonly browser = inject(BrowserService);
  private readonly commonService = inject(CommonService);

  private signOutInProgress?: Promise<boolean>;

  /** Stores that the user has signed in at the identity provider. */
  markSignedIn() {
    storage.set(SESSION_KEY, SIGNED_IN);
  }

  /** Whether the browser may still have a session at the identity provider. Always false in the installed app. */
  get isStillSignedIn(): boolean {
    return this.browser.needsUserActivation && storage.get(SESSION_KEY) === SIGNED_IN;
  }

  /**
   * Ends the session at the identity provider. Returns whether it may still exist, because a browser can only end it
   * reliably after a click.
   */
  async signOut(isUserAction: boolean): Promise<boolean> {
    if (!this.browser.needsUserActivation) {
      this.signOutWithOverlay();
      return false;
    }
    if (!storage.get(SESSION_KEY)) return false;
    if (isUserAction) return this.signOutInNewTab();
    this.signOutInHiddenPage(portal).subscribe();
    return true;
  }

  private signOutWithOverlay(): Promise<unknown> {
    storage.remove(SESSION_KEY);
    const hiddenSignOut = this.commonService.withLoadingOverlay(this.signOutInHiddenPage(portal));
    return firstValueFrom(hiddenSignOut, { defaultValue: undefined });
  }

  /**
   * Ends the session of the previous user, so that another one can sign in. Returns the URL to open: the sign-in page,
   * or in a browser the sign-out page, which then redirects to the sign-in page.
   */
  async prepareSignIn(signInUrl: string): Promise<string> {
    if (!storage.get(SESSION_KEY)) return signInUrl;
    if (!this.browser.needsUserActivation) {
      await this.signOutWithOverlay();
      return signInUrl;
    }
    storage.set(SESSION_KEY, signInUrl);
    return storage.isUnavailable ? signInUrl : getSignOutUrl(REDIRECT_URI);
  }

  /** Ends the session in a new browser tab. Returns true if the user has closed the tab before the sign-out. */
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
    // The redirect may happen after this function has returned.
    redirectToApp.subscribe(() => {
      this.completeSignOut();
      page.close();
    });
    // An isolated page of the provider looks closed at once, so the app also waits until it is visible again.
    const appBecomesVisible = merge(page.events, fromEvent(document, 'visibilitychange')).pipe(
      filter(() => !document.hidden),
    );
    await firstValueFrom(merge(redirectToApp, appBecomesVisible));
    return this.consumeUnfinishedSignOut();
  }

  /**
   * Whether this tab has started a sign-out at the identity provider that was not completed. Returns true only once.
   */
  consumeUnfinishedSignOut(): boolean {
    const isUnfinished = !!storage.get(SIGN_OUT_STARTED_KEY) && storage.get(SESSION_KEY) === SIGNING_OUT;
    storage.remove(SIGN_OUT_STARTED_KEY);
    return isUnfinished;
  }

  /** Whether a user who returns from the identity provider without a sign-in has been signed out there. */
  completeSignOut(): boolean {
    const isSignedOut = storage.get(SESSION_KEY) === SIGNING_OUT || storage.isUnavailable;
    if (isSignedOut) storage.remove(SESSION_KEY);
    return isSignedOut;
  }

  /**
   * Opens the sign-out page of the identity provider in a hidden page, and closes it after the redirect or a timeout.
   */
  signOutInHiddenPage(returnUrl: string): Observable<unknown> {
    const page = this.browser.open(getSignOutUrl(returnUrl), { hidden: true });
    return page.events.pipe(
      filter(({ type, url }) => type !== 'loadstart' || url.startsWith(returnUrl)),
      take(1),
      takeUntil(timer(SIGN_OUT_TIMEOUT)),
      finalize(() => page.close()),
    );
  }
}

const getSignOutUrl = (returnUrl: string) => `${root}/idshub/logout?redirect_uri=${encodeURIComponent(returnUrl)}`;
