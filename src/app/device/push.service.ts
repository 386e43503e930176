import { Injectable } from '@angular/core';
import type { FirebaseMessagingPlugin } from '@capacitor-firebase/messaging';
import { Capacitor, registerPlugin } from '@capacitor/core';
import { map, NEVER, Observable } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** The title, text and data of a push message in one object. */
export type PushMessage = Record<string, unknown>;

/** Receives push messages. They work only in the installed app. */
@Injectable({ providedIn: 'root' })
export class PushService {
  // Registers the plugin directly, because the import of its package would need the Firebase SDK for web browsers.
  private readonly messaging = Capacitor.isNativePlatform()
    ? registerPlugin<FirebaseMessagingPlugin>('FirebaseMessaging')
    : undefined;

  /** Emits the push messages that arrive while the app is open. */
  readonly messages: Observable<PushMessage> = this.messaging
    ? pluginEvents<{ notification: { title?: string; body?: string; data?: unknown } }>((next) =>
        this.messaging!.addListener('notificationReceived', next),
      ).pipe(map(({ notification: { title, body, data } }) => ({ title, body, ...(data as object) })))
    : NEVER;

  async hasPushPermission(): Promise<boolean> {
    return (await this.messaging?.checkPermissions())?.receive === 'granted';
  }

  async requestPushPermission(): Promise<void> {
    await this.messaging?.requestPermissions();
  }

  /** Subscribes to a push message topic now, and again after each change of the messaging token. */
  async subscribeToTopic(topic: string): Promise<void> {
    const subscribe = () => this.messaging?.subscribeToTopic({ topic }).catch(() => undefined);
    await this.messaging?.addListener('tokenReceived', subscribe);
    await subscribe();
  }

  /** Returns the token with which the push message service identifies this installation of the app. */
  async getMessagingToken(): Promise<string | undefined> {
    return (await this.messaging?.getToken())?.token;
  }
}
