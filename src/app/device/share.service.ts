import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class ShareService {
  /**
   * Opens the share dialog of the system. Resolves to false if the browser has none, and to true if the user cancels.
   */
  async share(title: string, url: string): Promise<boolean> {
    const page = { title, text: title, url };
    if (!Capacitor.isNativePlatform()) return shareInBrowser(page);
    const { Share } = await import('@capacitor/share');
    // The plugin also rejects when the user closes the share dialog, which is not an error.
    await Share.share(page).catch(() => undefined);
    return true;
  }
}

/**
 * Returns whether the share dialog has opened, also if the user has closed it without sharing. If not, the caller can copy
 * the URL instead. Must run before any "await", because browsers open the dialog only in a click handler.
 */
async function shareInBrowser(page: ShareData): Promise<boolean> {
  if (!('share' in navigator)) return false;
  try {
    await navigator.share(page);
    return true;
  } catch (error) {
    // All other errors mean that the browser cannot open the dialog.
    const { name } = error as Error;
    const hasUserClosedDialog = name === 'AbortError';
    const isDialogAlreadyOpen = name === 'InvalidStateError';
    return hasUserClosedDialog || isDialogAlreadyOpen;
  }
}
