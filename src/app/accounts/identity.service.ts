import { inject, Injectable, signal } from '@angular/core';
import {
  catchError,
  defer,
  EMPTY,
  exhaustMap,
  filter,
  finalize,
  first,
  firstValueFrom,
  interval,
  map,
  Subscription,
  takeWhile,
  timeout,
  TimeoutError,
} from 'rxjs';
import { AuthService } from '../common/auth/auth.service';
import { ProviderSession, WEB_ADDRESS } from '../common/auth/provider-session';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { BegunForms } from '../common/navigation/begun-forms';
import { BrowserService, OutsidePage } from '../device/browser.service';
import { InstalledAppsService } from '../device/installed-apps.service';
import { PlatformService } from '../device/platform.service';
import { environment, settings } from '../settings';
import { IdentityProfile, waitingProfile } from './identity-profile';
import { openQuestion } from './open-question';

/** What the provider sends back. */
export type IdentityAnswer = { code: string } | { error: string };

/** Where the provider returns to on the phone. */
const APP_ADDRESS = 'velmo://com.velmo.apps';
/** The identity's own app: what its addresses hold, and its name on an Android phone. */
const IDENTITY_APP = 'uaepass://';
const IDENTITY_PACKAGE = 'ae.uaepass.mainapp';
/** How long a hidden page may go without opening the next one. */
const PATIENCE = 30_000;
/** How often a new account is asked for, and how long. */
const POLL = 2_000;
const LONGEST_WAIT = 60_000;

/**
 * The way to the national digital identity and back. A sign-in that begins here ends on the callback page, with a code
 * or with the reason of a refusal; when the person gives it up, nothing follows.
 *
 * With the identity's app on the phone, a hidden page of the provider calls that app. The app comes back by a deep
 * link, and a second hidden page brings the answer. Without the app, the provider's own page is shown.
 */
@Injectable({ providedIn: 'root' })
export class IdentityService {
  private readonly commonService = inject(CommonService);
  private readonly authService = inject(AuthService);
  private readonly provider = inject(ProviderSession);
  private readonly dialogs = inject(DialogService);
  private readonly browser = inject(BrowserService);
  private readonly begunForms = inject(BegunForms);
  private readonly apps = inject(InstalledAppsService);
  private readonly platform = inject(PlatformService);

  private waiting = Subscription.EMPTY;
  /** Somebody has registered, and is signed in as soon as it can be. */
  readonly isWaiting = signal(false);
  /** The sign-in under way, and the page that is open for it. */
  private running?: Promise<void>;
  private page?: OutsidePage;

  /** Opens the way to the identity, once: a further press leads to the page that is open already. */
  signIn(): Promise<void> {
    if (this.running) this.page?.focus();
    return (this.running ??= this.begin().finally(() => (this.running = undefined)));
  }

  private async begin() {
    this.stopWaiting();
    const app = this.platform.isIOS() ? IDENTITY_APP : IDENTITY_PACKAGE;
    const installed = await this.apps.isInstalled(app).catch(() => false);
    this.commonService.setLocalStorage('uaepassLoading', 'isLoading');
    this.commonService.setLocalStorage('uaepassType', installed ? 'Mobile' : 'Portal');
    await (installed ? this.signInWithApp() : this.signInOnPage());
  }

  /**
   * Signs somebody in who has just registered, as soon as the back office has the new account ready. The person may
   * look around meanwhile; whoever signs in another way does not wait any longer.
   */
  signInWhenReady(profile: IdentityProfile) {
    const person = this.commonService.getLoginUserInfoObject(profile);
    this.isWaiting.set(true);
    this.waiting = interval(POLL)
      .pipe(
        exhaustMap(() => this.authService.loginUsingUAEPass(person)),
        first((answer) => !!answer?.access_Token),
        timeout({ first: LONGEST_WAIT }),
        finalize(() => {
          this.isWaiting.set(false);
          waitingProfile.remove();
        }),
      )
      .subscribe({
        next: () => this.commonService.setLocalStorage('loggedInByUAEPASS', 'true'),
        error: (reason) =>
          this.dialogs.error(
            reason instanceof TimeoutError
              ? 'forms.notifications.submit.errorAccountNotApproved'
              : 'generic-error.text',
          ),
      });
  }

  stopWaiting() {
    this.waiting.unsubscribe();
  }

