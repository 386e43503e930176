import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join, normalize, sep } from 'node:path';
import type { Reply } from './api';
import { Control, isCommand } from './control';
import { picture } from './data/pictures';
import { mediaType } from './documents';
import { standIn } from './pages';

export interface Settings {
  /** 0 takes a free port. */
  port: number;
  /** The folder of the built app; without it only the API and the stand-in pages are served. */
  app?: string;
  say: (message: string) => void;
}

/** Serves the app, its API and the stand-ins of all outside services from one loopback address. */
export async function serve({ port, app, say }: Settings): Promise<string> {
  const control = new Control(say);

  const server = createServer((request, response) => {
    answer(control, app, request)
      .catch((error: unknown) => {
        say(String(error instanceof Error ? error.stack : error));
        return { status: 500 };
      })
      .then((reply) => send(response, reply));
  });
  await new Promise<void>((ready, failed) => server.once('error', failed).listen(port, '127.0.0.1', ready));
  return `http://localhost:${(server.address() as AddressInfo).port}`;
}

async function answer(control: Control, app: string | undefined, request: IncomingMessage): Promise<Reply> {
  const url = new URL(request.url ?? '/', `http://${request.headers.host}`);
  const method = request.method ?? 'GET';
  const text = await read(request);

  if (url.pathname.startsWith('/API/images/')) {
    const drawn = picture(url.pathname.split('/').at(-1)?.replace('.svg', '') ?? '');
    return drawn ? { status: 200, type: 'image/svg+xml', content: drawn } : { status: 404 };
  }
  if (url.pathname === '/API/human-check')
    return { status: 200, type: 'application/json', content: JSON.stringify(control.office.humanChecks.pose()) };
  if (/^\/(API|Identity)\//.test(url.pathname))
    return control.api.answer(method, url, request.headers as Record<string, string>, text);
  if (method === 'POST') return command(control, url, text);
  return standIn(control, url, request.headers) ?? file(app, url.pathname);
}

async function read(request: IncomingMessage) {
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part as Buffer);
  return Buffer.concat(parts).toString();
}

/** A command comes as JSON from a test, or as a form from the office's own page. */
async function command(control: Control, url: URL, text: string): Promise<Reply> {
  const name = url.pathname.replace('/control/', '');
  if (!isCommand(name)) return { status: 404 };
  const form = !text.startsWith('{');
  const given = form ? Object.fromEntries(new URLSearchParams(text)) : JSON.parse(text);
  try {
    const result: unknown = control[name](given);
    if (form) return { status: 303, headers: { Location: '/control' } };
    return { status: 200, type: 'application/json', content: JSON.stringify(result ?? null) };
  } catch (error) {
    return { status: 400, type: 'text/plain', content: (error as Error).message };
  }
}

async function file(app: string | undefined, path: string): Promise<Reply> {
  if (!app) return { status: 404, type: 'text/plain', content: 'The app is not built yet: npm run build' };
  const name = normalize(decodeURIComponent(path)).replaceAll(sep, '/').replace(/\/$/, '/index.html');
  try {
    const content = await readFile(join(app, name));
    // the build names its files by what they hold
    const isLasting = /^\/\w+-[\w-]{8}\.\w+$/.test(name);
    const headers = {
      'Content-Security-Policy': "frame-ancestors 'self'",
      ...(isLasting && { 'Cache-Control': 'max-age=31536000, immutable' }),
    };
    return { status: 200, type: mediaType(name), content, headers };
  } catch {
    return { status: 404 };
  }
}

function send(response: ServerResponse, { status, type, content, headers }: Reply) {
  response.writeHead(status, { 'Cache-Control': 'no-store', ...(type && { 'Content-Type': type }), ...headers });
  response.end(content);
}
