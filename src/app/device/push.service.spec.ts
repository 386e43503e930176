/*
 * Simulates the native Capacitor bridge to check that a topic subscription which fails at first is
 * repeated once the token arrives.
 */
import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { PushService } from './push.service';

it('PushService subscribes to a topic again when the phone receives its messaging token', async () => {
  let named!: () => void;
  const join = vi.fn().mockRejectedValueOnce(new Error('no name yet')).mockResolvedValue(undefined);
  Object.assign(Capacitor, {
    PluginHeaders: [
      {
        name: 'FirebaseMessaging',
        methods: [
          { name: 'subscribeToTopic', rtype: 'promise' },
          { name: 'addListener', rtype: 'callback' },
        ],
      },
    ],
    // Methods declared with the type `promise` arrive here, and `callback` methods below, where
    // the token listener is kept for the test to call.
    nativePromise: (_plugin: string, _method: string, options: unknown) => join(options),
    nativeCallback: (_plugin: string, _method: string, { eventName }: { eventName: string }, callback: () => void) =>
      eventName === 'tokenReceived' && (named = callback),
  });
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);

  await TestBed.inject(PushService).subscribeToTopic('all');
  named();
  // Waits because the second subscription may run asynchronously after the event.
  await vi.waitFor(() => expect(join.mock.calls).toEqual([[{ topic: 'all' }], [{ topic: 'all' }]]));
  vi.restoreAllMocks();
});
