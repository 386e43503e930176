import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { pluginEvents } from './plugin-events';

@Injectable({ providedIn: 'root' })
export class OrientationService {
  /** Whether the screen is upright: now, and after every turn. */
  readonly isPortrait: Observable<boolean> = pluginEvents<boolean>(async (next) => {
    const { ScreenOrientation } = await import('@capacitor/screen-orientation');
    const report = ({ type }: { type: string }) => next(type.includes('portrait'));
    report(await ScreenOrientation.orientation());
    return ScreenOrientation.addListener('screenOrientationChange', report);
  });
}
