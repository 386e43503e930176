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
  /** Resolves when the latest chunk is downloaded. A failed download ends the preloading. */
  private latestChunk: Promise<unknown> = this.app
    .whenStable()
    .then(() => new Promise((resolve) => setTimeout(resolve, PRELOAD_DELAY)));

  /**
   * Downloads the chunk of a route after the chunk of the previous call. Then `load` adds its pages to the router,
   * without another download. Angular calls this method for each route whose chunk is not loaded yet.
   */
  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    const chunk = this.downloadChunkAfter(this.latestChunk, route);
    // The next download waits only for this chunk. It must not wait for `load`, which ends after the chunks of the child
    // routes, because they would then wait for each other.
    this.latestChunk = chunk;
    const pagesAdded = from(chunk).pipe(switchMap(load));
    // Needs no error message, because the router loads the chunk again when the user opens the page.
    return pagesAdded.pipe(catchError(() => EMPTY));
  }

  private async downloadChunkAfter(previousChunk: Promise<unknown>, route: Route) {
    await previousChunk;
    await this.app.whenStable();
    await route.loadChildren?.();
  }
}
