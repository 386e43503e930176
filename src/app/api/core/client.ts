import { HttpClient, HttpContext, HttpContextToken, HttpErrorResponse } from '@angular/common/http';
import { inject, InjectionToken } from '@angular/core';
import { catchError, defer, map, Observable, of } from 'rxjs';
import { settings } from '../../settings';
import { ApiException } from './api-exception';
import { ApiResponse, Operation, toHeaderRecord } from './operation';
import { RecordClass } from './record';

/** The root URL of the back office API. */
export const API_BASE_URL = new InjectionToken<string>('API_BASE_URL');

/** Marks an HTTP request whose response the app may cache. */
export const IS_CACHEABLE = new HttpContextToken(() => false);

const SERVER_ERROR_MESSAGE = 'An unexpected server error occurred.';
/** Status of an API call without a response. HttpClient uses the same value. */
const NO_RESPONSE = 0;

type Operations = Record<string, Operation>;

type ClientMethods<O> = {
  [K in keyof O]: O[K] extends Operation<infer Args, infer T>
    ? (...args: [...Args, authorization?: string]) => Observable<T>
    : never;
};
type ResponseHandlers<O> = {
  [K in keyof O as K extends string ? `process${Capitalize<K>}` : never]: O[K] extends Operation<infer _, infer T>
    ? (response: ApiResponse) => Observable<T>
    : never;
};

export interface ClientBase {
  readonly baseUrl: string;
}

export interface ClientClass<O = Operations> {
  new (): ClientBase & ClientMethods<O> & ResponseHandlers<O>;
  readonly operations: O;
}

export interface ClientOptions {
  /** The root URL of the API. The default is the back office API (`API_BASE_URL`). */
  baseUrl?: string;
  /** Whether each request has an Authorization header, also for visitors. The default is true. */
  sendsAuthorization?: boolean;
}

/**
 * Creates the base class of an API client. The client has a method for each operation:
 *
 *     @Injectable({ providedIn: 'root' })
 *     export class CasesClient extends client({
 *       createNewCase: post('/cases', CreateResult),
 *       getRequest: get('/cases/{number}/{type}', CasesRequestDetail),
 *     }) {}
 *
 * The arguments of a method are the path parameters, the required query parameters, the request body and the optional
 * query parameters, in this order. The method returns an Observable that sends the request on subscription.
 *
 * Another method converts the HTTP response of the operation, for example `processGetRequest()`.
 */
export function client<O extends Operations>(operations: O, options: ClientOptions = {}): ClientClass<O> {
  class Client extends BaseClient {
    static readonly operations = operations;

    constructor() {
      super(options);
    }
  }

  for (const [name, operation] of Object.entries<Operation>(operations)) {
    Object.assign(Client.prototype, createMethods(name, operation));
  }
  // TypeScript does not know the methods that are added at run time.
  return Client as unknown as ClientClass<O>;
}

/** Creates the two methods of an operation, for example `getRequest()` and `processGetRequest()`. */
function createMethods(name: string, operation: Operation) {
  const capitalizedName = name[0].toUpperCase() + name.slice(1);
  return {
    [name](this: BaseClient, ...args: unknown[]) {
      return this.call(operation, args);
    },
    [`process${capitalizedName}`](this: BaseClient, response: ApiResponse) {
      return defer(() => of(this.parseResponse(operation, response)));
    },
  };
}

/** Sends the requests of an API client and converts the responses. */
class BaseClient implements ClientBase {
  private readonly http = inject(HttpClient);
  readonly baseUrl: string;
  private readonly sendsAuthorization: boolean;

  constructor({ baseUrl, sendsAuthorization = true }: ClientOptions) {
    const backOfficeUrl = inject(API_BASE_URL, { optional: true }) || settings.defaultApiRoot;
    this.baseUrl = baseUrl ?? backOfficeUrl;
    this.sendsAuthorization = sendsAuthorization;
  }

  /** Returns an Observable that calls the API on subscription and emits the result of the operation. */
  call(operation: Operation, args: unknown[]): Observable<unknown> {
    return this.createRequest(operation, args).pipe(
      catchError((error: unknown) => {
        // HttpClient emits a response with an error status as an error. `parseResponse()` handles it like the others.
        if (error instanceof HttpErrorResponse) return of(error);
        throw error;
      }),
      map((response) => this.parseResponse(operation, response)),
    );
  }

  private createRequest(operation: Operation, args: unknown[]): Observable<ApiResponse> {
    const { body, authorization, ...parameters } = nameArguments(operation, args);
    return this.http.request(operation.method, this.baseUrl + createPath(operation, parameters), {
      body: operation.body ? serializeBody(operation.body, body) : undefined,
      headers: this.createHeaders(operation, authorization),
      context: new HttpContext().set(IS_CACHEABLE, isResponseCacheable(operation, body)),
      observe: 'response',
      responseType: operation.result.kind === 'file' ? 'blob' : 'json',
    });
  }

