import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/**
 * Whether the keyboard lies on the screen, where it closes once nobody is in a box. Others type on in theirs, and expect
 * boxes to type in.
 */
export const isOnScreen = () => !!globalThis.matchMedia?.('(pointer: coarse)').matches;

@Injectable({ providedIn: 'root' })
export class KeyboardService {
  /** Hides the on-screen keyboard. */
  async hide(): Promise<void> {
    if (Capacitor.isNativePlatform()) {
      const { Keyboard } = await import('@capacitor/keyboard');
      await Keyboard.hide();
    } else if (isOnScreen()) (document.activeElement as HTMLElement | null)?.blur();
  }
}
