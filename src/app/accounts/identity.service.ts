import { inject, Injectable, signal } from '@angular/core';
import {
  exhaustMap,
  first,
  firstValueFrom,
  interval,
  map,
  merge,
  Observable,
  repeat,
  skip,
  switchMap,
  tap,
  timeout,
} from 'rxjs';
import { AuthClient } from '../api/auth';
import { AuthService } from '../common/auth/auth.service';
import { IdentityProviderSession, REDIRECT_URI } from '../common/auth/identity-provider-session';
import { trackActivity, whenInactive } from '../common/auth/inactivity';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { BrowserService } from '../device/browser.service';
import { InstalledAppsService } from '../device/installed-apps.service';
import { PlatformService } from '../device/platform.service';
import { environment, settings } from '../settings';
import { IdentityProfile } from './identity-profile';
import { oauthState } from './oauth-state';

/** URL to which the identity provider redirects in the mobile app. */
const APP_REDIRECT_URI = 'velmo://com.velmo.apps';
/** Start of the URLs with which the identity provider's app opens this app. The URL of a website follows. */
const DEEP_LINK = 'VELMO://com.velmo.apps?url=';
/** URL scheme of the identity provider's app. */
const IDENTITY_APP_SCHEME = 'uaepass://';
const IDENTITY_APP_PACKAGE = 'ae.uaepass.mainapp';
/** Time between two checks whether a new account is ready, in milliseconds. */
const POLLING_INTERVAL = 2_000;
/** Time after which the app stops waiting for a new account, in milliseconds. */
const POLLING_TIMEOUT = 60_000;

/**
 * Signs users in with the national digital identity. Opens the identity provider's app if it is installed, otherwise
 * its website. Both lead to the page /authstate, which completes the sign-in.
 */
@Injectable({ providedIn: 'root' })
export class IdentityService {
  private readonly authClient = inject(AuthClient);
  private readonly authService = inject(AuthService);
  private readonly identityProvider = inject(IdentityProviderSession);
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  private readonly browser = inject(BrowserService);
  private readonly apps = inject(InstalledAppsService);
  private readonly platform = inject(PlatformService);

  /**
   * Profile of a person who has no account yet. It is only in memory, and removed after a sign-in, a sign-out and 15
   * minutes without activity, because the next user of the device may be another person.
   */
  readonly profile = signal<IdentityProfile | null>(null);

  constructor() {
    const sessionChanges = this.authService.user.pipe(skip(1));
    const inactivity = whenInactive(document).pipe(repeat({ delay: () => trackActivity(document) }));
    merge(sessionChanges, inactivity).subscribe(() => this.profile.set(null));
  }

  /** Opens the identity provider's app if it is installed, otherwise its website. */
  async signIn() {
    const appId = this.platform.isIOS() ? IDENTITY_APP_SCHEME : IDENTITY_APP_PACKAGE;
    const isAppInstalled = await this.apps.isInstalled(appId).catch(() => false);
    // The following API calls contain this value in their `Source` header.
    this.commonService.setLocalStorage('uaepassType', isAppInstalled ? 'Mobile' : 'Portal');
    if (isAppInstalled) await this.signInWithIdentityApp();
    else await this.signInOnWebsite();
  }

  private async signInOnWebsite() {
    const signInUrl = await this.createSignInUrl({ state: oauthState.create() });
    const resultUrl = await this.browser.openUntil(
      signInUrl,
      (url) => isRedirectTo(REDIRECT_URI, url) || isErrorPage(url),
    );
    // Without a result, the user has closed the website.
    if (resultUrl) this.openCallbackPage(resultUrl);
  }

  /**
   * Opens the identity provider's app. After the sign-in, that app opens this app again with a deep link, and
   * `resumeSignIn()` continues.
   */
  private async signInWithIdentityApp() {
    const signInUrl = await this.createSignInUrl({
      client_id: settings.identityProvider.appClientId,
      state: oauthState.create(),
      redirect_uri: `${APP_REDIRECT_URI}/`,
      acr_values: 'urn:digitalid:authentication:flow:mobileondevice',
    });
    const appUrl = await this.openHiddenUntil(signInUrl, (url) => url.includes(IDENTITY_APP_SCHEME));
    if (appUrl) await this.browser.openInDefaultApp(addReturnUrls(appUrl));
  }

  /** Continues the sign-in when the identity provider's app opens this app again with a deep link. */
  async resumeSignIn(deepLink: string) {
    const url = getIdentityProviderUrl(deepLink);
    const isSignInRunning = oauthState.exists;
    if (!url || !isSignInRunning) return;
    const resultUrl = await this.openHiddenUntil(
      url,
      (nextUrl) => isRedirectTo(APP_REDIRECT_URI, nextUrl) || nextUrl.includes('failure'),
    );
    if (resultUrl) this.openCallbackPage(resultUrl);
  }

