// Starts the app and the local back office for development, and tells where they are and who can sign in.
import { setTimeout as wait } from 'node:timers/promises';
import { install, start } from './project.mjs';

install();
const port = process.env.PORT ?? '4200';
const office = process.env.BACKOFFICE_PORT ?? '4300';
const children = [
  start('tsx', ['backoffice/main.ts', '--port', office]),
  start('ng', ['serve', '--port', port], { BACKOFFICE_PORT: office }),
];
const stop = (code) => {
  children.forEach((child) => child.kill());
  process.exit(code ?? 0);
};
children.forEach((child) => child.on('exit', stop));
process.on('SIGINT', () => stop());
process.on('SIGTERM', () => stop());

const answers = (address) =>
  fetch(address)
    .then(({ ok }) => ok)
    .catch(() => false);
while (!(await answers(`http://localhost:${port}/`))) await wait(500);
const known = await fetch(`http://localhost:${office}/control/accounts`, { method: 'POST', body: '{}' });
const { password, emails } = await known.json();
console.log(`
The app:           http://localhost:${port}
Its back office:   http://localhost:${port}/control   (one-time codes, and every request with a way to move it)
Demo accounts:     ${emails.join('\n                   ')}
Their password:    ${password}
`);
