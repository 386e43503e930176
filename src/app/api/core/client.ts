import {
  HttpClient,
  HttpContext,
  HttpContextToken,
  HttpErrorResponse,
  HttpHeaders,
  HttpResponse,
} from '@angular/common/http';
import { inject, InjectionToken } from '@angular/core';
import { catchError, map, Observable, of, switchMap } from 'rxjs';
import { settings } from '../../settings';
import { throwException } from './api-exception';
import { isEmptyJson, parseRecordMap, RecordClass, RecordMap } from './record';

/** The root URL of the back office API. */
export const API_BASE_URL = new InjectionToken<string>('API_BASE_URL');

/** Marks an HTTP request whose response the app may cache. */
export const IS_CACHEABLE = new HttpContextToken(() => false);

/** Converts the response body to the result of an API operation. */
export interface ResponseType<T> {
  readonly kind: 'record' | 'records' | 'recordMap' | 'list' | 'plain' | 'nothing' | 'file';
  /** The class of the returned API objects, if any. */
  readonly record?: RecordClass;
  /** Whether an empty response (status 204) is an error. */
  readonly isRequired?: boolean;
  parse(body: unknown): T;
}

export interface FileResponse {
  fileName?: string;
  data: Blob;
  status: number;
  headers: Record<string, string>;
}

export type PathValue = string | number | boolean | null | undefined;

/** An API operation, such as "load a request". Create it with `get()`, `post()`, `put()` or `remove()`. */
export interface Operation<Args extends unknown[] = unknown[], T = unknown, Names extends string = string> {
  readonly method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  readonly path: string;
  readonly query: readonly string[];
  readonly optionalQuery: readonly string[];
  /** The class that serializes the request body. `true` sends the body unchanged, `false` sends no body. */
  readonly body: RecordClass | boolean;
  /** Whether the error message is "BadRequest" if the API call fails with status 400. */
  readonly hasBadRequestMessage: boolean;
  /** Whether the app may cache the response. A function decides this for each request body. */
  readonly isCacheable: boolean | ((body: unknown) => boolean);
  readonly result: ResponseType<T>;
  /** The argument types of the operation. Only for type inference: the property is undefined at runtime. */
  readonly args?: Args;
  /** The names of the path and query parameters. Only for type inference: the property is undefined at runtime. */
  readonly names?: Names;
}

interface OperationOptions {
  query?: readonly string[];
  optionalQuery?: readonly string[];
  body?: RecordClass | boolean;
  hasBadRequestMessage?: boolean;
  isCacheable?: Operation['isCacheable'];
}

/** The type of the result of an API operation. API objects can be null, because a response can be empty. */
type ResultOf<R> = R extends ResponseType<infer T> ? T : R extends RecordClass ? InstanceType<R> | null : never;

type Repeat<Names, Value> = { [I in keyof Names]: Value };
type PathNames<P extends string> = P extends `${string}{${infer Name}}${infer Rest}` ? [Name, ...PathNames<Rest>] : [];
type QueryNames<O, K extends string> = O extends { [P in K]: infer Q extends readonly unknown[] } ? [...Q] : [];
type BodyArgs<O, Default> = O extends { body: false } ? [] : O extends { body: unknown } ? [body: unknown] : Default;
type ValueNames<P extends string, O> = (PathNames<P> | QueryNames<O, 'query'> | QueryNames<O, 'optionalQuery'>)[number];
type Arguments<P extends string, O, Body extends unknown[]> = [
  ...Repeat<PathNames<P>, PathValue>,
  ...Repeat<QueryNames<O, 'query'>, PathValue>,
  ...Body,
  ...Partial<Repeat<QueryNames<O, 'optionalQuery'>, PathValue>>,
];

const createOperationBuilder =
  <Method extends Operation['method'], DefaultBody extends unknown[]>(method: Method, sendsBody: boolean) =>
  <
    const P extends string,
    R extends ResponseType<unknown> | RecordClass,
    const O extends OperationOptions = Record<never, never>,
  >(
    path: P,
    result: R,
    options?: O,
  ): Operation<Arguments<P, O, BodyArgs<O, DefaultBody>>, ResultOf<R>, ValueNames<P, O>> => ({
    method,
    path,
    query: options?.query ?? [],
    optionalQuery: options?.optionalQuery ?? [],
    body: options?.body ?? sendsBody,
    hasBadRequestMessage: options?.hasBadRequestMessage ?? false,
    isCacheable: options?.isCacheable ?? false,
    result: ('kind' in result ? result : singleRecord(result)) as ResponseType<ResultOf<R>>,
  });

