import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class ShareService {
  /** Opens the system's share sheet. A share that the user gives up is no failure. */
  async share(title: string, url: string): Promise<void> {
    const page = { title, text: title, url };
    try {
      // a browser lets a page share in the tap itself, not when a file has come
      if (!Capacitor.isNativePlatform()) return await navigator.share(page);
      const { Share } = await import('@capacitor/share');
      await Share.share(page);
    } catch {
      // given up
    }
  }
}
