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
import { IdentityProviderSession, REDIRECT_URI } from '../common/auth/identity-provider-session';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { UnsavedForms } from '../common/navigation/unsaved-forms';
import { BrowserService, ExternalPage } from '../device/browser.service';
import { InstalledAppsService } from '../device/installed-apps.service';
import { PlatformService } from '../device/platform.service';
import { environment, settings } from '../settings';
import { IdentityProfile, pendingProfile } from './identity-profile';
import { oauthState } from './oauth-state';

/** What the provider sends back. */
export type IdentityResponse = { code: string } | { error: string };

/** Where the provider returns to on the phone. */
const APP_REDIRECT_URI = 'velmo://com.velmo.apps';
/** The identity's own app: what its addresses hold, and its name on an Android phone. */
const IDENTITY_APP_SCHEME = 'uaepass://';
const IDENTITY_APP_PACKAGE = 'ae.uaepass.mainapp';
/** How long a hidden page may go without opening the next one. */
const HIDDEN_PAGE_TIMEOUT = 30_000;
/** How often a new account is asked for, and how long. */
const POLLING_INTERVAL = 2_000;
const POLLING_TIMEOUT = 60_000;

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
  private readonly identityProvider = inject(IdentityProviderSession);
  private readonly dialogs = inject(DialogService);
  private readonly browser = inject(BrowserService);
  private readonly unsavedForms = inject(UnsavedForms);
  private readonly apps = inject(InstalledAppsService);
  private readonly platform = inject(PlatformService);

  private accountPolling = Subscription.EMPTY;
  /** Somebody has registered, and is signed in as soon as it can be. */
  readonly isAccountPending = signal(false);
  /** The sign-in under way, and the page that is open for it. */
  private runningSignIn?: Promise<void>;
  private externalPage?: ExternalPage;

  /** Opens the way to the identity, once: a further press leads to the page that is open already. */
  signIn(): Promise<void> {
    if (this.runningSignIn) {
      this.externalPage?.focus();
      return this.runningSignIn;
    }
    this.runningSignIn = this.startSignIn().finally(() => (this.runningSignIn = undefined));
    return this.runningSignIn;
  }

  private async startSignIn() {
    this.cancelPendingSignIn();
    const app = this.platform.isIOS() ? IDENTITY_APP_SCHEME : IDENTITY_APP_PACKAGE;
    const isAppInstalled = await this.apps.isInstalled(app).catch(() => false);
    this.commonService.setLocalStorage('uaepassLoading', 'isLoading');
    this.commonService.setLocalStorage('uaepassType', isAppInstalled ? 'Mobile' : 'Portal');
    await (isAppInstalled ? this.signInWithIdentityApp() : this.signInOnWebsite());
  }

  /**
   * Signs somebody in who has just registered, as soon as the back office has the new account ready. The person may
   * look around meanwhile; whoever signs in another way does not wait any longer.
   */
  signInWhenReady(profile: IdentityProfile) {
    const userInfo = this.commonService.getLoginUserInfoObject(profile);
    this.isAccountPending.set(true);
    this.accountPolling = interval(POLLING_INTERVAL)
      .pipe(
        exhaustMap(() => this.authService.loginUsingUAEPass(userInfo)),
        first((response) => !!response?.access_Token),
        timeout({ first: POLLING_TIMEOUT }),
        finalize(() => {
          this.isAccountPending.set(false);
          pendingProfile.remove();
        }),
      )
      .subscribe({
        next: () => this.commonService.setLocalStorage('loggedInByUAEPASS', 'true'),
        error: (error) => {
          const isTimeout = error instanceof TimeoutError;
          this.dialogs.showError(
            isTimeout ? 'forms.notifications.submit.errorAccountNotApproved' : 'generic-error.text',
          );
        },
      });
  }

  cancelPendingSignIn() {
    this.accountPolling.unsubscribe();
  }

  private async signInWithIdentityApp() {
    const authorizationUrl = await this.createAuthorizationUrl({
      client_id: settings.identityProvider.appClientId,
      state: oauthState.create(),
      redirect_uri: `${APP_REDIRECT_URI}/`,
      acr_values: 'urn:digitalid:authentication:flow:mobileondevice',
    });
    const getIdentityAppUrl = (url: string) => (url.includes(IDENTITY_APP_SCHEME) ? url : undefined);
    const identityAppUrl = await this.followHiddenPage(authorizationUrl, getIdentityAppUrl);
    if (identityAppUrl) this.browser.openInSystem(addReturnUrls(identityAppUrl));
  }

  private async signInOnWebsite() {
    const state = oauthState.create();
    const authorizationUrl = await this.createAuthorizationUrl({ state });
    const errorPattern = /error=(invalid_request|access_denied)/;
    const response = await this.followPage(authorizationUrl, (url) =>
      parseResponse(url, REDIRECT_URI, errorPattern, state),
    );
    this.openCallbackPage(response);
  }

  /** The way to the provider's page for a sign-in. What is given takes the place of what the settings say. */
  private createAuthorizationUrl(params: Record<string, string>): Promise<string> {
    const url = new URL(environment.UAEPassURL);
    // whoever has signed in there last may be somebody else
    url.searchParams.set('prompt', 'login');
    for (const [name, value] of Object.entries(params)) url.searchParams.set(name, value);
    return this.identityProvider.prepareSignIn(url.href);
  }

  /** Goes on where the identity's app has left off, by the link with which that has opened this one, or started it anew. */
  async resumeSignIn(deepLink: string) {
    const url = getIdentityProviderUrl(deepLink);
    if (!url) return;
    const state = oauthState.take();
    if (!state) return;
    const response = await this.followHiddenPage(url, (nextUrl) =>
      parseResponse(nextUrl, APP_REDIRECT_URI, /failure/, state),
    );
    this.openCallbackPage(response);
  }

  /** The callback page takes no answer that nobody waits for, whichever way it comes. */
  private openCallbackPage(response?: IdentityResponse) {
    if (response) this.commonService.openNextPage('/authstate', { ...response, state: oauthState.create() });
  }

  /** Follows a page out of sight, under the loading overlay, until it arrives, fails or stands still. */
  private followHiddenPage<T>(url: string, parseUrl: (url: string) => T | undefined) {
    const result = this.commonService.withLoadingOverlay(defer(() => this.followPage(url, parseUrl, true)));
    return firstValueFrom(result, { defaultValue: undefined });
  }

  /** Opens a page until it leads to an address that `read` makes something of. */
  private async followPage<T>(url: string, parseUrl: (url: string) => T | undefined, hidden = false) {
    // whoever has something to lose hears that his password keeps it
    const confirmLeaveApp = () => this.unsavedForms.confirmLeaveApp('identityEndsForm');
    const page = this.browser.open(url, { hidden, confirmLeaveApp });
    this.externalPage = page;
    const pageLoads = hidden ? whenHiddenPageLoads(page) : whenVisiblePageLoads(page);
    const results = pageLoads.pipe(
      map((pageLoad) => parseUrl(pageLoad.url)),
      filter((result) => result !== undefined),
      catchError(() => EMPTY),
    );
    const result = await firstValueFrom(results, { defaultValue: undefined });
    page.close();
    return result;
  }
}

