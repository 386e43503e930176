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
  const history = { discardCachedPages: vi.fn(), returnTo: vi.fn(async (address: string) => openNextPage(address)) };
  const close = vi.fn();
  const open = vi.fn(() => ({ events: signOutPage, close }));
  const browser = { open, needsUserActivation: false };
  const dialogs = {
    isShowingErrorCause: false,
    isOpen: vi.fn(async () => false),
    open: vi.fn(async () => undefined),
    showErrorCause: vi.fn(async (): Promise<DialogResult> => undefined),
    closeAll: vi.fn(),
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
            onSessionEnd: () => undefined,
            cancelSending: () => undefined,
            whenSendingEnds: of(undefined),
            withLoadingOverlay: <T>(question: Observable<T>) =>
              defer(() => {
                hasLoadingOverlay = true;
                return question.pipe(finalize(() => (hasLoadingOverlay = false)));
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

  const restart = (expirationDate: Date) => {
    localStorage.setItem('velmo_key', JSON.stringify({ accessToken: 'T', tokenType: 'Bearer', expirationDate }));
    auth.autoLogin();
  };

  it('keeps a sign-in until its token expires', async () => {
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

  it('leaves the expiry to the next start once somebody has signed in with the national identity', () => {
    auth.loginUsingUAEPass({ email: 'somebody@example.com', uuid: '1' }).subscribe();
    vi.advanceTimersByTime(2 * HOUR);
    expect(auth.isAuth.value).toBe(true);
    restart(new Date(Date.now() + HOUR));
    vi.advanceTimersByTime(HOUR);
    expect(auth.isAuth.value).toBe(false);
  });

  it('ends a sign-in by the timer of its own token only', async () => {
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

  it('restores a sign-in that lasts longer than a timer can', () => {
    restart(new Date(Date.now() + 1000 * HOUR));
    vi.advanceTimersByTime(999 * HOUR);
    expect(auth.isAuth.value).toBe(true);
    vi.advanceTimersByTime(HOUR);
    expect(auth.isAuth.value).toBe(false);
  });

  it('ends an expired sign-in at once, and forgets what is none', () => {
    browser.needsUserActivation = true;
    TestBed.inject(IdentityProviderSession).markSignedIn();
    restart(new Date(Date.now() - HOUR));
    vi.advanceTimersByTime(0);
    expect([auth.isAuth.value, open.mock.calls]).toEqual([false, [[expect.any(String), { hidden: true }]]]);
    for (const stored of ['no record', '{}', '{"accessToken":"T","tokenType":"Bearer"}', 'null']) {
      localStorage.setItem('velmo_key', stored);
      auth.autoLogin();
      expect([stored, auth.isAuth.value, localStorage.getItem('velmo_key')]).toEqual([stored, false, null]);
    }
  });

  it('signs out at the identity provider too, says so and leads home', async () => {
    auth.handleAuthentication('T', 'Bearer', 3600);
    const earlierResponse = contactResponse;
    auth.logout();
    earlierResponse.next(account);
    expect(auth.contact.value).toBeNull();

    const { root, portal } = settings.identityProvider;
    const address = `${root}/idshub/logout?redirect_uri=${encodeURIComponent(portal)}`;
    expect(open).toHaveBeenCalledWith(address, { hidden: true });
    expect(openNextPage).toHaveBeenCalledWith('/home');
    await vi.advanceTimersByTimeAsync(0);
    expect(dialogs.open).toHaveBeenCalledTimes(1);
    expect(history.discardCachedPages).toHaveBeenCalledTimes(1);

    dialogs.isOpen.mockResolvedValueOnce(true);
    auth.logout();
    await vi.advanceTimersByTimeAsync(0);
    expect(dialogs.open).toHaveBeenCalledTimes(1);
  });

  it('uncovers the screen when the provider has ended its sign-in, or does not answer', () => {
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
    ['in a window, at a press', true, true, 'loadstart', [['authstate.html']], false],
    ['in a window, and asks again when it was closed', true, true, 'exit', [['authstate.html']], true],
    ['out of sight without a press, if that may do', true, false, 'loadstart', [['portal', { hidden: true }]], true],
    ['not for whoever came with a password', false, true, 'exit', [], false],
  ])(
    'has a browser end the sign-in at the provider %s',
    async (_, hasProviderSession, isPressed, type, opened, isStillSignedIn) => {
      browser.needsUserActivation = true;
      auth.handleAuthentication('T', 'Bearer', 3600);
      if (hasProviderSession) TestBed.inject(IdentityProviderSession).markSignedIn();
      auth.logout({ isUserAction: isPressed });
      expect([auth.isAuth.value, hasLoadingOverlay]).toEqual([false, false]);
      signOutPage.next({ type, url: settings.identityProvider.portal });
      await vi.advanceTimersByTimeAsync(0);
      const [[address, ...options] = [''] as string[]] = open.mock.calls as unknown[][];
      const returnTo = new URLSearchParams(String(address).split('?')[1]).get('redirect_uri')?.split('/')[3];
      expect(returnTo ? [[returnTo, ...options]] : []).toEqual(opened);
      expect(close.mock.calls.length > 0).toBe(type === 'loadstart');
      expect(dialogs.open).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ confirm: isStillSignedIn }));
    },
  );

  it('knows who comes back from a sign-out at the provider, also where nothing can be stored', () => {
    expect(auth.completeSignOut()).toBe(false);
    vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
      throw new Error('refused');
    });
    storage.set('theme', 'blackTheme');
    expect(auth.completeSignOut()).toBe(true);
    storage.remove('theme');
  });

  it('asks again for a record that could not be read', async () => {
    auth.handleAuthentication('T', 'Bearer', 3600);
    contactResponse.error(new Error('no connection'));
    contactResponse = new Subject();
    const settled = auth.waitForContact();
    await vi.advanceTimersByTimeAsync(0);
    contactResponse.next(account);
    expect(await settled).toBe(account);
  });

  it('waits for the newest record, but not long where there is an older one', async () => {
    restart(new Date(Date.now() + HOUR));
    contactResponse.next(account);
    const asked = [];
    for (const newer of [undefined, AccountOrContactInfo.fromJS({ emailAddress: 'new@example.com' })]) {
      contactResponse = new Subject();
      asked.push(auth.reloadContact());
      await vi.advanceTimersByTimeAsync(0);
      if (newer) contactResponse.next(newer);
      else await vi.advanceTimersByTimeAsync(10_000);
    }
    expect((await Promise.all(asked)).map((one) => one?.emailAddress)).toEqual([
      account.emailAddress,
      'new@example.com',
    ]);
  });

  it('gives up the pages of others only when one sign-in takes the place of another', async () => {
    auth.handleAuthentication('T', 'Bearer', 3600);
    auth.handleAuthentication('U', 'Bearer', 3600);
    auth.logout();
    auth.handleAuthentication('V', 'Bearer', 3600);
    contactResponse.next(account);
    await vi.advanceTimersByTimeAsync(0);
    expect(openNextPage).toHaveBeenCalledWith('/dashboard');
    expect(history.discardCachedPages).toHaveBeenCalledTimes(1);
  });

  it('takes the account record from the newest question, for whoever waits for one', async () => {
    auth.setUserContact();
    expect(contactResponse.observed, 'a visitor has none').toBe(false);
    const earlierResponse = contactResponse;
    restart(new Date(Date.now() + HOUR));
    const settled = auth.waitForContact();
    contactResponse = new Subject();
    auth.setUserContact();
    earlierResponse.next(AccountOrContactInfo.fromJS({ emailAddress: 'late@example.com' }));
    await vi.advanceTimersByTimeAsync(0);
    expect(auth.contact.value).toBeNull();
    contactResponse.next(account);
    expect(await settled).toBe(account);
  });

  describe('beside another window of the app', () => {
    const otherAccount = AccountOrContactInfo.fromJS({ emailAddress: 'another@example.com' });
    const { emailAddress } = account;
    const colleague = AccountOrContactInfo.fromJS({ emailAddress, loggedInUser: { emailAddress: 'c@example.com' } });
    /** The other window signs in or out; this one may sleep, and notice only when it wakes. */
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

    it('signs out with it, and in', async () => {
      await signIn();
      changeSessionInOtherTab(null);
      expect([auth.isAuth.value, open.mock.calls]).toEqual([false, []]);
      dialogs.open.mockReturnValueOnce(new Promise(() => undefined));
      await vi.advanceTimersByTimeAsync(0);
      dialogs.closeAll.mockClear();
      changeSessionInOtherTab('U');
      // nobody goes on reading that he is signed out
      expect(dialogs.closeAll).toHaveBeenCalledOnce();
      contactResponse.next(account);
      expect([auth.token?.accessToken, auth.contact.value]).toEqual(['U', account]);
    });

    it.each([
      { who: 'the same person', is: account, restarts: 0, leadsTo: [] },
      { who: 'somebody else', is: otherAccount, restarts: 1, leadsTo: [['/home']] },
      { who: 'a colleague in the same account', is: colleague, restarts: 1, leadsTo: [['/home']] },
    ])('goes on as $who once that can be told, until that sign-in runs out', async ({ is, restarts, leadsTo }) => {
      await signIn();
      let confirmRetry = () => undefined as void;
      dialogs.showErrorCause.mockReturnValueOnce(new Promise((resolve) => (confirmRetry = () => resolve('onConfirm'))));
      changeSessionInOtherTab('U', new Event('visibilitychange'));
      contactResponse.error(new Error('no connection'));
      await vi.advanceTimersByTimeAsync(0);
      expect([dialogs.showErrorCause.mock.calls.length, history.discardCachedPages.mock.calls.length]).toEqual([1, 0]);
      contactResponse = new Subject();
      confirmRetry();
      await vi.advanceTimersByTimeAsync(0);
      contactResponse.next(is);
      await vi.advanceTimersByTimeAsync(0);
      expect(auth.contact.value).toBe(is);
      expect([history.discardCachedPages.mock.calls.length, openNextPage.mock.calls]).toEqual([restarts, leadsTo]);
      vi.advanceTimersByTime(2 * HOUR);
      expect(auth.isAuth.value).toBe(false);
    });

    it('renews for itself what has run out there, until the person signs out', async () => {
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

    it('tells the others whether the person has signed out, or his sign-in has run out', async () => {
      await signIn();
      vi.advanceTimersByTime(HOUR);
      expect(localStorage.getItem('runOut')).toBe(String(Date.now()));
      await signIn();
      auth.logout();
      expect(localStorage.getItem('runOut')).toBeNull();
      // whoever cannot be told from the last one, and lets it be
      await signIn();
      auth.handleAuthentication('U', 'Bearer', 3600);
      contactResponse.error(new Error('no connection'));
      await vi.advanceTimersByTimeAsync(0);
      expect([localStorage.getItem('velmo_key'), localStorage.getItem('runOut')]).toEqual([null, null]);
    });

    it.each([
      ['refused', () => void auth.onTokenRejected()],
      ['over', () => void vi.advanceTimersByTime(HOUR)],
    ])('takes over its sign-in when the own one is %s', async (_, end) => {
      await signIn();
      changeSessionInOtherTab('U', new Event('unnoticed'));
      end();
      expect(auth.token?.accessToken).toBe('U');
      expect(dialogs.showErrorCause).not.toHaveBeenCalled();
    });

    it('ends no sign-in but its own', async () => {
      await signIn();
      changeSessionInOtherTab('U', new Event('unnoticed'));
      auth.logout();
      expect(localStorage.getItem('velmo_key')).toContain('"U"');
    });
  });
});
