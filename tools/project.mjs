// Installs the packages of the project and runs its tools with the Node version of the project.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { availableParallelism, totalmem } from 'node:os';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));
const packagesFolder = join(root, 'node_modules');
const node = join(packagesFolder, 'node/bin', process.platform === 'win32' ? 'node.exe' : 'node');

const lockFile = readFileSync(join(root, 'package-lock.json'), 'utf8');
const { packages } = JSON.parse(lockFile);
/** A copy of the lock file from the last installation. */
const installedLockFile = join(packagesFolder, '.installed-lock.json');

export const env = {
  ...process.env,
  PATH: join(packagesFolder, '.bin') + delimiter + process.env.PATH,
  NG_CLI_ANALYTICS: 'false',
};

/** Bytes of memory that a build or a browser with its local back office needs. */
const MEMORY_PER_TOOL = 1.5 * 1024 ** 3;
/** The memory in bytes. A container can have less than the machine. Without a limit, some systems report 0. */
const memory = Math.min(totalmem(), process.constrainedMemory() || Infinity);
/** How many tools or browsers can run at the same time without a lack of CPU cores or memory. */
export const maxParallelTools = Math.max(1, Math.min(availableParallelism(), Math.floor(memory / MEMORY_PER_TOOL)));

/**
 * Returns the program and arguments that start a tool of the project, or undefined if no package contains the tool.
 * The tool runs directly in Node, because on Windows a shell would end without ending the tool.
 */
export function getToolCommand(name, args) {
  if (name === 'node') return [node, args];
  const packagePaths = Object.keys(packages[''].devDependencies).map((packageName) => `node_modules/${packageName}`);
  const packagePath = packagePaths.find((path) => packages[path].bin?.[name]);
  if (!packagePath) return undefined;
  const script = join(root, packagePath, packages[packagePath].bin[name]);
  return [node, [script, ...args]];
}

/** Runs a tool of the project or a shell command. If it fails, this process ends with the same exit code. */
export function run(name, ...args) {
  console.log(`\n> ${[name, ...args].join(' ')}`);
  const toolCommand = getToolCommand(name, args);
  const [program, programArgs] = toolCommand ?? [name, []];
  const isShellCommand = !toolCommand;
  const { status, error } = spawnSync(program, programArgs, {
    cwd: root,
    env,
    stdio: 'inherit',
    shell: isShellCommand,
  });
  if (error) console.error(error.message);
  if (status !== 0) process.exit(status ?? 1);
}

/**
 * Runs as many tools at the same time as the machine can, and prints the output of each one when it ends. The first
 * failure ends this process.
 */
export async function runInParallel(...tools) {
  const processes = [];
  const runTool = ([name, ...args]) =>
    new Promise((resolve) => {
      const title = `> ${[name, ...args].join(' ')}\n`;
      process.stdout.write(title);
      const output = ['\n', title];
      const child = spawn(...getToolCommand(name, args), { cwd: root, env, stdio: ['ignore', 'pipe', 'pipe'] });
      processes.push(child);
      child.stdout.on('data', (chunk) => output.push(chunk));
      child.stderr.on('data', (chunk) => output.push(chunk));
      child.on('error', (error) => output.push(`${error.message}\n`));
      child.on('close', (status) => {
        for (const chunk of output) process.stdout.write(chunk);
        if (status === 0) return resolve();
        for (const other of processes) other.kill();
        process.exit(status ?? 1);
      });
    });
  const waitingTools = tools.values();
  const runWaitingTools = async () => {
    // All loops share this iterator, so each tool runs only once.
    for (const tool of waitingTools) await runTool(tool);
  };
  await Promise.all(Array.from({ length: maxParallelTools }, runWaitingTools));
}

/** Starts a tool as a server. The server ends when this process ends, even after a crash. */
export function startServer(name, args, variables = {}) {
  const [program, programArgs] = getToolCommand(name, args);
  const exitOnDisconnect = '--import=data:text/javascript,process.on("disconnect",process.exit)';
  const stdio = ['inherit', 'inherit', 'inherit', 'ipc'];
  return spawn(program, [exitOnDisconnect, ...programArgs], { cwd: root, env: { ...env, ...variables }, stdio });
}

/** Installs the packages of the project if the lock file has changed since the last installation. */
export function installPackages() {
  const isInstalled = existsSync(installedLockFile) && readFileSync(installedLockFile, 'utf8') === lockFile;
  if (isInstalled) return;
  if (process.platform === 'win32') moveRunningNode();
  run('npm ci --no-audit --no-fund --loglevel error');
  writeFileSync(installedLockFile, lockFile);
}

/** Moves the Node version of the project, which may run this script. Windows cannot delete a running program. */
function moveRunningNode() {
  const windowsNode = join(packagesFolder, `node/node_modules/node-win-${process.arch}/bin/node.exe`);
  const paths = [node, windowsNode].filter((path) => existsSync(path));
  mkdirSync(join(root, '.angular'), { recursive: true });
  paths.forEach((path, index) => renameSync(path, join(root, `.angular/old-node-${index}.exe`)));
}
