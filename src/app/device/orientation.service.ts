import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { fromEvent, map, Observable, startWith } from 'rxjs';
import { pluginEvents } from './plugin-events';

@Injectable({ providedIn: 'root' })
export class OrientationService {
  /** Whether the screen is upright, or in the browser its window: now, and after every turn. */
  readonly isPortrait: Observable<boolean> = Capacitor.isNativePlatform() ? ofScreen() : ofWindow();
}

const ofScreen = () =>
  pluginEvents<boolean>(async (next) => {
    const { ScreenOrientation } = await import('@capacitor/screen-orientation');
    const report = ({ type }: { type: string }) => next(type.includes('portrait'));
    report(await ScreenOrientation.orientation());
    return ScreenOrientation.addListener('screenOrientationChange', report);
  });

function ofWindow() {
  const portrait = window.matchMedia('(orientation: portrait)');
  return fromEvent(portrait, 'change').pipe(
    startWith(undefined),
    map(() => portrait.matches),
  );
}
