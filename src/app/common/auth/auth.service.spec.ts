import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { defer, finalize, firstValueFrom, Observable, of, Subject } from 'rxjs';
import { AccountOrContactInfo, AuthClient, TokenResult } from '../../api/auth';
import { BrowserService, ExternalPageEvent } from '../../device/browser.service';
import { settings } from '../../settings';
import { CommonService } from '../common.service';
import { DialogResult } from '../dialog/dialog-data';
import { DialogService } from '../dialog/dialog.service';
import { HistoryService } from '../navigation/history.service';
import { storage } from '../storage';
import { AuthService } from './auth.service';
import { IdentityProviderSession } from './identity-provider-session';
import { TranslateService } from '@ngx-translate/core';

const HOUR = 3_600_000;

describe('AuthService', () => {
  let auth: AuthService;
  let contactResponse: Subject<AccountOrContactInfo | null>;
  let signOutPage: Subject<ExternalPageEvent>;
  const openNextPage = vi.fn();
  const history = { discardCachedPages: vi.fn(), returnToPage: vi.fn(async (url: string) => openNextPage(url)) };
  const close = vi.fn();
  const open = vi.fn(() => ({ events: signOutPage, close }));
  const browser = { open, needsUserActivation: false };
  const dialogs = {
    isShowingErrorCause: false,
    isAnyDialogOpen: vi.fn(async () => false),
    open: vi.fn(async () => undefined),
    showErrorCause: vi.fn(async (): Promise<DialogResult> => undefined),
    closeAllDialogs: vi.fn(),
  };
  let hasLoadingOverlay = false;
  const account = AccountOrContactInfo.fromJS({ emailAddress: 'somebody@example.com' });

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    localStorage.clear();
    browser.needsUserActivation = false;
    contactResponse = new Subject();
    signOutPage = new Subject();
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        {
          provide: AuthClient,
          useValue: {
            getAccountOrContactInfo: () => contactResponse,
            getTokenForUAEPASS: () =>
              of(new TokenResult({ access_Token: 'T', token_Type: 'Bearer', expires_In: 3600 })),
          },
        },
        { provide: BrowserService, useValue: browser },
        { provide: HistoryService, useValue: history },
        { provide: DialogService, useValue: dialogs },
        { provide: TranslateService, useValue: { instant: (key: string) => `text of ${key}` } },
        {
          provide: CommonService,
          useValue: {
            openNextPage,
            cancelApiCallsAndCloseMenu: () => undefined,
            cancelRunningSubmits: () => undefined,
            whenSubmitsHaveEnded: of(undefined),
            withLoadingOverlay: <T>(request: Observable<T>) =>
              defer(() => {
                hasLoadingOverlay = true;
                return request.pipe(finalize(() => (hasLoadingOverlay = false)));
              }),
            send: <T>(request: Observable<T>) => firstValueFrom(request),
            getLocalStorage: (key: string) => localStorage.getItem(key),
            setLocalStorage: (key: string, value: string) => localStorage.setItem(key, value),
            removeLocalStorageKey: (key: string) => localStorage.removeItem(key),
          },
        },
      ],
    });
    auth = TestBed.inject(AuthService);
    TestBed.inject(Router).navigated = true;
  });
  afterEach(() => vi.useRealTimers());

  /** Simulates an app start with a stored session. */
  const startApp = (expirationDate: Date) => {
    localStorage.setItem('velmo_key', JSON.stringify({ accessToken: 'T', tokenType: 'Bearer', expirationDate }));
    auth.autoLogin();
  };

  it('stores the session after the sign-in, and signs the user out when the token expires', async () => {
    auth.handleAuthentication('T', 'Bearer', '3600', '/faq');
    expect(JSON.parse(localStorage.getItem('velmo_key')!)).toEqual({
      accessToken: 'T',
      tokenType: 'Bearer',
      expirationDate: new Date(Date.now() + HOUR).toISOString(),
    });
    contactResponse.next(account);
    await vi.advanceTimersByTimeAsync(0);
    expect([auth.contact.value, openNextPage.mock.lastCall]).toEqual([account, ['/faq']]);

    vi.advanceTimersByTime(HOUR - 1);
    expect(auth.isAuth.value).toBe(true);
    vi.advanceTimersByTime(1);
    expect([auth.isAuth.value, auth.user.value, auth.contact.value]).toEqual([false, null, null]);
    expect(localStorage.getItem('velmo_key')).toBeNull();
  });

  it('ignores the expiry time of a token from the national digital identity until the app restarts', () => {
    auth.loginUsingUAEPass({ email: 'somebody@example.com', uuid: '1' }).subscribe();
    vi.advanceTimersByTime(2 * HOUR);
    expect(auth.isAuth.value).toBe(true);
    startApp(new Date(Date.now() + HOUR));
    vi.advanceTimersByTime(HOUR);
    expect(auth.isAuth.value).toBe(false);
  });

  it('does not sign the user out when a rejected or replaced token expires', async () => {
    dialogs.showErrorCause.mockReturnValueOnce(new Promise(() => undefined));
    auth.handleAuthentication('T', 'Bearer', 3600);
    auth.onTokenRejected();
    vi.advanceTimersByTime(HOUR);
    expect(auth.isAuth.value).toBe(true);

    auth.handleAuthentication('U', 'Bearer', 3600);
    auth.loginUsingUAEPass({ email: 'somebody@example.com', uuid: '1' }).subscribe();
    vi.advanceTimersByTime(2 * HOUR);
    expect(auth.user.value?.accessToken).toBe('T');
  });

  it('signs the user out on time, even if the session lasts longer than the maximum delay of a browser timer', () => {
    startApp(new Date(Date.now() + 1000 * HOUR));
    vi.advanceTimersByTime(999 * HOUR);
    expect(auth.isAuth.value).toBe(true);
    vi.advanceTimersByTime(HOUR);
    expect(auth.isAuth.value).toBe(false);
  });

  it('removes an expired or invalid session from the browser storage when the app starts', () => {
    browser.needsUserActivation = true;
    TestBed.inject(IdentityProviderSession).storeSignedInState();
    startApp(new Date(Date.now() - HOUR));
    vi.advanceTimersByTime(0);
    expect([auth.isAuth.value, open.mock.calls]).toEqual([false, [[expect.any(String), { hidden: true }]]]);
    for (const stored of ['no record', '{}', '{"accessToken":"T","tokenType":"Bearer"}', 'null']) {
      localStorage.setItem('velmo_key', stored);
      auth.autoLogin();
      expect([stored, auth.isAuth.value, localStorage.getItem('velmo_key')]).toEqual([stored, false, null]);
    }
  });

  it('ends the session at the identity provider, shows a message and opens the home page when the user signs out', async () => {
    auth.handleAuthentication('T', 'Bearer', 3600);
    const earlierResponse = contactResponse;
    auth.logout();
    earlierResponse.next(account);
    expect(auth.contact.value).toBeNull();

    const { root, portal } = settings.identityProvider;
    const signOutUrl = `${root}/idshub/logout?redirect_uri=${encodeURIComponent(portal)}`;
    expect(open).toHaveBeenCalledWith(signOutUrl, { hidden: true });
    expect(openNextPage).toHaveBeenCalledWith('/home');
    await vi.advanceTimersByTimeAsync(0);
    expect(dialogs.open).toHaveBeenCalledTimes(1);
    expect(history.discardCachedPages).toHaveBeenCalledTimes(1);

    dialogs.isAnyDialogOpen.mockResolvedValueOnce(true);
    auth.logout();
    await vi.advanceTimersByTimeAsync(0);
    expect(dialogs.open).toHaveBeenCalledTimes(1);
  });

  it('hides the loading overlay when the identity provider has ended the session, or after a timeout', () => {
    const { portal } = settings.identityProvider;
    auth.UAEPassLogout();
    signOutPage.next({ type: 'loadstart', url: 'https://elsewhere' });
    expect(hasLoadingOverlay).toBe(true);
    signOutPage.next({ type: 'loadstart', url: portal });
    expect(hasLoadingOverlay).toBe(false);
    auth.UAEPassLogout();
    expect(hasLoadingOverlay).toBe(true);
    vi.advanceTimersByTime(10_000);
    expect(hasLoadingOverlay).toBe(false);
  });

  it.each<[string, boolean, boolean, ExternalPageEvent['type'], object[], boolean]>([
    ['in a new tab if the user has clicked "Sign out"', true, true, 'loadstart', [['authstate.html']], false],
    [
      'in a new tab, and offers it again if the user closes the tab too early',
      true,
      true,
      'exit',
      [['authstate.html']],
      true,
    ],
    [
      'in a hidden page if the app signs the user out, and warns that this may fail',
      true,
      false,
      'loadstart',
      [['portal', { hidden: true }]],
      true,
    ],
    ['not if the user has signed in with a password', false, true, 'exit', [], false],
  ])(
    'in a browser, ends the session at the identity provider: %s',
    async (_, hasProviderSession, isUserAction, type, openedPages, isStillSignedIn) => {
      browser.needsUserActivation = true;
      auth.handleAuthentication('T', 'Bearer', 3600);
      if (hasProviderSession) TestBed.inject(IdentityProviderSession).storeSignedInState();
      auth.logout({ isUserAction });
      expect([auth.isAuth.value, hasLoadingOverlay]).toEqual([false, false]);
      signOutPage.next({ type, url: settings.identityProvider.portal });
      await vi.advanceTimersByTimeAsync(0);
      const [[signOutUrl, ...options] = [''] as string[]] = open.mock.calls as unknown[][];
      const returnUrl = new URLSearchParams(String(signOutUrl).split('?')[1]).get('redirect_uri');
      const returnPage = returnUrl?.split('/')[3];
      expect(returnPage ? [[returnPage, ...options]] : []).toEqual(openedPages);
      expect(close.mock.calls.length > 0).toBe(type === 'loadstart');
      expect(dialogs.open).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ confirm: isStillSignedIn }));
    },
  );

  it('completes a sign-out at the identity provider even if the browser storage is unavailable', () => {
    expect(auth.completeSignOutAtProvider()).toBe(false);
    vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
      throw new Error('refused');
    });
    storage.set('theme', 'blackTheme');
    expect(auth.completeSignOutAtProvider()).toBe(true);
    storage.remove('theme');
  });

  it('loads the account again if the first API call has failed', async () => {
    auth.handleAuthentication('T', 'Bearer', 3600);
    contactResponse.error(new Error('no connection'));
    contactResponse = new Subject();
    const loadedContact = auth.waitForAccount();
    await vi.advanceTimersByTimeAsync(0);
    contactResponse.next(account);
    expect(await loadedContact).toBe(account);
  });

  it('reloads the account, but returns the known account if the API call times out', async () => {
    startApp(new Date(Date.now() + HOUR));
    contactResponse.next(account);
    const reloads = [];
    for (const newAccount of [undefined, AccountOrContactInfo.fromJS({ emailAddress: 'new@example.com' })]) {
      contactResponse = new Subject();
      reloads.push(auth.reloadAccount());
      await vi.advanceTimersByTimeAsync(0);
      if (newAccount) contactResponse.next(newAccount);
      else await vi.advanceTimersByTimeAsync(10_000);
    }
    expect((await Promise.all(reloads)).map((contact) => contact?.emailAddress)).toEqual([
      account.emailAddress,
      'new@example.com',
    ]);
  });

  it('discards the cached pages on sign-out, but not again on the next sign-in', async () => {
    auth.handleAuthentication('T', 'Bearer', 3600);
    auth.handleAuthentication('U', 'Bearer', 3600);
    auth.logout();
    auth.handleAuthentication('V', 'Bearer', 3600);
    contactResponse.next(account);
    await vi.advanceTimersByTimeAsync(0);
    expect(openNextPage).toHaveBeenCalledWith('/dashboard');
    expect(history.discardCachedPages).toHaveBeenCalledTimes(1);
  });

  it('ignores the response of the first API call if the account is loaded again', async () => {
    auth.setUserContact();
    expect(contactResponse.observed, 'loads no account for a visitor').toBe(false);
    const earlierResponse = contactResponse;
    startApp(new Date(Date.now() + HOUR));
    const loadedContact = auth.waitForAccount();
    contactResponse = new Subject();
    auth.setUserContact();
    earlierResponse.next(AccountOrContactInfo.fromJS({ emailAddress: 'late@example.com' }));
    await vi.advanceTimersByTimeAsync(0);
    expect(auth.contact.value).toBeNull();
    contactResponse.next(account);
    expect(await loadedContact).toBe(account);
  });

  describe('with the app open in two browser tabs', () => {
    const otherAccount = AccountOrContactInfo.fromJS({ emailAddress: 'another@example.com' });
    const { emailAddress } = account;
    const colleague = AccountOrContactInfo.fromJS({ emailAddress, loggedInUser: { emailAddress: 'c@example.com' } });
    /**
     * Changes the stored session as another tab does, and dispatches an event that makes this tab check the browser
     * storage.
     */
    const changeSessionInOtherTab = (
      accessToken: string | null,
      event: Event = new StorageEvent('storage', { key: 'velmo_key' }),
    ) => {
      const expirationDate = new Date(Date.now() + 2 * HOUR);
      const stored = JSON.stringify({ accessToken, tokenType: 'Bearer', expirationDate });
      if (accessToken) localStorage.setItem('velmo_key', stored);
      else localStorage.removeItem('velmo_key');
      (event instanceof StorageEvent ? window : document).dispatchEvent(event);
    };
    const signIn = async () => {
      auth.handleAuthentication('T', 'Bearer', 3600);
      contactResponse.next(account);
      await vi.advanceTimersByTimeAsync(0);
      vi.clearAllMocks();
      contactResponse = new Subject();
    };

    it('signs in and out when the user does so in the other tab', async () => {
      await signIn();
      changeSessionInOtherTab(null);
      expect([auth.isAuth.value, open.mock.calls]).toEqual([false, []]);
      dialogs.open.mockReturnValueOnce(new Promise(() => undefined));
      await vi.advanceTimersByTimeAsync(0);
      dialogs.closeAllDialogs.mockClear();
      changeSessionInOtherTab('U');
      // The new sign-in closes the message about the sign-out.
      expect(dialogs.closeAllDialogs).toHaveBeenCalledOnce();
      contactResponse.next(account);
      expect([auth.token?.accessToken, auth.contact.value]).toEqual(['U', account]);
    });

    it.each([
      { who: 'the same user', newAccount: account, discards: 0, openedPages: [] },
      { who: 'another user', newAccount: otherAccount, discards: 1, openedPages: [['/home']] },
      { who: 'a colleague with the same account', newAccount: colleague, discards: 1, openedPages: [['/home']] },
    ])(
      'takes over the session of $who from the other tab when the account is loaded, and signs out when that session expires',
      async ({ newAccount, discards, openedPages }) => {
        await signIn();
        let confirmRetry = () => undefined as void;
        dialogs.showErrorCause.mockReturnValueOnce(
          new Promise((resolve) => (confirmRetry = () => resolve('onConfirm'))),
        );
        changeSessionInOtherTab('U', new Event('visibilitychange'));
        contactResponse.error(new Error('no connection'));
        await vi.advanceTimersByTimeAsync(0);
        expect([dialogs.showErrorCause.mock.calls.length, history.discardCachedPages.mock.calls.length]).toEqual([
          1, 0,
        ]);
        contactResponse = new Subject();
        confirmRetry();
        await vi.advanceTimersByTimeAsync(0);
        contactResponse.next(newAccount);
        await vi.advanceTimersByTimeAsync(0);
        expect(auth.contact.value).toBe(newAccount);
        expect([history.discardCachedPages.mock.calls.length, openNextPage.mock.calls]).toEqual([
          discards,
          openedPages,
        ]);
        vi.advanceTimersByTime(2 * HOUR);
        expect(auth.isAuth.value).toBe(false);
      },
    );

    it('stays signed in when the session expires in the other tab, but signs out when the user signs out there', async () => {
      await signIn();
      localStorage.setItem('runOut', String(auth.user.value!.expirationDate.getTime()));
      changeSessionInOtherTab(null);
      expect([auth.isAuth.value, dialogs.showErrorCause.mock.calls.length]).toEqual([true, 0]);
      auth.onTokenRejected();
      expect([auth.isAuth.value, dialogs.showErrorCause.mock.calls.length]).toEqual([true, 1]);
      localStorage.removeItem('runOut');
      changeSessionInOtherTab(null, new StorageEvent('storage', { key: 'runOut' }));
      expect(auth.isAuth.value).toBe(false);
    });

    it('stores the expiry time for the other tabs when the session expires, but not when the user signs out', async () => {
      await signIn();
      vi.advanceTimersByTime(HOUR);
      expect(localStorage.getItem('runOut')).toBe(String(Date.now()));
      await signIn();
      auth.logout();
      expect(localStorage.getItem('runOut')).toBeNull();
      // The account of the new session cannot be loaded, and the user cancels the retry.
      await signIn();
      auth.handleAuthentication('U', 'Bearer', 3600);
      contactResponse.error(new Error('no connection'));
      await vi.advanceTimersByTimeAsync(0);
      expect([localStorage.getItem('velmo_key'), localStorage.getItem('runOut')]).toEqual([null, null]);
    });

    it.each([
      ['is rejected', () => void auth.onTokenRejected()],
      ['has expired', () => void vi.advanceTimersByTime(HOUR)],
    ])(
      'takes over the session of the other tab instead of signing out when its own token %s',
      async (_, endSession) => {
        await signIn();
        changeSessionInOtherTab('U', new Event('unnoticed'));
        endSession();
        expect(auth.token?.accessToken).toBe('U');
        expect(dialogs.showErrorCause).not.toHaveBeenCalled();
      },
    );

    it('does not remove a newer session of the other tab from the browser storage when the user signs out', async () => {
      await signIn();
      changeSessionInOtherTab('U', new Event('unnoticed'));
      auth.logout();
      expect(localStorage.getItem('velmo_key')).toContain('"U"');
    });
  });
});
