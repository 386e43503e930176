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
export function findCurrentInput(input: Element | null): HTMLElement | null {
  if (input?.isConnected) return input as HTMLElement;
  return document.getElementById(input?.id ?? '');
}

const TEXT_INPUTS = 'textarea, input:not([type=checkbox], [type=radio])';
/** What reads from left to right in any language is a number, an address or a code: more letters would be another one. */
const PROSE_INPUTS = `:is(${TEXT_INPUTS}):not([dir])`;

@Injectable({ providedIn: 'root' })
export class KeyboardService {
  private readonly app = inject(ApplicationRef);
  /** The text that was ended with Enter, which closes its box for the keyboard on the screen to go. */
  private lastSubmitted?: HTMLInputElement;

  constructor() {
    const onKeydown = (event: KeyboardEvent) => {
      if (hasOnScreenKeyboard()) this.detectHardwareKeyboard(event);
    };
    document.addEventListener('keydown', onKeydown, true);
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
   * Detects a hardware keyboard by the first Tab key or the first character outside of a text input, because an on-screen
   * keyboard sends neither. The app then renders other inputs, which must receive this key event.
   */
  private detectHardwareKeyboard(event: KeyboardEvent) {
    const focused = document.activeElement!;
    if (event.key === 'Enter' && focused.matches(PROSE_INPUTS)) this.lastSubmitted = focused as HTMLInputElement;
    const isCharacterOutsideInput = !focused.matches(TEXT_INPUTS) && event.key !== ' ' && typesCharacter(event);
    const isFromHardwareKeyboard = isCharacterOutsideInput || event.key === 'Tab';
    if (!isFromHardwareKeyboard) return;

    hasHardwareKeyboard.set(true);
    this.app.tick();
    if (isCharacterOutsideInput && focused === document.body) this.continueTyping();
    if (!focused.isConnected) this.repeatKeydown(event, focused);
  }

  /** Focuses the input that replaces a removed one, and dispatches the key event there again. */
  private repeatKeydown(event: KeyboardEvent, removedInput: Element) {
    const replacement = findCurrentInput(removedInput);
    if (!replacement) return;
    replacement.focus();
    const isDefaultPrevented = !replacement.dispatchEvent(new KeyboardEvent('keydown', event));
    if (isDefaultPrevented) event.preventDefault();
  }

  /** Whoever types on behind Enter has not ended his text. */
  private continueTyping() {
    const input = this.lastSubmitted;
    if (!input) return;
    input.focus();
    const isFocused = input === document.activeElement;
    if (isFocused) input.value += ' ';
  }
}
