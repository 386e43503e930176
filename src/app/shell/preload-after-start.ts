import { ApplicationRef, inject, Injectable } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { catchError, debounceTime, delay, EMPTY, first, firstValueFrom, from, Observable, switchMap } from 'rxjs';
import { isScriptAvailable } from './chunk-errors';

/**
 * How long Angular must have no pending tasks before the preload starts, in milliseconds. Less than a second, because a
 * countdown updates the page every second.
 */
const IDLE_TIME = 500;
/** Additional delay before the preload starts, in milliseconds. */
const PRELOAD_DELAY = 1500;
/** How long the preload waits before it checks the connection again, in milliseconds. */
const RETRY_INTERVAL = 60_000;

/**
 * Preloads all chunks of the app after the start, because the server may delete them when a new version is deployed.
 * Loads one chunk at a time, so that the preload hardly delays the pages that the user opens.
 */
@Injectable({ providedIn: 'root' })
export class PreloadAfterStart implements PreloadingStrategy {
  private readonly translate = inject(TranslateService);
  private queue: Promise<unknown> = firstValueFrom(
    inject(ApplicationRef).isStable.pipe(debounceTime(IDLE_TIME), first(Boolean), delay(PRELOAD_DELAY)),
  );

  constructor() {
    const otherLoaders = [
      () => import('../common/navigation/tap-filter'),
      () => import('../forms/sheets/sheets'),
      () => import('../device/maps/google-map.component'),
      () => import('../device/maps/places'),
      () => import('@googlemaps/js-api-loader'),
      () => import('../common/happiness-meter/happiness-meter.component'),
      () => import('../common/rating/rating-app-model.component'),
      () => this.preloadTranslationsOfOtherLanguage(),
    ];
    for (const load of otherLoaders) this.enqueueChunk(load).catch(() => undefined);
  }

  preload({ loadChildren }: Route, load: () => Observable<unknown>) {
    return from(this.enqueueChunk(() => loadChildren?.())).pipe(
      switchMap(load),
      catchError(() => EMPTY),
    );
  }

  private preloadTranslationsOfOtherLanguage(): Promise<unknown> {
    const otherLanguage = this.translate.getCurrentLang() === 'ar' ? 'en' : 'ar';
    return firstValueFrom(this.translate.reloadLang(otherLanguage));
  }

  /** Loads a chunk after all previous chunks. Rejects if the chunk cannot be loaded. */
  private enqueueChunk(loadChunk: () => unknown): Promise<unknown> {
    const chunk = this.queue.then(loadChunk);
    this.queue = chunk.catch(waitForConnection);
    return chunk;
  }
}

/**
 * Resolves when the server is reachable. The preload must not start earlier, because some browsers cache a failed
 * import.
 */
async function waitForConnection() {
  let isConnected = false;
  while (!isConnected) {
    await new Promise((resolve) => setTimeout(resolve, RETRY_INTERVAL));
    isConnected = await isScriptAvailable('assets/start.js');
  }
}
