import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { fromEvent, map, Observable, startWith } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class OrientationService {
  /** Whether the screen is upright, or its window where only that is known: now, and after every turn. */
  readonly isPortrait: Observable<boolean> =
    Capacitor.isNativePlatform() && screen.orientation ? watchScreenOrientation() : watchWindowOrientation();
}

/** The screen's own word: the keyboard takes so much of the window that it would lie on its side. */
const watchScreenOrientation = () => watchChanges(screen.orientation, ({ type }) => type.startsWith('portrait'));

const watchWindowOrientation = () =>
  watchChanges(window.matchMedia('(orientation: portrait)'), ({ matches }) => matches);

const watchChanges = <T extends EventTarget>(source: T, getValue: (source: T) => boolean) =>
  fromEvent(source, 'change').pipe(
    startWith(undefined),
    map(() => getValue(source)),
  );
