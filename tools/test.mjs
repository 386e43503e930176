// Builds the app for production and runs all checks: lint, format, types, unit tests, tests of the phone projects and
// end-to-end tests.
import { existsSync } from 'node:fs';
import { browserExecutables, findBrowserPath } from './browsers.mjs';
import { installPackages, run, runInParallel } from './project.mjs';

const browsers = Object.keys(browserExecutables);

installPackages();
installBrowsers();
await runInParallel(
  ['ng', 'build'],
  ['ng', 'build', '--configuration', 'production,gallery'],
  ['eslint', '.'],
  ['prettier', '--check', '.'],
  ['node', 'tools/typecheck.mjs'],
  ['ng', 'test', '--watch=false'],
  ['node', '--test', 'tools/start.test.mjs', 'tools/phone/project.test.mjs'],
);
// Repeats failed tests, because other programs may slow down the machine. Playwright reports these tests as flaky.
run('playwright', 'test', '--retries=2', ...browsers.map((browser) => `--project=${browser}`));

/** Installs missing browsers with apt-get if possible, otherwise with Playwright. */
function installBrowsers() {
  const getMissingBrowsers = () => browsers.filter((browser) => !findBrowserPath(browser));
  const canUseApt = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  if (canUseApt && getMissingBrowsers().length) {
    const debianPackages = getMissingBrowsers().map((browser) => browserExecutables[browser][0]);
    run(`apt-get update; apt-get install -y --no-install-recommends ${debianPackages.join(' ')}; true`);
  }
  const missingBrowsers = getMissingBrowsers();
  if (missingBrowsers.length) run('playwright', 'install', ...missingBrowsers);
}
