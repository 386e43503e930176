import { inject, Injectable } from '@angular/core';
import { defer, firstValueFrom, fromEvent, take, timeout } from 'rxjs';
import { BrowserService } from '../../device/browser.service';
import { environment, settings } from '../../settings';
import { CommonService } from '../common.service';
import { Drafts } from '../navigation/drafts';
import { storage } from '../storage';

/** URL of the web app to which the identity provider redirects the user after a sign-in or sign-out. */
export const REDIRECT_URI = new URL(environment.UAEPassURL).searchParams.get('redirect_uri') ?? '';

/** Storage key that is set while the user is signed in with the national digital identity. */
export const SIGNED_IN_WITH_IDENTITY_KEY = 'loggedInByUAEPASS';

const { root, portal } = settings.identityProvider;
/** Storage key that is set while the user of this device may still be signed in at the identity provider. */
const OPEN_SESSION_KEY = 'uaepassSessionOpen';
/** Storage key for the sign-in URL that `assets/authstate.js` opens after the sign-out of the previous user. */
const NEXT_SIGN_IN_KEY = 'uaepassSession';
/** Storage key that is set while the sign-out page of the identity provider is open instead of the app. */
const SIGN_OUT_KEY = 'uaepassSessionEnds';
/** Milliseconds after which the app stops waiting for the identity provider. */
const RESPONSE_TIMEOUT = 5_000;

/**
 * Signs users out at the identity provider, because the next user of the device could otherwise continue their session.
 * Phones load its sign-out page in the background. In a browser, this page replaces the app and then leads back to it,
 * because browsers block the cookies of the identity provider in hidden pages.
 */
@Injectable({ providedIn: 'root' })
export class IdentityProviderSession {
  private readonly browser = inject(BrowserService);
  private readonly commonService = inject(CommonService);
  private readonly drafts = inject(Drafts);

  /** Resolves when the latest sign-out in the background has ended. */
  private backgroundSignOut = Promise.resolve();

  /** Call this when a user has signed in at the identity provider, also if they have no account. */
  markAsOpen() {
    storage.set(OPEN_SESSION_KEY, true);
    // The sign-out page of an earlier user may have failed to load. The app must not wait for it any longer.
    storage.remove(SIGN_OUT_KEY);
  }

  private get hasOpenSession(): boolean {
    return storage.get(OPEN_SESSION_KEY) !== null;
  }

  /**
   * Signs the user out at the identity provider. Returns whether its sign-out page replaces the app, which deletes all
   * unsaved input. If this is not possible, the next sign-out or sign-in ends the session.
   */
  async signOut(canReplaceApp: boolean): Promise<boolean> {
    if (this.browser.canOpenHiddenWebsites) {
      this.signOutInBackground(portal);
      return false;
    }
    const opensSignOutPage = this.hasOpenSession && canReplaceApp && (await this.isProviderAvailable());
    if (opensSignOutPage) this.openSignOutPage();
    return opensSignOutPage;
  }

  /** Whether the identity provider responds. Otherwise the user would see an error page of the browser. */
  private async isProviderAvailable(): Promise<boolean> {
    // The app cannot read the response, because it comes from another website.
    const response = defer(() => fetch(root, { mode: 'no-cors', cache: 'no-store' }));
    return !!(await this.commonService.send(response.pipe(timeout(RESPONSE_TIMEOUT))));
  }

  /** Replaces the app with the sign-out page of the identity provider, which then leads back to the app. */
  private openSignOutPage() {
    storage.set(SIGN_OUT_KEY, true);
    // Otherwise `assets/authstate.js` would continue a sign-in that the user has cancelled.
    storage.remove(NEXT_SIGN_IN_KEY);
    // Otherwise the browser would ask this user about the drafts of earlier users.
    this.drafts.deleteAllInput();
    // Until the sign-out page replaces the app, the user must not enter anything that would be lost.
    const appIsReplaced = fromEvent(window, 'pagehide').pipe(take(1));
    this.commonService.withLoadingOverlay(appIsReplaced).subscribe();
    location.assign(getSignOutUrl(REDIRECT_URI));
  }

  /** Whether the user has just returned from the sign-out page of the identity provider. Returns true only once. */
  completeSignOut(): boolean {
    const hasSignedOut = storage.get(SIGN_OUT_KEY) !== null;
    if (hasSignedOut) storage.remove(OPEN_SESSION_KEY);
    storage.remove(SIGN_OUT_KEY);
    return hasSignedOut;
  }

  /**
   * Signs the user out in the background. The sign-out page then redirects to `returnUrl`. Does nothing in a browser, see
   * `signOut()`.
   */
  signOutInBackground(returnUrl: string) {
    this.backgroundSignOut = this.loadSignOutPage(returnUrl);
  }

  /**
   * Loads the sign-out page in a hidden page of the phone app. If it does not respond, the session still counts as open, so
   * that the next sign-out or sign-in repeats this.
   */
  private async loadSignOutPage(returnUrl: string): Promise<void> {
    if (!this.hasOpenSession || !this.browser.canOpenHiddenWebsites) return;
    const isSignedOut = (url: string) => url.startsWith(returnUrl);
    const signOut = this.browser.openUntil(getSignOutUrl(returnUrl), isSignedOut, { hidden: true });
    const redirectUrl = await signOut.catch(() => undefined);
    if (redirectUrl) storage.remove(OPEN_SESSION_KEY);
  }

  /**
   * Signs out the previous user of the device before the next one signs in, so that nobody continues as another person.
   * Returns the URL that the app must open for the sign-in.
   */
  async prepareSignIn(signInUrl: string): Promise<string> {
    if (this.browser.canOpenHiddenWebsites) {
      const signOut = defer(() => this.finishSignOut());
      await firstValueFrom(this.commonService.withLoadingOverlay(signOut), { defaultValue: undefined });
      return signInUrl;
    }
    // A browser opens the sign-out page first. Then the script assets/authstate.js opens the stored sign-in page.
    storage.set(NEXT_SIGN_IN_KEY, signInUrl);
    return getSignOutUrl(REDIRECT_URI);
  }

  /** Waits for the sign-out in the background. Repeats it if it has failed, for example without a connection. */
  private async finishSignOut(): Promise<void> {
    await this.backgroundSignOut;
    await this.loadSignOutPage(portal);
  }
}

const getSignOutUrl = (returnUrl: string) => `${root}/idshub/logout?redirect_uri=${encodeURIComponent(returnUrl)}`;
