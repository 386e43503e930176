/*
 * Checks how steps through the browser's real history become depths, places and emitted events. A
 * stub decides whether a step back ends something above the page, and `visit()` plays the part of
 * the router. The setup leaves one place below the first page, so that a step can lead out of the
 * app's own range.
 */
import { BrowserPlatformLocation, PlatformLocation } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { PlatformService } from '../../device/platform.service';
import { AppLocation } from './app-location';

describe('AppLocation', () => {
  // By default nothing lies above the page, so a step back goes through. A test that needs the
  // opposite answers true for one call.
  const platform = { pressBackAbovePage: vi.fn(() => false) };
  const stepped = () => new Promise((resolve) => addEventListener('popstate', resolve, { once: true }));
  let location: AppLocation;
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
    // The depth is read from `history.state` on creation, so the setup of the history has to come
    // first.
    location = TestBed.inject(AppLocation);
    location.onPopState();
  });
  afterEach(() => {
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });

  it('numbers the first place at the start', () => expect(history.state).toEqual({ depth: 0 }));

  it('knows a page that is older than the app from one whose address was typed', async () => {
    const end = vi.fn();
    location.ends.subscribe(end);
    history.back();
    await stepped();
    location.back();
    expect(end).toHaveBeenCalledOnce();

    history.forward();
    await stepped();
    window.location.hash = '/typed';
    await stepped();
    expect(location.previous).toBe('/first');
  });

  it('knows an address that was typed after a step back to the first page, where the browser tells', async () => {
    visit('/a');
    history.back();
    await stepped();
    vi.stubGlobal('navigation', { canGoForward: false });
    window.location.hash = '/typed';
    await stepped();
    expect(location.previous).toBe('/first');
  });

  it('returns to the room above the first page, which no browser would skip', async () => {
    document.dispatchEvent(new Event('input'));
    // Taken after the `input` event, because that event itself adds the upper entry. From here on,
    // nothing may be pushed.
    const { length } = history;
    const room = vi.spyOn(history, 'pushState');
    platform.pressBackAbovePage.mockReturnValueOnce(true);
    history.back();
    await stepped();
    await stepped();
    expect(history.state).toMatchObject({ depth: 0, isAbove: true });
    expect([room.mock.calls, history.length]).toEqual([[], length]);
  });

  it('gives up the places that the browser has forgotten', () => {
    vi.spyOn(history, 'length', 'get').mockReturnValue(3);
    visit('/a');
    const { shown } = location;
    // With a length of 3, places up to the current depth minus 3 are dropped. `/a` has depth 1, so
    // it outlasts `/c` at depth 3 and goes with `/d` at depth 4.
    visit('/b', '/c');
    expect(location.has(shown)).toBe(true);
    visit('/d');
    expect(location.has(shown)).toBe(false);
  });

  it('asks again for a step that does not come, and ends where none leads further back', () => {
    vi.useFakeTimers();
    const step = vi.spyOn(history, 'back').mockReturnValue();
    const end = vi.fn();
    location.ends.subscribe(end);
    // Raises the depth to 1. At depth 0, `back()` would emit at once and ask for no step.
    visit('/a');
    location.back();
    vi.advanceTimersByTime(1000);
    expect(step.mock.calls.length).toBeGreaterThan(1);
    expect(end).not.toHaveBeenCalled();
    vi.advanceTimersByTime(60_000);
    expect(end).toHaveBeenCalledOnce();
  });

  it('follows the person when the page that a step was not to leave has gone', async () => {
    const follow = vi.fn();
    location.steps.subscribe(follow);
    visit('/a', '/b');
    platform.pressBackAbovePage.mockReturnValueOnce(true);
    history.back();
    await stepped();
    window.location.hash = '/typed';
    await vi.waitFor(() => expect(follow).toHaveBeenCalledOnce());
    expect(location.path()).toBe('/typed');
    // This step is emitted only because the attempt to stay has ended; while it lasts, `follow()`
    // passes no step on.
    history.back();
    await vi.waitFor(() => expect(follow).toHaveBeenCalledTimes(2));
  });
});
