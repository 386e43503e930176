/*
 * Checks that sharing in the installed app still resolves to true when the native call fails with
 * no error value at all.
 */
import { Capacitor } from '@capacitor/core';
import { ShareService } from './share.service';

it('ShareService resolves to true on a phone even if the plugin rejects without an error object', async () => {
  // The header makes Capacitor treat the plugin as native, so its `share` call ends in the
  // `nativePromise` below.
  Object.assign(Capacitor, {
    PluginHeaders: [{ name: 'Share', methods: [{ name: 'share', rtype: 'promise' }] }],
    nativePromise: () => Promise.reject(undefined),
  });
  // Importing the plugin replaces the platform, so the mock must come afterwards.
  await import('@capacitor/share');
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
  expect(await new ShareService().share('Title', 'https://example.org')).toBe(true);
  vi.restoreAllMocks();
});
