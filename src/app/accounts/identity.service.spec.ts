import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { BehaviorSubject, defer, Observable, of, throwError } from 'rxjs';
import { AuthClient } from '../api/auth';
import { AuthService } from '../common/auth/auth.service';
import { IdentityProviderSession, REDIRECT_URI } from '../common/auth/identity-provider-session';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { BrowserService } from '../device/browser.service';
import { InstalledAppsService } from '../device/installed-apps.service';
import { PlatformService } from '../device/platform.service';
import { environment } from '../settings';
import { IdentityProfile } from './identity-profile';
import { IdentityService } from './identity.service';
import { oauthState } from './oauth-state';

const { origin } = new URL(environment.UAEPassURL);
const APP = 'velmo://com.velmo.apps/';
const flushPromises = () => new Promise((resolve) => setImmediate(resolve));

/** An external website that is open. */
interface OpenWebsite {
  url: string;
  hidden: boolean;
  /** Simulates that the website opens another URL. Returns whether this closes the website. */
  visit(url: string): Promise<boolean>;
  close(): Promise<unknown>;
}

describe('IdentityService', () => {
  let service: IdentityService;
  let websites: OpenWebsite[];
  const session = new BehaviorSubject<object | null>(null);
  const openInDefaultApp = vi.fn();
  const replacePage = vi.fn();
  const showError = vi.fn();
  const setLocalStorage = vi.fn();
  const isInstalled = vi.fn();
  const loginUsingUAEPass = vi.fn<() => Observable<object>>();
  let overlayCount = 0;

  const openUntil = (url: string, isExpected: (url: string) => boolean, { hidden = false } = {}) =>
    new Promise<string | undefined>((resolve) =>
      websites.push({
        url,
        hidden,
        async visit(nextUrl) {
          const isLast = isExpected(nextUrl);
          if (isLast) resolve(nextUrl);
          await flushPromises();
          return isLast;
        },
        close() {
          resolve(undefined);
          return flushPromises();
        },
      }),
    );

  beforeEach(() => {
    localStorage.clear();
    vi.resetAllMocks();
    [websites, overlayCount] = [[], 0];
    TestBed.configureTestingModule({
      providers: [
        { provide: AuthClient, useValue: {} },
        { provide: AuthService, useValue: { user: session, loginUsingUAEPass: () => defer(loginUsingUAEPass) } },
        {
          provide: IdentityProviderSession,
          useValue: { prepareSignIn: async (url: string) => url, markAsOpen: () => undefined },
        },
        { provide: BrowserService, useValue: { openUntil, openInDefaultApp } },
        {
          provide: CommonService,
          useValue: {
            showLoadingScreen: () => overlayCount++,
            hideLoadingScreen: () => overlayCount--,
            getLoginUserInfoObject: (profile: object) => profile,
            setLocalStorage,
            replacePage,
          },
        },
        { provide: DialogService, useValue: { showError } },
        { provide: InstalledAppsService, useValue: { isInstalled } },
        { provide: PlatformService, useValue: { isIOS: () => false } },
      ],
    });
    service = TestBed.inject(IdentityService);
  });

  const signIn = async (isAppInstalled: boolean) => {
    isInstalled.mockResolvedValue(isAppInstalled);
    service.signIn();
    await flushPromises();
    return websites[0];
  };
  const getState = () => new URL(websites[0].url).searchParams.get('state')!;

  it('removes the profile of a person without an account after a sign-in and after 15 minutes without activity', () => {
    service.profile.set(new IdentityProfile());
    session.next({});
    expect(service.profile()).toBeNull();
  });

  it.each([
    [`${REDIRECT_URI}?code=a%3Db%3D&state=s`, { code: 'a=b=', state: 's' }],
    [`${REDIRECT_URI}?error=server_error&code=AB12`, { error: 'server_error' }],
    [`${REDIRECT_URI}?state=s`, { error: 'access_denied' }],
    [`${origin}/idshub/login?error=invalid_request`, { error: 'invalid_request' }],
    [`${origin}/idshub/login?next=${encodeURIComponent(`${REDIRECT_URI}?code=AB12`)}`, undefined],
    [`https://elsewhere.example/?to=${REDIRECT_URI}?code=AB12`, undefined],
  ])('passes the result of the sign-in website to the page /authstate: %s', async (url, result) => {
    const website = await signIn(false);
    expect([website.hidden, overlayCount]).toEqual([false, 0]);
    expect(await website.visit(url)).toBe(!!result);
    expect(replacePage.mock.calls).toEqual(result ? [[`/authstate?${new URLSearchParams(result)}`]] : []);
  });

  it('uses the redirect URL of the portal in the phone apps, because the back office expects it', async () => {
    const isNativePlatform = vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
    const website = await signIn(false);
    isNativePlatform.mockRestore();
    const redirectUri = new URL(website.url).searchParams.get('redirect_uri');
    expect(redirectUri).toBe(`${environment.sharePages}authstate`);
    await website.visit(`${redirectUri}?code=AB12&state=s`);
    expect(replacePage.mock.calls).toEqual([['/authstate?code=AB12&state=s']]);
  });

  it('opens the website in a browser without a delay after the click, because Safari otherwise blocks the tab', async () => {
    const openTab = vi.spyOn(window, 'open').mockReturnValue({ close: vi.fn() } as unknown as Window);
    TestBed.resetTestingModule();
    TestBed.configureTestingModule({
      providers: [
        { provide: AuthClient, useValue: {} },
        { provide: AuthService, useValue: { user: session } },
        { provide: CommonService, useValue: { setLocalStorage } },
        { provide: DialogService, useValue: {} },
        { provide: PlatformService, useValue: { isIOS: () => true } },
      ],
    });
    TestBed.inject(IdentityService).signIn();
    // Runs only Promise callbacks. Timers, API calls and imports would take longer.
    for (let count = 0; count < 50; count++) await Promise.resolve();
    expect(openTab).toHaveBeenCalledTimes(1);
    openTab.mockRestore();
  });

  it("signs in with the identity provider's app, which returns to this app with a deep link", async () => {
    const authorizationPage = await signIn(true);
    expect([authorizationPage.hidden, overlayCount]).toEqual([true, 1]);
    await authorizationPage.visit('http://uaepass://digitalid?successurl=https%3A%2F%2Fa&failureurl=https%3A%2F%2Fb');
    expect(openInDefaultApp.mock.calls).toEqual([
      [
        'uaepass://digitalid?successurl=VELMO://com.velmo.apps?url=https%3A%2F%2Fa' +
          '&failureurl=VELMO://com.velmo.apps?url=https%3A%2F%2Fb',
      ],
    ]);

    service.resumeSignIn(`velmo://com.velmo.apps?url=${encodeURIComponent(`${origin}/success?a=1&b=2`)}`);
    expect([websites[1].url, websites[1].hidden]).toEqual([`${origin}/success?a=1&b=2`, true]);
    await websites[1].visit(`${APP}?code=AB12&state=${getState()}`);
    expect(replacePage.mock.calls).toEqual([[`/authstate?code=AB12&state=${getState()}`]]);
    expect(overlayCount).toBe(0);
  });

  it('ignores deep links to other websites, and deep links without a sign-in in progress', async () => {
    service.resumeSignIn(`velmo://com.velmo.apps?url=${origin}/success`);
    oauthState.create();
    for (const url of ['https://elsewhere.example/success', `${origin}@elsewhere.example/`, 'javascript:alert(1)', '%'])
      service.resumeSignIn(`velmo://com.velmo.apps?url=${url}`);
    expect(websites).toEqual([]);
  });

  it('shows an error if the identity provider does not respond in the background', async () => {
    const website = await signIn(true);
    await website.close();
    expect([showError.mock.calls.length, overlayCount]).toEqual([1, 0]);
  });

  it('accepts each OAuth state only once, and no other state', () => {
    const state = oauthState.create();
    expect(['other', undefined, state, state].map((value) => oauthState.verify(value))).toEqual([
      false,
      false,
      true,
      false,
    ]);
  });

  it.each<[string, Observable<object>[], string[][]]>([
    ['signs the user in when the account is ready', [of({}), of({ access_Token: 'token' })], []],
    ['shows the general error when a request for the account fails', [throwError(() => 'no')], [[]]],
    [
      'shows an error when the account is not ready after one minute',
      [],
      [['forms.notifications.submit.errorAccountNotApproved']],
    ],
  ])('%s after the registration', async (_, responses, errors) => {
    vi.useFakeTimers();
    loginUsingUAEPass.mockReturnValue(of({}));
    for (const response of responses) loginUsingUAEPass.mockReturnValueOnce(response);
    service.signInWhenAccountIsReady(new IdentityProfile({ uuid: 'u-1' }));
    expect(overlayCount).toBe(1);
    await vi.advanceTimersByTimeAsync(60_000);
    expect([overlayCount, showError.mock.calls]).toEqual([0, errors]);
    expect(setLocalStorage.mock.calls).toEqual(errors.length ? [] : [['loggedInByUAEPASS', 'true']]);
    vi.useRealTimers();
  });
});
