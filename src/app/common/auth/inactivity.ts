import { defer, filter, fromEvent, merge, Observable, repeat, startWith, switchMap, take, tap, timer } from 'rxjs';
import { storage } from '../storage';

export const FIFTEEN_MINUTES = 900_000;

const SIGNS_OF_LIFE = ['click', 'mousemove', 'mouseenter', 'keydown', 'input', 'scroll', 'touchstart'];
const LISTENING = { capture: true, passive: true };
/** Where all windows of the app keep the moment of the last sign of life, and how exactly. */
const LAST = 'lastActive';
const ACCURACY = 1000;
/** Where they keep since when the same person is there. */
const FIRST = 'firstActive';

/** The clock decides: a phone that sleeps stops its timers. */
function idle(): number {
  const passed = Date.now() - Number(storage.get(LAST));
  // no sleep sets a clock back
  if (passed < 0) storage.set(LAST, Date.now());
  return Math.max(passed, 0);
}

/** Since when the same person is there. Whoever comes when nobody has touched the app for so long is another one. */
export const presentSince = (): number =>
  idle() < FIFTEEN_MINUTES ? Number(storage.get(FIRST)) : Number(storage.get(LAST)) + FIFTEEN_MINUTES;

function live() {
  storage.set(FIRST, presentSince());
  storage.set(LAST, Date.now());
}

/** Somebody reads on: pages scroll in a part of the kit, and no event of that leaves it. */
const reading = (document: Document) =>
  merge(...['ionViewDidEnter', 'ionModalDidPresent'].map((name) => fromEvent(document, name, LISTENING))).pipe(
    startWith(undefined),
    switchMap(() => {
      const parts = [...document.querySelectorAll('ion-content')].flatMap(({ shadowRoot }) => shadowRoot ?? []);
      return merge(...parts.map((part) => fromEvent(part, 'scroll', LISTENING)));
    }),
  );

/** Notes that somebody touches the document. */
export const activity = (document: Document): Observable<unknown> =>
  merge(reading(document), ...SIGNS_OF_LIFE.map((name) => fromEvent(document, name, LISTENING))).pipe(
    tap(() => idle() > ACCURACY && live()),
  );

/** Tells once that nobody has touched the document, or the app in another window, for fifteen minutes. */
export const inactivity = (document: Document): Observable<unknown> =>
  defer(() => {
    live();
    const since = presentSince();
    return merge(
      activity(document),
      fromEvent(document, 'visibilitychange'),
      defer(() => timer(FIFTEEN_MINUTES - idle())).pipe(repeat()),
    ).pipe(
      filter(() => presentSince() !== since),
      take(1),
    );
  });
