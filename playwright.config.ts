import { defineConfig, webkit } from '@playwright/test';
import { existsSync } from 'node:fs';
import { findBrowserPath } from './tools/browsers.mjs';
import { maxParallelTools } from './tools/project.mjs';

/**
 * Chromium features that the tests disable. The features of the address bar would need as much CPU time as the app.
 * This list replaces the default list of Playwright, so it repeats the entries that matter for this app.
 */
const disabledFeatures = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'SpareRendererForSitePerProcess',
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsUpgrades',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PreconnectToSearch',
  'SuppressFullscreenFromUnfocusedView',
  'ThirdPartyStoragePartitioning',
];

const firefoxPath = findBrowserPath('firefox');

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  workers: maxParallelTools,
  reporter: 'list',
  // Long enough for a busy machine.
  timeout: 90_000,
  expect: { timeout: 15_000 },
  use: {
    locale: 'ar',
    actionTimeout: 30_000,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    trace: 'on-first-retry',
  },
  projects: [
    {
      name: 'chromium',
      use: {
        launchOptions: {
          executablePath: findBrowserPath('chromium'),
          args: [`--disable-features=${disabledFeatures}`],
        },
      },
    },
    {
      name: 'firefox',
      // Firefox runs only the tests of features that depend on the browser: form fields, the history, submitting and
      // loading chunks. The expression matches file names and titles.
      grep: /fields\.spec|desktop\.spec|\brequest-lifecycle\.spec|navigating back shows each visited page|if the chunk of|new-version\.spec/,
      use: {
        browserName: 'firefox',
        ...(firefoxPath && { channel: 'moz-firefox', launchOptions: { executablePath: firefoxPath } }),
      },
    },
    // Only if Playwright's build of WebKit is installed.
    ...(existsSync(webkit.executablePath()) ? [{ name: 'webkit', use: { browserName: 'webkit' as const } }] : []),
  ],
});