  private async signInWithApp() {
    const question = await this.ask({
      client_id: settings.identityProvider.appClientId,
      state: openQuestion.begin(),
      redirect_uri: `${APP_ADDRESS}/`,
      acr_values: 'urn:digitalid:authentication:flow:mobileondevice',
    });
    const call = await this.followHidden(question, (address) => (address.includes(IDENTITY_APP) ? address : undefined));
    if (call) this.browser.openInSystem(returningHere(call));
  }

  private async signInOnPage() {
    const state = openQuestion.begin();
    const refusal = /error=(invalid_request|access_denied)/;
    const read = (address: string) => readAnswer(address, WEB_ADDRESS, refusal, state);
    this.finish(await this.follow(await this.ask({ state }), read));
  }

  /** The way to the provider's page for a sign-in. What is given takes the place of what the settings say. */
  private ask(given: Record<string, string>): Promise<string> {
    const address = new URL(environment.UAEPassURL);
    // whoever has signed in there last may be somebody else
    for (const [name, value] of Object.entries({ prompt: 'login', ...given })) address.searchParams.set(name, value);
    return this.provider.leadTo(address.href);
  }

  /** Goes on where the identity's app has left off, by the link with which that has opened this one, or started it anew. */
  async resume(link: string) {
    const address = providerAddress(link);
    const state = address && openQuestion.take();
    if (!state) return;
    this.finish(await this.followHidden(address, (next) => readAnswer(next, APP_ADDRESS, /failure/, state)));
  }

  /** The callback page takes no answer that nobody waits for, whichever way it comes. */
  private finish(answer?: IdentityAnswer) {
    if (answer) this.commonService.openNextPage('/authstate', { ...answer, state: openQuestion.begin() });
  }

  /** Follows a page out of sight, under the loading overlay, until it arrives, fails or stands still. */
  private followHidden<T>(url: string, read: (address: string) => T | undefined) {
    const following = this.commonService.covered(defer(() => this.follow(url, read, true)));
    return firstValueFrom(following, { defaultValue: undefined });
  }

  /** Opens a page until it leads to an address that `read` makes something of. */
  private async follow<T>(url: string, read: (address: string) => T | undefined, hidden = false) {
    // whoever has something to lose hears that his password keeps it
    const mayEnd = () => this.begunForms.mayEnd('identityEndsForm');
    const page = (this.page = this.browser.open(url, { hidden, mayEnd }));
    const steps = hidden
      ? page.events.pipe(
          takeWhile(({ type }) => type === 'loadstart'),
          timeout({ each: PATIENCE }),
        )
      : page.events.pipe(filter(({ type }) => type === 'loadstart'));
    const answers = steps.pipe(
      map((step) => read(step.url)),
      filter((answer) => answer !== undefined),
      catchError(() => EMPTY),
    );
    const answer = await firstValueFrom(answers, { defaultValue: undefined });
    page.close();
    return answer;
  }
}

/** The call of the identity's app, made so that the app comes back here with the provider's next address. */
function returningHere(call: string): string {
  return call
    .replace(/(successurl=|failureurl=)/g, '$1VELMO://com.velmo.apps?url=')
    .replace('http://uaepass', 'uaepass');
}

/** The address that a deep link carries, if it is the provider's: any app can send links. */
function providerAddress(link: string): string | undefined {
  const [, text = ''] = /url=(.*)/.exec(link) ?? [];
  try {
    const address = new URL(text.includes('://') ? text : decodeURIComponent(text));
    return address.origin === new URL(environment.UAEPassURL).origin ? address.href : undefined;
  } catch {
    return undefined;
  }
}

/**
 * What the provider answers with an address: a code, or the reason why there is none. An address on the way there,
 * neither the one to return to nor one that tells of a refusal, holds no answer yet.
 */
function readAnswer(address: string, returnTo: string, refusal: RegExp, state: string): IdentityAnswer | undefined {
  const returned = address.toLowerCase().startsWith(returnTo.toLowerCase());
  if (!returned && !refusal.test(address)) return undefined;
  const values = new URLSearchParams(address.split(/[?#]/)[1]);
  const code = values.get('code');
  const error = values.get('error');
  const expected = returned && values.get('state') === state;
  return code && !error && expected ? { code } : { error: error || 'access_denied' };
}
