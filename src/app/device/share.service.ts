import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class ShareService {
  /** Opens the system's share sheet, and tells whether there is one. A share that the user gives up is no failure. */
  async share(title: string, url: string): Promise<boolean> {
    const page = { title, text: title, url };
    try {
      // a browser lets a page share in the tap itself, not when a file has come
      if (!Capacitor.isNativePlatform()) await navigator.share(page);
      else await (await import('@capacitor/share')).Share.share(page);
      return true;
    } catch (error) {
      // given up, or still open since the last tap
      return Capacitor.isNativePlatform() || /AbortError|InvalidStateError/.test((error as Error).name);
    }
  }
}
