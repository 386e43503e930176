import { defer, filter, fromEvent, merge, Observable, repeat, startWith, switchMap, take, tap, timer } from 'rxjs';
import { storage } from '../storage';

export const INACTIVITY_TIMEOUT = 900_000;

const ACTIVITY_EVENTS = ['click', 'mousemove', 'mouseenter', 'keydown', 'input', 'scroll', 'touchstart'];
const LISTENER_OPTIONS = { capture: true, passive: true };
/** Where all windows of the app keep the moment of the last sign of life, and how exactly. */
const LAST_ACTIVE_KEY = 'lastActive';
const RECORD_INTERVAL = 1000;
/** Where they keep since when the same person is there. */
const FIRST_ACTIVE_KEY = 'firstActive';

/** The clock decides: a phone that sleeps stops its timers. */
function getIdleTime(): number {
  const idleTime = Date.now() - Number(storage.get(LAST_ACTIVE_KEY));
  // no sleep sets a clock back
  if (idleTime < 0) storage.set(LAST_ACTIVE_KEY, Date.now());
  return Math.max(idleTime, 0);
}

/** Since when the same person is there. Whoever comes when nobody has touched the app for so long is another one. */
export function getVisitStart(): number {
  const isSameVisit = getIdleTime() < INACTIVITY_TIMEOUT;
  if (isSameVisit) return Number(storage.get(FIRST_ACTIVE_KEY));
  return Number(storage.get(LAST_ACTIVE_KEY)) + INACTIVITY_TIMEOUT;
}

function recordActivity() {
  storage.set(FIRST_ACTIVE_KEY, getVisitStart());
  storage.set(LAST_ACTIVE_KEY, Date.now());
}

/** Somebody reads on: pages scroll in a part of the kit, and no event of that leaves it. */
const whenScrolled = (document: Document) =>
  merge(...['ionViewDidEnter', 'ionModalDidPresent'].map((name) => fromEvent(document, name, LISTENER_OPTIONS))).pipe(
    startWith(undefined),
    switchMap(() => {
      const shadowRoots = [...document.querySelectorAll('ion-content')].flatMap(({ shadowRoot }) => shadowRoot ?? []);
      return merge(...shadowRoots.map((shadowRoot) => fromEvent(shadowRoot, 'scroll', LISTENER_OPTIONS)));
    }),
  );

/** Notes that somebody touches the document. */
export const trackActivity = (document: Document): Observable<unknown> =>
  merge(whenScrolled(document), ...ACTIVITY_EVENTS.map((name) => fromEvent(document, name, LISTENER_OPTIONS))).pipe(
    tap(() => {
      if (getIdleTime() > RECORD_INTERVAL) recordActivity();
    }),
  );

/** Tells once that nobody has touched the document, or the app in another window, for fifteen minutes. */
export const whenInactive = (document: Document): Observable<unknown> =>
  defer(() => {
    recordActivity();
    const visitStart = getVisitStart();
    return merge(
      trackActivity(document),
      fromEvent(document, 'visibilitychange'),
      defer(() => timer(INACTIVITY_TIMEOUT - getIdleTime())).pipe(repeat()),
    ).pipe(
      filter(() => getVisitStart() !== visitStart),
      take(1),
    );
  });
