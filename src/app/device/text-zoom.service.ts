import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** Reads the text size from the phone settings, and sets the text size of the app. Both are in percent. */
@Injectable({ providedIn: 'root' })
export class TextZoomService {
  async getTextSize(): Promise<number> {
    if (!Capacitor.isNativePlatform()) return 100;
    const { TextZoom } = await import('@capacitor/text-zoom');
    return Math.round((await TextZoom.getPreferred()).value * 100);
  }

  async setTextSize(percent: number): Promise<void> {
    if (!Capacitor.isNativePlatform()) return;
    const { TextZoom } = await import('@capacitor/text-zoom');
    await TextZoom.set({ value: percent / 100 });
  }
}
