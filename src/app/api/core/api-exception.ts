import { Observable, of, throwError } from 'rxjs';

/** The error of an API call that has failed or returned an unexpected HTTP status. */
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

/**
 * Returns an Observable that fails with `result`, the parsed body of an error response. Without `result`, it fails with an
 * `ApiException`.
 */
export function throwException(
  message: string,
  status: number,
  response: string,
  headers: Record<string, string>,
  result?: unknown,
): Observable<never> {
  return throwError(() => result ?? new ApiException(message, status, response, headers));
}

/** Emits the response body as JSON text, or an empty string for `null`, 0, `false` and "". */
export function bodyToText(body: unknown): Observable<string> {
  return of(body ? JSON.stringify(body) : '');
}
