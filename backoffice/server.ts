import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join, normalize, sep } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import type { HttpReply } from './api';
import { Control, isCommand } from './control';
import { drawServicePicture } from './data/pictures';
import { getMediaType } from './documents';
import { getMockPage } from './mock-pages';

export interface ServerOptions {
  /** The port on which the server listens. 0 selects a free port. */
  port: number;
  /** The folder with the built app. If it is undefined, the server offers only the API and the mock pages. */
  app?: string;
  /** Milliseconds before each response to an API call, because the real back office does not respond at once. */
  delay: number;
  log: (message: string) => void;
}

/** Starts a local server with the app, a mock of its API and mocks of external websites. Returns the server URL. */
export async function serve({ port, app, delay, log }: ServerOptions): Promise<string> {
  const control = new Control(log);

  const server = createServer((request, response) => {
    getReply(control, app, delay, request)
      .catch((error: unknown) => {
        log(String(error instanceof Error ? error.stack : error));
        return { status: 500 };
      })
      .then((reply) => sendReply(response, reply));
  });
  // Idle connections stay open. Otherwise, the server could close a connection just when a test sends a command.
  server.keepAliveTimeout = 0;
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve));
  return `http://localhost:${(server.address() as AddressInfo).port}`;
}

/**
 * Creates the response to an HTTP request. The URL path determines whether it is an API call, a command, a mock page or
 * a file of the app.
 */
async function getReply(
  control: Control,
  app: string | undefined,
  delay: number,
  request: IncomingMessage,
): Promise<HttpReply> {
  const url = new URL(request.url ?? '/', `http://${request.headers.host}`);
  const method = request.method ?? 'GET';
  const body = await readBody(request);

  if (url.pathname.startsWith('/API/images/')) return getServicePicture(url);
  if (url.pathname === '/API/human-check') {
    const challenge = control.backOffice.captchas.createCaptcha();
    return { status: 200, type: 'application/json', content: JSON.stringify(challenge) };
  }
  const isApiCall = /^\/(API|Identity)\//.test(url.pathname);
  if (isApiCall) {
    const reply = await control.mockApi.handleApiCall(method, url, request.headers as Record<string, string>, body);
    await setTimeout(delay);
    return reply;
  }
  if (method === 'POST') return runCommand(control, url, body);
  return getMockPage(control, url, request.headers) ?? serveFile(app, url.pathname);
}

function getServicePicture({ pathname }: URL): HttpReply {
  const name = pathname.split('/').at(-1)?.replace('.svg', '') ?? '';
  const picture = drawServicePicture(name);
  return picture ? { status: 200, type: 'image/svg+xml', content: picture } : { status: 404 };
}

async function readBody(request: IncomingMessage) {
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part as Buffer);
  return Buffer.concat(parts).toString();
}

/**
 * Runs a command of the class `Control`. Tests send the arguments as JSON, and the page for developers submits a form.
 */
async function runCommand(control: Control, url: URL, body: string): Promise<HttpReply> {
  const name = url.pathname.replace('/control/', '');
  if (!isCommand(name)) return { status: 404 };
  const isForm = !body.startsWith('{');
  const args = isForm ? Object.fromEntries(new URLSearchParams(body)) : JSON.parse(body);
  try {
    const result: unknown = control[name](args);
    if (isForm) return { status: 303, headers: { Location: '/control' } };
    return { status: 200, type: 'application/json', content: JSON.stringify(result ?? null) };
  } catch (error) {
    return { status: 400, type: 'text/plain', content: (error as Error).message };
  }
}

async function serveFile(app: string | undefined, path: string): Promise<HttpReply> {
  if (!app) return { status: 404, type: 'text/plain', content: 'The app is not built yet: npm run build' };
  const name = normalize(decodeURIComponent(path)).replaceAll(sep, '/').replace(/\/$/, '/index.html');
  try {
    const content = await readFile(join(app, name));
    // The file name contains a hash of the content, so the browser may cache the file forever.
    const isCacheable = /^\/\w+-[\w-]{8}\.\w+$/.test(name);
    const headers = {
      'Content-Security-Policy': "frame-ancestors 'self'",
      ...(isCacheable && { 'Cache-Control': 'max-age=31536000, immutable' }),
    };
    return { status: 200, type: getMediaType(name), content, headers };
  } catch {
    return { status: 404 };
  }
}

function sendReply(response: ServerResponse, { status, type, content, headers }: HttpReply) {
  response.writeHead(status, { 'Cache-Control': 'no-store', ...(type && { 'Content-Type': type }), ...headers });
  response.end(content);
}
