/*
 * Drives the sign-in and sign-out flows of AuthService with a fake clock, localStorage and stubs
 * for the API, pages and dialogs. The account response, the end of a submit and the end of a
 * sign-out page come from the tests themselves, through shared variables. The subjects keep no
 * values for later subscribers, so a test first starts an operation and then emits. Advancing the
 * clock asynchronously also runs waiting promise callbacks.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { defer, firstValueFrom, Observable, of, Subject } from 'rxjs';
import { AccountOrContactInfo, AuthClient, TokenResult } from '../../api/auth';
import { BrowserService } from '../../device/browser.service';
import { settings } from '../../settings';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { PageHistory } from '../navigation/page-history';
import { AuthService } from './auth.service';
import { IdentityProviderSession } from './identity-provider-session';

const HOUR = 3_600_000;

describe('AuthService', () => {
  let auth: AuthService;
  let accountResponse: Subject<AccountOrContactInfo | null>;
  let endSignOut: (redirectUrl?: string) => void;
  let submitEnd: Subject<unknown>;
  // Serves as both openNextPage() and closeVisiblePage(), so its calls list both kinds of
  // navigation in order. The result true tells the service that the page has opened, so it tries
  // no fallback page.
  const openPage = vi.fn(async (_url: string) => true);
  const browser = {
    openUntil: vi.fn(() => new Promise<string | undefined>((resolve) => (endSignOut = resolve))),
    canOpenHiddenWebsites: true,
  };
  const dialogs = { isAnyDialogOpen: false, open: vi.fn(async () => undefined), closeAllDialogs: vi.fn() };
  const account = AccountOrContactInfo.fromJS({ emailAddress: 'somebody@example.com' });

  beforeEach(() => {
    // Also freezes the date, so that an expiration date computed in the service equals the one
    // computed in a test to the millisecond.
    vi.useFakeTimers();
    vi.clearAllMocks();
    localStorage.clear();
    accountResponse = new Subject();
    submitEnd = new Subject();
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        {
          provide: AuthClient,
          useValue: {
            // Reads the variable at each call, so a test can assign a new Subject to give the next
            // API call another response.
            getAccountOrContactInfo: () => accountResponse,
            getTokenForUAEPASS: () =>
              of(new TokenResult({ access_Token: 'T', token_Type: 'Bearer', expires_In: 3600 })),
          },
        },
        { provide: BrowserService, useValue: browser },
        { provide: DialogService, useValue: dialogs },
        { provide: PageHistory, useValue: { closeVisiblePage: openPage } },
        { provide: TranslateService, useValue: { get: () => of('title'), instant: () => 'message' } },
        {
          provide: CommonService,
          useValue: {
            openNextPage: openPage,
            cancelApiCallsAndCloseMenu: () => undefined,
            whenSubmitsHaveEnded: defer(() => submitEnd),
            withLoadingOverlay: <T>(request: Observable<T>) => request,
            send: <T>(request: Observable<T>) => firstValueFrom(request),
            getLocalStorage: (key: string) => localStorage.getItem(key),
            setLocalStorage: (key: string, value: string) => localStorage.setItem(key, value),
            removeLocalStorageKey: (key: string) => localStorage.removeItem(key),
          },
        },
      ],
    });
    auth = TestBed.inject(AuthService);
  });
  afterEach(() => vi.useRealTimers());

  /** Simulates an app start with a stored session. */
  const startApp = (expirationDate: Date) => {
    localStorage.setItem('velmo_key', JSON.stringify({ accessToken: 'T', tokenType: 'Bearer', expirationDate }));
    auth.autoLogin();
  };

  it('stores the session after the sign-in, and signs the user out when the token has expired and a running submit has ended', async () => {
    // Not awaited, because the promise stays pending until the account arrives below. The session
    // is already stored and the API call subscribed when this line returns.
    auth.handleAuthentication('T', 'Bearer', '3600', '/faq');
    expect(JSON.parse(localStorage.getItem('velmo_key')!)).toEqual({
      accessToken: 'T',
      tokenType: 'Bearer',
      expirationDate: new Date(Date.now() + HOUR).toISOString(),
    });
    expect(auth.hasRouterOutlet()).toBe(false);
    accountResponse.next(account);
    await vi.advanceTimersByTimeAsync(0);
    expect([auth.contact.value, openPage.mock.lastCall, auth.hasRouterOutlet()]).toEqual([account, ['/faq'], true]);

    // The timer fires now, but the sign-out waits for the running submit, so the user stays signed
    // in until submitEnd emits.
    vi.advanceTimersByTime(HOUR);
    expect(auth.isAuth.value).toBe(true);
    submitEnd.next(undefined);
    expect([auth.isAuth.value, auth.user.value, auth.contact.value]).toEqual([false, null, null]);
    expect(localStorage.getItem('velmo_key')).toBeNull();
  });

  it('opens the home page after the sign-in if the chunks of the return URL and of the dashboard fail to load', async () => {
    // The service treats each rejection as a page that has not opened and tries the next URL. The
    // third call succeeds again.
    openPage.mockRejectedValueOnce(new Error('no chunk')).mockRejectedValueOnce(new Error('no chunk'));
    auth.handleAuthentication('T', 'Bearer', '3600', '/faq');
    accountResponse.next(account);
    await vi.advanceTimersByTimeAsync(0);
    expect(openPage.mock.calls).toEqual([['/faq'], ['/dashboard'], ['/home']]);
    expect(auth.hasRouterOutlet()).toBe(true);
  });

  it('ignores the expiry time of a token from the national digital identity until the app restarts', () => {
    submitEnd.next(undefined);
    auth.loginUsingUAEPass({ email: 'somebody@example.com', uuid: '1' }).subscribe();
    // Twice the token lifetime of 3600 seconds. A timer would have fired by now, and the emission
    // below would release its sign-out.
    vi.advanceTimersByTime(2 * HOUR);
    submitEnd.next(undefined);
    expect(auth.isAuth.value).toBe(true);
    // Uses the same service instance, whose isUaePass is still true. The time limit returns
    // because autoLogin() starts the timer without checking this flag.
    startApp(new Date(Date.now() + HOUR));
    vi.advanceTimersByTime(HOUR);
    submitEnd.next(undefined);
    expect(auth.isAuth.value).toBe(false);
  });

  it('removes an expired or invalid session from the browser storage when the app starts', () => {
    startApp(new Date(Date.now() - HOUR));
    expect([auth.isAuth.value, localStorage.getItem('velmo_key')]).toEqual([false, null]);
    // The first text is no JSON, the second has no token, the third has no expiration date, and
    // the last parses to null, whose destructuring throws.
    for (const stored of ['no record', '{}', '{"accessToken":"T","tokenType":"Bearer"}', 'null']) {
      localStorage.setItem('velmo_key', stored);
      auth.autoLogin();
      expect([stored, auth.isAuth.value, localStorage.getItem('velmo_key')]).toEqual([stored, false, null]);
    }
  });

  it('shows a message and opens the home page when the user signs out, and ends the session at the identity provider in the background', async () => {
    TestBed.inject(IdentityProviderSession).markAsOpen();
    startApp(new Date(Date.now() + HOUR));
    const earlierResponse = accountResponse;
    auth.logout();
    earlierResponse.next(account);
    expect(auth.contact.value).toBeNull();
    await vi.advanceTimersByTimeAsync(0);
    expect(openPage).toHaveBeenCalledWith('/home');

    const { root, portal } = settings.identityProvider;
    const signOutUrl = `${root}/idshub/logout?redirect_uri=${encodeURIComponent(portal)}`;
    expect(browser.openUntil).toHaveBeenCalledWith(signOutUrl, expect.any(Function), { hidden: true });
    expect(dialogs.open).toHaveBeenCalledOnce();

    // A sign-out that has failed is repeated before the next sign-in.
    endSignOut();
    // Not awaited, because it waits for a second sign-out page. Its openUntil() call must run
    // before endSignOut(portal), which would otherwise still resolve the first promise.
    const signInPage = TestBed.inject(IdentityProviderSession).prepareSignIn('https://sign-in');
    await vi.advanceTimersByTimeAsync(0);
    expect(browser.openUntil).toHaveBeenCalledTimes(2);
    endSignOut(portal);
    expect(await signInPage).toBe('https://sign-in');
    await TestBed.inject(IdentityProviderSession).prepareSignIn('https://sign-in');
    expect(browser.openUntil).toHaveBeenCalledTimes(2);
  });

  it('loads the account again if the first API call has failed, and keeps the known account if a reload fails', async () => {
    startApp(new Date(Date.now() + HOUR));
    // An RxJS Subject repeats its error to later subscribers. The test needs this, because
    // autoLogin() requests the account only in a promise callback, which runs after this line.
    accountResponse.error(new Error('no connection'));
    await vi.advanceTimersByTimeAsync(0);
    accountResponse = new Subject();
    const loadedAccount = auth.waitForAccount();
    accountResponse.next(account);
    expect(await loadedAccount).toBe(account);

    accountResponse = new Subject();
    const reloadedAccount = auth.reloadAccount();
    // This response never comes. After 30 seconds the request times out and yields null, which
    // leaves the account in contact unchanged.
    await vi.advanceTimersByTimeAsync(30_000);
    expect(await reloadedAccount).toBe(account);
  });

  it('does not remove a newer session of another browser tab from the browser storage', async () => {
    startApp(new Date(Date.now() + HOUR));
    const newerSession = JSON.stringify({ accessToken: 'U', tokenType: 'Bearer', expirationDate: new Date() });
    // The service compares only the access tokens: U differs from T, so the sign-out clears the
    // session of this tab but not the stored one.
    localStorage.setItem('velmo_key', newerSession);
    auth.expireSession();
    expect([auth.token, localStorage.getItem('velmo_key')]).toEqual([null, newerSession]);
  });
});
