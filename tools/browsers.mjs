// Finds the browsers for the end-to-end tests.
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The names of the executables of each browser. The first one is also the name of the Debian package. */
export const browserExecutables = {
  chromium: ['chromium', 'chromium-browser', 'google-chrome'],
  firefox: ['firefox-esr'],
};

/** Returns the path in CHROMIUM_PATH or FIREFOX_PATH, or the path of an installed browser. Returns undefined if there is none. */
export function findBrowserPath(browser) {
  const configuredPath = process.env[`${browser.toUpperCase()}_PATH`];
  if (configuredPath !== undefined) return configuredPath;
  const folders = (process.env.PATH ?? '').split(delimiter);
  const possiblePaths = folders.flatMap((folder) => browserExecutables[browser].map((name) => join(folder, name)));
  return possiblePaths.find((path) => existsSync(path));
}
