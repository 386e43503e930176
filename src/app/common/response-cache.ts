import { HttpEvent, HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { defer, Observable, shareReplay, tap } from 'rxjs';
import { IS_CACHEABLE } from '../api/core';
import { formatUaeDate } from '../api/core/uae-time';
import { LanguageService } from './language.service';

/** The questions of this visit whose answers hardly change. Where the app stays open, a visit ends with the day. */
@Injectable({ providedIn: 'root' })
class ResponseCache extends Map<string, Observable<HttpEvent<unknown>>> {
  private day?: string;

  clearOnNewDay() {
    const today = formatUaeDate(new Date());
    if (this.day !== today) this.clear();
    this.day = today;
  }
}

/**
 * Asks for a list that hardly changes once a visit in each language. Those who ask meanwhile wait for the same answer,
 * and the question is given up when nobody waits any more. After a failure the next one asks anew, and so he does after an
 * empty list, from which nobody can choose. Every client reads the answer into records of its own, so nobody can change
 * another's.
 */
export const responseCacheInterceptor: HttpInterceptorFn = (request, next) => {
  if (!request.context.get(IS_CACHEABLE)) return next(request);
  const cache = inject(ResponseCache);
  cache.clearOnNewDay();
  const key = [inject(LanguageService).getCurrentLang(), request.urlWithParams, request.body].join(' ');
  const removeEmptyResponse = (event: HttpEvent<unknown>) => {
    if (event instanceof HttpResponse && !(Array.isArray(event.body) && event.body.length)) cache.delete(key);
  };
  if (!cache.has(key))
    cache.set(
      key,
      defer(() => next(request)).pipe(tap(removeEmptyResponse), shareReplay({ bufferSize: 1, refCount: true })),
    );
  return cache.get(key)!;
};
