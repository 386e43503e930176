import type { PluginListenerHandle } from '@capacitor/core';
import { Observable } from 'rxjs';

/**
 * Returns the events of a Capacitor plugin as an Observable. Emits nothing if the device does not support the plugin.
 */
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
