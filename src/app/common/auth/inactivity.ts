import { debounceTime, filter, fromEvent, merge, Observable, startWith, take, tap, throttleTime } from 'rxjs';
import { storage } from '../storage';

const SIGNS_OF_LIFE = ['click', 'mousemove', 'mouseenter', 'keydown', 'scroll', 'touchstart'];
/** Where the windows of the app tell each other that somebody is there, and how often. */
const KEY = 'lastActive';
const INTERVAL = 10_000;

/** Tells once that nobody has touched the document, or the app in another window, for the given time. */
export const inactivity = (document: Document, time: number): Observable<unknown> => {
  const here = merge(...SIGNS_OF_LIFE.map((name) => fromEvent(document, name, { capture: true, passive: true }))).pipe(
    throttleTime(INTERVAL, undefined, { leading: true, trailing: true }),
    tap(() => storage.set(KEY, Date.now())),
  );
  const elsewhere = fromEvent<StorageEvent>(window, 'storage').pipe(filter(({ key }) => key === KEY));
  return merge(here, elsewhere).pipe(startWith(undefined), debounceTime(time), take(1));
};
