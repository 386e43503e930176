import { Injectable } from '@angular/core';
import { map } from 'rxjs';
import { pluginEvents } from './plugin-events';

@Injectable({ providedIn: 'root' })
export class DeepLinkService {
  /** Addresses of the app's own scheme with which another app opens this one. */
  readonly links = pluginEvents<{ url: string }>(async (next) =>
    (await import('@capacitor/app')).App.addListener('appUrlOpen', next),
  ).pipe(map(({ url }) => url));
}
