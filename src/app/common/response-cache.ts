import { HttpEvent, HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { defer, Observable, shareReplay, tap } from 'rxjs';
import { IS_CACHEABLE } from '../api/core';
import { formatUaeDate } from '../api/core/uae-time';
import { LanguageService } from './language.service';

/** Cache for API responses that rarely change, such as the list of countries. The app clears this cache every day. */
@Injectable({ providedIn: 'root' })
class ResponseCache extends Map<string, Observable<HttpEvent<unknown>>> {
  private day?: string;

  clearIfFromPreviousDay() {
    const today = formatUaeDate(new Date());
    if (this.day !== today) this.clear();
    this.day = today;
  }
}

/**
 * Caches the responses of API calls that are marked with `IS_CACHEABLE`. Does not cache errors and empty lists, so that
 * the next call loads the data again.
 */
export const responseCacheInterceptor: HttpInterceptorFn = (request, next) => {
  if (!request.context.get(IS_CACHEABLE)) return next(request);
  const cache = inject(ResponseCache);
  cache.clearIfFromPreviousDay();
  const key = [inject(LanguageService).getCurrentLang(), request.urlWithParams, request.body].join(' ');
  const cachedResponse = cache.get(key);
  if (cachedResponse) return cachedResponse;

  const response = defer(() => next(request)).pipe(
    tap((event) => {
      if (event instanceof HttpResponse && !isFilledList(event.body)) cache.delete(key);
    }),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  cache.set(key, response);
  return response;
};

const isFilledList = (body: unknown): boolean => Array.isArray(body) && body.length > 0;
