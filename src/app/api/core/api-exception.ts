import { Observable, of, throwError } from 'rxjs';

/** Error of an API call that failed or returned an unexpected status. */
export class ApiException extends Error {
  readonly isApiException = true;

  constructor(
    message: string,
    readonly status: number,
    readonly response: string,
    readonly headers: Record<string, string>,
    readonly result?: unknown,
  ) {
    super(message);
  }

  static isApiException(value: unknown): value is ApiException {
    return (value as ApiException | undefined)?.isApiException === true;
  }
}

/** Returns an Observable that fails with `result`, or with an `ApiException` if there is no result. */
export function throwException(
  message: string,
  status: number,
  response: string,
  headers: Record<string, string>,
  result?: unknown,
): Observable<never> {
  return throwError(() => result ?? new ApiException(message, status, response, headers));
}

/** Emits the response body as JSON text. Falsy values such as 0 or null result in an empty text. */
export function bodyToText(body: unknown): Observable<string> {
  return of(body ? JSON.stringify(body) : '');
}
