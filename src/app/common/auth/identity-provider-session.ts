import { inject, Injectable } from '@angular/core';
import { defer, firstValueFrom } from 'rxjs';
import { BrowserService } from '../../device/browser.service';
import { environment, settings } from '../../settings';
import { CommonService } from '../common.service';
import { storage } from '../storage';

/** URL of the web app to which the identity provider redirects the user after a sign-in or sign-out. */
export const REDIRECT_URI = new URL(environment.UAEPassURL).searchParams.get('redirect_uri') ?? '';

/** Storage key that is set while the user is signed in with the national digital identity. */
export const SIGNED_IN_WITH_IDENTITY_KEY = 'loggedInByUAEPASS';

const { root, portal } = settings.identityProvider;
/** Storage key for the sign-in URL that `assets/authstate.js` opens after the sign-out of the previous user. */
const NEXT_SIGN_IN_KEY = 'uaepassSession';
/** Storage key that is set while the sign-out page of the identity provider is open instead of the app. */
const SIGN_OUT_KEY = 'uaepassSessionEnds';

/**
 * Signs users out at the identity provider, because the next user of the device could otherwise continue their session.
 */
@Injectable({ providedIn: 'root' })
export class IdentityProviderSession {
  private readonly browser = inject(BrowserService);
  private readonly commonService = inject(CommonService);

  /** Whether the user must visit the sign-out page of the identity provider, see `openSignOutPage()`. */
  get needsSignOutPage(): boolean {
    const hasSignedInWithIdentity = storage.get(SIGNED_IN_WITH_IDENTITY_KEY) !== null;
    return hasSignedInWithIdentity && !this.browser.canOpenHiddenWebsites;
  }

  /**
   * Signs the user out at the identity provider in a hidden page, which then redirects to `returnUrl`. Does nothing in a
   * browser, see `openSignOutPage()`.
   */
  async signOut(returnUrl = portal): Promise<void> {
    if (!this.browser.canOpenHiddenWebsites) return;
    const isSignedOut = (url: string) => url.startsWith(returnUrl);
    const signOut = defer(() => this.browser.openUntil(getSignOutUrl(returnUrl), isSignedOut, { hidden: true }));
    await firstValueFrom(this.commonService.withLoadingOverlay(signOut), { defaultValue: undefined });
  }

  /**
   * Replaces the app with the sign-out page of the identity provider, which then leads back to the app. Browsers need
   * this, because they block the cookies of the identity provider in hidden pages.
   */
  openSignOutPage() {
    storage.set(SIGN_OUT_KEY, true);
    location.assign(getSignOutUrl(REDIRECT_URI));
  }

  /** Whether the user has just returned from the sign-out page of the identity provider. Returns true only once. */
  completeSignOut(): boolean {
    const hasSignedOut = storage.get(SIGN_OUT_KEY) !== null;
    storage.remove(SIGN_OUT_KEY);
    return hasSignedOut;
  }

  /**
   * Returns the page that the app must open to start a sign-in. Before the sign-in, the identity provider signs out the
   * previous user of the device, so that nobody continues as another person.
   */
  async getFirstSignInPage(signInUrl: string): Promise<string> {
    if (this.browser.canOpenHiddenWebsites) {
      await this.signOut();
      return signInUrl;
    }
    // A browser opens the sign-out page first. Then the script assets/authstate.js opens the stored sign-in page.
    storage.set(NEXT_SIGN_IN_KEY, signInUrl);
    return getSignOutUrl(REDIRECT_URI);
  }
}

const getSignOutUrl = (returnUrl: string) => `${root}/idshub/logout?redirect_uri=${encodeURIComponent(returnUrl)}`;
