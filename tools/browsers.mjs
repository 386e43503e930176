// The browsers that walk the roads through the app, as the machine has them.
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Their names; the first one is also that of Debian's package. */
export const browsers = {
  chromium: ['chromium', 'chromium-browser', 'google-chrome'],
  firefox: ['firefox-esr'],
};

/** Where a browser is: as CHROMIUM_PATH or FIREFOX_PATH tells, or in the PATH. */
export const pathOf = (browser) =>
  process.env[`${browser.toUpperCase()}_PATH`] ??
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => browsers[browser].map((name) => join(folder, name)))
    .find((path) => existsSync(path));
