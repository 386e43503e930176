import { BrowserPlatformLocation, PlatformLocation } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { PlatformService } from '../../device/platform.service';
import { AppLocationStrategy } from './app-location-strategy';

describe('AppLocation', () => {
  const platform = { runBackButtonHandlers: vi.fn(() => false) };
  const whenNavigated = () => new Promise((resolve) => addEventListener('popstate', resolve, { once: true }));
  let location: AppLocationStrategy;
  const visit = (...addresses: string[]) => addresses.forEach((one) => location.pushState(null, '', one, ''));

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

  it('numbers the first place at the start', () => expect(history.state).toEqual({ depth: 0 }));

  it('knows a page that is older than the app from one whose address was typed', async () => {
    const onHistoryStart = vi.fn();
    location.historyStartReached.subscribe(onHistoryStart);
    history.back();
    await whenNavigated();
    location.back();
    expect(onHistoryStart).toHaveBeenCalledOnce();

    history.forward();
    await whenNavigated();
    window.location.hash = '/typed';
    await whenNavigated();
    expect(location.previousUrl).toBe('/first');
  });

  it('knows an address that was typed after a step back to the first page, where the browser tells', async () => {
    visit('/a');
    history.back();
    await whenNavigated();
    vi.stubGlobal('navigation', { canGoForward: false });
    window.location.hash = '/typed';
    await whenNavigated();
    expect(location.previousUrl).toBe('/first');
  });

  it('returns to the room above the first page, which no browser would skip', async () => {
    document.dispatchEvent(new Event('input'));
    const { length } = history;
    const pushState = vi.spyOn(history, 'pushState');
    platform.runBackButtonHandlers.mockReturnValueOnce(true);
    history.back();
    await whenNavigated();
    await whenNavigated();
    expect(history.state).toMatchObject({ depth: 0, isAbove: true });
    expect([pushState.mock.calls, history.length]).toEqual([[], length]);
  });

  it('gives up the places that the browser has forgotten', () => {
    vi.spyOn(history, 'length', 'get').mockReturnValue(3);
    visit('/a');
    const { visibleEntry } = location;
    visit('/b', '/c');
    expect(location.hasEntry(visibleEntry)).toBe(true);
    visit('/d');
    expect(location.hasEntry(visibleEntry)).toBe(false);
  });

  it('asks again for a step that does not come, and ends where none leads further back', () => {
    vi.useFakeTimers();
    const browserBack = vi.spyOn(history, 'back').mockReturnValue();
    const onHistoryStart = vi.fn();
    location.historyStartReached.subscribe(onHistoryStart);
    visit('/a');
    location.back();
    vi.advanceTimersByTime(1000);
    expect(browserBack.mock.calls.length).toBeGreaterThan(1);
    expect(onHistoryStart).not.toHaveBeenCalled();
    vi.advanceTimersByTime(60_000);
    expect(onHistoryStart).toHaveBeenCalledOnce();
  });

  it('follows the person when the page that a step was not to leave has gone', async () => {
    const onNavigation = vi.fn();
    location.browserNavigations.subscribe(onNavigation);
    visit('/a', '/b');
    platform.runBackButtonHandlers.mockReturnValueOnce(true);
    history.back();
    await whenNavigated();
    window.location.hash = '/typed';
    await vi.waitFor(() => expect(onNavigation).toHaveBeenCalledOnce());
    expect(location.path()).toBe('/typed');
    history.back();
    await vi.waitFor(() => expect(onNavigation).toHaveBeenCalledTimes(2));
  });
});
