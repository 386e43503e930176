/*
 * Runs the strategy against the browser's own history, with a stub for the platform service.
 * Before each test, two entries without state are written, `#/older` and `#/first`, and the
 * strategy numbers the second one as depth 0. Pages open through direct `pushState()` calls,
 * without a router. Real browser navigations finish asynchronously, so the tests wait for
 * `popstate` or for an emitted value before they go on.
 */
import { BrowserPlatformLocation, PlatformLocation } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { PlatformService } from '../../device/platform.service';
import { AppLocationStrategy } from './app-location-strategy';

describe('AppLocationStrategy', () => {
  const platform = { runBackButtonHandlers: vi.fn(() => false) };
  // Must be called right after a navigation starts. Its listener is registered later than that of
  // the strategy, so the strategy has already handled the event when the promise resolves.
  const whenNavigated = () => new Promise((resolve) => addEventListener('popstate', resolve, { once: true }));
  let location: AppLocationStrategy;
  const openPages = (...urls: string[]) => urls.forEach((url) => location.pushState(null, '', url, ''));

  beforeEach(() => {
    history.replaceState(null, '', '#/older');
    history.pushState(null, '', '#/first');
    TestBed.configureTestingModule({
      providers: [
        { provide: PlatformService, useValue: platform },
        { provide: PlatformLocation, useClass: BrowserPlatformLocation },
      ],
    });
    location = TestBed.inject(AppLocationStrategy);
    location.onPopState();
  });
  afterEach(() => {
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });

  it('stores the depth 0 in `history.state` for the first page of the app', () =>
    expect(history.state).toEqual({ depth: 0 }));

  it('distinguishes a URL that the user types from a history entry that existed before the app started', async () => {
    const onHistoryStart = vi.fn();
    location.historyStartReached.subscribe(onHistoryStart);
    history.back();
    await whenNavigated();
    // The browser is at `#/older` and the depth is -1, so `back()` emits at once, without another
    // browser navigation.
    location.back();
    expect(onHistoryStart).toHaveBeenCalledOnce();

    history.forward();
    await whenNavigated();
    window.location.hash = '/typed';
    await whenNavigated();
    expect(location.previousUrl).toBe('/first');
  });

  it('detects a typed URL after a back navigation to the first page, if the browser supports the Navigation API', async () => {
    openPages('/a');
    history.back();
    await whenNavigated();
    // The typed URL replaces the entry of `/a`, so `history.length` does not change. Without this
    // API, the strategy would take `/typed` for an entry older than the app.
    vi.stubGlobal('navigation', { canGoForward: false });
    window.location.hash = '/typed';
    await whenNavigated();
    expect(location.previousUrl).toBe('/first');
  });

  it('reuses the extra history entry of the first page when the back button closes a dialog', async () => {
    document.dispatchEvent(new Event('input'));
    const { length } = history;
    const pushState = vi.spyOn(history, 'pushState');
    platform.runBackButtonHandlers.mockReturnValueOnce(true);
    history.back();
    await whenNavigated();
    // The second event belongs to the forward navigation with which the strategy returns to the
    // upper entry.
    await whenNavigated();
    expect(history.state).toMatchObject({ depth: 0, isAbove: true });
    expect([pushState.mock.calls, history.length]).toEqual([[], length]);
  });

  it('removes history entries that the browser has dropped because of its maximum history length', () => {
    vi.spyOn(history, 'length', 'get').mockReturnValue(3);
    openPages('/a');
    const { visibleEntry } = location;
    openPages('/b', '/c');
    expect(location.isEntryInHistory(visibleEntry)).toBe(true);
    openPages('/d');
    expect(location.isEntryInHistory(visibleEntry)).toBe(false);
  });

  it('reports the start of the history only after the browser has ignored several back navigations', () => {
    vi.useFakeTimers();
    const browserBack = vi.spyOn(history, 'back').mockReturnValue();
    const onHistoryStart = vi.fn();
    location.historyStartReached.subscribe(onHistoryStart);
    openPages('/a');
    location.back();
    vi.advanceTimersByTime(1000);
    expect(browserBack.mock.calls.length).toBeGreaterThan(1);
    expect(onHistoryStart).not.toHaveBeenCalled();
    // Attempts are 300 ms apart (200 + 100). After ten of them, the next call at 3000 ms has none
    // left and emits.
    vi.advanceTimersByTime(60_000);
    expect(onHistoryStart).toHaveBeenCalledOnce();
  });

  it('opens the page of the current URL if the history entry of the visible page no longer exists', async () => {
    const onNavigation = vi.fn();
    location.browserNavigations.subscribe(onNavigation);
    openPages('/a', '/b');
    platform.runBackButtonHandlers.mockReturnValueOnce(true);
    history.back();
    await whenNavigated();
    window.location.hash = '/typed';
    // `/typed` gets depth 2, which `/b` had, so equal depths do not prove a return. The strategy
    // finds no stored entry at that depth, gives up restoring after its settle time and emits.
    await vi.waitFor(() => expect(onNavigation).toHaveBeenCalledOnce());
    expect(location.path()).toBe('/typed');
    history.back();
    await vi.waitFor(() => expect(onNavigation).toHaveBeenCalledTimes(2));
  });
});
