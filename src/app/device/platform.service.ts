import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Platform } from '@ionic/angular/platform';
import { Subscription } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** Handles the back button, or calls `next` to run the next handler. */
type BackButtonHandler = (next: () => void) => void;

/** Detects the operating system, handles the back button, and reports when the app returns to the foreground. */
@Injectable({ providedIn: 'root' })
export class PlatformService {
  private readonly platform = inject(Platform);

  /** Emits when the app returns to the foreground. */
  readonly resumeEvents = pluginEvents(async (next) =>
    (await import('@capacitor/app')).App.addListener('resume', next),
  );

  /** Whether the device runs Android. This includes web browsers on Android. */
  isAndroid(): boolean {
    return this.platform.is('android');
  }

  isIOS(): boolean {
    return this.platform.is('ios');
  }

  async waitUntilPlatformIsReady(): Promise<void> {
    await this.platform.ready();
  }

  /**
   * Registers a handler for the back button until the subscription ends. The handler with the highest priority runs
   * first, and can call `next` to run the next one.
   */
  registerBackButtonHandler(priority: number, handler: BackButtonHandler): Subscription {
    return this.platform.backButton.subscribeWithPriority(priority, handler);
  }

  async exitApp(): Promise<void> {
    if (!Capacitor.isNativePlatform()) return window.close();
    const { App } = await import('@capacitor/app');
    await App.exitApp();
  }
}
