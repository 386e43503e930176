import { defer, filter, fromEvent, merge, Observable, repeat, startWith, switchMap, take, tap, timer } from 'rxjs';
import { storage } from '../storage';

export const FIFTEEN_MINUTES = 900_000;

const SIGNS_OF_LIFE = ['click', 'mousemove', 'mouseenter', 'keydown', 'input', 'scroll', 'touchstart'];
const LISTENING = { capture: true, passive: true };
/** Where all windows of the app keep the moment of the last sign of life, and how exactly. */
const KEY = 'lastActive';
const ACCURACY = 1000;

/** Somebody reads on: pages scroll in a part of the kit, and no event of that leaves it. */
const reading = (document: Document) =>
  merge(...['ionViewDidEnter', 'ionModalDidPresent'].map((name) => fromEvent(document, name, LISTENING))).pipe(
    startWith(undefined),
    switchMap(() => {
      const parts = [...document.querySelectorAll('ion-content')].flatMap(({ shadowRoot }) => shadowRoot ?? []);
      return merge(...parts.map((part) => fromEvent(part, 'scroll', LISTENING)));
    }),
  );

/**
 * Tells once that nobody has touched the document, or the app in another window, for the given time. The clock decides:
 * a phone that sleeps stops its timers.
 */
export const inactivity = (document: Document, time: number): Observable<unknown> =>
  defer(() => {
    const live = () => storage.set(KEY, Date.now());
    const idle = () => {
      const passed = Date.now() - Number(storage.get(KEY));
      // no sleep sets a clock back
      if (passed < 0) live();
      return Math.max(passed, 0);
    };
    live();
    const signs = SIGNS_OF_LIFE.map((name) => fromEvent(document, name, LISTENING));
    return merge(
      merge(reading(document), ...signs).pipe(tap(() => idle() > ACCURACY && idle() < time && live())),
      fromEvent(document, 'visibilitychange'),
      defer(() => timer(time - idle())).pipe(repeat()),
    ).pipe(
      filter(() => idle() >= time),
      take(1),
    );
  });
