import { Injectable } from '@angular/core';
import type { FirebaseMessagingPlugin } from '@capacitor-firebase/messaging';
import { Capacitor, registerPlugin } from '@capacitor/core';
import { map, NEVER, Observable } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** A message as it was sent: its title, its text and its further values. */
export type PushMessage = Record<string, unknown>;

/** Push messages, which reach only the installed app. */
@Injectable({ providedIn: 'root' })
export class PushService {
  // the package's own entry needs the messaging kit for browsers, which the app does without
  private readonly messaging = Capacitor.isNativePlatform()
    ? registerPlugin<FirebaseMessagingPlugin>('FirebaseMessaging')
    : undefined;

  /** The messages that arrive while the app is in use. */
  readonly messages: Observable<PushMessage> = this.messaging
    ? pluginEvents<{ notification: { title?: string; body?: string; data?: unknown } }>((next) =>
        this.messaging!.addListener('notificationReceived', next),
      ).pipe(map(({ notification: { title, body, data } }) => ({ title, body, ...(data as object) })))
    : NEVER;

  async hasPermission(): Promise<boolean> {
    return (await this.messaging?.checkPermissions())?.receive === 'granted';
  }

  async requestPermission(): Promise<void> {
    await this.messaging?.requestPermissions();
  }

  /** Joins a topic, and again under each new name: an iPhone may have none yet when the app starts. */
  async subscribeToTopic(topic: string): Promise<void> {
    const subscribe = () => this.messaging?.subscribeToTopic({ topic }).catch(() => undefined);
    await this.messaging?.addListener('tokenReceived', subscribe);
    await subscribe();
  }

  /** The name under which the messaging service knows this installation. */
  async getToken(): Promise<string | undefined> {
    return (await this.messaging?.getToken())?.token;
  }
}
