import { TestBed } from '@angular/core/testing';
import { defer, delay, finalize, Observable, of, Subject, throwError } from 'rxjs';
import { AuthService } from '../common/auth/auth.service';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { BegunForms } from '../common/navigation/begun-forms';
import { BrowserService, PageEvent } from '../device/browser.service';
import { InstalledAppsService } from '../device/installed-apps.service';
import { PlatformService } from '../device/platform.service';
import { environment } from '../settings';
import { IdentityProfile } from './identity-profile';
import { IdentityService } from './identity.service';
import { openQuestion } from './open-question';

const { origin } = new URL(environment.UAEPassURL);
const WEB = new URL(environment.UAEPassURL).searchParams.get('redirect_uri');
const APP = 'velmo://com.velmo.apps/';

class OpenPage {
  readonly events = new Subject<PageEvent>();
  closed = false;
  focused = 0;

  constructor(
    readonly url: string,
    readonly hidden: boolean,
  ) {}

  close() {
    this.closed = true;
  }

  focus() {
    this.focused++;
  }

  async loads(url: string) {
    this.events.next({ type: 'loadstart', url });
    await settled();
  }
}

const settled = () => new Promise((resolve) => setImmediate(resolve));

describe('The way to the national identity', () => {
  let pages: OpenPage[];
  let given: string[];
  let reached: unknown[][];
  let loading: boolean;
  let installed: boolean;
  let stored: Record<string, unknown>;
  let polls: Observable<object>[];
  let said: string[];

  const page = () => pages[pages.length - 1];

  beforeEach(() => {
    localStorage.clear();
    [pages, given, reached, loading, installed, stored, polls, said] = [[], [], [], false, true, {}, [], []];
    const browser = {
      open(url: string, { hidden = false } = {}) {
        pages.push(new OpenPage(url, hidden));
        return page();
      },
      openInSystem: async (url: string) => void given.push(url),
    };
    const common = {
      covered: <T>(question: Observable<T>) =>
        defer(() => {
          loading = true;
          return question.pipe(finalize(() => (loading = false)));
        }),
      setLocalStorage: (key: string, value: unknown) => (stored[key] = value),
      removeLocalStorageKey: () => undefined,
      getLoginUserInfoObject: (profile: object) => profile,
      openNextPage: (address: string, { state, ...answer }: Record<string, string> = {}) =>
        reached.push(openQuestion.end(state) ? [address, answer] : [address]),
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: BegunForms, useValue: {} },
        { provide: BrowserService, useValue: browser },
        { provide: AuthService, useValue: { loginUsingUAEPass: () => defer(() => polls.shift() ?? of({})) } },
        { provide: CommonService, useValue: common },
        { provide: DialogService, useValue: { error: (message: string) => said.push(message) } },
        { provide: InstalledAppsService, useValue: { isInstalled: async () => installed } },
        { provide: PlatformService, useValue: { isIOS: () => false, isAndroid: () => true } },
      ],
    });
  });

  const state = () => new URL(pages[0].url).searchParams.get('state')!;
  const signIn = async () => {
    TestBed.inject(IdentityService).signIn();
    await settled();
  };

  describe('without its app', () => {
    beforeEach(() => {
      installed = false;
    });

    it.each([
      [`${WEB}?code=AB12&state=STATE`, { code: 'AB12' }],
      [`${WEB}?state=STATE&code=a%3Db%3D`, { code: 'a=b=' }],
      [`${WEB}?code=AB12&state=another`, { error: 'access_denied' }],
      [`${WEB}?error=server_error&code=AB12`, { error: 'server_error' }],
      [`${WEB}?state=STATE`, { error: 'access_denied' }],
      [`${origin}/idshub/login?error=invalid_request`, { error: 'invalid_request' }],
      [`${origin}/idshub/login?next=${encodeURIComponent(`${WEB}?code=AB12`)}`, undefined],
      [`https://elsewhere.example/?to=${WEB}?code=AB12`, undefined],
    ])('%s brings %o', async (address, answer) => {
      await signIn();
      await page().loads(address.replace('STATE', state()));
      expect(reached).toEqual(answer ? [['/authstate', answer]] : []);
      expect(page().closed).toBe(!!answer);
    });

    it('shows the page of the provider, without the overlay, until the person closes it', async () => {
      await signIn();
      const url = `${environment.UAEPassURL.replace(/(?<=state=)\w+/, state())}&prompt=login`;
      expect(decodeURIComponent(page().url)).toBe(url);
      expect(page().hidden).toBe(false);
      expect(stored).toEqual({ uaepassLoading: 'isLoading', uaepassType: 'Portal' });
      page().events.complete();
      await settled();
      expect([loading, reached]).toEqual([false, []]);
    });

    it('opens the page once, and brings it forward at a further press', async () => {
      await signIn();
      await signIn();
      expect([pages.length, page().focused]).toEqual([1, 1]);
      page().events.complete();
      await settled();
      await signIn();
      expect(pages.length).toBe(2);
    });
  });

  describe('with its app', () => {
    const comeFrom = (address: string) => {
      TestBed.inject(IdentityService).resume(`velmo://com.velmo.apps?url=${address}`);
      return settled();
    };
    const comeBack = async (address: string) => {
      await signIn();
      await page().loads('uaepass://digitalid?successurl=https://a&failureurl=https://b');
      await comeFrom(address);
    };

    it('hands the call of the provider to the app, which returns here', async () => {
      await signIn();
      expect(page().hidden).toBe(true);
      expect(state()).toMatch(/^[a-z0-9]{15}$/);
      expect(stored['uaepassType']).toBe('Mobile');
      expect(loading).toBe(true);

      await page().loads(`${origin}/idshub/authorize/next`);
      expect(loading).toBe(true);
      await page().loads('http://uaepass://digitalid?successurl=https%3A%2F%2Fa&failureurl=https%3A%2F%2Fb');

      expect(given).toEqual([
        'uaepass://digitalid?successurl=VELMO://com.velmo.apps?url=https%3A%2F%2Fa' +
          '&failureurl=VELMO://com.velmo.apps?url=https%3A%2F%2Fb',
      ]);
      expect([page().closed, loading]).toEqual([true, false]);
    });

    it('takes the code only from the answer to its own question', async () => {
      const answers = [
        [() => `${APP}?code=AB12&state=${state()}`, { code: 'AB12' }],
        [() => `${APP}?code=AB12&state=another`, { error: 'access_denied' }],
        [() => `${APP}?code=AB12`, { error: 'access_denied' }],
        [() => `${APP}?error=cancelled&state=${state()}`, { error: 'cancelled' }],
        [() => `${origin}/idshub/failure?status=4`, { error: 'access_denied' }],
      ] as const;
      for (const [address, answer] of answers) {
        [pages, reached] = [[], []];
        await comeBack(`${origin}/idshub/success`);
        await page().loads(`${origin}/idshub/success`);
        expect([pages.length, loading, reached]).toEqual([2, true, []]);
        await page().loads(address());
        expect([loading, reached]).toEqual([false, [['/authstate', answer]]]);
      }
    });

    it.each([
      [`${origin}/success?a=1&b=2`, `${origin}/success?a=1&b=2`],
      [encodeURIComponent(`${origin}/success?a=1&b=2`), `${origin}/success?a=1&b=2`],
      ['https://elsewhere.example/success', undefined],
      [`${origin}.elsewhere.example/`, undefined],
      [`${origin}@elsewhere.example/`, undefined],
      ['javascript:alert(1)', undefined],
      ['%', undefined],
    ])('a link with %s opens %s', async (address, opened) => {
      await comeBack(address);
      expect(pages[1]?.url).toBe(opened);
      expect(loading).toBe(!!opened);
    });

    it('answers one link a sign-in, and none without one', async () => {
      await comeFrom(`${origin}/success`);
      expect(pages).toEqual([]);
      await comeBack(`${origin}/success`);
      await comeFrom(`${origin}/success`);
      expect(pages).toHaveLength(2);
    });

    it.each([
      ['cannot be loaded', () => page().events.next({ type: 'loaderror', url: '' })],
      ['is closed', () => page().events.complete()],
      ['stands still for half a minute', () => vi.advanceTimersByTime(30_000)],
    ])('takes the overlay down when the hidden page %s', async (_, end) => {
      vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
      await signIn();
      vi.advanceTimersByTime(20_000);
      await page().loads(`${origin}/next`);
      vi.advanceTimersByTime(20_000);
      expect(loading).toBe(true);
      end();
      await settled();
      expect([page().closed, loading, given, reached]).toEqual([true, false, [], []]);
      vi.useRealTimers();
    });
  });

  describe('for an account that is being set up', () => {
    const token = of({ access_Token: 'token' });

    it.each<[string, Observable<object>[], number, string[], string?]>([
      ['opens it when it is ready', [of({}), of({}), token, token], 6_000, [], 'true'],
      ['asks again only when it has an answer', [of({}).pipe(delay(5_000)), token], 8_000, [], 'true'],
      ['tells of a failure', [of({}), throwError(() => 'no'), token], 4_000, ['generic-error.text']],
      ['gives up after a minute', [], 60_000, ['forms.notifications.submit.errorAccountNotApproved']],
    ])('%s', (_, answers, time, messages, isSignedIn) => {
      vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
      polls = answers;
      TestBed.inject(IdentityService).signInWhenReady(new IdentityProfile({ uuid: 'u-1' }));
      vi.advanceTimersByTime(time - 1);
      expect([said, stored['loggedInByUAEPASS'], loading]).toEqual([[], undefined, false]);
      vi.advanceTimersByTime(1);
      vi.advanceTimersByTime(100_000);
      expect(said).toEqual(messages);
      expect(stored['loggedInByUAEPASS']).toBe(isSignedIn);
      vi.useRealTimers();
    });

    it('does not wait for it any longer when somebody signs in another way', async () => {
      vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
      polls = [of({}), token];
      TestBed.inject(IdentityService).signInWhenReady(new IdentityProfile());
      vi.advanceTimersByTime(2_000);
      TestBed.inject(IdentityService).signIn();
      vi.advanceTimersByTime(100_000);
      expect([said, reached, loading]).toEqual([[], [], false]);
      vi.useRealTimers();
    });
  });
});
