import { hasOnScreenKeyboard } from '../device/keyboard.service';

const CHECKABLE_TYPES = ['checkbox', 'radio'];

/**
 * Enter in a box for a single entry, in a form that takes a while: the phone's keyboard closes, and nothing is sent, as
 * there may be more to fill in. Answers whether it was pressed in one.
 */
export function preventSubmitOnEnter(event: Event): boolean {
  const input = event.target as HTMLInputElement;
  if (input.localName !== 'input') return false;
  event.preventDefault();
  if (hasOnScreenKeyboard() && !CHECKABLE_TYPES.includes(input.type)) input.blur();
  return true;
}
