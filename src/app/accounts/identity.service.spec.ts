import { TestBed } from '@angular/core/testing';
import { defer, delay, finalize, Observable, of, Subject, throwError } from 'rxjs';
import { AuthService } from '../common/auth/auth.service';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { UnsavedChangesDialog } from '../common/navigation/leave-page.guard';
import { BrowserService, ExternalPageEvent } from '../device/browser.service';
import { InstalledAppsService } from '../device/installed-apps.service';
import { PlatformService } from '../device/platform.service';
import { environment } from '../settings';
import { IdentityProfile } from './identity-profile';
import { IdentityService } from './identity.service';
import { oauthState } from './oauth-state';

const { origin } = new URL(environment.UAEPassURL);
const WEB = new URL(environment.UAEPassURL).searchParams.get('redirect_uri');
const APP = 'velmo://com.velmo.apps/';

class OpenPage {
  readonly events = new Subject<ExternalPageEvent>();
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

  async navigateTo(url: string) {
    this.events.next({ type: 'loadstart', url });
    await flushPromises();
  }
}

const flushPromises = () => new Promise((resolve) => setImmediate(resolve));

describe('IdentityService', () => {
  let pages: OpenPage[];
  let systemUrls: string[];
  let callbackCalls: unknown[][];
  let isOverlayVisible: boolean;
  let isAppInstalled: boolean;
  let storedValues: Record<string, unknown>;
  let signInResponses: Observable<object>[];
  let errorMessages: string[];

  const page = () => pages[pages.length - 1];

  beforeEach(() => {
    localStorage.clear();
    [pages, systemUrls, callbackCalls, isOverlayVisible, isAppInstalled, storedValues, signInResponses, errorMessages] =
      [[], [], [], false, true, {}, [], []];
    const browser = {
      open(url: string, { hidden = false } = {}) {
        pages.push(new OpenPage(url, hidden));
        return page();
      },
      openInDefaultApp: async (url: string) => void systemUrls.push(url),
    };
    const common = {
      withLoadingOverlay: <T>(request: Observable<T>) =>
        defer(() => {
          isOverlayVisible = true;
          return request.pipe(finalize(() => (isOverlayVisible = false)));
        }),
      setLocalStorage: (key: string, value: unknown) => (storedValues[key] = value),
      removeLocalStorageKey: () => undefined,
      getLoginUserInfoObject: (profile: object) => profile,
      replacePage: (pageUrl: string) => {
        const [url, query] = pageUrl.split('?');
        const { state, ...response } = Object.fromEntries(new URLSearchParams(query));
        callbackCalls.push(oauthState.verify(state) ? [url, response] : [url]);
      },
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: UnsavedChangesDialog, useValue: {} },
        { provide: BrowserService, useValue: browser },
        { provide: AuthService, useValue: { loginUsingUAEPass: () => defer(() => signInResponses.shift() ?? of({})) } },
        { provide: CommonService, useValue: common },
        { provide: DialogService, useValue: { showError: (message: string) => errorMessages.push(message) } },
        { provide: InstalledAppsService, useValue: { isInstalled: async () => isAppInstalled } },
        { provide: PlatformService, useValue: { isIOS: () => false, isAndroid: () => true } },
      ],
    });
  });

  const state = () => new URL(pages[0].url).searchParams.get('state')!;
  const signIn = async () => {
    TestBed.inject(IdentityService).signIn();
    await flushPromises();
  };

  describe("if the identity provider's app is not installed", () => {
    beforeEach(() => {
      isAppInstalled = false;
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
    ])('parses the redirect URL %s as the response %o', async (url, response) => {
      await signIn();
      await page().navigateTo(url.replace('STATE', state()));
      expect(callbackCalls).toEqual(response ? [['/authstate', response]] : []);
      expect(page().closed).toBe(!!response);
    });

    it("shows no loading overlay while the identity provider's website is open", async () => {
      await signIn();
      const url = `${environment.UAEPassURL.replace(/(?<=state=)\w+/, state())}&prompt=login`;
      expect(decodeURIComponent(page().url)).toBe(url);
      expect(page().hidden).toBe(false);
      expect(storedValues).toEqual({ uaepassLoading: 'isLoading', uaepassType: 'Portal' });
      page().events.complete();
      await flushPromises();
      expect([isOverlayVisible, callbackCalls]).toEqual([false, []]);
    });

    it('focuses the open sign-in page instead of opening a second one', async () => {
      await signIn();
      await signIn();
      expect([pages.length, page().focused]).toEqual([1, 1]);
      page().events.complete();
      await flushPromises();
      await signIn();
      expect(pages.length).toBe(2);
    });
  });

  describe("if the identity provider's app is installed", () => {
    const openDeepLink = (url: string) => {
      TestBed.inject(IdentityService).resumeSignIn(`velmo://com.velmo.apps?url=${url}`);
      return flushPromises();
    };
    const returnFromApp = async (url: string) => {
      await signIn();
      await page().navigateTo('uaepass://digitalid?successurl=https://a&failureurl=https://b');
      await openDeepLink(url);
    };

    it("passes return URLs to the identity provider's app that lead back to this app", async () => {
      await signIn();
      expect(page().hidden).toBe(true);
      expect(state()).toMatch(/^[a-z0-9]{15}$/);
      expect(storedValues['uaepassType']).toBe('Mobile');
      expect(isOverlayVisible).toBe(true);

      await page().navigateTo(`${origin}/idshub/authorize/next`);
      expect(isOverlayVisible).toBe(true);
      await page().navigateTo('http://uaepass://digitalid?successurl=https%3A%2F%2Fa&failureurl=https%3A%2F%2Fb');

      expect(systemUrls).toEqual([
        'uaepass://digitalid?successurl=VELMO://com.velmo.apps?url=https%3A%2F%2Fa' +
          '&failureurl=VELMO://com.velmo.apps?url=https%3A%2F%2Fb',
      ]);
      expect([page().closed, isOverlayVisible]).toEqual([true, false]);
    });

    it('accepts a code only if the response contains the OAuth state of this sign-in', async () => {
      const responses = [
        [() => `${APP}?code=AB12&state=${state()}`, { code: 'AB12' }],
        [() => `${APP}?code=AB12&state=another`, { error: 'access_denied' }],
        [() => `${APP}?code=AB12`, { error: 'access_denied' }],
        [() => `${APP}?error=cancelled&state=${state()}`, { error: 'cancelled' }],
        [() => `${origin}/idshub/failure?status=4`, { error: 'access_denied' }],
      ] as const;
      for (const [url, response] of responses) {
        [pages, callbackCalls] = [[], []];
        await returnFromApp(`${origin}/idshub/success`);
        await page().navigateTo(`${origin}/idshub/success`);
        expect([pages.length, isOverlayVisible, callbackCalls]).toEqual([2, true, []]);
        await page().navigateTo(url());
        expect([isOverlayVisible, callbackCalls]).toEqual([false, [['/authstate', response]]]);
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
    ])('opens deep links only if they contain a URL of the identity provider: %s opens %s', async (url, opened) => {
      await returnFromApp(url);
      expect(pages[1]?.url).toBe(opened);
      expect(isOverlayVisible).toBe(!!opened);
    });

    it('ignores deep links that do not belong to a sign-in in progress', async () => {
      await openDeepLink(`${origin}/success`);
      expect(pages).toEqual([]);
      await returnFromApp(`${origin}/success`);
      await openDeepLink(`${origin}/success`);
      expect(pages).toHaveLength(2);
    });

    it.each([
      ['fails to load', () => page().events.next({ type: 'loaderror', url: '' })],
      ['is closed', () => page().events.complete()],
      ['loads nothing for 30 seconds', () => vi.advanceTimersByTime(30_000)],
    ])('hides the loading overlay when the hidden page %s', async (_, end) => {
      vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
      await signIn();
      vi.advanceTimersByTime(20_000);
      await page().navigateTo(`${origin}/next`);
      vi.advanceTimersByTime(20_000);
      expect(isOverlayVisible).toBe(true);
      end();
      await flushPromises();
      expect([page().closed, isOverlayVisible, systemUrls, callbackCalls]).toEqual([true, false, [], []]);
      vi.useRealTimers();
    });
  });

  describe('after a registration', () => {
    const token = of({ access_Token: 'token' });

    it.each<[string, Observable<object>[], number, string[], string?]>([
      [
        'signs the user in as soon as the back office has created the new account',
        [of({}), of({}), token, token],
        6_000,
        [],
        'true',
      ],
      [
        'waits for a response before it checks again whether the new account is ready',
        [of({}).pipe(delay(5_000)), token],
        8_000,
        [],
        'true',
      ],
      [
        'shows an error when a request for the new account fails',
        [of({}), throwError(() => 'no'), token],
        4_000,
        ['generic-error.text'],
      ],
      [
        'shows an error when the new account is not ready after one minute',
        [],
        60_000,
        ['forms.notifications.submit.errorAccountNotApproved'],
      ],
    ])('%s', (_, responses, time, messages, isSignedIn) => {
      vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
      signInResponses = responses;
      TestBed.inject(IdentityService).signInWhenAccountIsReady(new IdentityProfile({ uuid: 'u-1' }));
      vi.advanceTimersByTime(time - 1);
      expect([errorMessages, storedValues['loggedInByUAEPASS'], isOverlayVisible]).toEqual([[], undefined, false]);
      vi.advanceTimersByTime(1);
      vi.advanceTimersByTime(100_000);
      expect(errorMessages).toEqual(messages);
      expect(storedValues['loggedInByUAEPASS']).toBe(isSignedIn);
      vi.useRealTimers();
    });

    it('no longer waits for the new account when the user starts another sign-in', async () => {
      vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
      signInResponses = [of({}), token];
      TestBed.inject(IdentityService).signInWhenAccountIsReady(new IdentityProfile());
      vi.advanceTimersByTime(2_000);
      TestBed.inject(IdentityService).signIn();
      vi.advanceTimersByTime(100_000);
      expect([errorMessages, callbackCalls, isOverlayVisible]).toEqual([[], [], false]);
      vi.useRealTimers();
    });
  });
});
