import { defer, filter, fromEvent, merge, Observable, repeat, startWith, switchMap, take, tap, timer } from 'rxjs';
import { storage } from '../storage';

/** Milliseconds without user activity after which the app assumes that another person may use the device. */
export const INACTIVITY_TIMEOUT = 900_000;

const ACTIVITY_EVENTS = ['click', 'mousemove', 'mouseenter', 'keydown', 'input', 'scroll', 'touchstart'];
const LISTENER_OPTIONS = { capture: true, passive: true };
/** Storage key for the time of the last user activity in any browser tab. */
const LAST_ACTIVE_KEY = 'lastActive';
/** Minimum milliseconds between two updates of the stored time of the last user activity. */
const RECORD_INTERVAL = 1000;
/** Storage key for the start time of the current visit. */
const FIRST_ACTIVE_KEY = 'firstActive';

/** Returns the milliseconds since the last user activity in any browser tab. */
function getIdleTime(): number {
  const idleTime = Date.now() - Number(storage.get(LAST_ACTIVE_KEY));
  // If the user has set the clock back, the stored time is in the future.
  if (idleTime < 0) storage.set(LAST_ACTIVE_KEY, Date.now());
  return Math.max(idleTime, 0);
}

/** Returns the start time of the current visit. A new visit starts after 15 minutes without user activity. */
export function getVisitStart(): number {
  const isSameVisit = getIdleTime() < INACTIVITY_TIMEOUT;
  if (isSameVisit) return Number(storage.get(FIRST_ACTIVE_KEY));
  return Number(storage.get(LAST_ACTIVE_KEY)) + INACTIVITY_TIMEOUT;
}

function recordActivity() {
  storage.set(FIRST_ACTIVE_KEY, getVisitStart());
  storage.set(LAST_ACTIVE_KEY, Date.now());
}

/**
 * Emits when the user scrolls an Ionic page. These scroll events do not leave the shadow root of the page, so the
 * document does not receive them.
 */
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

/**
 * Emits on each user activity, such as a click or a key press. Stores the time of the activity for all browser tabs.
 */
export const trackActivity = (document: Document): Observable<unknown> =>
  merge(whenScrolled(document), ...ACTIVITY_EVENTS.map((name) => fromEvent(document, name, LISTENER_OPTIONS))).pipe(
    tap(() => {
      if (getIdleTime() > RECORD_INTERVAL) recordActivity();
    }),
  );

/** Emits once when there was no user activity in any browser tab for 15 minutes. */
export const whenInactive = (document: Document): Observable<unknown> =>
  defer(() => {
    recordActivity();
    const visitStart = getVisitStart();
    const timeouts = defer(() => timer(INACTIVITY_TIMEOUT - getIdleTime())).pipe(repeat());
    // Also checks on each user action, because timers stop while a phone sleeps.
    return merge(trackActivity(document), fromEvent(document, 'visibilitychange'), timeouts).pipe(
      filter(() => getVisitStart() !== visitStart),
      take(1),
    );
  });
