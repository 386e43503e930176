import { whenInactive } from './inactivity';

const TWENTY_MINUTES = 1_200_000;

describe('whenInactive', () => {
  const [firstTab, secondTab] = [1, 2].map(() => document.implementation.createHTMLDocument());

  beforeEach(() => {
    localStorage.clear();
    vi.useFakeTimers();
  });
  afterEach(() => vi.useRealTimers());

  it('emits once in each browser tab after 15 minutes without activity, and again after the next pause', () => {
    const onInactive = [vi.fn(), vi.fn()];
    whenInactive(firstTab).subscribe(onInactive[0]);
    whenInactive(secondTab).subscribe(onInactive[1]);
    const pause = { isOtherTabInUse: false };
    vi.advanceTimersByTime(3 * TWENTY_MINUTES);
    expect(onInactive.map(({ mock }) => mock.calls)).toEqual([[[pause]], [[pause]]]);
    firstTab.dispatchEvent(new Event('touchstart'));
    vi.advanceTimersByTime(TWENTY_MINUTES);
    expect(onInactive[0].mock.calls).toEqual([[pause], [pause]]);
  });

  it.each(['opened before', 'opened after'])(
    'emits after a pause that a browser tab has slept through, if the next user first uses a tab that was %s it',
    (opened) => {
      const onInactive = vi.fn();
      whenInactive(firstTab).subscribe(onInactive);
      if (opened === 'opened before') whenInactive(secondTab).subscribe();
      // Timers do not run while a tab sleeps, so only the clock advances.
      vi.setSystemTime(Date.now() + TWENTY_MINUTES);
      if (opened === 'opened after') whenInactive(secondTab).subscribe();
      for (const event of ['pointerdown', 'touchstart']) secondTab.dispatchEvent(new Event(event));
      firstTab.dispatchEvent(new Event('visibilitychange'));
      expect(onInactive.mock.calls).toEqual([[{ isOtherTabInUse: true }]]);
    },
  );
});
