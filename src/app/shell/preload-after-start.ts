import { ApplicationRef, inject, Injectable } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import { catchError, EMPTY, from, Observable, switchMap } from 'rxjs';

/** Time between the first page without a pending API call and the start of the preloading, in milliseconds. */
const PRELOAD_DELAY = 2000;

/**
 * Loads the chunks of all pages in the background, so that pages open without waiting for the network. Loads one chunk
 * at a time and only while no API call is running, so that the preloading does not delay the visible page.
 */
@Injectable({ providedIn: 'root' })
export class PreloadAfterStart implements PreloadingStrategy {
  private readonly app = inject(ApplicationRef);
  /** Resolves when the latest chunk has loaded. A failed chunk ends the preloading. */
  private latestChunk: Promise<unknown> = this.app
    .whenStable()
    .then(() => new Promise((resolve) => setTimeout(resolve, PRELOAD_DELAY)));

  /**
   * Angular calls this method for each route whose chunk is not loaded yet. The chunk waits for the one of the previous
   * call, so that they load one after another. Then `load` adds the pages of the chunk to the router.
   */
  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    // `latestChunk` must not wait for `load`, because `load` also waits for the child routes. Their chunks wait for
    // `latestChunk`.
    this.latestChunk = this.loadChunkAfter(this.latestChunk, route);
    return from(this.latestChunk).pipe(
      switchMap(load),
      catchError(() => EMPTY),
    );
  }

  private async loadChunkAfter(previousChunk: Promise<unknown>, route: Route) {
    await previousChunk;
    await this.app.whenStable();
    await route.loadChildren?.();
  }
}
