import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class ShareService {
  /**
   * Opens the share dialog of the system. Resolves to false if the browser has none, and to true if the user cancels.
   */
  async share(title: string, url: string): Promise<boolean> {
    const page = { title, text: title, url };
    const isNative = Capacitor.isNativePlatform();
    try {
      if (isNative) {
        const { Share } = await import('@capacitor/share');
        await Share.share(page);
      } else {
        // Must run before any "await", because web browsers allow this call only directly in a click handler.
        await navigator.share(page);
      }
      return true;
    } catch (error) {
      // The plugin also rejects when the user closes the share dialog, which is not an error.
      if (isNative) return true;
      const isCancelled = (error as Error).name === 'AbortError';
      const isAlreadyOpen = (error as Error).name === 'InvalidStateError';
      return isCancelled || isAlreadyOpen;
    }
  }
}
