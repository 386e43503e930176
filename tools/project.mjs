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
