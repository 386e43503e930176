import { ApplicationRef, inject, Injectable, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** Somebody has typed on real keys, on whatever device. */
const hasHardwareKeyboard = signal(false);

/**
 * Whether the keyboard lies on the screen, where it closes once nobody is in a box. Others type on in theirs, and expect
 * boxes to type in.
 */
export const hasOnScreenKeyboard = () =>
  !hasHardwareKeyboard() && !!globalThis.matchMedia?.('(pointer: coarse)').matches;

/** Whether a key writes something. That for "لا" writes two letters. */
export const typesCharacter = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  !ctrlKey && !altKey && !metaKey && /^(.|\p{Script=Arabic}+)$/u.test(key);

/** What stands there now: a box that is drawn anew for whoever types keeps its name. */
export const findCurrentInput = (input: Element | null) =>
  (input?.isConnected ? input : document.getElementById(input?.id ?? '')) as HTMLElement | null;

const TEXT_INPUTS = 'textarea, input:not([type=checkbox], [type=radio])';
/** What reads from left to right in any language is a number, an address or a code: more letters would be another one. */
const PROSE_INPUTS = `:is(${TEXT_INPUTS}):not([dir])`;

@Injectable({ providedIn: 'root' })
export class KeyboardService {
  private readonly app = inject(ApplicationRef);
  /** The text that was ended with Enter, which closes its box for the keyboard on the screen to go. */
  private lastSubmitted?: HTMLInputElement;

  constructor() {
    document.addEventListener('keydown', (event) => hasOnScreenKeyboard() && this.onKeydown(event), true);
    // whoever has been elsewhere since does not type on there
    document.addEventListener('focusin', () => (this.lastSubmitted = undefined));
  }

  /** Hides the on-screen keyboard. */
  async hide(): Promise<void> {
    if (Capacitor.isNativePlatform()) {
      const { Keyboard } = await import('@capacitor/keyboard');
      await Keyboard.hide();
    } else if (hasOnScreenKeyboard()) (document.activeElement as HTMLElement | null)?.blur();
  }

  /**
   * A keyboard on the screen sends no Tab, and no letter while nobody is in a box. The first such key tells of a real one:
   * the boxes to type in are drawn before it does anything, and it does that in the one that takes the place of the former.
   */
  private onKeydown(event: KeyboardEvent) {
    const focused = document.activeElement!;
    const isTextInput = focused.matches(TEXT_INPUTS);
    if (event.key === 'Enter' && focused.matches(PROSE_INPUTS)) this.lastSubmitted = focused as HTMLInputElement;
    const isCharacter = !isTextInput && event.key !== ' ' && typesCharacter(event);
    if (!isCharacter && event.key !== 'Tab') return;
    hasHardwareKeyboard.set(true);
    this.app.tick();
    if (isCharacter && focused === document.body) this.continueTyping();
    if (focused.isConnected) return;
    const replacement = findCurrentInput(focused);
    replacement?.focus();
    if (replacement?.dispatchEvent(new KeyboardEvent('keydown', event)) === false) event.preventDefault();
  }

  /** Whoever types on behind Enter has not ended his text. */
  private continueTyping() {
    const { lastSubmitted: input } = this;
    input?.focus();
    if (input && input === document.activeElement) input.value += ' ';
  }
}
