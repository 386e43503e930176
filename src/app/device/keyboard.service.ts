import { ApplicationRef, inject, Injectable, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** Whether the user has typed on a hardware keyboard since the app started. */
const hasHardwareKeyboard = signal(false);

/**
 * Whether the device has a touchscreen and the user has not typed on a hardware keyboard yet. Date and select fields
 * then open a modal.
 */
export const hasOnScreenKeyboard = () =>
  !hasHardwareKeyboard() && !!globalThis.matchMedia?.('(pointer: coarse)').matches;

/** Whether a key types a character. The Arabic key "لا" types two letters at once. */
export const typesCharacter = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  !ctrlKey && !altKey && !metaKey && /^(.|\p{Script=Arabic}+)$/u.test(key);

/**
 * Returns the input itself if it is still in the document. Otherwise returns the new element with the same ID, which
 * the form has rendered instead.
 */
export function findRerenderedInput(input: Element | null): HTMLElement | null {
  if (input?.isConnected) return input as HTMLElement;
  return document.getElementById(input?.id ?? '');
}

const TEXT_INPUTS = 'textarea, input:not([type=checkbox], [type=radio])';
/** Matches inputs for normal text. Inputs with a fixed text direction contain numbers, URLs or codes. */
const PROSE_INPUTS = `:is(${TEXT_INPUTS}):not([dir])`;

@Injectable({ providedIn: 'root' })
export class KeyboardService {
  private readonly app = inject(ApplicationRef);
  /** The input in which the user has just pressed Enter, which closes the on-screen keyboard. */
  private inputLeftWithEnter?: HTMLInputElement;

  constructor() {
    const onKeydown = (event: KeyboardEvent) => {
      if (!hasOnScreenKeyboard()) return;
      this.rememberInputOnEnter(event);
      this.detectHardwareKeyboard(event);
    };
    document.addEventListener('keydown', onKeydown, true);
    document.addEventListener('focusin', () => (this.inputLeftWithEnter = undefined));
  }

  async hideOnScreenKeyboard(): Promise<void> {
    if (Capacitor.isNativePlatform()) {
      const { Keyboard } = await import('@capacitor/keyboard');
      await Keyboard.hide();
    } else if (hasOnScreenKeyboard()) (document.activeElement as HTMLElement | null)?.blur();
  }

  private rememberInputOnEnter({ key }: KeyboardEvent) {
    const focused = document.activeElement!;
    if (key === 'Enter' && focused.matches(PROSE_INPUTS)) this.inputLeftWithEnter = focused as HTMLInputElement;
  }

  /**
   * Detects the first key event of a hardware keyboard. The focused field then changes from a button to an input, which
   * must receive this event.
   */
  private detectHardwareKeyboard(event: KeyboardEvent) {
    const focusedElement = document.activeElement!;
    // An on-screen keyboard has no Tab key, and types characters only into text inputs.
    const isOutsideTextInput = !focusedElement.matches(TEXT_INPUTS);
    const isCharacterOutsideInput = isOutsideTextInput && event.key !== ' ' && typesCharacter(event);
    const isFromHardwareKeyboard = isCharacterOutsideInput || event.key === 'Tab';
    if (!isFromHardwareKeyboard) return;

    hasHardwareKeyboard.set(true);
    this.app.tick();
    if (isCharacterOutsideInput && focusedElement === document.body) this.refocusInputAfterEnter();
    if (!focusedElement.isConnected) this.redispatchKeydownInNewInput(event, focusedElement);
  }

  /** Focuses the input that has replaced a removed element, and dispatches the key event there again. */
  private redispatchKeydownInNewInput(event: KeyboardEvent, removedInput: Element) {
    const replacement = findRerenderedInput(removedInput);
    if (!replacement) return;
    replacement.focus();
    const isDefaultPrevented = !replacement.dispatchEvent(new KeyboardEvent('keydown', event));
    if (isDefaultPrevented) event.preventDefault();
  }

  /** Focuses the input again if the user continues to type after the Enter key. */
  private refocusInputAfterEnter() {
    const input = this.inputLeftWithEnter;
    if (!input) return;
    input.focus();
    // Adds a space between the words before and after the Enter key.
    const isFocused = input === document.activeElement;
    if (isFocused) input.value += ' ';
  }
}
