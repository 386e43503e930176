import { Injectable } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class ShareService {
  /** Opens the system's share sheet. A share that the user gives up is no failure. */
  async share(title: string, url: string): Promise<void> {
    const { Share } = await import('@capacitor/share');
    await Share.share({ title, dialogTitle: title, text: title, url }).catch(() => undefined);
  }
}
