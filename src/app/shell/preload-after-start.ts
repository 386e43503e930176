import { ApplicationRef, inject, Injectable } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import { debounceTime, first, Observable, shareReplay, switchMap } from 'rxjs';

const QUIET = 2000;

/** Fetches all pages ahead, but not before the first one has its data and the app has been quiet for a moment. */
@Injectable({ providedIn: 'root' })
export class PreloadAfterStart implements PreloadingStrategy {
  private readonly started = inject(ApplicationRef).isStable.pipe(debounceTime(QUIET), first(Boolean), shareReplay(1));

  preload(_route: Route, load: () => Observable<unknown>) {
    return this.started.pipe(switchMap(load));
  }
}
