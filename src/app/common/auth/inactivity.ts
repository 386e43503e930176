import { defer, filter, fromEvent, interval, merge, Observable, take, tap, throttleTime } from 'rxjs';
import { storage } from '../storage';

/** Milliseconds without user activity after which the app assumes that another person may use the device. */
export const INACTIVITY_TIMEOUT = 900_000;
/** Milliseconds between two checks whether the user is inactive. */
const CHECK_INTERVAL = 10_000;
/** Minimum milliseconds between two updates of the stored time of the last user activity. */
const UPDATE_INTERVAL = 1000;
/** Storage key for the time of the last user activity in any browser tab. */
const LAST_ACTIVE_KEY = 'lastActive';
/** Does not contain "scroll", because the scroll events of Ionic pages do not reach the document. */
const ACTIVITY_EVENTS = ['pointerdown', 'pointermove', 'touchstart', 'wheel', 'keydown', 'input', 'focusin'];

/** Emits while the user taps, types, scrolls or moves the mouse, at most once per second. */
export const trackActivity = (document: Document): Observable<unknown> => {
  const events = ACTIVITY_EVENTS.map((name) => fromEvent(document, name, { capture: true, passive: true }));
  return merge(...events).pipe(throttleTime(UPDATE_INTERVAL));
};

/** Emits once when there was no user activity in any browser tab for 15 minutes. */
export const whenInactive = (document: Document): Observable<unknown> =>
  defer(() => {
    const startTime = Date.now();
    const activity = trackActivity(document).pipe(
      tap(() => {
        // Phones stop timers while they sleep, so the user may have been inactive until now.
        if (!isInactive(startTime)) storage.set(LAST_ACTIVE_KEY, Date.now());
      }),
    );
    const checks = merge(activity, fromEvent(document, 'visibilitychange'), interval(CHECK_INTERVAL));
    return checks.pipe(
      filter(() => isInactive(startTime)),
      take(1),
    );
  });

/** Whether the last user activity in any browser tab was 15 minutes ago. `startTime` counts as an activity. */
function isInactive(startTime: number): boolean {
  const lastActive = Math.max(startTime, Number(storage.get(LAST_ACTIVE_KEY)));
  return Date.now() - lastActive >= INACTIVITY_TIMEOUT;
}
