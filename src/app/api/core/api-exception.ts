import { Observable, of, throwError } from 'rxjs';

/** The failure of a call that the back office did not answer, or answered with an unexpected status. */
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

export function throwException(
  message: string,
  status: number,
  response: string,
  headers: Record<string, string>,
  result?: unknown,
): Observable<never> {
  return throwError(() => result ?? new ApiException(message, status, response, headers));
}

/** The JSON text of a parsed body; a body without a value (false, 0, "" and null too) has no text. */
export function bodyToText(body: unknown): Observable<string> {
  return of(body ? JSON.stringify(body) : '');
}
