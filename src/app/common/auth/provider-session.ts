import { inject, Injectable } from '@angular/core';
import { filter, finalize, firstValueFrom, fromEvent, merge, Observable, take, takeUntil, timer } from 'rxjs';
import { BrowserService } from '../../device/browser.service';
import { environment, settings } from '../../settings';
import { CommonService } from '../common.service';
import { storage } from '../storage';

/** Where the provider returns to the web app, after a sign-in and after a sign-out. */
export const WEB_ADDRESS = new URL(environment.UAEPassURL).searchParams.get('redirect_uri') ?? '';

const { root, portal } = settings.identityProvider;
/**
 * Tells all windows whether the provider has somebody signed in, or is just signing him out. Instead it may hold the address
 * at which the next one signs in then: assets/authstate.js leads there.
 */
const KEY = 'uaepassSession';
const OPEN = 'open';
const ENDING = 'ending';
/** Tells this window that it has begun to end it there, and has not heard how that went. */
const BEGUN = 'uaepassSessionEnds';
/** How long a hidden page of the provider may take. */
const PATIENCE = 8_000;

/**
 * The sign-in that the identity provider keeps for itself. Until it is ended too, the provider answers whoever asks next that
 * he is the same person.
 *
 * The installed app ends it out of sight. Browsers withhold the provider's cookies from a hidden page: there it has to be seen,
 * in a window of its own or, where those are refused, in this one, and that takes a press.
 */
@Injectable({ providedIn: 'root' })
export class ProviderSession {
  private readonly browser = inject(BrowserService);
  private readonly commonService = inject(CommonService);

  private ending?: Promise<boolean>;

  /** Somebody has signed in there. */
  begin() {
    storage.set(KEY, OPEN);
  }

  /** Whether a browser still has it, and nobody is ending it. */
  get isLeft(): boolean {
    return this.browser.needsTap && storage.get(KEY) === OPEN;
  }

  /** Ends it; without a press, a browser may not allow that. Answers whether it may be left. */
  async end(isPressed: boolean): Promise<boolean> {
    if (!this.browser.needsTap) {
      this.endUnseen();
      return false;
    }
    if (!storage.get(KEY)) return false;
    if (isPressed) return this.endInSight();
    this.endHidden(portal).subscribe();
    return true;
  }

  private endUnseen(): Promise<unknown> {
    storage.remove(KEY);
    const ending = this.commonService.covered(this.endHidden(portal));
    return firstValueFrom(ending, { defaultValue: undefined });
  }

  /** Ends what somebody else may have left there. Answers with the way to the address at which the next one signs in. */
  async leadTo(address: string): Promise<string> {
    if (!storage.get(KEY)) return address;
    if (!this.browser.needsTap) {
      await this.endUnseen();
      return address;
    }
    storage.set(KEY, address);
    return storage.isRefused ? address : logoutAddress(WEB_ADDRESS);
  }

  /** Ends it in a browser at a press. A second one waits for the first. */
  endInSight(): Promise<boolean> {
    return (this.ending ??= this.goThere().finally(() => (this.ending = undefined)));
  }

  private async goThere(): Promise<boolean> {
    storage.set(KEY, ENDING);
    storage.set(BEGUN, true, { endsWithWindow: true });
    const page = this.browser.open(logoutAddress(WEB_ADDRESS));
    const returns = page.events.pipe(filter(({ type }) => type === 'loadstart'));
    // it may do so late
    returns.subscribe(() => {
      this.comeBack();
      page.close();
    });
    // the window of a provider that isolates its pages seems to be closed, and comes back by itself
    const isSeen = merge(page.events, fromEvent(document, 'visibilitychange')).pipe(filter(() => !document.hidden));
    await firstValueFrom(merge(returns, isSeen));
    return this.takeFailure();
  }

  /** Whether this window has wanted to end it, and has come back some other way. It is told once. */
  takeFailure(): boolean {
    const isOpen = !!storage.get(BEGUN) && storage.get(KEY) === ENDING;
    storage.remove(BEGUN);
    return isOpen;
  }

  /** Whether somebody who comes from the provider without an answer has been signed out there. */
  comeBack(): boolean {
    const isEnded = storage.get(KEY) === ENDING || storage.isRefused;
    if (isEnded) storage.remove(KEY);
    return isEnded;
  }

  /** Opens the provider's page out of sight until it returns to an address. */
  endHidden(returnTo: string): Observable<unknown> {
    const page = this.browser.open(logoutAddress(returnTo), { hidden: true });
    return page.events.pipe(
      filter(({ type, url }) => type !== 'loadstart' || url.startsWith(returnTo)),
      take(1),
      takeUntil(timer(PATIENCE)),
      finalize(() => page.close()),
    );
  }
}

const logoutAddress = (returnTo: string) => `${root}/idshub/logout?redirect_uri=${encodeURIComponent(returnTo)}`;
