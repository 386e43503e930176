import { isOnScreen } from '../device/keyboard.service';

const TICKED = ['checkbox', 'radio'];

/**
 * Enter in a box for a single entry, in a form that takes a while: the phone's keyboard closes, and nothing is sent, as
 * there may be more to fill in. Answers whether it was pressed in one.
 */
export function endBox(event: Event): boolean {
  const box = event.target as HTMLInputElement;
  if (box.localName !== 'input') return false;
  event.preventDefault();
  if (isOnScreen() && !TICKED.includes(box.type)) box.blur();
  return true;
}
