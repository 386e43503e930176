import type { PluginListenerHandle } from '@capacitor/core';
import { Observable } from 'rxjs';

/** The events of a phone plugin, which is loaded for the first listener; a device without it stays silent. */
export const pluginEvents = <T = void>(
  addListener: (next: (event: T) => void) => Promise<PluginListenerHandle>,
): Observable<T> =>
  new Observable((subscriber) => {
    const handle = addListener((event) => subscriber.next(event));
    handle.catch(() => subscriber.complete());
    return () =>
      handle.then(
        (listener) => listener.remove(),
        () => undefined,
      );
  });
