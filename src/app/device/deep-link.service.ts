import { Injectable } from '@angular/core';
import { map } from 'rxjs';
import { pluginEvents } from './plugin-events';

@Injectable({ providedIn: 'root' })
export class DeepLinkService {
  /** Emits the URL when another app opens this app with a "velmo:" link. */
  readonly links = pluginEvents<{ url: string }>(async (next) =>
    (await import('@capacitor/app')).App.addListener('appUrlOpen', next),
  ).pipe(map(({ url }) => url));
}
