import { HttpErrorResponse, HttpHeaders, HttpResponse } from '@angular/common/http';
import { isEmptyJson, parseRecordMap, RecordClass, RecordMap } from './record';

export type ApiResponse = HttpResponse<unknown> | HttpErrorResponse;

/** Converts a successful response to the result of an API operation. */
export interface ResponseType<T> {
  readonly kind: 'record' | 'records' | 'recordMap' | 'list' | 'plain' | 'nothing' | 'file';
  /** The class of the returned API objects, if any. */
  readonly record?: RecordClass;
  /** Converts the response body. It is null if the response contains no value or invalid JSON. */
  parse(body: unknown, response: ApiResponse): T;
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

/** A list with the type `Value` for each name. */
type Repeat<Names, Value> = { [I in keyof Names]: Value };
/** The names of the path parameters, such as `['number', 'type']` for the path "/cases/{number}/{type}". */
type PathNames<P extends string> = P extends `${string}{${infer Name}}${infer Rest}` ? [Name, ...PathNames<Rest>] : [];
/** The names of the query parameters in the options `O`. `K` is `query` or `optionalQuery`. */
type QueryNames<O, K extends string> = O extends { [P in K]: infer Q extends readonly unknown[] } ? [...Q] : [];
/** The request body as an argument, if there is one. `Default` applies if the options `O` do not mention the body. */
type BodyArgs<O, Default> = O extends { body: false } ? [] : O extends { body: unknown } ? [body: unknown] : Default;
/** The names of all path and query parameters. */
type ValueNames<P extends string, O> = (PathNames<P> | QueryNames<O, 'query'> | QueryNames<O, 'optionalQuery'>)[number];
/** The arguments of the client method for an operation, in their order. */
type Arguments<P extends string, O, Body extends unknown[]> = [
  ...Repeat<PathNames<P>, PathValue>,
  ...Repeat<QueryNames<O, 'query'>, PathValue>,
  ...Body,
  ...Partial<Repeat<QueryNames<O, 'optionalQuery'>, PathValue>>,
];

/** Creates a function such as `get()`, which defines operations with one HTTP method. */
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

const isNoContent = (response: ApiResponse) => response.status === 204;

const singleRecord = (type: RecordClass): ResponseType<unknown> => ({
  kind: 'record',
  record: type,
  parse: (body, response) => (isNoContent(response) ? null : type.fromJS(body)),
});

/** Response type of an API operation that returns one object. An empty response causes an error. */
export const nonEmptyRecord = <C extends RecordClass>(type: C): ResponseType<InstanceType<C>> => ({
  kind: 'record',
  record: type,
  parse(body) {
    const result = type.fromJS(body);
    if (isEmptyJson(result.toJSON())) throw new Error('The response contains no data.');
    return result as InstanceType<C>;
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

export const file: ResponseType<FileResponse | null> = {
  kind: 'file',
  parse(body, response) {
    if (isNoContent(response)) return null;
    const { status, headers } = response;
    return { fileName: getFileName(headers), data: body as Blob, status, headers: toHeaderRecord(headers) };
  },
};

const getFileName = (headers: HttpHeaders): string | undefined =>
  headers.get('Content-Disposition')?.match(/filename="?(.*?)"?(?:;|$)/)?.[1];

export const toHeaderRecord = (headers: HttpHeaders): Record<string, string> =>
  Object.fromEntries(headers.keys().map((name) => [name, headers.get(name) ?? '']));
