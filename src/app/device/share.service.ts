import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class ShareService {
  /** Opens the system's share sheet, and tells whether there is one. A share that the user gives up is no failure. */
  async share(title: string, url: string): Promise<boolean> {
    const page = { title, text: title, url };
    const isNative = Capacitor.isNativePlatform();
    try {
      if (isNative) {
        const { Share } = await import('@capacitor/share');
        await Share.share(page);
      } else {
        // Browsers allow this call only directly in the click event. Nothing may be awaited before.
        await navigator.share(page);
      }
      return true;
    } catch (error) {
      const isCancelledOrAlreadyOpen = /AbortError|InvalidStateError/.test((error as Error).name);
      return isNative || isCancelledOrAlreadyOpen;
    }
  }
}
