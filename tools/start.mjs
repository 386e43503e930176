// Starts the app and the local back office for development, and tells where they are and who can sign in.
import { once } from 'node:events';
import { request } from 'node:http';
import { connect } from 'node:net';
import { json } from 'node:stream/consumers';
import { setInterval } from 'node:timers';
import { setTimeout as wait } from 'node:timers/promises';
import { install, start } from './project.mjs';

const port = process.env.PORT || '4200';
const office = process.env.BACKOFFICE_PORT || '4300';

const objections = await Promise.all([objection('PORT', port), objection('BACKOFFICE_PORT', office, port)]);
if (objections.some(Boolean)) {
  console.error(objections.filter(Boolean).join('\n'));
  process.exit(1);
}
install();

const parts = [
  start('node', ['--import', 'tsx', 'backoffice/main.ts', '--port', office]),
  start('ng', ['serve', '--port', port], { BACKOFFICE_PORT: office }),
];
const ends = parts.map((part) => once(part, 'exit'));
/** The command ends only when both parts have left their ports. */
async function stop([code] = []) {
  for (const part of parts) part.kill();
  await Promise.all(ends);
  process.exit(code ?? 0);
}
Promise.race(ends).then(stop);
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => stop());
// the shell in which npm runs this may end without passing on the signal
const shell = process.ppid;
setInterval(() => process.ppid !== shell && stop(), 500);

let known;
while (!(known = await accounts().catch(() => undefined))) await wait(500);
console.log(`
The app:           http://localhost:${port}
Its back office:   http://localhost:${port}/control   (one-time codes, and every request with a way to move it)
Demo accounts:     ${known.emails.join('\n                   ')}
Their password:    ${known.password}
`);

/** Asks the back office through the app, which tells that both are there. */
async function accounts() {
  const question = request(`http://localhost:${port}/control/accounts`, { method: 'POST' }).end('{}');
  const [answer] = await once(question, 'response');
  return json(answer);
}

/** Why a port cannot be used. */
async function objection(variable, port, other) {
  if (!/^\d+$/.test(port) || port < 1 || port > 65535) return `${variable}: "${port}" is no port.`;
  const answering = await Promise.all(['127.0.0.1', '::1'].map((host) => answers(port, host)));
  const isTaken = port === other || answering.includes(true);
  return isTaken && `Port ${port} is taken. The environment variable ${variable} names another one.`;
}

/** Whether a server is there. Some systems would let another one in beside it, so trying to listen tells nothing. */
function answers(port, host) {
  return new Promise((tell) => {
    const socket = connect(port, host, () => socket.destroy());
    socket.on('error', () => tell(false)).on('close', () => tell(true));
  });
}
