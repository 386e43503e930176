import { ApplicationRef, inject, Injectable } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { catchError, debounceTime, delay, EMPTY, first, firstValueFrom, from, Observable, switchMap } from 'rxjs';
import { isScriptAvailable } from './chunk-errors';

/** A countdown is quiet for almost a second, whoever waits for data is not. */
const IDLE_TIME = 500;
const PRELOAD_DELAY = 1500;
const RETRY_INTERVAL = 60_000;

/**
 * Fetches ahead whatever the app may still need: a new version on the server may take the files of this one away. They
 * come one after the other, once the first page has its data, so that no press waits for more than one of them.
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
      () => import('../device/maps/local-map.component'),
      () => import('../device/maps/places'),
      () => import('@googlemaps/js-api-loader'),
      () => import('../common/happiness-meter/happiness-meter.component'),
      () => import('../common/rating/rating-app-model.component'),
      () => firstValueFrom(this.translate.reloadLang(this.translate.getCurrentLang() === 'ar' ? 'en' : 'ar')),
    ];
    for (const load of otherLoaders) this.enqueue(load).catch(() => undefined);
  }

  preload({ loadChildren }: Route, load: () => Observable<unknown>) {
    return from(this.enqueue(() => loadChildren?.())).pipe(
      switchMap(load),
      catchError(() => EMPTY),
    );
  }

  private enqueue(load: () => unknown): Promise<unknown> {
    const chunk = this.queue.then(load);
    this.queue = chunk.catch(waitForConnection);
    return chunk;
  }
}

/** Some browsers never ask again for a file that they could not fetch: after a loss the others wait for a better line. */
async function waitForConnection() {
  do await new Promise((resolve) => setTimeout(resolve, RETRY_INTERVAL));
  while (!(await isScriptAvailable('assets/start.js')));
}
