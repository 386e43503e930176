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
        // Web browsers allow this call only directly in a click handler. Nothing may be awaited before.
        await navigator.share(page);
      }
      return true;
    } catch (error) {
      if (isNative) return true;
      const isCancelledOrAlreadyOpen = /AbortError|InvalidStateError/.test((error as Error).name);
      return isCancelledOrAlreadyOpen;
    }
  }
}