export const get = createOperationBuilder<'GET', []>('GET', false);
export const post = createOperationBuilder<'POST', [body: unknown]>('POST', true);
export const put = createOperationBuilder<'PUT', [body: unknown]>('PUT', true);
export const remove = createOperationBuilder<'DELETE', []>('DELETE', false);

const singleRecord = (type: RecordClass): ResponseType<unknown> => ({
  kind: 'record',
  record: type,
  parse: (body) => type.fromJS(body),
});

/** Response type of an API operation that returns one object. An empty response causes an error. */
export const nonEmptyRecord = <C extends RecordClass>(type: C): ResponseType<InstanceType<C>> => ({
  ...singleRecord(type),
  isRequired: true,
  parse(body) {
    const response = type.fromJS(body);
    if (isEmptyJson(response.toJSON())) throw new Error('The response contains no data.');
    return response as InstanceType<C>;
  },
});

/**
 * Response type of an API operation that returns a list of objects. The result is null if the response contains no
 * list.
 */
export const list = <C extends RecordClass>(type: C): ResponseType<InstanceType<C>[] | null> => ({
  kind: 'records',
  record: type,
  parse: (body) => (Array.isArray(body) ? body.map((item) => type.fromJS(item) as InstanceType<C>) : null),
});

/**
 * Response type of an API operation that returns several named lists of objects. The result is null if the response is
 * empty.
 */
export const listsByName = <C extends RecordClass>(type: C): ResponseType<RecordMap<C> | null> => ({
  kind: 'recordMap',
  record: type,
  parse: (body) => (body ? parseRecordMap(body, type) : null),
});

/**
 * Response type of an API operation that returns a list of texts or numbers. The result is null if the response
 * contains no list.
 */
export const values = <T = unknown>(): ResponseType<T[] | null> => ({
  kind: 'list',
  parse: (body) => (Array.isArray(body) ? [...body] : null),
});

/**
 * Response type of an API operation that returns a single value, such as a text or number. The result is null if the
 * response is empty.
 */
export const value = <T = unknown>(): ResponseType<T | null> => ({
  kind: 'plain',
  parse: (body) => (body ?? null) as T | null,
});

export const noResult: ResponseType<null> = { kind: 'nothing', parse: () => null };

export const file: ResponseType<FileResponse | null> = { kind: 'file', parse: () => null };

type Operations = Record<string, Operation>;

type ApiResponse = HttpResponse<unknown> | HttpErrorResponse;

const SERVER_ERROR_MESSAGE = 'An unexpected server error occurred.';

/** Whether the API has returned an HTML page. Empty responses do not count, even if their content type is HTML. */
function isWebPage(response: ApiResponse): boolean {
  if (!/^\s*text\/html/i.test(response.headers.get('Content-Type') ?? '')) return false;
  if (response instanceof HttpErrorResponse) return true;
  return response.body instanceof Blob ? response.body.size > 0 : !!response.body;
}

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
 */
export function client<O extends Operations>(operations: O, clientOptions: ClientOptions = {}): ClientClass<O> {
  class BaseClient implements ClientBase {
    static readonly operations = operations;

    private readonly http = inject(HttpClient);
    readonly baseUrl = clientOptions.baseUrl ?? (inject(API_BASE_URL, { optional: true }) || settings.defaultApiRoot);

    /** Returns an Observable that calls the API on subscription and emits the parsed response. */
    call(operation: Operation, args: unknown[]): Observable<unknown> {
      return this.createRequest(operation, args).pipe(
        catchError((error: unknown) => {
          // A response with an error status is parsed like any other response.
          if (error instanceof HttpErrorResponse) return of(error);
          throw error;
        }),
        switchMap((response) => this.process(operation, response)),
      );
    }

    private createRequest(operation: Operation, args: unknown[]): Observable<ApiResponse> {
      const { path, body, authorization } = parseArguments(operation, args);
      const isBackOffice = !clientOptions.baseUrl;
      const options = {
        body: operation.body ? serializeBody(operation.body, body) : undefined,
        headers: createHeaders(operation, isBackOffice ? authorization : undefined),
        context: new HttpContext().set(IS_CACHEABLE, isResponseCacheable(operation, body)),
        observe: 'response' as const,
      };
      const url = this.baseUrl + path;
      return operation.result.kind === 'file'
        ? this.http.request(operation.method, url, { ...options, responseType: 'blob' })
        : this.http.request(operation.method, url, { ...options, responseType: 'json' });
    }

    /** Parses the response of an operation. Fails with an `ApiException` if the HTTP status is an error. */
    process(operation: Operation, response: ApiResponse): Observable<unknown> {
      const { status } = response;
      const headers = toHeaderRecord(response.headers);
      const isSuccess = status >= 200 && status <= 299;
      const isNoContent = status === 204;
      if (!isSuccess) {
        const isBadRequest = operation.hasBadRequestMessage && status === 400;
        return throwException(isBadRequest ? 'BadRequest' : SERVER_ERROR_MESSAGE, status, '', headers);
      }
      if (isNoContent && !operation.result.isRequired) return of(null);
      // The API never sends HTML, so this response comes from a gateway or a captive portal.
      if (isWebPage(response)) return throwException(SERVER_ERROR_MESSAGE, 0, '', {});
      // HttpClient returns an error if a successful response contains invalid JSON. The app treats such a response as
      // empty.
      const body = response instanceof HttpResponse ? response.body : null;
      if (operation.result.kind === 'file') return of({ fileName: getFileName(headers), data: body, status, headers });
      return of(body).pipe(map((json) => operation.result.parse(json || null)));
    }
  }

  const methods: Record<string, unknown> = {};
  for (const [name, operation] of Object.entries(operations) as [string, Operation][]) {
    methods[name] = function (this: BaseClient, ...args: unknown[]) {
      return this.call(operation, args);
    };
    methods[`process${name[0].toUpperCase()}${name.slice(1)}`] = function (this: BaseClient, response: ApiResponse) {
      return this.process(operation, response);
    };
  }
  Object.assign(BaseClient.prototype, methods);
  return BaseClient as unknown as ClientClass<O>;
}

