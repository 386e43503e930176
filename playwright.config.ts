import { defineConfig } from '@playwright/test';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** A Chromium of the machine; without one the test tool uses its own. */
const chromium =
  process.env['CHROMIUM_PATH'] ??
  (process.env['PATH'] ?? '')
    .split(delimiter)
    .flatMap((folder) => ['chromium', 'chromium-browser', 'google-chrome'].map((name) => join(folder, name)))
    .find((path) => existsSync(path));

/**
 * What Chromium does for an address bar that nobody sees costs as much as the app. The list takes the place of the test
 * tool's own, so it ends with what that one has for a page like ours.
 */
const idle = [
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

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  retries: process.env['CI'] ? 2 : 0,
  workers: '100%',
  reporter: 'list',
  // generous, for a machine that does other things at the same time
  timeout: 90_000,
  expect: { timeout: 15_000 },
  use: {
    locale: 'ar',
    actionTimeout: 30_000,
    viewport: { width: 390, height: 844 },
    launchOptions: { executablePath: chromium, args: [`--disable-features=${idle}`] },
    trace: 'on-first-retry',
  },
});
