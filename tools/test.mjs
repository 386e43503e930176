// Builds the app for production and runs every check: lint, format, types, unit tests, the projects for
// phones, and the roads through the app.
import { existsSync } from 'node:fs';
import { browsers, pathOf } from './browsers.mjs';
import { install, run, runTogether } from './project.mjs';

install();
provideBrowsers();
await runTogether(
  ['ng', 'build'],
  ['ng', 'build', '--configuration', 'production,gallery'],
  ['eslint', '.'],
  ['prettier', '--check', '.'],
  ['node', 'tools/typecheck.mjs'],
  ['ng', 'test', '--watch=false'],
  ['node', '--test', 'tools/start.test.mjs', 'tools/phone/project.test.mjs'],
);
run('playwright', 'test', ...Object.keys(browsers).map((browser) => `--project=${browser}`));

/** Installs the browsers that are missing: as packages of the system, or where it has none, as the test tool's own. */
function provideBrowsers() {
  const missing = () => Object.keys(browsers).filter((browser) => !pathOf(browser));
  if (missing().length && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    const packages = missing().map((browser) => browsers[browser][0]);
    run(`apt-get update; apt-get install -y --no-install-recommends ${packages.join(' ')}; true`);
  }
  if (missing().length) run('playwright', 'install', ...missing());
}
