import { hasOnScreenKeyboard } from '../device/keyboard.service';

const CHECKABLE_TYPES = ['checkbox', 'radio'];

/**
 * Prevents that Enter in an input submits a long form, which may still have empty fields. Closes the on-screen keyboard
 * instead. Returns whether the event came from an input.
 */
export function preventSubmitOnEnter(event: Event): boolean {
  const input = event.target as HTMLInputElement;
  if (input.localName !== 'input') return false;
  event.preventDefault();
  const isTextInput = !CHECKABLE_TYPES.includes(input.type);
  if (isTextInput && hasOnScreenKeyboard()) input.blur();
  return true;
}
