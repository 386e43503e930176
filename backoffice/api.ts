import type { Operation } from '../src/app/api/core';
import { write } from './answer';
import { Failure, type Call, type Controller } from './call';
import { controllers } from './controllers';
import { mediaType } from './documents';
import type { FileReply } from './entry';
import type { Office } from './office';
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

export interface Reply {
  status: number;
  type?: string;
  content?: string | Buffer;
  headers?: Record<string, string>;
}

const json = (value: unknown): Reply => ({
  status: 200,
  type: 'application/json; charset=utf-8',
  content: value === '' ? '' : JSON.stringify(value),
});

const escape = (text: string) => text.replace(/[.*+?^$()[\]\\|]/g, '\\$&');
const places = ({ path }: Operation) => path.split('{').length;

/** Every operation of every controller; addresses with fewer places to fill are tried first. */
const routes = Object.entries(controllers)
  .flatMap(([root, served]) =>
    served.flatMap((controller) =>
      Object.entries(controller.operations).map(([name, operation]) => ({
        name: `${controller.name}.${name}`,
        controller,
        operation,
        handler: controller.handlers[name],
        pattern: new RegExp(`^${escape(root + operation.path).replace(/\{(\w+)\}/g, '(?<$1>[^/]*)')}$`),
      })),
    ),
  )
  .sort((one, other) => places(one.operation) - places(other.operation));

export const operations = new Set(routes.map(({ name }) => name));

export const requestControllers = Object.values(controllers)
  .flat()
  .filter((one): one is Controller & { service: Service } => one.service !== undefined);

export const samples = new Map(requestControllers.map(({ service, sample = {} }) => [service, sample]));

export class Api {
  readonly calls: RecordedCall[] = [];
  private readonly faults: Fault[] = [];
  private readonly held = new Map<string, PromiseWithResolvers<void>>();

  constructor(private readonly office: Office) {}

  async answer(method: string, url: URL, headers: RecordedCall['headers'], text: string): Promise<Reply> {
    const route = routes.find(({ operation, pattern }) => operation.method === method && pattern.test(url.pathname));
    if (!route) return { status: 404 };
    const { name, operation, handler, controller } = route;
    const body = parse(text);
    this.calls.push({ operation: name, method, path: url.pathname + url.search, headers, text, body });
    if (this.calls.length > 500) this.calls.shift();

    const fault = this.takeFault(name);
    if (fault?.held) await this.held.get(name)?.promise;
    if (fault?.status && fault.status !== 200) return { status: fault.status };
    if (fault?.page) return { status: 200, type: 'text/html; charset=utf-8', content: fault.page };
    if (fault && 'body' in fault) return json(fault.body);

    const account = this.office.sessions.account(headers['authorization']);
    const language = headers['accept-language']?.startsWith('en') ? 'en' : 'ar';
    const found = Object.entries(route.pattern.exec(url.pathname)?.groups ?? {});
    const call: Call = {
      office: this.office,
      values: {
        ...Object.fromEntries(url.searchParams),
        ...Object.fromEntries(found.map(([place, value]) => [place, decodeURIComponent(value)])),
      },
      body: typeof body === 'object' && body !== null ? (body as Record<string, unknown>) : {},
      language,
      account,
      get signedIn() {
        if (!account) throw new Failure(401);
        return account;
      },
      host: url.origin,
    };
    try {
      if (!handler) return { status: 501 };
      const answer = handler(call);
      if (answer === undefined) return { status: operation.result.kind === 'nothing' ? 200 : 204 };
      if (operation.result.kind === 'file') return fileReply(answer as FileReply);
      const source = {
        language,
        office: this.office,
        root: `${url.origin}/API`,
        entity: controller.entity,
      } as const;
      return json(write(answer, operation.result, source));
    } catch (error) {
      if (error instanceof Failure) return { status: error.status };
      throw error;
    }
  }

  fault(fault: Fault) {
    this.faults.push(fault);
    if (fault.held) this.held.set(fault.operation, Promise.withResolvers());
  }

  release(operation: string) {
    this.held.get(operation)?.resolve();
  }

  private takeFault(operation: string) {
    const place = this.faults.findIndex((fault) => fault.operation === operation);
    const fault = this.faults[place];
    if (fault && !fault.every) this.faults.splice(place, 1);
    return fault;
  }
}

function parse(text: string): unknown {
  try {
    return text ? JSON.parse(text) : undefined;
  } catch {
    return text;
  }
}

const fileReply = ({ fileName, content }: FileReply): Reply => ({
  status: 200,
  type: mediaType(fileName),
  content,
  headers: {
    'Content-Disposition': `attachment; filename="${encodeURIComponent(fileName)}"`,
  },
});
