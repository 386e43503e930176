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
import { UnsavedChangesDialog } from '../common/navigation/leave-page.guard';
import { BrowserService, ExternalPage } from '../device/browser.service';
import { InstalledAppsService } from '../device/installed-apps.service';
import { PlatformService } from '../device/platform.service';
import { environment, settings } from '../settings';
import { IdentityProfile, pendingProfile } from './identity-profile';
import { oauthState } from './oauth-state';

/** Response of the identity provider: an authorization code or an error. */
export type IdentityResponse = { code: string } | { error: string };

/** URL to which the identity provider redirects in the mobile app. */
const APP_REDIRECT_URI = 'velmo://com.velmo.apps';
/** URL scheme of the identity provider's app. */
const IDENTITY_APP_SCHEME = 'uaepass://';
const IDENTITY_APP_PACKAGE = 'ae.uaepass.mainapp';
/** Timeout of a hidden browser page between two page loads, in milliseconds. */
const HIDDEN_PAGE_TIMEOUT = 30_000;
/** Time between two checks whether a new account is ready, in milliseconds. */
const POLLING_INTERVAL = 2_000;
/** Time after which the app stops waiting for a new account, in milliseconds. */
const POLLING_TIMEOUT = 60_000;

/**
 * Signs users in with the national digital identity. Opens the identity provider's app if it is installed, otherwise
 * its website.
 */
@Injectable({ providedIn: 'root' })
export class IdentityService {
  private readonly commonService = inject(CommonService);
  private readonly authService = inject(AuthService);
  private readonly identityProvider = inject(IdentityProviderSession);
  private readonly dialogs = inject(DialogService);
  private readonly browser = inject(BrowserService);
  private readonly unsavedChanges = inject(UnsavedChangesDialog);
  private readonly apps = inject(InstalledAppsService);
  private readonly platform = inject(PlatformService);

  private accountPolling = Subscription.EMPTY;
  /** Whether a newly registered user is waiting for their account. The app signs them in when the account is ready. */
  readonly isAccountPending = signal(false);
  /** Resolves when the sign-in in progress has finished. */
  private runningSignIn?: Promise<void>;
  private externalPage?: ExternalPage;

  /**
   * Starts the sign-in with the national digital identity. If a sign-in is already in progress, focuses its browser
   * page instead.
   */
  signIn(): Promise<void> {
    if (this.runningSignIn) {
      this.externalPage?.focus();
      return this.runningSignIn;
    }
    this.runningSignIn = this.signInWithAppOrWebsite().finally(() => (this.runningSignIn = undefined));
    return this.runningSignIn;
  }

  private async signInWithAppOrWebsite() {
    this.cancelPendingSignIn();
    const app = this.platform.isIOS() ? IDENTITY_APP_SCHEME : IDENTITY_APP_PACKAGE;
    const isAppInstalled = await this.apps.isInstalled(app).catch(() => false);
    this.commonService.setLocalStorage('uaepassLoading', 'isLoading');
    this.commonService.setLocalStorage('uaepassType', isAppInstalled ? 'Mobile' : 'Portal');
    if (isAppInstalled) await this.signInWithIdentityApp();
    else await this.signInOnWebsite();
  }

  /**
   * Signs in a newly registered user as soon as the back office has created the account. Stops waiting if the user
   * starts another sign-in.
   */
  signInWhenAccountIsReady(profile: IdentityProfile) {
    const userInfo = this.commonService.getLoginUserInfoObject(profile);
    this.isAccountPending.set(true);
    const signIn = interval(POLLING_INTERVAL).pipe(
      exhaustMap(() => this.authService.loginUsingUAEPass(userInfo)),
      first((response) => !!response?.access_Token),
      timeout({ first: POLLING_TIMEOUT }),
      finalize(() => {
        this.isAccountPending.set(false);
        pendingProfile.remove();
      }),
    );
    this.accountPolling = signIn.subscribe({
      next: () => this.commonService.setLocalStorage('loggedInByUAEPASS', 'true'),
      error: (error) => {
        const isTimeout = error instanceof TimeoutError;
        this.dialogs.showError(isTimeout ? 'forms.notifications.submit.errorAccountNotApproved' : 'generic-error.text');
      },
    });
  }

  cancelPendingSignIn() {
    this.accountPolling.unsubscribe();
  }

