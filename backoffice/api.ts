import type { Operation } from '../src/app/api/core';
import { serialize } from './serialize';
import { HttpError, type ApiCall, type Controller } from './controller';
import { controllers } from './controllers';
import { getMediaType } from './documents';
import type { FileResult } from './result-data';
import type { BackOffice } from './back-office';
import type { Service } from './requests';

/** An API call that the app has sent to the back office. Tests read these calls to check what the app sends. */
export interface RecordedCall {
  operation: string;
  method: string;
  path: string;
  headers: Record<string, string | undefined>;
  /** The request body as text. `body` contains the parsed JSON. */
  text: string;
  body: unknown;
}

/** A fault that a test simulates. It delays or replaces the response to an API call. */
export interface SimulatedFault {
  operation: string;
  /** Whether the fault applies to all calls of the operation. By default, it applies only to the next call. */
  every?: boolean;
  /** Whether the response is delayed until the test runs the command `release`. */
  held?: boolean;
  status?: number;
  /** Replaces the JSON body of the response. An empty string sends an empty body. */
  body?: unknown;
  /** Replaces the JSON response with this HTML page, as a captive portal or a proxy would do. */
  page?: string;
}

export interface HttpReply {
  status: number;
  type?: string;
  content?: string | Buffer;
  headers?: Record<string, string>;
}

const toJsonReply = (value: unknown): HttpReply => ({
  status: 200,
  type: 'application/json; charset=utf-8',
  content: value === '' ? '' : JSON.stringify(value),
});

const escapeRegExp = (text: string) => text.replace(/[.*+?^$()[\]\\|]/g, '\\$&');
const countPathParameters = ({ path }: Operation) => path.split('{').length;

interface Route {
  /** The client class and the method that the app calls, for example "CasesClient.createNewCase". */
  name: string;
  controller: Controller;
  operation: Operation;
  handler: Controller['handlers'][string];
  pathPattern: RegExp;
}

/**
 * Converts the path of an API operation to a regular expression. "/requests/{id}" matches "/requests/5" with the group
 * "id".
 */
function createPathPattern(path: string): RegExp {
  const pattern = escapeRegExp(path).replace(/\{(\w+)\}/g, '(?<$1>[^/]*)');
  return new RegExp(`^${pattern}$`);
}

function createRoutes(): Route[] {
  const routes = Object.entries(controllers).flatMap(([rootPath, controllersOfRoot]) =>
    controllersOfRoot.flatMap((controller) => createControllerRoutes(rootPath, controller)),
  );
  // The first matching route handles the call. Routes with fewer parameters come first, because "/requests/{id}" would
  // also match "/requests/latest".
  return routes.sort((one, other) => countPathParameters(one.operation) - countPathParameters(other.operation));
}

function createControllerRoutes(rootPath: string, controller: Controller): Route[] {
  return Object.entries(controller.operations).map(([name, operation]) => ({
    name: `${controller.name}.${name}`,
    controller,
    operation,
    handler: controller.handlers[name],
    pathPattern: createPathPattern(rootPath + operation.path),
  }));
}

const routes = createRoutes();

export const operationNames = new Set(routes.map(({ name }) => name));

export const requestControllers = Object.values(controllers)
  .flat()
  .filter((one): one is Controller & { service: Service } => one.service !== undefined);

export const sampleValues = new Map(
  requestControllers.map(({ service, sampleValues = {} }) => [service, sampleValues]),
);

const MAX_RECORDED_CALLS = 500;

export class MockApi {
  readonly calls: RecordedCall[] = [];
  private readonly faults: SimulatedFault[] = [];
  private readonly delayedResponses = new Map<string, PromiseWithResolvers<void>>();

  constructor(private readonly backOffice: BackOffice) {}

