import { inject, Injectable } from '@angular/core';
import { filter, finalize, firstValueFrom, fromEvent, merge, Observable, take, takeUntil, timer } from 'rxjs';
import { BrowserService } from '../../device/browser.service';
import { environment, settings } from '../../settings';
import { CommonService } from '../common.service';
import { storage } from '../storage';

/** Where the provider returns to the web app, after a sign-in and after a sign-out. */
export const REDIRECT_URI = new URL(environment.UAEPassURL).searchParams.get('redirect_uri') ?? '';

const { root, portal } = settings.identityProvider;
/**
 * Tells all windows whether the provider has somebody signed in, or is just signing him out. Instead it may hold the address
 * at which the next one signs in then: assets/authstate.js leads there.
 */
const SESSION_KEY = 'uaepassSession';
const SIGNED_IN = 'open';
const SIGNING_OUT = 'ending';
/** Tells this window that it has begun to end it there, and has not heard how that went. */
const SIGN_OUT_STARTED_KEY = 'uaepassSessionEnds';
/** How long a hidden page of the provider may take. */
const SIGN_OUT_TIMEOUT = 8_000;

/**
 * The sign-in that the identity provider keeps for itself. Until it is ended too, the provider answers whoever asks next that
 * he is the same person.
 *
 * The installed app ends it out of sight. Browsers withhold the provider's cookies from a hidden page: there it has to be seen,
 * in a window of its own or, where those are refused, in this one, and that takes a press.
 */
@Injectable({ providedIn: 'root' })
export class IdentityProviderSession {
  private readonly browser = inject(BrowserService);
  private readonly commonService = inject(CommonService);

  private signOutInProgress?: Promise<boolean>;

  /** Somebody has signed in there. */
  markSignedIn() {
    storage.set(SESSION_KEY, SIGNED_IN);
  }

  /** Whether a browser still has it, and nobody is ending it. */
  get isStillSignedIn(): boolean {
    return this.browser.needsUserActivation && storage.get(SESSION_KEY) === SIGNED_IN;
  }

  /** Ends it; without a press, a browser may not allow that. Answers whether it may be left. */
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

  /** Ends what somebody else may have left there. Answers with the way to the address at which the next one signs in. */
  async prepareSignIn(signInUrl: string): Promise<string> {
    if (!storage.get(SESSION_KEY)) return signInUrl;
    if (!this.browser.needsUserActivation) {
      await this.signOutWithOverlay();
      return signInUrl;
    }
    storage.set(SESSION_KEY, signInUrl);
    return storage.isUnavailable ? signInUrl : getSignOutUrl(REDIRECT_URI);
  }

  /** Ends it in a browser at a press. A second one waits for the first. */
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
    const signOutReturns = page.events.pipe(filter(({ type }) => type === 'loadstart'));
    // it may do so late
    signOutReturns.subscribe(() => {
      this.completeSignOut();
      page.close();
    });
    // the window of a provider that isolates its pages seems to be closed, and comes back by itself
    const appBecomesVisible = merge(page.events, fromEvent(document, 'visibilitychange')).pipe(
      filter(() => !document.hidden),
    );
    await firstValueFrom(merge(signOutReturns, appBecomesVisible));
    return this.consumeUnfinishedSignOut();
  }

  /** Whether this window has wanted to end it, and has come back some other way. It is told once. */
  consumeUnfinishedSignOut(): boolean {
    const isUnfinished = !!storage.get(SIGN_OUT_STARTED_KEY) && storage.get(SESSION_KEY) === SIGNING_OUT;
    storage.remove(SIGN_OUT_STARTED_KEY);
    return isUnfinished;
  }

  /** Whether somebody who comes from the provider without an answer has been signed out there. */
  completeSignOut(): boolean {
    const isSignedOut = storage.get(SESSION_KEY) === SIGNING_OUT || storage.isUnavailable;
    if (isSignedOut) storage.remove(SESSION_KEY);
    return isSignedOut;
  }

  /** Opens the provider's page out of sight until it returns to an address. */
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
