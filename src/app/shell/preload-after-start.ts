import { ApplicationRef, inject, Injectable } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { catchError, debounceTime, delay, EMPTY, first, firstValueFrom, from, Observable, switchMap } from 'rxjs';
import { isThere } from './lost-file';

/** A countdown is quiet for almost a second, whoever waits for data is not. */
const QUIET = 500;
const SOON = 1500;
const LATER = 60_000;

/**
 * Fetches ahead whatever the app may still need: a new version on the server may take the files of this one away. They
 * come one after the other, once the first page has its data, so that no press waits for more than one of them.
 */
@Injectable({ providedIn: 'root' })
export class PreloadAfterStart implements PreloadingStrategy {
  private readonly translate = inject(TranslateService);
  private last: Promise<unknown> = firstValueFrom(
    inject(ApplicationRef).isStable.pipe(debounceTime(QUIET), first(Boolean), delay(SOON)),
  );

  constructor() {
    const besidePages = [
      () => import('../common/navigation/tap-filter'),
      () => import('../forms/sheets/sheets'),
      () => import('../device/maps/google-map.component'),
      () => import('../device/maps/map-plane.component'),
      () => import('../device/maps/places'),
      () => import('@googlemaps/js-api-loader'),
      () => import('../common/happiness-meter/happiness-meter.component'),
      () => import('../common/rating/rating-app-model.component'),
      () => firstValueFrom(this.translate.reloadLang(this.translate.getCurrentLang() === 'ar' ? 'en' : 'ar')),
    ];
    for (const load of besidePages) this.inTurn(load).catch(() => undefined);
  }

  preload({ loadChildren }: Route, load: () => Observable<unknown>) {
    return from(this.inTurn(() => loadChildren?.())).pipe(
      switchMap(load),
      catchError(() => EMPTY),
    );
  }

  private inTurn(load: () => unknown): Promise<unknown> {
    const file = this.last.then(load);
    this.last = file.catch(betterLine);
    return file;
  }
}

/** Some browsers never ask again for a file that they could not fetch: after a loss the others wait for a better line. */
async function betterLine() {
  do await new Promise((resolve) => setTimeout(resolve, LATER));
  while (!(await isThere('assets/start.js')));
}
