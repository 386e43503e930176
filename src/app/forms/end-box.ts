import { isOnScreen } from '../device/keyboard.service';

const TICKED = ['checkbox', 'radio'];

/**
 * Enter in a form that takes a while sends nothing, as there may be more to fill in. The phone's keyboard closes, also over
 * a text that is one line in the end; at a desk such a text goes on. Answers whether the key has ended an entry.
 */
export function endBox(event: Event): boolean {
  const box = event.target as HTMLInputElement;
  const isEntry = box.localName === 'input';
  if (!isEntry && !(isOnScreen() && box.matches('[rows="1"]'))) return false;
  event.preventDefault();
  if (isOnScreen() && !TICKED.includes(box.type)) box.blur();
  return isEntry;
}