/**
 * Splits the arguments of an API call into path parameters, query parameters, request body and authorization. Throws an
 * error if a required argument is missing.
 */
function parseArguments(operation: Operation, args: unknown[]) {
  const remainingArgs = [...args];
  const takeArgument = () => remainingArgs.shift();
  // The order is the same as in the type `Arguments`.
  const path = operation.path.replace(/\{(\w+)\}/g, (_, name: string) => formatPathSegment(name, takeArgument()));
  const query = operation.query.map((name) => formatRequiredParameter(name, takeArgument()));
  const body = operation.body ? takeArgument() : undefined;
  const optionalQuery = operation.optionalQuery.map((name) => formatOptionalParameter(name, takeArgument()));
  const authorization = String(takeArgument() ?? '');
  const parameters = [...query, ...optionalQuery].filter(Boolean).join('&');
  return { path: parameters ? `${path}?${parameters}` : path, body, authorization };
}

function formatPathSegment(name: string, value: unknown): string {
  // With the values "." and "..", the browser would call a different URL.
  if (value === null || value === undefined || value === '.' || value === '..')
    throw new Error(`The parameter '${name}' must be defined.`);
  return encodeURIComponent(String(value));
}

function formatRequiredParameter(name: string, value: unknown): string {
  if (value === null || value === undefined)
    throw new Error(`The parameter '${name}' must be defined and cannot be null.`);
  return formatParameter(name, value);
}

const formatOptionalParameter = (name: string, value: unknown) =>
  value === undefined ? '' : formatParameter(name, value);

const formatParameter = (name: string, value: unknown) => `${name}=${encodeURIComponent(String(value))}`;

function createHeaders(operation: Operation, authorization?: string): HttpHeaders {
  const headers: Record<string, string> = {};
  if (authorization !== undefined) headers['Authorization'] = authorization;
  if (operation.body) headers['Content-Type'] = 'application/json';
  const { kind } = operation.result;
  if (kind !== 'nothing') headers['Accept'] = kind === 'file' ? 'application/octet-stream' : 'application/json';
  return new HttpHeaders(headers);
}

const isResponseCacheable = ({ isCacheable }: Operation, body: unknown): boolean =>
  typeof isCacheable === 'function' ? isCacheable(body) : isCacheable;

function serializeBody(type: RecordClass | boolean, body: unknown): string | undefined {
  const hasRecordClass = typeof type === 'function';
  const needsConversion = hasRecordClass && body && !(body instanceof type);
  return JSON.stringify(needsConversion ? new type(body) : body);
}

const toHeaderRecord = (headers: HttpHeaders): Record<string, string> =>
  Object.fromEntries(headers.keys().map((name) => [name, headers.get(name) ?? '']));

function getFileName(headers: Record<string, string>): string | undefined {
  const disposition = Object.entries(headers).find(([name]) => name.toLowerCase() === 'content-disposition')?.[1];
  return disposition?.match(/filename="?(.*?)"?(?:;|$)/)?.[1];
}
