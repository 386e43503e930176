import { ApplicationRef, inject, Injectable, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** Somebody has typed on real keys, on whatever device. */
const hasKeys = signal(false);

/**
 * Whether the keyboard lies on the screen, where it closes once nobody is in a box. Others type on in theirs, and expect
 * boxes to type in.
 */
export const isOnScreen = () => !hasKeys() && !!globalThis.matchMedia?.('(pointer: coarse)').matches;

/** Whether a key writes something. That for "لا" writes two letters. */
export const writes = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  !ctrlKey && !altKey && !metaKey && /^(.|\p{Script=Arabic}+)$/u.test(key);

/** What stands there now: a box that is drawn anew for whoever types keeps its name. */
export const newest = (box: Element | null) =>
  (box?.isConnected ? box : document.getElementById(box?.id ?? '')) as HTMLElement | null;

const TYPED_IN = 'textarea, input:not([type=checkbox], [type=radio])';
/** What reads from left to right in any language is a number, an address or a code: more letters would be another one. */
const WORDS = `:is(${TYPED_IN}):not([dir])`;

@Injectable({ providedIn: 'root' })
export class KeyboardService {
  private readonly app = inject(ApplicationRef);
  /** The text that was ended with Enter, which closes its box for the keyboard on the screen to go. */
  private ended?: HTMLInputElement;

  constructor() {
    document.addEventListener('keydown', (event) => isOnScreen() && this.notice(event), true);
    // whoever has been elsewhere since does not type on there
    document.addEventListener('focusin', () => (this.ended = undefined));
  }

  /** Hides the on-screen keyboard. */
  async hide(): Promise<void> {
    if (Capacitor.isNativePlatform()) {
      const { Keyboard } = await import('@capacitor/keyboard');
      await Keyboard.hide();
    } else if (isOnScreen()) (document.activeElement as HTMLElement | null)?.blur();
  }

  /**
   * A keyboard on the screen sends no Tab, and no letter while nobody is in a box. The first such key tells of a real one:
   * the boxes to type in are drawn before it does anything, and it does that in the one that takes the place of the former.
   */
  private notice(event: KeyboardEvent) {
    const place = document.activeElement!;
    const isBox = place.matches(TYPED_IN);
    if (event.key === 'Enter' && place.matches(WORDS)) this.ended = place as HTMLInputElement;
    const isLetter = !isBox && event.key !== ' ' && writes(event);
    if (!isLetter && event.key !== 'Tab') return;
    hasKeys.set(true);
    this.app.tick();
    if (isLetter && place === document.body) this.goOn();
    if (place.isConnected) return;
    const box = newest(place);
    box?.focus();
    if (box?.dispatchEvent(new KeyboardEvent('keydown', event)) === false) event.preventDefault();
  }

  /** Whoever types on behind Enter has not ended his text. */
  private goOn() {
    const { ended } = this;
    ended?.focus();
    if (ended && ended === document.activeElement) ended.value += ' ';
  }
}
