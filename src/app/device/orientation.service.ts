import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { fromEvent, map, Observable, startWith } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class OrientationService {
  /** Emits whether the device is in portrait orientation, now and after each change. */
  readonly isPortrait: Observable<boolean> =
    Capacitor.isNativePlatform() && screen.orientation ? watchScreenOrientation() : watchWindowOrientation();
}

/**
 * Uses the orientation of the screen instead of the window, because an open keyboard makes the window wider than high.
 */
const watchScreenOrientation = () => watchChanges(screen.orientation, ({ type }) => type.startsWith('portrait'));

const watchWindowOrientation = () =>
  watchChanges(window.matchMedia('(orientation: portrait)'), ({ matches }) => matches);

const watchChanges = <T extends EventTarget>(source: T, getValue: (source: T) => boolean) =>
  fromEvent(source, 'change').pipe(
    startWith(undefined),
    map(() => getValue(source)),
  );
