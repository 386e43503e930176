import { inject, Injectable, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import {
  exhaustMap,
  first,
  firstValueFrom,
  interval,
  map,
  merge,
  Observable,
  skip,
  switchMap,
  tap,
  timeout,
  TimeoutError,
} from 'rxjs';
import { AuthClient } from '../api/auth';
import { AuthService } from '../common/auth/auth.service';
import {
  IdentityProviderSession,
  REDIRECT_URI,
  SIGNED_IN_WITH_IDENTITY_KEY,
} from '../common/auth/identity-provider-session';
import { UserActivity } from '../common/auth/user-activity';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { UnsavedChangesDialog } from '../common/navigation/leave-page.guard';
import { BrowserService } from '../device/browser.service';
import { InstalledAppsService } from '../device/installed-apps.service';
import { PlatformService } from '../device/platform.service';
import { environment, settings } from '../settings';
import { IdentityProfile } from './identity-profile';
import { oauthState } from './oauth-state';

/**
 * URL to which the website of the identity provider redirects in the phone apps. The back office needs the same URL to
 * exchange the authorization code. The in-app browser closes when it opens this page.
 */
const PORTAL_REDIRECT_URI = `${environment.sharePages}authstate`;
/** URL to which the identity provider redirects after a sign-in with its app. */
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
  private readonly unsavedChanges = inject(UnsavedChangesDialog);

  /**
   * Profile of a person who has no account yet. It is only in memory, because the next user of the device may be another
   * person. It is removed after a sign-in, a sign-out and 15 minutes without activity, and when the user leaves the
   * registration or the page that links an account. A part of it stays while they request a new password.
   */
  readonly profile = signal<IdentityProfile | null>(null);

  constructor() {
    const sessionChanges = this.authService.user.pipe(skip(1));
    merge(sessionChanges, inject(UserActivity).whenInactive).subscribe(() => this.profile.set(null));
  }

  /**
   * Keeps only what links the identity to an account. Call this when the person requests a new password: they need no
   * registration, and the next user of the device must not see their data.
   */
  removePersonalData() {
    this.profile.update((profile) => {
      if (!profile) return null;
      const { uuid, fullnameAR, fullnameEN } = profile;
      return new IdentityProfile({ uuid, fullnameAR, fullnameEN });
    });
  }

  /**
   * Discards the identity and ends its session at the identity provider. Otherwise the next user of the device could link it
   * to their account.
   */
  discardProfile() {
    this.profile.set(null);
    this.authService.UAEPassLogoutSiginPage();
  }

  /**
   * Opens the identity provider's app if it is installed, otherwise its website. In a browser, no API call, import or
   * timer may run before the website opens, because Safari blocks a new tab that does not open directly after the click.
   */
  async signIn() {
    const appId = this.platform.isIOS() ? IDENTITY_APP_SCHEME : IDENTITY_APP_PACKAGE;
    const isAppInstalled = await this.apps.isInstalled(appId).catch(() => false);
    // The following API calls contain this value in their `Source` header.
    this.commonService.setLocalStorage('uaepassType', isAppInstalled ? 'Mobile' : 'Portal');
    if (isAppInstalled) await this.signInWithIdentityApp();
    else await this.signInOnWebsite();
  }

  /** Opens the website of the identity provider until it redirects to this app or shows an error. */
  private async signInOnWebsite() {
    const redirectUri = Capacitor.isNativePlatform() ? PORTAL_REDIRECT_URI : REDIRECT_URI;
    const signInUrl = await this.createSignInUrl({ state: oauthState.create(), redirect_uri: redirectUri });
    const isResult = (url: string) => isRedirectTo(redirectUri, url) || isErrorPage(url);
    const canReplaceApp = () => this.unsavedChanges.confirmUnload('identityEndsForm');
    const resultUrl = await this.browser.openUntil(signInUrl, isResult, { canReplaceApp });
    // Without a result, the user has closed the website.
    if (resultUrl) this.openResultPage(resultUrl);
  }

  /**
   * Loads the sign-in page in the background, because it redirects to the URL that opens the identity provider's app.
   * After the sign-in, the identity provider's app opens this app again, and `resumeSignIn()` continues.
   */
  private async signInWithIdentityApp() {
    const signInUrl = await this.createSignInUrl({
      client_id: settings.identityProvider.appClientId,
      state: oauthState.create(),
      redirect_uri: `${APP_REDIRECT_URI}/`,
      acr_values: 'urn:digitalid:authentication:flow:mobileondevice',
    });
    const isIdentityAppUrl = (url: string) => url.includes(IDENTITY_APP_SCHEME);
    const identityAppUrl = await this.followRedirectsUntil(isIdentityAppUrl, signInUrl);
    // The user already sees an error message.
    if (!identityAppUrl) return;
    await this.browser.openInDefaultApp(addDeepLinksToThisApp(identityAppUrl));
  }

  /**
   * Continues the sign-in when the identity provider's app has opened this app again with a deep link, such as
   * "velmo://com.velmo.apps?url=https://…". The URL in it belongs to the identity provider, and redirects to the result of
   * the sign-in.
   */
  async resumeSignIn(deepLink: string) {
    const identityProviderUrl = getIdentityProviderUrl(deepLink);
    const isSignInRunning = oauthState.exists;
    if (!identityProviderUrl || !isSignInRunning) return;
    const isResult = (url: string) => isRedirectTo(APP_REDIRECT_URI, url) || isFailurePage(url);
    const resultUrl = await this.followRedirectsUntil(isResult, identityProviderUrl);
    if (resultUrl) this.openResultPage(resultUrl);
  }

  /** Returns the URL that starts a sign-in at the identity provider. The previous user is signed out there first. */
  private async createSignInUrl(queryParams: Record<string, string>): Promise<string> {
    const url = new URL(environment.UAEPassURL);
    url.searchParams.set('prompt', 'login');
    for (const [name, value] of Object.entries(queryParams)) url.searchParams.set(name, value);
    return this.identityProvider.prepareSignIn(url.href);
  }

  /**
   * Loads a page of the identity provider in the background, and returns the expected URL to which it redirects. Shows
   * an error if it does not redirect there.
   */
  private async followRedirectsUntil(isExpected: (url: string) => boolean, url: string): Promise<string | undefined> {
    const expectedUrl = await this.withLoadingOverlay(this.browser.openUntil(url, isExpected, { hidden: true }));
    if (!expectedUrl) this.dialogs.showError();
    return expectedUrl;
  }

  /**
   * Opens the page /authstate, which completes the sign-in or shows why it has failed. Does nothing if the visitor has
   * cancelled the sign-in meanwhile, for example by opening another page.
   */
  private openResultPage(resultUrl: string) {
    const { code, state, error } = Object.fromEntries(new URL(resultUrl).searchParams);
    const isSignedIn = code && !error;
    // The next sign-out must end the session there, also if the visitor has cancelled the sign-in to this app.
    if (isSignedIn) this.identityProvider.markAsOpen();
    const isSignInRunning = oauthState.exists;
    if (!isSignInRunning) return;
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
    } catch (error) {
      const hasTimedOut = error instanceof TimeoutError;
      if (hasTimedOut) this.dialogs.showError('forms.notifications.submit.errorAccountNotApproved');
      // An API call has failed, so the app does not know whether the account is approved.
      else this.dialogs.showError();
    }
  }

  /** Signs the user in if the back office has an account for their identity. Emits whether it has one. */
  private trySignIn(profile: IdentityProfile): Observable<boolean> {
    const userInfo = this.commonService.getLoginUserInfoObject(profile);
    return this.authService.loginUsingUAEPass(userInfo).pipe(
      map((response) => !!response?.access_Token),
      tap((isSignedIn) => {
        if (isSignedIn) this.commonService.setLocalStorage(SIGNED_IN_WITH_IDENTITY_KEY, 'true');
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

/** Whether the identity provider shows that the user has not signed in with its app. */
const isFailurePage = (url: string) => url.includes('failure');

/**
 * Changes the URL that opens the identity provider's app, so that it returns to this app after the sign-in. The URL
 * contains two URLs that would otherwise open in a browser, one after a success and one after a failure.
 */
function addDeepLinksToThisApp(identityAppUrl: string): string {
  // On Android, the website puts "http://" before the URL scheme of the app.
  const url = identityAppUrl.replace('http://uaepass', 'uaepass');
  return url.replace(/successurl=|failureurl=/g, (parameter) => `${parameter}${DEEP_LINK}`);
}

/**
 * Returns the URL of the identity provider in a deep link such as "velmo://com.velmo.apps?url=https://…". Returns
 * undefined for URLs of other websites, because any app can open deep links.
 */
function getIdentityProviderUrl(deepLink: string): string | undefined {
  const identityProviderWebsite = `${new URL(environment.UAEPassURL).origin}/`;
  const url = new URL(deepLink).searchParams.get('url');
  if (!url?.startsWith(identityProviderWebsite)) return undefined;
  // In an encoded URL, "https://" is "https%3A%2F%2F".
  const isEncoded = !deepLink.includes(identityProviderWebsite);
  if (isEncoded) return url;
  // `searchParams` cuts an unencoded URL such as "https://…/success?a=1&b=2" at the "&".
  return deepLink.slice(deepLink.indexOf(identityProviderWebsite));
}
