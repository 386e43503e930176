import { HttpEvent, HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { inject, InjectionToken } from '@angular/core';
import { defer, Observable, of, shareReplay, tap } from 'rxjs';
import { IS_CACHEABLE } from '../api/core';
import { formatUaeDate } from '../api/core/uae-time';
import { LanguageService } from './language.service';

/** API responses that rarely change, such as the list of countries. */
const RESPONSE_CACHE = new InjectionToken('response cache', {
  factory: () => new Map<string, Observable<HttpEvent<unknown>>>(),
});

/**
 * Caches the responses of API calls that are marked with `IS_CACHEABLE`, for each day and language. Does not cache
 * errors and empty lists, so that the next call loads the data again.
 */
export const responseCacheInterceptor: HttpInterceptorFn = (request, next) => {
  if (!request.context.get(IS_CACHEABLE)) return next(request);
  const cache = inject(RESPONSE_CACHE);
  const language = inject(LanguageService).getCurrentLang();
  const key = [formatUaeDate(new Date()), language, request.urlWithParams, request.body].join(' ');
  const cachedResponse = cache.get(key);
  if (cachedResponse) return cachedResponse;

  // `defer` creates a new request when a caller repeats a failed call.
  const response = defer(() => next(request)).pipe(
    tap((event) => {
      if (!(event instanceof HttpResponse)) return;
      // Stores the response itself, because `shareReplay` forgets it if a caller unsubscribes before the call completes.
      if (isFilledList(event.body)) cache.set(key, of(event));
      else cache.delete(key);
    }),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  // Callers that need the same data before the response arrives share one API call.
  cache.set(key, response);
  return response;
};

const isFilledList = (body: unknown): boolean => Array.isArray(body) && body.length > 0;
