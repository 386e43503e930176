import { hasOnScreenKeyboard } from '../device/keyboard.service';

const CHECKABLE_TYPES = ['checkbox', 'radio'];

/**
 * Handles the Enter key in an input: closes the on-screen keyboard instead of submitting the form. Returns false if the
 * event does not come from an input.
 */
export function preventSubmitOnEnter(event: Event): boolean {
  const input = event.target as HTMLInputElement;
  if (input.localName !== 'input') return false;
  event.preventDefault();
  const isTextInput = !CHECKABLE_TYPES.includes(input.type);
  if (isTextInput && hasOnScreenKeyboard()) input.blur();
  return true;
}
