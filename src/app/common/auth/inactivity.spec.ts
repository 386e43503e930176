import { repeat } from 'rxjs';
import { whenInactive } from './inactivity';

const TWENTY_MINUTES = 1_200_000;

describe('whenInactive', () => {
  beforeEach(() => {
    localStorage.clear();
    vi.useFakeTimers();
  });
  afterEach(() => vi.useRealTimers());

  it.each(['opened before', 'opened after'])(
    'emits after 15 minutes that a browser tab has slept through, if the next user first uses a tab that was %s them',
    (opened) => {
      const [sleepingTab, otherTab] = [1, 2].map(() => document.implementation.createHTMLDocument());
      const onInactive = vi.fn();
      const openOtherTab = () => whenInactive(otherTab).pipe(repeat()).subscribe();
      whenInactive(sleepingTab).subscribe(onInactive);
      if (opened === 'opened before') openOtherTab();
      // Timers do not run while a tab sleeps, so only the clock advances.
      vi.setSystemTime(Date.now() + TWENTY_MINUTES);
      if (opened === 'opened after') openOtherTab();
      otherTab.dispatchEvent(new Event('touchstart'));
      sleepingTab.dispatchEvent(new Event('visibilitychange'));
      expect(onInactive.mock.calls).toEqual([[{ isOtherTabInUse: true }]]);
    },
  );
});
