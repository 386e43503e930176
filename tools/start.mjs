// Starts the app and the local back office for development, and prints their URLs and the demo accounts.
import { once } from 'node:events';
import { request } from 'node:http';
import { connect } from 'node:net';
import { json } from 'node:stream/consumers';
import { setInterval } from 'node:timers';
import { setTimeout as wait } from 'node:timers/promises';
import { installPackages, startServer } from './project.mjs';

const appPort = process.env.PORT || '4200';
const backOfficePort = process.env.BACKOFFICE_PORT || '4300';

const portErrors = await Promise.all([
  getPortError('PORT', appPort),
  getPortError('BACKOFFICE_PORT', backOfficePort, appPort),
]);
if (portErrors.some(Boolean)) {
  console.error(portErrors.filter(Boolean).join('\n'));
  process.exit(1);
}
installPackages();

const servers = [
  startServer('node', ['--import', 'tsx', 'backoffice/main.ts', '--port', backOfficePort]),
  startServer('ng', ['serve', '--port', appPort], { BACKOFFICE_PORT: backOfficePort }),
];
const exits = servers.map((server) => once(server, 'exit'));
Promise.race(exits).then(([exitCode]) => stop(exitCode));
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => stop());
// The shell in which npm runs this script may end without forwarding the signal.
const shellId = process.ppid;
setInterval(() => {
  if (process.ppid !== shellId) stop();
}, 500);

const { emails, password } = await waitForAccounts();
console.log(`
The app:           http://localhost:${appPort}
Its back office:   http://localhost:${appPort}/control   (one-time codes, and all requests with their states)
Demo accounts:     ${emails.join('\n                   ')}
Their password:    ${password}
`);

/** Ends both servers and then this process, so that their ports are free again. */
async function stop(exitCode) {
  for (const server of servers) server.kill();
  await Promise.all(exits);
  process.exit(exitCode ?? 0);
}

/** Waits until both servers are ready and returns the demo accounts. */
async function waitForAccounts() {
  for (;;) {
    const accounts = await loadAccounts().catch(() => undefined);
    if (accounts) return accounts;
    await wait(500);
  }
}

/** Loads the demo accounts from the back office through the server of the app, so that it fails until both are ready. */
async function loadAccounts() {
  const call = request(`http://localhost:${appPort}/control/accounts`, { method: 'POST' }).end('{}');
  const [response] = await once(call, 'response');
  return json(response);
}

/** Returns an error message if a port is invalid, used by another program or equal to `otherPort`. */
async function getPortError(variable, port, otherPort) {
  const isValid = /^\d+$/.test(port) && port >= 1 && port <= 65535;
  if (!isValid) return `${variable}: "${port}" is not a valid port.`;
  const isUsed = await Promise.all([isPortInUse(port, '127.0.0.1'), isPortInUse(port, '::1')]);
  if (port !== otherPort && !isUsed.includes(true)) return undefined;
  return `Port ${port} is in use. Set the environment variable ${variable} to another port.`;
}

/** Whether a server accepts connections. Some systems would allow a second server on the same port, so listening is no test. */
function isPortInUse(port, host) {
  return new Promise((resolve) => {
    const socket = connect(port, host, () => socket.destroy());
    socket.on('error', () => resolve(false));
    socket.on('close', () => resolve(true));
  });
}
