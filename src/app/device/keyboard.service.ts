import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class KeyboardService {
  /** Hides the on-screen keyboard. */
  async hide(): Promise<void> {
    if (!Capacitor.isNativePlatform()) return (document.activeElement as HTMLElement | null)?.blur();
    const { Keyboard } = await import('@capacitor/keyboard');
    await Keyboard.hide();
  }
}
