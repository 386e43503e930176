// What `npm start` and `npm test` share: installing what is missing, and running tools with the project's own Node.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));
const modules = join(root, 'node_modules');
const installed = join(modules, '.installed-lock.json');

export const env = {
  ...process.env,
  PATH: join(modules, '.bin') + delimiter + process.env.PATH,
  NG_CLI_ANALYTICS: 'false',
};

/** Runs a command to its end; a failure ends the whole run with its exit code. */
export function run(command, ...args) {
  console.log(`\n> ${[command, ...args].join(' ')}`);
  const { status, error } = spawnSync(command, args, { cwd: root, env, stdio: 'inherit' });
  if (error) console.error(error.message);
  if (status !== 0) process.exit(status ?? 1);
}

/** Runs commands side by side, and shows what each has said when it has ended. The first failure ends the whole run. */
export async function runTogether(...commands) {
  const running = [];
  const finish = ([command, ...args]) =>
    new Promise((done) => {
      const child = spawn(command, args, { cwd: root, env, stdio: ['ignore', 'pipe', 'pipe'] });
      running.push(child);
      const title = `> ${[command, ...args].join(' ')}\n`;
      process.stdout.write(title);
      const said = ['\n', title];
      for (const stream of [child.stdout, child.stderr]) stream.on('data', (part) => said.push(part));
      child.on('error', (error) => said.push(`${error.message}\n`));
      child.on('close', (status) => {
        for (const part of said) process.stdout.write(part);
        if (status === 0) return done();
        for (const other of running) other.kill();
        process.exit(status ?? 1);
      });
    });
  await Promise.all(commands.map(finish));
}

export function start(command, args, more = {}) {
  return spawn(command, args, { cwd: root, env: { ...env, ...more }, stdio: 'inherit' });
}

/** Installs the packages of the lock file, unless they are there. */
export function install() {
  const lock = readFileSync(join(root, 'package-lock.json'), 'utf8');
  if (existsSync(installed) && readFileSync(installed, 'utf8') === lock) return;
  run('npm', 'ci', '--no-audit', '--no-fund', '--loglevel', 'error');
  writeFileSync(installed, lock);
}