  /** Returns the URL of the identity provider's sign-in page. The previous user is signed out there first. */
  private async createSignInUrl(queryParams: Record<string, string>): Promise<string> {
    await this.identityProvider.signOut();
    const url = new URL(environment.UAEPassURL);
    url.searchParams.set('prompt', 'login');
    for (const [name, value] of Object.entries(queryParams)) url.searchParams.set(name, value);
    return this.identityProvider.prepareSignIn(url.href);
  }

  /** Loads pages of the identity provider in the background. Shows an error if none of them has the expected URL. */
  private async openHiddenUntil(url: string, isExpected: (url: string) => boolean): Promise<string | undefined> {
    const lastUrl = await this.withLoadingOverlay(this.browser.openUntil(url, isExpected, { hidden: true }));
    if (!lastUrl) this.dialogs.showError();
    return lastUrl;
  }

  /** Opens the page that completes the sign-in, with the authorization code or the error of the identity provider. */
  private openCallbackPage(resultUrl: string) {
    const { code, state, error } = Object.fromEntries(new URL(resultUrl).searchParams);
    const isSignedIn = code && !error;
    const result: Record<string, string> = isSignedIn ? { code, state } : { error: error ?? 'access_denied' };
    this.commonService.replacePage(`/authstate?${new URLSearchParams(result)}`);
  }

  /** Exchanges an authorization code of the identity provider for the profile of the user. */
  loadProfile(authorizationCode: string): Promise<IdentityProfile> {
    const profile = this.authClient.loginByUaePass({ code: authorizationCode }).pipe(
      switchMap((token) => this.authClient.obtainAuthenticatedUserInfo(token?.access_Token)),
      map((person) => {
        if (!person?.uuid) throw new Error('The identity provider has returned a profile without an ID.');
        return IdentityProfile.fromJS({ ...person, nationality: person.nationalityEN });
      }),
    );
    return this.withLoadingOverlay(firstValueFrom(profile));
  }

  /** Signs the user in to the app. Resolves with false if no account is linked to their identity. */
  signInToAccount(profile: IdentityProfile): Promise<boolean> {
    return this.withLoadingOverlay(firstValueFrom(this.trySignIn(profile)));
  }

  /** Signs a newly registered user in as soon as the back office has created the account. */
  async signInWhenAccountIsReady(profile: IdentityProfile) {
    const accountReady = interval(POLLING_INTERVAL).pipe(
      exhaustMap(() => this.trySignIn(profile)),
      first(Boolean),
      timeout(POLLING_TIMEOUT),
    );
    try {
      await this.withLoadingOverlay(firstValueFrom(accountReady));
    } catch {
      this.dialogs.showError('forms.notifications.submit.errorAccountNotApproved');
    }
  }

  /** Signs the user in if the back office has an account for their identity. Emits whether it has one. */
  private trySignIn(profile: IdentityProfile): Observable<boolean> {
    const userInfo = this.commonService.getLoginUserInfoObject(profile);
    return this.authService.loginUsingUAEPass(userInfo).pipe(
      map((response) => !!response?.access_Token),
      tap((isSignedIn) => {
        if (isSignedIn) this.commonService.setLocalStorage('loggedInByUAEPASS', 'true');
      }),
    );
  }

  private withLoadingOverlay<T>(result: Promise<T>): Promise<T> {
    this.commonService.showLoadingScreen();
    return result.finally(() => this.commonService.hideLoadingScreen());
  }
}

const isRedirectTo = (redirectUri: string, url: string) => url.toLowerCase().startsWith(redirectUri.toLowerCase());

/** Whether the identity provider shows an error on its own website instead of returning to the app. */
const isErrorPage = (url: string) => /error=(invalid_request|access_denied)/.test(url);

/**
 * Puts this app's deep link before the URLs that the identity provider's app opens after the sign-in, so that it opens
 * this app again.
 */
function addReturnUrls(identityAppUrl: string): string {
  // On Android, the website puts "http://" before the URL scheme of the app.
  const url = identityAppUrl.replace('http://uaepass', 'uaepass');
  return url.replace(/successurl=|failureurl=/g, (parameter) => `${parameter}${DEEP_LINK}`);
}

/**
 * Returns the URL of the identity provider that a deep link contains, for example in
 * "velmo://com.velmo.apps?url=https://…". Returns undefined for URLs of other websites, because any app can open deep
 * links.
 */
function getIdentityProviderUrl(deepLink: string): string | undefined {
  const identityProviderWebsite = `${new URL(environment.UAEPassURL).origin}/`;
  const urlParameter = new URL(deepLink).searchParams.get('url');
  if (!urlParameter?.startsWith(identityProviderWebsite)) return undefined;
  // A URL that is not encoded can contain "&", where `searchParams` cuts it off. It reaches to the end of the deep link.
  const unencodedUrlStart = deepLink.indexOf(identityProviderWebsite);
  const isEncoded = unencodedUrlStart === -1;
  return isEncoded ? urlParameter : deepLink.slice(unencodedUrlStart);
}
