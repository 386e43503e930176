import {
  HttpClient,
  HttpContext,
  HttpContextToken,
  HttpErrorResponse,
  HttpHeaders,
  HttpResponse,
} from '@angular/common/http';
import { inject, InjectionToken } from '@angular/core';
import { catchError, defer, map, Observable, of, switchMap } from 'rxjs';
import { settings } from '../../settings';
import { throwException } from './api-exception';
import { isBlank, readRecordMap, RecordClass, RecordMap } from './record';

/**
 * Clients: one class for each controller of the back office, written as the table of its operations.
 *
 *     @Injectable({ providedIn: 'root' })
 *     export class CasesClient extends client({
 *       createNewCase: post('/cases', CreateResult),
 *       getRequest: get('/cases/{number}/{type}', CasesRequestDetail),
 *     }) {}
 *
 * Every operation takes its path values, its query values, its body and its optional query values, in this order, and
 * answers with an observable that sends the request when somebody subscribes.
 */
export const API_BASE_URL = new InjectionToken<string>('API_BASE_URL');

/** Marks a call whose answer hardly changes. */
export const LASTING = new HttpContextToken(() => false);

/** How the body of an answer becomes the operation's result. */
export interface Result<T> {
  readonly kind: 'record' | 'records' | 'recordMap' | 'list' | 'plain' | 'nothing' | 'file';
  /** The class of the records that the answer consists of. */
  readonly record?: RecordClass;
  /** "No content" is no answer either. */
  readonly isNeeded?: boolean;
  read(body: unknown): T;
}

export interface FileAnswer {
  fileName?: string;
  data: Blob;
  status: number;
  headers: Record<string, string>;
}

export type PathValue = string | number | boolean | null | undefined;

export interface Operation<Args extends unknown[] = unknown[], T = unknown, Names extends string = string> {
  readonly method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  readonly path: string;
  readonly query: readonly string[];
  readonly optionalQuery: readonly string[];
  /** The record that the body is written as; `true` for a body that is sent as it stands. */
  readonly body: RecordClass | boolean;
  /** Status 400 has a message of its own. */
  readonly badRequest: boolean;
  /** The answer hardly changes: one serves a whole visit. Where only some do, the body tells. */
  readonly lasting: boolean | ((body: unknown) => boolean);
  readonly result: Result<T>;
  /** Only for the compiler. */
  readonly args?: Args;
  /** Only for the compiler: the names of the path and query values. */
  readonly names?: Names;
}

interface OperationOptions {
  query?: readonly string[];
  optionalQuery?: readonly string[];
  body?: RecordClass | boolean;
  badRequest?: boolean;
  lasting?: Operation['lasting'];
}

/** A record is null where the back office answers "no content". */
type ResultOf<R> = R extends Result<infer T> ? T : R extends RecordClass ? InstanceType<R> | null : never;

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

const operation =
  <Method extends Operation['method'], DefaultBody extends unknown[]>(method: Method, sendsBody: boolean) =>
  <
    const P extends string,
    R extends Result<unknown> | RecordClass,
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
    badRequest: options?.badRequest ?? false,
    lasting: options?.lasting ?? false,
    result: ('kind' in result ? result : one(result)) as Result<ResultOf<R>>,
  });

export const get = operation<'GET', []>('GET', false);
export const post = operation<'POST', [body: unknown]>('POST', true);
export const put = operation<'PUT', [body: unknown]>('PUT', true);
export const remove = operation<'DELETE', []>('DELETE', false);

const one = (type: RecordClass): Result<unknown> => ({
  kind: 'record',
  record: type,
  read: (body) => type.fromJS(body),
});

/** A record that has to say something: an empty one is no answer. */
export const known = <C extends RecordClass>(type: C): Result<InstanceType<C>> => ({
  ...one(type),
  isNeeded: true,
  read(body) {
    const answer = type.fromJS(body);
    if (isBlank(answer.toJSON())) throw new Error('The answer says nothing.');
    return answer as InstanceType<C>;
  },
});

/** A list of records; null when the answer is no list. */
export const list = <C extends RecordClass>(type: C): Result<InstanceType<C>[] | null> => ({
  kind: 'records',
  record: type,
  read: (body) => (Array.isArray(body) ? body.map((item) => type.fromJS(item) as InstanceType<C>) : null),
});

/** Lists of records by name; null when there is no answer. */
export const lists = <C extends RecordClass>(type: C): Result<RecordMap<C> | null> => ({
  kind: 'recordMap',
  record: type,
  read: (body) => (body ? readRecordMap(body, type) : null),
});

/** A list of plain values; null when the answer is no list. */
export const values = <T = unknown>(): Result<T[] | null> => ({
  kind: 'list',
  read: (body) => (Array.isArray(body) ? [...body] : null),
});

/** A plain value; null when there is none. */
export const value = <T = unknown>(): Result<T | null> => ({
  kind: 'plain',
  read: (body) => (body ?? null) as T | null,
});

export const nothing: Result<null> = { kind: 'nothing', read: () => null };

export const file: Result<FileAnswer | null> = { kind: 'file', read: () => null };

type Operations = Record<string, Operation>;

type Answer = HttpResponse<unknown> | HttpErrorResponse;

const FAILED = 'An unexpected server error occurred.';

/** An answer that says nothing is no page, whatever it calls itself. A page arrives as a body that is no JSON. */
function isWebPage(answer: Answer): boolean {
  if (!/^\s*text\/html/i.test(answer.headers.get('Content-Type') ?? '')) return false;
  if (answer instanceof HttpErrorResponse) return true;
  return answer.body instanceof Blob ? answer.body.size > 0 : !!answer.body;
}

