import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { fromEvent, map, Observable, startWith } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class OrientationService {
  /** Whether the screen is upright, or its window where only that is known: now, and after every turn. */
  readonly isPortrait: Observable<boolean> =
    Capacitor.isNativePlatform() && screen.orientation ? ofScreen() : ofWindow();
}

/** The screen's own word: the keyboard takes so much of the window that it would lie on its side. */
const ofScreen = () => watch(screen.orientation, ({ type }) => type.startsWith('portrait'));

const ofWindow = () => watch(window.matchMedia('(orientation: portrait)'), ({ matches }) => matches);

const watch = <T extends EventTarget>(source: T, read: (source: T) => boolean) =>
  fromEvent(source, 'change').pipe(
    startWith(undefined),
    map(() => read(source)),
  );