  private createHeaders({ body, result }: Operation, authorization: unknown): Record<string, string> {
    const headers: Record<string, string> = {};
    // Callers rarely pass a value. The header is then empty, until `AuthHeaderInterceptor` adds the token of the user.
    if (this.sendsAuthorization) headers['Authorization'] = String(authorization ?? '');
    if (body) headers['Content-Type'] = 'application/json';
    if (result.kind === 'file') headers['Accept'] = 'application/octet-stream';
    else if (result.kind !== 'nothing') headers['Accept'] = 'application/json';
    return headers;
  }

  /** Returns the result that the response contains. Throws an `ApiException` if the API call has failed. */
  parseResponse(operation: Operation, response: ApiResponse): unknown {
    const { status, headers } = response;
    const isSuccess = status >= 200 && status <= 299;
    if (!isSuccess) throw new ApiException(getErrorMessage(operation, status), status, '', toHeaderRecord(headers));
    // The API never sends HTML. The page comes from a gateway or a captive portal, so the API has not responded.
    if (isWebPage(response)) throw createNoResponseError();
    return operation.result.parse(getBody(response), response);
  }
}

const createNoResponseError = () => new ApiException(SERVER_ERROR_MESSAGE, NO_RESPONSE, '', {});

/**
 * Returns the arguments of a client method by name, such as `{ number: 7, body: … }`. They have the same order as in the
 * type `Arguments`.
 */
function nameArguments(operation: Operation, args: unknown[]): Record<string, unknown> {
  const pathNames = [...operation.path.matchAll(/\{(\w+)\}/g)].map(([, name]) => name);
  const bodyNames = operation.body ? ['body'] : [];
  const names = [...pathNames, ...operation.query, ...bodyNames, ...operation.optionalQuery, 'authorization'];
  return Object.fromEntries(names.map((name, index) => [name, args[index]]));
}

/** Returns the path and the query string of an API call. Throws an error if a required parameter is missing. */
function createPath(operation: Operation, parameters: Record<string, unknown>): string {
  const path = operation.path.replace(/\{(\w+)\}/g, (_, name: string) => formatPathSegment(name, parameters[name]));
  const queryString = createQueryString(operation, parameters);
  return queryString ? `${path}?${queryString}` : path;
}

function createQueryString({ query, optionalQuery }: Operation, parameters: Record<string, unknown>): string {
  const missingName = query.find((name) => isMissing(parameters[name]));
  if (missingName) throw new Error(`The parameter '${missingName}' must be defined and cannot be null.`);
  // Only `undefined` omits an optional parameter. `null` is sent as the text "null".
  const optionalNames = optionalQuery.filter((name) => parameters[name] !== undefined);
  const names = [...query, ...optionalNames];
  return names.map((name) => `${name}=${encodeURIComponent(String(parameters[name]))}`).join('&');
}

const isMissing = (value: unknown) => value === null || value === undefined;

function formatPathSegment(name: string, value: unknown): string {
  // With the values "." and "..", the browser would call a different URL.
  if (isMissing(value) || value === '.' || value === '..') throw new Error(`The parameter '${name}' must be defined.`);
  return encodeURIComponent(String(value));
}

const isResponseCacheable = ({ isCacheable }: Operation, body: unknown): boolean =>
  typeof isCacheable === 'function' ? isCacheable(body) : isCacheable;

function serializeBody(type: RecordClass | boolean, body: unknown): string | undefined {
  const hasRecordClass = typeof type === 'function';
  const needsConversion = hasRecordClass && body && !(body instanceof type);
  return JSON.stringify(needsConversion ? new type(body) : body);
}

function getErrorMessage({ hasBadRequestMessage }: Operation, status: number): string {
  return hasBadRequestMessage && status === 400 ? 'BadRequest' : SERVER_ERROR_MESSAGE;
}

/** Whether the API has returned an HTML page. JSON and empty responses do not count, even if their content type is HTML. */
function isWebPage(response: ApiResponse): boolean {
  if (!/^\s*text\/html/i.test(response.headers.get('Content-Type') ?? '')) return false;
  // HttpClient reports a body that is no JSON as an error. Only files are not parsed.
  if (response instanceof HttpErrorResponse) return true;
  return response.body instanceof Blob && response.body.size > 0;
}

/** Returns the parsed body of a successful response, or null for an empty value, such as 0, `false` or an empty text. */
function getBody(response: ApiResponse): unknown {
  // HttpClient reports invalid JSON as an error, also if the status is a success. Such a response counts as empty.
  if (response instanceof HttpErrorResponse) return null;
  return response.body || null;
}