type ClientMethods<O> = {
  [K in keyof O]: O[K] extends Operation<infer Args, infer T>
    ? (...args: [...Args, authorization?: string]) => Observable<T>
    : never;
};
type ResponseHandlers<O> = {
  [K in keyof O as K extends string ? `process${Capitalize<K>}` : never]: O[K] extends Operation<infer _, infer T>
    ? (answer: Answer) => Observable<T>
    : never;
};

export interface ClientBase {
  readonly baseUrl: string;
}

export interface ClientClass<O = Operations> {
  new (): ClientBase & ClientMethods<O> & ResponseHandlers<O>;
  readonly operations: O;
}

export interface ClientSettings {
  /** The service's root address; without it the client calls the back office under `API_BASE_URL`. */
  baseUrl?: string;
}

export function client<O extends Operations>(operations: O, own: ClientSettings = {}): ClientClass<O> {
  class BaseClient implements ClientBase {
    static readonly operations = operations;

    private readonly http = inject(HttpClient);
    readonly baseUrl = own.baseUrl ?? (inject(API_BASE_URL, { optional: true }) || settings.defaultApiRoot);

    call(row: Operation, args: unknown[]): Observable<unknown> {
      const { path, body, authorization } = readArguments(row, args);
      const content = row.body ? writeBody(row.body, body) : undefined;
      const headers: Record<string, string> = {};
      if (!own.baseUrl) headers['Authorization'] = authorization;
      if (row.body) headers['Content-Type'] = 'application/json';
      if (row.result.kind !== 'nothing')
        headers['Accept'] = row.result.kind === 'file' ? 'application/octet-stream' : 'application/json';
      const isLasting = typeof row.lasting === 'function' ? row.lasting(body) : row.lasting;
      const context = new HttpContext().set(LASTING, isLasting);
      const options = { body: content, headers: new HttpHeaders(headers), context, observe: 'response' as const };
      const url = this.baseUrl + path;
      return defer((): Observable<Answer> =>
        row.result.kind === 'file'
          ? this.http.request(row.method, url, { ...options, responseType: 'blob' })
          : this.http.request(row.method, url, { ...options, responseType: 'json' }),
      ).pipe(
        catchError((failure: unknown) => {
          if (failure instanceof HttpErrorResponse) return of(failure);
          throw failure;
        }),
        switchMap((answer) => this.process(row, answer)),
      );
    }

    process(row: Operation, answer: Answer): Observable<unknown> {
      const headers = Object.fromEntries(answer.headers.keys().map((name) => [name, answer.headers.get(name) ?? '']));
      if (answer.status < 200 || answer.status > 299) {
        const message = row.badRequest && answer.status === 400 ? 'BadRequest' : FAILED;
        return throwException(message, answer.status, '', headers);
      }
      if (answer.status === 204 && !row.result.isNeeded) return of(null);
      // a gateway or a hotel's portal has answered in place of the back office
      if (isWebPage(answer)) return throwException(FAILED, 0, '', {});
      // a body that is no JSON arrives as a failure, with this status: it is a body without a value
      const body = answer instanceof HttpResponse ? answer.body : null;
      if (row.result.kind === 'file')
        return of({ fileName: fileName(headers), data: body, status: answer.status, headers });
      return of(body).pipe(map((value) => row.result.read(value || null)));
    }
  }

  const methods: Record<string, unknown> = {};
  for (const [name, row] of Object.entries(operations) as [string, Operation][]) {
    methods[name] = function (this: BaseClient, ...args: unknown[]) {
      return this.call(row, args);
    };
    methods[`process${name[0].toUpperCase()}${name.slice(1)}`] = function (this: BaseClient, answer: Answer) {
      return this.process(row, answer);
    };
  }
  Object.assign(BaseClient.prototype, methods);
  return BaseClient as unknown as ClientClass<O>;
}

/** Takes an operation's arguments apart; a missing path or query value fails here, before anything is sent. */
function readArguments(row: Operation, args: unknown[]) {
  const rest = [...args];
  let path = row.path;
  for (const [place, name] of row.path.matchAll(/\{(\w+)\}/g)) {
    const given = rest.shift();
    // a lone "." or ".." would swallow a segment of the address
    if (given === null || given === undefined || given === '.' || given === '..')
      throw new Error(`The parameter '${name}' must be defined.`);
    path = path.replace(place, () => encodeURIComponent(String(given)));
  }
  const query: string[] = [];
  for (const name of row.query) {
    const given = rest.shift();
    if (given === null || given === undefined)
      throw new Error(`The parameter '${name}' must be defined and cannot be null.`);
    query.push(`${name}=${encodeURIComponent(String(given))}`);
  }
  const body = row.body ? rest.shift() : undefined;
  for (const name of row.optionalQuery) {
    const given = rest.shift();
    if (given !== undefined) query.push(`${name}=${encodeURIComponent(String(given))}`);
  }
  const authorization = rest.shift();
  return {
    path: query.length ? `${path}?${query.join('&')}` : path,
    body,
    authorization: authorization === undefined ? '' : String(authorization),
  };
}

function writeBody(type: RecordClass | boolean, body: unknown): string | undefined {
  const content = typeof type === 'function' && body && !(body instanceof type) ? new type(body as object) : body;
  return JSON.stringify(content);
}

function fileName(headers: Record<string, string>): string | undefined {
  const disposition = Object.entries(headers).find(([name]) => name.toLowerCase() === 'content-disposition')?.[1];
  return disposition?.match(/filename="?(.*?)"?(?:;|$)/)?.[1];
}
