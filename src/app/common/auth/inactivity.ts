import { defer, filter, fromEvent, merge, Observable, repeat, startWith, switchMap, take, tap, timer } from 'rxjs';
import { storage } from '../storage';

/** Milliseconds without user activity after which the app assumes that the user has gone. */
export const INACTIVITY_TIMEOUT = 900_000;

const ACTIVITY_EVENTS = ['click', 'mousemove', 'mouseenter', 'keydown', 'input', 'scroll', 'touchstart'];
const LISTENER_OPTIONS = { capture: true, passive: true };
/** Storage key for the time of the last user activity in any tab. */
const LAST_ACTIVE_KEY = 'lastActive';
/** Minimum milliseconds between two updates of that time. */
const RECORD_INTERVAL = 1000;
/** Storage key for the time at which the current visit has started. */
const FIRST_ACTIVE_KEY = 'firstActive';

/** Returns the milliseconds since the last user activity. Uses the clock, because timers stop while a phone sleeps. */
function getIdleTime(): number {
  const idleTime = Date.now() - Number(storage.get(LAST_ACTIVE_KEY));
  // The user has set the clock back, so the stored time is in the future.
  if (idleTime < 0) storage.set(LAST_ACTIVE_KEY, Date.now());
  return Math.max(idleTime, 0);
}

/**
 * Returns the time at which the current visit has started. After 15 minutes without activity, a new visit starts,
 * because another person may use the device.
 */
export function getVisitStart(): number {
  const isSameVisit = getIdleTime() < INACTIVITY_TIMEOUT;
  if (isSameVisit) return Number(storage.get(FIRST_ACTIVE_KEY));
  return Number(storage.get(LAST_ACTIVE_KEY)) + INACTIVITY_TIMEOUT;
}

function recordActivity() {
  storage.set(FIRST_ACTIVE_KEY, getVisitStart());
  storage.set(LAST_ACTIVE_KEY, Date.now());
}

/** Emits when the user scrolls. Ionic pages scroll inside a shadow root, which their scroll events do not leave. */
function whenScrolled(document: Document): Observable<unknown> {
  const newPages = fromEvent(document, 'ionViewDidEnter', LISTENER_OPTIONS);
  const newModals = fromEvent(document, 'ionModalDidPresent', LISTENER_OPTIONS);
  return merge(newPages, newModals).pipe(
    startWith(undefined),
    switchMap(() => {
      const shadowRoots = [...document.querySelectorAll('ion-content')].flatMap(({ shadowRoot }) => shadowRoot ?? []);
      return merge(...shadowRoots.map((shadowRoot) => fromEvent(shadowRoot, 'scroll', LISTENER_OPTIONS)));
    }),
  );
}

/** Emits on each user activity in the document, and stores its time for all tabs. */
export const trackActivity = (document: Document): Observable<unknown> =>
  merge(whenScrolled(document), ...ACTIVITY_EVENTS.map((name) => fromEvent(document, name, LISTENER_OPTIONS))).pipe(
    tap(() => {
      if (getIdleTime() > RECORD_INTERVAL) recordActivity();
    }),
  );

/** Emits once after 15 minutes without user activity in any tab of the app. */
export const whenInactive = (document: Document): Observable<unknown> =>
  defer(() => {
    recordActivity();
    const visitStart = getVisitStart();
    const timeouts = defer(() => timer(INACTIVITY_TIMEOUT - getIdleTime())).pipe(repeat());
    // After the phone has slept, a user action may come before the timeout.
    return merge(trackActivity(document), fromEvent(document, 'visibilitychange'), timeouts).pipe(
      filter(() => getVisitStart() !== visitStart),
      take(1),
    );
  });
