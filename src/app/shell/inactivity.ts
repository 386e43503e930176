import { debounceTime, fromEvent, merge, Observable, startWith, take } from 'rxjs';

const SIGNS_OF_LIFE = ['click', 'mousemove', 'mouseenter', 'keydown', 'scroll', 'touchstart'];

/** Tells once that nobody has touched the document for the given time. */
export const inactivity = (document: Document, time: number): Observable<unknown> =>
  merge(...SIGNS_OF_LIFE.map((name) => fromEvent(document, name, { capture: true, passive: true }))).pipe(
    startWith(undefined),
    debounceTime(time),
    take(1),
  );
