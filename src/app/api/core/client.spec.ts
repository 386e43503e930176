import { HttpErrorResponse, HttpHeaders, HttpResponse, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { readdirSync, readFileSync } from 'node:fs';
import { firstValueFrom, Observable } from 'rxjs';
import * as api from '../../../testing/api';
import { settings } from '../../settings';
import { API_BASE_URL, ApiException, ClientClass, Operation, RecordClass } from './';

type Call = (...args: unknown[]) => Observable<unknown>;

const apiRoot = 'https://office.test/API';
const clients = Object.entries(api).filter(([, it]) => 'operations' in it) as unknown as [string, ClientClass][];
const getAcceptHeader = ({ kind }: Operation['result']) =>
  kind === 'nothing' ? null : kind === 'file' ? 'application/octet-stream' : 'application/json';
const injectClient = (client: unknown) => TestBed.inject(client as ClientClass) as unknown as Record<string, Call>;

describe('API client', () => {
  let http: HttpTestingController;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting(), { provide: API_BASE_URL, useValue: apiRoot }],
    });
    http = TestBed.inject(HttpTestingController);
  });

  const captureRequest = (call: Observable<unknown>) => {
    call.subscribe();
    return http.expectOne(() => true).request;
  };

  it('exports every file of src/app/api in src/testing/api.ts', () => {
    const list = readFileSync('src/testing/api.ts', 'utf8');
    const files = readdirSync('src/app/api').filter((name) => name.endsWith('.ts'));
    const missing = files.filter((name) => !list.includes(`'../app/api/${name.slice(0, -3)}'`));
    expect(missing, 'These files are missing in src/testing/api.ts.').toEqual([]);
  });

  it('has exactly the operations that the file src/app/api/contract.txt lists', () => {
    const [, ...controllers] = readFileSync('src/app/api/contract.txt', 'utf8')
      .trim()
      .split(/\n\n(?=\w+\n {2})/);
    const expectedOperations = controllers.map((controller) => {
      const [name, ...calls] = controller.split('\n').map((line) => line.trim().replace(/ +/g, ' '));
      return [`${name}Client`, calls] as const;
    });
    const actualOperations = clients.map(
      ([name, { operations }]) => [name, Object.entries(operations).map(formatOperation)] as const,
    );
    expect(Object.fromEntries(actualOperations)).toEqual(Object.fromEntries(expectedOperations));
  });

  it.each(clients)(
    '%s sends the HTTP method, URL, headers and body that each operation declares',
    (className, type) => {
      const client = injectClient(type);
      const isIdentityClient = className === 'IdentityClient';
      for (const [name, operation] of Object.entries<Operation>(type.operations)) {
        const pathNames = [...operation.path.matchAll(/\{(\w+)\}/g)].map(([, name]) => name);
        const body = sampleBody(operation.body);
        const call = (changes: Record<number, unknown> = {}) =>
          client[name](
            ...Object.assign(
              [...pathNames, ...operation.query].map((name) => `${name}/1 و`),
              changes,
            ),
            ...(operation.body ? [body.input] : []),
            ...operation.optionalQuery.map(() => null),
          );
        const query = [
          ...operation.query.map((name) => `${name}=${name}%2F1%20%D9%88`),
          ...operation.optionalQuery.map((name) => `${name}=null`),
        ];

        const request = captureRequest(call());
        expect({
          method: request.method,
          url: request.urlWithParams,
          body: request.body,
          authorization: request.headers.get('Authorization'),
          contentType: request.headers.get('Content-Type'),
          accept: request.headers.get('Accept'),
        }).toEqual({
          method: operation.method,
          url:
            (isIdentityClient ? settings.identityRoot : apiRoot) +
            operation.path.replace(/\{(\w+)\}/g, '$1%2F1%20%D9%88') +
            (query.length ? `?${query.join('&')}` : ''),
          body: operation.body ? body.json : null,
          authorization: isIdentityClient ? null : '',
          contentType: operation.body ? 'application/json' : null,
          accept: getAcceptHeader(operation.result),
        });

        pathNames.forEach((name, index) => {
          for (const invalidValue of [null, undefined, '.', '..'])
            expect(() => call({ [index]: invalidValue })).toThrow(`The parameter '${name}' must be defined.`);
        });
        operation.query.forEach((name, index) => {
          for (const missing of [null, undefined])
            expect(() => call({ [pathNames.length + index]: missing })).toThrow(
              `The parameter '${name}' must be defined and cannot be null.`,
            );
        });
      }
    },
  );

  it.each<[string, () => Observable<unknown>, string]>([
    [
      'query parameters after the path',
      () => TestBed.inject(api.RequestsClient).getTermsAndConditions('1', 17, '0'),
      '/requests/termsandconditions/1/17?serviceCard=0',
    ],
    ['the parameter values false and 0', () => TestBed.inject(api.CasesClient).getRequest(0, false), '/cases/0/false'],
    [
      'an empty path segment for an empty string',
      () => TestBed.inject(api.CasesClient).getRequest('', 'request'),
      '/cases//request',
    ],
    [
      'no query string if optional parameters are missing',
      () => TestBed.inject(api.AuthClient).getProvidedServices(),
      '/auth/dashboard/serviceprovided',
    ],
    [
      'only the first optional parameter',
      () => TestBed.inject(api.AuthClient).getProvidedServices(2),
      '/auth/dashboard/serviceprovided?pageIndex=2',
    ],
    [
      'paging parameters that follow the filter argument',
      () => TestBed.inject(api.FatwaArchiveClient).filterFridayKhotba({}, 3, 10),
      '/fatwaarchive/filterfatwaarchive?pageIndex=3&pageSize=10',
    ],
    [
      'paging parameters that precede the filter argument',
      () => TestBed.inject(api.FridayKhotbaClient).filterFridayKhotba(3, 10, {}),
      '/fridaykhotba/filterfridaykhotba?pageIndex=3&pageSize=10',
    ],
  ])('creates a URL with %s', (_, call, url) => {
    expect(captureRequest(call()).urlWithParams).toBe(apiRoot + url);
  });

  it('omits undefined properties from a request body without a record class', () => {
    const body = {
      b: new Date(Date.UTC(2024, 2, 1, 8)),
      a: null,
      c: undefined,
      d: new api.OptionItem({ value: 1, x: 2 }),
    };
    expect(captureRequest(TestBed.inject(api.CasesClient).createNewCase(body)).body).toBe(
      '{"b":"2024-03-01T08:00:00.000Z","a":null,"d":{"value":1}}',
    );
  });

  it('uses the default root URL if no base URL is configured', () => {
    TestBed.resetTestingModule().configureTestingModule({
      providers: [provideHttpClient(), { provide: API_BASE_URL, useValue: '' }],
    });
    expect(TestBed.inject(api.CasesClient).baseUrl).toBe(settings.defaultApiRoot);
  });

  it('sends one HTTP request per subscription and cancels the request on unsubscribe', () => {
    const call = TestBed.inject(api.CasesClient).getRequest(1, 'request');
    const onResult = vi.fn();
    http.expectNone(() => true);
    call.subscribe(onResult).unsubscribe();
    call.subscribe(onResult);
    const [first, second] = http.match(() => true);
    expect([first.cancelled, second.cancelled]).toEqual([true, false]);
    second.flush({ isFound: true });
    expect(onResult).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ isFound: true }));
  });

  describe('response parsing', () => {
    const operations = {
      record: [api.CasesClient, 'processGetRequest'],
      records: [api.RequestTargetsClient, 'processGetRequestTargets'],
      recordMap: [api.DocumentsClient, 'processGetDocuments'],
      list: [api.RequestsClient, 'processGetTermsAndConditions'],
      plain: [api.DocumentsClient, 'processReadFileAsBase64'],
      nothing: [api.DocumentsClient, 'processDeleteAttachment'],
      file: [api.DocumentsClient, 'processGetImage'],
      qrCode: [api.DocumentsClient, 'processScanQrCode'],
    } as const;
    type Kind = keyof typeof operations;
    const kinds = Object.keys(operations) as Kind[];

    const parseResponse = (kind: Kind, response: HttpResponse<unknown> | HttpErrorResponse) => {
      const [client, name] = operations[kind];
      return firstValueFrom(injectClient(client)[name](response));
    };
    const ok = (body: unknown) => new HttpResponse({ status: 200, body });
    const getError = (kind: Kind, response: HttpResponse<unknown> | HttpErrorResponse) =>
      parseResponse(kind, response).then(
        () => expect.unreachable(),
        (error: ApiException) => error,
      );

    it.each<[Kind, unknown, unknown]>([
      ...[false, 0, '', null].flatMap((body): [Kind, unknown, unknown][] => [
        ['record', body, new api.CasesRequestDetail()],
        ['records', body, null],
        ['recordMap', body, null],
        ['list', body, null],
        ['plain', body, null],
      ]),
      ['record', { isFound: true, other: 1 }, new api.CasesRequestDetail({ isFound: true })],
      ['records', {}, null],
      ['records', [], []],
      ['records', [{ itemId: 1 }], [new api.RequestTargetsItem({ itemId: 1 })]],
      ['recordMap', { cv: [{ id: '1' }], photo: null }, { cv: [new api.DocumentRecord({ id: '1' })], photo: [] }],
      ['list', ['a', 'b'], ['a', 'b']],
      ['plain', true, true],
      ['nothing', { any: 1 }, null],
    ])('returns a result of the type "%s" for the body %j', async (kind, body, result) => {
      expect(await parseResponse(kind, ok(body))).toStrictEqual(result);
    });

    it('treats every status from 200 to 299 as a success, and returns null for 204', async () => {
      for (const status of [200, 201, 202, 203, 206, 299]) {
        expect(await parseResponse('record', new HttpResponse({ status, body: { isFound: true } }))).toStrictEqual(
          new api.CasesRequestDetail({ isFound: true }),
        );
        // HttpClient reports a success with an invalid JSON body as an error.
        const response = new HttpErrorResponse({ status, error: { text: 'Created' } });
        expect(await parseResponse('record', response)).toStrictEqual(new api.CasesRequestDetail());
        expect(await parseResponse('list', response)).toBeNull();
      }
      for (const kind of kinds) expect(await parseResponse(kind, new HttpResponse({ status: 204 }))).toBeNull();
    });

    it('fails if the API returns an HTML page instead of JSON', async () => {
      const headers = new HttpHeaders({ 'content-type': 'Text/HTML; charset=utf-8' });
      const noResponse = { status: 0, response: '', headers: {} };
      // HttpClient reports a body that is no JSON as an error.
      for (const kind of kinds)
        expect(await getError(kind, new HttpErrorResponse({ status: 200, headers }))).toMatchObject(noResponse);
      const page = new Blob(['<!doctype html>']);
      expect(await getError('file', new HttpResponse({ status: 200, body: page, headers }))).toMatchObject(noResponse);
      // Some servers send JSON with an HTML content type.
      const json = new HttpResponse({ status: 200, body: { isFound: true }, headers });
      expect(await parseResponse('record', json)).toMatchObject({ isFound: true });
      // An empty response with an HTML content type is valid, for example after a deletion.
      for (const kind of ['plain', 'nothing'] as const)
        expect(await parseResponse(kind, new HttpResponse({ status: 200, headers }))).toBeNull();
    });

    it.each([
      [undefined, undefined],
      ['inline', undefined],
      ['attachment; filename="a b.pdf"; size=3', 'a b.pdf'],
      ['attachment; filename=a.pdf', 'a.pdf'],
      ["attachment; filename*=UTF-8''a.pdf", undefined],
    ])('reads the file name from the Content-Disposition header: %s', async (disposition, fileName) => {
      const headers = new HttpHeaders(disposition ? { 'Content-Disposition': disposition } : {});
      const data = new Blob(['abc']);
      for (const status of [200, 206])
        expect(await parseResponse('file', new HttpResponse({ status, body: data, headers }))).toMatchObject({
          fileName,
          data,
          status,
        });
    });

    it('fails with an ApiException if the HTTP status is an error', async () => {
      const general = 'An unexpected server error occurred.';
      for (const kind of kinds) {
        const message = kind === 'qrCode' ? 'BadRequest' : general;
        const error = await getError(kind, new HttpErrorResponse({ status: 400, error: { secret: 1 } }));
        expect(ApiException.isApiException(error)).toBe(true);
        expect(error).toMatchObject({ message, status: 400, response: '' });
      }
      const headers = new HttpHeaders({ 'X-Trace': '7' });
      for (const status of [304, 503])
        expect(await getError('record', new HttpErrorResponse({ status, headers }))).toMatchObject({
          message: general,
          status,
          headers: { 'X-Trace': '7' },
        });
      expect(await getError('list', new HttpErrorResponse({ status: 0 }))).toMatchObject({ status: 0, headers: {} });
    });
  });
});

const formatOperation = ([name, { method, path, query, optionalQuery }]: [string, Operation]) => {
  const optional = optionalQuery.length ? `[${query.length ? '&' : '?'}${optionalQuery.join('&')}]` : '';
  return `${method} ${path}${query.length ? `?${query.join('&')}` : ''}${optional} ${name}`;
};

/** Returns a request body with undeclared properties in a different order, and the JSON that the client should send. */
function sampleBody(type: RecordClass | boolean) {
  if (typeof type === 'boolean') return { input: { z: 1, a: null }, json: '{"z":1,"a":null}' };
  const names = Object.keys(type.properties).filter((name) =>
    ['text', 'code', 'number'].includes(type.properties[name].kind),
  );
  return {
    input: Object.fromEntries([['undeclared', 1], ...names.map((name) => [name, name]).reverse()]),
    json: JSON.stringify(Object.fromEntries(names.map((name) => [name, name]))),
  };
}