  /**
   * Opens the identity provider's app. After the sign-in, that app returns to this app with a deep link, and
   * `resumeSignIn()` continues.
   */
  private async signInWithIdentityApp() {
    const authorizationUrl = this.createAuthorizationUrl({
      client_id: settings.identityProvider.appClientId,
      state: oauthState.create(),
      redirect_uri: `${APP_REDIRECT_URI}/`,
      acr_values: 'urn:digitalid:authentication:flow:mobileondevice',
    });
    const getIdentityAppUrl = (url: string) => (url.includes(IDENTITY_APP_SCHEME) ? url : undefined);
    const identityAppUrl = await this.openHiddenPageAndWaitForResult(authorizationUrl, getIdentityAppUrl);
    if (identityAppUrl) this.browser.openInDefaultApp(addReturnUrls(identityAppUrl));
  }

  private async signInOnWebsite() {
    const state = oauthState.create();
    const authorizationUrl = this.createAuthorizationUrl({ state });
    const errorPattern = /error=(invalid_request|access_denied)/;
    const response = await this.openPageAndWaitForResult(authorizationUrl, (url) =>
      parseResponse(url, REDIRECT_URI, errorPattern, state),
    );
    this.openSignInCallbackPage(response);
  }

  /** Returns the URL of the identity provider's sign-in page, with the given query parameters. */
  private createAuthorizationUrl(queryParams: Record<string, string>): string {
    const url = new URL(environment.UAEPassURL);
    // Requires a new sign-in, because the identity provider may still have the session of another user.
    url.searchParams.set('prompt', 'login');
    for (const [name, value] of Object.entries(queryParams)) url.searchParams.set(name, value);
    return this.identityProvider.prepareSignIn(url.href);
  }

  /** Continues the sign-in when the identity provider's app opens this app again with a deep link. */
  async resumeSignIn(deepLink: string) {
    const url = getIdentityProviderUrl(deepLink);
    if (!url) return;
    const state = oauthState.take();
    const isSignInInProgress = !!state;
    if (!isSignInInProgress) return;
    const response = await this.openHiddenPageAndWaitForResult(url, (nextUrl) =>
      parseResponse(nextUrl, APP_REDIRECT_URI, /failure/, state),
    );
    this.openSignInCallbackPage(response);
  }

  /** Opens the page that completes the sign-in with the response of the identity provider. */
  private openSignInCallbackPage(response?: IdentityResponse) {
    const queryParams = new URLSearchParams({ ...response, state: oauthState.create() });
    if (response) this.commonService.replacePage(`/authstate?${queryParams}`);
  }

  /** Loads a URL in a hidden browser page, and shows a loading overlay meanwhile. */
  private openHiddenPageAndWaitForResult<T>(url: string, parseUrl: (url: string) => T | undefined) {
    const result = this.commonService.withLoadingOverlay(
      defer(() => this.openPageAndWaitForResult(url, parseUrl, true)),
    );
    return firstValueFrom(result, { defaultValue: undefined });
  }

  /**
   * Opens an external page and passes the URL of each page load to `parseUrl`. Resolves with the first result, or with
   * `undefined` if the page closes or fails earlier.
   */
  private async openPageAndWaitForResult<T>(url: string, parseUrl: (url: string) => T | undefined, hidden = false) {
    // If the browser blocks new tabs, the external website replaces this app. Users with unsaved forms must confirm
    // this first.
    const confirmLeaveApp = () => this.unsavedChanges.confirmLeaveApp('identityEndsForm');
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

/** Emits each time a visible browser page starts to load a URL. */
const whenVisiblePageLoads = (page: ExternalPage) => page.events.pipe(filter(({ type }) => type === 'loadstart'));

/**
 * Emits each time a hidden browser page starts to load a URL. Ends after any other event or a timeout, because the user
 * cannot close a hidden page.
 */
const whenHiddenPageLoads = (page: ExternalPage) =>
  page.events.pipe(
    takeWhile(({ type }) => type === 'loadstart'),
    timeout({ each: HIDDEN_PAGE_TIMEOUT }),
  );

/** Adds this app's deep link to the return URLs, so that the identity provider's app opens this app again. */
function addReturnUrls(identityAppUrl: string): string {
  return identityAppUrl
    .replace(/(successurl=|failureurl=)/g, '$1VELMO://com.velmo.apps?url=')
    .replace('http://uaepass', 'uaepass');
}

/**
 * Returns the identity provider's URL from a deep link. Ignores URLs of other websites, because any app can open deep
 * links.
 */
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
 * Returns the authorization code or the error in a redirect URL. Returns `undefined` for other URLs, because the
 * sign-in is still in progress.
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
  // Without the expected OAuth state, the authorization code may belong to another person.
  if (code && !error && hasExpectedState) return { code };
  return { error: error || 'access_denied' };
}
