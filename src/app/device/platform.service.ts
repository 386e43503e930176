import { DOCUMENT, inject, Injectable } from '@angular/core';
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
  private readonly document = inject(DOCUMENT);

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

  /** Runs the back button handlers, for example to close a dialog. Returns false if no handler has done anything. */
  runBackButtonHandlers(): boolean {
    const handlers = this.getBackButtonHandlers();
    let isHandled = true;
    // A handler that has nothing to do calls the next handler.
    const runNextHandler = () => {
      const handler = handlers.shift();
      if (handler) handler(runNextHandler);
      else isHandled = false;
    };
    runNextHandler();
    return isHandled;
  }

  /** Returns the back button handlers of Ionic and the app, sorted by priority. */
  private getBackButtonHandlers(): BackButtonHandler[] {
    const handlers: { priority: number; handler: BackButtonHandler }[] = [];
    // Of several handlers with the same priority, the latest one comes first.
    const register = (priority: number, handler: BackButtonHandler) => {
      if (priority > 0) handlers.unshift({ priority, handler });
    };
    // Ionic components with a back button handler listen for this event and call `register`.
    this.document.dispatchEvent(new CustomEvent('ionBackButton', { detail: { register } }));
    handlers.sort((one, other) => other.priority - one.priority);
    return handlers.map(({ handler }) => handler);
  }

  async exitApp(): Promise<void> {
    if (!Capacitor.isNativePlatform()) return window.close();
    const { App } = await import('@capacitor/app');
    await App.exitApp();
  }
}
