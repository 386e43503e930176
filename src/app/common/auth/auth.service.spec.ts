import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { defer, finalize, firstValueFrom, Observable, of, Subject } from 'rxjs';
import { AccountOrContactInfo, AuthClient, TokenResult } from '../../api/auth';
import { BrowserService, PageEvent } from '../../device/browser.service';
import { settings } from '../../settings';
import { CommonService } from '../common.service';
import { DialogResult } from '../dialog/dialog-data';
import { DialogService } from '../dialog/dialog.service';
import { HistoryService } from '../navigation/history.service';
import { storage } from '../storage';
import { AuthService } from './auth.service';
import { ProviderSession } from './provider-session';
import { TranslateService } from '@ngx-translate/core';

const HOUR = 3_600_000;

describe('AuthService', () => {
  let auth: AuthService;
  let record: Subject<AccountOrContactInfo | null>;
  let providerPage: Subject<PageEvent>;
  const openNextPage = vi.fn();
  const history = { restart: vi.fn(), returnTo: vi.fn(async (address: string) => openNextPage(address)) };
  const close = vi.fn();
  const open = vi.fn(() => ({ events: providerPage, close }));
  const browser = { open, needsTap: false };
  const dialogs = {
    explains: false,
    isOpen: vi.fn(async () => false),
    open: vi.fn(async () => undefined),
    explain: vi.fn(async (): Promise<DialogResult> => undefined),
    closeAll: vi.fn(),
  };
  let isCovered = false;
  const account = AccountOrContactInfo.fromJS({ emailAddress: 'somebody@example.com' });

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    localStorage.clear();
    browser.needsTap = false;
    record = new Subject();
    providerPage = new Subject();
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        {
          provide: AuthClient,
          useValue: {
            getAccountOrContactInfo: () => record,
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
            endSession: () => undefined,
            endSends: () => undefined,
            whenSent: of(undefined),
            covered: <T>(question: Observable<T>) =>
              defer(() => {
                isCovered = true;
                return question.pipe(finalize(() => (isCovered = false)));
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
    record.next(account);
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
    dialogs.explain.mockReturnValueOnce(new Promise(() => undefined));
    auth.handleAuthentication('T', 'Bearer', 3600);
    auth.renew();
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
    browser.needsTap = true;
    TestBed.inject(ProviderSession).begin();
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
    const late = record;
    auth.logout();
    late.next(account);
    expect(auth.contact.value).toBeNull();

    const { root, portal } = settings.identityProvider;
    const address = `${root}/idshub/logout?redirect_uri=${encodeURIComponent(portal)}`;
    expect(open).toHaveBeenCalledWith(address, { hidden: true });
    expect(openNextPage).toHaveBeenCalledWith('/home');
    await vi.advanceTimersByTimeAsync(0);
    expect(dialogs.open).toHaveBeenCalledTimes(1);
    expect(history.restart).toHaveBeenCalledTimes(1);

    dialogs.isOpen.mockResolvedValueOnce(true);
    auth.logout();
    await vi.advanceTimersByTimeAsync(0);
    expect(dialogs.open).toHaveBeenCalledTimes(1);
  });

  it('uncovers the screen when the provider has ended its sign-in, or does not answer', () => {
    const { portal } = settings.identityProvider;
    auth.UAEPassLogout();
    providerPage.next({ type: 'loadstart', url: 'https://elsewhere' });
    expect(isCovered).toBe(true);
    providerPage.next({ type: 'loadstart', url: portal });
    expect(isCovered).toBe(false);
    auth.UAEPassLogout();
    expect(isCovered).toBe(true);
    vi.advanceTimersByTime(10_000);
    expect(isCovered).toBe(false);
  });

  it.each<[string, boolean, boolean, PageEvent['type'], object[], boolean]>([
    ['in a window, at a press', true, true, 'loadstart', [['authstate.html']], false],
    ['in a window, and asks again when it was closed', true, true, 'exit', [['authstate.html']], true],
    ['out of sight without a press, if that may do', true, false, 'loadstart', [['portal', { hidden: true }]], true],
    ['not for whoever came with a password', false, true, 'exit', [], false],
  ])('has a browser end the sign-in at the provider %s', async (_, knows, isPressed, type, opened, isLeft) => {
    browser.needsTap = true;
    auth.handleAuthentication('T', 'Bearer', 3600);
    if (knows) TestBed.inject(ProviderSession).begin();
    auth.logout({ isPressed });
    expect([auth.isAuth.value, isCovered]).toEqual([false, false]);
    providerPage.next({ type, url: settings.identityProvider.portal });
    await vi.advanceTimersByTimeAsync(0);
    const [[address, ...options] = [''] as string[]] = open.mock.calls as unknown[][];
    const returnTo = new URLSearchParams(String(address).split('?')[1]).get('redirect_uri')?.split('/')[3];
    expect(returnTo ? [[returnTo, ...options]] : []).toEqual(opened);
    expect(close.mock.calls.length > 0).toBe(type === 'loadstart');
    expect(dialogs.open).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ confirm: isLeft }));
  });

  it('knows who comes back from a sign-out at the provider, also where nothing can be stored', () => {
    expect(auth.isBackFromSignOut()).toBe(false);
    vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
      throw new Error('refused');
    });
    storage.set('theme', 'blackTheme');
    expect(auth.isBackFromSignOut()).toBe(true);
    storage.remove('theme');
  });

  it('asks again for a record that could not be read', async () => {
    auth.handleAuthentication('T', 'Bearer', 3600);
    record.error(new Error('no connection'));
    record = new Subject();
    const settled = auth.settledContact();
    await vi.advanceTimersByTimeAsync(0);
    record.next(account);
    expect(await settled).toBe(account);
  });

  it('waits for the newest record, but not long where there is an older one', async () => {
    restart(new Date(Date.now() + HOUR));
    record.next(account);
    const asked = [];
    for (const newer of [undefined, AccountOrContactInfo.fromJS({ emailAddress: 'new@example.com' })]) {
      record = new Subject();
      asked.push(auth.newestContact());
      await vi.advanceTimersByTimeAsync(0);
      if (newer) record.next(newer);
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
    record.next(account);
    await vi.advanceTimersByTimeAsync(0);
    expect(openNextPage).toHaveBeenCalledWith('/dashboard');
    expect(history.restart).toHaveBeenCalledTimes(1);
  });

  it('takes the account record from the newest question, for whoever waits for one', async () => {
    auth.setUserContact();
    expect(record.observed, 'a visitor has none').toBe(false);
    const former = record;
    restart(new Date(Date.now() + HOUR));
    const settled = auth.settledContact();
    record = new Subject();
    auth.setUserContact();
    former.next(AccountOrContactInfo.fromJS({ emailAddress: 'late@example.com' }));
    await vi.advanceTimersByTimeAsync(0);
    expect(auth.contact.value).toBeNull();
    record.next(account);
    expect(await settled).toBe(account);
  });

  describe('beside another window of the app', () => {
    const another = AccountOrContactInfo.fromJS({ emailAddress: 'another@example.com' });
    const { emailAddress } = account;
    const colleague = AccountOrContactInfo.fromJS({ emailAddress, loggedInUser: { emailAddress: 'c@example.com' } });
    /** The other window signs in or out; this one may sleep, and notice only when it wakes. */
    const elsewhere = (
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
      record.next(account);
      await vi.advanceTimersByTimeAsync(0);
      vi.clearAllMocks();
      record = new Subject();
    };

    it('signs out with it, and in', async () => {
      await signIn();
      elsewhere(null);
      expect([auth.isAuth.value, open.mock.calls]).toEqual([false, []]);
      dialogs.open.mockReturnValueOnce(new Promise(() => undefined));
      await vi.advanceTimersByTimeAsync(0);
      dialogs.closeAll.mockClear();
      elsewhere('U');
      // nobody goes on reading that he is signed out
      expect(dialogs.closeAll).toHaveBeenCalledOnce();
      record.next(account);
      expect([auth.token?.accessToken, auth.contact.value]).toEqual(['U', account]);
    });

    it.each([
      { who: 'the same person', is: account, restarts: 0, leadsTo: [] },
      { who: 'somebody else', is: another, restarts: 1, leadsTo: [['/home']] },
      { who: 'a colleague in the same account', is: colleague, restarts: 1, leadsTo: [['/home']] },
    ])('goes on as $who once that can be told, until that sign-in runs out', async ({ is, restarts, leadsTo }) => {
      await signIn();
      let askAgain = () => undefined as void;
      dialogs.explain.mockReturnValueOnce(new Promise((resolve) => (askAgain = () => resolve('onConfirm'))));
      elsewhere('U', new Event('visibilitychange'));
      record.error(new Error('no connection'));
      await vi.advanceTimersByTimeAsync(0);
      expect([dialogs.explain.mock.calls.length, history.restart.mock.calls.length]).toEqual([1, 0]);
      record = new Subject();
      askAgain();
      await vi.advanceTimersByTimeAsync(0);
      record.next(is);
      await vi.advanceTimersByTimeAsync(0);
      expect(auth.contact.value).toBe(is);
      expect([history.restart.mock.calls.length, openNextPage.mock.calls]).toEqual([restarts, leadsTo]);
      vi.advanceTimersByTime(2 * HOUR);
      expect(auth.isAuth.value).toBe(false);
    });

    it('renews for itself what has run out there, until the person signs out', async () => {
      await signIn();
      localStorage.setItem('runOut', String(auth.user.value!.expirationDate.getTime()));
      elsewhere(null);
      expect([auth.isAuth.value, dialogs.explain.mock.calls.length]).toEqual([true, 0]);
      auth.renew();
      expect([auth.isAuth.value, dialogs.explain.mock.calls.length]).toEqual([true, 1]);
      localStorage.removeItem('runOut');
      elsewhere(null, new StorageEvent('storage', { key: 'runOut' }));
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
      record.error(new Error('no connection'));
      await vi.advanceTimersByTimeAsync(0);
      expect([localStorage.getItem('velmo_key'), localStorage.getItem('runOut')]).toEqual([null, null]);
    });

    it.each([
      ['refused', () => void auth.renew()],
      ['over', () => void vi.advanceTimersByTime(HOUR)],
    ])('takes over its sign-in when the own one is %s', async (_, end) => {
      await signIn();
      elsewhere('U', new Event('unnoticed'));
      end();
      expect(auth.token?.accessToken).toBe('U');
      expect(dialogs.explain).not.toHaveBeenCalled();
    });

    it('ends no sign-in but its own', async () => {
      await signIn();
      elsewhere('U', new Event('unnoticed'));
      auth.logout();
      expect(localStorage.getItem('velmo_key')).toContain('"U"');
    });
  });
});