/** Emits when the page starts to load a URL. */
const whenVisiblePageLoads = (page: ExternalPage) => page.events.pipe(filter(({ type }) => type === 'loadstart'));

/** Emits when the hidden page starts to load a URL. Ends after a load error, because the user cannot see the page. */
const whenHiddenPageLoads = (page: ExternalPage) =>
  page.events.pipe(
    takeWhile(({ type }) => type === 'loadstart'),
    timeout({ each: HIDDEN_PAGE_TIMEOUT }),
  );

/** The call of the identity's app, made so that the app comes back here with the provider's next address. */
function addReturnUrls(identityAppUrl: string): string {
  return identityAppUrl
    .replace(/(successurl=|failureurl=)/g, '$1VELMO://com.velmo.apps?url=')
    .replace('http://uaepass', 'uaepass');
}

/** The address that a deep link carries, if it is the provider's: any app can send links. */
function getIdentityProviderUrl(deepLink: string): string | undefined {
  const [, urlParam = ''] = /url=(.*)/.exec(deepLink) ?? [];
  const isDecoded = urlParam.includes('://');
  try {
    const url = new URL(isDecoded ? urlParam : decodeURIComponent(urlParam));
    const isIdentityProvider = url.origin === new URL(environment.UAEPassURL).origin;
    return isIdentityProvider ? url.href : undefined;
  } catch {
    return undefined;
  }
}

/**
 * What the provider answers with an address: a code, or the reason why there is none. An address on the way there,
 * neither the one to return to nor one that tells of a refusal, holds no answer yet.
 */
function parseResponse(
  url: string,
  redirectUri: string,
  errorPattern: RegExp,
  state: string,
): IdentityResponse | undefined {
  const isRedirect = url.toLowerCase().startsWith(redirectUri.toLowerCase());
  const isErrorPage = errorPattern.test(url);
  if (!isRedirect && !isErrorPage) return undefined;
  const params = new URLSearchParams(url.split(/[?#]/)[1]);
  const code = params.get('code');
  const error = params.get('error');
  const hasExpectedState = isRedirect && params.get('state') === state;
  if (code && !error && hasExpectedState) return { code };
  return { error: error || 'access_denied' };
}
