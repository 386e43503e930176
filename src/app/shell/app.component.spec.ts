import { Location } from '@angular/common';
import { provideHttpClient } from '@angular/common/http';
import { provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, provideRouter, Router } from '@angular/router';
import { NavController, provideIonicAngular, ToastController } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject, Observable, of, Subject, throwError } from 'rxjs';
import { IdentityService } from '../accounts/identity.service';
import { DynamicClient, DynamicResult } from '../api/dynamic';
import { AuthService } from '../common/auth/auth.service';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { LanguageService, provideLanguage } from '../common/language.service';
import { PageHistory } from '../common/navigation/page-history';
import { OrientationService } from '../device/orientation.service';
import { PlatformService } from '../device/platform.service';
import { PushMessage, PushService } from '../device/push.service';
import { TextZoomService } from '../device/text-zoom.service';
import { AppComponent } from './app.component';

const published = (publish: boolean) => of(new DynamicResult({ publish }));
const failedCall = throwError(() => new Error('no connection'));

describe('AppComponent', () => {
  const device = { iOS: false, dark: false, zoom: 100 };
  let resume: Subject<void>;
  let messages: Subject<PushMessage>;
  let isAuth: BehaviorSubject<boolean>;
  const toasts: { header: string; isVisible: boolean }[] = [];
  const navigation = { navigateRoot: vi.fn(), navigateForward: vi.fn() };
  const auth = {
    autoLogin: vi.fn(),
    setUserContact: vi.fn(),
    expireSession: vi.fn(() => isAuth.next(false)),
    removeStoredSession: vi.fn(),
    get token() {
      return isAuth.value ? {} : null;
    },
  };
  const dialogs = { showMessage: vi.fn() };
  const exitApp = vi.fn();
  const setZoom = vi.fn();
  const [requestPermission, subscribeToTopic] = [vi.fn(), vi.fn()];
  let pressBack: () => void;

  const getStoredValues = (...keys: string[]) => keys.map((key) => localStorage.getItem(key));
  const flushPromises = () => vi.advanceTimersByTimeAsync(0);

  async function createApp({
    response = published(false) as Observable<DynamicResult | null>,
    storage = {} as Record<string, string | undefined>,
    path = '',
  } = {}) {
    Object.entries(storage).forEach(([key, value]) => localStorage.setItem(key, String(value)));
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        provideRouter([]),
        provideTranslateService(),
        provideIonicAngular(),
        provideLanguage(),
        { provide: NavController, useValue: navigation },
        { provide: PageHistory, useValue: {} },
        { provide: DynamicClient, useValue: { getRamadanPublish: () => response } },
        { provide: DialogService, useValue: dialogs },
        { provide: AuthService, useValue: auth },
        { provide: IdentityService, useValue: {} },
        { provide: OrientationService, useValue: { isPortrait: of(true) } },
        { provide: TextZoomService, useValue: { getTextSize: async () => device.zoom, setTextSize: setZoom } },
        {
          provide: PushService,
          useValue: {
            messages,
            requestPushPermission: requestPermission,
            hasPushPermission: async () => false,
            subscribeToTopic,
            getMessagingToken: vi.fn(),
          },
        },
        {
          provide: PlatformService,
          useValue: {
            resumeEvents: resume,
            exitApp,
            waitUntilPlatformIsReady: async () => undefined,
            isIOS: () => device.iOS,
            isAndroid: () => !device.iOS,
            registerBackButtonHandler: (_priority: number, handler: () => void) => (pressBack = handler),
          },
        },
        {
          provide: ToastController,
          useValue: {
            create: async ({ header }: { header: string }) => {
              const toast = { header, isVisible: false };
              toasts.push(toast);
              return { present: () => (toast.isVisible = true), dismiss: () => (toast.isVisible = false) };
            },
          },
        },
      ],
    });
    TestBed.overrideComponent(AppComponent, { set: { template: '', imports: [] } });
    TestBed.inject(Location).go(path);
    TestBed.createComponent(AppComponent).detectChanges();
    await flushPromises();
  }

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    vi.stubGlobal('matchMedia', () => ({ matches: device.dark }));
    localStorage.clear();
    toasts.length = 0;
    resume = new Subject();
    messages = new Subject();
    isAuth = new BehaviorSubject(false);
    Object.assign(device, { iOS: false, dark: false, zoom: 100 });
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  it.each([
    { case: 'the user has never started the app', page: '/tutorial', isRamdanApp: 'false' },
    {
      case: 'the user has seen the tutorial',
      storage: { tutorial: '1', isRamdanApp: 'true' },
      page: '/home',
      isRamdanApp: 'false',
    },
    {
      case: 'the user was in the Ramadan companion last',
      response: published(true),
      storage: { tutorial: '0', isRamdanApp: 'true' },
      page: '/ramadan',
      isRamdanApp: 'true',
    },
    {
      case: 'the user has never opened the Ramadan companion',
      response: published(true),
      page: '/tutorial',
      isRamdanApp: 'false',
    },
    {
      case: 'the API returns no content',
      response: of(null),
      storage: { tutorial: '1' },
      page: '/home',
      isRamdanApp: 'false',
    },
    {
      case: 'the API call fails',
      response: failedCall,
      storage: { tutorial: '1', isRamdanApp: 'true' },
      page: '/home',
      isRamdanApp: 'false',
    },
  ])('opens $page at the start if $case', async ({ response, storage, page, isRamdanApp }) => {
    await createApp({ response, storage });
    expect(navigation.navigateRoot.mock.calls).toEqual([[page, { replaceUrl: true }]]);
    expect(getStoredValues('isRamdanApp')).toEqual([isRamdanApp]);
  });

  it('applies the Ramadan styles only on Ramadan pages', async () => {
    await createApp({ path: '/faq', storage: { isRamdanApp: 'true' } });
    const router = TestBed.inject(Router);
    const url = vi.spyOn(router, 'url', 'get');
    for (const [address, isRamadan] of Object.entries({
      '/faq': false,
      '/ramadan/landing-page': true,
      '/home': false,
    })) {
      url.mockReturnValue(address);
      (router.events as Subject<unknown>).next(new NavigationEnd(1, address, address));
      vi.advanceTimersByTime(300);
      TestBed.inject(LanguageService).setLang('en');
      expect(document.body.classList.contains('ramdanApp')).toBe(isRamadan);
      expect(getStoredValues('isRamdanApp')).toEqual([String(isRamadan)]);
    }
  });

  it('stays on the requested page if the app was opened with a URL', async () => {
    await createApp({ path: '/faq' });
    expect(navigation.navigateRoot).not.toHaveBeenCalled();
  });

  it('starts in Arabic, with the normal text size and the theme of the system', async () => {
    device.dark = true;
    await createApp();
    expect(getStoredValues('lang', 'font', 'theme', 'themeChanged', 'tutorial')).toEqual([
      'ar',
      'normal',
      'blackTheme',
      'true',
      '0',
    ]);
    expect([...document.body.classList]).toEqual(expect.arrayContaining(['ar', 'blackTheme']));
    device.dark = false;
    resume.next();
    expect([...document.body.classList]).toContain('defaultTheme');
  });

  it('keeps the theme that the user has selected, even if the system theme differs', async () => {
    device.dark = true;
    await createApp({ storage: { theme: 'defaultTheme', themeChanged: 'false' } });
    resume.next();
    expect(getStoredValues('theme')).toEqual(['defaultTheme']);
    expect([...document.body.classList]).toContain('defaultTheme');
  });

  it('limits the text size that the user has set on the phone', async () => {
    device.zoom = 150;
    await createApp();
    for (device.zoom of [120, 180, 312]) {
      resume.next();
      await flushPromises();
    }
    expect(setZoom.mock.calls).toEqual([[135], [120], [145], [145]]);
  });

  it('navigates back on the back button of the phone, but asks before it closes the app on the home page', async () => {
    await createApp();
    const goBack = vi.spyOn(TestBed.inject(CommonService), 'goBackPage').mockReturnValue();
    const openRating = vi.spyOn(TestBed.inject(CommonService), 'openRatingModel').mockResolvedValue();
    const url = vi.spyOn(TestBed.inject(Router), 'url', 'get');
    url.mockReturnValue('/faq');
    pressBack();
    expect(goBack).toHaveBeenCalledTimes(1);
    url.mockReturnValue('/ramadan/landing-page');
    pressBack();
    expect(openRating).toHaveBeenCalledTimes(1);

    url.mockReturnValue('/home');
    pressBack();
    await flushPromises();
    expect(exitApp).not.toHaveBeenCalled();
    dialogs.showMessage.mockResolvedValue('onConfirm');
    pressBack();
    await flushPromises();
    expect(exitApp).toHaveBeenCalledTimes(1);
  });

  it('signs the user out after fifteen minutes without activity in any browser tab', async () => {
    const minutes = (count: number) => vi.advanceTimersByTime(count * 60_000);
    await createApp();
    minutes(20);
    document.dispatchEvent(new Event('touchstart'));
    isAuth.next(true);
    minutes(14);
    document.body.dispatchEvent(new Event('touchstart', { bubbles: true }));
    resume.next();
    minutes(14);
    expect(auth.expireSession).not.toHaveBeenCalled();
    // The user corrects the clock of the device, which was one hour fast.
    vi.setSystemTime(Date.now() - 3_600_000);
    document.dispatchEvent(new Event('touchstart'));
    expect(auth.expireSession).not.toHaveBeenCalled();
    minutes(14);
    // The user is active in another browser tab.
    localStorage.setItem('lastActive', String(Date.now()));
    minutes(14);
    expect(auth.expireSession).not.toHaveBeenCalled();
    minutes(1);
    minutes(60);
    expect(auth.expireSession).toHaveBeenCalledTimes(1);
  });

  it.each(['visibilitychange', 'touchstart'])(
    'signs the user out on the event "%s" if the phone has slept longer than the inactivity timeout',
    async (eventName) => {
      await createApp();
      isAuth.next(true);
      // Timers do not run while the phone sleeps, so only the clock has advanced.
      vi.setSystemTime(Date.now() + 9 * 3_600_000);
      document.dispatchEvent(new Event(eventName));
      expect(auth.expireSession).toHaveBeenCalledTimes(1);
    },
  );

  it('does not sign the user out if they have continued in another browser tab while this tab has slept', async () => {
    await createApp();
    isAuth.next(true);
    vi.setSystemTime(Date.now() + 20 * 60_000);
    // The next visit has started in another tab.
    for (const key of ['lastActive', 'visitStart']) localStorage.setItem(key, String(Date.now()));
    document.dispatchEvent(new Event('visibilitychange'));
    expect(auth.expireSession).not.toHaveBeenCalled();
  });

  it('ends the session of other browser tabs after 15 minutes, also if the user is a visitor in this tab', async () => {
    await createApp();
    vi.advanceTimersByTime(15 * 60_000);
    expect(auth.removeStoredSession).toHaveBeenCalledTimes(1);
  });

  it('shows a new push message in place of the previous one', async () => {
    await createApp();
    expect(requestPermission).toHaveBeenCalledBefore(subscribeToTopic);
    messages.next({ title: 'first', show_notification: 'false' });
    messages.next({ title: 'second', show_notification: 'false' });
    messages.next({ title: 'third', show_notification: 'true' });
    await flushPromises();
    expect(toasts).toEqual([
      { header: 'first', isVisible: false },
      { header: 'second', isVisible: true },
    ]);
  });

  it('shows every push message on iOS', async () => {
    device.iOS = true;
    await createApp();
    messages.next({ title: 'news', aps: { alert: 'news' } });
    await flushPromises();
    expect(toasts.at(-1)).toEqual({ header: 'news', isVisible: true });
  });
});
