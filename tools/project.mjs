// What `npm start` and `npm test` share: installing what is missing, and running tools with the project's own Node.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));
const modules = join(root, 'node_modules');
const installed = join(modules, '.installed-lock.json');
const lock = readFileSync(join(root, 'package-lock.json'), 'utf8');
const { packages } = JSON.parse(lock);
const node = join(modules, 'node/bin', process.platform === 'win32' ? 'node.exe' : 'node');

export const env = {
  ...process.env,
  PATH: join(modules, '.bin') + delimiter + process.env.PATH,
  NG_CLI_ANALYTICS: 'false',
};

/**
 * How a tool of the project starts on every system: as the script that it is, with the project's own Node. By its name
 * Windows finds it in a shell only, and when that is ended, the tool goes on.
 */
export function tool(name, args) {
  if (name === 'node') return [node, args];
  const tools = Object.keys(packages[''].devDependencies).map((one) => `node_modules/${one}`);
  const folder = tools.find((one) => packages[one].bin?.[name]);
  return folder && [node, [join(root, folder, packages[folder].bin[name]), ...args]];
}

/** Runs a tool, or a line for the shell, to its end; a failure ends the whole run with its exit code. */
export function run(name, ...args) {
  console.log(`\n> ${[name, ...args].join(' ')}`);
  const [program, given = []] = tool(name, args) ?? [name];
  const { status, error } = spawnSync(program, given, { cwd: root, env, stdio: 'inherit', shell: program === name });
  if (error) console.error(error.message);
  if (status !== 0) process.exit(status ?? 1);
}

/** Runs tools side by side, and shows what each has said when it has ended. The first failure ends the whole run. */
export async function runTogether(...tools) {
  const running = [];
  const finish = ([name, ...args]) =>
    new Promise((done) => {
      const child = spawn(...tool(name, args), { cwd: root, env, stdio: ['ignore', 'pipe', 'pipe'] });
      running.push(child);
      const title = `> ${[name, ...args].join(' ')}\n`;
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
  await Promise.all(tools.map(finish));
}

/** Starts a server that ends with this process, however that ends. */
export function start(name, args, more = {}) {
  const [program, given] = tool(name, args);
  const ending = '--import=data:text/javascript,process.on("disconnect",process.exit)';
  const stdio = ['inherit', 'inherit', 'inherit', 'ipc'];
  return spawn(program, [ending, ...given], { cwd: root, env: { ...env, ...more }, stdio });
}

/** Installs the packages of the lock file, unless they are there. */
export function install() {
  if (existsSync(installed) && readFileSync(installed, 'utf8') === lock) return;
  // Windows deletes no program that runs, such as the Node that runs this, but lets it move
  if (process.platform === 'win32') {
    const links = [node, join(modules, `node/node_modules/node-win-${process.arch}/bin/node.exe`)].filter(existsSync);
    mkdirSync(join(root, '.angular'), { recursive: true });
    links.forEach((path, place) => renameSync(path, join(root, `.angular/old-node-${place}.exe`)));
  }
  run('npm ci --no-audit --no-fund --loglevel error');
  writeFileSync(installed, lock);
}
