import { hasOnScreenKeyboard } from '../device/keyboard.service';

const CHECKABLE_TYPES = ['checkbox', 'radio'];

/** Handles the Enter key in an input: closes the on-screen keyboard instead of submitting the form. */
export function preventSubmitOnEnter(event: Event) {
  const input = event.target as HTMLInputElement;
  if (input.localName !== 'input') return;
  event.preventDefault();
  const isTextInput = !CHECKABLE_TYPES.includes(input.type);
  if (isTextInput && hasOnScreenKeyboard()) input.blur();
}
