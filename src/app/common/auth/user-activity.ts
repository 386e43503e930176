import { DOCUMENT, inject, Injectable } from '@angular/core';
import {
  defer,
  filter,
  fromEvent,
  interval,
  map,
  merge,
  Observable,
  of,
  repeat,
  share,
  take,
  tap,
  throttleTime,
} from 'rxjs';
import { storage } from '../storage';

/** Milliseconds without user activity after which the app assumes that another person may use the device. */
const INACTIVITY_TIMEOUT = 900_000;
/** Milliseconds between two checks whether the user is inactive. */
const CHECK_INTERVAL = 10_000;
/** Minimum milliseconds between two updates of the stored time of the last user activity. */
const UPDATE_INTERVAL = 1000;
/** Storage key for the time of the last user activity in any browser tab. */
const LAST_ACTIVE_KEY = 'lastActive';
/** Storage key for the start time of the current visit. A visit ends after 15 minutes without activity in any tab. */
const VISIT_KEY = 'visitStart';
/** Does not contain "scroll", because the scroll events of Ionic pages do not reach the document. */
const ACTIVITY_EVENTS = ['pointerdown', 'pointermove', 'touchstart', 'wheel', 'keydown', 'input', 'focusin'];

/** Detects when the user has stopped using the app, because another person may use the device next. */
@Injectable({ providedIn: 'root' })
export class UserActivity {
  private readonly document = inject(DOCUMENT);

  /**
   * Emits each time when there was no user activity in any browser tab for 15 minutes. A tab that has slept emits when
   * it wakes. By then, the same or another user may have continued in another tab.
   */
  readonly whenInactive: Observable<{ isOtherTabInUse: boolean }> = whenVisitEnds(this.document).pipe(
    map(() => ({ isOtherTabInUse: !isInactive() })),
    // The next visit starts with the next activity, unless it has already started in another tab.
    repeat({ delay: () => (isInactive() ? trackActivity(this.document) : of(undefined)) }),
    // With a check for each subscriber, one could start the next visit before another one notices the pause.
    share(),
  );
}

/** Emits once when the current visit has ended. */
const whenVisitEnds = (document: Document): Observable<unknown> =>
  defer(() => {
    const visit = joinVisit();
    const activity = trackActivity(document).pipe(
      tap(() => {
        // Phones stop timers while they sleep, so the visit may have ended before this activity.
        if (!hasVisitEnded(visit)) storeActivity();
      }),
    );
    const checks = merge(activity, fromEvent(document, 'visibilitychange'), interval(CHECK_INTERVAL));
    return checks.pipe(
      filter(() => hasVisitEnded(visit)),
      take(1),
    );
  });

/** Emits while the user taps, types, scrolls or moves the mouse, at most once per second. */
const trackActivity = (document: Document): Observable<unknown> => {
  const events = ACTIVITY_EVENTS.map((name) => fromEvent(document, name, { capture: true, passive: true }));
  return merge(...events).pipe(throttleTime(UPDATE_INTERVAL));
};

/** Returns the start time of the current visit. Starts a new visit if the previous one has ended. */
function joinVisit(): string | null {
  if (isInactive()) storage.set(VISIT_KEY, Date.now());
  storeActivity();
  return storage.get(VISIT_KEY);
}

/** Whether a visit has ended. Another browser tab may have started a new visit since, while this tab was asleep. */
const hasVisitEnded = (visit: string | null): boolean => isInactive() || storage.get(VISIT_KEY) !== visit;

/** Whether the last user activity in any browser tab was 15 minutes ago. */
const isInactive = (): boolean => Date.now() - Number(storage.get(LAST_ACTIVE_KEY)) >= INACTIVITY_TIMEOUT;

const storeActivity = () => storage.set(LAST_ACTIVE_KEY, Date.now());
