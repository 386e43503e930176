/*
 * Simulates browser tabs to check when the inactivity events come and what they carry. Each tab is
 * an injector of its own with a separate document, so activity in one reaches the other only
 * through what is stored. Fake timers move the clock, and a test opens its tabs before it lets
 * time pass or sends events.
 */
import { DOCUMENT, Injector } from '@angular/core';
import { UserActivity } from './user-activity';

const TWENTY_MINUTES = 1_200_000;

/** Returns the `whenInactive` events of a new browser tab. */
const openTab = (document: Document) =>
  Injector.create({ providers: [UserActivity, { provide: DOCUMENT, useValue: document }] }).get(UserActivity)
    .whenInactive;

describe('UserActivity', () => {
  const [firstTab, secondTab] = [1, 2].map(() => document.implementation.createHTMLDocument());

  beforeEach(() => {
    localStorage.clear();
    vi.useFakeTimers();
  });
  afterEach(() => vi.useRealTimers());

  it('emits once in each browser tab after 15 minutes without activity, and again after the next pause', () => {
    const onInactive = [vi.fn(), vi.fn()];
    openTab(firstTab).subscribe(onInactive[0]);
    openTab(secondTab).subscribe(onInactive[1]);
    const pause = { isOtherTabInUse: false };
    // The check at 900 seconds emits; the remaining 45 minutes add nothing, because the next visit
    // waits for activity.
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
      openTab(firstTab).subscribe(onInactive);
      if (opened === 'opened before') openTab(secondTab).subscribe();
      // Timers do not run while a tab sleeps, so only the clock advances.
      vi.setSystemTime(Date.now() + TWENTY_MINUTES);
      if (opened === 'opened after') openTab(secondTab).subscribe();
      // If this tab was open before, the first event only ends its old visit, and the second one
      // starts the next.
      for (const event of ['pointerdown', 'touchstart']) secondTab.dispatchEvent(new Event(event));
      // The stored activity is recent again, so only the changed visit start tells this tab that
      // its visit has ended.
      firstTab.dispatchEvent(new Event('visibilitychange'));
      expect(onInactive.mock.calls).toEqual([[{ isOtherTabInUse: true }]]);
    },
  );

  it('tells all parts of the app about a pause, also if the next user starts a few seconds later', () => {
    const onInactive = [vi.fn(), vi.fn()];
    const whenInactive = openTab(firstTab);
    whenInactive.subscribe(onInactive[0]);
    vi.advanceTimersByTime(5000);
    whenInactive.subscribe(onInactive[1]);
    // The clock reaches 907 seconds; the shared check has told both subscribers at 900.
    vi.advanceTimersByTime(902_000);
    firstTab.dispatchEvent(new Event('touchstart'));
    vi.advanceTimersByTime(10_000);
    const pause = { isOtherTabInUse: false };
    expect(onInactive.map(({ mock }) => mock.calls)).toEqual([[[pause]], [[pause]]]);
  });
});
