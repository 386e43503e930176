// Builds the app for production and runs every check: lint, types, unit tests, the projects for
// phones, and the roads through the app.
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { env, install, run, runTogether } from './project.mjs';

install();
provideBrowser();
await runTogether(
  ['ng', 'build'],
  ['ng', 'build', '--configuration', 'production,gallery'],
  ['eslint', '.'],
  ['node', 'tools/typecheck.mjs'],
  ['ng', 'test', '--watch=false'],
  ['node', '--test', 'tools/phone/project.test.mjs'],
);
run('playwright', 'test');

/** The browser tests take Chromium from CHROMIUM_PATH or the PATH; where there is none, it is installed. */
function provideBrowser() {
  const found = () =>
    [process.env.CHROMIUM_PATH, ...['chromium', 'chromium-browser', 'google-chrome'].map(which)].find(
      (path) => path && existsSync(path),
    );
  if (!found() && process.getuid?.() === 0 && which('apt-get')) {
    run('apt-get', 'update');
    run('apt-get', 'install', '-y', '--no-install-recommends', 'chromium');
  }
  const chromium = found();
  if (chromium) env.CHROMIUM_PATH = chromium;
  else run('playwright', 'install', 'chromium');
}

function which(command) {
  return spawnSync('sh', ['-c', `command -v ${command}`], { encoding: 'utf8' }).stdout.trim();
}