  /** Records an API call and returns its response. A fault that a test simulates takes precedence over the handler. */
  async handleApiCall(
    method: string,
    url: URL,
    headers: RecordedCall['headers'],
    requestBody: string,
  ): Promise<HttpReply> {
    const route = routes.find(
      ({ operation, pathPattern }) => operation.method === method && pathPattern.test(url.pathname),
    );
    if (!route) return { status: 404 };
    const body = parseBody(requestBody);
    const path = url.pathname + url.search;
    this.recordCall({ operation: route.name, method, path, headers, text: requestBody, body });

    const simulatedFault = this.takeSimulatedFault(route.name);
    // Waits until the test sends the delayed response with the command `release`.
    if (simulatedFault?.held) await this.delayedResponses.get(route.name)?.promise;
    const faultReply = simulatedFault && toFaultReply(simulatedFault);
    if (faultReply) return faultReply;
    return this.runRouteHandler(route, this.parseApiCall(route, url, headers, body));
  }

  private recordCall(apiCall: RecordedCall) {
    this.calls.push(apiCall);
    if (this.calls.length > MAX_RECORDED_CALLS) this.calls.shift();
  }

  /** Converts an HTTP request to the data that the API handler needs. */
  private parseApiCall(route: Route, url: URL, headers: RecordedCall['headers'], body: unknown): ApiCall {
    const account = this.backOffice.sessions.findSignedInAccount(headers['authorization']);
    const isObject = typeof body === 'object' && body !== null;
    return {
      backOffice: this.backOffice,
      params: { ...Object.fromEntries(url.searchParams), ...getPathParameters(route, url) },
      body: isObject ? (body as Record<string, unknown>) : {},
      language: headers['accept-language']?.startsWith('en') ? 'en' : 'ar',
      account,
      get signedInAccount() {
        if (!account) throw new HttpError(401);
        return account;
      },
      origin: url.origin,
    };
  }

  /** Runs the handler of a route and converts its result to an HTTP response. */
  private runRouteHandler(route: Route, apiCall: ApiCall): HttpReply {
    const { handler, operation, controller } = route;
    if (!handler) return { status: 501 };
    try {
      const result = handler(apiCall);
      if (result === undefined) return { status: operation.result.kind === 'nothing' ? 200 : 204 };
      if (operation.result.kind === 'file') return toFileReply(result as FileResult);
      const json = serialize(result, operation.result, {
        language: apiCall.language,
        backOffice: this.backOffice,
        apiRoot: `${apiCall.origin}/API`,
        entity: controller.entity,
      });
      return toJsonReply(json);
    } catch (error) {
      if (error instanceof HttpError) return { status: error.status };
      throw error;
    }
  }

  simulateFault(simulatedFault: SimulatedFault) {
    this.faults.push(simulatedFault);
    if (simulatedFault.held) this.delayedResponses.set(simulatedFault.operation, Promise.withResolvers());
  }

  sendDelayedResponses(operationName: string) {
    this.delayedResponses.get(operationName)?.resolve();
  }

  /**
   * Returns the simulated fault for the next call of an operation, if any. Removes the fault if it applies only to one
   * call.
   */
  private takeSimulatedFault(operationName: string) {
    const index = this.faults.findIndex((simulatedFault) => simulatedFault.operation === operationName);
    const simulatedFault = this.faults[index];
    if (simulatedFault && !simulatedFault.every) this.faults.splice(index, 1);
    return simulatedFault;
  }
}

/**
 * Returns the response that a simulated fault defines. Returns undefined if the fault only delays the normal response.
 */
function toFaultReply(simulatedFault: SimulatedFault): HttpReply | undefined {
  if (simulatedFault.status && simulatedFault.status !== 200) return { status: simulatedFault.status };
  if (simulatedFault.page) return { status: 200, type: 'text/html; charset=utf-8', content: simulatedFault.page };
  if ('body' in simulatedFault) return toJsonReply(simulatedFault.body);
  return undefined;
}

function getPathParameters({ pathPattern }: Route, url: URL): Record<string, string> {
  const parameters = pathPattern.exec(url.pathname)?.groups ?? {};
  return Object.fromEntries(Object.entries(parameters).map(([name, value]) => [name, decodeURIComponent(value)]));
}

/** Parses a request body as JSON. Returns the text itself if it is not valid JSON. */
function parseBody(text: string): unknown {
  if (!text) return undefined;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

const toFileReply = ({ fileName, content }: FileResult): HttpReply => ({
  status: 200,
  type: getMediaType(fileName),
  content,
  headers: {
    'Content-Disposition': `attachment; filename="${encodeURIComponent(fileName)}"`,
  },
});
