import { DOCUMENT, inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Platform } from '@ionic/angular/platform';
import { Subscription } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** Handles the back button, or calls `next` to run the next handler. */
type BackButtonHandler = (next: () => void) => void;

/** The phone and the life of the app on it. */
@Injectable({ providedIn: 'root' })
export class PlatformService {
  private readonly platform = inject(Platform);
  private readonly document = inject(DOCUMENT);

  /** The app comes back to the foreground. */
  readonly resume = pluginEvents(async (next) => (await import('@capacitor/app')).App.addListener('resume', next));

  /** A browser that presents itself as a phone counts as one. */
  isAndroid(): boolean {
    return this.platform.is('android');
  }

  isIOS(): boolean {
    return this.platform.is('ios');
  }

  async ready(): Promise<void> {
    await this.platform.ready();
  }

  /**
   * Handles the back button until the subscription ends. Of several handlers the one of the highest priority runs,
   * and of several with that priority the one registered last. It may pass the press on to the next one.
   */
  onBackButton(priority: number, handler: BackButtonHandler): Subscription {
    return this.platform.backButton.subscribeWithPriority(priority, handler);
  }

  /** Does what the back button would do for a dialog, a menu, a send or a begun form; answers false when there is none. */
  runBackButtonHandlers(): boolean {
    const handlers = this.getBackButtonHandlers();
    let isHandled = true;
    const runNextHandler = () => {
      const handler = handlers.shift();
      if (handler) handler(runNextHandler);
      else isHandled = false;
    };
    runNextHandler();
    return isHandled;
  }

  /** Returns the back button handlers with a positive priority. The highest priority and the latest handler come first. */
  private getBackButtonHandlers(): BackButtonHandler[] {
    const handlers: { priority: number; handler: BackButtonHandler }[] = [];
    const register = (priority: number, handler: BackButtonHandler) => {
      if (priority > 0) handlers.unshift({ priority, handler });
    };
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
