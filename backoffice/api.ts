import type { Operation } from '../src/app/api/core';
import { serialize } from './serialize';
import { HttpError, type ApiCall, type Controller } from './controller';
import { controllers } from './controllers';
import { getMediaType } from './documents';
import type { FileResult } from './result-data';
import type { BackOffice } from './back-office';
import type { Service } from './requests';

/** A call that the app made, as it arrived. */
export interface RecordedCall {
  operation: string;
  method: string;
  path: string;
  headers: Record<string, string | undefined>;
  /** The body's text, and what it says. */
  text: string;
  body: unknown;
}

/** What a test lets an operation do instead of answering at once: wait, fail with a status, or say something else. */
export interface Fault {
  operation: string;
  /** For every call, not just the next. */
  every?: boolean;
  /** Until the operation is released. */
  held?: boolean;
  status?: number;
  /** The whole answer; an empty text is an empty answer. */
  body?: unknown;
  /** A web page that a gateway sends in place of the answer. */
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

/** Every operation of every controller; addresses with fewer places to fill are tried first. */
const routes = Object.entries(controllers)
  .flatMap(([root, served]) =>
    served.flatMap((controller) =>
      Object.entries(controller.operations).map(([name, operation]) => ({
        name: `${controller.name}.${name}`,
        controller,
        operation,
        handler: controller.handlers[name],
        pattern: new RegExp(`^${escapeRegExp(root + operation.path).replace(/\{(\w+)\}/g, '(?<$1>[^/]*)')}$`),
      })),
    ),
  )
  .sort((one, other) => countPathParameters(one.operation) - countPathParameters(other.operation));

export const operationNames = new Set(routes.map(({ name }) => name));

export const requestControllers = Object.values(controllers)
  .flat()
  .filter((one): one is Controller & { service: Service } => one.service !== undefined);

export const sampleValues = new Map(
  requestControllers.map(({ service, sampleValues = {} }) => [service, sampleValues]),
);

export class Api {
  readonly calls: RecordedCall[] = [];
  private readonly faults: Fault[] = [];
  private readonly delayedResponses = new Map<string, PromiseWithResolvers<void>>();

  constructor(private readonly backOffice: BackOffice) {}

  async handleRequest(method: string, url: URL, headers: RecordedCall['headers'], text: string): Promise<HttpReply> {
    const route = routes.find(({ operation, pattern }) => operation.method === method && pattern.test(url.pathname));
    if (!route) return { status: 404 };
    const { name, operation, handler, controller } = route;
    const body = parseBody(text);
    this.calls.push({ operation: name, method, path: url.pathname + url.search, headers, text, body });
    if (this.calls.length > 500) this.calls.shift();

    const fault = this.takeFault(name);
    if (fault?.held) await this.delayedResponses.get(name)?.promise;
    if (fault?.status && fault.status !== 200) return { status: fault.status };
    if (fault?.page) return { status: 200, type: 'text/html; charset=utf-8', content: fault.page };
    if (fault && 'body' in fault) return toJsonReply(fault.body);

    const account = this.backOffice.sessions.findAccount(headers['authorization']);
    const language = headers['accept-language']?.startsWith('en') ? 'en' : 'ar';
    const pathParameters = Object.entries(route.pattern.exec(url.pathname)?.groups ?? {});
    const apiCall: ApiCall = {
      backOffice: this.backOffice,
      params: {
        ...Object.fromEntries(url.searchParams),
        ...Object.fromEntries(pathParameters.map(([place, value]) => [place, decodeURIComponent(value)])),
      },
      body: typeof body === 'object' && body !== null ? (body as Record<string, unknown>) : {},
      language,
      account,
      get signedInAccount() {
        if (!account) throw new HttpError(401);
        return account;
      },
      origin: url.origin,
    };
    try {
      if (!handler) return { status: 501 };
      const answer = handler(apiCall);
      if (answer === undefined) return { status: operation.result.kind === 'nothing' ? 200 : 204 };
      if (operation.result.kind === 'file') return toFileReply(answer as FileResult);
      const source = {
        language,
        backOffice: this.backOffice,
        apiRoot: `${url.origin}/API`,
        entity: controller.entity,
      } as const;
      return toJsonReply(serialize(answer, operation.result, source));
    } catch (error) {
      if (error instanceof HttpError) return { status: error.status };
      throw error;
    }
  }

  addFault(fault: Fault) {
    this.faults.push(fault);
    if (fault.held) this.delayedResponses.set(fault.operation, Promise.withResolvers());
  }

  releaseResponse(operation: string) {
    this.delayedResponses.get(operation)?.resolve();
  }

  private takeFault(operation: string) {
    const index = this.faults.findIndex((fault) => fault.operation === operation);
    const fault = this.faults[index];
    if (fault && !fault.every) this.faults.splice(index, 1);
    return fault;
  }
}

function parseBody(text: string): unknown {
  try {
    return text ? JSON.parse(text) : undefined;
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
