import { defineConfig, webkit } from '@playwright/test';
import { existsSync } from 'node:fs';
import { findBrowserPath } from './tools/browsers.mjs';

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

const firefox = findBrowserPath('firefox');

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
    hasTouch: true,
    trace: 'on-first-retry',
  },
  projects: [
    {
      name: 'chromium',
      use: { launchOptions: { executablePath: findBrowserPath('chromium'), args: [`--disable-features=${idle}`] } },
    },
    {
      name: 'firefox',
      // every kind of field with a finger and at a desk, tabs, the way back, requests that are sent, and files that are lost or replaced
      grep: /fields\.spec|desktop\.spec|\brequest-lifecycle\.spec|every step back|file cannot be fetched|new-version\.spec/,
      use: {
        browserName: 'firefox',
        ...(firefox && { channel: 'moz-firefox', launchOptions: { executablePath: firefox } }),
      },
    },
    // where the test tool's own one is installed
    ...(existsSync(webkit.executablePath()) ? [{ name: 'webkit', use: { browserName: 'webkit' as const } }] : []),
  ],
});
